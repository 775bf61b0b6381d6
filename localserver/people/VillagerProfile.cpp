#include "people/VillagerProfile.h"

#include "battle/cards/CardList.h"
#include "play/Campaign.h"
#include "state/Villagers.h"

#include <algorithm>
#include <array>

namespace {

constexpr int LevelsOfRarity = 4, CopiesOfCard = 3;
constexpr int SmallKeep = 501, LargeKeep = 502;
constexpr int Brannoc = 511, Banner = 521, Landmark = 531;

// What defends a villager's keep, by his strength: weak ones have two heroes and a small keep.
struct Defence {
    int From;  // the least strength of the villager
    std::size_t Heroes;
    int Battlefield;
    std::array<int, 3> Cards;
};
constexpr std::array<Defence, 4> Defences{{{50, 3, LargeKeep, {Brannoc, 0, 0}},
                                           {32, 3, LargeKeep, {0, 0, Banner}},
                                           {14, 3, SmallKeep, {Landmark, 0, 0}},
                                           {0, 2, SmallKeep, {Landmark, 0, 0}}}};

const Defence& DefenceOf(int userID) {
    return *std::ranges::find_if(
        Defences, [&](const Defence& one) { return Villagers::StrengthOf(userID) >= one.From; });
}

// Gives the villager all cards that his heroes can use at their level.
void Equip(Profile& villager, int level, const Campaign& campaign, const CardList& cards) {
    PlayerDeck& deck = villager.Decks[1];
    deck.Name = "Keep";
    deck.IsValid = true;
    for (const int hero : Villagers::HeroesOf(villager.UserID)) {
        villager.Heroes[hero].Level = level;
        const bool defends = deck.Heroes.size() < DefenceOf(villager.UserID).Heroes;
        deck.Heroes.push_back(defends ? hero : 0);
        const std::string heroClass = campaign.ClassOf(hero);
        int weapon = 0;
        for (const auto& [id, card] : cards.All()) {
            if (card.Class != heroClass || card.IsBasic || card.Rarity > level / LevelsOfRarity) continue;
            if (card.Type == CardType::Weapon) weapon = id;
            if (card.Type != CardType::Ability && card.Type != CardType::Weapon) continue;
            villager.Cards[id].Number = CopiesOfCard;
            if (card.Type == CardType::Ability && defends) deck.Cards.Set(id, CopiesOfCard);
        }
        deck.Worn.push_back({weapon, 0, 0});
    }
}

void Travel(Profile& villager, int level, const Campaign& campaign) {
    std::size_t before = 0;
    do {
        before = villager.Areas.size();
        for (const int area : campaign.OpenAreas(villager))
            if (campaign.LevelOf(area) <= level)
                villager.Areas[area] = {.Won = campaign.LevelsOf(area), .IsDone = true};
    } while (villager.Areas.size() > before);
}

}  // namespace

Profile ProfileOfVillager(int userID, const Campaign& campaign, const CardList& cards) {
    const int level = Villagers::LevelOf(userID);
    const Defence& defence = DefenceOf(userID);
    Profile villager;
    villager.UserID = userID;
    Equip(villager, level, campaign, cards);
    Travel(villager, level, campaign);
    villager.Notes.Keep.Battlefield = defence.Battlefield;
    villager.Notes.Keep.Cards.assign(defence.Cards.begin(), defence.Cards.end());
    villager.Notes.War.Score = int(Villagers::ScoreOf(userID));
    villager.Notes.War.Stash = 100 + 20 * level;
    return villager;
}
