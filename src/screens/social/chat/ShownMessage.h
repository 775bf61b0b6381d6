#pragma once
#include "engine/core/Clock.h"

#include <string>
#include <string_view>

// Texts that chat lines and letters share.

// When something was said: "14:05" today, else "24/12 14:05".
std::string MessageTime(engine::Clock::Ticks local);
// The name of a player or a clan, to stand within a text of the game. After 32 characters it ends with dots.
std::string ShownName(const std::string& name);
// A text written by a player, in so many lines at most: the last one holds the rest.
std::string ShownText(std::string_view text, int lines = 100);
