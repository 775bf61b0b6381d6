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
// entry when it arrives there, with GameHero::Strike; for a card it only shows the way. It ends once, by
// itself, with or without targets; what it has not struck by then the attacker does.
//
// Effects lie below BattleBoard::EffectPlace and may come from a pool: OnInit begins anew, also with what an
// earlier use has spent. Switched off or destroyed half way, an effect drops its callback: whoever waits has
// wrapped it with engine::Surely.
class BaseEffectAttack : public engine::Component, public engine::HearsPool {
  public:
    using Callback = std::function<void()>;

    // ---- set on each template ----
    std::string Name{};
    float DestroyDelayAfterComplete = 0;  // seconds
    bool PositionOnAttacker = false;      // begins above the attacker, wherever his shots leave him
    bool TrackCam = true;                 // the camera follows

    // From where the attacker's shots leave him.
    static BaseEffectAttack* Instantiate(const engine::Object& source, GameHero& attacker,
                                         const AttackPointer& attack, Callback finished);
    static BaseEffectAttack* Instantiate(const engine::Object& source, GameHero* attacker, glm::vec3 origin,
                                         const AttackPointer& attack, Callback finished);
    static BaseEffectAttack* InstantiateNonAttack(const engine::Object& source, GameHero& attacker,
                                                  GameHero& target, Callback finished);
    // None for a template that is no such effect.
    static BaseEffectAttack* InstantiateOrSpawn(const engine::Object& source, glm::vec3 position);

    // Without targets of its own it has those of the attack.
    void Init(GameHero* attacker, glm::vec3 origin, const AttackPointer& attack,
              const AttackRecord::Entries& targets, Callback finished);
    // As a part of another effect, which says where it goes. The camera follows only one with targets.
    void InitPart(glm::vec3 origin, glm::vec3 aim, const AttackPointer& attack,
                  const AttackRecord::Entries& targets, Callback finished);
    virtual void Fire() {}  // a part of a volley is let go
    void Mute();            // for this use

    void OnDisabled() override;
    void OnTakenBack() override;

  protected:
    virtual void OnInit() { Completed(); }
    virtual engine::Routine CamToTarget();
    static engine::Routine ShowSoon(glm::vec3 point);  // for CamToTarget
    void Completed();                                  // once for each Init
    bool IsPlaying() const { return _playing; }

    // The tile that the attack aims at, or the first target. Without either it stays where it begins.
    glm::vec3 AimPoint() const;
    void FaceAwayFrom(glm::vec3 point);
    void Strike(AttackRecord::TargetAttack& entry) const;  // nothing without an attack
    engine::Routine StrikeInTurn();                        // all entries, the first one at once
    // Comes once, also when its part is gone, but not in a later use.
    Callback InThisUse(Callback call);

    glm::vec3 Origin{0};
    AttackPointer Attack{};  // none for a card and for parts of volleys
    AttackRecord::Entries TargetAttacks{};

  private:
    void Begin(bool tracked, Callback finished);

    std::optional<glm::vec3> _aim{};
    Callback _finishedCallback{};
    bool _playing = false;
    uint32_t _use = 0;
    engine::Ref<engine::AudioSource> _muted{};
};
