#include "battle/actions/stage/ActionNarrateCharacter.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "engine/core/Log.h"
#include "engine/core/Surely.h"
#include "foundation/text/Util.h"

BATTLE_ACTION("nc", ActionNarrateCharacter);

void ActionNarrateCharacter::DoReadJSON(const engine::Json& element) {
    _heroIDs = JSONSerializable::SimpleListFromJSON_Int(element["hid"]);
    const auto parts = Util::Split(element["cmd"].View(), '=');
    _command = parts[0];
    if (parts.size() > 1) _value = parts[1];
}

void ActionNarrateCharacter::OnPerform(bool) {
    const LevelManager::Heroes heroes = LevelManager::Instance->GetHeroes(_heroIDs);
    if (heroes.empty()) {
        engine::LogWarning("ActionNarrateCharacter: No heroIDs found");
        return ActionCompleted();
    }
    _count = heroes.size();
    const auto done = [this] {
        if (--_count == 0) ActionCompleted();
    };
    for (GameHero* hero : heroes) hero->Narrate(_command, _value, engine::Surely(*this, done), false);
}

void ActionNarrateCharacter::OnSkip(bool) {
    for (GameHero* hero : LevelManager::Instance->GetHeroes(_heroIDs))
        hero->Narrate(_command, _value, {}, true);
}
