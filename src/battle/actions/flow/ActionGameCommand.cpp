/*
 * Sets or clears one of two camera options on the game; a skipped action does so too, since OnSkip
 * runs the same PerformCommand.
 */
#include "battle/actions/flow/ActionGameCommand.h"

#include "battle/actions/reading/ActionTable.h"

BATTLE_ACTION("gc", ActionGameCommand);

void ActionGameCommand::DoReadJSON(const engine::Json& element) {
    _command = element["cmd"][0].TextOr("");
    _value = element["cmd"][1].TextOr("");
}

void ActionGameCommand::PerformCommand() {
    if (_command != "fixedCam" && _command != "freeCam") return;
    // A value of "0" becomes nullopt; any other, even an empty one, is passed on as text.
    Game->SetOption(_command, _value == "0" ? std::nullopt : std::optional(_value));
}

void ActionGameCommand::OnPerform(bool) {
    PerformCommand();
    ActionCompleted();
}

void ActionGameCommand::OnSkip(bool) { PerformCommand(); }
