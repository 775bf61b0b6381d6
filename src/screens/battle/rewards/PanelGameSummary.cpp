/*
 * Runs the screen at the end of a battle: the outcome, then the pages of rewards, then the panel
 * for going on. SetRewardsJSON comes first and ties the claim to the battle on the board; Claim
 * returns it while _game has the same id. OnShow takes the game and starts PresentRewards, which
 * reads the claim, fills the queue of pages and shows the first that applies. Each page calls
 * ShowNextScreen when it is done, until the queue is empty and EndRewards opens the panel. Hiding
 * the screen while the battle is still on the board keeps what is needed for coming back.
 */
#include "screens/battle/rewards/PanelGameSummary.h"

#include "battle/board/BattleBoard.h"
#include "battle/scene/LevelManager.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "gui/buttons/GUIButton.h"
#include "gui/counters/InfoBarCampaign.h"
#include "gui/particles/GUIParticleEmmitter.h"
#include "net/reporting/ErrorReporter.h"
#include "screens/battle/rewards/PanelLoot.h"
#include "screens/battle/rewards/RewardParts.h"
#include "screens/shared/DeckSelector.h"
#include "state/battles/ServerGameUser.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "state/quests/ServerQuests.h"

#include <algorithm>

AUTHORED(PanelGameSummary, GUIScreen, PanelChest, PanelNewHero, PanelHeroXP, PanelGauntlet, PanelLoot, Title,
         TitleBanner, BackTitle, BadgeNoDeath, LabelClickToContinue, LabelWarScore, TextColorWin,
         BannerColorWin, TextColorLose, BannerColorLose, BannerWin, BannerLose, PanelContinue,
         ContinueDeckEditStar, PanelContinueTitle, ContinueButton, ContinueDeckEditButton,
         ContinueDeckSwitchButton, LeaveButton, PanelDeckSelect, SwitchDeckSelector, SwitchDeckSelectorText,
         ReplayWin, ReplayDefeat, ClickContinue, ClickContinueDeck, ClickContinueDeckSwitch, ClickLeave,
         ClickBuyPremium);

engine::Ref<PanelGameSummary> PanelGameSummary::Instance;

namespace {

// The amount of a currency that the pages count up on the bar, card by card.
int32_t CountedByCards(const engine::Json& rewards, std::string_view money) {
    int32_t sum = 0;
    // Counts a reward if its type matches and its card can be read. For "gems", an area reward of
    // 20 and a chest with 30 give 50, while a "goldw" reward is passed over.
    const auto add = [&](const engine::Json& reward) {
        if (reward["t"].View() != money) return;
        if (const auto card = RewardParts::ReadCard(reward)) sum += card->TextNumberValue;
    };
    for (const char* list : {"area", "war"})
        for (const engine::Json& reward : rewards[list].Elements()) add(reward);
    // A chest holds its reward one level deeper than the entries of the two lists above.
    for (const engine::Json& chest : rewards["chests"].Elements()) add(chest["l"]);
    return sum;
}

}  // namespace

void PanelGameSummary::OnAwake() { engine::BecomeInstance(*this); }

// 0 stands for no battle, the same id that SetRewardsJSON stores when the board has no game.
int32_t PanelGameSummary::GameID() const { return _game ? _game->GameID : 0; }

std::shared_ptr<ServerGameUser> PanelGameSummary::Player() const {
    return _game ? _game->CurrentUser() : nullptr;
}

bool PanelGameSummary::HasWon() const {
    const auto player = Player();
    return player && player->Status == UserStatus::Win;
}

int32_t PanelGameSummary::GetGameIDForPremium() const {
    const bool isOpen = _game && (IsVisible() || HasBattle());
    return isOpen && _lastRewardScreen == PanelLoot.Get() ? _game->GameID : -1;
}

void PanelGameSummary::Log(const std::string& action) const {
    ErrorReporter::SendLogAction("gSum", action, {{"gID", std::to_string(GameID())}});
}

void PanelGameSummary::SetRewardsJSON(Callback completed, const engine::Json& claim) {
    // The id comes from the board because _game isn't set until OnShow. A new claim replaces the
    // old one, and a callback of the old one that hasn't been called yet is dropped.
    const auto game = BattleBoard::Instance().Game();
    _finished = FinishedBattle(game ? game->GameID : 0, claim, std::move(completed));
}

// ---- opening and closing ----------------------------------------------------------------------------------

bool PanelGameSummary::HasBattle() const {
    return _game && RunningBattle::Instance().CurrentBattle() == _game->GameID;
}

// No currency bar before OnShow: it would already show the loot, which the pages have yet to count up.
bool PanelGameSummary::ShowResourcesBar() const { return ShowResources && HasBattle(); }

void PanelGameSummary::OnShow(bool wasVisible) {
    // Nothing restarts if the screen was visible already, or if the player returns after the last
    // page. If he left in the middle of the pages, the panel is still inactive and they start
    // again from the first.
    if (wasVisible || (HasBattle() && PanelContinue->IsActive())) {
        const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
        // The player may have bought the premium account in the shop.
        if (campaign && campaign->IsPremium) PanelLoot->BuyPremium();
        return;
    }
    LevelManager::Instance->Host().SetActive(false);  // only hidden, as the battle's data are still needed
    _game = BattleBoard::Instance().Game();
    Log("show");
    // Completed quests would otherwise pop up over the pages. EndRewards shows them, and OnHide
    // lifts the hold once the battle is gone.
    if (ServerQuests* quests = Quillvane::GameManager::Quests()) quests->HoldCompletetionPopups = true;
    if (ShowResources && InfoBarCampaign::Instance) InfoBarCampaign::Instance->Show();
    ShowRewards();
}

void PanelGameSummary::OnHide(bool) {
    // Other screens should show the full balance, even if the pages haven't counted all of it.
    if (InfoBarCampaign::Instance) InfoBarCampaign::Instance->Withhold({});
    if (HasBattle() && PanelContinue->IsActive()) return;  // the player will come back, as from the shop
    // Stopped before the parts are hidden, or a presentation still in its delay would bring up a
    // page later.
    _presentation.Stop();
    // Remembered here because HideParts clears the member.
    const Page last = _lastRewardScreen;
    HideParts();
    if (HasBattle()) {
        _lastRewardScreen = last;  // GetGameIDForPremium needs it while the player is in the shop
        return;
    }
    // From here on GameID is 0 and a claim for a real battle is no longer returned.
    _game = nullptr;
    if (ServerQuests* quests = Quillvane::GameManager::Quests()) quests->HoldCompletetionPopups = false;
}

void PanelGameSummary::HideParts() {
    if (_lastRewardScreen) _lastRewardScreen->Hide();
    _lastRewardScreen = nullptr;
    _rewardScreens.clear();
    TitleBanner->Host().Parent()->SetActive(false);
    LabelWarScore->Host().Parent()->SetActive(false);
    for (const Part& part : {BackTitle, BadgeNoDeath, LabelClickToContinue, PanelContinue})
        part->SetActive(false);
}

// ---- the rewards ------------------------------------------------------------------------------------------

void PanelGameSummary::ShowRewards(float delay) {
    HideParts();
    // A replay can start while an earlier presentation still waits; two of them would work on the
    // same queue.
    _presentation.Stop();
    _presentation = engine::StartRoutineFor(*this, PresentRewards(delay));
}

engine::Routine PanelGameSummary::PresentRewards(float delay) {
    // Read before the delay, so that the bar already withholds the loot during the wait.
    ReadClaim();
    co_await engine::Seconds(delay);
    const auto player = Player();
    // Without a player the status counts as Active: no banner appears, the queue stays empty, and
    // ShowNextScreen goes straight to EndRewards.
    ShowOutcome(player ? player->Status : UserStatus::Active);
    ShowNextScreen();
    if (MusicManager::Instance) MusicManager::Instance->CurrentLoopMusic = ::Music(Music, MusicVolume);
}

void PanelGameSummary::ReadClaim() {
    const engine::Json claim = Claim();
    _heroIDs.clear();
    for (const engine::Json& hero : claim["hIDs"].Elements()) _heroIDs.push_back(hero.Int());
    const std::string_view next = claim["next"]["action"].View();
    // A missing or unknown action becomes None as well.
    _continueAction = next == "level"  ? Way::Level
                      : next == "war"  ? Way::War
                      : next == "area" ? Way::Area
                                       : Way::None;
    InfoBarCampaign* bar = InfoBarCampaign::Instance.Get();
    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    if (!bar || !campaign) return;
    // The player's balance contains the loot already: the bar withholds it until the pages count it up.
    const engine::Json rewards = claim["rws"];
    const int32_t prize = claim.Has("war") ? ::PanelLoot::MainReward(claim) : 0;
    // "sg" is subtracted from the present balance: with 500 gold and an "sg" of 420, 80 are
    // withheld. A negative value counts as 0, so the whole balance is withheld, and without the
    // field nothing is.
    const int32_t gold = claim.Has("sg") ? campaign->Gold - std::max(claim["sg"].Int(), 0) : 0;
    // Gold is a difference of balances, the other two are sums over the cards. War tokens add the
    // main prize of a war: cards worth 3 and a prize of 10 withhold 13.
    bar->Withhold({.Gold = gold,
                   .Gems = CountedByCards(rewards, "gems"),
                   .WarTokens = CountedByCards(rewards, "goldw") + prize});
}

void PanelGameSummary::ShowOutcome(UserStatus status) {
    BackTitle->SetActive(true);
    if (status == UserStatus::Active) return;
    const bool won = status == UserStatus::Win;
    const std::string title = Claim()["title"].TextOr("");
    // The claim's own title is used for a victory only; a defeat has a fixed text.
    Title->SetText(!won ? "Defeat!" : title.empty() ? "Victory!" : title);
    Title->SetColor(won ? TextColorWin : TextColorLose);
    TitleBanner->SetSprite(won ? BannerWin : BannerLose);
    TitleBanner->SetColor(won ? BannerColorWin : BannerColorLose);

    engine::Object& banner = *TitleBanner->Host().Parent();
    for (GUIParticleEmmitter* glitter : banner.GetAllBelow<GUIParticleEmmitter>(engine::Parts::All))
        glitter->SetOn(won);
    banner.SetActive(true);

    if (won) {
        // This is the order of appearance. Whether a page has anything to show is asked later,
        // when its turn comes.
        _rewardScreens = {PanelChest, PanelNewHero, PanelHeroXP, PanelGauntlet, Page(PanelLoot.Get())};
    } else {
        _rewardScreens = {PanelHeroXP};
        ShowWarScore();
    }
}

void PanelGameSummary::ShowWarScore() {
    const engine::Json change = Claim()["war"]["me"]["scm"];
    // _game can be used unchecked, since ShowOutcome gets this far only with a status read from a
    // player of that game.
    if (_game->Type != GameType::Duel || !change) return;
    // A loss carries its minus sign, as in -12, but a gain of 12 appears without a plus.
    LabelWarScore->SetText("<#FFAE1CFF>" + std::to_string(change.Int()) +
                           "</color> <sprite name=\"war\" color=#FFD636FF>");
    LabelWarScore->Host().Parent()->SetActive(true);
}

void PanelGameSummary::ShowNextScreen() {
    LabelClickToContinue->SetActive(false);
    while (!_rewardScreens.empty()) {
        const Page next = _rewardScreens.front();
        // Removed before the page is shown, so that its callback finds the following page at the
        // front.
        _rewardScreens.pop_front();
        if (!next->ShouldShow(_game, Claim())) continue;
        // The old page is hidden only once a successor is certain. If all remaining pages are
        // skipped, it stays visible behind the continue panel.
        if (_lastRewardScreen) _lastRewardScreen->Hide();
        _lastRewardScreen = next;
        next->Show([this] { ShowNextScreen(); });
        return;
    }
    EndRewards();
}

void PanelGameSummary::EndRewards() {
    if (ServerQuests* quests = Quillvane::GameManager::Quests()) quests->ShowCompletePopups();
    // From now on the active panel also tells OnShow and OnHide that the pages are over.
    PanelContinue->SetActive(true);
    RefreshContinuePanel();
    // A replay comes through here again, but the callback has been used up by then and isn't
    // called twice.
    _finished.Complete(GameID());
}

// ---- for developers -----------------------------------------------------------------------

void PanelGameSummary::ReplayWin() { Replay(UserStatus::Win); }
void PanelGameSummary::ReplayDefeat() { Replay(UserStatus::Lose); }

void PanelGameSummary::Replay(UserStatus outcome) {
    const auto player = Player();
    // The claim outlives Complete, which gives up just the callback, so a replay also works after
    // the pages are over.
    if (!player || !Claim()) return;
    // Changes the player's record in the game itself, so HasWon follows the replayed outcome too.
    player->Status = outcome;
    ShowRewards(2);
}
