#pragma once
#include "battle/board/AttackRecord.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/core/Pool.h"

#include <functional>
#include <glm/vec3.hpp>
#include <optional>
#include <string>

class GameHero;
namespace engine {
class AudioSource;
}

// What flies, strikes or burns from an attacker to his targets. With the record of an attack it strikes each
// entry when it arrives there, with GameHero::Strike; for a card that is no attack it strikes no unit. It
// ends by itself, with or without targets; the attacker then strikes the targets that it has not struck.
//
// Effects lie below BattleBoard::EffectPlace and may come from a pool, so OnInit must reset what an earlier
// use has changed. An effect that is switched off or destroyed half way drops its callback: give callbacks
// made with engine::Surely.
class BaseEffectAttack : public engine::Component, public engine::HearsPool {
  public:
    using Callback = std::function<void()>;

    // ---- set on each template ----
    std::string Name{};
    float DestroyDelayAfterComplete = 0;  // seconds
    bool PositionOnAttacker = false;      // begins above the attacker, not at his RangeOrigin
    bool TrackCam = true;                 // the camera shows the target, if the attack has only one

    // Begins at the attacker's RangeOrigin; above him if he has none, or if PositionOnAttacker is set.
    static BaseEffectAttack* Instantiate(const engine::Object& source, GameHero& attacker,
                                         const AttackPointer& attack, Callback finished);
    static BaseEffectAttack* Instantiate(const engine::Object& source, GameHero* attacker, glm::vec3 origin,
                                         const AttackPointer& attack, Callback finished);
    static BaseEffectAttack* InstantiateNonAttack(const engine::Object& source, GameHero& attacker,
                                                  GameHero& target, Callback finished);
    // Returns none if the template has no such component.
    static BaseEffectAttack* InstantiateOrSpawn(const engine::Object& source, glm::vec3 position);

    // `targets`: empty for the targets of the attack.
    void Init(GameHero* attacker, glm::vec3 origin, const AttackPointer& attack,
              const AttackRecord::Entries& targets, Callback finished);
    // Begins as a part of another effect, which gives its target point. The camera moves only for a part with
    // targets.
    void InitPart(glm::vec3 origin, glm::vec3 aim, const AttackPointer& attack,
                  const AttackRecord::Entries& targets, Callback finished);
    virtual void Fire() {}  // called by MultiTargetProjectile on each part, after InitPart
    void Mute();            // silences the effect for this use

    void OnDisabled() override;
    void OnTakenBack() override;

  protected:
    virtual void OnInit() { Completed(); }
    virtual engine::Routine CamToTarget();
    static engine::Routine ShowSoon(glm::vec3 point);  // shows the point a moment later; for CamToTarget
    void Completed();                                  // ends the effect, once for each Init
    bool IsPlaying() const { return _playing; }

    // The point that InitPart was given; else the tile that the attack aims at, the first target, or the
    // point where the effect begins.
    glm::vec3 AimPoint() const;
    void FaceAwayFrom(glm::vec3 point);
    void Strike(AttackRecord::TargetAttack& entry) const;  // does nothing without an attack
    engine::Routine StrikeInTurn();                        // strikes all entries, the first one at once
    // Wraps a callback: it is called once, even if the part that holds it is destroyed, but never in a later
    // use of this effect.
    Callback InThisUse(Callback call);

    glm::vec3 Origin{0};
    AttackPointer Attack{};  // none for a card that is no attack, and for parts of volleys
    AttackRecord::Entries TargetAttacks{};

  private:
    void Begin(bool tracked, Callback finished);

    std::optional<glm::vec3> _aim{};
    Callback _finishedCallback{};
    bool _playing = false;
    uint32_t _use = 0;
    engine::Ref<engine::AudioSource> _muted{};
};
