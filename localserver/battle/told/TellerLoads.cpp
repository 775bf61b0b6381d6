// The reply that loads the whole battle, and the hash by which clients check whether they show the same
// battle.
#include "base/Secrets.h"
#include "battle/story/Scene.h"
#include "battle/told/Teller.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace {

constexpr int FarthestAhead = 2;  // tiles from the heroes to where the camera starts

// Where the camera starts: between the player's heroes and the nearest enemy.
std::optional<Tile> Overview(const BattleState& now) {
    // Adds up the places of the heroes who stand; divided by their number, in whole tiles, this
    // gives their middle.
    Tile sum;
    int heroes = 0;
    for (const Unit& unit : now.Units)
        if (unit.Owner == Side::Player && unit.IsHero() && unit.Stands())
            sum = {sum.X + unit.At.X, sum.Y + unit.At.Y}, ++heroes;
    // Without a hero on his feet there is no middle, and Load leaves out "cam".
    if (heroes == 0) return {};

    const Tile middle{sum.X / heroes, sum.Y / heroes};
    const auto distance = [&](const Unit& unit) {
        return std::hypot(unit.At.X - middle.X, unit.At.Y - middle.Y);
    };
    // Chests are no enemies to look at. Of two enemies at the same distance the first in the list
    // is kept.
    const Unit* nearest = nullptr;
    for (const Unit& unit : now.Units)
        if (unit.Owner == Side::Enemy && unit.Stands() && !unit.IsChest &&
            (!nearest || distance(unit) < distance(*nearest)))
            nearest = &unit;
    if (!nearest) return middle;
    // Goes half of the way on each axis, but at most two tiles: from 4 towards 7 it gives 5,
    // towards 12 it gives 6, and towards 3 it stays at 4, as half a tile is cut off.
    const auto ahead = [](int from, int to) {
        return from + std::clamp((to - from) / 2, -FarthestAhead, FarthestAhead);
    };
    return Tile{ahead(middle.X, nearest->At.X), ahead(middle.Y, nearest->At.Y)};
}

}  // namespace

// Changes nothing in what is noted as known, so elements that wait for Take are still there after
// a load.
Json Teller::Load(const Scene& scene) const {
    const BattleState& now = _battle.Now();
    Json heroes = Json::List(), users = Json::List();
    for (const Unit& unit : now.Units)
        if (!unit.IsGone) heroes.Add(_records.Print(unit));
    for (const Side side : {Side::Player, Side::Enemy}) users.Add(_records.PrintUser(side, scene.Ended()));

    const Json ground = now.Ground.Save();
    Json game{{"ID", _occasion.Battle},
              {"ty", _occasion.Defender > 0 ? "v" : "c"},
              {"aid", _occasion.Area},
              {"st", "Active"},
              {"t", now.Turn},
              {"au", _occasion.UserOf(now.Active())},
              {"p", users.Size()},
              {"b", ground["b"]},
              {"os", ground["os"]},
              {"obs", BattleRecords::Print(now.Ground.Zones())},
              {"us", users},
              {"spent", _records.PrintSpent()},
              {"hs", heroes},
              {"cp", _records.Print(now.InPlay)}};
    if (const auto seen = Overview(now)) game["cam"] = Text(*seen);
    if (!_occasion.Challenge.empty()) game["chl"] = _occasion.Challenge;
    if (_occasion.IsTest) game["tg"] = 1;
    game.Merge(scene.Load());
    // The question goes through the same printing as elements in Show, so it looks the same to
    // clients either way.
    if (scene.Question()) game["ca"] = Json::List({_records.PrintShown(*scene.Question())});
    const Json hand = _records.Print(now.PilesOf(Side::Player).Hand);
    // Repeats three lists of "game" and adds the hand. Only the player's hand is sent here, as the
    // opponent's is secret.
    return {{"game", game},
            {"user", {{"us", game["us"]}, {"hs", game["hs"]}, {"cs", hand}, {"cp", game["cp"]}}}};
}

// Covers units with their places and lives, cards in play with their units, and the player's hand, all sorted
// by id.
std::string Teller::Digest() const {
    const BattleState& now = _battle.Now();
    // Takes a copy, so that sorting does not change the order in the battle.
    const auto sorted = [](std::vector<Card> cards) {
        std::ranges::sort(cards, {}, &Card::ID);
        return cards;
    };
    // The numbers are strung together without anything between them: a unit at 3, 12 with 10 lives
    // adds "31210". Clients build the same text, so a change in order or form here makes every
    // hash differ. Units are taken in the order of the battle's list.
    std::string text;
    for (const Unit& unit : now.Units)
        if (!unit.IsGone)
            text += std::to_string(unit.At.X) + std::to_string(unit.At.Y) + std::to_string(unit.Life);
    for (const Card& card : sorted(now.InPlay)) text += std::to_string(card.ID) + std::to_string(card.On);
    for (const Card& card : sorted(now.PilesOf(Side::Player).Hand)) text += std::to_string(card.ID);
    return Md5(text);
}
