#pragma once
#include "engine/core/Component.h"

#include <memory>
#include <string>

class GameHero;
class ServerCard;
class SimpleAnimator;

// A unit whose shield is used up stands with the shield lowered.
class ShieldDownAnimation : public engine::Component {
  public:
    std::string ShieldDownAnimationName{};

    void Refresh();
    void CardInPlayUpdated(const std::shared_ptr<ServerCard>& card);

    void OnStarted() override;
    void OnEnabled() override;
    void OnDisabled() override;

  private:
    engine::Ref<GameHero> _gameHero{};
    engine::Ref<SimpleAnimator> _simpleAnimator{};
    std::string _defaultIdleAnimation{};
};
