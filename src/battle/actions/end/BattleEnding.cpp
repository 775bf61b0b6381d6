/*
 * Carries the shared course of a battle's end. Reading already applies the campaign changes;
 * performing then leaves the area, goes on to the next battle, or ends the game and runs the
 * SummarySequence that a subclass supplies. _owesSummary ties this last path to OnEnded: it is set
 * before the sequence starts and cleared by ShowSummary, so a sequence that is cut short still
 * leads to a summary. The banner and dimming helpers are the parts from which subclasses build
 * their sequences.
 */
#include "battle/actions/end/BattleEnding.h"

#include "battle/board/BattleExits.h"
#include "battle/board/BattlePanel.h"
#include "battle/figures/units/GameUnit.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/camera/LevelCamera.h"
#include "engine/core/Log.h"
#include "foundation/look/GameConfig.h"
#include "gui/elements/UIFader.h"
#include "state/battles/ServerGameUser.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/quests/ServerQuests.h"

// ---- reading the server's data ----------------------------------------------------------------------------

void BattleEnding::DoReadJSON(const engine::Json& element) {
    if (element.Has("nt")) _newTurn = element["nt"].Int();
    _noCombat = element["ncom"].Int() == 1;
    _skipToNext = element["skip"].Int() == 1;
    _leaveArea = element["leave"].Int() == 1;
    _customTitle = element["title"].Text();
    _customSubTitle = element["stitle"].Text();
    _tips = JSONSerializable::SimpleListFromJSON_String(element["tips"]);
    ReadCampaignChanges(element["next"]);
}

// Called when the action is read: the changes count even if it is never performed.
void BattleEnding::ReadCampaignChanges(const engine::Json& changes) const {
    ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    if (!campaign || !changes) return;
    engine::Guard("a completed area", [&] { campaign->UpdateAreas(changes["completedAreaFull"]); });
    campaign->UpdateAreaCompletions(changes["areaCpl"]);
    engine::Guard("new areas", [&] { campaign->UnlockAreasFromJSON(changes["newAreas"]); });
}

// ---- leaving the battle -----------------------------------------------------------------------------------

void BattleEnding::OnPerform(bool) {
    if (ServerQuests* quests = Quillvane::GameManager::Quests()) quests->ShowCompletePopups();
    // Leaving comes before skipping: with both flags set, LeaveArea runs. Neither path calls
    // EndGame or owes a summary.
    if (_leaveArea) return LeaveArea();
    if (_skipToNext) return ContinueToNextLevel();
    EndGame();
    _owesSummary = true;
    _sequence = engine::StartRoutineFor(*this, SummarySequence());
}

void BattleEnding::LeaveArea() {
    LevelManager::Instance->LeaveGame([] { BattleExits::Instance().ShowMap(); });
}

void BattleEnding::ContinueToNextLevel() {
    // Copied out of the action, because the callback must not rely on it: the action is destroyed
    // with the board.
    const int32_t gameID = JSONNode["gid"].Int();
    LevelManager::Instance->LeaveToNextLevel([gameID] { BattleExits::Instance().NextBattle(gameID); });
}

// Shows the summary if it has not shown yet, even if a time limit has ended the action: the player has no
// other way off a finished board.
void BattleEnding::OnEnded() {
    // Stopped first, so that the sequence cannot go on to show banners or tips over the summary.
    _sequence.Stop();
    if (_owesSummary) ShowSummary({}, {});
}

void BattleEnding::ShowSummary(const engine::Json& claim, Callback completed) {
    // Cleared before the screen opens, so that a later OnEnded does not open a second summary with
    // an empty claim.
    _owesSummary = false;
    BattleExits::Instance().ShowSummary(claim, std::move(completed));
}

// ---- showing how the battle went --------------------------------------------------------------------------

void BattleEnding::EndGame() {
    // Without "nt" the game ends on its present turn.
    Game->End(_newTurn.value_or(Game->Turn));
    // The user data must be in place before ShowOutcome, which picks the banner by the current
    // user's status.
    if (const engine::Json users = JSONNode["us"]) Game->UpdateUsersFromJSON(users);
    GameUnit::ClearSelection();
}

void BattleEnding::ShowOutcome() const {
    using Kind = BattlePanel::ToastKind;
    if (_noCombat) return;
    const auto user = Game->CurrentUser();
    // A missing user counts as Active, neither winner nor loser, and so gets the "?" banner
    // without a stinger.
    const UserStatus status = user ? user->Status : UserStatus::Active;
    if (status == UserStatus::Lose) return ShowBanner(DefeatBanner(), &GameConfig::LoseStinger);
    if (status != UserStatus::Win) return ShowBanner({"?", "?", Kind::Message}, nullptr);
    // The custom title decides: with a title but no subtitle the text is "Level completed", while
    // a subtitle without a title is not used.
    const Banner victory =
        _customTitle ? Banner{*_customTitle, _customSubTitle.value_or("Level completed"), Kind::Victory}
                     : Banner{"Victory!", "You have defeated the enemy!", Kind::Victory};
    ShowBanner(victory, &GameConfig::WinStinger);
}

void BattleEnding::ShowBanner(const Banner& banner, std::shared_ptr<engine::Sound> GameConfig::*stinger) {
    // Puts away a card that the player was about to play: it would lie over the banner.
    if (LevelManager::Instance) LevelManager::Instance->Choice.PutCardsAway();
    BattlePanel::Instance().ShowToast({.Kind = banner.Kind, .Title = banner.Title, .Text = banner.Text});
    if (!stinger || !GameConfig::Instance || !MusicManager::Instance) return;
    Music music(GameConfig::Instance.Get()->*stinger, 1);
    music.Loop = false;
    if (music.AudioClip) MusicManager::Instance->CrossFade(music, 0.2F);
}

void BattleEnding::HideBanner() {
    using enum BattlePanel::ToastKind;
    // ShowBanner may have used any of these kinds, and nothing records which one is up.
    for (const BattlePanel::ToastKind kind : {Message, Victory, Defeat})
        BattlePanel::Instance().HideToast(kind);
}

void BattleEnding::DimBoard() {
    BattlePanel::Instance().EndPlay();
    LevelManager& board = *LevelManager::Instance;
    board.SetShowHUD(false);
    if (!board.CameraTarget) return;
    if (board.CameraTarget->BlackOverlay)
        board.CameraTarget->BlackOverlay->Fade(DimDelay, DimTime, 0, 0.65F, true);
    board.CameraTarget->EnableGUICam(false);
}
