/*
 * Offers the next stages as a list of answers. The option with id -1 gets no button in the list,
 * as ClickDefault chooses it.
 */
#include "screens/battle/story/DialogueNextLevelInterface.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"

#include <utility>

AUTHORED(DialogueNextLevelInterface, DialogueBaseInterface, ClickDefault);

engine::Ref<DialogueNextLevelInterface> DialogueNextLevelInterface::Instance;

namespace {

constexpr int32_t StraightOn = -1;

}  // namespace

void DialogueNextLevelInterface::DoAwake() {
    if (engine::BecomeInstance(*this)) Hide();
}

void DialogueNextLevelInterface::Show(const engine::Json& options, Choice choiceCallback) {
    Open(std::move(choiceCallback));
    // A forcedOption of -1 is below 0, so no answer is struck out.
    CreateOptions(options, -1, StraightOn);
}

void DialogueNextLevelInterface::ClickDefault() { ClickOption(StraightOn); }
