#include "battle/actions/stage/ActionNarrateLevelMod.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/level/LevelTemplate.h"

BATTLE_ACTION("nlm", ActionNarrateLevelMod);

void ActionNarrateLevelMod::DoReadJSON(const engine::Json& element) {
    _key = element["key"].TextOr("");
    _value = element["val"].TextOr("");
}

void ActionNarrateLevelMod::OnPerform(bool) {
    const auto& board = LevelManager::Instance->GameBoard;
    if (!board) return ActionCompleted();
    board->SetLevelModifierAction(_key, _value, Completion());
}

void ActionNarrateLevelMod::OnSkip(bool) {
    if (const auto& board = LevelManager::Instance->GameBoard) board->SetLevelModifierInitial(_key, _value);
}
