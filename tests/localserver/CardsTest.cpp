/*
 * Plays the cards of the card list on a small fixed board and compares what has changed, written
 * as one line of text, with a table of expected lines. The fixture holds one battle state; helpers
 * put units and cards into it, build a fitting order, run it through a battle made from the saved
 * state and copy the result back. A report then compares the states before and after. Other tests
 * drive a battle through several turns, where a turn has to be ended before the next one is begun.
 * The last tests play nothing: they hold the texts and records of the cards against the data and
 * the rules read from it.
 */
#include "base/Files.h"
#include "battle/cards/CardList.h"
#include "battle/opponent/Judgement.h"
#include "battle/rules/Battle.h"
#include "battle/rules/Rulebook.h"
#include "battle/rules/Witness.h"
#include "support/OwnFolder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <filesystem>
#include <iterator>
#include <set>
#include <sstream>

namespace {

// Parsed once, at the first call, and then shared by the tests, so nothing may change it. Rules()
// is built from it as well, which keeps the numbers and rules of both in step.
const CardList& List() {
    static const CardList list(SOURCE_DIR "/content/cards/cards.json");
    return list;
}

// The lambda runs at the first call only. The rulebook gets the same card values as List(), so a
// card that is added to the JSON file turns up in both without a change here.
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
//   6  . . . . . . . . .
//   5  . . . . . . . . .
//   4  . . 2 1 . . . 4 .     1 to 5: enemies
//   3  . . . H . . 3 . .     H: the hero who plays
//   2  . . . F x . . 5 .     F: a friend     x: a crate
//   1  . . . . . . . . .
class CardsTest : public testing::Test {
  protected:
    // Units, the played card, the piles and the cards in play each have their own range of IDs:
    // 10000 to 10006, 10020, 10030 to 10053, 10060, and from 10070 on. A report tells cards apart
    // by ID alone, so a new helper needs a range that is still free.
    static constexpr int Hero = 10000, Friend = 10001, First = 10002, Second = 10003, Third = 10004,
                         Fourth = 10005, Fifth = 10006, Played = 10020;

    CardsTest() {
        // The board has the columns 0 to 8 and the rows 1 to 6, as drawn above, and a crate of one
        // tile at 4,2. The picture, the targets in PlayOf and many expected lines depend on these
        // places, so they have to change together.
        State.Ground = Board(Json::Parse(R"({"b":[0,1,8,6],"os":["4,2|crate|1,1|0|0|0"]})"));
        // Lies above the IDs handed out by hand here, so that what a battle adds itself cannot
        // clash with them.
        State.NextID = 10100;
        while (!IsPlain(State.Chance)) ++State.Chance.Seed;
        // The order of these calls counts: tests that write to State.Units[0] mean the hero and to
        // State.Units[1] the friend.
        Put(Hero, "hero", {3, 3}, 11);
        Put(Friend, "friend", {3, 2}, 14);
        Put(First, "1", {3, 4});
        Put(Second, "2", {2, 4});
        Put(Third, "3", {6, 3});
        Put(Fourth, "4", {7, 4});
        Put(Fifth, "5", {7, 2});
        Piles& own = State.PilesOf(Side::Player);
        // Four cards in each pile. PlayOf throws away hand cards by their IDs from 10030 on, so it
        // can serve a card that asks for up to four discards. The discarded cards alternate
        // between the numbers 2 and 3.
        for (int i = 0; i < 4; ++i) {
            own.Hand.push_back({.ID = 10030 + i, .Number = 1});
            own.Deck.push_back({.ID = 10040 + i, .Number = 4});
            own.Discarded.push_back({.ID = 10050 + i, .Number = 2 + i % 2});
        }
        // One card is enough: the report writes "foe discards" when this hand has become empty.
        State.PilesOf(Side::Enemy).Hand = {{.ID = 10060, .Number = 1, .Owner = Side::Enemy}};
    }
    // Whether the next attack gets no random damage, and no hit is critical.
    static bool IsPlain(Dice dice) {
        // The dice are passed by value, so trying a seed uses up no roll of the state itself. The
        // constructor raises the seed until this holds, which is what makes exact damage in the
        // expected lines possible: a strike for 10 with card 1 takes 11 life in each run.
        bool isPlain = dice.Roll(5) == 2;
        for (int i = 0; i < 6; ++i) isPlain &= dice.Roll(20) > 4;
        return isPlain;
    }
    // A hero number other than 0 puts the unit on the player's side, 0 makes it an enemy. The key
    // doubles as the name, and reports call the unit by it.
    void Put(int id, const std::string& key, Tile at, int hero = 0) {
        Unit unit{.ID = id, .Name = key, .Key = key, .Hero = hero, .At = at};
        unit.Owner = hero ? Side::Player : Side::Enemy;
        unit.Own = {.Life = 100, .DamageMelee = 10, .DamageMissile = 10, .Range = 4, .Move = 3, .Sprint = 2};
        // Half of the 100 life leaves room both ways: the largest healing in the table, 50, just
        // fits, and the hardest blow there, 27, does not kill.
        unit.Life = 50;
        unit.Power = 7;
        // Two moves left stand for a unit that has not moved yet. With 1 left, card 151 is refused
        // with "Must be used before moving".
        unit.MovesLeft = 2;
        unit.AttacksLeft = unit.PotionsLeft = 1;
        State.Units.push_back(unit);
    }
    // Puts a card into play without playing it, so no rule is asked and nothing is paid. The ID
    // comes from the number of cards in play, which keeps it unique as long as none is removed
    // between two calls. The default of 2 turns is the 2 in lines such as "hero without Hawk's
    // Patience 2".
    void Lie(int number, int on, int expires = 2) {
        State.InPlay.push_back(
            {.ID = 10070 + int(State.InPlay.size()), .Number = number, .On = on, .Expires = expires});
    }
    // The unit has to exist, since the result of the search is used unchecked. Don't keep the
    // reference across an assignment to State or a call of Put, as both can move the units.
    Unit& Of(int id) { return *std::ranges::find(State.Units, id, &Unit::ID); }

    // Gives the hero the card, and the class and mana that it needs. Returns the order that plays it at a
    // fitting target.
    Order PlayOf(int number, bool isUpgraded = false) {
        // Changes State as well as building the order, so a test that wants a different situation
        // has to alter State after this call, not before.
        const CardRule& rule = Rules().Cards.Of(number, isUpgraded);
        // A card of class "x" is tied to no class, so the hero becomes an "f" for it.
        Of(Hero).Class = rule.Class == "x" ? "f" : rule.Class;
        // The hero gets exactly the cost. The report subtracts the same cost, so paying shows
        // nothing, and only mana gained on top is written: card 304 gives "hero power +3".
        Of(Hero).Power = rule.Power;
        if (rule.Type == CardType::Potion)
            State.PilesOf(Side::Player).Potions[number] = 3;
        else
            State.PilesOf(Side::Player)
                .Hand.push_back({.ID = Played, .Number = number, .IsUpgraded = isUpgraded});
        // A potion is named by its card number because potions are counted by number, while a hand
        // card is named by its ID.
        Order order{
            .Does = Order::Kind::Card, .Unit = Hero, .Card = rule.Type == CardType::Potion ? number : Played};
        // Takes the first cards of the hand. The played card is pushed behind them and so is never
        // among its own discards.
        for (int i = 0; i < rule.NumberOf("d"); ++i) order.Discards.push_back(10030 + i);
        using enum CardRule::Attacks;
        const bool isBeside = rule.Attack == Melee || rule.Target == CardRule::Aims::AnyAdjacent;
        // First stands at 3,4, right next to the hero at 3,3. Third stands three tiles away in the
        // hero's row, within the range of 4 and with nothing in between. What is aimed at no enemy
        // goes to the friend.
        order.Target = isBeside                                                       ? First
                       : rule.Attack == Range || rule.Target == CardRule::Aims::Enemy ? Third
                                                                                      : Friend;
        const bool isFree = std::ranges::any_of(rule.Does, [](const Step& step) {
            return step.Does == Step::Verb::Jump || step.Does == Step::Verb::Spawn;
        });
        // Jumping and spawning need an empty tile, and 5,1 is one. Other cards get the tile of
        // Third, so that a zone of 3 x 3 tiles around 6,3 reaches from 5,2 to 7,4 and covers
        // Third, Fourth and Fifth.
        order.At = isFree ? Tile{5, 1} : Tile{6, 3};
        return order;
    }
    // Returns the reason of the refusal, and then State is as it was, or an empty text, and then
    // State is what the battle has become. The battle starts from the saved form of State, so
    // whatever a card needs must survive saving.
    std::string Try(const Order& order) {
        Battle battle(Rules(), State.Save());
        if (const auto reason = battle.WhyNot(order)) return *reason;
        battle.Do(order, Nobody);
        State = battle.Now();
        return "";
    }

    // Plays the card, or puts a card that cannot be played on the first enemy. Returns what has changed, or
    // why the card was refused.
    std::string Play(int number, bool isUpgraded);

    // Made anew for each test by the constructor. A test with several cases keeps a copy and puts
    // it back before each of them.
    BattleState State{};
    // Passed to battles where a test does not care to be told what happens.
    Witness Nobody{};
};

// Writes what has changed after a card was played.
class Report {
  public:
    // The constructor does the whole comparison, unit by unit in the order of the state after the
    // card, then the piles, the zones and the crate. Expected lines have to follow this order.
    Report(const BattleState& before, const BattleState& after, const CardRule& played)
        : _before(before), _after(after), _isState(played.Type == CardType::State) {
        // An attack costs the hero one attack and one move. Both are subtracted below, so only a
        // difference from that price is written: card 165 against a dying enemy gives "hero
        // attacks +1, hero moves +1".
        const int attacks = played.Attack == CardRule::Attacks::No ? 0 : 1;
        // Battles are needed to ask for the values of a unit with the cards on it counted in; the
        // unit itself only holds its own values.
        const Battle old(Rules(), before.Save()), now(Rules(), after.Save());
        for (const Unit& unit : after.Units) {
            // A unit that was not there before has nothing to be compared with, so only its kind
            // and place are written, as in "skeleton at 5,1".
            const Unit* was = before.Find(unit.ID);
            if (!was) {
                Add(unit.Kind + " at " + Text(unit.At));
                continue;
            }
            // Compare and the lines about cards write this name in front, so it has to be set
            // before the first of them.
            _who = unit.Key;
            Compare("life", was->Life, unit.Life);
            const bool isHero = unit.Key == "hero";
            Compare("power", was->Power - (isHero ? played.Power : 0), unit.Power);
            if (unit.At != was->At) Add(_who + " to " + Text(unit.At));
            // CompareCardsOn comes first in the condition because it also writes its own part of
            // the line and must run for each unit. If a state came or went, the values are left
            // out, unless the played card is itself a state: card 103 gives just "3: Crippled 2",
            // while card 24 gives "1: Crippled, 1 move -2, 1 sprint -2".
            if (!CompareCardsOn(unit.ID) || _isState) CompareStats(old.StatsOf(*was), now.StatsOf(unit));
            Compare("attacks", was->AttacksLeft - (isHero ? attacks : 0), unit.AttacksLeft);
            Compare("moves", was->MovesLeft - (isHero ? attacks : 0), unit.MovesLeft);
        }
        CompareCards();
        // Zones are listed as they are afterwards, without a look at those before, so a test that
        // reads the report should start without any.
        for (const auto& [name, zone] : after.Ground.Zones())
            Add(std::string(1, zone.Colour) + " " + name + " until " + std::to_string(zone.Until));
        if (after.Ground.Obstacles().size() < before.Ground.Obstacles().size()) Add("crate breaks");
    }
    const std::string& Written() const { return _written; }

  private:
    // The comma goes in front of each item but the first, so an empty report means that nothing
    // has changed.
    void Add(const std::string& item) { _written += (_written.empty() ? "" : ", ") + item; }
    // A fall brings its own minus sign from the number, a rise needs the plus added: from 50 to 39
    // life gives "1 life -11", from 50 to 62 "friend life +12".
    void Compare(const std::string& what, int before, int after) {
        if (before != after)
            Add(_who + " " + what + (after > before ? " +" : " ") + std::to_string(after - before));
    }
    void CompareStats(const Stats& before, const Stats& after) {
        Compare("most life", before.Life, after.Life);
        Compare("armor", before.ArmorMelee, after.ArmorMelee);
        // Armor usually changes alike against both kinds of attack and is then written once. Card
        // 212 changes only the one against missiles, by 2, so 2 differs from 0 and it gets its own
        // item.
        if (after.ArmorMissile - before.ArmorMissile != after.ArmorMelee - before.ArmorMelee)
            Compare("armor against missiles", before.ArmorMissile, after.ArmorMissile);
        Compare("melee", before.DamageMelee, after.DamageMelee);
        Compare("missile", before.DamageMissile, after.DamageMissile);
        Compare("range", before.Range, after.Range);
        Compare("move", before.Move, after.Move);
        Compare("sprint", before.Sprint, after.Sprint);
        Compare("crit", before.Crit, after.Crit);
        // Only effects that are new are written. One that has ended shows through the card that
        // left.
        for (const auto& [letters, value] : after.Effects)
            if (!before.Has(letters)) Add(_who + " " + letters);
        // Written whenever the unit has them afterwards, with the number of the element behind the
        // outcome, as in "friend p0".
        for (const auto& [element, outcome] : after.Elements)
            Add(_who + " " + outcome + std::to_string(int(element)));
    }
    // Compares the IDs and nothing else, so a card that has merely changed, such as one whose
    // turns were extended, counts as the same card.
    static bool Contains(const std::vector<Card>& cards, const Card& card) {
        return std::ranges::find(cards, card.ID, &Card::ID) != cards.end();
    }
    // Writes which cards have come to the unit or left it. Returns whether one of them is a state. The report
    // leaves out what a state changes about the unit, since each state has its own row in `Plays`.
    bool CompareCardsOn(int unit) {
        bool isState = false;
        const auto compare = [&](const BattleState& one, const BattleState& other, const char* word) {
            for (const Card& card : one.InPlay) {
                // A card that is in play on both sides of the comparison is skipped. A change of
                // its turns is therefore not in the report and has to be looked up in the state,
                // as the test of card 154 does.
                if (card.On != unit || Contains(other.InPlay, card)) continue;
                const CardRule& rule = Rules().Cards.Of(card);
                isState |= rule.Type == CardType::State;
                // A card that stays until it is removed gets no number: "1: Bleeding" for a state
                // that was given without an end, "1: Bleeding 2" for one that card 113 has left.
                const std::string turns =
                    card.Expires == Card::Stays ? "" : " " + std::to_string(card.Expires);
                Add(_who + word + rule.Name + turns);
            }
        };
        // New cards are written before those that are gone. The same lambda does both with the two
        // states swapped.
        compare(_after, _before, ": ");
        compare(_before, _after, " without ");
        return isState;
    }
    void CompareCards() {
        const auto count = [&](const std::vector<Card>& cards, auto&& isMeant) {
            return std::to_string(std::ranges::count_if(cards, isMeant));
        };
        // Cards are followed by ID from pile to pile. Only the player's piles are compared this
        // way.
        const Piles &old = _before.PilesOf(Side::Player), &now = _after.PilesOf(Side::Player);
        const std::string drawn =
            count(now.Hand, [&](const Card& card) { return !Contains(old.Hand, card); });
        // Counts what has left the discard pile, wherever it went. Card 158 gives "draws 1,
        // returns 3": the three have not come into the hand, or they would count as drawn too.
        const std::string back =
            count(old.Discarded, [&](const Card& card) { return !Contains(now.Discarded, card); });
        // The played card was in the old hand too, as PlayOf puts it there before the state is
        // copied. Without the exception for its ID, playing a card would itself count as a
        // discard.
        const std::string thrown = count(
            now.Discarded, [&](const Card& card) { return Contains(old.Hand, card) && card.ID != 10020; });
        if (drawn != "0") Add("draws " + drawn);
        if (back != "0") Add("returns " + back);
        if (thrown != "0") Add("discards " + thrown);
        if (!_after.Offered.empty()) Add("may take one of " + std::to_string(_after.Offered.size()));
        if (_after.PilesOf(Side::Enemy).Hand.empty()) Add("foe discards");
    }

    // References, not copies: both states have to live until the constructor is done. The text
    // itself belongs to the report.
    const BattleState &_before, &_after;
    bool _isState = false;
    std::string _who{}, _written{};
};

// There are two ways into a battle. Abilities, potions and vengeance cards are played with an
// order that can be refused. Other cards, such as states and things to wear, are given to First by
// a step, which asks for no order and no price.
std::string CardsTest::Play(int number, bool isUpgraded) {
    const CardRule& rule = Rules().Cards.Of(number, isUpgraded);
    const bool isPlayed =
        rule.Type == CardType::Ability || rule.Type == CardType::Potion || rule.Type == CardType::Vengeance;
    const Order order = isPlayed ? PlayOf(number, isUpgraded) : Order();
    // Some cards require an effect that no earlier card has given here. It is set before the state
    // is copied, so it does not appear as a change.
    if (rule.Has("re")) Of(Hero).Own.Effects["st"] = 1;
    // Copied after PlayOf has handed out the card, the class and the mana, so that the preparation
    // is not reported.
    const BattleState before = State;
    if (isPlayed) {
        if (const std::string reason = Try(order); !reason.empty()) return reason;
    } else {
        Battle battle(Rules(), State.Save());
        battle.Act(*Step::Read({{"give", number}}), {.Targets = {First}}, Nobody);
        State = battle.Now();
    }
    return Report(before, State, rule).Written();
}

// What each card changes, in the order of the card list; and its upgraded copy, if that differs.
const struct {
    // In the lines "3 to 7,3" is a new place, "3: Burning 2" a card that came to the unit and
    // stays for 2 turns, and "without" marks one that left. The two states in the table always
    // come from the same start, so a row does not depend on the rows before it.
    int Number;
    // A row with only one line expects the same of both copies. If the plain line changes, the
    // upgraded one changes with it unless it is written out.
    const char *Plain, *Upgraded = Plain;
} Plays[] = {
    {1, "1 life -11"},
    {2, "3 life -11"},
    {3, "hero: Basic Block 1, hero armor +2"},
    {4, "hero life +2"},
    {21, "1: Bleeding"},
    {22, "1: Poisoned, 1 sick"},
    {23, "1: Burning"},
    {24, "1: Crippled, 1 move -2, 1 sprint -2"},
    {25, "1: Dazed, 1 melee -3, 1 missile -3"},
    {26, "1: Unbalanced, 1 armor -2"},
    {27, "1: Wounded, 1 armor -1"},
    {28, "1: Locked"},
    {29, "1: Crumbling 4"},
    {31, "1 life -13"},
    {32, "1 life -15"},
    {33, "1 life -17"},
    {34, "1 life -19"},
    {35, "1 life -22"},
    {77, "friend life +12"},
    {101, "1 life -10, 2 life -10, 3 life -10, 4 life -10, 5 life -10",
     "1 life -12, 2 life -12, 3 life -12, 4 life -12, 5 life -12"},
    {102, "hero: Hawk's Patience 1, hero crit +20"},
    {103, "3 life -14, 3: Crippled 2", "3 life -16, 3: Crippled 2"},
    {104, "3 life -20", "3 life -22"},
    {105, "3 life -11, 3 to 7,3"},
    {106, "hero: Wind at the Ear 1, hero range +2"},
    {107, "hero attacks +1"},
    {108, "3 life -11, 3: Burning 2"},
    {109, "hero: Unseen Perch 3"},
    {110, "draws 2"},
    {111, "1 life -13", "1 life -15"},
    {112, "hero: Hold the Bridge 2, hero armor +3", "hero: Hold the Bridge 2, hero armor +4"},
    {113, "1 life -10, 1: Bleeding 2, 2 life -10, 2: Bleeding 2",
     "1 life -12, 1: Bleeding 2, 2 life -12, 2: Bleeding 2"},
    {114, "1 life -17, 1 to 3,6, 1: Dazed 1", "1 life -19, 1 to 3,6, 1: Dazed 1"},
    {115, "1 life -11, 1 to 3,6"},
    {116, "hero: Loud Shield 3"},
    {117, "1 life -12"},
    {118, "hero: Back to the Wall 3, hero armor +3"},
    {119, "1 life -14"},
    {120, "hero life +6, hero without Crippled 2"},
    {121, "3 life -15", "3 life -17"},
    {122, "3 life -13, 3: Crippled 1, 4 life -13, 4: Crippled 1, 5 life -13, 5: Crippled 1",
     "3 life -15, 3: Crippled 1, 4 life -15, 4: Crippled 1, 5 life -15, 5: Crippled 1"},
    {123, "3 life -18, 3: Dazed 1"},
    {124, "1 life -22, 2 life -22, 3 life -22, 4 life -22, 5 life -22, discards 2",
     "1 life -22, 2 life -22, 3 life -22, 4 life -22, 5 life -22, discards 1"},
    {125, "3 life -11, 3: Crippled 1"},
    {126, "3 life -11, 3: Burning 1"},
    {127, "r z5,2_3x3 until 4"},
    {128, "hero to 5,1"},
    {129, "draws 2, discards 1"},
    {130, "3 life -12, 4 life -6, 5 life -6"},
    {131, "friend life +5", "friend life +7"},
    {132, "hero without Crippled 2, friend without Crippled 2"},
    {133, "hero life +7, 3 life -13", "hero life +8, 3 life -15"},
    {134, "hero life +6, friend life +6, draws 1", "hero life +9, friend life +9, draws 1"},
    {135, "friend life +2, friend power +1"},
    {136, "1 life -12, 1: Dazed 1"},
    {137, "friend: Candle for the Road 2, friend armor +2"},
    {138, "g z5,2_3x3 until 6"},
    {139, "1 life -14"},
    {140, "friend life +3, friend without Crippled 2"},
    {141, "1 life -12, 1: Bleeding 2"},
    {142, "1 life -10, 1: Poisoned 3", "1 life -10, 1: Poisoned 5"},
    {143, "hero: Borrowed Face 1, hero na"},
    {144, "1 life -24", "1 life -27"},
    {145, "1: Dazed 1, draws 1"},
    {146, "draws 1, foe discards"},
    {147, "hero to 5,1, hero: Behind You 0, hero melee +2"},
    {148, "1 life -12"},
    {149, "hero: Long Shadow 3, hero nto, hero st"},
    {150, "1 life -17"},
    {151, "hero: Second Breath 0, hero move +2", "hero: Second Breath 0, hero move +3"},
    {152, "draws 2"},
    {153, "hero power +3, discards 1", "hero power +4, discards 1"},
    {154, "3: Crippled 1", "3: Crippled 2"},
    {155, "skeleton at 5,1"},
    {156, "hero power +1, friend power +1"},
    {157, "crate breaks"},
    {158, "draws 1, returns 3"},
    {159, "hero: Dig In 2, hero armor +2, hero cm"},
    {160, "may take one of 2"},
    {161, "3 life -12, 3: Dazed 1, 4 life -12, 4: Dazed 1, 5 life -12, 5: Dazed 1"},
    {162, "1 life -13, 1 to 3,5, 2 life -13, 2 to 1,5"},
    {163, "3 without Wind at the Ear 2, 3 without Hawk's Patience 2, 3 range -2, 3 crit -20, draws 1"},
    {164, "hero: Nobody Falls Today 2"},
    {165, "1 life -13"},
    {166, "hero to 3,2, friend to 3,3"},
    {167, "hero power +1, returns 2"},
    {168, "friend: Soaked Cloak 3, friend p0"},
    {201, "1: Heronwing Bow, 1 missile +2"},
    {202, "1: Gatekeeper's Sword, 1 melee +4, 1 move -1"},
    {203, "1: Staff of Slow Embers, 1 missile +2"},
    {204, "1: Bellringer's Mace, 1 melee +2, 1 healing"},
    {205, "1: A Pair of Regrets, 1 melee +5"},
    {211, "1: Tinker's Mail, 1 armor +1"},
    {212, "1: Mantle of Small Hours, 1 armor against missiles +2, 1 p2"},
    {213, "1: The Unasked Question, 1 armor +4"},
    {221, "1: Ring of the Ninth Wave, 1 most life +10, 1 firm"},
    {222, "1: Boots with Opinions, 1 move +1"},
    {231, "1: Lamplighter's Reach, 1 armor +1, 1 melee +3"},
    {232, "1: Gatekeeper's Lantern, 1 most life +6, 1 armor against missiles +1"},
    {302, "friend life +20"},
    {303, "friend life +50"},
    {304, "hero power +3"},
    {305, "hero power +6"},
    {511, "1: Brannoc, Toll Collector"},
    {512, "1: The Widow Marl"},
    {513, "1: Dozen's Cousin"},
    {514, "1: Snipe of the Sluice"},
    {521, "1: Banner of Unpaid Debts, 1 melee +2, 1 missile +2"},
    {522, "1: Banner of Full Plates, 1 most life +8"},
    {523, "1: Banner of Closed Doors, 1 armor +2"},
    {531, "1: The Leaning Bell"},
    {532, "1: The Warm Oven"},
    {533, "1: The Deep Moat"},
};

// The four cards in play are there to be removed: cards 120, 132 and 140 need a harmful state on
// the hero or the friend, and card 163 needs helpful cards on Third. Without them these cards
// would be refused or have less to show.
TEST_F(CardsTest, EachCardChangesWhatItsRowSays) {
    Lie(24, Hero);
    Lie(24, Friend);
    Lie(106, Third);
    Lie(102, Third);
    const BattleState start = State;
    // Collects the cards that must have a row. The loop strikes off each number that it has tried,
    // so a new card without a row fails the test at the end and is named there.
    std::set<int> untried;
    for (const auto& [number, card] : List().All())
        if (card.Values["main"].Text() != "r" && card.Type != CardType::Battlefield && !card.IsForHeroes)
            untried.insert(number);
    // Guards against a card list that is empty or filtered down to nothing, with which the last
    // check would pass without having tested anything.
    EXPECT_FALSE(untried.empty());
    for (const auto& [number, plain, upgraded] : Plays)
        for (const bool isUpgraded : {false, true}) {
            // Both copies start from the same state; otherwise the damage and discards of one play
            // would be in the next.
            State = start;
            const Json& values = List().Find(number)->Values;
            EXPECT_EQ(Play(number, isUpgraded), isUpgraded ? upgraded : plain)
                << number << ": " << values[isUpgraded ? "upgradedText" : "text"].Text();
            untried.erase(number);
        }
    EXPECT_EQ(untried, std::set<int>());
}

// Checks both directions: a text with "+ life" must give another result at level 8 than at level
// 1, and a text without it must not. Nothing lies in play here, so cards 132 and 163 are refused
// at both levels, which counts as no difference.
TEST_F(CardsTest, OnlyNumbersWithAPlusGrowWithTheHerosLevel) {
    const BattleState start = State;
    for (const auto& [number, plain, upgraded] : Plays) {
        const Json& values = List().Find(number)->Values;
        for (const bool isUpgraded : {false, true}) {
            const std::string text =
                values[isUpgraded && values.Has("upgradedText") ? "upgradedText" : "text"].Text();
            const auto play = [&](int level) {
                State = start;
                // Set after State is put back and before the card is played, since putting it back
                // would undo the level.
                Of(Hero).Level = level;
                return Play(number, isUpgraded);
            };
            EXPECT_EQ(play(1) != play(8), text.find("+ life") != std::string::npos) << number << ": " << text;
        }
    }
}

// The unit that holds the landmark has level 8, so healing that grew with the level would give
// more than 2 life. One end of a turn and the beginning of the enemy's turn are enough to be
// healed from 50 to 52.
TEST_F(CardsTest, ALandmarksHealingDoesNotGrowWithTheLevel) {
    Of(First).Level = 8;
    Lie(532, First, Card::Stays);
    Battle battle(Rules(), State.Save());
    battle.Do({}, Nobody);
    battle.BeginTurn(Nobody);
    EXPECT_EQ(battle.Now().Find(First)->Life, 52);
}

TEST_F(CardsTest, ACardThatBreaksObstaclesAlsoOpensChests) {
    Of(First).IsChest = true;
    // Removes the crate, the only other thing next to the hero that could break. The chest is then
    // opened at once with all its 50 life, and the second play finds nothing left.
    State.Ground.Break({4, 2});
    EXPECT_EQ(Play(157, false), "1 life -50");
    EXPECT_EQ(Play(157, false), "Nothing next to the hero to break");
}

TEST_F(CardsTest, CardsInPlayChangeWhatAPlayedCardDoes) {
    const struct {
        // Each case can be read against the row of the card in the table: card 111 takes 13 life
        // there, and with card 116 or its 4 points less on First it takes 9.
        int Played;
        // Pairs of a card number and the unit on which it lies.
        std::vector<std::pair<int, int>> Lying;
        // The cases with 5 life are for blows that would kill. Life is not cut off at zero, so
        // card 117 still reads "-12", while card 164 keeps First at 1 life and the line reads
        // "-4".
        int Life;  // of the first enemy
        const char* Expected;
    } cases[] = {
        {111, {{102, Hero}}, 50, "hero without Hawk's Patience 2, hero crit -20, 1 life -20"},
        {111, {{149, Hero}}, 50, "hero without Long Shadow 2, 1 life -13"},
        {111, {{205, Hero}}, 50, "1 life -18, 1: Poisoned 2"},
        {111, {{116, First}}, 50, "1 life -9"},
        {111, {{213, First}}, 50, "hero: Dazed 3, 1 life -9"},  // for 2 turns after this one
        {115, {{221, First}}, 50, "1 life -11"},
        {148, {{21, First}}, 50, "1 life -16"},
        {119, {{3, First}}, 50, "1 life -14"},
        {119, {{26, First}}, 50, "1 life -16"},
        {144, {{3, First}}, 50, "1 life -14"},
        {121, {{203, Hero}}, 50, "3 life -17, 3: Burning 1"},
        {125, {{203, Hero}}, 50, "3 life -13, 3: Crippled 1"},
        {125, {{212, Third}}, 50, "3 life -4, 3: Crippled 1"},
        {131, {{204, Hero}}, 50, "friend life +7"},
        {133, {{204, Hero}}, 50, "hero life +10, 3 life -15"},
        {131, {{22, Friend}}, 50, "Poisoned: cannot be healed"},
        {117, {}, 5, "hero power +2, 1 life -12"},
        {165, {}, 5, "hero attacks +1, hero moves +1, 1 life -13"},
        {130, {{143, Fourth}}, 50, "3 life -12, 5 life -6"},
        {130, {{149, Fourth}}, 50, "3 life -12, 5 life -6"},
        {140, {{24, Friend}, {22, Friend}}, 50, "friend life +3, friend without Poisoned 2"},
        {111, {{164, Second}}, 5, "1 life -4, 2 without Nobody Falls Today 2"},
        {111, {{164, First}}, 5, "1 life -4, 1 without Nobody Falls Today 2"},
    };
    const BattleState start = State;
    for (const auto& [played, lying, life, expected] : cases) {
        State = start;
        Of(First).Life = life;
        // Laid in the order of the case, after State and the life have been put back.
        for (const auto& [number, on] : lying) Lie(number, on);
        EXPECT_EQ(Play(played, false), expected) << played;
    }
}

// Follows one card until nothing is in play. Even turns are the player's and odd ones the enemy's.
// Card 3 lasts 1 turn: it outlives the enemy's turn 1 and goes as turn 2 begins. The state that
// card 154 puts on Third lasts 1 turn as well, but goes at the end of turn 1, the turn of its
// holder.
TEST_F(CardsTest, CardsLeavePlayAfterTheirTurns) {
    const struct {
        int Number;
        const char* Until;
    } cases[] = {{147, "the end of turn 0"}, {3, "the start of turn 2"}, {112, "the start of turn 4"},
                 {154, "the end of turn 1"}, {103, "the end of turn 3"}, {27, ""}};
    const BattleState start = State;
    for (const auto& [number, until] : cases) {
        State = start;
        // The report is not needed here, only what the card leaves in State.
        Play(number, false);
        Battle battle(Rules(), State.Save());
        std::string gone;
        // Keeps the first moment at which nothing was in play. It has to be called after both the
        // end and the start of a turn, or a card that leaves at one would be noted at the other.
        // An empty text means that the card was still there after the last turn, as card 27 is.
        const auto look = [&](const char* when) {
            if (battle.Now().InPlay.empty() && gone.empty())
                gone = "the " + std::string(when) + " of turn " + std::to_string(battle.Now().Turn);
        };
        // Six turns reach past the latest expected moment, the start of turn 4.
        while (battle.Now().Turn < 6) {
            battle.Do({}, Nobody);
            look("end");
            battle.BeginTurn(Nobody);
            look("start");
        }
        EXPECT_EQ(gone, until) << number;
    }
}

// The card never belonged to a pile, so after its turns it may not turn up in one. By the test
// above card 112 leaves play at the start of turn 4, so six turns are enough.
TEST_F(CardsTest, ACardThatAStepHasGivenEntersNoDeck) {
    Battle battle(Rules(), State.Save());
    battle.Act(*Step::Read({{"give", 112}}), {.Targets = {Hero}}, Nobody);
    EXPECT_EQ(battle.Now().InPlay.size(), 1U);
    while (battle.Now().Turn < 6) {
        battle.Do({}, Nobody);
        battle.BeginTurn(Nobody);
    }
    EXPECT_TRUE(battle.Now().InPlay.empty());
    const auto isThrown = [](const Card& card) { return card.Number == 112; };
    const Piles& piles = battle.Now().PilesOf(Side::Player);
    for (const std::vector<Card>* cards : {&piles.Deck, &piles.Hand, &piles.Discarded})
        EXPECT_TRUE(std::ranges::none_of(*cards, isThrown));
}

TEST_F(CardsTest, HarmfulStatesTakeLifeAtTheEndOfATurn) {
    const struct {
        const char* State;
        // The level is that of the hero who gives the state, not of the unit that suffers it.
        // Times says how often the same state is given.
        int Level, Times;
        bool HasMoved;
        int Lost;
    } cases[] = {{"Bleeding", 1, 1, false, 2},
                 {"Bleeding", 1, 1, true, 4},
                 {"Poisoned", 3, 2, true, 3},
                 {"Burning", 8, 1, false, 4},
                 {"Dazed", 8, 2, true, 0}};
    // The battle is made anew from State for each case, so the life lost in one case is not
    // missing in the next; only the level is written to State itself.
    for (const auto& [state, level, times, hasMoved, lost] : cases) {
        Of(Hero).Level = level;
        Battle battle(Rules(), State.Save());
        for (int i = 0; i < times; ++i)
            battle.Act(*Step::Read({{"give", state}, {"for", 2}}), {.By = Hero, .Targets = {First}}, Nobody);
        // Ends the hero's turn. The state does not act yet, as its holder is an enemy: the life is
        // checked once before the enemy's turn ends and once after it. Bleeding takes 2, or 4 if
        // the unit has moved in that turn.
        battle.Do({}, Nobody);
        battle.BeginTurn(Nobody);
        if (hasMoved)
            battle.Do({.Does = Order::Kind::Move, .Unit = First, .At = {3, 5}, .Steps = "1"}, Nobody);
        EXPECT_EQ(battle.Now().Find(First)->Life, 50);
        battle.Do({}, Nobody);
        EXPECT_EQ(battle.Now().Find(First)->Life, 50 - lost) << state;
    }
}

// Each round, units that end their turn in a zone are burned or healed, until the zone goes.
TEST_F(CardsTest, ZonesActOnUnitsThatEndTheirTurnThere) {
    const BattleState start = State;
    // The enemies end the odd turns. The zone of card 127 lasts until turn 4, so it burns at the
    // end of turns 1 and 3: 50 - 2 * 3 = 44. That of card 138 lasts until turn 6 and heals after
    // turns 1, 3 and 5: 50 + 3 * 4 = 62.
    for (const auto& [number, life] : {std::pair{127, 50 - 2 * 3}, {138, 50 + 3 * 4}}) {
        State = start;
        Play(number, false);
        Battle battle(Rules(), State.Save());
        // Eight turns outlast both zones, so the life above is final and no zone may be left.
        for (int turn = 0; turn < 8; ++turn) {
            battle.Do({}, Nobody);
            battle.BeginTurn(Nobody);
        }
        for (const int unit : {Third, Fourth, Fifth})
            EXPECT_EQ(battle.Now().Find(unit)->Life, life) << number;
        // First stands at 3,4, two columns left of the zone, and must be untouched.
        EXPECT_EQ(battle.Now().Find(First)->Life, 50);
        EXPECT_TRUE(battle.Now().Ground.Zones().empty());
    }
}

TEST_F(CardsTest, AZoneOfACardReplacesNoOtherZone) {
    // Lies on exactly the tiles that the cards will cover, which is the case where one zone could
    // push out another.
    const Zone goal{{5, 2}, 3, 3, 'y', -1};
    State.Ground.Lay(goal);
    // Card 127 is played twice on purpose. Both of its zones have to count at the end of the
    // enemy's turn: 50 - 2 * 3 + 4 = 48.
    for (const int number : {127, 127, 138}) Play(number, false);
    EXPECT_TRUE(State.Ground.HasGround({6, 3}, 'y')) << "it is still to be reached";
    Battle battle(Rules(), State.Save());
    battle.Do({}, Nobody);
    battle.BeginTurn(Nobody);
    battle.Do({}, Nobody);
    EXPECT_EQ(battle.Now().Find(Third)->Life, 50 - 2 * 3 + 4);
    // The loop walks over a copy taken from State, while the battle changes its own zones.
    // Clearing the same tiles must remove only the zone 'y' that was laid directly and leave the
    // three from cards.
    for (const auto& [name, zone] : std::map(State.Ground.Zones()))
        battle.Act(
            *Step::Read(
                {{"ground", "none"}, {"at", Text(zone.At)}, {"size", Text(Tile{zone.Width, zone.Height})}}),
            {}, Nobody);
    EXPECT_FALSE(battle.Now().Ground.HasGround({6, 3}, 'y'));
    EXPECT_EQ(battle.Now().Ground.Zones().size(), 3u) << "a level takes back what it has laid itself";
}

TEST_F(CardsTest, SomeCardsOnlyWorkWithFewOrManyUnitsNearby) {
    Lie(109, Friend);  // +1 range and +2 ranged damage while he is alone within 2 tiles
    Lie(118, Hero);    // +3 armor while several enemies are adjacent
    Battle battle(Rules(), State.Save());
    // Asks the battle each time, so the values follow the moves made in between.
    const auto valuesOf = [&](int unit) { return battle.StatsOf(*battle.Now().Find(unit)); };
    EXPECT_EQ(valuesOf(Friend).Range, 4);
    EXPECT_EQ(valuesOf(Hero).ArmorMelee, 3);
    // The steps are directions, counted clockwise from 1 for up: "22" goes twice up and to the
    // right, from 3,3 to 5,5, and the "6" below goes down and to the left, from 3,2 to 2,1.
    // Afterwards no enemy is next to the hero, so card 118 gives no armor.
    battle.Do({.Does = Order::Kind::Move, .Unit = Hero, .At = {5, 5}, .Steps = "22"}, Nobody);
    EXPECT_EQ(valuesOf(Hero).ArmorMelee, 0);
    // Cards in play are found by the order in which they were laid: 0 is card 109 and 1 is card
    // 118. A card whose condition fails stays in play and is only marked as inactive.
    EXPECT_TRUE(battle.Now().InPlay[1].IsInactive);
    battle.Do({.Does = Order::Kind::Move, .Unit = Friend, .At = {2, 1}, .Steps = "6"}, Nobody);
    // At 2,1 the nearest others are three rows away, so the friend counts as alone: range 4 + 1
    // and missile damage 10 + 2.
    EXPECT_EQ(valuesOf(Friend).Range, 5);
    EXPECT_EQ(valuesOf(Friend).DamageMissile, 12);
    EXPECT_FALSE(battle.Now().InPlay[0].IsInactive);
}

TEST_F(CardsTest, CardsAgainstEnemiesIgnoreChests) {
    const struct {
        // The unit that is turned into a chest, and the card. Each line lacks what an enemy in
        // that place would have given: card 130 does not hit Fourth, card 139 loses 2 damage with
        // Second, and cards 117 and 165 bring no reward for First.
        int Chest, Played;
        const char* Expected;
    } cases[] = {{Fourth, 130, "3 life -12, 5 life -6"},
                 {Second, 139, "1 life -12"},
                 {First, 117, "1 life -12"},
                 {First, 165, "1 life -13"}};
    const BattleState start = State;
    for (const auto& [chest, played, expected] : cases) {
        State = start;
        // So little life that the blow is deadly in the cases that aim at First; otherwise a
        // missing reward would prove nothing.
        Of(First).Life = 5;
        Of(chest).IsChest = true;
        EXPECT_EQ(Play(played, false), expected) << played;
    }
    State = start;
    // Second stands two tiles from here and would keep the hero from being alone if it were no
    // chest. With chests only, card 109 raises the range from 4 to 5.
    Of(Hero).At = {0, 6};
    Of(Friend).At = {0, 1};
    Of(First).IsChest = Of(Second).IsChest = true;
    Lie(109, Hero);
    EXPECT_EQ(Battle(Rules(), State.Save()).StatsOf(Of(Hero)).Range, 5) << "he is alone with them";
}

TEST_F(CardsTest, AChestShowsTheTurnsThatItHasLeft) {
    Battle battle(Rules(), State.Save());
    // Added through the battle and not with Put, because the card that counts down comes with it.
    // It is found by the unit on which it lies.
    const int chest = battle.Add(Rules().Muster.Make("chest", 1));
    for (const int left : {4, 3, 2, 1}) {
        const auto countdown = std::ranges::find(battle.Now().InPlay, chest, &Card::On);
        // Stops the test here, as the next line reads through the result of the search. The search
        // is repeated each round because cards in play may have moved.
        ASSERT_NE(countdown, battle.Now().InPlay.end());
        EXPECT_EQ(countdown->Markers, left);
        // One round is a turn of each side. The marker falls by one a round, and after the round
        // that began with 1 the chest is gone.
        for (int side = 0; side < 2; ++side) {
            battle.Do({}, Nobody);
            battle.BeginTurn(Nobody);
        }
    }
    EXPECT_TRUE(battle.Now().Find(chest)->IsGone);
}

TEST_F(CardsTest, EffectsThatContradictEachOtherBothCount) {
    // Limits the hero's own range of 4 to 2. The 2 from card 106 are added after that, which gives
    // the 4 expected below; a limit applied last would give 2.
    State.Sight = 2;
    Lie(106, Hero);  // +2 range, also in the dark
    Lie(25, Hero);   // no random critical hits, but card 102 makes the next attack critical
    Lie(102, Hero);
    Of(Hero).Own.DamageMelee = 3;  // as much as card 25 takes away
    Lie(147, Hero);                // +2 melee damage
    // With 1 turn left, so that giving the same state again can be told from replacing it: card
    // 154 gives Crippled for 1 turn, and the one in play must then have 2.
    Lie(24, Third, 1);
    State.Ground.Lay({{3, 4}, 1, 1, 'r'});
    Lie(168, First);
    const Stats stats = Battle(Rules(), State.Save()).StatsOf(Of(Hero));
    EXPECT_EQ(stats.Range, 4);
    EXPECT_EQ(stats.Crit, Battle::SidesOfCrit);
    // 3 of his own, less 3 for card 25, plus 2 for card 147. The order does not show in the result
    // as long as nothing is cut off below zero.
    EXPECT_EQ(stats.DamageMelee, 2);
    Play(154, false);
    EXPECT_EQ(std::ranges::find(State.InPlay, 24, &Card::Number)->Expires, 2) << "one turn more";
    Battle battle(Rules(), State.Save());
    battle.Do({}, Nobody);
    battle.BeginTurn(Nobody);
    battle.Do({}, Nobody);
    EXPECT_EQ(battle.Now().Find(First)->Life, 48) << "his cloak is wet";
}

TEST_F(CardsTest, EachBellTakesOneCardOfTheAttacker) {
    for (const int defender : {First, Second, First, Second}) Lie(531, defender, Card::Stays);
    Battle battle(Rules(), State.Save());
    battle.Do({}, Nobody);
    battle.BeginTurn(Nobody);
    EXPECT_EQ(battle.Now().PilesOf(Side::Player).Hand.size(), 2u);
    EXPECT_TRUE(battle.Now().InPlay.empty());
}

TEST_F(CardsTest, CardsOfFallenHeroesAreVengeanceUntilTheHeroesAreRaised) {
    // Both get the class of the cards in the hand. If one of them still stood and could play the
    // cards, they would have no reason to turn into others.
    for (const int hero : {Hero, Friend}) Of(hero).Class = "f";
    // One card is upgraded and one is not, to see that the difference comes back. The vengeance
    // cards 31 and 33 that stand in for them are not upgraded.
    const std::vector<Card> own{{.ID = 10030, .Number = 111, .IsUpgraded = true},
                                {.ID = 10031, .Number = 113}};
    State.PilesOf(Side::Player).Hand = own;
    Battle battle(Rules(), State.Save());
    // Reads the hand anew at each call. Numbers and upgrades are compared, not IDs.
    const auto hand = [&] {
        std::vector<std::pair<int, bool>> cards;
        for (const Card& card : battle.Now().PilesOf(Side::Player).Hand)
            cards.emplace_back(card.Number, card.IsUpgraded);
        return cards;
    };
    const auto before = hand();
    battle.Act(*Step::Read({{"damage", 99}}), {.Targets = {Hero, Friend}}, Nobody);
    EXPECT_EQ(hand(), (std::vector{std::pair(31, false), {33, false}}));
    battle.Raise();
    EXPECT_EQ(hand(), before);
}

TEST_F(CardsTest, ALargeUnitIsPushedInTheDirectionOfItsTileNearestToTheHero) {
    Of(Second).At = {0, 6};
    // Counted from its own corner at 1,2, the unit would lie down and to the left of the hero at
    // 3,3. Its nearest tile, 2,3, lies straight to the left, so the push goes from 1,2 to 0,2 and
    // the row stays the same.
    Of(First).At = {1, 2};  // covers 2 x 2 tiles: the hero is to the right of 2,3
    Of(First).Size = 2;
    Battle battle(Rules(), State.Save());
    battle.Act(*Step::Read({{"push", 1}}), {.By = Hero, .Targets = {First}}, Nobody);
    EXPECT_EQ(battle.Now().Find(First)->At, Tile(0, 2));
}

TEST_F(CardsTest, ADeckIsFilledUpAndReshuffled) {
    Party party;
    party.Members = {{.Hero = Rules().Muster.MakeHero(11, 1), .Worn = {222}}};
    // Two cards of his own, one plain and one upgraded. With at least 10 cards demanded, 8 basic
    // ones are added.
    party.Deck = {{111}, {111, true}};
    party.LeastCards = 10;
    // These are drawn in this order. The first three make up the hand, so 111 is next; the top of
    // the deck is the end of its list, which is why back() is compared.
    party.OnTop = {1, 1, 3, 111, 27};
    party.Potions = {{77, 5}, {302, 1}};
    Battle battle(Rules(), State.Ground, 1);
    battle.Join(Side::Player, party, {{1, 1}});
    // Refers into the battle and so follows it through the rounds below. The battle has to outlive
    // it.
    const Piles& piles = battle.Now().PilesOf(Side::Player);
    const auto numbers = [](const std::vector<Card>& cards) {
        std::vector<int> list;
        for (const Card& card : cards) list.push_back(card.Number);
        return list;
    };
    EXPECT_EQ(numbers(piles.Hand), (std::vector{1, 1, 3}));
    EXPECT_EQ(piles.Deck.size(), 8u);  // 10 and the added card 27, less the hand
    EXPECT_EQ(numbers(piles.Deck).back(), 111);
    EXPECT_EQ(piles.FilledUp, 8);
    // Of the five potions of one kind only three come along; the single one of the other kind is
    // untouched.
    EXPECT_EQ(piles.Potions, (std::map<int, int>{{77, 3}, {302, 1}}));
    EXPECT_EQ(battle.StatsOf(battle.Now().Units[0]).Move, 4);

    // A player with one hero and at least 3 cards in hand draws one card a round. At the end of his turn he
    // keeps 7 cards at most. Discarded cards are shuffled into the deck when it is empty.
    for (int round = 0; round < 20; ++round) {
        // The hand grows by one card a round, so this is 1 at most. Ending the turn without a
        // choice must then be refused, and naming one card must be enough.
        const int over = int(piles.Hand.size()) - int(Battle::CardsKept);
        Order end;
        if (over > 0) {
            EXPECT_EQ(battle.WhyNot(end), "Choose 1 card to discard");
            end.Discards = {piles.Hand.front().ID};
        }
        EXPECT_EQ(battle.WhyNot(end), std::nullopt);
        battle.Do(end, Nobody);
        // The player's turn has been ended just above. The first pass begins and ends the enemy's
        // turn, the second begins the player's, so the loop is left with a card freshly drawn: 7
        // kept and 1 drawn make 8.
        for (int side = 0; side < 2; ++side) {
            battle.BeginTurn(Nobody);
            if (side == 0) battle.Do({}, Nobody);
        }
    }
    EXPECT_EQ(piles.Hand.size(), 8u);
    // The 10 cards and the added card 27 are all still there, so shuffling has neither lost nor
    // doubled any.
    EXPECT_EQ(piles.Hand.size() + piles.Deck.size() + piles.Discarded.size(), 11u);
}

TEST_F(CardsTest, ASmallHandDrawsMoreCards) {
    // Hands of 0 and 2 cards are both filled up to 4, a hand of 4 gets two more, and a hand of 7
    // gets just one.
    for (const auto& [held, then] : {std::pair(0U, 4U), {2U, 4U}, {4U, 6U}, {7U, 8U}}) {
        State.PilesOf(Side::Player).Hand.assign(held, {.ID = 1, .Number = 111});
        State.PilesOf(Side::Player).Deck.assign(9, {.ID = 2, .Number = 111});
        // The turn before belongs to the enemy, so BeginTurn starts one of the player and he
        // draws.
        State.Turn = 1;
        Battle battle(Rules(), State.Save());
        battle.BeginTurn(Nobody);
        EXPECT_EQ(battle.Now().PilesOf(Side::Player).Hand.size(), then);
    }
}

TEST_F(CardsTest, TheFirstHandHasCardsForEachHero) {
    Party party;
    party.IsOwnFirst = true;
    for (const int hero : {11, 12, 13}) party.Members.push_back({Rules().Muster.MakeHero(hero, 1)});
    // Four copies of each of six cards, so a first hand of a single class would be easy to draw by
    // chance. Twenty seeds make it unlikely that the three classes come together by luck.
    for (const int card : {111, 112, 115, 113, 105, 121}) party.Deck.insert(party.Deck.end(), 4, {card});
    for (std::uint64_t seed = 0; seed < 20; ++seed) {
        Battle battle(Rules(), State.Ground, seed);
        battle.Join(Side::Player, party, {{1, 1}, {1, 2}, {1, 3}});
        std::set<std::string> classes;
        for (const Card& card : battle.Now().PilesOf(Side::Player).Hand)
            classes.insert(Rules().Cards.Of(card).Class);
        EXPECT_EQ(classes, (std::set<std::string>{"a", "f", "m"})) << seed;
    }
}

// A battle adds as many basic cards as the deck editor announces, and only such as a hero can play.
TEST_F(CardsTest, BasicCardsFillUpASmallDeck) {
    struct Case {
        std::vector<int> Heroes{};
        std::map<int, int> Deck{};  // number of copies by card
        // The first case has 4 cards and needs 50, so 46 are added. The third has 38, more than
        // the 30 needed, but only 8 copies of card 101 where 10 of a class are demanded, so 2 are
        // added. In the fourth both rules apply and the larger gap counts: 30 - 23 = 7.
        int LeastCards = 0, Added = 0;
        std::set<int> Kinds{};
    };
    constexpr int Fighter = 11, Archer = 12, Mage = 13, Rogue = 15;
    const std::vector<Case> cases{{{Fighter}, {{111, 4}}, 50, 46, {1, 3, 4}},
                                  {{Fighter, Archer}, {{111, 10}, {101, 10}}, 30, 10, {1, 2, 3, 4}},
                                  {{Fighter, Archer}, {{111, 10}, {101, 8}, {151, 20}}, 30, 2, {1, 2}},
                                  {{Mage, Rogue, Rogue}, {{121, 8}, {141, 15}}, 30, 7, {1, 2, 3, 4}},
                                  {{Mage}, {{121, 10}, {151, 20}}, 30, 0, {}}};
    for (const Case& each : cases) {
        Party party{.LeastCards = each.LeastCards, .LeastOfClass = 10};
        for (const int hero : each.Heroes) party.Members.push_back({Rules().Muster.MakeHero(hero, 1)});
        for (const auto& [card, copies] : each.Deck)
            party.Deck.insert(party.Deck.end(), std::size_t(copies), {card});
        Battle battle(Rules(), State.Ground, 1);
        battle.Join(Side::Player, party, {});
        const Piles& piles = battle.Now().PilesOf(Side::Player);
        std::set<int> kinds;
        int added = 0;
        // Joining already deals the hand, so both piles have to be searched. No deck above
        // contains a basic card, so each one that is found has been added.
        for (const auto* pile : {&piles.Hand, &piles.Deck})
            for (const Card& card : *pile)
                if (card.Number <= Piles::BasicCards) ++added, kinds.insert(card.Number);
        EXPECT_EQ(added, each.Added);
        EXPECT_EQ(piles.FilledUp, each.Added);
        EXPECT_EQ(kinds, each.Kinds);
    }
}

TEST_F(CardsTest, TheChosenDiscardedCardComesIntoTheHand) {
    Play(160, false);
    Battle battle(Rules(), State.Save());
    // The second of the two offered cards, so that a battle that just hands out the first one is
    // caught.
    const int wanted = battle.Now().Offered.at(1);
    battle.Choose(wanted, Nobody);
    EXPECT_EQ(battle.Now().PilesOf(Side::Player).Hand.back().ID, wanted);
    EXPECT_TRUE(battle.Now().Offered.empty());
}

// Both sides have all abilities, and the opponent's code plays for both.
TEST_F(CardsTest, BattlesWithAllAbilitiesEnd) {
    std::set<int> played;
    // Notes the numbers of the cards that are played. The set lives outside and collects over the
    // battles of all seeds.
    struct Listener : Witness {
        std::set<int>* Played = nullptr;
        void Plays(const Unit&, const Card& card, int, const std::vector<Card>&) override {
            Played->insert(card.Number);
        }
    } listener;
    listener.Played = &played;
    for (int seed = 0; seed < 3; ++seed) {
        Party party;
        for (int i = 0; i < 3; ++i) {
            // The seed shifts the choice among five heroes: 11, 12 and 13 for seed 0, then 12 to
            // 14 and 13 to 15. The decks are upgraded for the odd seed only.
            party.Members.push_back({Rules().Muster.MakeHero(11 + (seed + i) % 5, 6)});
            party.Members.back().Worn = {211, 221};
        }
        for (const auto& [number, card] : List().All())
            if (card.Type == CardType::Ability) party.Deck.push_back({number, seed % 2 == 1});
        party.Potions = {{77, 3}, {304, 3}};
        Battle battle(Rules(), Board(Json::Parse(R"({"b":[0,0,9,7],"os":["4,3|crate|1,2|0|0|0"]})")),
                      std::uint64_t(seed));
        battle.Join(Side::Player, party, {{0, 1}, {0, 3}, {0, 5}});
        battle.Join(Side::Enemy, party, {{9, 1}, {9, 3}, {9, 5}});
        const auto stands = [&](Side side) {
            return std::ranges::any_of(
                battle.Now().Units, [side](const Unit& unit) { return unit.Owner == side && unit.Stands(); });
        };
        // Each pass is one order of the side whose turn it is, until one side has nobody standing.
        for (int orders = 0; stands(Side::Player) && stands(Side::Enemy); ++orders) {
            // Makes a battle that does not end a failure instead of a test that hangs. Asserts are
            // used in this loop because going on after a refused order would lead nowhere.
            ASSERT_LT(orders, 2000);
            const Order order = Judgement::Next(battle);
            // The opponent's code may propose only what the rules accept.
            ASSERT_EQ(battle.WhyNot(order), std::nullopt) << order.Card;
            battle.Do(order, listener);
            // Called after each order, whether a card was offered or not, so that no offer stays
            // open.
            battle.Choose(0, listener);
            if (battle.Now().IsTurnOver) battle.BeginTurn(listener);
        }
        EXPECT_LT(battle.Now().Round(), 25);
    }
    EXPECT_GT(played.size(), 25u);
}

// Otherwise the opponent would draw and play free cards for ever.
TEST_F(CardsTest, TheOpponentEndsATurnWithOnlyFreeCardsLeft) {
    Piles& own = State.PilesOf(Side::Player);
    // Empties deck and discard pile as well, so what can be drawn comes from the cards that have
    // been played or thrown away in this turn.
    own = {};
    for (int i = 0; i < 6; ++i)
        own.Hand.push_back(
            {.ID = 10030 + i, .Number = i < 4 ? 152 : 153, .IsUpgraded = true, .Owner = Side::Player});
    Battle battle(Rules(), State.Save());
    for (int orders = 0; !battle.Now().IsTurnOver; ++orders) {
        // The test fails here if the opponent goes round in circles with cards that draw and cards
        // that give mana.
        ASSERT_LT(orders, 30);
        battle.Do(Judgement::Next(battle), Nobody);
    }
}

// Each refusal, with the change that causes it. After a change with an empty reason the card can be played.
TEST_F(CardsTest, ARefusedCardGivesTheReason) {
    using Change = void (*)(BattleState&, Order&);
    // Units[0] is the hero, as he is put on the board first.
    const auto effect = [](BattleState& now, const char* letters, int value) {
        now.Units[0].Own.Effects[letters] = value;
    };
    // The changes below are plain function pointers, so their lambdas can capture nothing. A
    // static object can be used in them without a capture.
    static const auto Give = effect;
    const struct {
        int Number;
        Change Do;
        const char* Reason;
    } cases[] = {
        {111, [](BattleState& now, Order&) { now.IsTurnOver = true; }, "The turn is over"},
        {111, [](BattleState&, Order& order) { order.Unit = First; }, "Select a hero to play card"},
        {111, [](BattleState&, Order& order) { order.Unit = 5; }, "Select a hero to play card"},
        {111, [](BattleState&, Order& order) { order.Card = 10040; }, "This card is not in your hand"},
        {111, [](BattleState& now, Order&) { Give(now, "cpc", 1); }, "Hero cannot play cards"},
        {111, [](BattleState& now, Order&) { now.Units[0].Class = "m"; }, "Card is Fighter only"},
        {111, [](BattleState& now, Order&) { now.Units[0].Life = 0; }, "Hero is dead"},
        {111, [](BattleState& now, Order&) { Give(now, "ca", 1); }, "Hero cannot play cards"},
        {114, [](BattleState& now, Order&) { Give(now, "npr", 3); }, "Hero cannot play Epic cards"},
        {113, [](BattleState& now, Order&) { Give(now, "npr", 3); }, ""},
        {111, [](BattleState& now, Order&) { now.Units[0].Power = 0; }, "Not enough mana"},
        {111, [](BattleState& now, Order&) { now.Units[0].Own.PowerCost = 1; }, "Not enough mana"},
        {129,
         [](BattleState& now, Order&) {
             // Keeps only the last card, which is the played one, so none is left to discard.
             now.Sides[0].Hand.erase(now.Sides[0].Hand.begin(), now.Sides[0].Hand.end() - 1);
         },
         "Too few cards in hand"},
        {111, [](BattleState& now, Order&) { now.Units[0].AttacksLeft = 0; }, "No attacks left"},
        {150, [](BattleState&, Order&) {}, "Requires Stealth"},
        {3, [](BattleState& now, Order&) { now.InPlay = {{.ID = 1, .Number = 3, .On = Hero}}; },
         "Card already on hero"},
        {102, [](BattleState& now, Order&) { now.Units[0].AttacksLeft = 0; }, "No attacks left"},
        {107, [](BattleState& now, Order&) { now.Units[0].AttacksLeft = 0; }, ""},
        {151, [](BattleState& now, Order&) { now.Units[0].MovesLeft = 1; }, "Must be used before moving"},
        {159, [](BattleState& now, Order&) { now.Units[0].MovesLeft = 1; }, ""},  // as after an attack
        {159, [](BattleState& now, Order&) { now.Units[0].MovesLeft = 0; }, "Must be used before sprinting"},
        {151, [](BattleState& now, Order&) { Give(now, "cm", 1); }, "Hero cannot move"},
        {77, [](BattleState& now, Order&) { now.Units[0].PotionsLeft = 0; },
         "This hero has used a potion this turn"},
        {77, [](BattleState& now, Order&) { now.Sides[0].Potions[77] = 0; },
         "No potions of this kind left to use"},
        {129, [](BattleState&, Order& order) { order.Discards = {}; }, "Choose 1 card to discard"},
        {129, [](BattleState&, Order& order) { order.Discards = {Played}; }, "Choose 1 card to discard"},
        {124,
         [](BattleState&, Order& order) {
             // The same card named twice must not count as two.
             order.Discards = {10030, 10030};
         },
         "Choose 2 cards to discard"},
        {101,
         [](BattleState& now, Order&) {
             now.Units[0].At = {0, 0};
         },
         "No targets in range"},
        {101, [](BattleState& now, Order&) { now.Units[0].Own.Range = 0; }, "Hero has no ranged attack"},
        {2, [](BattleState& now, Order&) { now.Units[0].Own.Range = 0; }, "Hero has no ranged attack"},
        {133, [](BattleState& now, Order&) { now.Units[0].Own.Range = 0; }, ""},
        {113,
         [](BattleState& now, Order&) {
             now.Units[0].At = {0, 0};
         },
         "No adjacent targets"},
        {111, [](BattleState&, Order& order) { order.Target = Third; }, "Select Target"},
        {121, [](BattleState&, Order& order) { order.Target = First; }, "Select Target"},
        {131, [](BattleState&, Order& order) { order.Target = First; }, "Select Target"},
        {154,
         [](BattleState& now, Order& order) {
             // Looked up by the target of the order, so it fits whichever enemy PlayOf has chosen.
             std::ranges::find(now.Units, order.Target, &Unit::ID)->IsChest = true;
         },
         "Select Target"},
        {77,
         [](BattleState& now, Order&) {
             for (Unit& unit : now.Units) unit.Life = unit.Own.Life;
         },
         "No ally is hurt"},
        {77, [](BattleState& now, Order&) { now.Units[1].Life = 100; }, "Hero is not hurt"},
        {77, [](BattleState& now, Order&) { now.Units[1].Own.Effects["sick"] = 1; },
         "Poisoned: cannot be healed"},
        {131,
         [](BattleState& now, Order&) {
             // With the hero at full life the poisoned friend is the only one hurt. If the hero
             // were hurt too, there would be another ally to heal.
             now.Units[0].Life = 100;
             now.Units[1].Own.Effects["sick"] = 1;
         },
         "Poisoned: cannot be healed"},
        {131,
         [](BattleState& now, Order&) {
             // Needed for this reason: while the hero himself is hurt, an ally in sight does need
             // healing, and the refusal is "Select Target" instead, as in the last test of this
             // fixture.
             now.Units[0].Life = 100;
             now.Units[1].At = {3, 6};  // behind the first enemy
         },
         "No ally in sight needs it"},
        {4, [](BattleState& now, Order&) { now.Units[0].Own.Effects["sick"] = 1; },
         "Poisoned: cannot be healed"},
        {304, [](BattleState& now, Order&) { now.Units[0].Power = 10; }, "Mana is full"},
        {160, [](BattleState& now, Order&) { now.Sides[0].Discarded.clear(); }, "Discard pile is empty"},
        {132, [](BattleState&, Order&) {}, "Nothing to remove"},
        {163, [](BattleState&, Order&) {}, "Nothing to remove"},
        {163,
         [](BattleState& now, Order&) {
             // Written out because a lambda without captures cannot call Lie.
             now.InPlay.push_back({.ID = 10079, .Number = 102, .On = First, .Expires = 2});
         },
         "Nothing to remove"},
        {163,
         [](BattleState& now, Order&) {
             // In the row of the hero and Third, so the line of sight runs through Third's tile.
             std::ranges::find(now.Units, Fourth, &Unit::ID)->At = {8, 3};  // behind the third enemy
             now.InPlay.push_back({.ID = 10079, .Number = 102, .On = Fourth, .Expires = 2});
         },
         "Nothing to remove in sight"},
        {157,
         [](BattleState& now, Order&) {
             now.Units[0].At = {1, 5};
         },
         "Nothing next to the hero to break"},
        {128,
         [](BattleState&, Order& order) {
             // The tile of the crate is no place to choose at all, while a tile with a unit on it,
             // as in the next case, has a reason of its own.
             order.At = {4, 2};
         },
         "Select Target Tile"},
        {128,
         [](BattleState&, Order& order) {
             order.At = {6, 3};
         },
         "This tile is taken"},
    };
    const BattleState start = State;
    for (const auto& [number, change, reason] : cases) {
        State = start;
        Order order = PlayOf(number);
        // Made after PlayOf, so that it can take back what the hero was just given, such as his
        // mana or the potion, and can alter the order.
        change(State, order);
        EXPECT_EQ(Try(order), reason) << number;
    }
}

// All cards that are no attacks, in random situations.
TEST_F(CardsTest, ACardThatCanBePlayedChangesSomething) {
    const BattleState start = State;
    // A fixed seed, so the situations are the same in each run and a failure can be repeated.
    Dice chance{5};
    int played = 0, refused = 0;
    for (const auto& [number, card] : List().All())
        for (int situation = 0; situation < 40; ++situation) {
            const CardRule& rule = Rules().Cards.Of(number);
            if ((card.Type != CardType::Ability && card.Type != CardType::Potion) || card.IsForHeroes ||
                rule.Attack != CardRule::Attacks::No)
                continue;
            State = start;
            // Comes before the random changes, since it sets the mana that they may then raise.
            const Order order = PlayOf(number);
            for (const int unit : {Hero, Friend}) {
                if (chance.Roll(2) == 0) Of(unit).Life = 100;
                // Either plenty or just enough, so that cards which give mana meet both a hero
                // with room and a full one.
                Of(unit).Power = chance.Roll(2) == 0 ? 10 : rule.Power;
                if (chance.Roll(3) == 0) Lie(22, unit);  // poisoned
                if (chance.Roll(3) == 0) Lie(24, unit);
            }
            if (chance.Roll(2) == 0) State.PilesOf(Side::Player).Discarded.clear();
            if (chance.Roll(2) == 0) State.Ground.Break({4, 2});
            // Taken after the random changes, so that the report contains the effect of the card
            // alone.
            const BattleState before = State;
            if (!Try(order).empty()) {
                ++refused;
                continue;
            }
            ++played;
            const int thrown = rule.NumberOf("d");
            const std::string discards = thrown > 0 ? "discards " + std::to_string(thrown) : "";
            // Throwing away cards is a price and not an effect. A card that asks for one discard
            // and reports only "discards 1" has done nothing and should have been refused; without
            // a price the report may not be empty.
            EXPECT_NE(Report(before, State, rule).Written(), discards) << card.Values["name"].Text();
        }
    // Without these two limits the test would also pass if nearly everything were refused, or
    // nothing.
    EXPECT_GT(played, 500);
    EXPECT_GT(refused, 100);
}

TEST_F(CardsTest, PotionsReachAlliesOutOfSight) {
    Of(Friend).At = {3, 6};  // behind the first enemy
    // A spell needs sight, and First stands between the hero at 3,3 and the friend at 3,6. The
    // potion then works from the same places: 50 + 12 = 62.
    EXPECT_EQ(Try(PlayOf(131)), "Select Target");
    EXPECT_EQ(Try(PlayOf(77)), "");
    EXPECT_EQ(Of(Friend).Life, 62);
}

// ---- the list -------------------------------------------------------------------------------------------

void CollectNumbers(const Json& value, std::set<int>& numbers) {
    // Int returns its argument for a value that is no number, so two different arguments give the
    // same result only for a number. The sign is dropped, because NumbersOf drops it from the
    // texts as well.
    if (value.Int(0) == value.Int(1)) numbers.insert(std::abs(int(value.Int())));
    for (const Json& item : value.AsItems()) CollectNumbers(item, numbers);
    for (const auto& [key, member] : value.AsMembers()) CollectNumbers(member, numbers);
}

// Blanks out all that is no digit and reads what is left: "+4 armor for 2 turns." gives 2 and 4.
// The text is passed by value because it is overwritten.
std::set<int> NumbersOf(std::string text) {
    for (char& letter : text)
        if (!std::isdigit(static_cast<unsigned char>(letter))) letter = ' ';
    std::istringstream words(text);
    return {std::istream_iterator<int>(words), {}};
}

TEST(CardList, TextsTellTheNumbersOfTheData) {
    constexpr int All = 20;  // numbers from this on mean "all", which the text says in words
    for (const auto& [id, card] : List().All())
        for (const bool isUpgraded : {false, true}) {
            if (card.Values["main"].Text() == "r" || card.Type == CardType::Battlefield || card.IsForHeroes)
                continue;
            Json values = card.Values;
            // The upgraded values lie over the plain ones, so what an upgrade does not mention
            // stays as it was.
            if (isUpgraded) values.Merge(card.Values["upgraded"]);
            const std::string text = values[isUpgraded && card.HasUpgrade ? "upgradedText" : "text"].Text();
            std::set<int> told = NumbersOf(text), meant, known;
            const CardRule& rule = Rules().Cards.Of(id, isUpgraded);
            for (const char* key : {"does", "while", "on", "hits"}) CollectNumbers(values[key], meant);
            meant.insert({rule.AttackValue, rule.Expires, rule.NumberOf("d"), rule.NumberOf("r")});
            // The strength of a zone is not among the numbers collected above, so it is given
            // here: 3 for card 127 and 4 for others, as the test of the zones finds.
            if (text.find("ends his turn") != std::string::npos) meant.insert(id == 127 ? 3 : 4);
            if (card.Type == CardType::Potion) meant.insert(Battle::MostPotions);
            // From here on the two sets differ: numbers of a spawned unit may be told, but a text
            // that leaves them out hides nothing.
            known = meant;
            CollectNumbers(values["unit"], known);
            // 0 and 1 need not be told, as a text can say "a card" or leave them out.
            for (const int one : meant)
                EXPECT_TRUE(one < 2 || one >= All || told.contains(one))
                    << id << " hides " << one << ": " << text;
            for (const int one : told)
                EXPECT_TRUE(one == 1 || known.contains(one)) << id << " invents " << one << ": " << text;
        }
}

// Conditions of cards: keys of "mods", and the values of "sr" and "use".
TEST(CardList, TextsTellWhatACardDemands) {
    // Each condition with a piece of text that has to appear on the card. Some pieces lack their
    // first letter, so that they fit at the start of a sentence and within one.
    const std::map<std::string, std::string> words{{"ratk", "next attack"},
                                                   {"rmv", "Before you move"},
                                                   {"rspr", "Before you sprint"},
                                                   {"re", "Requires"},
                                                   {"d", "Discard"},
                                                   {"001", "while alone within 2 tiles"},
                                                   {"002", "while several"},
                                                   {"others", "with an ally"},
                                                   {"hurt", "eal "},
                                                   {"mana", "mana"},
                                                   {"discarded", "discard"},
                                                   {"harm", "Remove"},
                                                   {"things", "stands beside"},
                                                   {"all", "ach ally"},
                                                   {"harder", " damage"},
                                                   {"critical", "Critical when"},
                                                   {"help", "from an enemy"},
                                                   {"pierce", "armor."},
                                                   {"room", "a free tile"}};
    // Modifiers that need no words of this kind. "sr" and "use" are here because their values are
    // checked one by one instead of the key.
    const std::set<std::string> free{"ar", "am",  "mv",   "spr",     "soa", "r",  "b",
                                     "o",  "ed",  "ep",   "ew",      "wa",  "wl", "wg",
                                     "sr", "use", "hero", "nodestr", "tt",  "st", "off"};
    for (const auto& [id, card] : List().All())
        for (const bool isUpgraded : {false, true}) {
            const std::string text =
                card.Values[isUpgraded && card.HasUpgrade ? "upgradedText" : "text"].Text();
            const CardRule& rule = Rules().Cards.Of(id, isUpgraded);
            std::vector<std::string> demands;
            for (const auto& [letters, value] : rule.Mods)
                if (!free.contains(letters)) demands.push_back(letters);
            // Both hold names separated by commas, and each name is a demand of its own. Card 139
            // has "use=harder", so its text must contain " damage".
            for (const char* list : {"sr", "use"}) {
                std::istringstream named(rule.Has(list) ? rule.Mods.at(list) : "");
                for (std::string one; std::getline(named, one, ',');) demands.push_back(one);
            }
            for (const std::string& demand : demands) {
                // A condition that is in neither list fails too, so a new one has to be entered
                // here or among the free ones.
                const auto told = words.find(demand);
                EXPECT_TRUE(told != words.end() && text.find(told->second) != std::string::npos)
                    << id << " demands " << demand << ": " << text;
            }
        }
}

TEST(CardList, RecordsAlsoHaveTheModifiersThatTheServerDerives) {
    const struct {
        int Card;
        std::string Mods;
    } cases[]{{202, "mv=-1;st=DamageMelee:4,Move:-1"},
              {211, "ar=1;st=ArmorMelee:1,ArmorMissile:1"},
              {221, "st=Life:10"},
              {112, "ar=3"},
              {116, "off=4"},
              {139, "ed=1;use=harder"},
              {144, "use=critical"},
              {148, "use=harder"},
              {104, "o=9;pierce=1"},
              {128, "room=1"},
              {155, "room=1"},
              {154, "tt=24"}};
    // The bars on both sides make the whole field match: for card 112 the modifiers have to be
    // "ar=3" and nothing more.
    for (const auto& [card, mods] : cases)
        EXPECT_NE(List().Record(card).find("|" + mods + "|"), std::string::npos) << List().Record(card);
}

TEST(CardList, ModifiersNameEachRuleOfAnAttack) {
    // A folder of its own for the made-up list, so the real card file is not touched. With "mods"
    // as the only field, the record consists of that field alone.
    const OwnFolder folder;
    const std::filesystem::path file = folder / "cards.json";
    WriteFile(file, R"({"fields":["mods"],"cards":[{"id":1,"type":"a",)"
                    R"("hits":{"pierce":1,"more":{"if":"Bleeding","is":4}}}]})");
    EXPECT_EQ(CardList(file).Record(1), "pierce=1;use=harder");
}

TEST(CardList, TheRecordOfAnUpgradedCopyHasItsValues) {
    const std::string record = List().Record(112, {}, {{"id", 10007}, {"upgrade", 1}, {"playTarget", 10001}});
    // These 31 characters are the fields up to the third "a". The ID given with the call stands
    // first, before the number of the card.
    EXPECT_EQ(record.substr(0, 31), "10007|112|Hold the Bridge|a|a|a");
    // The upgraded copy must have its own text and its own modifier, 4 in both, and the target
    // that was given. The plain record below has 3 in both and leaves the target empty.
    EXPECT_NE(record.find("|+4 armor for 2 turns.|0|ar=4|10001|"), std::string::npos) << record;
    EXPECT_NE(List().Record(112).find("|+3 armor for 2 turns.|0|ar=3||"), std::string::npos);
}

}  // namespace
