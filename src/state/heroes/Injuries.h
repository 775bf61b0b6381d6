#pragma once
#include <cstdint>

// With so many a hero stays in bed.
constexpr bool HasToRest(int32_t injuries) { return injuries >= 3; }
