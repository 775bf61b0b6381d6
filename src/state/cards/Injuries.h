#pragma once
#include <cstdint>

// With three injuries a hero can't fight until he has rested.
constexpr int32_t InjuriesToRest = 3;
constexpr bool HasToRest(int32_t injuries) { return injuries >= InjuriesToRest; }
