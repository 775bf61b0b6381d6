#pragma once
#include "engine/core/Ref.h"

#include <cstdint>
#include <functional>
#include <string>

namespace engine {
class Label;
class Object;
}  // namespace engine

// A battle's wait for a tap anywhere, and the words "Click to continue".
class TapWait {
  public:
    // What the wait needs of its screen. Both are set in the layout.
    struct Screen {
        engine::Ref<engine::Object> ModalScreen{};          // catches all taps from `Begin` until `End`
        engine::Ref<engine::Label> LabelClickToContinue{};  // to hide it, hide its parent
    };
    explicit TapWait(const Screen& screen) : _screen(screen) {}

    // Calls `tapped` once: at the next tap or, if `seconds` is above 0, after that many real seconds. Drops
    // the callback of the last wait. Taps are caught until `End`, as most callbacks begin the next wait.
    int32_t Begin(std::function<void()> tapped, float seconds);  // returns the wait's number
    bool End(int32_t number);  // 0: the current wait. Returns false if a later wait has begun.
    int32_t Current() const { return _number; }

    // `isTold` as in `Count`. What the player reads stays for 0.3 seconds: the second of two quick taps was
    // not meant for it.
    void Tap(bool isTold);
    // Called in each frame. `isTold`: whether the player sees speech or a text box. He may not know that they
    // wait for his tap, so "Click to continue" shows after 2.5 seconds.
    void Count(bool isTold);
    void ShowClickToContinue(bool show, const std::string& text);  // "Click", then `text` or "to continue"

  private:
    void Finish();
    void EndReminder();

    const Screen& _screen;
    std::function<void()> _tapped{};
    int32_t _number = 0;
    double _since = 0;  // unscaled seconds
    float _left = 0;    // real seconds until the callback is called without a tap; 0: never
    float _waited = 0;  // real seconds for which speech or a text box has waited for a tap
    bool _reminds = false;
};
