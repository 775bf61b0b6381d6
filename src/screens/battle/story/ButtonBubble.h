#pragma once
#include "screens/battle/story/BaseBubble.h"

#include <functional>

namespace engine {
class Label;
}

// A mark over a person to talk to, or a thing to look at.
class ButtonBubble : public BaseBubble {
  public:
    enum class BubbleType { Dialogue, Quest, Examine };
    using Callback = std::function<void(int32_t)>;

    engine::Ref<engine::Label> Text{};  // the mark
    engine::Ref<engine::Object> IconMagnify{};

    void Show(engine::Object& target, BubbleType type, bool dimmed, Callback clickCallback);
    void ClickBubble();

  private:
    void Dim();

    Callback _clickCallback{};
};
