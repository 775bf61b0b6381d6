#include "state/cards/ServerHeroEquipment.h"

#include <fmt/ranges.h>

std::string ServerHeroEquipment::ToString() const { return fmt::format("{}", fmt::join(_cards, ",")); }
