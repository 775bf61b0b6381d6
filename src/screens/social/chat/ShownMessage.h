#pragma once
#include "engine/core/Clock.h"

#include <string>
#include <string_view>

// What lines and letters have in common on the screen.

// When something was said: "14:05" today, else "24/12 14:05".
std::string MessageTime(engine::Clock::Ticks local);
// Of a player or a clan, to stand beside words of ours. A name that is too long for its place ends with dots.
std::string ShownName(const std::string& name);
// A longer text of another player, with its lines. What there is no room for goes on in the last one.
std::string ShownText(std::string_view text, int lines = 100);
