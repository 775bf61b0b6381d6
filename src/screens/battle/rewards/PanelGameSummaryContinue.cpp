// The buttons that lead on from a finished battle.
#include "battle/board/BattleExits.h"
#include "battle/scene/LevelManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/GameConfig.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "gui/particles/GUIParticleEmmitter.h"
#include "screens/battle/rewards/PanelGameSummary.h"
#include "screens/battle/rewards/PanelLoot.h"
#include "screens/shared/Lessons.h"
#include "screens/shared/Offers.h"
#include "screens/shared/Resting.h"
#include "state/battles/ServerGameUser.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/hub/GameManager.h"

namespace {

// The glitter behind a button, which recommends it to the player.
engine::Image* HighlightOf(const GUIButton& button) {
    // Null if nothing below the button carries glitter, or if the glitter has no image to lock to.
    // Both callers test for it, so a button without glitter simply gets no highlight.
    const auto* glitter = button.Host().GetBelow<GUIParticleEmmitter>(engine::Parts::All);
    return glitter ? glitter->LockToImage.Get() : nullptr;
}
void SetHighlight(const GUIButton& button, bool on) {
    if (engine::Image* highlight = HighlightOf(button)) highlight->SetOn(on);
}

// Null without a player or a campaign. AllowModifyDeck counts on this: no deck means that the deck
// buttons stay hidden.
std::shared_ptr<ServerDeck> DeckOf(const ServerGameUser* player) {
    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    return player && campaign ? campaign->Decks.Get(player->DeckID) : nullptr;
}

}  // namespace

// A title in the claim wins over the built-in ones, and "HIDE" there blanks the title. Without
// one, the way on decides: a further stage gets its own title, and "Area Completed!" needs both a
// victory and a campaign battle.
std::string PanelGameSummary::ContinueTitle() const {
    if (const engine::Json own = Claim()["conTitle"])
        return own.View() == "HIDE" ? std::string() : own.TextOr("");
    if (_continueAction == Way::Level) return "To Next Stage";
    return HasWon() && _game->Type == GameType::Campaign ? "Area Completed!" : "";
}

// Sets the defaults first: title, label, an enabled and highlighted ContinueButton.
// RefreshDeckButtons then overrides some of them, so it has to run after these lines, or its title
// and its lock on ContinueButton would be lost.
void PanelGameSummary::RefreshContinuePanel() {
    PanelContinueTitle->SetText(ContinueTitle());
    ContinueButton->SetLabel(_continueAction == Way::Level ? "Advance" : "Done");
    ContinueButton->SetEnabled(true, true);
    SetHighlight(*ContinueButton, true);
    RefreshDeckButtons();
    LeaveButton->SetEnabled(true, true);
    // Asked only after RefreshDeckButtons, which may have disabled ContinueButton for a lesson.
    // LeaveButton is then hidden as well, and it is also hidden when no further stage follows.
    LeaveButton->Host().SetActive(_continueAction == Way::Level && ContinueButton->Interactable());
}

// With new cards or gear for the deck, the deck button is highlighted instead of ContinueButton.
void PanelGameSummary::RefreshDeckButtons() {
    // AllowModifyDeck is true only if the deck exists. Past the return below, the deck can
    // therefore be used without a test for null.
    const bool sameCompany = _continueAction == Way::Level && AllowModifyDeck();
    ContinueDeckSwitchButton->Host().SetActive(sameCompany && AllowSwitchDeck());
    const bool allowed = sameCompany && BattleExits::Instance().HasDeckEditor();
    ContinueDeckEditButton->Host().Parent()->SetActive(allowed);  // the parent also holds the button's glow
    if (!allowed) return;
    const GameConfig& look = *GameConfig::Instance;
    // The glow has two sprites: the half one while the switch button is shown too, the full one
    // when the edit button stands without it. The switch button must therefore be shown or hidden
    // before this line.
    if (engine::Image* highlight = HighlightOf(*ContinueDeckEditButton))
        highlight->SetSprite(ContinueDeckSwitchButton->Host().IsActive() ? look.ButtonBackGlowHalf
                                                                         : look.ButtonBackGlowFull);
    const auto deck = DeckOf(Player().get());
    const Lessons::Task lesson = Lessons::Instance().WaitsInDeckEditor(*deck);
    const bool isLesson = lesson != Lessons::Task::None;
    const bool hasNews = isLesson || deck->NewCards || deck->NewEquipment;
    ContinueDeckEditStar->SetActive(hasNews);
    SetHighlight(*ContinueDeckEditButton, hasNews);
    SetHighlight(*ContinueButton, !hasNews);
    // A lesson can only be done in the deck editor, so the way to the next battle is closed until
    // then. News without a lesson merely moves the highlight and leaves ContinueButton usable.
    if (isLesson) ContinueButton->SetEnabled(false, true);
    // Disabled during a lesson, like ContinueButton: choosing another deck begins the next battle.
    ContinueDeckSwitchButton->SetEnabled(!isLesson, true);
    if (Claim().Has("conTitle")) return;  // a title from the server is kept
    // "First" appears only in the titles for a lesson, where the player cannot go on. New
    // equipment without a lesson gets the milder text, and new cards without a lesson keep the
    // title from ContinueTitle.
    if (lesson == Lessons::Task::Cards)
        PanelContinueTitle->SetText("Add your new cards to the deck first");
    else if (isLesson || deck->NewEquipment)
        PanelContinueTitle->SetText(isLesson ? "Equip your new gear first" : "Equip your new gear");
}

// Whether the deck still has all heroes who fought.
bool PanelGameSummary::AllowModifyDeck() const {
    // A negative ID stands for no hero and passes, so {12, -1} needs only hero 12 in the deck. An
    // empty list passes too, but a missing deck does not.
    const auto deck = DeckOf(Player().get());
    return deck &&
           std::ranges::all_of(_heroIDs, [&](int32_t hero) { return hero < 0 || deck->HasHero(hero); });
}

// ---- taps -------------------------------------------------------------------------------------------------

void PanelGameSummary::ClickContinue() {
    Log("clickCont");
    // Tested before the button is disabled, so that the player can tap again after being stopped
    // here.
    if (_continueAction == Way::Level && Resting::Stops(DeckOf(Player().get()).get(), Area().get())) return;
    ContinueButton->SetEnabled(false, false);  // a second tap would begin a second battle
    // The callback holds copies of the way, the game ID and the result instead of this, so it does
    // not depend on the panel still existing when it runs.
    LevelManager::Instance->LeaveGame([way = _continueAction, game = GameID(), hasWon = HasWon()] {
        BattleExits& exits = BattleExits::Instance();
        if (way == Way::Level)
            exits.NextBattle(game);
        else if (way == Way::War)
            exits.ShowWar();
        else if (way == Way::Area)
            exits.ShowMap(hasWon);  // after a victory the map may ask for a rating
        else
            exits.ShowHub();
    });
}

void PanelGameSummary::ClickLeave() {
    // ContinueButton is disabled too, because a tap on it now would start a second exit beside
    // this one.
    for (const auto& button : {ContinueButton, LeaveButton}) button->SetEnabled(false, false);
    LevelManager::Instance->LeaveGame([] { BattleExits::Instance().ShowMap(); });
}

void PanelGameSummary::ClickContinueDeck() {
    const auto player = Player();
    if (!player) return;
    Log("clickDeck");
    // The heroes who fought go along with the deck. AllowModifyDeck later asks for the same heroes
    // before it offers another battle.
    BattleExits::Instance().EditDeck(player->DeckID, GameID(), _heroIDs);
}

void PanelGameSummary::ClickBuyPremium() {
    Log("clickBuyPrem");
    // Runs only if the purchase goes through, and hands over to PanelLoot, which knows the locked
    // card. If ShowPremium returns false, the message box tells the player what is needed.
    const auto bought = [this] { PanelLoot->BuyPremium(); };
    if (!Offers::Instance().ShowPremium(GameID(), bought))
        MessageBox::Instance->Show("Premium account", "You need a premium account to take this card.", true);
}
