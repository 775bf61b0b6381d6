#include "battle/actions/flow/ActionGameMessage.h"

#include "battle/actions/reading/ActionReader.h"
#include "battle/actions/reading/ActionTable.h"

BATTLE_ACTION("gm", ActionGameMessage);

namespace {

constexpr float ShortestSeconds = 1.5F;
constexpr float PauseAfter = 0.5F;

BattlePanel::ToastKind KindOf(std::string_view look) {
    return look == "banner"  ? BattlePanel::ToastKind::Wave
           : look == "blood" ? BattlePanel::ToastKind::Blood
           : look == "glow"  ? BattlePanel::ToastKind::Glow
                             : BattlePanel::ToastKind::Message;
}

}  // namespace

void ActionGameMessage::DoReadJSON(const engine::Json& element) {
    _message = {.Kind = KindOf(element["look"].View()),
                .Title = element["title"].TextOr(""),
                .Text = element["stitle"].TextOr(""),
                .Seconds = std::max(ReadSeconds(element["dur"]), ShortestSeconds),
                .Sound = element["snd"].Int()};
}

void ActionGameMessage::OnPerform(bool) {
    BattlePanel::Instance().ShowToast(_message);
    CallLater(_message.Seconds + PauseAfter, &ActionGameMessage::MessageDisplayed);
}

void ActionGameMessage::OnSkip(bool) {
    if (State == PerformState::Performing) BattlePanel::Instance().HideToast(_message.Kind);
}
