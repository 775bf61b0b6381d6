#pragma once
#include "engine/core/Clock.h"

#include <string>

// What lines and letters have in common on the screen.

// When something was said: "14:05" today, else "24/12 14:05".
std::string MessageTime(engine::Clock::Ticks local);
// Who has said it, to stand beside words of ours. No name is so long that it leaves its place.
std::string ShownName(const std::string& name);
