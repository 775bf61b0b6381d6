#pragma once
#include "engine/core/Routine.h"
#include "screens/battle/story/BaseBubble.h"

#include <functional>
#include <string>

namespace engine {
class CanvasGroup;
class Label;
}  // namespace engine

// Speech of a unit on the board.
class SpeechBubble : public BaseBubble {
  public:
    using Callback = std::function<void()>;

    engine::Ref<engine::Label> Text{};
    int MaxLineLength = 0;  // in characters; half as many more for a text that needs more than two lines
    int FirstSplitMinSize = 0, LastSplitMinSize = 0;
    bool MarkSmallWords = false;

    // After `seconds` of game time the bubble disappears, and calls back; 0: it stays until it is hidden.
    void Show(engine::Object& target, const std::string& text, float seconds, Callback timerCallback);
    void Hide(bool force);  // without `force`, a bubble whose time runs stays
    void Hide() override { Hide(true); }
    void DoUpdate() override;

  private:
    engine::Routine Appear();
    std::string InLines(const std::string& text) const;

    float _timer = 0;
    Callback _timerCallback{};
};
