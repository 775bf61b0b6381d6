/*
 * Turns the server's JSON about cards into records and numbers, and looks up cards and heroes by
 * their ids. Lookups on the table give false or none while there is no LevelManager, so actions
 * can call them without a check of their own.
 */
#include "battle/actions/cards/CardChange.h"

#include "battle/board/BattleBoard.h"
#include "battle/scene/LevelManager.h"
#include "engine/core/Log.h"
#include "foundation/text/Util.h"
#include "state/cards/ServerCard.h"

#include <algorithm>

RecordList<ServerCard> CardChange::ReadCards(const engine::Json& change) {
    RecordList<ServerCard> cards = JSONSerializable::ListFromJSON<ServerCard>(change["cs"]);
    std::erase_if(cards, [](const auto& card) { return card->CardID == 0; });
    return cards;
}

// "12|1" becomes 12, 1, 0, and parts after the third are ignored. If one part cannot be read, the
// numbers before it are dropped too, so callers never see half a card.
CardChange::Numbers CardChange::ReadNumbers(const engine::Json& text) {
    std::array<int32_t, 3> numbers{};
    const auto parts = Util::Split(text.View(), '|');
    const bool isRead = engine::Guard("numbers of a card", [&] {
        for (size_t i = 0; i < std::min(parts.size(), numbers.size()); ++i)
            numbers[i] = Util::ToInt(parts[i]);
    });
    return isRead ? Numbers(numbers) : std::nullopt;
}

bool CardChange::IsInHand(int32_t cardID) {
    if (!LevelManager::Instance) return false;
    const auto& hand = LevelManager::Instance->Table.PlayerHand();
    return std::any_of(hand.begin(), hand.end(), [&](const auto& card) { return card->CardID == cardID; });
}

std::shared_ptr<ServerCard> CardChange::InPlay(int32_t cardID) {
    return LevelManager::Instance ? LevelManager::Instance->Table.GetCardInPlay(cardID) : nullptr;
}

// A negative target means that the card lies on no hero.
GameHero* CardChange::HeroOf(const ServerCard& card) {
    return card.InPlayTargetID < 0 ? nullptr : BattleBoard::Instance().GetHero(card.InPlayTargetID);
}
