#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

// A button by which a developer wins the battle at once.
class GUIDebugPanel : public engine::Component {
  public:
    engine::Ref<engine::Object> Content{};  // shown only in developer mode

    void ClickKillAll();

    void OnCreated() override;

  private:
    void RefreshState();
};
