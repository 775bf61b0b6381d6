#pragma once
#include "gui/elements/GUIElement.h"

#include <deque>
#include <functional>
#include <string>
#include <vector>

class UIFader;
namespace engine {
class Label;
}

// A narrator's lines, one after the other, in real time.
class StoryTextSequence : public GUIElement {
  public:
    using Callback = std::function<void()>;

    engine::Ref<engine::Label> Text{};  // its object also has a UIFader
    bool AllowSkipLast = false;
    float LineDuration = 0;  // seconds; a long line stays until there was time to read it
    float FadeInDelay = 0, FadeInTime = 0, FadeOutTime = 0;

    Callback CallbackLineStarted{};                      // called as each line starts
    Callback CallbackLastLineStarted{}, CallbackDone{};  // each is called once

    void Init(const std::vector<std::string>& lines);
    void Stop();  // ends the lines without any callback
    void Skip();  // does nothing while a line is so new that the player can't have seen it

    void DoAwake() override;
    void OnFrame() override;

  private:
    void StartNextLine();
    void FadeOut(float seconds);

    engine::Ref<UIFader> _fader{};
    std::deque<std::string> _lines{};
    double _lineStart = 0;  // unscaled seconds
    float _lineTimer = 0;
    bool _readyForNextLine = false;
    bool _canSkip = false;
};
