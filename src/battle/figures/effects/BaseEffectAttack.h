#pragma once
#include "battle/board/AttackRecord.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/core/Pool.h"

#include <functional>
#include <glm/vec3.hpp>
#include <string>

class GameHero;

// What flies, strikes or burns from an attacker to his targets. With the record of an attack it strikes each
// entry when it arrives there, with GameHero::Strike; for a card it only shows the way. It ends once, by
// itself, with or without targets; what it has not struck by then the attacker does.
//
// Effects lie below BattleBoard::EffectPlace and may come from a pool: OnInit begins anew, also with what an
// earlier use has spent.
class BaseEffectAttack : public engine::Component, public engine::HearsPool {
  public:
    using Callback = std::function<void()>;

    // ---- set on each template ----
    std::string Name{};
    float DestroyDelayAfterComplete = 0;  // seconds
    bool PositionOnAttacker = false;      // begins above him, wherever his shots leave him
    bool TrackCam = true;                 // the camera follows

    // From where the attacker's shots leave him.
    static BaseEffectAttack* Instantiate(const engine::Object& source, GameHero& attacker,
                                         const AttackPointer& attack, Callback finished);
    static BaseEffectAttack* Instantiate(const engine::Object& source, GameHero* attacker, glm::vec3 origin,
                                         const AttackPointer& attack, Callback finished);
    static BaseEffectAttack* InstantiateNonAttack(const engine::Object& source, GameHero& attacker,
                                                  GameHero& target, Callback finished);
    static BaseEffectAttack* InstantiateOrSpawn(const engine::Object& source, glm::vec3 position);

    // Without targets of its own it has those of the attack.
    void Init(GameHero* attacker, glm::vec3 origin, const AttackPointer& attack,
              const AttackRecord::Entries& targets, Callback finished);
    virtual void Fire() {}  // a part of a volley is let go

    glm::vec3 TargetPos{0};  // where a part of a volley flies to; set before Init

    void OnStarted() override;
    void OnDisabled() override;
    void OnTakenBack() override;

  protected:
    virtual void OnInit() { Completed(); }
    virtual engine::Routine CamToTarget();
    void Completed();  // once for each Init
    void Despawn();

    glm::vec3 Origin{0};
    AttackPointer Attack{};  // none for a card and for parts of volleys
    AttackRecord::Entries TargetAttacks{};

  private:
    Callback _finishedCallback{};
};
