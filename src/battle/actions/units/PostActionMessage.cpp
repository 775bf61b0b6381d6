/*
 * Shows a toast after an optional delay.
 */
#include "battle/actions/units/PostActionMessage.h"

#include "battle/board/BattlePanel.h"

void PostActionMessage::OnPerform(bool) { engine::StartRoutineFor(*this, Show(Completion())); }

engine::Routine PostActionMessage::Show(Callback done) {
    if (Delay > 0) co_await engine::Seconds(Delay);
    BattlePanel::Instance().ShowToast({.Title = MessageText, .Seconds = Duration > 0 ? Duration : 2});
    // Independent of the toast's own time: with 0 here, the battle goes on while the toast still
    // shows.
    if (DurationBeforeContinue > 0) co_await engine::Seconds(DurationBeforeContinue);
    done();
}
