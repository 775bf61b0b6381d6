#include "battle/actions/units/PostActionMessages.h"

#include "battle/actions/log/LogActionMisc.h"
#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattlePanel.h"

POST_ACTION("ams", PostActionMessages);

void PostActionMessages::OnPerform(bool) {
    if (ActionData.Size() == 0) return ActionCompleted();
    engine::StartRoutineFor(*this, ShowAll(Completion()));
}

engine::Routine PostActionMessages::ShowAll(Callback done) {
    size_t left = ActionData.Size();
    for (const engine::Json& message : ActionData.Elements()) {
        const std::string text = message.TextOr("");
        BattlePanel::Instance().ShowToast(
            {.Kind = BattlePanel::ToastKind::Rules, .Title = text, .Seconds = 3});
        LogActionMisc::RecordRuleMessage(text);
        co_await engine::Seconds(--left > 0 ? 3.5 : 0.2);
    }
    done();
}
