/*
 * Supplies what figures share however they animate: plain orders that only call back, sliding,
 * facing, removal, sounds, and two ways to call back later. CallAfter waits a known number of
 * seconds, while EnterState keeps the callback in `_currentCallback` until
 * AnimationCompleteCallback or a timer fetches it. Destroy calls back first and removes the unit
 * afterwards, with a routine in between if the unit can be seen. In Knockback, Destroy and
 * CallAfter, IsOff decides between doing the work now and spreading it over time.
 */
#include "battle/figures/animators/HeroAnimator.h"

#include "battle/board/BattleBoard.h"
#include "battle/board/BattleStory.h"
#include "battle/board/TileDirections.h"
#include "battle/figures/units/GameHero.h"
#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Surely.h"
#include "engine/core/Tween.h"
#include "engine/scene/Camera.h"
#include "engine/sound/Sound.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/text/Util.h"

#include <utility>

AUTHORED(HeroAnimator, Component, RunSpeed, SoundAttackType, SoundAttack, SoundTakeHit, SoundDie, SoundWalk,
         SoundWalkOnce, AnimationCompleteCallback);

namespace {

// LongestDeath caps two waits: the one for the death clip in DoDestroy and the one for the
// controller's report in EnterState.
constexpr float LongestDeath = 12, RestsForSeconds = 1.5F, SlideSeconds = 0.2F;

}  // namespace

engine::Object& HeroAnimator::Unit() const { return GameUnit ? GameUnit->Host() : Host(); }
engine::Object& HeroAnimator::Anchor() const { return GameUnit ? GameUnit->GetAnchor() : Host(); }

void HeroAnimator::MeleeAttack(glm::vec3, bool, Callback onHit, Callback done, std::function<bool()>) {
    Call(onHit);
    Call(done);
}

void HeroAnimator::Move(const std::vector<glm::vec3>&, Callback done) { Call(done); }
void HeroAnimator::Teleport(glm::vec3, Callback done) { Call(done); }
void HeroAnimator::Die(Callback done, bool) { Call(done); }
void HeroAnimator::Rise(Callback done, bool) { Call(done); }
void HeroAnimator::AnimWin(Callback done) { Call(done); }
void HeroAnimator::AnimLose(Callback done) { Call(done); }

// Also moves units without legs, such as chests: they must stand on their new tile.
void HeroAnimator::Knockback(glm::vec3 destination, Callback done) {
    // A unit that is off skips the slide, so it already stands at the destination when the
    // callback runs.
    if (IsOff())
        Unit().Transform().SetPosition(destination);
    else
        engine::Tweens::Move(Unit(), destination, SlideSeconds, {.Curve = engine::Ease::QuintInOut});
    Call(done);
}

void HeroAnimator::Face(int32_t facing) {
    engine::Transform& anchor = Anchor().Transform();
    anchor.LookAt(anchor.Position() + TileDirections::GetDirectionVector(facing));
}

void HeroAnimator::SetIdleToCasual(bool casual) {
    _idleCasual = casual;
    UpdateIdleMode();
}

// ---- removing the unit ------------------------------------------------------------------------------------

void HeroAnimator::Destroy(bool instant, Callback done) {
    // The routine belongs to this component, so it also removes a unit that is hidden meanwhile.
    if (!instant && !IsOff()) {
        engine::StartRoutineFor(*this, DoDestroy(std::move(done)));
        return;
    }
    Call(done);
    RemoveUnit();
}

engine::Routine HeroAnimator::DoDestroy(Callback done) {
    // Ends when the death clip is over, the object is switched off or 12 seconds have passed, so a
    // looping clip cannot hold up the removal.
    for (float time = 0; IsDiePlaying() && !IsOff() && time < LongestDeath; time += engine::Clock::Delta())
        co_await engine::NextFrame();
    // The callback does not wait for the rest and the speech below, which only delay the removal.
    Call(done);
    co_await engine::Seconds(RestsForSeconds);
    // Waits for the hero's last words: without him, their bubble would no longer move with the board.
    while (IsSpeaking()) co_await engine::NextFrame();
    RemoveUnit();
}

bool HeroAnimator::IsSpeaking() const {
    const auto* hero = dynamic_cast<GameHero*>(GameUnit.Get());
    return hero && BattleStory::Instance().IsSpeaking(hero->SpeechPosition());
}

void HeroAnimator::RemoveUnit() {
    // The cast gives null for no unit and for a unit of another kind, and then nothing is removed.
    if (auto* hero = dynamic_cast<GameHero*>(GameUnit.Get())) hero->DestroyAnimDone();
}

// ---- ends of animations -----------------------------------------------------------------------------------

void HeroAnimator::CallAfter(float seconds, Callback done) {
    if (!done) return;
    if (IsOff()) return done();
    StartRoutine(WaitAndCall(seconds, engine::Surely(*this, std::move(done))));
}

engine::Routine HeroAnimator::WaitAndCall(float seconds, Callback done) {
    co_await engine::Seconds(seconds);
    done();
}

void HeroAnimator::EnterState(engine::Animator* player, int state, bool instant, Callback done) {
    const bool atOnce = instant || !player || !player->IsReady();
    if (player) {
        player->SetBool("Instant", atOnce);
        player->SetInt("State", state);
    }
    // The timer of an earlier order must not end this one: after a death at 0 seconds, its timer
    // would call back a rising that began at 10 seconds after only 2.
    CancelCalls();
    _currentCallback = nullptr;
    if (atOnce) return Call(done);
    if (!done) return;
    _currentCallback = engine::Surely(*this, std::move(done));
    CallLater(LongestDeath, &HeroAnimator::AnimationCompleteCallback);
}

// Empties the member before the call, so that the callback can give a new order that stores its
// own, and a report and the timer together still call only once.
void HeroAnimator::AnimationCompleteCallback() { Call(std::exchange(_currentCallback, nullptr)); }

void HeroAnimator::OnDisabled() { _currentCallback = nullptr; }

// ---- sounds and effects -----------------------------------------------------------------------------------

void HeroAnimator::PlayAtCamera(const Clips& sounds) const {
    const engine::Camera* camera = engine::Camera::Main();
    AudioUtil::PlayClipAtPoint(Util::GetRandomItem(sounds),
                               camera ? camera->Host().Transform().Position() : glm::vec3(0), 1);
}

void HeroAnimator::PlayAttackSound(float delay) const {
    // NA uses the model's own sounds, if there are any. Other types ask the shared config, with
    // metal armour as the target, and stay silent without one.
    if (SoundAttackType == AttackWeaponType::NA) {
        if (!SoundAttack.empty()) AudioUtil::PlayClip2D(Util::GetRandomItem(SoundAttack), 1, delay);
    } else if (SoundConfig::Instance) {
        SoundConfig::Instance->PlayAttackSound(SoundAttackType, AttackTargetBodyType::MetalArmor, delay);
    }
}

void HeroAnimator::ShowEffect(const engine::Ref<engine::Object>& effect, glm::vec3 point) {
    if (!effect) return;
    engine::Object& shown = engine::Copy(*effect, BattleBoard::Instance().EffectPlace());
    shown.Transform().SetPosition(point);
    shown.Transform().SetRotation({1, 0, 0, 0});
}
