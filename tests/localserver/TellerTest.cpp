/*
 * Plays battles through Fight and Teller and checks what clients are told of them. The main check
 * compares two pictures: a Mirror that plays each reply in turn must print the same as a Mirror
 * that has just loaded the battle. Match supplies whole battles with random orders, which Watch
 * follows to their end. ChangesTest skips the orders: it edits the BattleState, then takes from
 * Teller what there is to tell. The random numbers start from fixed seeds, and a failure prints
 * the seed or the changes that led to it.
 */
#include "battle/rules/Rulebook.h"
#include "battle/story/Levels.h"
#include "battle/told/Fight.h"
#include "battle/told/Teller.h"
#include "localserver/Mirror.h"
#include "play/Parties.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <random>

namespace {

// Read on first use and then shared by all tests. Rules() calls this while it builds its own
// static, so the cards are complete before the rules and are destroyed after them.
const CardList& Cards() {
    static const CardList cards(SOURCE_DIR "/content/cards/cards.json");
    return cards;
}

const Rulebook& Rules() {
    static const Rulebook rules = Parties::ReadRules(SOURCE_DIR "/localserver/world", Cards());
    return rules;
}

Occasion Somewhere() {
    Occasion occasion;
    occasion.Battle = 1;
    occasion.Player = 1000;
    return occasion;
}

// A player who can pay for everything.
class Wanderer : public Traveller {
  public:
    // Pay and TakeCards do nothing, so these amounts never shrink, however long a battle lasts.
    // Only the notes change, because Remembers has to agree with earlier calls of Remember and
    // Forget.
    int Money(const std::string&) const override { return 1000; }
    int CountOf(int) const override { return 10; }
    bool Remembers(const std::string& note) const override { return _notes.contains(note); }
    Json Changes() const override { return Json::Object(); }
    void Pay(const std::string&, int) override {}
    void TakeCards(int, int) override {}
    void Give(const Json&) override {}
    void Remember(const std::string& note) override { _notes.insert(note); }
    void Forget(const std::string& note) override { _notes.erase(note); }
    void OpenArea(int) override {}
    void SkipLevel(const std::string&) override {}
    Json Settle(Outcome, const Json&) override { return Json::Object(); }

  private:
    std::set<std::string> _notes{};
};

// A battle whose player gives random orders and answers.
class Match {
  public:
    // The seed feeds both the random orders and the battle itself, so one number repeats a whole
    // match. Begin may already ask something, and its reply is therefore searched for a question
    // like any other.
    Match(const Level& level, std::uint64_t seed, const Party& defenders = {})
        : _chance(seed),
          _fight(std::in_place, Rules(), Cards(), level, Company(), Somewhere(), seed, defenders) {
        FindQuestion(_fight->Begin(_player));
    }

    // Sends an order or answer, and returns the reply.
    Json GoOn() {
        // An open question has to be answered before the next order. The reply then replaces the
        // question, or clears it if nothing more is asked.
        Json actions = _question.IsNull() ? Obey(Next()) : _fight->Do(Answer(), _player);
        FindQuestion(actions);
        return actions;
    }
    bool IsOver() const { return _fight->IsClosed(); }
    bool IsAsked() const { return !_question.IsNull(); }
    const BattleState& Now() const { return _fight->Now(); }
    Json Load() const { return _fight->Load(); }
    // Saves and loads the battle, as the server does between two requests.
    void ReadAgain() {
        // The text is made first, because emplace destroys the old battle before it builds the new
        // one. The new one gets only rules, cards and this text, so whatever the battle needs to
        // go on must be in it. The player and the open question stay in Match.
        const std::string saved = _fight->Save().Print();
        _fight.emplace(Rules(), Cards(), Json::Parse(saved));
    }

    static Party Company() {
        Party party;
        // Each hero brings two cards whose numbers follow from his own: hero 11 has 201 and 211,
        // hero 13 has 203 and 213.
        for (const int hero : {11, 12, 13})
            party.Members.push_back({Rules().Muster.MakeHero(hero, 5), {hero + 190, hero + 200}});
        // One of each ability card, so that random play can reach them all. Those with an even
        // number are upgraded where an upgrade exists.
        for (const auto& [id, card] : Cards().All())
            if (card.Type == CardType::Ability) party.Deck.push_back({id, card.HasUpgrade && id % 2 == 0});
        // Any() orders potions by these same two numbers, so both places have to change together.
        party.Potions = {{302, 3}, {304, 3}};
        return party;
    }

  private:
    // Clients play an order before the reply comes. Some keys of the reply's first element would come too
    // late.
    Json Obey(const Order& order) {
        // Indexed by the value of Order::Kind, so the entries must keep the order of that
        // enumeration. Any() rolls kinds 0 to 3; the last entry is for kind 4.
        static const char* const Codes[] = {"mv", "atk", "atk", "plc", "eti"};
        Json actions = _fight->Do(order, _player);
        const Json& first = actions.At(0);
        EXPECT_EQ(first["t"].Text(), Codes[int(order.Does)]);
        for (const char* tooLate : {"ngs", "qUpd", "dtn"}) EXPECT_FALSE(first.Has(tooLate)) << first.Print();
        return actions;
    }
    void FindQuestion(const Json& actions) {
        // Cleared first, so that a reply without a "bid" leaves no question open. If several
        // elements have one, the last counts.
        _question = {};
        for (const Json& element : actions.AsItems())
            if (element.Has("bid")) _question = element;
    }
    // A random one of the allowed answers.
    ::Answer Answer() {
        std::vector<int> choices{0, 1, 2, 3, 4};
        // The cards come as texts, and atoi takes the number at their start. The small numbers
        // above stand for choices that are not cards; WhyNot sorts out which of them fit the
        // question.
        for (const Json& card : _question["cards"].AsItems())
            choices.push_back(std::atoi(card.Text().c_str()));
        std::ranges::shuffle(choices, _chance);
        ::Answer answer{.Question = int(_question["bid"].Int())};
        for (const int choice : choices) {
            answer.Choice = choice;
            if (!_fight->WhyNot(answer, _player)) return answer;
        }
        // Reached only when WhyNot has refused every choice. Ending the question instead keeps the
        // match from standing still.
        answer.IsDone = true;
        return answer;
    }

    Order Next() {
        // Random orders are often impossible, so up to 30 are tried and the first that WhyNot does
        // not object to is used.
        for (int tries = 0; tries < 30; ++tries)
            if (Order order = Any(); !_fight->WhyNot(order)) return order;
        Order end;
        const std::vector<Card>& hand = _fight->Now().PilesOf(Side::Player).Hand;
        // The first CardsKept cards stay and the rest are thrown away. If CardsKept were 5, a hand
        // of 7 would lose the cards at positions 5 and 6, and a hand of 5 none.
        for (std::size_t i = ::Battle::CardsKept; i < hand.size(); ++i) end.Discards.push_back(hand[i].ID);
        return end;
    }
    Order Any() {
        const BattleState& now = _fight->Now();
        const Unit& unit = now.Units[Roll(now.Units.size())];
        const Unit& target = now.Units[Roll(now.Units.size())];
        // Unit and target are drawn from all units, so orders for enemies or against friends occur
        // too. Next() drops those that the battle refuses.
        Order order{.Does = Order::Kind(Roll(4)), .Unit = unit.ID, .Target = target.ID, .At = target.At};
        if (order.Does == Order::Kind::Move) {
            // A move starts on the unit's own tile, and At follows each step, so that the target
            // tile always fits the path. Ways 1 and 5, for instance, give the steps "15" and the
            // tile reached after both.
            order.At = unit.At;
            for (int steps = 1 + Roll(4); steps > 0; --steps) {
                const int way = Roll(9);
                order.Steps += char('0' + way);
                // The free function needs the leading colons, because the member Next() hides it
                // here.
                order.At = ::Next(order.At, way);
            }
        }
        if (order.Does == Order::Kind::Card) {
            const std::vector<Card>& hand = now.PilesOf(Side::Player).Hand;
            // One card order in five is for a potion, 302 or 304, and so is every one with an
            // empty hand, where there is no card to draw.
            order.Card = Roll(5) == 0 || hand.empty() ? 302 + 2 * Roll(2) : hand[Roll(hand.size())].ID;
            // Up to two discards, drawn without regard to each other: the same card may come
            // twice, or be the one that is played.
            for (int discards = Roll(3); discards > 0 && !hand.empty(); --discards)
                order.Discards.push_back(hand[Roll(hand.size())].ID);
        }
        return order;
    }
    // Returns 0 to sides - 1. Zero sides give 0 instead of a division by zero, so callers that
    // index with the result must rule out an empty list themselves.
    int Roll(std::size_t sides) { return int(_chance() % std::max<std::size_t>(sides, 1)); }

    std::mt19937_64 _chance;
    Wanderer _player{};
    std::optional<Fight> _fight;
    Json _question{};
};

// Changes the state of a battle directly, and checks what clients are told of it.
class ChangesTest : public testing::Test {
  protected:
    // The order of the Add calls matters: tests take Units[0] and Units[1] for the heroes and
    // Units[2] for an enemy. The wolf comes last and is the one hidden below, so that a change can
    // reveal it.
    void Begin() {
        // The rocks lie on 4,4 and 5,1, the two tiles that the change "broken" picks from.
        const Board ground({{"b", Json::List({0, 0, 9, 9})},
                            {"os", Json::List({"4,4|rock|1,1|1|0|0", "5,1|rock|1,1|0|0|0"})}});
        Fight.emplace(Rules(), ground, 1);
        for (const int hero : {11, 12}) Fight->Add(Rules().Muster.MakeHero(hero, 1));
        for (const char* kind : {"goblin", "wolf"}) Fight->Add(Rules().Muster.Make(kind, 1));
        Change([](BattleState& now) {
            for (const int number : {111, 112, 113, 101, 102, 131, 121, 151})
                now.PilesOf(Side::Player).Deck.push_back({.ID = now.NextID++, .Number = number});
            now.Units.back().IsHidden = true;
        });
        // Teller and client start only when the state is ready; otherwise the first Take would
        // also tell of the preparations.
        Told.emplace(*Fight, Where, Cards());
        Client.emplace(Cards(), Told->Load(Story));
    }
    // Edits a copy and builds a new battle from it in the same optional. Told is not rebuilt, so
    // it relies on the battle staying at the same address.
    void Change(const std::function<void(BattleState&)>& change) {
        BattleState state = Fight->Now();
        change(state);
        Fight.emplace(Rules(), state.Save());
    }
    // Take is called once for all changes since the last call. The client plays the result without
    // faults, and must then match a Mirror that never saw the changes and only loads how things
    // stand now.
    void Expect(const std::string& what) {
        const Json actions = Told->Take();
        Client->Play(actions);
        EXPECT_EQ(Client->Faults(), std::vector<std::string>()) << what << "\n" << actions.Print();
        EXPECT_EQ(Client->Print(), Mirror(Cards(), Told->Load(Story)).Print()) << what << "\n"
                                                                               << actions.Print();
    }

    Level Place{};
    // Initialised from Place, which therefore has to be declared before it.
    Scene Story{Place};
    Occasion Where = Somewhere();
    // Declared before Told, because members are destroyed in reverse order and Told was given this
    // battle.
    std::optional<Battle> Fight{};
    std::optional<Teller> Told{};
    std::optional<Mirror> Client{};
};

// The list must not be empty, as the remainder by zero is undefined. Units never runs empty here,
// since units that go are only marked; the changes to cards check first.
template <class Item>
Item& Any(std::vector<Item>& items, std::mt19937& chance) {
    return items[chance() % items.size()];
}

// Moves the top card of one pile to the top of another.
void Shift(std::vector<Card>& from, std::vector<Card>& to) {
    // With an empty pile nothing happens, so a change drawn at random may leave the state as it
    // was.
    if (from.empty()) return;
    to.push_back(from.back());
    from.pop_back();
}

// Draws changes from the table at random and applies them in small groups, so that they meet in
// combinations nobody would write down. The names in the table serve to describe a failure.
TEST_F(ChangesTest, ClientsAreToldOfEveryChange) {
    using Act = std::function<void(BattleState&, std::mt19937&)>;
    const auto shift = [](std::vector<Card> Piles::*from, std::vector<Card> Piles::*to) {
        // Captures by value, because the returned function is kept in the table after the
        // parameters are gone.
        return [=](BattleState& now, std::mt19937&) {
            Piles& piles = now.PilesOf(Side::Player);
            Shift(piles.*from, piles.*to);
        };
    };
    const auto inPlay = [](auto change) {
        return [=](BattleState& now, std::mt19937& chance) {
            if (!now.InPlay.empty()) change(Any(now.InPlay, chance));
        };
    };
    const std::vector<std::pair<const char*, Act>> changes{
        {"hurt", [](auto& now, auto& chance) { Any(now.Units, chance).Life -= 3; }},
        {"healed", [](auto& now, auto& chance) { Any(now.Units, chance).Life += 5; }},
        {"weak to fire",
         [](auto& now, auto& chance) { Any(now.Units, chance).Own.Elements[Element::Fire] = 'w'; }},
        {"unseen", [](auto& now, auto& chance) { Any(now.Units, chance).Own.Effects["st"] = 1; }},
        {"moved", [](auto& now, auto& chance) { ++Any(now.Units, chance).At.X; }},
        {"shown", [](auto& now, auto& chance) { Any(now.Units, chance).IsHidden = false; }},
        {"on another side",
         [](auto& now, auto& chance) { Any(now.Units, chance).Owner = Side(chance() % 3); }},
        {"gone",
         [](auto& now, auto& chance) {
             Unit& unit = Any(now.Units, chance);
             unit.IsGone = true;
             // Cards on a unit that goes must leave play with it. The change that puts a card on
             // somebody keeps the same rule by passing over units that are gone.
             std::erase_if(now.InPlay, [&](const Card& card) { return card.On == unit.ID; });
         }},
        {"new, with a card",
         [](auto& now, auto&) {
             Unit unit = Rules().Muster.Make("ogre", 2);
             // The unit needs its number before the card is made, because the card refers to it.
             // Taking both from NextID keeps numbers unique.
             unit.ID = now.NextID++;
             now.Units.push_back(unit);
             now.InPlay.push_back({.ID = now.NextID++, .Number = 211, .On = unit.ID, .Markers = 2});
         }},
        {"a card on somebody",
         [](auto& now, auto& chance) {
             const Unit& unit = Any(now.Units, chance);
             if (!unit.IsGone)
                 now.InPlay.push_back({.ID = now.NextID++,
                                       .Number = 112,
                                       .IsUpgraded = chance() % 2 == 0,
                                       .On = unit.ID,
                                       .Expires = int(chance() % 3),
                                       .Lasts = chance() % 2 == 0 ? 3 : 0,
                                       .Markers = int(chance() % 3),
                                       .IsExhausted = chance() % 2 == 0});
         }},
        {"a state again", inPlay([](Card& card) { card.Markers += 2, card.Lasts = ++card.Expires + 1; })},
        {"weaker", inPlay([](Card& card) { card.Markers = 0; })},
        {"counted down", inPlay([](Card& card) { --card.Expires; })},
        {"exhausted", inPlay([](Card& card) { card.IsExhausted = !card.IsExhausted; })},
        {"inactive", inPlay([](Card& card) { card.IsInactive = !card.IsInactive; })},
        {"out of play", [](auto& now, auto&) { Shift(now.InPlay, now.PilesOf(Side::Player).Discarded); }},
        {"drawn", shift(&Piles::Deck, &Piles::Hand)},
        {"thrown away", shift(&Piles::Hand, &Piles::Discarded)},
        {"fetched", shift(&Piles::Discarded, &Piles::Hand)},
        {"recovered", shift(&Piles::Discarded, &Piles::Deck)},
        {"struck from the deck", shift(&Piles::Deck, &Piles::Discarded)},
        {"back into the deck", shift(&Piles::Hand, &Piles::Deck)},
        {"new in the deck",
         [](auto& now, auto&) {
             now.PilesOf(Side::Player).Deck.push_back({.ID = now.NextID++, .Number = 103});
         }},
        {"another card in the hand",
         [](auto& now, auto& chance) {
             // The card keeps its ID and gets another number, so the client has to notice a change
             // in a card it already holds.
             if (auto& hand = now.PilesOf(Side::Player).Hand; !hand.empty()) Any(hand, chance).Number = 104;
         }},
        {"a potion less", [](auto& now, auto&) { --now.PilesOf(Side::Player).Potions[302]; }},
        {"broken",
         [](auto& now, auto& chance) {
             now.Ground.Break(chance() % 2 ? Tile{4, 4} : Tile{5, 1});
         }},
        {"new ground",
         [](auto& now, auto& chance) {
             now.Ground.Lay({{int(chance() % 3), 1}, 2, 1, "rgbf"[chance() % 4]});
         }},
        {"old ground", [](auto& now, auto& chance) {
             // Drawn from the same places as the new ground, so it may lift what was laid before
             // or find nothing there.
             now.Ground.Lift({int(chance() % 3), 1}, 2, 1);
         }}};

    std::mt19937 chance(1);
    // Ends at the first failure, since a client that has once gone astray would fail in the
    // following rounds too.
    for (int times = 0; times < 10'000 && !HasFailure(); ++times) {
        // Round 0 creates the first battle, and each one lasts 25 rounds, which makes 400 battles
        // in all.
        if (times % 25 == 0) Begin();
        std::string what;
        // One to four changes are made before Teller is asked, so it has to tell of them together,
        // even where one undoes another.
        for (int together = 1 + int(chance() % 4); together > 0; --together) {
            const auto& one = changes[chance() % changes.size()];
            what += std::string(one.first) + ", ";
            Change([&](BattleState& now) { one.second(now, chance); });
        }
        Expect(what);
    }
}

TEST_F(ChangesTest, TheCameraStartsBetweenTheHeroesAndTheNearestEnemy) {
    Begin();
    struct Case {
        Tile Enemy;
        int Life;
        const char* Seen;
    };
    // The heroes' middle is 1,4. An enemy at 3,4 moves the camera halfway, to 2,4. For one at 9,0
    // halfway would be 5,2, but the camera goes only to 3,2. Without life he does not count, and
    // it stays at 1,4.
    for (const Case& one : {Case{{3, 4}, 9, "2,4"}, {{9, 0}, 9, "3,2"}, {{9, 0}, 0, "1,4"}}) {
        Change([&](BattleState& now) {
            now.Units[0].At = {1, 5};
            now.Units[1].At = {1, 3};
            now.Units[2].At = one.Enemy;
            now.Units[2].Life = one.Life;
        });
        EXPECT_EQ(Told->Load(Story)["game"]["cam"].Text(), one.Seen);
    }
}

// Clients mark the tiles that a selected enemy can reach, by the numbers in its record.
TEST_F(ChangesTest, AUnitThatNeverMovesHasNoReachInItsRecord) {
    Begin();
    for (const bool stays : {false, true}) {
        Unit unit = Rules().Muster.Make("goblin", 1);
        if (stays) unit.Own.Effects["cm"] = 1;
        Fight->Add(unit);
        const bool comes = Told->Take().At(0)["gh"].Text().find("|3|2|0|0|") != std::string::npos;
        // The two must differ: the reach is in the record of the goblin that moves and missing for
        // the one with the effect.
        EXPECT_NE(comes, stays);
    }
}

TEST_F(ChangesTest, UnitsOfOneKindDifferInTheirShades) {
    Begin();
    for (const char* shade : {"1", "2", "3", "4", "0"}) {  // the first goblin has shade 0
        Fight->Add(Rules().Muster.Make("goblin", 1));
        // A wolf joins after each goblin to show that shades are counted for each kind by itself.
        // The fifth new goblin starts again with 0.
        Fight->Add(Rules().Muster.Make("wolf", 1));
        EXPECT_NE(Told->Take().Print().find(std::string("|goblin:shade=") + shade + "|"), std::string::npos);
    }
}

TEST_F(ChangesTest, RecordsMarkUnitsThatClientsCountAmongThePlayersFighters) {
    Begin();
    for (const auto& [side, record] :
         {std::pair(Side::Player, "||||0|1||0"), {Side::None, "||||0|1||0"}, {Side::Enemy, "||||0|0||0"}}) {
        Unit unit = Rules().Muster.Make("priest", 1);
        unit.Owner = side;
        Fight->Add(unit);
        EXPECT_TRUE(Told->Take().At(0)["gh"].Text().ends_with(record)) << int(side);
    }
}

TEST_F(ChangesTest, ClientsAreToldOfStrikesOtherDamageAndHealing) {
    Begin();
    const auto lose = [&](int unit, int life) {
        Change([=](BattleState& now) { std::ranges::find(now.Units, unit, &Unit::ID)->Life -= life; });
    };
    // The strike is announced before the life is taken, so that Teller can count the loss as part
    // of it and not as damage of its own.
    Told->Strikes({.By = 10000,
                   .IsShot = true,
                   .At = {3, 2},
                   .Damage = 6,
                   .Hits = {{.Target = 10002,
                             .Damage = 9,
                             .IsCritical = true,
                             .Kind = Element::Fire,
                             .Outcome = 'w',
                             .More = 3},
                            {.Target = 10003, .IsDeflected = true}}});
    lose(10002, 9);
    Told->Stays(*Fight->Now().Find(10002));
    EXPECT_EQ(
        Told->Take().Print(),
        R"([{"t":"atk","hid":10000,"ar":[{"ID":10002,"fd":9,"crit":1,"els":[0],"el":["ew",0,3],"nokill":1},)"
        R"({"ID":10003,"fd":0,"defl":1}],"d":6,"at":"r","pos":"3,2","al":1,"ml":2}])");

    // If a card keeps the unit alive, damage that does not come from a strike is told as the life that the
    // unit has really lost.
    Told->IsHurt(*Fight->Now().Find(10002), 99, Element::None);
    // The strike left 3 of 12 life. Going from 3 to 1 is a loss of 2, and 2 is told instead of the
    // announced 99.
    Change([](BattleState& now) { std::ranges::find(now.Units, 10002, &Unit::ID)->Life = 1; });
    Told->Stays(*Fight->Now().Find(10002));
    EXPECT_EQ(Told->Take().Print(), R"([{"t":"x","dtn":0,"sk":1,"dmg":[{"ID":10002,"fd":2}]}])");
    // Brings the life back to 3. The Take that follows drops this news, so that the next check
    // sees only its own.
    lose(10002, -2);
    Told->Take();

    // Healing is told before the damage that follows, so that the unit does not fall in between.
    lose(10002, -4);
    Told->IsHurt(*Fight->Now().Find(10002), 5, Element::None);
    lose(10002, 5);
    EXPECT_EQ(Told->Take().Print(), R"([{"t":"x","dtn":0,"sk":1,"hsm":[{"id":10002,"l":7}]},)"
                                    R"({"t":"x","dtn":0,"sk":1,"dmg":[{"ID":10002,"fd":5}]}])");
}

TEST_F(ChangesTest, ANewUnitIsToldBeforeItsWords) {
    Begin();
    const std::string id = std::to_string(Fight->Add(Rules().Muster.Make("ogre", 1)));
    Told->Show({{"tlk", Json::List({id + "|I counted.|ORC"})}});
    const Json told = Told->Take();
    // Has to stop the test, because the checks below read both elements.
    ASSERT_EQ(told.Size(), 2u) << told.Print();
    EXPECT_EQ(told.At(0)["t"].Text(), "nspawn");
    EXPECT_EQ(told.At(1)["tlk"].Size(), 1u);
}

// Plays each level this many times, each time with another seed.
template <class Play>
void PlayAll(int times, const Play& play) {
    const Levels levels(SOURCE_DIR "/localserver/world");
    for (int seed = 1; seed <= times; ++seed)
        for (const auto& [name, level] : levels.All()) {
            SCOPED_TRACE(name + ", seed " + std::to_string(seed));
            play(level, std::uint64_t(seed));
            // An ASSERT inside play leaves only that function, so the loop itself has to stop
            // after a failure.
            if (testing::Test::HasFailure()) return;
        }
}

// Plays a battle to its end. A client that follows it has to show the same as one that loads it on the way.
void Watch(Match& match) {
    Mirror client(Cards(), match.Load());
    for (int requests = 1; !match.IsOver(); ++requests) {
        // Random play might go on for ever if a battle could not end; this limit turns that into a
        // failure.
        ASSERT_LT(requests, 2000) << "no end";
        const Json actions = match.GoOn();
        client.Play(actions);
        ASSERT_EQ(client.Faults(), std::vector<std::string>()) << actions.Print();
        if (match.IsAsked()) {
            // While a question is open, a client that loads must get as many actions as the last
            // reply had.
            ASSERT_EQ(match.Load()["game"]["ca"].Size(), actions.Size()) << "he sees what led to it";
        }
        // Loading is compared at every fourth request and at the end: a match of 10 requests is
        // checked after 4, 8 and 10.
        if (requests % 4 != 0 && !match.IsOver()) continue;
        const Mirror fresh(Cards(), match.Load());
        ASSERT_EQ(fresh.Faults(), std::vector<std::string>()) << match.Load().Print();
        ASSERT_EQ(client.Print(), fresh.Print()) << actions.Print();
    }
}

TEST(Teller, FollowingABattleShowsTheSameAsLoadingIt) {
    PlayAll(20, [](const Level& level, std::uint64_t seed) {
        Match match(level, seed);
        Watch(match);
    });
}

TEST(Teller, ClientsCanFollowRaids) {
    const Level keep(Json::Parse(
        R"({"box": [0, 0, 9, 7], "start": ["1,2", "1,4", "0,3"], "defence": ["8,2", "8,4", "9,3"]})"));
    for (std::uint64_t seed = 1; seed <= 50 && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        Match match(keep, seed, Match::Company());
        for (const Unit& unit : match.Now().Units)
            if (unit.IsHero()) {
                const Tile ahead = Next(unit.At, unit.Facing);
                // The attackers start at the left and must face right. Defenders must only not
                // face right, so one who looks up or down passes as well.
                EXPECT_EQ(ahead.X > unit.At.X, unit.Owner == Side::Player) << unit.Name << " looks away";
            }
        Watch(match);
    }
}

TEST(Teller, ABattleGoesOnTheSameAfterItWasSavedAndLoaded) {
    PlayAll(1, [](const Level& level, std::uint64_t seed) {
        // Both draw the same orders from the same seed. Only one is saved and loaded before each
        // request, so a detail lost on the way shows as a different reply or load.
        Match kept(level, seed), read(level, seed);
        while (!kept.IsOver()) {
            read.ReadAgain();
            ASSERT_EQ(kept.GoOn().Print(), read.GoOn().Print());
            ASSERT_EQ(kept.Load().Print(), read.Load().Print());
        }
    });
}

}  // namespace
