#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

// The left Control key and G hide all widgets, and bring them back.
class ToggleGUI : public engine::Component {
  public:
    engine::Ref<engine::Object> GUI{};

    void OnFrame() override;
};
