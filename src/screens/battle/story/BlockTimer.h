#pragma once
#include "foundation/time/Timer.h"
#include "gui/elements/GUIElement.h"

#include <string>

namespace engine {
class Label;
}

// Shows that something is locked, and for how long. The code that shows it has to hide it.
class BlockTimer : public GUIElement {
  public:
    static engine::Ref<BlockTimer> Instance;
    engine::Ref<engine::Label> LabelTitle{}, LabelText{}, LabelTimer{};

    void Show(const std::string& title, const std::string& text, float secondsRemaining);

    void DoAwake() override;
    void OnEnabled() override;
    void OnDisabled() override;

  private:
    void RefreshTimer();

    bool _initialized = false;
    Timer _timer{};
};
