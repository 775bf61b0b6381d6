#include "base/authored/Authored.h"
#include "battle/cards/CardList.h"
#include "battle/story/Levels.h"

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

const Levels& AllLevels() {
    static const Levels levels(SOURCE_DIR "/localserver/world");
    return levels;
}

template <class Visitor>
void ForEachStep(const Json& scenes, const Visitor& visit) {
    for (const Json& scene : scenes.AsItems()) {
        if (!scene.Has("do")) visit(scene);
        ForEachStep(scene["do"], visit);
        ForEachStep(scene["opt"], visit);
    }
}

Json::Items ListOf(const Json& value) {
    return value.IsNull() ? Json::Items{} : value.IsList() ? value.AsItems() : Json::Items{value};
}
// The name in a condition: "paid" for both "paid" and "no paid".
std::string NameIn(const Json& condition) {
    const std::string text = condition.Text();
    return text.starts_with("no ") ? text.substr(3) : text;
}

TEST(Levels, SayAtTheStartWhatWinsThem) {
    for (const auto& [name, level] : AllLevels().All()) {
        int objectives = 0;
        for (const Json& scene : level["scenes"].AsItems())
            for (const Json& step : scene["do"].AsItems())
                objectives += scene["when"].Text() == "start" && scene["if"].IsNull() &&
                              step["t"].Text() == "obj" && !step["txt"].Text().empty();
        EXPECT_EQ(objectives, 1) << name;
    }
}

// If an announced rule names a unit that may have fallen, the scene needs that unit as a condition. A rule
// that says "a card" has to discard exactly one.
TEST(Levels, NameNoFallenUnitInTheirRules) {
    static const std::map<std::string, std::string> Doers{{"steward", "fairhand"}, {"Dozen", "dozen"}};
    const auto mayHaveFallen = [](const Level& level, const Json& scene, const std::string& unit) {
        const Json& who = level["units"][unit];
        const Json::Items conditions = ListOf(scene["if"]);
        return !who.IsNull() && who["side"].Text() != "none" && level["goal"].Text() != "fell " + unit &&
               std::ranges::find(conditions, unit, &Json::Text) == conditions.end();
    };
    for (const auto& [name, level] : AllLevels().All())
        for (const Json& scene : level["scenes"].AsItems())
            for (std::size_t i = 0; i < scene["do"].Size(); ++i) {
                const std::string rule = scene["do"].At(i)["ams"].At(0).Text();
                for (const auto& [called, unit] : Doers)
                    EXPECT_FALSE(rule.find(called) != std::string::npos && mayHaveFallen(level, scene, unit))
                        << name << ": " << rule;
                EXPECT_TRUE(rule.find(" a card ") == std::string::npos ||
                            scene["do"].At(i + 1)["discard"].Int() == 1)
                    << name << ": " << rule;
            }
}

// A leader is an enemy with a name. If he could shoot but not move, he could stand out of the player's reach,
// and shoot until all heroes have fallen.
TEST(Levels, HaveNoLeaderWhoCannotMove) {
    for (const auto& [name, level] : AllLevels().All())
        for (const auto& [unit, is] : level["units"].AsMembers())
            EXPECT_FALSE(is.Has("name") && is.Has("stays") && is["side"].IsNull()) << unit << " in " << name;
}

// A level may show a hero before he joins the player, as a unit with an ID of its own. If the level is played
// again with the hero in the party, this unit and its lines are left out. Lines with the hero's ID would be
// said by the hero in the party.
TEST(Levels, UseAHerosIDOnlyAfterHeHasJoined) {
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

// A scene that depends on an answer has to come after the question. The question has to be in the same area,
// in a level that cannot be skipped.
TEST(Levels, AskBeforeTheyUseAnAnswer) {
    std::map<std::string, std::string> given;  // by answer: the level with its question
    Names skipped;
    for (const auto& [name, level] : AllLevels().All())
        ForEachStep(level["scenes"], [&, &name = name](const Json& step) {
            if (step.Has("note")) given[step["note"].Text()] = name;
            if (step.Has("skip")) skipped.insert(step["skip"].Text());
        });
    for (const auto& [name, level] : AllLevels().All())
        for (const Json& scene : level["scenes"].AsItems())
            for (const Json& condition : ListOf(scene["if"])) {
                const auto answer = given.find(NameIn(condition));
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
        if (reward["t"].Text() != "card" || reward["l"].Int() == 1 || !card ||
            card->Type != CardType::Ability)
            return;
        EXPECT_LE(owned[int(reward["id"].Int())] += reward["n"].Int(1), 4) << reward.Print() << where;
    };
    const Json start = ReadAuthored(SOURCE_DIR "/localserver/world/start.json");
    for (const auto& [id, copies] : start["cards"].AsMembers()) owned[std::stoi(id)] = copies.Int();
    for (const auto& [name, level] : AllLevels().All()) {
        for (const Json& reward : level["won"].AsItems()) give(reward, " in " + name);
        for (const auto& [unit, is] : level["units"].AsMembers()) give(is["holds"], " in " + name);
    }
    const Json areas = ReadAuthored(SOURCE_DIR "/localserver/world/areas.json");
    for (const Json& area : areas.AsItems()) {
        for (const Json& reward : area["rewards"].AsItems()) give(reward, " for " + area["name"].Text());
        EXPECT_LE(area["rewards"].Size(), 2) << area["name"].Text() << ": its box shows no more";
    }
}

}  // namespace
