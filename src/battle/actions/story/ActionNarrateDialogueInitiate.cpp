/*
 * Lets the player pick whom or what to address: the options appear half a second after the action
 * starts, and the pick is sent with the parameters that `ActionNarrateDialogue::Answer` builds, so
 * both kinds of action answer in one form. The dialogue display is hidden when the action ends.
 */
#include "battle/actions/story/ActionNarrateDialogueInitiate.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/actions/story/ActionNarrateDialogue.h"
#include "battle/board/BattleStory.h"
#include "engine/core/Log.h"

BATTLE_ACTION("ni", ActionNarrateDialogueInitiate);

void ActionNarrateDialogueInitiate::DoReadJSON(const engine::Json& element) {
    _blockID = element["bid"].Int();
    _options = element["opt"];
}

void ActionNarrateDialogueInitiate::OnPerform(bool) {
    // Without options there is nothing to pick, so the action completes at once instead of waiting
    // for an answer.
    if (_options.Size() == 0) return ActionCompleted();
    engine::LogInfo("DIALOGUE INIT ACTION!!!");
    CallLater(0.5, &ActionNarrateDialogueInitiate::AskWhom);
}

void ActionNarrateDialogueInitiate::AskWhom() {
    const auto chosen = [this](int32_t option) {
        engine::LogInfo(fmt::format("DIALOGUE INIT SELECT: {}", option));
        _choice.Send(ActionNarrateDialogue::Answer(_blockID, option));
    };
    const auto failed = [](VanePackage&) { engine::LogInfo("DIAKLOGUE INI FAILED!"); };
    _choice.Ask(
        [this, chosen] { BattleStory::Instance().ShowDialogueInitiate(_options, _choice.Heard(chosen)); },
        {.Banner = "Combat Action Failed", .Undo = failed});
}

void ActionNarrateDialogueInitiate::OnEnded() { BattleStory::Instance().HideDialogue(); }
