#include "base/authored/Authored.h"
#include "battle/cards/CardList.h"
#include "battle/rules/Rulebook.h"
#include "battle/story/Levels.h"
#include "play/Parties.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

namespace {

using Names = std::set<std::string>;

const CardList& Cards() {
    static const CardList cards(SOURCE_DIR "/content/cards/cards.json");
    return cards;
}

const Rulebook& Rules() {
    static const Rulebook rules = Parties::ReadRules(SOURCE_DIR "/localserver/world", Cards());
    return rules;
}

const Levels& AllLevels() {
    static const Levels levels(SOURCE_DIR "/localserver/world");
    return levels;
}

// Reads a level as an author would who trusts nobody. Whether models, boards and music are there is asked
// when the content is made.
class Proof {
  public:
    Proof(const Level& level, const Names& notes) : _level(level), _notes(notes) {
        for (const auto& [name, unit] : level["units"].AsMembers()) _units.insert(name);
        for (const Json& wave : level["waves"].AsItems())
            for (const Json& unit : wave.AsItems()) _units.insert(unit["id"].Text());
        ForEachStep(level["scenes"], [&](const Json& step) { _units.insert(step["unit"].Text()); });
    }

    std::vector<std::string> Read() {
        const Board& ground = _ground;
        for (const Obstacle& obstacle : ground.Obstacles())
            for (const Tile corner :
                 {obstacle.At, Tile{obstacle.At.X + obstacle.Width - 1, obstacle.At.Y + obstacle.Height - 1}})
                Expect(ground.Holds(corner) && ground.ObstacleAt(corner) == &obstacle,
                       "an obstacle at " + obstacle.Record);
        for (const Json& place : _level["start"].AsItems()) ReadFree(place.Text());
        Expect(_level["start"].Size() > 0, "nobody can start");
        for (const auto& [name, unit] : _level["units"].AsMembers()) ReadUnit(unit, true);
        for (const Json& wave : _level["waves"].AsItems())
            for (const Json& unit : wave.AsItems()) ReadUnit(unit, true);
        ReadMainForce();
        ReadVictory();
        for (const Json& scene : _level["scenes"].AsItems()) ReadScene(scene);
        ReadRewards(_level["won"]);
        ReadLoot();
        return _faults;
    }

    template <class Visitor>
    static void ForEachStep(const Json& scenes, const Visitor& visit) {
        for (const Json& scene : scenes.AsItems()) {
            if (!scene.Has("do")) visit(scene);
            ForEachStep(scene["do"], visit);
            ForEachStep(scene["opt"], visit);
        }
    }

    static Json::Items ListOf(const Json& value) {
        return value.IsNull() ? Json::Items{} : value.IsList() ? value.AsItems() : Json::Items{value};
    }
    // "no paid" asks for the same.
    static std::string NameIn(const Json& condition) {
        const std::string text = condition.Text();
        return text.starts_with("no ") ? text.substr(3) : text;
    }

  private:
    void Expect(bool holds, const std::string& what) {
        if (!holds) _faults.push_back(what);
    }
    void ReadTileOf(const std::string& tile) {
        Expect(_ground.Holds(::ReadTile(tile)), "off the board: " + tile);
    }
    void ReadFree(const std::string& tile) {
        ReadTileOf(tile);
        Expect(!_ground.ObstacleAt(::ReadTile(tile)), "something stands at " + tile);
    }
    bool IsSomebody(const std::string& name) const {
        static const Names Heroes{"aldwen", "ysolde", "ivo", "clemence", "tansy"};
        return Heroes.contains(name) || _units.contains(name);
    }
    void ReadNames(const Json& names) {
        static const Names Groups{"first", "allies", "enemies", "all"};
        for (const Json& name : names.IsList() ? names.AsItems() : Json::Items{names})
            Expect(Groups.contains(name.Text()) || IsSomebody(name.Text()),
                   "nobody is called " + name.Text());
    }
    void ReadUnit(const Json& unit, bool isAtStart) {
        const std::string kind = unit["is"].Text(), at = unit["at"].Text();
        Expect(kind.starts_with("copy ") || Rules().Muster.Make(kind, 1).Own.Life > 1, "nobody is a " + kind);
        if (_units.contains(at)) return;
        isAtStart ? ReadFree(at) : ReadTileOf(at);
        for (const Json& card : unit["cards"].AsItems()) ReadCard(card);
    }
    void ReadCard(const Json& card) { Expect(Cards().Find(int(card.Int())), "no card " + card.Text()); }
    void ReadRewards(const Json& rewards) {
        static const Names Kinds{"card", "hero", "gold", "gems", "goldw"};
        for (const Json& reward : rewards.AsItems()) {
            Expect(Kinds.contains(reward["t"].Text()), "no reward: " + reward.Print());
            if (reward["t"].Text() == "card") ReadCard(reward["id"]);
        }
    }

    // What creatures are worth, whoever leads them aside.
    static int PointsOf(const Json& units) {
        static const Json kinds = ReadAuthored(SOURCE_DIR "/localserver/world/creatures.json");
        constexpr int OfCopy = 5;
        int points = 0;
        for (const Json& unit : units.AsItems())
            if (!unit.Has("name") && !unit.Has("side"))
                points += int(kinds[unit["is"].Text()]["points"].Int(
                    unit["is"].Text().starts_with("copy ") ? OfCopy : 0));
        return points;
    }
    // The last wave is announced as the main force, so that none before it is stronger.
    void ReadMainForce() {
        const Json& waves = _level["waves"];
        if (waves.Size() == 0 || _level["goal"].Text().starts_with("last ")) return;
        Json first = Json::List();
        for (const auto& [name, unit] : _level["units"].AsMembers()) first.Add(unit);
        int most = PointsOf(first);
        for (const Json& wave : waves.AsItems()) most = std::max(most, PointsOf(wave));
        Expect(PointsOf(waves.AsItems().back()) == most, "the main force is weaker than who came before it");
    }

    // Clients call a victory one over all enemies, unless its level says otherwise.
    void ReadVictory() {
        bool canEndEarlier = !_level["goal"].IsNull(), hasTitle = false;
        ForEachStep(_level["scenes"], [&](const Json& step) {
            if (step["end"].Text() != "won") return;
            (step.Has("title") ? hasTitle : canEndEarlier) = true;
        });
        Expect(hasTitle || !canEndEarlier, "a victory over nobody without a title");
    }

    // Two are his in any case: a locked card comes beside them.
    void ReadLoot() {
        std::string loot;
        for (const Json& reward : _level["won"].AsItems())
            if (reward["t"].Text() == "card" && !reward.Has("chest"))
                loot += reward["l"].Int() == 1 ? "l" : "c";
        Expect(loot.size() <= 2 ? loot.find('l') == std::string::npos : loot == "ccl",
               "loot that nobody sees: " + loot);
    }

    void ReadScene(const Json& scene) {
        const std::string when = scene["when"].Text(), rest = when.substr(when.find(' ') + 1);
        const int number = int(Json(rest).Int());
        static const Names Moments{"start", "won", "lost", "reached", "rewarded"};
        if (when.starts_with("wave "))
            Expect(number > 1 && number <= int(_level["waves"].Size()) + 1, "it never comes: " + when);
        else if (when.starts_with("turn ") || when.starts_with("every "))
            Expect(number > 0 && number < 50, "it never comes: " + when);
        else if (when.starts_with("fallen ") || when.starts_with("hurt "))
            ReadNames(rest);
        else
            Expect(Moments.contains(when), "it never comes: " + when);
        if (when == "reached")
            Expect(std::ranges::any_of(_ground.Zones(),
                                       [](const auto& zone) { return zone.second.Colour == 'y'; }),
                   "nothing to reach");
        const Json::Items conditions = ListOf(scene["if"]);
        const std::string given = scene["do"].AsItems().empty() ? "" : scene["do"].Print();
        Expect(when == "won" || !conditions.empty() || given.find("\"get\"") == std::string::npos ||
                   given.find("\"pay\"") != std::string::npos,
               "a present for whoever gives up and comes again");
        for (const Json& condition : conditions) {
            const std::string name = NameIn(condition);
            Expect(_notes.contains(name) || IsSomebody(name), "never true: " + name);
        }
        ReadRules(scene);
        for (const Json& step : scene["do"].AsItems()) {
            ReadStep(step);
            const bool joins = step["to"].Text() == "ally" || step["side"].Text() == "ally";
            Expect(!joins || !when.starts_with("turn ") || number % 2 == 0,
                   "beaten before the player can order anything: " + step.Print());
        }
    }
    // Who can fall is asked before he does something, and it is one card where "a card" stands.
    void ReadRules(const Json& scene) {
        static const std::map<std::string, std::string> Doers{{"steward", "fairhand"}, {"Dozen", "dozen"}};
        const Json::Items &steps = scene["do"].AsItems(), conditions = ListOf(scene["if"]);
        for (std::size_t i = 0; i < steps.size(); ++i) {
            if (!steps[i].Has("ams")) continue;
            const std::string rule = steps[i]["ams"].At(0).Text();
            for (const auto& [name, unit] : Doers)
                if (const Json& who = _level["units"][unit];
                    !who.IsNull() && who["side"].Text() != "none" && rule.find(name) != std::string::npos)
                    Expect(_level["goal"].Text() == "fell " + unit ||
                               std::ranges::any_of(conditions,
                                                   [&](const Json& one) { return one.Text() == unit; }),
                           "he may have fallen: " + rule);
            if (rule.find(" a card ") != std::string::npos)
                Expect(i + 1 < steps.size() && steps[i + 1]["discard"].Int() == 1, "another number: " + rule);
        }
    }
    void ReadStep(const Json& step) {
        static const Names Verbs{"unit", "show", "remove", "side", "pay",
                                 "get",  "note", "open",   "skip", "end"};
        const auto& [verb, value] = step.AsMembers().front();
        if (verb == "t" || verb == "tlk" || verb == "ams") return ReadElement(step);
        Expect(Verbs.contains(verb) || Step::Read(step), "no step: " + step.Print());
        if (verb == "unit") ReadUnit(step, false);
        if (verb == "show" || verb == "remove" || verb == "side") ReadNames(value);
        if (verb == "get") ReadRewards(value);
        if (verb == "skip") Expect(AllLevels().All().contains(value.Text()), "no level " + value.Text());
        if (verb == "ground") ReadTileOf(step["at"].Text());
        if (verb == "break")
            for (const Json& tile : value.IsList() ? value.AsItems() : Json::Items{value})
                Expect(_ground.ObstacleAt(::ReadTile(tile.Text())), "nothing to break at " + tile.Text());
        if (step.Has("to") && verb != "side") ReadNames(step["to"]);
    }
    void ReadElement(const Json& element) {
        if (element.Has("hid")) ReadNames(element["hid"]);
        if (element.Has("pos")) ReadTileOf(element["pos"].Text());
        for (const Json& line : element["tlk"].AsItems())
            ReadNames(line.Text().substr(0, line.Text().find('|')));
        for (const Json& card : element["cards"].AsItems()) ReadCard(card);
        if (element["t"].Text() == "ns")
            for (const Json& card : element["cs"].AsItems()) ReadCard(card["card"]);
        if (element.Has("opt") && element["opt"].IsList()) ReadOptions(element);
    }
    void ReadOptions(const Json& question) {
        std::set<int> ids;
        bool hasEnd = !question.Has("again"), isAlwaysOpen = false;
        for (const Json& option : question["opt"].AsItems()) {
            Expect(ids.insert(int(option["id"].Int())).second, "two answers with one id");
            hasEnd = hasEnd || option.Has("x");
            isAlwaysOpen = isAlwaysOpen || !option.Has("d");
            Expect(option.Has("ci") == option.Has("d"), "always open, or never: " + option["t"].Text());
            for (const Json& step : option["do"].AsItems()) ReadStep(step);
            ReadPrice(option);
            ReadNeeds(option);
            if (option.Has("hid")) ReadNames(option["hid"]);
            if (option.Has("pos")) ReadTileOf(option["pos"].Text());
            const bool leaves =
                option.Has("x") || std::ranges::any_of(option["do"].AsItems(), [](auto& step) {
                    return step.Has("end") || step["t"].Text() == "lg";
                });
            Expect(!leaves || !(option.Has("hid") || option.Has("pos")), "a mark that leaves without asking");
        }
        Expect(hasEnd && isAlwaysOpen, "no way out of " + question.Print());
    }
    // Whoever lacks a card reads which one would open the answer.
    void ReadNeeds(const Json& option) {
        for (const Json& condition : option["ci"].AsItems()) {
            const std::string what = condition.Text();
            if (!what.starts_with("CRD")) continue;
            const CardList::Card* card = Cards().Find(std::atoi(what.c_str() + 3));
            const bool isPaid = option["do"].At(0)["pay"].IsList();
            const std::string needs =
                card ? (isPaid ? "(costs " : "(needs ") + card->Values["name"].Text() + ")" : "a card";
            Expect(option["t"].Text().ends_with(needs), "does not tell what opens it: " + option["t"].Text());
        }
    }
    // "(40G)" is what it costs.
    void ReadPrice(const Json& option) {
        const std::string text = option["t"].Text();
        const std::size_t begin = text.find('('), end = text.find("G)");
        if (begin == std::string::npos || end == std::string::npos) return;
        const std::string price = text.substr(begin + 1, end - begin - 1);
        Expect(
            option["ci"].Print() == "[\"GLD:>=:" + price + "\"]" && option["do"].At(0)["pay"].Text() == price,
            "another price: " + text);
    }

    const Level& _level;
    const Names& _notes;
    Board _ground{{{"b", _level["box"]}, {"os", _level["os"]}, {"obs", _level["obs"]}}};
    Names _units{};
    std::vector<std::string> _faults{};
};

TEST(Levels, NameOnlyWhatThereIs) {
    const Json areas = ReadAuthored(SOURCE_DIR "/localserver/world/areas.json");
    for (const Json& area : areas.AsItems()) {
        const int id = int(area["id"].Int()), levels = int(area["levels"].Int());
        for (int level = 1; level <= levels; ++level)
            EXPECT_TRUE(AllLevels().Find(id, level)) << id << "." << level;
        EXPECT_FALSE(AllLevels().Find(id, levels + 1)) << id;
    }
    Names notes;
    for (const auto& [name, level] : AllLevels().All())
        Proof::ForEachStep(level["scenes"], [&](const Json& step) { notes.insert(step["note"].Text()); });
    for (const auto& [name, level] : AllLevels().All())
        EXPECT_EQ(Proof(level, notes).Read(), std::vector<std::string>()) << name;
}

// On a second walk he may be in the party, and would be in two places. Under a name of the level's own nobody
// is there then, and says nothing.
TEST(Levels, CallNobodyByHisNameBeforeHeHasJoined) {
    std::map<int, std::string> strangers;
    for (const Json& hero : ReadAuthored(SOURCE_DIR "/localserver/world/heroes.json").AsItems()) {
        std::string name = hero["short"].Text();
        std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::tolower(letter); });
        strangers[int(hero["id"].Int())] = name;
    }
    for (const Json& hero : ReadAuthored(SOURCE_DIR "/localserver/world/start.json")["heroes"].AsItems())
        strangers.erase(int(hero.Int()));
    for (const Json& area : ReadAuthored(SOURCE_DIR "/localserver/world/areas.json").AsItems())
        for (int number = 1; number <= int(area["levels"].Int()); ++number) {
            const Level& level = *AllLevels().Find(int(area["id"].Int()), number);
            const std::string text =
                level["units"].Print() + level["waves"].Print() + level["scenes"].Print();
            for (const auto& [id, name] : strangers)
                for (const char* end : {"\"", "|"})
                    EXPECT_EQ(text.find("\"" + name + end), std::string::npos)
                        << name << " in " << area["id"].Text() << "." << number;
            for (const Json& reward : level["won"].AsItems())
                if (reward["t"].Text() == "hero") strangers.erase(int(reward["id"].Int()));
        }
}

// What follows from an answer lies behind its question on the same way, which nobody can go around.
TEST(Levels, RememberAnswersOfTheSameWalk) {
    std::map<std::string, std::string> given;  // in which level
    Names skipped;
    for (const auto& [name, level] : AllLevels().All())
        Proof::ForEachStep(level["scenes"], [&, &name = name](const Json& step) {
            if (step.Has("note")) given[step["note"].Text()] = name;
            if (step.Has("skip")) skipped.insert(step["skip"].Text());
        });
    for (const auto& [name, level] : AllLevels().All())
        for (const Json& scene : level["scenes"].AsItems())
            for (const Json& condition : Proof::ListOf(scene["if"])) {
                const auto answer = given.find(Proof::NameIn(condition));
                if (answer == given.end()) continue;
                const std::string& asked = answer->second;
                EXPECT_EQ(asked.substr(0, asked.find('.')), name.substr(0, name.find('.')))
                    << condition.Text();
                EXPECT_TRUE(asked <= name && !skipped.contains(asked)) << condition.Text() << " in " << name;
            }
}

TEST(Levels, GiveNoMoreOfACardThanADeckTakes) {
    std::map<int, std::int64_t> owned;
    const auto give = [&](const Json& reward, const std::string& where) {
        const CardList::Card* card = Cards().Find(int(reward["id"].Int()));
        if (reward["t"].Text() != "card" || reward["l"].Int() == 1 || !card || card->Type != "a") return;
        EXPECT_LE(owned[int(reward["id"].Int())] += reward["n"].Int(1), 4) << reward.Print() << where;
    };
    const Json start = ReadAuthored(SOURCE_DIR "/localserver/world/start.json");
    for (const auto& [id, copies] : start["cards"].AsMembers()) owned[std::stoi(id)] = copies.Int();
    for (const auto& [name, level] : AllLevels().All()) {
        for (const Json& reward : level["won"].AsItems()) give(reward, " in " + name);
        for (const auto& [unit, is] : level["units"].AsMembers()) give(is["holds"], " in " + name);
    }
    const Json areas = ReadAuthored(SOURCE_DIR "/localserver/world/areas.json");
    for (const Json& area : areas.AsItems())
        for (const Json& reward : area["rewards"].AsItems()) give(reward, " for " + area["name"].Text());
}

}  // namespace
