#include "battle/figures/animators/HeroAnimator.h"

#include "battle/board/TileDirections.h"
#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/sound/Sound.h"

AUTHORED(HeroAnimator, Component, RunSpeed, SoundAttackType, SoundAttack, SoundTakeHit, SoundDie, SoundWalk,
         SoundWalkOnce);

namespace {

constexpr float LongestDeath = 12, RestsForSeconds = 1.5F;

void Call(const HeroAnimator::Callback& done) {
    if (done) done();
}

}  // namespace

engine::Object& HeroAnimator::Anchor() const { return GameUnit ? GameUnit->GetAnchor() : Host(); }

void HeroAnimator::MeleeAttack(glm::vec3, bool, Callback onHit, Callback done, std::function<bool()>) {
    Call(onHit);
    Call(done);
}

void HeroAnimator::Move(const std::vector<glm::vec3>&, Callback done) { Call(done); }
void HeroAnimator::Knockback(glm::vec3, Callback done) { Call(done); }
void HeroAnimator::Teleport(glm::vec3, Callback done) { Call(done); }
void HeroAnimator::Die(Callback done, bool) { Call(done); }
void HeroAnimator::Rise(Callback done, bool) { Call(done); }
void HeroAnimator::AnimWin(Callback done) { Call(done); }
void HeroAnimator::AnimLose(Callback done) { Call(done); }

void HeroAnimator::Face(int32_t facing) {
    engine::Transform& anchor = Anchor().Transform();
    anchor.LookAt(anchor.Position() + TileDirections::GetDirectionVector(facing));
}

void HeroAnimator::SetIdleToCasual(bool casual) {
    _idleCasual = casual;
    UpdateIdleMode();
}

void HeroAnimator::Destroy(bool instant, Callback done) {
    if (!instant && Host().IsActiveInTree()) {
        StartRoutine(DoDestroy(std::move(done)));
        return;
    }
    Call(done);
    if (auto* hero = dynamic_cast<GameHero*>(GameUnit.Get())) hero->DestroyAnimDone();
}

engine::Routine HeroAnimator::DoDestroy(Callback done) {
    for (float time = 0; IsDiePlaying() && time < LongestDeath; time += engine::Clock::Delta())
        co_await engine::NextFrame();
    Call(done);
    co_await engine::Seconds(RestsForSeconds);
    if (auto* hero = dynamic_cast<GameHero*>(GameUnit.Get())) hero->DestroyAnimDone();
}
