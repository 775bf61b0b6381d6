#pragma once
#include "battle/figures/looks/PortraitCamPos.h"
#include "engine/core/Object.h"

#include <glm/gtc/quaternion.hpp>

class GameHero;

// Holds a portrait camera before the face of the unit in the container.
class CamFollowHead : public engine::Component {
  public:
    engine::Ref<engine::Object> ModelContainer{};
    PortraitTypes Tag = PortraitTypes::All;

    void Follow();  // moves the camera now; OnFrame calls this too
    GameHero* HeroModel() const { return _heroModel.Get(); }
    // Null: the camera is at the hero's head, turned as authored.
    PortraitCamPos* CamPos() const { return _camPos.Get(); }

    void OnCreated() override;
    void OnFrame() override { Follow(); }

  private:
    engine::Ref<GameHero> _heroModel{};
    engine::Ref<PortraitCamPos> _camPos{};
    glm::quat _rotOrig{1, 0, 0, 0};
};
