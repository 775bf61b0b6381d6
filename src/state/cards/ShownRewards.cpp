/*
 * Builds cards from rewards, removing nulls before the sort because its comparison reads both
 * cards, and keeps the given order within a type.
 */
#include "state/cards/ShownRewards.h"

#include "state/cards/ServerCard.h"
#include "state/codes/ServerConst.h"

#include <algorithm>

RecordList<ServerCard> ReadShownRewards(const engine::Json& rewards) {
    RecordList<ServerCard> cards = ServerCard::CreateCardsFromRewards(rewards);
    std::erase(cards, nullptr);
    std::stable_sort(cards.begin(), cards.end(), [](const auto& a, const auto& b) {
        return ServerConst::TypeSortOrder(a->Type) < ServerConst::TypeSortOrder(b->Type);
    });
    return cards;
}
