/*
 * Builds the profile of a villager from his number and from the cards, heroes and areas of the
 * world. ProfileOfVillager looks up his level and keep, then Equip gives him heroes, cards and the
 * defending deck, and Travel completes the areas that his level allows. The helpers on his
 * battlefield depend on both his keep and his strength.
 */
#include "people/VillagerProfile.h"

#include "battle/cards/CardList.h"
#include "play/Areas.h"
#include "play/HeroList.h"
#include "play/World.h"
#include "state/Villagers.h"

#include <algorithm>
#include <array>

namespace {

constexpr int LevelsOfRarity = 4, CopiesOfCard = 3;
constexpr int Brannoc = 511, Marksman = 514, Debts = 521, Helpings = 522, Bell = 531, Oven = 532;

// The cards on the three places of a villager's battlefield, for most villagers, for strong ones, and for the
// strongest; 0: none.
struct Keep {
    int Battlefield;
    std::array<int, 3> OfMany, OfStrong, OfStrongest;
};
constexpr std::array<Keep, 4> VillagersKeeps{{{501, {Bell, 0, 0}, {0, 0, Debts}, {0, Brannoc, 0}},
                                              {502, {0, 0, 0}, {0, 0, Helpings}, {Brannoc, 0, 0}},
                                              {503, {Oven, 0, 0}, {0, 0, Debts}, {Bell, Oven, 0}},
                                              {504, {Bell, 0, 0}, {0, 0, Helpings}, {0, Marksman, 0}}}};

// Weak villagers, whom players meet in their first raids, defend their keep with only two heroes.
std::size_t DefendersOf(int userID) { return Villagers::StrengthOf(userID) < 14 ? 2 : 3; }

// A strength of 31 still gets OfMany, 32 to 49 get OfStrong, and 50 is the first to get
// OfStrongest. The result refers into `keep`, which has to outlive it.
const std::array<int, 3>& HelpersOf(int userID, const Keep& keep) {
    const int strength = Villagers::StrengthOf(userID);
    return strength < 32 ? keep.OfMany : strength < 50 ? keep.OfStrong : keep.OfStrongest;
}

// Gives the villager's heroes their level, and the abilities and weapons of their classes that fit it. Fills
// the deck that defends the keep.
void Equip(Profile& villager, int level, const World& world) {
    PlayerDeck& deck = villager.Decks[1];
    deck.Name = "Keep";
    deck.IsValid = true;
    for (const int hero : Villagers::HeroesOf(villager.UserID)) {
        villager.Heroes[hero].Level = level;
        // The deck gets one place for each hero, so its size counts those before this one. With
        // two defenders the third hero finds a size of 2 and leaves a 0, but he still gets his
        // cards and a worn weapon.
        const bool defends = deck.Heroes.size() < DefendersOf(villager.UserID);
        deck.Heroes.push_back(defends ? hero : 0);
        const std::string heroClass = world.Heroes->ClassOf(hero);
        int weapon = 0;
        for (const auto& [id, card] : world.Cards->All()) {
            // The rarity allowed rises by one every four levels: at level 7 it is 7 / 4 = 1, at
            // level 8 it is 2.
            if (card.Class != heroClass || card.IsBasic || card.Rarity > level / LevelsOfRarity) continue;
            // A later weapon replaces an earlier one, so he wears the last that fits; 0 stays if
            // none does.
            if (card.Type == CardType::Weapon) weapon = id;
            if (card.Type != CardType::Ability && card.Type != CardType::Weapon) continue;
            villager.Cards[id].Number = CopiesOfCard;
            if (card.Type == CardType::Ability && defends) deck.Cards.Set(id, CopiesOfCard);
        }
        deck.Worn.push_back({weapon, 0, 0});
    }
}

// Completing an area can open the next one, so the open areas are read again until a round adds
// none. A main area above his level stays undone and closes the road behind it.
void Travel(Profile& villager, int level, const Areas& areas) {
    std::size_t before = 0;
    do {
        before = villager.Areas.size();
        for (const int id : areas.OpenTo(villager))
            if (const Area& area = areas.Find(id); area.Level <= level)
                villager.Areas[id] = {.Won = area.Levels, .IsDone = true};
    } while (villager.Areas.size() > before);
}

}  // namespace

Profile ProfileOfVillager(int userID, const World& world) {
    const int level = Villagers::LevelOf(userID);
    // The result is dereferenced unchecked, so each keep that KeepOf can return needs a row in
    // VillagersKeeps.
    const Keep& keep = *std::ranges::find(VillagersKeeps, Villagers::KeepOf(userID), &Keep::Battlefield);
    const std::array<int, 3>& helpers = HelpersOf(userID, keep);
    Profile villager;
    villager.UserID = userID;
    Equip(villager, level, world);
    Travel(villager, level, *world.Areas);
    villager.Notes.Lent.Hero = Villagers::HeroOf(userID);
    villager.Notes.Keep.Battlefield = keep.Battlefield;
    villager.Notes.Keep.Cards.assign(helpers.begin(), helpers.end());
    villager.Notes.War.Score = int(Villagers::ScoreOf(userID));
    villager.Notes.War.Stash = Villagers::StashOf(userID);
    return villager;
}
