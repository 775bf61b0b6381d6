/*
 * Turns the model towards a direction with a tween, or at once while its object is off.
 */
#include "battle/figures/animators/StaticAnimator.h"

#include "battle/board/TileDirections.h"
#include "engine/authored/Registry.h"
#include "engine/core/Tween.h"

AUTHORED(StaticAnimator, HeroAnimator);

void StaticAnimator::Face(int32_t facing) {
    engine::Object& anchor = Anchor();
    if (IsOff()) {
        // An unfinished turn could otherwise overwrite the new facing.
        engine::Tweens::Stop(anchor, "rotation");
        return HeroAnimator::Face(facing);
    }
    engine::Tweens::LookAt(anchor, anchor.Transform().Position() + TileDirections::GetDirectionVector(facing),
                           2);
}
