/*
 * Merges two versions of a deck that both come from `before`, working on a copy of `now`. The
 * constructor does it all in a fixed order: name, hero slots with equipment, card copies, and at
 * last the limits, which depend on the merged heroes and cards. Changes of the player that cannot
 * be kept are recorded in _hasLost. Write gives the text by which decks are stored and compared.
 */
#include "state/campaign/DeckMerger.h"

#include "engine/data/JsonWriter.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "state/codes/ServerConst.h"
#include "state/rules/ServerRules.h"
#include "state/upward/Records.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <map>
#include <set>

std::string DeckMerger::Write(const ServerDeck& deck) {
    engine::JsonWriter text;
    text.BeginObject()
        .Member("ID", deck.DeckID)
        .Member("n", deck.Name)
        .Member("hs", fmt::format("{}", fmt::join(deck.HeroIDs, "|")))
        .Key("heq")
        .BeginArray();
    // Writes empty places as well, because only the position in the arrays tells slot and place.
    for (int slot = 0; slot < ServerDeck::HeroSlots; ++slot) {
        text.BeginArray();
        for (int place = 0; place < ServerHeroEquipment::Places; ++place)
            text.Value(deck.GetHeroEquipmentID(slot, place));
        text.EndArray();
    }
    std::string cards;
    // Copying into a std::map sorts by id, so the order in which cards were added does not matter:
    // 2 copies of card 7 and 1 of card 3 always give "3=1;7=2".
    for (const auto& [id, copies] : std::map(deck.CardIDs.begin(), deck.CardIDs.end()))
        cards += fmt::format("{}{}={}", cards.empty() ? "" : ";", id, copies);
    return text.EndArray().Member("cards", cards).EndObject().Text();
}

DeckMerger::DeckMerger(const ServerDeck& before, const ServerDeck& edited, const ServerDeck& now)
    : _before(before), _edited(edited), _now(now), _merged(now.Copy()) {
    // If one device has cleared the party, nothing is mixed: the saved version stands.
    if (!before.IsEmpty() && (now.IsEmpty() || edited.IsEmpty())) {
        // _merged is still an untouched copy of `now`, so returning here keeps the other device's
        // version, even an empty one.
        _hasLost = true;
        return;
    }
    Take(_merged->Name, before.Name, edited.Name);
    for (int slot = 0; slot < ServerDeck::HeroSlots; ++slot) TakeHero(slot);
    // Slots are merged one by one, so a hero can end up twice: from slots 0, 0 to 5, 0 here and to
    // 0, 5 there gives 5, 5. Heroes and equipment then go back together, so that nobody wears
    // another hero's cards.
    if (HasTwins()) {
        _merged->HeroIDs = now.HeroIDs;
        _merged->HeroEquipment = now.HeroEquipment;
        _hasLost = true;
    }
    TakeCards();
    DropSurplus();
    _merged->UpdateFromJSON(engine::Json::Parse(Write(*_merged)));
}

template <class Value>
void DeckMerger::Take(Value& now, const Value& before, const Value& edited) {
    // Nothing to do if the player changed nothing or both chose the same value. With before 4 and
    // edited 6, a `now` of 4 becomes 6, while a `now` of 5 stays and counts as a loss.
    if (edited == before || edited == now) return;
    if (now == before)
        now = edited;
    else
        _hasLost = true;
}

// A new hero brings his equipment along.
void DeckMerger::TakeHero(int slot) {
    const auto place = static_cast<size_t>(slot);
    const int32_t before = _before.HeroIDs[place], edited = _edited.HeroIDs[place];
    ServerHeroEquipment worn = _merged->HeroEquipment.Get(slot);
    const ServerHeroEquipment wornBefore = _before.HeroEquipment.Get(slot),
                              wornNext = _edited.HeroEquipment.Get(slot);
    // The hero is the same in all three versions, so his equipment can be merged place by place.
    // If only the other device has changed the hero, neither branch runs and its slot stays as it
    // is.
    if (edited == before && _merged->HeroIDs[place] == before) {
        for (int part = 0; part < ServerHeroEquipment::Places; ++part) {
            int32_t card = worn.GetCardID(part);
            Take(card, wornBefore.GetCardID(part), wornNext.GetCardID(part));
            worn.SetCardID(part, card);
        }
    } else if (edited != before) {
        Take(_merged->HeroIDs[place], before, edited);
        // Equipment follows the hero who won the slot, so the player's is taken only if his hero
        // stands here.
        if (_merged->HeroIDs[place] == edited) worn = wornNext;
    }
    _merged->HeroEquipment.Set(slot, worn);
}

bool DeckMerger::HasTwins() const {
    std::set<int32_t> heroes;
    // Empty slots hold 0 and may repeat; insert reports false for a hero seen before.
    return std::ranges::any_of(_merged->HeroIDs,
                               [&](int32_t hero) { return hero > 0 && !heroes.insert(hero).second; });
}

void DeckMerger::TakeCards() {
    std::map<int32_t, int32_t> cards(_merged->CardIDs.begin(), _merged->CardIDs.end());
    for (const ServerDeck* deck : {&_before, &_edited})
        for (const auto& [id, copies] : deck->CardIDs) {
            const int32_t now = _merged->CardIDs.Get(id), edited = _edited.CardIDs.Get(id);
            // Adds the player's change to the other device's count: before 1, edited 3, now 2
            // gives 2 + 3 - 1 = 4. Equal counts are kept, so that the same change made on both
            // devices does not count twice.
            cards[id] = now == edited ? now : now + edited - _before.CardIDs.Get(id);
        }
    _merged->CardIDs.Clear();
    // The sum can fall below zero, as with before 3, edited 0, now 1, which gives -2; such a card
    // leaves the deck.
    for (const auto& [id, copies] : cards)
        if (copies > 0) _merged->CardIDs.Set(id, copies);
}

void DeckMerger::DropSurplus() {
    const ServerCampaign* campaign = Records::Campaign();
    const auto find = [&](int32_t id) { return campaign ? campaign->GetCard(id, true) : nullptr; };
    std::map<HeroClass, int32_t> mythics;
    int32_t all = 0;  // copies in the deck, without cards that none of its heroes can play
    // The heroes may have changed in the merge, and the count of playable cards below goes by
    // these classes.
    _merged->UpdateDeckClasses();
    for (const bool isThere : {true, false})  // cards that the other device has chosen come first
        for (auto& [id, copies] : _merged->CardIDs) {
            if (isThere != _now.CardIDs.Has(id)) continue;
            // A card that the campaign does not know keeps its copies and is not counted.
            if (const auto card = find(id)) {
                const int32_t merged = copies;
                copies = std::min({copies, card->Number, card->AllowedInDeck()});
                if (card->Rarity == ServerConst::Mythic) {
                    // All mythic cards of a class share one limit. `held` is what earlier cards
                    // have used of it, so the player's new ones are the first to go short.
                    int32_t& held = mythics[card->Class];
                    copies = std::min(copies, ServerConst::MythicAllowedPerClassInDeck - held);
                    held += copies;
                }
                // Copies that the player does not own or did not ask for are no loss. With merged
                // 4, owned 3 and edited 3, ending at 3 is fine, but ending at 2 is a loss.
                _hasLost |= copies < std::min({merged, card->Number, _edited.CardIDs.Get(id)});
                if (_merged->Classes.Has(card->Class)) all += copies;
            }
        }
    _merged->CardIDs.RemoveIf([](int32_t, int32_t copies) { return copies < 1; });
    // Nothing tells which cards to cut from a deck that is too large, so the other device's whole
    // list is taken. Without rules the size is not checked.
    if (const ServerRules* rules = Records::Rules(); rules && all > rules->DeckSizeMaximum) {
        _merged->CardIDs = _now.CardIDs;
        _hasLost = true;
    }
    std::map<int32_t, int32_t> worn;
    // The other device's equipment claims the owned copies first. With 1 copy owned and two places
    // wearing it, the second one visited is cleared, and that is a loss only if the place was the
    // player's change.
    for (const bool isThere : {true, false})
        for (auto& [slot, equipment] : _merged->HeroEquipment)
            for (int part = 0; part < ServerHeroEquipment::Places; ++part) {
                const int32_t id = equipment.GetCardID(part);
                if (id < 1 || isThere != (_now.GetHeroEquipmentID(slot, part) == id)) continue;
                const auto card = find(id);
                if (!card || ++worn[id] <= card->Number) continue;
                equipment.SetCardID(part, 0);
                _hasLost |= !isThere;
            }
}
