#pragma once
#include "engine/core/Component.h"

#include <glm/vec3.hpp>
#include <string>

// Small components that turn their objects or make them follow others.

// Turns its object in the direction in which the camera looks.
class Billboard : public engine::Component {
  public:
    bool VerticalOnly = false;  // stays upright
    void OnLateFrame() override;
};

// Turns its object away from the camera's place.
// No asset uses it yet.
class Billboard2 : public engine::Component {
  public:
    void OnLateFrame() override;
};

// No asset uses it yet.
class CamLookat : public engine::Component {
  public:
    engine::Ref<engine::Object> Target{};
    void OnFrame() override;
};

// Points the front of its object in the direction `LookAt` of the world. The object's top leans the same way
// as its parent's top; without a parent, upwards.
// No asset uses it yet.
class LookAtAxis : public engine::Component {
  public:
    glm::vec3 LookAt{0, 0, 1};
    void OnFrame() override;
};

// No asset uses it yet.
class FollowScale : public engine::Component {
  public:
    engine::Ref<engine::Object> FollowTarget{};
    void OnLateFrame() override;
};

// No asset uses it yet.
class FollowTargetLocal : public engine::Component {
  public:
    engine::Ref<engine::Object> Target{};
    void OnEnabled() override { Follow(); }
    void OnLateFrame() override { Follow(); }

  private:
    void Follow();
};

// No asset uses it yet.
class DestroyOnDisable : public engine::Component {
  public:
    void OnDisabled() override;
};

// Gives an object a text that code can read.
// No asset uses it yet.
class MiscData : public engine::Component {
  public:
    std::string Data0{};
};
