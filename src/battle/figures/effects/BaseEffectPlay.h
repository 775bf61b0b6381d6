#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/core/Pool.h"

#include <functional>

class GameHero;

// An effect at a hero who plays a card without another target. The battle goes on before the effect has
// faded. An effect that is switched off or destroyed half way drops its callback: give callbacks made with
// engine::Surely.
class BaseEffectPlay : public engine::Component, public engine::HearsPool {
  public:
    using Callback = std::function<void()>;

    // ---- set on each template; seconds from the start of the effect ----
    float CompletionTime = 0, DestroyTime = 0;

    // Returns none if the template has no such component.
    static BaseEffectPlay* InstantiatePlayEffect(const engine::Object& source, GameHero& hero, Callback done);
    void Play(GameHero& hero, Callback done);
    void EffectCompleted();  // calls `done`, once for each Play

    void OnDisabled() override;
    void OnTakenBack() override;

  protected:
    virtual engine::Routine DoPlay();

    engine::Ref<GameHero> _hero{};
    double _timeDestroy = 0;

  private:
    Callback _callback{};
};
