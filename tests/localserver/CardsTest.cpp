#include "base/Files.h"
#include "battle/rules/Battle.h"
#include "battle/rules/Rulebook.h"
#include "battle/rules/Witness.h"
#include "play/CardList.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <regex>
#include <set>

namespace {

const CardList& List() {
    static const CardList list(SOURCE_DIR "/content/cards/cards.json");
    return list;
}

const Rulebook& Rules() {
    static const Rulebook rules = [] {
        const std::filesystem::path world = SOURCE_DIR "/localserver/world";
        const auto read = [&](const char* name) { return Json::Parse(*ReadFile(world / name)); };
        Json cards = Json::List();
        for (const auto& [id, card] : List().All()) cards.Add(card.Values);
        return Rulebook{CardRules(cards), Muster(read("creatures.json"), read("heroes.json"))};
    }();
    return rules;
}

// The hero who plays stands in the middle. Everybody strikes for 10, has 50 of 100 life and no armor.
//
//   y
//   5  . . . . . . . .
//   4  . . 2 1 . . . 4     1 to 4: enemies
//   3  . . . H . . 3 .     H: he who plays
//   2  . . . F x . . .     F: a friend     x: a crate
//   1  . . . . . . . .
class CardsTest : public testing::Test {
  protected:
    static constexpr int Hero = 10000, Friend = 10001, First = 10002, Second = 10003, Third = 10004,
                         Fourth = 10005, Played = 10020;

    CardsTest() {
        State.Ground = Board(Json::Parse(R"({"b":[0,1,7,5],"os":["4,2|crate|1,1|0|0|0"]})"));
        State.NextID = 10100;
        while (!IsPlain(State.Chance)) ++State.Chance.Seed;
        Put(Hero, "hero", {3, 3}, 11);
        Put(Friend, "friend", {3, 2}, 14);
        Put(First, "1", {3, 4});
        Put(Second, "2", {2, 4});
        Put(Third, "3", {6, 3});
        Put(Fourth, "4", {7, 4});
        Piles& own = State.PilesOf(Side::Player);
        for (int i = 0; i < 4; ++i) {
            own.Hand.push_back({.ID = 10030 + i, .Number = 1});
            own.Deck.push_back({.ID = 10040 + i, .Number = 4});
            own.Discarded.push_back({.ID = 10050 + i, .Number = 2 + i % 2});
        }
        State.PilesOf(Side::Enemy).Hand = {{.ID = 10060, .Number = 1, .Owner = Side::Enemy}};
    }
    // The next blow hits for what it is worth, and is not critical.
    static bool IsPlain(Dice dice) {
        bool isPlain = dice.Roll(5) == 2;
        for (int i = 0; i < 5; ++i) isPlain &= dice.Roll(20) > 4;
        return isPlain;
    }
    void Put(int id, const std::string& key, Tile at, int hero = 0) {
        Unit unit{.ID = id, .Name = key, .Key = key, .Hero = hero, .At = at};
        unit.Owner = hero ? Side::Player : Side::Enemy;
        unit.Own = {.Life = 100, .DamageMelee = 10, .DamageMissile = 10, .Range = 4, .Move = 3, .Sprint = 2};
        unit.Life = 50;
        unit.Power = 7;
        unit.MovesLeft = 2;
        unit.AttacksLeft = unit.PotionsLeft = 1;
        State.Units.push_back(unit);
    }
    void Lie(int number, int on, int expires = 2) {
        State.InPlay.push_back(
            {.ID = 10070 + int(State.InPlay.size()), .Number = number, .On = on, .Expires = expires});
    }
    Unit& Of(int id) { return *std::ranges::find(State.Units, id, &Unit::ID); }

    // The order by which the hero plays it, at whom and where it makes sense.
    Order PlayOf(int number, bool isUpgraded = false) {
        const CardRule& rule = Rules().Cards.Of(number, isUpgraded);
        Of(Hero).Class = rule.Class == "x" ? "f" : rule.Class;
        if (rule.Type == "c")
            State.PilesOf(Side::Player).Potions[number] = 3;
        else
            State.PilesOf(Side::Player)
                .Hand.push_back({.ID = Played, .Number = number, .IsUpgraded = isUpgraded});
        Order order{.Does = Order::Kind::Card, .Unit = Hero, .Card = rule.Type == "c" ? number : Played};
        for (int i = 0; i < rule.NumberOf("d"); ++i) order.Discards.push_back(10030 + i);
        using enum CardRule::Attacks;
        const bool isBeside = rule.Attack == Melee || rule.Target == CardRule::Aims::AnyAdjacent;
        order.Target = isBeside ? First : rule.Attack == Range || rule.Target == CardRule::Aims::Enemy ? Third : Friend;
        const bool isFree = std::ranges::any_of(rule.Does, [](const Step& step) {
            return step.Does == Step::Verb::Jump || step.Does == Step::Verb::Spawn;
        });
        order.At = isFree ? Tile{5, 1} : Tile{6, 3};
        return order;
    }
    std::string Try(const Order& order) {
        Battle battle(Rules(), State.Save());
        if (const auto reason = battle.WhyNot(order)) return *reason;
        battle.Do(order, Nobody);
        State = battle.Now();
        return "";
    }

    BattleState State{};
    Witness Nobody{};
};

// Writes what is different after a play.
class Report {
  public:
    Report(const BattleState& before, const BattleState& after, int cost) : _before(before), _after(after) {
        const Battle old(Rules(), before.Save()), now(Rules(), after.Save());
        for (const Unit& unit : after.Units) {
            const Unit* was = before.Find(unit.ID);
            if (!was) {
                Add(unit.Kind + " at " + Text(unit.At));
                continue;
            }
            _who = unit.Key;
            Compare("life", was->Life, unit.Life);
            Compare("power", was->Power - (unit.Key == "hero" ? cost : 0), unit.Power);
            if (unit.At != was->At) Add(_who + " to " + Text(unit.At));
            CompareStats(old.StatsOf(*was), now.StatsOf(unit));
            Compare("attacks", was->AttacksLeft, unit.AttacksLeft);
            Compare("moves", was->MovesLeft, unit.MovesLeft);
        }
        CompareCards();
        for (const auto& [name, zone] : after.Ground.Zones())
            Add(std::string(1, zone.Colour) + " " + name + " until " + std::to_string(zone.Until));
        if (after.Ground.Obstacles().size() < before.Ground.Obstacles().size()) Add("crate breaks");
    }
    const std::string& Written() const { return _written; }

  private:
    void Add(const std::string& item) { _written += (_written.empty() ? "" : ", ") + item; }
    void Compare(const std::string& what, int before, int after) {
        if (before != after)
            Add(_who + " " + what + (after > before ? " +" : " ") + std::to_string(after - before));
    }
    void CompareStats(const Stats& before, const Stats& after) {
        Compare("most life", before.Life, after.Life);
        Compare("armor", before.ArmorMelee, after.ArmorMelee);
        Compare("armor against missiles", before.ArmorMissile, after.ArmorMissile);
        Compare("melee", before.DamageMelee, after.DamageMelee);
        Compare("missile", before.DamageMissile, after.DamageMissile);
        Compare("range", before.Range, after.Range);
        Compare("move", before.Move, after.Move);
        Compare("sprint", before.Sprint, after.Sprint);
        Compare("crit", before.Crit, after.Crit);
        for (const auto& [letters, value] : after.Effects)
            if (!before.Has(letters)) Add(_who + " " + letters);
        for (const auto& [element, outcome] : after.Elements)
            Add(_who + " " + outcome + std::to_string(int(element)));
    }
    void CompareCards() {
        const auto contains = [](const std::vector<Card>& cards, const Card& card) {
            return std::ranges::find(cards, card.ID, &Card::ID) != cards.end();
        };
        for (const Card& card : _after.InPlay)
            if (!contains(_before.InPlay, card))
                Add(_after.Find(card.On)->Key + ": " + Rules().Cards.Of(card).Name + " " +
                    std::to_string(card.Expires));
        for (const Card& card : _before.InPlay)
            if (!contains(_after.InPlay, card))
                Add(_after.Find(card.On)->Key + " without " + Rules().Cards.Of(card).Name);
        const auto count = [&](const std::vector<Card>& cards, auto&& isMeant) {
            return std::to_string(std::ranges::count_if(cards, isMeant));
        };
        const Piles &old = _before.PilesOf(Side::Player), &now = _after.PilesOf(Side::Player);
        const std::string drawn =
            count(now.Hand, [&](const Card& card) { return !contains(old.Hand, card); });
        const std::string back =
            count(old.Discarded, [&](const Card& card) { return !contains(now.Discarded, card); });
        const std::string thrown = count(
            now.Discarded, [&](const Card& card) { return contains(old.Hand, card) && card.ID != 10020; });
        if (drawn != "0") Add("draws " + drawn);
        if (back != "0") Add("returns " + back);
        if (thrown != "0") Add("discards " + thrown);
        if (!_after.Offered.empty()) Add("may take one of " + std::to_string(_after.Offered.size()));
        if (_after.PilesOf(Side::Enemy).Hand.empty()) Add("foe discards");
    }

    const BattleState &_before, &_after;
    std::string _who{}, _written{};
};

TEST_F(CardsTest, Dump) {
    const BattleState start = State;
    for (const auto& [number, card] : List().All())
        for (const bool isUpgraded : {false, true}) {
            if (isUpgraded && !card.HasUpgrade) continue;
            if (card.Values["main"].Text() == "r" || card.Type == "wl" || card.IsForHeroes) continue;
            State = start;
            const CardRule& rule = Rules().Cards.Of(number, isUpgraded);
            Lie(24, Hero);
            Lie(24, Friend);
            Lie(106, Third);
            Lie(102, Third);
            if (rule.Has("re")) Of(Hero).Own.Effects["st"] = 1;
            std::string result;
            BattleState before = State;
            if (std::string(" a c r ").find(" " + card.Type + " ") != std::string::npos) {
                const Order order = PlayOf(number, isUpgraded);
                before = State;
                result = Try(order);
            } else {
                Battle battle(Rules(), State.Save());
                battle.Act(*Step::Read({{"give", number}}), {.Targets = {Friend}}, Nobody);
                State = battle.Now();
            }
            if (result.empty()) result = Report(before, State, rule.Power).Written();
            const Json text = card.Values[isUpgraded ? "upgradedText" : "text"];
            std::printf("%d%s|%s|%s|%s\n", number, isUpgraded ? "+" : "", rule.Name.c_str(),
                        text.Text().c_str(), result.c_str());
        }
}

}  // namespace
