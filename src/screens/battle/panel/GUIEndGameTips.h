#pragma once
#include "engine/core/Component.h"
#include "engine/core/Ref.h"

#include <cstddef>
#include <functional>
#include <string>
#include <vector>

namespace engine {
class Button;
class Label;
}  // namespace engine

// Tips after a battle, for the next one. The player turns the pages himself.
class GUIEndGameTips : public engine::Component {
  public:
    engine::Ref<engine::Label> Text{};
    engine::Ref<engine::Button> ButtonNext{}, ButtonContinue{};

    void Show(std::vector<std::string> tips, std::function<void()> callback);  // `tips` has at least one
    void ClickNextTip();  // after the last tip the first one shows again
    void ClickContinue();

  private:
    std::vector<std::string> _tips{};
    size_t _tipIndex = 0;
    std::function<void()> _callback{};
};
