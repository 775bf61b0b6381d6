/*
 * Ends a battle that brings rewards: shows the outcome and the tips, claims the loot, shows the
 * summary and tells the server that the player has closed it. SummarySequence leads up to
 * ClaimLoot; from there the replies carry the action on, through RewardsReceived to the summary
 * and GameSummaryCompleted, or through RewardsReceivedError to a panel that offers a retry.
 * _claiming spans each request, and _choice sends the closing answer.
 */
#include "battle/actions/end/ActionEndGameFull.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleBoxes.h"
#include "battle/board/BattleExits.h"
#include "battle/board/BattlePanel.h"
#include "battle/scene/LevelManager.h"
#include "engine/core/Surely.h"
#include "net/package/VanePackage.h"
#include "net/session/VaneNetwork.h"
#include "state/battles/ServerGameUser.h"
#include "state/hub/GameManager.h"
#include "state/quests/ServerQuests.h"
#include "state/upward/CurrencyBar.h"

BATTLE_ACTION("egf", ActionEndGameFull);

void ActionEndGameFull::DoReadJSON(const engine::Json& element) {
    _phase = element["p"].TextOr("");
    // In this phase OnPerform does nothing, so the other fields keep their defaults and no
    // campaign changes are read.
    if (_phase == "completed") return;
    _blockID = element["bid"].Int();
    _testGame = element["testGame"].Int() == 1;
    BattleEnding::DoReadJSON(element);
}

void ActionEndGameFull::OnPerform(bool activeTurn) {
    if (_phase != "completed") BattleEnding::OnPerform(activeTurn);
}

// ---- going on to the next battle --------------------------------------------------------------------------

void ActionEndGameFull::ContinueToNextLevel() {
    // With an ncards of 0 the player gets no choice, and the next battle follows at once.
    if (JSONNode["ncards"].Int() < 1) return BattleEnding::ContinueToNextLevel();
    // If the player goes to his deck, the screen drops `goOn`. engine::Surely then still calls it, and
    // _modifiesParty makes the call do nothing.
    const auto goOn = engine::Surely(*this, [this] {
        if (!_modifiesParty) BattleEnding::ContinueToNextLevel();
    });
    BattlePanel::Instance().ShowContinuePanel(goOn, [self = engine::Ref(*this)] {
        if (self) self->ContinueToModifyParty();
    });
}

void ActionEndGameFull::ContinueToModifyParty() {
    // Must be set before EditDeck, so that it is already true when the screen drops `goOn`.
    _modifiesParty = true;
    const auto user = Game->CurrentUser();
    BattleExits::Instance().EditDeck(user ? user->DeckID : -1, Game->GameID);
}

// ---- the summary ------------------------------------------------------------------------------------------

BattleEnding::Banner ActionEndGameFull::DefeatBanner() const {
    if (_customTitle == "expire") return {"Time's up!", "You did not finish the battle in time..."};
    return BattleEnding::DefeatBanner();
}

engine::Routine ActionEndGameFull::SummarySequence() {
    ShowOutcome();
    LevelManager::Instance->RefreshGUI(GameState::Story);
    DimBoard();
    // A test game claims no loot and leaves for the hub after 3 seconds.
    if (_testGame) {
        co_await engine::Seconds(3);
        LevelManager::Instance->LeaveGame([] { BattleExits::Instance().ShowHub(); });
        co_return;
    }
    _viewingHints = !_tips.empty();
    if (_viewingHints) {
        co_await engine::Seconds(DimDelay + DimTime);  // the tips show when the screen has been dimmed
        // engine::Surely clears the flag even if the box drops the callback; otherwise the loop
        // below would wait for as long as the routine lives.
        BattleBoxes::Instance().ShowTips(_tips, engine::Surely(*this, [this] { _viewingHints = false; }));
    }
    if (!_noCombat) co_await engine::Seconds(2);
    LevelManager::Instance->SetAnimationEnabled(false);
    co_await engine::Seconds(2);
    if (ServerQuests* quests = Quillvane::GameManager::Quests()) quests->HoldCompletetionPopups = true;
    while (_viewingHints) co_await engine::NextFrame();
    HideBanner();
    ClaimLoot();
    co_await engine::Seconds(2);
    // The reply may have come during these 2 seconds, and the loading panel must not appear once
    // the claim is settled.
    if (_claiming) BattlePanel::Instance().ShowLoadRewards("Collecting\nthe loot...");
}

// ---- the loot ---------------------------------------------------------------------------------------------

void ActionEndGameFull::ClaimLoot() {
    _claiming = true;
    const PackagePointer package = VanePackage::Make("play", OrderKind::Step);
    package->AddValue("a", "claim");
    package->AddValue("t", "game");
    package->AddValue("gameid", Game->GameID);
    // If the answer brings no campaign, it is loaded before the summary, which shows new heroes and counts
    // the loot up to the new balance.
    package->Shows = {"campaign"};
    package->CallbackSuccess = [self = engine::Ref(*this)](const VanePackage& reply) {
        if (self) return self->RewardsReceived(reply.ResponseJSON["claim"]);
        // The player has left the battle, so no summary counts the loot up.
        CurrencyBar::Instance().RefreshCurrencies();
    };
    package->CallbackError = [self = engine::Ref(*this)](const VanePackage& failed) {
        if (self) self->RewardsReceivedError(failed.IsOutcomeUnknown());
    };
    VaneNetwork::Instance->SessionSend(package);
}

void ActionEndGameFull::RetryClaimLoot() {
    // engine::Surely also calls this when the retry panel is dropped unused, so a call may come
    // after the action has ended. The check on _claiming keeps a second request from starting
    // while one is under way.
    if (_claiming || State != PerformState::Performing) return;
    BattlePanel::Instance().ShowLoadRewards("Collecting\nthe loot...");
    ClaimLoot();
}

void ActionEndGameFull::RewardsReceived(const engine::Json& claim) {
    // A reply without a claim counts as a failure and leads to the retry panel.
    if (!claim) return RewardsReceivedError();
    _claiming = false;
    // Ask opens the question; without it, the Send in GameSummaryCompleted would send nothing.
    // With AskAgain false, Failed shows the banner for a refused answer but does not repeat the
    // summary.
    _choice.Ask([this, claim] { ShowSummary(claim, _choice.Heard([this] { GameSummaryCompleted(); })); },
                {.Banner = "Game Completion Failed", .AskAgain = false, .Kind = OrderKind::Farewell});
}

void ActionEndGameFull::RewardsReceivedError(bool isUnknown) {
    _claiming = false;
    // A failure that arrives after the action has ended must not put up a panel.
    if (State != PerformState::Performing) return;
    BattlePanel::Instance().ShowLoadRewardsRetry(
        isUnknown ? "No answer\ncame yet." : "Failed to\ncollect loot.",
        engine::Surely(*this, [this] { RetryClaimLoot(); }));
}

void ActionEndGameFull::GameSummaryCompleted() {
    _choice.Send({{"t", "egf"}, {"blockid", std::to_string(_blockID)}, {"clientResponse", "claimOK"}});
}
