/*
 * Lets tests draw a battle as text and play it by the letters of its units. Draw turns the rows
 * into a board and hands the letters to Add, which notes the ID of each new unit. Walk and Strike
 * look the IDs up and build an order, and Try carries it out or returns the reason against it.
 * Fight is empty until a board is drawn or a test fills it, so nothing can be added, read or
 * ordered before.
 */
#pragma once
#include "base/Files.h"
#include "battle/rules/Battle.h"
#include "battle/rules/Rulebook.h"
#include "battle/rules/Witness.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

inline const Rulebook& Rules() {
    static const Rulebook rules = [] {
        const std::filesystem::path world = SOURCE_DIR "/localserver/world";
        const auto read = [&](const char* name) { return Json::Parse(*ReadFile(world / name)); };
        return Rulebook{{}, Muster(read("creatures.json"), read("heroes.json"))};
    }();
    return rules;
}

// A battle on a drawn board, with y growing upwards. '#' blocks walking and sight, 'x' only walking, and each
// letter is a unit: capitals are heroes ('T' has heavy armor), except for 'O', an ogre of 2 by 2 tiles. 'b'
// is a bystander, 'k' a goblin that keeps its place.
class Skirmish : public testing::Test {
  protected:
    void Draw(const std::vector<std::string>& rows) {
        Units.clear();
        Json obstacles = Json::List();
        std::map<char, Tile> places;
        for (std::size_t row = 0; row < rows.size(); ++row)
            for (std::size_t x = 0; x < rows[row].size(); ++x) {
                // The first row is the top one: of four rows, the third has y = 4 - 1 - 2 = 1.
                const Tile tile{int(x), int(rows.size() - 1 - row)};
                const char drawn = rows[row][x];
                if (drawn == '#' || drawn == 'x')
                    obstacles.Add(Text(tile) + (drawn == '#' ? "|tree|1,1|1|0|0" : "|rock|1,1|0|0|0"));
                else if (drawn != '.' && !places.emplace(drawn, tile).second)
                    ADD_FAILURE() << drawn << " is drawn twice";
            }
        Fight.emplace(
            Rules(),
            Board({{"b", Json::List({0, 0, rows[0].size() - 1, rows.size() - 1})}, {"os", obstacles}}), 1);
        // Units are added in the order of their letters, capitals first, and not in the order of
        // the drawing.
        for (const auto& [drawn, tile] : places) Add(drawn, tile);
    }
    void Add(char drawn, Tile tile) {
        static const std::map<char, int> heroes{{'F', 11}, {'A', 12}, {'M', 13},
                                                {'P', 14}, {'R', 15}, {'T', 11}};
        static const std::map<char, std::string> kinds{{'g', "goblin"}, {'s', "slinger"}, {'w', "wolf"},
                                                       {'o', "ogre"},   {'c', "chest"},   {'b', "bandit"},
                                                       {'k', "goblin"}, {'O', "ogre"}};
        const auto hero = heroes.find(drawn);
        Unit unit = hero != heroes.end() ? Rules().Muster.MakeHero(hero->second, 1)
                                         : Rules().Muster.Make(kinds.at(drawn), 1);
        unit.At = tile;
        // This changes the present life alone; the full life in Own stays as it was.
        if (Lives.contains(drawn)) unit.Life = Lives.at(drawn);
        if (drawn == 'b') unit.Owner = Side::None;
        unit.Keeps = drawn == 'k';
        if (drawn == 'T') unit.Own.ArmorMelee = 9;
        if (drawn == 'O') unit.Size = 2;
        Units[drawn] = Fight->Add(unit);
    }
    // Units that are gone must still be found here, as tests ask them for IsGone. The reference
    // belongs to the present battle, so it must not be kept across a new Draw.
    const Unit& At(char drawn) const { return *Fight->Now().Find(Units.at(drawn)); }
    std::string Try(const Order& order) {
        if (const auto reason = Fight->WhyNot(order)) return *reason;
        Fight->Do(order, Nobody);
        return "";
    }
    std::string Walk(char who, const std::string& steps) {
        Tile to = At(who).At;
        // The target follows from the steps, so a test whose steps are to miss their target has to
        // call Try itself.
        for (const char step : steps) to = Next(to, step - '0');
        return Try({.Does = Order::Kind::Move, .Unit = At(who).ID, .At = to, .Steps = steps});
    }
    std::string Strike(char who, char whom, bool isShot = false) {
        return Try({.Does = isShot ? Order::Kind::Shot : Order::Kind::Melee,
                    .Unit = At(who).ID,
                    .Target = At(whom).ID,
                    .At = At(whom).At});
    }
    void NextTurn() {
        // A default order ends the turn, unless an earlier order has already done so. One call
        // leads to the other side's turn, and two lead back.
        if (!Fight->Now().IsTurnOver) Fight->Do({}, Nobody);
        Fight->BeginTurn(Nobody);
    }

    Witness Nobody{};
    std::optional<Battle> Fight{};
    std::map<char, int> Units{}, Lives{};
};
