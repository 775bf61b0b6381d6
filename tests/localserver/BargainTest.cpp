// A player who sends all orders that cost something, at random and with random possessions.
#include "Player.h"
#include "battle/rules/Dice.h"

#include <cstdlib>
#include <map>
#include <set>

namespace {

// Each request method draws its details at random, sends one order and returns the reply. They are
// public and share one signature because the test keeps them in a table of member pointers, and a
// test body, being in a derived class, may not form &Bargain::Buy for a protected member.
class Bargain : public ServerTest {
  public:
    // ---- requests ----
    Json Buy();
    Json Restock();
    Json Work();
    Json Drink();
    // The draws include the name she starts with, also with blanks around it. If such a request
    // took money without changing the name, Joys would stay the same and the test would fail.
    Json Rename() {
        const char* names[] = {"Ann", "Anna", " Ann ", "Hannah"};
        return Ann.Play("profile", {{"type", "nameChange"}, {"name", names[Below(4)]}});
    }
    Json AddPage() { return Ann.Play("deck", {{"deckAction", "buyPage"}}); }
    Json LookForOthers() { return Ann.Play("war", {{"type", "find"}, {"pay", "1"}}); }
    Json Refill() { return Ann.Play("war", {{"type", "refill"}}); }
    Json TakeRenown() { return Ann.Play("clan", {{"type", "claimXP"}}); }

  protected:
    static constexpr int Hour = 3600;
    // Does not fit into a signed 32-bit number, hence the wider type.
    static constexpr std::int64_t Far = 4'000'000'000;  // a time in the far future

    Bargain() {
        Ann.SignUp("Ann");
        Enrich(Ann.UserID);
    }
    // Callers use the result as an index, so it has to lie between 0 and count - 1.
    int Below(int count) { return _chance.Roll(count); }
    std::string OneOf(const std::vector<int>& numbers) {
        return std::to_string(numbers[std::size_t(Below(int(numbers.size())))]);
    }
    // Gives the player random money and cards, and his heroes random levels; then up to two hours pass.
    void Live();
    // The player's money, cards and unclaimed renown.
    std::map<std::string, std::int64_t> Purse(const Json& own) const;
    // A text that changes if an order has improved anything. It names money and cards only if the player has
    // more of them than before.
    std::string Joys(const Json& own, const Json& before) const;

    Player Ann{Running, "ann's phone"};
    // The last name the server confirmed. Joys starts with it, so a new name counts as a gain.
    std::string Name = "Ann";

  private:
    Dice _chance{11};
};

Json Bargain::Buy() {
    const Json shelves = Ann.Play("storeupdate")["store"]["cards"];
    const auto& [name, shelf] = shelves.AsMembers()[std::size_t(Below(int(shelves.Size())))];
    // An empty shelf has no slot to draw. The empty reply is no refusal, and as the purse is
    // unchanged it does not count as paid either.
    if (shelf.Size() == 0) return {};
    const int slot = Below(int(shelf.Size()));
    const Json& good = shelf.At(std::size_t(slot));
    return Ann.Play("store", {{"type", "Buy"},
                              {"li", name},
                              {"slot", std::to_string(slot)},
                              {"cardID", good.Has("d") ? Fields(good["d"].Text())[0] : "0"}});
}

Json Bargain::Restock() {
    return Ann.Play("store", {{"type", "Refresh"}, {"li", Below(2) == 0 ? "G" : "W"}});
}

// Three of the five draws act on a job in one of two places; the other two both start a new job,
// so that there is more often something to act on.
Json Bargain::Work() {
    const std::string place = std::to_string(Below(2));
    switch (Below(5)) {
        case 0:
            return Ann.Play("crafting", {{"action", "claim"}, {"slot", place}});
        case 1:
            return Ann.Play("crafting", {{"action", "skip"}, {"slot", place}, {"c", "500"}});
        case 2:
            return Ann.Play("crafting",
                            {{"action", "incr"}, {"slot", place}, {"newNumber", std::to_string(Below(4))}});
        // Has to stay the last label, as a jump to a later one would cross the initialisation of
        // types.
        default:
            const char* types[] = {"Craft", "Upgrade", "Dismantle"};
            return Ann.Play("crafting", {{"action", "craft"},
                                         {"slot", place},
                                         {"type", types[Below(3)]},
                                         {"cards", OneOf({101, 111, 121, 151, 202, 231, 302, 306, 502})}});
    }
}

// Live hands out neither card 304 nor hero 16, so some draws ask for things the player may not
// own.
Json Bargain::Drink() {
    return Ann.Play(
        "consume",
        {{"t", "consume"}, {"id", OneOf({301, 306, 302, 304})}, {"heroid", OneOf({11, 12, 13, 14, 15, 16})}});
}

void Bargain::Live() {
    Json heroes = Json::Object();
    // Half of the heroes get level 15, the rest 1 to 14; renown is 3 for at least half, else 0 to
    // 2. At these upper bounds Joys ignores further experience, so an order that charges for it
    // there is caught.
    for (int hero = 11; hero <= 15; ++hero)
        heroes[std::to_string(hero)] = {{"level", Below(2) == 0 ? 15 : 1 + Below(14)},
                                        {"xp", 0},
                                        {"wounds", Below(4)},
                                        {"restedAt", Far},
                                        {"renown", Below(2) == 0 ? 3 : Below(3)}};
    Json cards = Json::Object();
    for (const int card : {101, 111, 121, 301, 302, 306, 401, 402, 421, 422, 423,
                           502, 511, 512, 513, 514, 521, 522, 523, 531, 532, 533})
        cards[std::to_string(card)] = Json::List({Below(card < 500 ? 9 : 2), 0});
    // Each kind of money is zero in one draw out of four, so the same order is at times affordable
    // and at times not.
    Control("profile", {{"uid", Ann.UserID},
                        {"gold", Below(4) * 200},
                        {"gems", Below(4) * 150},
                        {"goldw", Below(4) * 100},
                        {"heroes", heroes},
                        {"cards", cards},
                        {"notes",
                         {{"premium", Below(2)},
                          {"rations", {{"war", Below(2) * Far}}},
                          {"lent", {{"renown", Below(5)}, {"hero", 11}}}}}});
    Control("clock", {{"seconds", Below(3) * Hour}});
}

// Puts everything that can be spent into one map, money by its name and cards by their number, so
// that the test can compare all of it in one loop.
std::map<std::string, std::int64_t> Bargain::Purse(const Json& own) const {
    std::map<std::string, std::int64_t> purse{{"renown", own["notes"]["lent"]["renown"].Int()}};
    for (const char* money : {"gold", "gems", "goldw"}) purse[money] = own[money].Int();
    for (const auto& [card, copies] : own["cards"].AsMembers()) purse[card] = copies.At(0).Int();
    return purse;
}

// The texts are only compared for being equal. Measured against itself, a state names no money or
// cards; after an order, those that grew are added. A mere loss leaves the text as it was, which
// is how a bad bargain shows.
std::string Bargain::Joys(const Json& own, const Json& before) const {
    constexpr int MostLevels = 15, MostRenown = 3, FirstOfKeeps = 500;
    std::string joys = Name;
    const auto add = [&joys](const Json& joy) { joys += " " + joy.Print(); };
    const auto had = Purse(before);
    for (const auto& [kind, number] : Purse(own)) {
        const auto old = had.find(kind);
        // A card that was not in the purse before counts as zero copies, so its first copy is a
        // gain. Card 301 going from 4 to 5 is one too, but 502 going from 1 to 2 is not.
        const std::int64_t last = old == had.end() ? 0 : old->second;
        // A second copy of a card for the keep is no gain: the store must not sell it.
        if (number > last && (Json(kind).Int() < FirstOfKeeps || last == 0)) add(kind);
    }
    for (const auto& [id, hero] : own["heroes"].AsMembers()) {
        for (const char* key : {"level", "renown", "wounds"}) add(hero[key].Int());
        // Experience counts only while it can still lead to a higher level; the same holds for
        // renown in the next line.
        if (hero["level"].Int() < MostLevels) add(hero["xp"]);
        if (hero["renown"].Int() < MostRenown) add(hero["renownXP"].Int());
    }
    const Json& notes = own["notes"];
    for (const char* key : {"deckPages", "rations"}) add(notes[key]);
    // A job with the number 0 would bring nothing, so it is left out and cannot justify a payment.
    for (const auto& [place, job] : notes["jobs"].AsMembers())
        if (job["number"].Int() > 0) add(job);
    // Goods and opponents count by their id alone, so paying for new ones must bring at least one
    // different id or another order of them.
    for (const auto& [name, shelf] : notes["shelves"].AsMembers())
        for (const Json& good : shelf["places"].AsItems()) add(good["id"]);
    for (const Json& opponent : notes["war"]["offer"]["list"].AsItems()) add(opponent["id"]);
    return joys;
}

// Plays random orders and compares the player's file before and after each. A refusal must leave
// the purse exactly as it was; an order that lowers anything in it must change Joys.
TEST_F(Bargain, AnOrderThatCostsSomethingAlsoBringsSomething) {
    const std::map<std::string, Json (Bargain::*)()> orders{
        {"buy", &Bargain::Buy},       {"restock", &Bargain::Restock},      {"work", &Bargain::Work},
        {"drink", &Bargain::Drink},   {"rename", &Bargain::Rename},        {"page", &Bargain::AddPage},
        {"refill", &Bargain::Refill}, {"others", &Bargain::LookForOthers}, {"renown", &Bargain::TakeRenown}};
    const char* wanted = std::getenv("QUILLVANE_BARGAINS");  // sets the number of orders, for a long run
    std::set<std::string> paid, refused;
    // If the variable holds no number, atoi gives 0, nothing is sent and the checks at the end
    // fail. So may a run that is too short.
    for (int left = wanted ? std::atoi(wanted) : 1200; left > 0; --left) {
        if (left % 8 == 0) Live();
        const auto order = std::next(orders.begin(), Below(int(orders.size())));
        // Has to come before the file is read: Buy asks for the store again, and shelves filled
        // only then would look like a gain from the order.
        Ann.Play("storeupdate");  // may fill the shelves anew
        const Json before = Json::Parse(FileOf(Ann.UserID));
        const std::string joys = Joys(before, before);
        const Json reply = (this->*order->second)();
        const Json after = Json::Parse(FileOf(Ann.UserID));
        // Has to happen before Joys is called for the new state, or a paid change of name would
        // seem to bring nothing. The old text in joys keeps the former name.
        if (reply.Has("uname")) Name = reply["uname"].Text();
        if (reply.Has("error")) {
            EXPECT_NE(reply["errortext"].Text(), "") << order->first;
            EXPECT_EQ(Purse(after), Purse(before)) << order->first << ": " << reply.Print();
            refused.insert(order->first);
            continue;
        }
        const auto has = Purse(after);
        for (const auto& [kind, number] : Purse(before)) {
            const auto now = has.find(kind);
            // A kind that has vanished from the purse counts as taken, just like one that has
            // shrunk.
            if (now != has.end() && now->second >= number) continue;
            EXPECT_NE(Joys(after, before), joys)
                << order->first << " takes " << kind << ": " << reply.Print();
            paid.insert(order->first);
        }
    }
    // Guards against a test that proves nothing: each order must have been paid for at least once
    // and refused at least once, so both branches above were reached for it.
    for (const auto& [name, order] : orders) {
        EXPECT_TRUE(paid.contains(name)) << name << " has never taken anything";
        EXPECT_TRUE(refused.contains(name)) << name << " was never refused";
    }
}

}  // namespace
