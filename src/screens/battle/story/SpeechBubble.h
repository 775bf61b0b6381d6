#pragma once
#include "engine/core/Routine.h"
#include "screens/battle/story/BaseBubble.h"

#include <functional>
#include <string>

namespace engine {
class CanvasGroup;
class Label;
}  // namespace engine

// What somebody on the board says.
class SpeechBubble : public BaseBubble {
  public:
    using Callback = std::function<void()>;

    engine::Ref<engine::Label> Text{};
    int MaxLineLength = 0;  // in characters; half as many more for a text of more than two lines
    int FirstSplitMinSize = 0, LastSplitMinSize = 0;
    bool MarkSmallWords = false;

    // Goes by itself after these seconds of game time, and calls; 0: stays until it is hidden.
    void Show(engine::Object& target, const std::string& text, float seconds, Callback timerCallback);
    void Hide(bool force);  // else not while its time runs
    void Hide() override { Hide(true); }
    void DoUpdate() override;

  private:
    engine::Routine Appear();
    std::string InLines(const std::string& text) const;

    float _timer = 0;
    Callback _timerCallback{};
};
