#pragma once
#include <cstdint>

// With three injuries a hero can't fight until he has rested.
constexpr bool HasToRest(int32_t injuries) { return injuries >= 3; }
