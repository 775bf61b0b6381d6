/*
 * Runs a post-action and tells its parent of the end once, however many callbacks arrive.
 */
#include "battle/board/PostAction.h"

#include "engine/core/Surely.h"

void PostAction::Perform(bool turnReplay) {
    Host().SetActive(true);
    OnPerform(turnReplay);
}

void PostAction::ActionCompleted() {
    if (_completed) return;
    // Set before the parent is told, so a call made from there returns at the check.
    _completed = true;
    if (ParentAction) ParentAction->PostActionCompleted();
}

PostAction::Callback PostAction::Completion() {
    return engine::Surely(*this, [this] { ActionCompleted(); });
}

int32_t PostAction::GetCallbackTracker() {
    // IsCallbackBusy tests the newest number alone.
    _callbackTracker.insert(++_currentCallback);
    return _currentCallback;
}

PostAction::Callback PostAction::Tracked() {
    return engine::Surely(*this, [this, wait = GetCallbackTracker()] { CallbackDone(wait); });
}
