#pragma once

// A text whose animation says itself when it is over.
struct IPopupText {
    virtual ~IPopupText() = default;
    virtual void OnAnimationDone() = 0;
};
