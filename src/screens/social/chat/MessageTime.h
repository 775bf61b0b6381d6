#pragma once
#include "engine/core/Clock.h"

#include <string>

// When something was said: "14:05" today, else "24/12 14:05".
std::string MessageTime(engine::Clock::Ticks local);
