#pragma once
#include "engine/core/Clock.h"

#include <string>
#include <string_view>

// How texts and names of players, and the times of messages, are shown.

// The time of a message: "14:05" today, "24/12 14:05" on other days, with the year after 365 days.
std::string MessageTime(engine::Clock::Ticks local);
// The name of a player or a clan, for use within a text of the game. Names over 32 characters are cut.
std::string ShownName(const std::string& name);
// A text written by a player, with at most `lines` lines: the last one holds the rest of the text.
std::string ShownText(std::string_view text, int lines = 100);
