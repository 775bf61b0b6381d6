/*
 * Writes a hero's equipment as text, its entries separated by commas.
 */
#include "state/heroes/ServerHeroEquipment.h"

#include <fmt/ranges.h>

std::string ServerHeroEquipment::ToString() const { return fmt::format("{}", fmt::join(_cards, ",")); }
