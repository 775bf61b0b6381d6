/*
 * Runs one hero movement at a time. Most buttons wrap their movement in a function and give it to
 * Play, which locks _busy and passes a callback that unlocks it at the end. Taking a hit is the
 * exception: it respects the lock but doesn't take it.
 */
#include "devtools/testers/HeroAnimationTest.h"

#include "battle/figures/animators/HeroAnimator.h"
#include "battle/figures/units/GameHero.h"
#include "battle/figures/units/HeroHud.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/Part.h"
#include "engine/scene/Camera.h"

AUTHORED(HeroAnimationTest, Component, MoveDestinations, AttackTarget, HitEffect, PlayRun, PlayTeleport,
         PlayAttackMeelee, PlayTakeHit, PlayDie, PlayStand, PlayWin, PlayLose);

void HeroAnimationTest::OnCreated() {
    _hero = engine::Part<GameHero>(Host());
    _hero->Host().Transform().SetLocalPosition({0, 0, 0});
    // The tester shows the bare hero, so its HUD goes if there is one.
    if (HeroHud* hud = _hero->Host().GetBelow<HeroHud>(engine::Parts::All)) engine::Destroy(hud->Host());
}

void HeroAnimationTest::Play(const std::function<void(HeroAnimator&, const Callback& done)>& movement) {
    // Sets the lock and tests its old value in one step. Only the done callback frees it, so a
    // movement that never calls it blocks all later ones.
    if (std::exchange(_busy, true)) return;
    movement(engine::Part<HeroAnimator>(Host()), [this] { AnimationDone(); });
}

void HeroAnimationTest::AnimationDone() {
    engine::LogInfo("ANIMATION DONE!");
    _busy = false;
}

glm::vec3 HeroAnimationTest::NextDestination() {
    // The counter grows without end and the remainder wraps it: with three destinations the order
    // is 0, 1, 2, 0. The list must not be empty, or the remainder divides by zero.
    return MoveDestinations[_currentMoveDest++ % MoveDestinations.size()]->Transform().Position();
}

void HeroAnimationTest::FaceCamera() const {
    const glm::vec3 eye = engine::Camera::Main()->Host().Transform().Position();
    // Aims at the ground point below the camera, so a hero at height 0 turns without tilting.
    _hero->GetAnchor().Transform().LookAt({eye.x, 0, eye.z});
}

void HeroAnimationTest::DoAttackHit() const {
    // Puts the effect one unit above the target's origin.
    if (HitEffect) engine::CopyAt(*HitEffect, AttackTarget->Transform().Position() + glm::vec3(0, 1, 0));
}

// ---- movements --------------------------------------------------------------------------------------------

void HeroAnimationTest::PlayRun() {
    // The destination is taken inside the function, so a press that Play ignores doesn't use one
    // up.
    Play([this](HeroAnimator& hero, const Callback& done) { hero.Move({NextDestination()}, done); });
}

void HeroAnimationTest::PlayTeleport() {
    Play([this](HeroAnimator& hero, const Callback& done) { hero.Teleport(NextDestination(), done); });
}

void HeroAnimationTest::PlayAttackMeelee() {
    Play([this](HeroAnimator& hero, const Callback& done) {
        // The first callback only places the hit effect; the second ends the movement and frees
        // the lock.
        hero.MeleeAttack(AttackTarget->Transform().Position(), true, [this] { DoAttackHit(); }, done, {});
    });
}

void HeroAnimationTest::PlayTakeHit() {
    // TakeHit gets no callback that could free the lock, so it only checks it. Another movement
    // can start right after it.
    if (!_busy) engine::Part<HeroAnimator>(Host()).TakeHit();
}

void HeroAnimationTest::PlayDie() {
    Play([](HeroAnimator& hero, const Callback& done) { hero.Die(done, false); });
}

void HeroAnimationTest::PlayStand() {
    Play([](HeroAnimator& hero, const Callback& done) { hero.Rise(done, false); });
}

void HeroAnimationTest::PlayWin() {
    Play([this](HeroAnimator& hero, const Callback& done) {
        // Turns the hero only once Play has accepted the movement, so a press during a run doesn't
        // twist it.
        FaceCamera();
        hero.AnimWin(done);
    });
}

void HeroAnimationTest::PlayLose() {
    Play([this](HeroAnimator& hero, const Callback& done) {
        FaceCamera();
        hero.AnimLose(done);
    });
}
