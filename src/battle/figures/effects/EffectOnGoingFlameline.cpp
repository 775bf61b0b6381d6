/*
 * Turns the flames the way the unit looks and limits their lifetime to the flight to the end of
 * the line.
 */
#include "battle/figures/effects/EffectOnGoingFlameline.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"
#include "engine/scene/ParticlePlayer.h"

#include <glm/geometric.hpp>

AUTHORED(EffectOnGoingFlameline, EffectOngoingReaction, FlameLine);

namespace {

constexpr float FlameSpeed = 15;  // units a second

}  // namespace

void EffectOnGoingFlameline::React() {
    const auto* hero = Host().GetAbove<GameHero>();
    if (!hero || !FlameLine) return;
    const engine::Object& turned = hero->Anchor ? *hero->Anchor : hero->Host();
    // Turns the parent, so the particles keep their own local rotation.
    if (const engine::Object* line = FlameLine->Host().Parent())
        line->Transform().SetRotation(turned.Transform().Rotation());
    const BattleBoard& board = BattleBoard::Instance();
    const glm::vec3 end = board.TilePosition(board.LineEnd(hero->Pos(), hero->Facing));
    // 30 units at speed 15 give 2 seconds. This fits only if the particles fly at FlameSpeed.
    const float flight = glm::distance(hero->Host().Transform().Position(), end) / FlameSpeed;
    FlameLine->Lifetime = {flight, flight};
    FlameLine->Play();
}
