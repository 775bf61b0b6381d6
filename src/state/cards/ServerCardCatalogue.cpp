/*
 * Holds the shared card tables, and filters and sorts cards. ReadCards parses each element into a
 * new record and files it under its CardID, where battle records later look up what they are.
 * Filter tags are worked out once per card from its modifiers and its text, then kept as bits, so
 * InitFilterTags must run after the card is read and before HasCardFilterTag is asked.
 */
#include "engine/data/NameOrder.h"
#include "engine/data/Pattern.h"
#include "engine/data/Unicode.h"
#include "state/cards/ServerCard.h"
#include "state/codes/ServerConst.h"

RecordTable<ServerCard> ServerCard::StandardCards, ServerCard::ConsumableCards0, ServerCard::ConsumableCards1;

// The place in the array decides the group: the first is what getConsumableCards returns for
// "heal", the second for "power".
void ServerCard::ReadConsumableCards(const engine::Json& groups) {
    ReadCards(groups[0], ConsumableCards0);
    ReadCards(groups[1], ConsumableCards1);
}

void ServerCard::ReadCards(const engine::Json& cards, RecordTable<ServerCard>& table) {
    for (const engine::Json& element : cards) {
        const auto card = std::make_shared<ServerCard>(element);
        if (card->CardID != 0) table.Set(card->CardID, card);  // 0: the card's text could not be read
    }
}

const RecordTable<ServerCard>* ServerCard::getConsumableCards(std::string_view group) {
    // Other names give null, so callers have to check the result.
    return group == "heal" ? &ConsumableCards0 : group == "power" ? &ConsumableCards1 : nullptr;
}

// ---- filter tags ----

void ServerCard::InitFilterTags() {
    static const engine::Pattern removesCard("remove [0-9a-z ]* card");
    static constexpr std::pair<std::string_view, CardFilterType> words[] = {
        {"extra attack", CardFilterType::Attack}, {"bleed", CardFilterType::Bleed},
        {"cripple", CardFilterType::Cripple},     {"crit", CardFilterType::Critical},
        {"daze", CardFilterType::Daze},           {"discard", CardFilterType::Discard},
        {"draw", CardFilterType::Draw},           {"heal", CardFilterType::Heal},
        {"poison", CardFilterType::Poison},       {"spawn", CardFilterType::Spawn},
    };
    // Only the presence of these keys counts, not their values. Two keys may lead to the same tag.
    static constexpr std::pair<std::string_view, CardFilterType> mods[] = {
        {"ed", CardFilterType::ElementDamage}, {"ep", CardFilterType::ElementResist},
        {"ew", CardFilterType::ElementWeak},   {"am", CardFilterType::Armor},
        {"ar", CardFilterType::Armor},         {"mv", CardFilterType::Move},
        {"spr", CardFilterType::Move},
    };
    // Tags that exist are kept, even if the card's text has changed since.
    if (_filterTags) return;
    uint32_t tags = 0;
    // One bit per tag, so the values of CardFilterType must stay below 32.
    const auto add = [&](CardFilterType tag) { tags |= 1u << static_cast<unsigned>(tag); };
    for (const auto& [key, tag] : mods)
        if (HasMod(key)) add(tag);
    // The words above are in lower case, so the text has to be as well. They are also found inside
    // longer words: "heal" matches "healing".
    const std::string text = engine::ToLower(Text);
    for (const auto& [word, tag] : words)
        if (text.find(word) != std::string::npos) add(tag);
    // Matches "remove 2 bleed cards", but not "remove bleed, draw a card", since the comma ends
    // the run of allowed letters.
    if (removesCard.IsIn(text)) add(CardFilterType::Remove);
    // Stored even when it is 0, which marks the card as done.
    _filterTags = tags;
}

bool ServerCard::HasCardFilterTag(CardFilterType tag) const {
    return _filterTags && (*_filterTags >> static_cast<unsigned>(tag) & 1u);
}

// ---- sorting ----

int ServerCard::CompareByType(const ServerCard& a, const ServerCard& b) {
    // Types that share a place in the order are sorted by name.
    const int first = ServerConst::TypeSortOrder(a.Type), second = ServerConst::TypeSortOrder(b.Type);
    return first == second ? engine::CompareNames(a.Name, b.Name) : first < second ? -1 : 1;
}

int ServerCard::CompareByClass(const ServerCard& a, const ServerCard& b) {
    return a.Class == b.Class ? engine::CompareNames(a.Name, b.Name)
                              : static_cast<int>(a.Class) - static_cast<int>(b.Class);
}

int ServerCard::CompareByRarity(const ServerCard& a, const ServerCard& b) {
    engine::LogInfo("CARD COMPARE a:" + a.Name + " b:" + b.Name);
    // The operands are swapped so that rarer cards come first: 4 against 2 gives -2.
    return a.Rarity == b.Rarity ? engine::CompareNames(a.Name, b.Name) : b.Rarity - a.Rarity;
}
