#pragma once
#include "engine/core/Component.h"

#include <vector>

// Switches objects anywhere in the scene on and off together with its own.
class MimickActive : public engine::Component {
  public:
    std::vector<engine::Ref<engine::Object>> Objects{};

    void OnEnabled() override { SwitchAll(true); }
    void OnDisabled() override { SwitchAll(false); }

  private:
    void SwitchAll(bool active);
};
