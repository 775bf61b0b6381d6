#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/data/EnumNames.h"
#include "foundation/sound/SoundConfig.h"

#include <functional>
#include <glm/vec3.hpp>
#include <memory>
#include <vector>

class GameUnit;
namespace engine {
class Animator;
}

// Moves a unit's model, for GameHero on the board and for screens. It is a component of the unit's own
// object. This base class plays no animations and does not walk: most orders only call back.
//
// Every order calls back once, even if the unit is switched off meanwhile: derived classes use engine::Surely
// to wrap the callbacks that they keep or hand on, and drop them when they are switched off. An order does
// not call back if the unit is destroyed, or if InterruptAndIdle ends a walk or a swing. On an object that is
// switched off, an order takes full effect at once, and calls back. Only a swing still waits until
// `confirmed` returns true.
class HeroAnimator : public engine::Component {
  public:
    using Callback = std::function<void()>;
    using Clips = std::vector<std::shared_ptr<engine::Sound>>;
    enum class AnimationState { None, Move, Knockback };

    // ---- set on each model ----
    float RunSpeed = 4;                                       // units a second
    AttackWeaponType SoundAttackType = AttackWeaponType::NA;  // NA: one of SoundAttack
    Clips SoundAttack{}, SoundTakeHit{}, SoundDie{};
    std::shared_ptr<engine::Sound> SoundWalk{};
    bool SoundWalkOnce = false;

    engine::Ref<::GameUnit> GameUnit{};
    AnimationState CurrentState = AnimationState::None;

    virtual void InterruptAndIdle() {}  // ends a walk or a swing at once, and drops its callbacks
    virtual bool IsDiePlaying() const { return false; }
    // Stops in the middle of the swing until `confirmed` returns true; without `confirmed` it does not wait.
    virtual void MeleeAttack(glm::vec3 target, bool playSound, Callback onHit, Callback done,
                             std::function<bool()> confirmed);
    virtual void Move(const std::vector<glm::vec3>& destinations, Callback done);
    virtual void Face(int32_t facing);                             // a number of TileDirections
    virtual void Knockback(glm::vec3 destination, Callback done);  // calls back at once, and slides on
    virtual void Teleport(glm::vec3 destination, Callback done);
    virtual void TakeHit() {}
    virtual void Die(Callback done, bool instant);
    virtual void Destroy(bool instant, Callback done);  // calls back, and then removes the unit
    virtual void SetEnabled(bool /*enabled*/) {}
    virtual void Rise(Callback done, bool instant);
    virtual void AnimIdle(bool /*forceNow*/) {}
    virtual void AnimIdleNonCombat(bool /*forceNow*/) {}
    virtual void AnimWin(Callback done);
    virtual void AnimLose(Callback done);
    virtual void ModifySpeed_Idle(float /*factor*/) {}  // 0 or less: the usual speed again
    virtual void UpdateIdleMode() {}
    void SetIdleToCasual(bool casual);
    void AnimationCompleteCallback();  // a clip or a state tells that death or rising is over

    void OnDisabled() override;

  protected:
    virtual engine::Routine DoDestroy(Callback done);
    void RemoveUnit();
    bool IsSpeaking() const;
    engine::Object& Unit() const;  // the object that moves
    // The object that turns: the unit's anchor, or without a unit this object.
    engine::Object& Anchor() const;
    bool IsOff() const { return !Host().IsActiveInTree(); }

    static void Call(const Callback& done) {
        if (done) done();
    }
    // Calls at once on an object that is off, and in the next frame if the object is switched off meanwhile.
    void CallAfter(float seconds, Callback done);
    // Puts a controller into a state and calls back when the state ends: at once if the animation cannot be
    // seen, and after 12 seconds if the controller never reports the end.
    void EnterState(engine::Animator* player, int state, bool instant, Callback done);

    void PlayAtCamera(const Clips& sounds) const;  // plays one of the sounds
    void PlayAttackSound(float delay) const;
    static void ShowEffect(const engine::Ref<engine::Object>& effect, glm::vec3 point);

    bool _dead = false;
    bool _idleCasual = false;

  private:
    engine::Routine WaitAndCall(float seconds, Callback done);

    Callback _currentCallback{};
};
ENUM_NAMES(HeroAnimator::AnimationState, None, Move, Knockback)
