#pragma once
#include "engine/core/Ref.h"

#include <glm/vec2.hpp>

class GUIScreen;

// Makes taps, long taps and holds for the current screen out of a finger beside all widgets. A long tap that
// means nothing there is a slow tap. The screen on which a press began gets its end, whichever is open by
// then.
class PressTracker {
  public:
    struct Limits {
        float Time = 0;      // seconds
        float Distance = 0;  // pixels, squared
    };
    void Begin();
    void Step(const Limits& limits);  // once a frame

  private:
    enum class Finger { Down, Released, Lost };
    static Finger Look();
    void End(bool isTap = false);
    bool StepPossibleClick(GUIScreen& screen, const Limits& limits,
                           Finger finger);  // true: the frame is done

    engine::Ref<GUIScreen> _screen{};  // while a finger is down
    bool _clickPossible = false;
    bool _hasSeen = false;  // what the player touches
    bool _longClickStarted = false, _longClickDeclined = false;
    glm::vec2 _mouseDownStartPos{0, 0};
    float _mouseDownTime = 0;
};
