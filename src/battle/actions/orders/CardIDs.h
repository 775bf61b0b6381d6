#pragma once
#include "state/cards/ServerCard.h"

#include <fmt/format.h>

#include <string>
#include <vector>

// Lists the cards' ids as orders send them: "101,105".
inline std::string CardIDs(const RecordList<ServerCard>& cards) {
    std::vector<int32_t> ids;
    for (const auto& card : cards) ids.push_back(card->CardID);
    return fmt::format("{}", fmt::join(ids, ","));
}
