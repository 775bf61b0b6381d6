/*
 * Brings the player into a battle in two steps that are kept apart. Each ShowAndLoad_ method logs
 * its kind and stores the request as a function; the request is sent only after this screen has
 * faded in, when OnAnimateShowDone takes it. LevelLoadSucces reports the finished board, and
 * TryShowLevel opens the battle screen once both flags are set. A failed load comes in through the
 * GameLoadFailed event instead, and leads back to the hub.
 */
#include "screens/shared/PanelLoadLevel.h"

#include "battle/board/BattleExits.h"
#include "content/AssetBundleManager.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "net/reporting/ErrorReporter.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"

#include <utility>

AUTHORED(PanelLoadLevel, GUIScreen, PanelLoad, PanelResync, LoadingTip, BattleScreen);

engine::Ref<PanelLoadLevel> PanelLoadLevel::Instance;

namespace {

constexpr float SecondsToRead = 2.5F;

void LogLoad(const ErrorReporter::LogValues& values) { ErrorReporter::SendLogAction("load", "show", values); }

Quillvane::GameManager& Hub() { return *Quillvane::GameManager::Instance; }

}  // namespace

void PanelLoadLevel::OnAwake() {
    if (!engine::BecomeInstance(*this)) return;
    // Only the panel that became the instance listens, so a failure is not reported by a second
    // one.
    if (Quillvane::GameManager::Instance)
        Quillvane::GameManager::Instance->Battles.GameLoadFailed.Add(this, &PanelLoadLevel::LevelLoadFailed);
}

// ---- the ways into a battle

void PanelLoadLevel::ShowAndLoad_NewGameSingle(int32_t areaID, int32_t deckID,
                                               const std::string& challengeMode) {
    LogLoad({{"aID", std::to_string(areaID)},
             {"dID", std::to_string(deckID)},
             {"chl", challengeMode},
             {"t", "new"}});
    ShowAndLoad([=] { Hub().Battles.NewGameSingle(areaID, deckID, 0, challengeMode); });
}

void PanelLoadLevel::ShowAndLoad_NewGameNextInArea(int32_t fromGameID,
                                                   const std::shared_ptr<ServerDeck>& updateDeck,
                                                   int32_t deckID) {
    LogLoad({{"fgID", std::to_string(fromGameID)}, {"t", "next"}});
    // The lambda runs after the fade, so it holds its own shared pointer to the deck; the plain
    // pointer is taken only at the call.
    ShowAndLoad([=] { Hub().Battles.NewGameSingleCurrentArea(fromGameID, updateDeck.get(), deckID); });
}

void PanelLoadLevel::ShowAndLoad_NewGameWar(int32_t opponentUserID, int32_t deckID, bool testGame) {
    LogLoad({{"oID", std::to_string(opponentUserID)}, {"dID", std::to_string(deckID)}, {"t", "war"}});
    ShowAndLoad([=] { Hub().Battles.NewGameWar(opponentUserID, deckID, testGame); });
}

void PanelLoadLevel::ShowAndLoad_ExistingGame(int32_t gameID) {
    LogLoad({{"gID", std::to_string(gameID)}, {"t", "exist"}});
    ShowAndLoad([=] { Hub().Battles.LoadGame(gameID); });
}

void PanelLoadLevel::ShowAndLoad_ResyncGame(int32_t gameID) {
    LogLoad({{"gID", std::to_string(gameID)}, {"t", "reSync"}});
    ShowAndLoad([=] { Hub().Battles.LoadGame(gameID); }, true);
}

// ---- loading the battle

void PanelLoadLevel::ShowAndLoad(std::function<void()> loadCall, bool resyncing) {
    _resyncing = resyncing;
    // Stored before the screen is asked for, so that IsLoading is already true while the screen
    // still waits for its turn.
    _loadCall = std::move(loadCall);
    PanelResync->SetActive(resyncing);
    PanelLoad->SetActive(!resyncing);
    if (!resyncing) ShowNextTip();
    ShowWhenFree();
}

void PanelLoadLevel::ShowNextTip() {
    std::vector<std::string>& tips = ServerRules::LoadingTips;
    // The first round keeps the list's own order. With three tips, calls one to three show them in
    // turn, and the fourth shuffles the shared list and starts at 0 again. An empty list gives an
    // empty text.
    if (_loadingTipCounter >= tips.size()) {
        _loadingTipCounter = 0;
        Util::Shuffle(tips);
    }
    LoadingTip->SetText(tips.empty() ? "" : tips[_loadingTipCounter++]);
}

void PanelLoadLevel::OnShowPre() { _animateDone = _levelLoaded = false; }

void PanelLoadLevel::OnAnimateShowDone() {
    // Taken out so that one request is sent only once. If the screen was shown without a request,
    // nothing is loaded.
    const std::function<void()> load = std::exchange(_loadCall, nullptr);
    if (!load) return;
    BattleExits::Instance().LeaveLand();
    load();
    _animateDone = true;
}

void PanelLoadLevel::LevelLoadSucces() {
    _levelLoaded = true;
    TryShowLevel();
}

void PanelLoadLevel::TryShowLevel() {
    if (!_animateDone || !_levelLoaded) return;
    // Cleared so that a repeated report of the board can't open the battle twice.
    _animateDone = _levelLoaded = false;
    AssetBundleManager::ForgetUnused();
    // A reload shows no tip, so there is nothing to read and the battle opens without the pause.
    if (_resyncing)
        ShowLevel();
    else
        CallLater(SecondsToRead, &PanelLoadLevel::ShowLevel);
}

void PanelLoadLevel::ShowLevel() { BattleScreen->ShowWhenFree(); }

// ---- a battle that can't be loaded

void PanelLoadLevel::LevelLoadFailed(bool nice, const std::string& error) {
    // Hides the loading content behind the box. A nice error is shown as it stands; any other is
    // set in colour with an explanation. Both boxes get the same way to the hub.
    EnableContent(false);
    const auto toMenu = [] { BattleExits::Instance().ShowHub(); };
    if (nice) return MessageBox::Instance->Show("Game Problem", error, false, toMenu);
    MessageBox::Instance->Show("Game Error",
                               "<i><#A31919FF>" + error +
                                   "</color></i>\nThere was regrettably an error loading the game. You will "
                                   "be returned to the main menu.",
                               false, toMenu);
}
