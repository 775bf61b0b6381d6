/*
 * Computes what a villager is from the distance of his ID to FirstID. Strength mixes that number,
 * and his level, score, clan and defence follow from it. ProfileOf joins them into a profile, with
 * Equip for heroes, cards and deck, and Travel for the areas he has completed. The names given by
 * Rename are the only state that changes, and NameOf asks them before the authored lists.
 */
#include "people/Villagers.h"

#include "battle/cards/CardList.h"
#include "play/Campaign.h"

#include <algorithm>
#include <array>

namespace {

constexpr int MostLevel = 15, LevelsOfRarity = 4, CopiesOfCard = 3;
constexpr int Full = 5, Proud = 6;  // the clans that are full, and that want a score
constexpr int ProudFrom = 45;       // the strength of those who are in the second
constexpr int SmallKeep = 501, LargeKeep = 502;
constexpr int Brannoc = 511, Banner = 521, Landmark = 531;

int NumberOf(int userID) { return userID - Villagers::FirstID; }

// From 0 to 59, each once: those who live side by side are not equally strong.
int Strength(int userID) { return (NumberOf(userID) * 37 + 11) % Villagers::Number; }

// The steps 0, 1 and 3 differ within five kinds, so the three heroes are never the same. Number 4
// gets 15, 11 and 13.
std::array<int, 3> HeroesOf(int userID) {
    constexpr int First = 11, Kinds = 5;
    const int number = NumberOf(userID);
    return {First + number % Kinds, First + (number + 1) % Kinds, First + (number + 3) % Kinds};
}

// A player who raids for the first time meets two heroes. The stronger a villager is, the more stands beside
// them.
struct Defence {
    int From;  // this strength
    std::size_t Heroes;
    int Battlefield;
    std::array<int, 3> Cards;
};
// Sorted from the strongest down, since DefenceOf takes the first row that fits: strength 48 fails
// 50 and gets the row of 32. The row of 0 has to stay last, so that each villager finds one.
constexpr std::array<Defence, 4> Defences{{{50, 3, LargeKeep, {Brannoc, 0, 0}},
                                           {32, 3, LargeKeep, {0, 0, Banner}},
                                           {14, 3, SmallKeep, {Landmark, 0, 0}},
                                           {0, 2, SmallKeep, {Landmark, 0, 0}}}};

const Defence& DefenceOf(int userID) {
    return *std::ranges::find_if(Defences, [&](const Defence& one) { return Strength(userID) >= one.From; });
}

// Whatever the villager's heroes can use at their level.
void Equip(Profile& villager, int level, const Campaign& campaign, const CardList& cards) {
    Json& deck = villager.Decks[1];
    deck = {{"name", "Keep"}, {"valid", 1}, {"heroes", Json::List()}, {"worn", Json::List()}};
    for (const int hero : HeroesOf(villager.UserID)) {
        villager.Heroes[hero] = {{"level", level}, {"xp", 0}, {"wounds", 0}, {"restedAt", 0}};
        // Counts the heroes placed so far; those beyond the defence get a 0 in the deck, but still
        // their cards and a weapon.
        const bool defends = deck["heroes"].Size() < DefenceOf(villager.UserID).Heroes;
        deck["heroes"].Add(defends ? hero : 0);
        const std::string heroClass = campaign.ClassOf(hero);
        int weapon = 0;
        for (const auto& [id, card] : cards.All()) {
            if (card.Class != heroClass || card.IsBasic || card.Rarity > level / LevelsOfRarity) continue;
            // The last weapon that fits is the one he wears.
            if (card.Type == "w") weapon = id;
            if (card.Type != "a" && card.Type != "w") continue;
            villager.Cards[id].Number = CopiesOfCard;
            if (card.Type == "a" && defends) deck["cards"][std::to_string(id)] = CopiesOfCard;
        }
        deck["worn"].Add(Json::List({weapon, 0, 0}));
    }
}

// Repeats until no area is added, because each completed one can open others.
void Travel(Profile& villager, int level, const Campaign& campaign) {
    std::size_t before = 0;
    do {
        before = villager.Areas.size();
        for (const int area : campaign.OpenAreas(villager))
            if (campaign.LevelOf(area) <= level)
                villager.Areas[area] = {{"won", campaign.LevelsOf(area)}, {"done", 1}};
    } while (villager.Areas.size() > before);
}

}  // namespace

// Multiplied before the division, which rounds down: strength 0 has LeastLevel, and only 59
// reaches MostLevel.
int Villagers::LevelOf(int userID) {
    return LeastLevel + Strength(userID) * (MostLevel - LeastLevel) / (Number - 1);
}

int Villagers::HeroOf(int userID) { return HeroesOf(userID).front(); }

// The last term stays below 25, so a stronger villager always has the higher score. Number 1 has
// strength 48: 900 + 1200 + 1 = 2101.
std::int64_t Villagers::ScoreOf(int userID) {
    return 900 + std::int64_t{25} * Strength(userID) + NumberOf(userID) % 20;
}

// 23 shares no factor with 60, so no two villagers have equal points in one event. Number 1 gets 5
// * 40 + 10 = 210 in event 1.
std::int64_t Villagers::PointsOf(int userID, std::int64_t event) {
    return std::int64_t{5} * ((NumberOf(userID) * 23 + event * 17) % Number) + 10;
}

// Every third strength goes to Full, also above ProudFrom: 20 villagers. Of the others, 10 go to
// Proud, and the last line numbers the remaining 30 without gaps and deals them to 0 to 4, six
// each: strengths 1, 2, 4, 5, 7 give 0 to 4, and 8 gives 0 again.
int Villagers::ClanOf(int userID) {
    const int strength = Strength(userID);
    if (strength % 3 == 0) return Full;
    if (strength >= ProudFrom) return Proud;
    return (strength / 3 * 2 + strength % 3 - 1) % Full;
}

// Whole hours in seconds, from 0 to 29 hours: the result grows by one hour each hour, then falls
// back to 0.
int Villagers::LastSeen(int userID, std::int64_t now) {
    constexpr std::int64_t Hour = 3600;
    return int((now / Hour + NumberOf(userID) * 7) % 30 * Hour);
}

std::string Villagers::NameOf(int userID) const {
    if (const auto given = _names.find(userID); given != _names.end()) return given->second;
    // The remainder picks the name and the quotient the place: with 10 names, number 23 takes name
    // 3 and place 2. The check for 0 keeps the division from failing.
    const auto number = std::size_t(NumberOf(userID)), names = _authored["names"].Size();
    return names == 0 ? ""
                      : _authored["names"].At(number % names).Text() + " of " +
                            _authored["places"].At(number / names).Text();
}

Profile Villagers::ProfileOf(int userID, const Campaign& campaign, const CardList& cards) {
    const int level = LevelOf(userID);
    const Defence& defence = DefenceOf(userID);
    Profile villager;
    // Set before Equip, which derives the heroes and the defence from it.
    villager.UserID = userID;
    Equip(villager, level, campaign, cards);
    Travel(villager, level, campaign);
    villager.Notes.Keep = {{"level", defence.Battlefield}, {"cards", Json::ListOf(defence.Cards)}};
    villager.Notes.War = {{"score", ScoreOf(userID)}, {"stash", 100 + 20 * level}};
    return villager;
}
