// Elements of scenes: replaces the numbers of cards by their records.
#include "battle/Reward.h"
#include "battle/cards/CardList.h"
#include "battle/story/QuestionKind.h"
#include "battle/told/BattleRecords.h"

#include <map>
#include <utility>

namespace {

// Elements that hold a list of cards: their code, and the key of the list.
const std::pair<std::string_view, const char*> Lists[] = {{"nac", "cs"},
                                                          {CodeOf(QuestionKind::Card), "cards"}};

}  // namespace

// Works on its own copy of the element and puts the printed parts back into it, so the scene's
// element keeps its plain numbers. An element without "t" comes back as it was.
Json BattleRecords::PrintShown(Json element) const {
    if (!element.Has("t")) return element;
    const std::string code = element["t"].Text();
    for (const auto& [owner, key] : Lists) {
        if (code != owner || !element.Has(key)) continue;
        Json records = Json::List();
        for (const Json& card : element[key].AsItems()) records.Add(PrintNamed(card));
        element[key] = records;
    }
    if (code == "csds") element["data"] = PrintFilling();
    const QuestionKind kind = KindOf(element);
    if (kind == QuestionKind::Shop) element.Merge(PrintGoods(element));
    if (kind == QuestionKind::Crate && element.Has("cs")) element["cs"] = PrintLoot(element["cs"]);
    return element;
}

// The id of a copy in one of the player's piles or in play comes before a number in the card list,
// so the record shows that copy's own state, such as an upgrade. `own` is not used then: it only
// goes into a record made from the card list.
std::string BattleRecords::PrintNamed(const Json& card, const Json& own) const {
    const int id = int(card.IsObject() ? card["card"].Int() : card.Int());
    const BattleState& now = _battle.Now();
    const Piles& piles = now.PilesOf(Side::Player);
    for (const auto* place : {&piles.Hand, &piles.Discarded, &piles.Deck, &now.InPlay})
        for (const Card& copy : *place)
            if (copy.ID == id) return Print(copy);
    return _cards.Record(id, {.Number = int(card["n"].Int(1))}, own);
}

Json BattleRecords::PrintGoods(const Json& shop) const {
    const bool takesCards = shop["p"].Text() == "CARD";
    Json records = Json::List();
    for (const Json& card : shop["cs"].AsItems())
        records.Add(PrintNamed(card, {{"priceType", takesCards ? "R" : "C"}, {"price", card["c"]}}));
    Json goods{{"cs", records}};
    // Only with the price type "CARD" does "pc" name the card to pay with. If the card list lacks
    // it, "pci" is left out.
    if (const CardList::Card* money = takesCards ? _cards.Find(int(shop["pc"].Int())) : nullptr)
        goods["pci"] = money->Values["image"];
    return goods;
}

Json BattleRecords::PrintLoot(const Json& rewards) const {
    Json loot = Json::List();
    for (Json reward : rewards.AsItems()) {
        // Rewards without a card pass unchanged. For a card, "n" moves to "a", with 1 if it is
        // missing, so it has to be read before it is removed.
        if (const int card = Reward(reward).Card(); card != 0) {
            reward["d"] = _cards.Record(card);
            reward["a"] = reward["n"].Int(1);
            reward.Remove("id");
            reward.Remove("n");
        }
        loot.Add(std::move(reward));
    }
    return loot;
}

// The size of the deck with and without basic cards, and the basic cards that were added.
Json BattleRecords::PrintFilling() const {
    const Piles& piles = _battle.Now().PilesOf(Side::Player);
    // Discarded cards and those in play don't count. With 25 cards in the deck, 5 in hand and 4
    // filled up, "deckSize" is 26 and "deckSizeReq" 30.
    const int size = int(piles.Deck.size() + piles.Hand.size());
    // Copies of one basic card become a single record with their number.
    std::map<int, int> basics;
    for (const auto* pile : {&piles.Deck, &piles.Hand})
        for (const Card& card : *pile)
            if (card.Number <= Piles::BasicCards) ++basics[card.Number];
    Json added = Json::List();
    for (const auto& [card, number] : basics) added.Add(_cards.Record(card, {.Number = number}));
    return {{"deckSize", size - piles.FilledUp}, {"deckSizeReq", size}, {"cards", added}};
}
