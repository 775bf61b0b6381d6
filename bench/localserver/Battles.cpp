/*
 * Measures what one order costs the local server: ending a turn against many creatures compared
 * with a move, and a move late in a battle compared with an early one. Between orders a battle
 * exists only as saved JSON, from which each order builds a fight and saves it again. Orders are
 * made from that same state, so they must be made anew once another order has been kept.
 */
#include "base/Files.h"
#include "battle/cards/CardList.h"
#include "battle/story/Traveller.h"
#include "battle/told/Fight.h"
#include "play/Parties.h"
#include "support/Measure.h"
#include "support/OwnFolder.h"

#include <cstdlib>

namespace {

// Has nothing and remembers nothing, so an order finds the same player however many orders came
// before it.
struct Nobody : Traveller {
    int Money(const std::string& /*kind*/) const override { return 0; }
    int CountOf(int /*card*/) const override { return 0; }
    bool Remembers(const std::string& /*note*/) const override { return false; }
    Json Changes() const override { return Json::Object(); }
    void Pay(const std::string& /*kind*/, int /*amount*/) override {}
    void TakeCards(int /*card*/, int /*number*/) override {}
    void Give(const Json& /*rewards*/) override {}
    void Remember(const std::string& /*note*/) override {}
    void Forget(const std::string& /*note*/) override {}
    void OpenArea(int /*area*/) override {}
    void SkipLevel(const std::string& /*level*/) override {}
    Json Settle(Outcome /*outcome*/, const Json& /*rewards*/) override { return Json::Object(); }
};

// A battle of three heroes on the given level. They have life enough for all measurements.
class Requests {
  public:
    explicit Requests(const char* level) {
        Party party;
        for (const int id : {11, 12, 13}) party.Members.push_back({_rules.Muster.MakeHero(id, 1)});
        for (Party::Member& member : party.Members) member.Hero.Life = member.Hero.Own.Life = 5000;
        party.LeastCards = 50;
        Fight fight(_rules, _cards, ::Level(Json::Parse(level)), party, {}, 1);
        fight.Begin(_player);
        _saved = fight.Save();
    }

    // Handles an order as the server does: reads the stored battle, carries the order out, and writes the
    // file.
    void Ask(const Order& order, bool isKept = false) {
        Fight fight(_rules, _cards, _saved);
        if (fight.WhyNot(order)) std::abort();
        fight.Do(order, _player);
        Json saved = fight.Save();
        WriteFile(_folder / "battle.json", saved.Print());
        // Unless isKept is set the result is thrown away, so the same order can be repeated
        // hundreds of times from the same state.
        if (isKept) _saved = std::move(saved);
    }
    Order Walk() const {
        const Fight fight(_rules, _cards, _saved);
        const Unit& hero = fight.Now().Units.front();
        return {.Does = Order::Kind::Move, .Unit = hero.ID, .At = Next(hero.At, 1), .Steps = "1"};
    }
    Order EndTurn() const {
        const Fight fight(_rules, _cards, _saved);
        Order order;
        const std::vector<Card>& hand = fight.Now().PilesOf(Side::Player).Hand;
        // The first CardsKept cards stay and the rest are discarded; a hand no larger than that
        // gives an empty list.
        for (std::size_t i = Battle::CardsKept; i < hand.size(); ++i) order.Discards.push_back(hand[i].ID);
        return order;
    }

  private:
    // Must stand before _rules, which is read with it: members are initialised in the order of
    // their declaration.
    const CardList _cards{SOURCE_DIR "/content/cards/cards.json"};
    const Rulebook _rules = Parties::ReadRules(SOURCE_DIR "/localserver/world", _cards);
    const OwnFolder _folder{};
    Nobody _player{};
    Json _saved{};
};

// Three creatures share each second coordinate, which then goes up by two: u0 is at 7,0, u4 at 8,2
// and u11 at 9,6. The text in more follows the position directly and needs its own leading comma.
std::string LevelWith(int creatures, const std::string& more) {
    std::string units;
    for (int i = 0; i < creatures; ++i)
        units += (i > 0 ? "," : "") + ("\"u" + std::to_string(i)) + R"(":{"is":")" +
                 (i % 3 == 0 ? "slinger" : "goblin") + R"(","at":")" + std::to_string(7 + i % 3) + "," +
                 std::to_string(i / 3 * 2) + "\"" + more + "}";
    return R"({"box":[0,0,11,7],"start":["1,1","1,3","1,5"],"level":90,"units":{)" + units + "}}";
}

const bench::Measurement Battles("battles of the local server", [] {
    Requests twelve(LevelWith(12, "").c_str());
    const Order end = twelve.EndTurn(), step = twelve.Walk();
    bench::PrintRatio(
        "end of a turn against 12 creatures, in times of a move", [&] { twelve.Ask(end); },
        [&] { twelve.Ask(step); }, {.Rounds = 500, .Goal = 3});

    const std::string waiting = LevelWith(4, R"(,"stays":1)");
    Requests early(waiting.c_str()), late(waiting.c_str());
    // With Times(20) at 20 the loop ends 19 turns for late, which brings it to round 20, while
    // early ends one and stands in round 2.
    for (int round = 1; round < bench::Times(20); ++round) {
        late.Ask(late.EndTurn(), true);
        if (round == 1) early.Ask(early.EndTurn(), true);
    }
    const Order first = early.Walk(), last = late.Walk();
    bench::PrintRatio(
        "order in round 20, in times of one in round 2", [&] { late.Ask(last); }, [&] { early.Ask(first); },
        {.Rounds = 500, .Goal = 1.2});
});

}  // namespace
