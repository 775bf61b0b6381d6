#pragma once
#include <string>

// A short message that comes over the screens and goes by itself or when it is told to.
struct IInGameMessage {
    virtual ~IInGameMessage() = default;
    virtual void Show(const std::string& text, float scale) = 0;
    // Seconds of game time; 0: until it is hidden.
    virtual void Show(const std::string& title, const std::string& subTitle, float seconds, float scale) = 0;
    virtual void Hide() = 0;
    virtual void HideNow() = 0;  // without its animation
};
