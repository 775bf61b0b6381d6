/*
 * Shows each message as a toast for as long as it takes to read, but at least three seconds, and
 * records it in the log. An empty list completes at once.
 */
#include "battle/actions/units/PostActionMessages.h"

#include "battle/actions/log/LogActionMisc.h"
#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattlePanel.h"
#include "battle/board/BattleStory.h"

#include <algorithm>

POST_ACTION("ams", PostActionMessages);

namespace {

constexpr float LeastSeconds = 3, SecondsBetween = 0.5F, SecondsAfterLast = 0.2F;

}  // namespace

void PostActionMessages::OnPerform(bool) {
    if (ActionData.Size() == 0) return ActionCompleted();
    engine::StartRoutineFor(*this, ShowAll(Completion()));
}

engine::Routine PostActionMessages::ShowAll(Callback done) {
    size_t left = ActionData.Size();
    for (const engine::Json& message : ActionData.Elements()) {
        const std::string text = message.TextOr("");
        const float seconds = std::max(LeastSeconds, BattleStory::SecondsToRead(text));
        BattlePanel::Instance().ShowToast(
            {.Kind = BattlePanel::ToastKind::Rules, .Title = text, .Seconds = seconds});
        LogActionMisc::RecordRuleMessage(text);
        // `left` drops before the test, so the last message takes the short wait. A text that
        // needs 4 seconds is followed by the next after 4.5; the last one holds the battle up for
        // only 0.2 and stays visible meanwhile.
        co_await engine::Seconds(--left > 0 ? seconds + SecondsBetween : SecondsAfterLast);
    }
    done();
}
