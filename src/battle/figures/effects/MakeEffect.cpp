/*
 * Takes the effect from the pool if there is one that can supply it, else copies the template, and
 * gives both the same place and rotation.
 */
#include "battle/figures/effects/MakeEffect.h"

#include "battle/board/BattleBoard.h"
#include "engine/core/Pool.h"
#include "foundation/sound/MusicManager.h"

engine::Object& MakeEffect(const engine::Object& source, glm::vec3 at) {
    engine::Object* place = BattleBoard::Instance().EffectPlace();
    engine::Pool* pool = engine::Pool::Instance();
    engine::Object* pooled = pool ? pool->Spawn(source, at) : nullptr;
    engine::Object& effect = pooled ? *pooled : engine::Copy(source, place);
    // Only a pooled effect needs this: a copy was given its parent above.
    if (pooled) effect.SetParent(place);
    effect.Transform().SetPosition(at);
    effect.Transform().SetRotation({1, 0, 0, 0});
    if (MusicManager::Instance) MusicManager::Instance->AddToSoundEffectGroup(effect);
    return effect;
}
