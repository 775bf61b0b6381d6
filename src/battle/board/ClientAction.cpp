/*
 * Takes one action from its start to the report that tells the board it has ended. Perform starts
 * a routine that calls OnPerform; the action's own code later calls ActionCompleted, which leads
 * through Finish to the post-actions and then to Report. Skip joins the same path at
 * ActionCompleted, while a cancelled action goes straight to Report without post-actions. Several
 * checks compare State with >=, so the order of its values matters.
 */
#include "battle/board/ClientAction.h"

#include "battle/board/BattleBoard.h"
#include "battle/board/BattlePanel.h"
#include "battle/board/PostAction.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Surely.h"
#include "state/hub/GameManager.h"
#include "state/player/GameOptions.h"
#include "state/quests/ServerQuests.h"

engine::Object& ClientAction::NewObject(std::string name, engine::Object* parent) {
    engine::Object& object = engine::Object::Create(std::move(name), parent);
    object.SetActive(false);
    return object;
}

float ClientAction::DelayAfter() const { return GameOptions::GetAnimationSpeed(_defaultDelayAfter, 0.1F); }

void ClientAction::Perform(bool activeTurn) {
    Host().SetActive(true);
    State = PerformState::Performing;
    ApplyCarriedState();
    if (ForcedCompletion >= 0) {
        _defaultDelayAfter = 0;
        // This path goes straight to Finish. A later ActionCompleted finds the state Completed and
        // returns, so the end is not reported twice.
        CallLater(ForcedCompletion, &ClientAction::ActionForcedCompleted);
    }
    engine::StartRoutineFor(*this, DoPerform(activeTurn));
}

engine::Routine ClientAction::DoPerform(bool activeTurn) {
    const float delay = activeTurn && !ValidFromServer && !CancelAction ? DelayBeforeResponse() : 0;
    if (delay > 0) co_await engine::Seconds(delay);
    // The action may have been skipped or forced to end during the delay, and must not perform
    // after that.
    if (State != PerformState::Performing) co_return;
    if (CancelAction)
        ActionCancelAndAbandon();
    else if (!engine::Guard("an action", [&] { OnPerform(activeTurn); }))
        ActionCompleted();
}

// Also runs for skipped actions, so that their game state and quests are not lost. Skipping an
// action that already performs applies both again.
void ClientAction::ApplyCarriedState() {
    if (NewGameState != GameState::NA && Game) Game->SetState(NewGameState);
    ServerQuests* quests = Quillvane::GameManager::Quests();
    if (QuestJSONNode && quests) quests->UpdateFromJSON(QuestJSONNode);
}

void ClientAction::Skip(bool activeTurn) {
    if (State >= PerformState::Completing) return;
    ApplyCarriedState();
    engine::Guard("a skipped action", [&] { OnSkip(activeTurn); });
    ActionCompleted();
}

void ClientAction::ActionCancelAndAbandon() {
    if (State == PerformState::Completed) return;
    State = PerformState::Completed;
    engine::Guard("a cancelled action", [&] { DoActionCancelAndAbandon(); });
    TellEnded();
    Report();
}

void ClientAction::ActionCompleted() {
    engine::Clock::SetSpeed(1);  // a tap may have sped up the game
    if (State >= PerformState::Completing) return;
    State = PerformState::Completing;
    BattlePanel::Instance().ModalEnable({}, 0);  // taps do nothing while the post-actions play
    Finish();
}

void ClientAction::ActionForcedCompleted() { Finish(); }

void ClientAction::Finish() {
    if (State == PerformState::Completed) return;
    State = PerformState::Completed;
    TellEnded();
    engine::Guard("the battle log", [&] { LogAction(); });
    PlayPostActions();
}

void ClientAction::TellEnded() {
    engine::Guard("the end of an action", [&] { OnEnded(); });
}

ClientAction::Callback ClientAction::Completion() {
    return engine::Surely(*this, [this] { ActionCompleted(); });
}

void ClientAction::AddPostAction(PostAction& postAction) { _postActions.emplace_back(postAction); }

// A post-action that ends within its own Perform only sets the flag, and the running loop goes on.
// One that ends later restarts the loop here.
void ClientAction::PostActionCompleted() {
    if (_playingPostActions)
        _postActionEnded = true;
    else
        PlayPostActions();
}

// A loop, not recursion: most post-actions end within their own call, and there may be thousands.
void ClientAction::PlayPostActions() {
    // The index is kept between calls: if the second of three post-actions takes time, the loop
    // returns with the index at 2 and later resumes with the third. Post-actions added meanwhile
    // are still played.
    while (_nextPostAction < _postActions.size()) {
        PostAction* next = _postActions[_nextPostAction++].Get();
        if (!next) continue;
        _playingPostActions = true;
        _postActionEnded = false;
        // A post-action that fails is completed here, or the queue would wait for it forever.
        if (!engine::Guard("a post-action", [&] { next->Perform(TurnReplay); })) next->ActionCompleted();
        _playingPostActions = false;
        if (!_postActionEnded) return;
    }
    Report();
}

void ClientAction::Report() {
    // With a debug callback set, the board is not told.
    if (DebugCompletedCallback)
        DebugCompletedCallback();
    else
        BattleBoard::Instance().ActionCompleted(*this);
}

// For callbacks that may come late: the step is dropped once the action is gone or no longer
// performing.
ClientAction::Callback ClientAction::WhilePerforming(Callback step) {
    return [action = engine::Ref(*this), step = std::move(step)] {
        if (action && action->State == PerformState::Performing) step();
    };
}

void ClientAction::WaitForServerData(Callback then, std::optional<float> patience) {
    if (ValidFromServer)
        then();
    else
        engine::StartRoutineFor(*this, DoWaitForServerData(std::move(then), patience));
}

engine::Routine ClientAction::DoWaitForServerData(Callback then, std::optional<float> patience) {
    for (float waited = 0; !ValidFromServer; waited += engine::Clock::UnscaledDelta()) {
        // Running out of patience does not end the wait. With 0.5, the loading sign is requested
        // once after half a real second, and the loop goes on until the answer is there.
        if (patience && waited >= *patience) {
            BattleBoard::Instance().ShowLoading();
            patience.reset();
        }
        co_await engine::NextFrame();
    }
    if (!CancelAction) then();
}

std::function<bool()> ClientAction::Confirmed() {
    // An action that is gone counts as confirmed, so nobody keeps waiting for it.
    return [action = engine::Ref(*this)] { return !action || action->ValidFromServer; };
}
