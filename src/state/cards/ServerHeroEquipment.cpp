/*
 * Converts worn equipment to and from comma-separated card ids; Read ignores ids after the third
 * and leaves missing places at 0.
 */
#include "state/cards/ServerHeroEquipment.h"

#include "foundation/text/Util.h"

#include <fmt/ranges.h>

ServerHeroEquipment ServerHeroEquipment::Read(const std::string& text) {
    ServerHeroEquipment worn;
    int place = 0;
    for (const auto& card : Util::Split(text, ',')) worn.SetCardID(place++, Util::ToInt(card));
    return worn;
}

std::string ServerHeroEquipment::ToString() const { return fmt::format("{}", fmt::join(_cards, ",")); }
