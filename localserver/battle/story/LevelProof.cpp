/*
 * Checks an authored level for mistakes that would spoil it in play, and reports each through
 * Expect together with the part of the JSON at fault. The constructor does the whole work: it
 * first gathers the names of units from the start, the waves and the scenes, then goes through
 * board, units, goal, scenes and rewards, which look names up in that set. Scenes are followed in
 * depth, as steps can hold questions, their options hold steps again, and ReadStep, ReadElement
 * and ReadOptions call each other.
 */
#include "battle/story/LevelProof.h"

#include "battle/Reward.h"
#include "battle/story/QuestionKind.h"

#include <algorithm>
#include <cstdlib>

namespace {

// Lets an entry be written as a single value or as a list. The result refers either to the items
// of `value` or to `one`, so both have to outlive its use. `one` has to come in empty, because a
// null value returns it as it is.
const Json::Items& ListOf(const Json& value, Json::Items& one) {
    if (value.IsList()) return value.AsItems();
    if (!value.IsNull()) one.assign(1, value);
    return one;
}

// Goes down into the steps and options of a scene too, so that a unit which joins deep inside a
// dialogue is known by name everywhere in the level.
void CollectNames(const Json& scenes, std::set<std::string>& names) {
    for (const Json& scene : scenes.AsItems()) {
        names.insert(scene["unit"].Text());
        for (const char* steps : {"do", "opt"}) CollectNames(scene[steps], names);
    }
}

}  // namespace

LevelProof::LevelProof(const std::filesystem::path& file, const Level& level, const Rulebook& rules,
                       const Surroundings& around)
    : Proof(file, level.Authored(), rules),
      _level(level),
      _around(around),
      _ground({{"b", level["box"]}, {"os", level["os"]}, {"obs", level["obs"]}}) {
    Expect(level["box"].Size() == 4, level["box"], "\"box\" needs the first and the last tile: [1, 1, 9, 9]");
    // Names come before all checks of units and scenes, since an entry can refer to somebody who
    // is written further down or comes in a later wave.
    for (const auto& [name, unit] : level["units"].AsMembers()) _units.insert(name);
    for (const Json& wave : level["waves"].AsItems())
        for (const Json& unit : wave.AsItems()) _units.insert(unit["id"].Text());
    CollectNames(level["scenes"], _units);
    // Entries without a name have added an empty one. If it stayed, a unit without "at" would pass
    // as standing at somebody's place, and its tile would not be checked.
    _units.erase("");

    ReadObstacles();
    Expect(level["start"].Size() > 0, level.Authored(), "nobody can start");
    for (const Json& place : level["start"].AsItems()) ReadFree(place, _ground);
    ReadCards(level["top"]);
    for (const auto& [kind, name] : level["names"].AsMembers())
        Expect(rules.Muster.Knows(kind), name, "nobody is a " + kind);
    for (const auto& [name, unit] : level["units"].AsMembers()) ReadUnit(unit, true);
    for (const Json& wave : level["waves"].AsItems())
        for (const Json& unit : wave.AsItems()) ReadUnit(unit, true);
    ReadPlaces();
    ReadMainForce();
    ReadVictory();
    for (const Json& scene : level["scenes"].AsItems()) ReadScene(scene);
    ReadRewards(level["won"]);
    ReadLoot();
}

// ---- the board --------------------------------------------------------------------------------------------

void LevelProof::ReadObstacles() {
    const auto& authored = _level["os"].AsItems();
    // Looks at two opposite corners of each obstacle. A corner off the board fails, and so does
    // one where the board finds a different obstacle, which means that two overlap. An obstacle at
    // 3,4 with width 2 and height 3 has its last corner at 4,6.
    for (const Obstacle& obstacle : _ground.Obstacles()) {
        const Tile last{obstacle.At.X + obstacle.Width - 1, obstacle.At.Y + obstacle.Height - 1};
        // Finds the authored text of the obstacle, to point at it in the message. Without a match
        // the whole list is named instead.
        const auto part = std::ranges::find(authored, obstacle.Record, &Json::Text);
        for (const Tile corner : {obstacle.At, last})
            Expect(_ground.Holds(corner) && _ground.ObstacleAt(corner) == &obstacle,
                   part == authored.end() ? _level["os"] : *part, "an obstacle at " + obstacle.Record);
    }
}

// ---- units ------------------------------------------------------------------------------------------------

bool LevelProof::IsSomebody(const std::string& name) const {
    return _around.Heroes.contains(name) || _units.contains(name);
}

void LevelProof::ReadName(const std::string& name, const Json& part) {
    // These words stand for groups of units, so they pass without being anybody's name.
    static const Names Groups{"first", "allies", "enemies", "all"};
    Expect(Groups.contains(name) || IsSomebody(name), part, "nobody is called " + name);
}

void LevelProof::ReadNames(const Json& names) {
    if (!names.IsList()) return ReadName(names.Text(), names);
    for (const Json& name : names.AsItems()) ReadName(name.Text(), name);
}

void LevelProof::ReadUnit(const Json& unit, bool isAtStart) {
    ReadKind(unit["is"]);
    ReadCards(unit["cards"]);
    ReadRewards(unit["holds"]);
    // "at" may be the name of a hero or unit, whose tile is known only in the battle. There is no
    // tile to check then.
    if (IsSomebody(unit["at"].Text())) return;
    isAtStart ? ReadFree(unit["at"], _ground) : ReadTile(unit["at"], _ground);
}

// Two units on one tile are a mistake: the second would be moved to another tile.
void LevelProof::ReadPlaces() {
    // Made from the box alone, without obstacles, so that a missing place here can only come from
    // the units read before.
    const Board open({{"b", _level["box"]}});
    Tiles taken;
    const auto read = [&](const Json& at, int size) {
        // The global function, as the two-argument ReadTile used elsewhere in this class checks a
        // tile instead of returning it. A name in "at" gives a tile outside of the board, which
        // the next line lets pass.
        const Tile tile = ::ReadTile(at.Text());
        Expect(!open.Holds(tile) || open.HasRoom(tile, size, taken), at, "somebody stands at " + at.Text());
        // Marked after the test, or each unit would collide with itself. Hidden units are left out
        // below and take no room here.
        taken.Add(tile, size, size);
    };
    for (const Json& place : _level["start"].AsItems()) read(place, 1);
    for (const auto& [name, unit] : _level["units"].AsMembers())
        if (unit["hidden"].Int() != 1) read(unit["at"], int(unit["size"].Int(1)));
}

// The strength of a wave: the points of its creatures, without leaders, allies and bystanders.
int LevelProof::PointsOf(const Json& units) const {
    constexpr int OfCopy = 5;
    int points = 0;
    for (const Json& unit : units.AsItems()) {
        // A kind without points of its own counts 5 if it is a copy of a hero, and otherwise 0.
        const auto known = _around.Points.find(unit["is"].Text());
        if (!unit.Has("name") && !unit.Has("side"))
            points += known != _around.Points.end()            ? known->second
                      : unit["is"].Text().starts_with("copy ") ? OfCopy
                                                               : 0;
    }
    return points;
}

// The last wave, if it has no leader, is announced as the main force: no units before it may be stronger.
// In levels with a last round the waves begin again, so that any wave may be the strongest.
void LevelProof::ReadMainForce() {
    const Json& waves = _level["waves"];
    if (waves.Size() == 0 || _level.LastRound() > 0 || Level::HasLeader(waves.AsItems().back())) return;
    // The units of the start count together as the first wave.
    Json first = Json::List();
    for (const auto& [name, unit] : _level["units"].AsMembers()) first.Add(unit);
    int most = PointsOf(first);
    for (const Json& wave : waves.AsItems()) most = std::max(most, PointsOf(wave));
    const Json& last = waves.AsItems().back();
    const int points = PointsOf(last);
    // `most` includes the last wave itself, so equality means that nobody before it was stronger;
    // a tie passes. With 15 points at the start and 12 in the last wave, 12 == 15 fails.
    Expect(points == most, last,
           "the main force is worth " + std::to_string(points) + " points, and who came before it " +
               std::to_string(most));
}

// ---- goal and rewards -------------------------------------------------------------------------------------

// Unless the level gives the victory a title, clients announce that all enemies are beaten. So a level that
// can be won while enemies still stand needs a title.
void LevelProof::ReadVictory() {
    const std::string goal = _level["goal"].Text();
    // A goal is empty, "reach", "last " with a round above 0, or "fell " with the name of somebody
    // in the level.
    Expect(goal.empty() || goal == "reach" || _level.LastRound() > 0 ||
               (goal.starts_with("fell ") && IsSomebody(goal.substr(5))),
           _level["goal"], "no goal: " + goal);
    // Any goal at all lets the level end while enemies stand, and so does a step that wins without
    // a title. One winning step with a title is enough to satisfy the check, wherever it is in the
    // scenes.
    bool canEndEarlier = !_level["goal"].IsNull(), hasTitle = false;
    // A lambda can't call itself by name, so it receives itself as `self` to walk into nested
    // steps and options.
    const auto read = [&](const auto& self, const Json& steps) -> void {
        for (const Json& step : steps.AsItems()) {
            if (step["end"].Text() == "won") (step.Has("title") ? hasTitle : canEndEarlier) = true;
            for (const char* more : {"do", "opt"}) self(self, step[more]);
        }
    };
    read(read, _level["scenes"]);
    Expect(hasTitle || !canEndEarlier, _level["goal"],
           "enemies may still stand when it is won: a step with \"end\": \"won\" has to bring a \"title\"");
}

// Clients show up to two cards of the loot face down, but never materials. The other cards lie face up beside
// them: at most three. A locked card has to be the last of at least three cards.
void LevelProof::ReadLoot() {
    constexpr int TurnedOver = 2, Open = 3;
    // One letter for each card in the order of the rewards: 'l' locked, 'r' material, 'c' other.
    // The lock is tested first, so a locked material counts among the others.
    std::string loot;
    for (const Json& reward : _level["won"].AsItems()) {
        const int card = Reward(reward).Card();
        if (card == 0 || !Rules().Cards.Knows(card)) continue;
        const CardType type = Rules().Cards.Of(card).Type;
        const bool isMaterial = type == CardType::Resource || type == CardType::Relic;
        loot += reward["l"].Int() == 1 ? 'l' : isMaterial ? 'r' : 'c';
    }
    // "rrccc" has 2 materials and 3 others, of which two are turned over: 2 + 1 = 3 open cards,
    // which just fits. "rrrccc" would need 4.
    const int materials = int(std::ranges::count(loot, 'r')), others = int(loot.size()) - materials;
    // This is the first lock, and it has to be the last letter, so a second one fails as well.
    // "ccl" passes; "cl" and "clc" don't.
    const std::size_t locked = loot.find('l');
    Expect(materials + std::max(others - TurnedOver, 0) <= Open &&
               (locked == std::string::npos || (locked >= 2 && locked + 1 == loot.size())),
           _level["won"], "loot that nobody sees: " + loot);
}

// ---- scenes -----------------------------------------------------------------------------------------------

void LevelProof::ReadMoment(const Json& when) {
    static const Names Moments{"start", "won", "lost", "reached", "rewarded"};
    // Without a space, find gives npos and npos + 1 is 0, so `rest` is the whole text. That does
    // no harm, because the number is used only after a prefix with a space.
    const std::string moment = when.Text(), rest = moment.substr(moment.find(' ') + 1);
    const auto number = Json(rest).Int();
    if (moment.starts_with("fallen ") || moment.starts_with("hurt ")) return ReadName(rest, when);
    // In a level with a last round the first wave comes again after the last one. No round brings more than
    // one wave.
    const std::int64_t waves =
        _level.LastRound() > 0 ? _level.LastRound() : std::int64_t(_level["waves"].Size()) + 1;
    // The units of the start are wave 1, so numbers begin at 2: with two authored waves "wave 2"
    // and "wave 3" come, and "wave 4" doesn't. Turns are accepted from 1 to 49.
    const bool comes = moment.starts_with("wave ") ? number > 1 && number <= waves
                       : moment.starts_with("turn ") || moment.starts_with("every ")
                           ? number > 0 && number < 50
                           : Moments.contains(moment);
    Expect(comes, when, "it never comes: " + moment);
    const auto isGoal = [](const auto& zone) { return zone.second.Colour == 'y'; };
    // The goal that can be reached is a zone of colour 'y'. Without one on the board this moment
    // would never come.
    Expect(moment != "reached" || std::ranges::any_of(_ground.Zones(), isGoal), when, "nothing to reach");
}

bool LevelProof::CanHold(const std::string& condition) const {
    const std::size_t end = condition.find(':');
    // Text without a colon is a note or the name of somebody; text with one compares money or
    // cards, as Meets does. Here only the part before the colon is checked, not the relation or
    // the number.
    if (end == std::string::npos) return _around.Notes.contains(condition) || IsSomebody(condition);
    const std::string what = condition.substr(0, end);
    return what == "GLD" || what == "GMS" ||
           (what.starts_with("CRD") && Rules().Cards.Knows(std::atoi(what.c_str() + 3)));
}

void LevelProof::ReadScene(const Json& scene) {
    ReadMoment(scene["when"]);
    // The steps are searched as printed text, so that a "get" or "pay" inside a nested option is
    // found too. A gift without a condition or a price is accepted only after a victory, since
    // otherwise the player could collect it again and again.
    const std::string when = scene["when"].Text(), given = scene["do"].Print();
    Json::Items one;
    const Json::Items& conditions = ListOf(scene["if"], one);
    Expect(when == "won" || !conditions.empty() || given.find("\"get\"") == std::string::npos ||
               given.find("\"pay\"") != std::string::npos,
           scene, "a present for whoever gives up and comes again");
    for (const Json& condition : conditions) {
        // "no " turns a condition around, and what follows it has to be something that can hold.
        const std::string text = condition.Text(), name = text.starts_with("no ") ? text.substr(3) : text;
        Expect(CanHold(name), scene["if"], "never true: " + name);
    }
    for (const Json& step : scene["do"].AsItems()) ReadStep(step);
    // Odd turns belong to the enemies: "turn 3" may not bring an ally, while "turn 4" may. Only
    // the scene's own steps are looked at, not those inside options.
    const bool isOfEnemies = when.starts_with("turn ") && Json(when.substr(5)).Int() % 2 != 0;
    for (const Json& step : scene["do"].AsItems()) {
        const bool joins = step["to"].Text() == "ally" || step["side"].Text() == "ally";
        Expect(!joins || !isOfEnemies, step, "beaten before the player can order anything: " + step.Print());
    }
}

void LevelProof::ReadStep(const Json& step) {
    static const Names Verbs{"unit", "show", "remove", "side", "pay", "get", "note", "open", "skip", "end"};
    if (step.AsMembers().empty()) return Expect(false, step, "no step: " + step.Print());
    // The first member of a step is its verb, and the others are details. The order of the keys in
    // the authored file therefore matters.
    const auto& [verb, value] = step.AsMembers().front();
    if (verb == "t" || verb == "tlk" || verb == "ams") return ReadElement(step);
    Expect(Verbs.contains(verb) || Step::Read(step), step, "no step: " + step.Print());
    Proof::ReadStep(step);
    if (verb == "unit") ReadUnit(step, false);
    if (verb == "show" || verb == "remove" || verb == "side") ReadNames(value);
    if (verb == "get" || verb == "pay") ReadRewards(value);
    // The content of packs and crates would stay unseen in a scene, so they are refused here,
    // though ReadRewards is used for victories too.
    if (verb == "get")
        for (const Json& reward : value.AsItems()) {
            const Reward::Kind kind = Reward(reward).Is;
            Expect(kind != Reward::Kind::Pack && kind != Reward::Kind::Crate, reward,
                   "scenes do not show what is in it: " + reward.Print());
        }
    if (verb == "open") Expect(_around.Areas.contains(int(value.Int())), value, "no area " + value.Text());
    if (verb == "skip") Expect(_around.Levels.contains(value.Text()), value, "no level " + value.Text());
    if (verb == "ground") ReadTile(step["at"], _ground);
    if (verb == "break") {
        Json::Items one;
        for (const Json& tile : ListOf(value, one))
            Expect(_ground.ObstacleAt(::ReadTile(tile.Text())), value, "nothing to break at " + tile.Text());
    }
    // For "side" the member "to" holds a side such as "ally", not a name, and would fail as
    // nobody's name.
    if (step.Has("to") && verb != "side") ReadNames(step["to"]);
}

void LevelProof::ReadElement(const Json& element) {
    if (element.Has("hid")) ReadNames(element["hid"]);
    if (element.Has("pos")) ReadTile(element["pos"], _ground);
    for (const Json& line : element["tlk"].AsItems()) {
        const std::string text = line.Text();
        // The speaker stands before the first bar, as in "nib|Hello". A line without a bar is
        // taken as a name as a whole, and so is reported unless somebody is called that.
        ReadName(text.substr(0, text.find('|')), line);
    }
    ReadCards(element["cards"]);
    if (KindOf(element) == QuestionKind::Shop)
        for (const Json& goods : element["cs"].AsItems()) ReadCards(goods["card"]);
    if (element["opt"].IsList()) ReadOptions(element);
    const Json& asker = element["asks"];
    // A dialogue needs a place on the board for its speaker: "asks" has to give a unit in "hid" or
    // a tile in "pos".
    Expect(KindOf(element) != QuestionKind::Dialogue || asker.Has("hid") || asker.Has("pos"), element,
           "a question without a speaker (\"asks\"): " + element["lt"].Text());
    // The asker is an element of its own and gets the same checks, including those of an asker
    // within it.
    if (!asker.IsNull()) ReadElement(asker);
}

// ---- questions --------------------------------------------------------------------------------------------

void LevelProof::ReadOptions(const Json& question) {
    Names ids;
    // Two separate ways to be stuck: a question with "again" needs an option with "x" to end it,
    // and there has to be an option without "d", which is open whatever the player owns.
    bool hasEnd = !question.Has("again"), isAlwaysOpen = false;
    for (const Json& option : question["opt"].AsItems()) {
        ReadNumber(option, "id", ids);
        hasEnd = hasEnd || option.Has("x");
        isAlwaysOpen = isAlwaysOpen || !option.Has("d");
        // "ci" holds the conditions and "d" marks an option as closed until they are met, so each
        // is useless without the other.
        Expect(option.Has("ci") == option.Has("d"), option, "always open, or never: " + option["t"].Text());
        for (const Json& step : option["do"].AsItems()) ReadStep(step);
        ReadPrice(option);
        ReadNeeds(option);
        if (option.Has("hid")) ReadNames(option["hid"]);
        if (option.Has("pos")) ReadTile(option["pos"], _ground);
        // Steps that end the level or have the type "lg" or "eg" count as leaving, like "x". Such
        // an option may not be a mark on a unit or tile, where a single click would choose it.
        const auto leads = [](const Json& step) {
            return step.Has("end") || step["t"].Text() == "lg" || step["t"].Text() == "eg";
        };
        const bool leaves = option.Has("x") || std::ranges::any_of(option["do"].AsItems(), leads);
        Expect(!leaves || !(option.Has("hid") || option.Has("pos")), option,
               "a mark that leaves without asking");
    }
    Expect(hasEnd && isAlwaysOpen, question, "no way out of " + question["opt"].Print());
}

// An answer that needs a card has to name the card.
void LevelProof::ReadNeeds(const Json& option) {
    for (const Json& condition : option["ci"].AsItems()) {
        const std::string what = condition.Text();
        if (!what.starts_with("CRD")) continue;
        const int card = std::atoi(what.c_str() + 3);
        if (!Rules().Cards.Knows(card)) return Expect(false, condition, "no card " + what.substr(3));
        // The first step decides the wording: if it pays with a list, the answer has to end with
        // "(costs ...)", otherwise with "(needs ...)", each with the card's name from the
        // rulebook.
        const bool isPaid = option["do"].At(0)["pay"].IsList();
        const std::string needs = (isPaid ? "(costs " : "(needs ") + Rules().Cards.Of(card).Name + ")";
        Expect(option["t"].Text().ends_with(needs), option,
               "does not tell what opens it, " + needs + ": " + option["t"].Text());
    }
}

// A price like "(40G)" in an answer has to be the price that it takes.
void LevelProof::ReadPrice(const Json& option) {
    const std::string text = option["t"].Text();
    // Searches backwards from "G)" for the bracket that opens the price, so that earlier brackets
    // in the text don't matter. "A drink (40G)" gives "40"; an answer without such a price is left
    // alone.
    const std::size_t end = text.find("G)"), begin = text.rfind('(', end);
    if (begin == std::string::npos || end == std::string::npos) return;
    const std::string price = text.substr(begin + 1, end - begin - 1);
    // The text is compared exactly: for "40" the condition has to be the single "GLD:>=:40" and
    // the first step has to pay 40. A second condition beside it fails too, and a "pay" in a later
    // step isn't seen.
    Expect(option["ci"].Print() == "[\"GLD:>=:" + price + "\"]" && option["do"].At(0)["pay"].Text() == price,
           option, "another price: " + text);
}
