#pragma once
#include "engine/core/Ref.h"

#include <glm/vec2.hpp>

class GUIScreen;

// Turns touches beside all widgets into taps, long taps and holds of the current screen. A long tap that the
// screen declines counts as a slow tap. The end of a press goes to the screen on which it began, even if
// another one is open by then.
class PressTracker {
  public:
    struct Limits {
        float Time = 0;      // seconds
        float Distance = 0;  // pixels, squared
    };
    void Begin();
    void Step(const Limits& limits);  // to be called once a frame

  private:
    enum class Finger { Down, Released, Lost };
    static Finger Look();
    void End(bool isTap = false);
    bool StepPossibleClick(GUIScreen& screen, const Limits& limits,
                           Finger finger);  // returns true if nothing is left to do in this frame

    engine::Ref<GUIScreen> _screen{};  // the screen on which the press began; null without a press
    bool _clickPossible = false;
    bool _hasSeen = false;  // the player has had time to see what he touches
    bool _longClickStarted = false, _longClickDeclined = false;
    glm::vec2 _mouseDownStartPos{0, 0};
    float _mouseDownTime = 0;
};
