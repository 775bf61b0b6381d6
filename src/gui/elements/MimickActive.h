#pragma once
#include "engine/core/Component.h"

#include <vector>

// Objects anywhere in the scene that are switched on and off with this one.
class MimickActive : public engine::Component {
  public:
    std::vector<engine::Ref<engine::Object>> Objects{};

    void OnEnabled() override { SwitchAll(true); }
    void OnDisabled() override { SwitchAll(false); }

  private:
    void SwitchAll(bool active);
};
