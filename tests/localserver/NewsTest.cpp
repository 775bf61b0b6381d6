// What a running client is told of changes, and which of its orders are refused because its data are old.
#include "Player.h"
#include "play/News.h"

#include <cstdlib>
#include <functional>
#include <map>

namespace {

// Both are in seconds, the unit that `Pass` hands to the server's clock.
constexpr int Hour = 3600, Day = 24 * Hour;

// The last value of each section that a client was told, with the server's time in that reply. `Misses` takes
// into account that countdowns have gone on since.
class Known {
  public:
    // Merges a reply into what is known: a section in the reply replaces the old value and its
    // time, and one that is left out keeps both. So the same method serves a full reply and a
    // short refresh, and calls must come in the order of the replies.
    void Take(const Json& reply) {
        const std::int64_t now = reply["t"].Int();
        for (const char* section : {"user", "clan", "defenses", "umsg", "test"})
            if (reply.Has(section)) _subjects[section] = {reply[section], now};
        // The quests may stand in any of three places. An entry without `dt` is passed over, so
        // that a reply without quests can't wipe out those already known.
        for (const Json& quests : {reply["ini"]["quest"], reply["qUpd"], reply["quest"]})
            if (quests.Has("dt")) _subjects["quests"] = {quests["qs"]["d"], now};
        for (const Json& store : {reply["ini"]["store"], reply["update"]["store"]["full"], reply["store"]})
            if (store.Has("cards")) _subjects["goods"] = {store["cards"], now};
        // Each event is a subject of its own. One that a later reply no longer names stays known
        // here, which is why `Misses` has to look for such leftovers.
        const Json events = reply.Has("ini") ? reply["ini"]["quest"]["ev"] : reply["qUpd"]["ev"];
        for (const Json& event : events.AsItems()) _subjects["event " + event["ID"].Text()] = {event, now};
        if (!reply.Has("campaign")) return;
        Json campaign = reply["campaign"];
        // These lists are split into records, such as `heroes 11` or `cards 111`, so that a reply
        // with only the changed records leaves the others as they were. A record is either an
        // object with an `ID` or a text whose first field is the number.
        for (const char* list : {"heroes", "areas", "decks", "rewards", "cards"}) {
            for (const Json& record : reply["campaign"][list].AsItems()) {
                const std::string id = record.IsObject() ? record["ID"].Text() : Fields(record.Text())[0];
                Json known = record;
                // One side has to be a `std::string`: two `const char*` would be compared by
                // address, not by letters.
                if (list == std::string("rewards")) known.Remove("d");  // the gift's age changes
                _subjects[list + (" " + id)] = {known, now};
            }
            // What is left of the campaign is compared as a whole below. With a list still in it,
            // a refresh with only some of its records would look like a difference.
            campaign.Remove(list);
        }
        // Kept apart because a reply may leave it out. Inside the campaign, its absence would
        // replace the value told before.
        if (campaign.Has("wDC")) _subjects["wDC"] = {campaign["wDC"], now};
        campaign.Remove("wDC");
        _subjects["campaign"] = {campaign, now};
    }
    // Gives the numbers of all known events as the value of `evs`, joined by commas in the order
    // of the map: `event gems` and `event l` become `gems,l`. The prefix has 6 letters, hence
    // `substr(6)`.
    std::string Events() const {
        std::string ids;
        for (const auto& [subject, told] : _subjects)
            if (subject.starts_with("event ")) ids += (ids.empty() ? "" : ",") + subject.substr(6);
        return ids;
    }
    // Lists the subjects of the other client that this client does not know or knows with another value, and
    // the events that this client takes for running while the other client does not know them.
    std::string Misses(const Known& other) const {
        std::string missed;
        for (const auto& [subject, told] : other._subjects) {
            const auto own = _subjects.find(subject);
            // An unknown subject counts as null told at time 0, so it goes through the same
            // comparison as the others and is printed as null in the message.
            const Told mine = own == _subjects.end() ? Told() : own->second;
            if (!IsSame(mine.Value, told.Value, told.Time - mine.Time))
                missed += subject + ": " + mine.Value.Print() + "\n  not " + told.Value.Print() + "\n";
        }
        // The loop above sees only what the other client knows. This one finds events that have
        // ended meanwhile; those whose `a` is not 1 don't matter, because the client doesn't show
        // them as running.
        for (const auto& [subject, told] : _subjects)
            if (subject.starts_with("event ") && !other._subjects.contains(subject) &&
                told.Value["a"].Int() == 1)
                missed += subject + " is over\n";
        return missed;
    }

  private:
    struct Told {
        Json Value{};
        std::int64_t Time = 0;
    };
    // Compares member by member down to single values, so that a countdown deep inside a section
    // gets its tolerance too. Objects need the same number of members and every key of the other
    // one, lists the same length and order. `gone` is the number of seconds from the reply behind
    // `mine` to the one behind `other`.
    static bool IsSame(const Json& mine, const Json& other, std::int64_t gone) {
        if (mine.IsObject() && other.IsObject()) {
            bool isSame = mine.Size() == other.Size();
            for (const auto& [key, value] : other.AsMembers())
                isSame = isSame && mine.Has(key) && IsSame(mine[key], value, gone);
            return isSame;
        }
        if (mine.IsList() && other.IsList()) {
            bool isSame = mine.Size() == other.Size();
            for (std::size_t i = 0; isSame && i < other.Size(); ++i)
                isSame = IsSame(mine.At(i), other.At(i), gone);
            return isSame;
        }
        if (mine.Print() == other.Print()) return true;
        // A countdown may differ by the seconds between both replies, and by 1 second more or less.
        return std::abs(std::abs(mine.Int() - other.Int()) - gone) <= 1 && mine.Int() != 0;
    }
    std::map<std::string, Told> _subjects{};
};

// Ann has one account and two devices. Her possessions and deadlines are arranged so that many
// things change by themselves as the clock goes on, without an order from her.
class NewsTest : public ServerTest {
  protected:
    NewsTest() {
        Phone.Register({{"a", "initial"},
                        {"newusername", "Ann"},
                        {"newemail", "ann@example.org"},
                        {"newpassword", "owl"}});
        // Works only after the phone has registered, because the tablet joins that account with
        // its address and password.
        Tablet.Register({{"a", "registerNewDevice"}, {"email", "ann@example.org"}, {"password", "owl"}});
        Enrich(Phone.UserID);
        Json wish = Json::Parse(R"({"heroes":{"11":{"level":5,"wounds":3},"12":{"level":5},"13":{"level":5}},
            "notes":{"battles":3,"rations":{}}})");
        // Moves the clock ahead to half past an hour.
        Pass((Hour + Hour / 2 - Phone.Play("infoRefresh")["t"].Int() % Hour) % Hour);
        // Asked again, because the clock has just moved: at 20 past, (3600 + 1800 - 1200) % 3600
        // gives 600 seconds to wait. A quarter of an hour after half past, the deadlines built on
        // `now` fall between the hourly steps of a test and not right on one.
        const std::int64_t now = Phone.Play("infoRefresh")["t"].Int() + Hour / 4;
        for (int area = 1; area < 20; ++area)
            wish["areas"][std::to_string(area)] = {{"won", 1}, {"done", 1}, {"open", 1}};
        wish["heroes"]["11"]["restedAt"] = now + 4 * Hour;
        wish["notes"]["dailyGems"] = {{"gems", 40}, {"until", now + 5 * Day}};
        wish["notes"]["rations"] = {{"war", now + 7 * Hour}, {"clan", now + 9 * Hour}};
        wish["uid"] = Phone.UserID;
        Control("profile", wish);
    }
    void Pass(std::int64_t seconds) { Control("clock", {{"seconds", seconds}}); }
    // Does what a running client does from time to time: it names the events it knows, asks for
    // news and remembers the reply. The reply is returned as well, for tests that look at its
    // messages.
    Json Hear() {
        const Json news = Phone.Play("infoRefresh", {{"evs", Open.Events()}});
        Open.Take(news);
        return news;
    }

    Player Phone{Running, "ann's phone"}, Tablet{Running, "ann's tablet"};
    // What the phone's client knows. Only replies to the phone may go in here; the tablet's full
    // replies are put into a fresh `Known` to compare with.
    Known Open{};
};

// Goes through 192 hours in steps of one. After each, the phone, which has only had refreshes
// since the start, must know the same as the tablet, which loads everything.
TEST_F(NewsTest, AClientThatRunsForEightDaysKnowsWhatANewOneIsSent) {
    for (Player* device : {&Phone, &Tablet}) device->Play("fullinfo");
    // Applies to every suggested clan so that the phone is in one with `ms`, as is asserted below.
    // Otherwise the clan's news would hardly be put to the test.
    for (const Json& clan : Phone.Play("clan", {{"type", "suggest"}})["clans"].AsItems())
        Phone.Play("clan", {{"type", "apply"}, {"cid", clan["ID"].Text()}});
    Open.Take(Phone.Play("fullinfo"));
    ASSERT_TRUE(Phone.Play("fullinfo")["clan"].Has("ms"));
    std::map<std::string, int> greetings;
    for (int hour = 1; hour <= 8 * 24; ++hour) {
        Pass(Hour);
        // Hours 20, 40 and so on up to 180 bring a letter. As 20 does not divide 24, the letters
        // come at changing times of the day.
        if (hour % 20 == 0)
            Control("villager", {{"id", 1'000'001},
                                 {"letter", "Is this your owl?"},
                                 {"to", Phone.UserID},
                                 {"text", "Hour " + std::to_string(hour)}});
        // Every message stands for a prize that is claimed at once: `gemsTime` for the event
        // `gems`, any other for `l`. The reply to the claim is remembered like a refresh, as it
        // can carry changes too.
        for (const Json& message : Hear()["msgs"].AsItems()) {
            ++greetings[message["t"].Text()];
            const char* event = message["t"].Text() == "gemsTime" ? "gems" : "l";
            Open.Take(Phone.Play("timedEvent", {{"do", "claim"}, {"teid", event}}));
        }
        // Asks once more for what the first refresh and the claims have changed themselves, before
        // the tablet's reply is taken as the measure.
        Hear();
        Known fresh;
        fresh.Take(Tablet.Play("fullinfo"));
        // Stops at the first hour with a difference, since the same one would probably show up
        // again in all later hours.
        ASSERT_EQ(Open.Misses(fresh), "") << "hour " << hour;
    }
    // Eight days bring eight logins. The daily gems run out after five days, which the fixture has
    // set, so at least five of their messages are due.
    EXPECT_EQ(greetings["dailyLogin"], 8);
    EXPECT_GE(greetings["gemsTime"], 5);
}

// Each of the six changes is tried with 0, 1, 2 and 4 rounds of lost replies, which makes 24 runs
// on the same account.
TEST_F(NewsTest, ChangesInLostRepliesAreSentAgain) {
    // Takes bare members without the outer braces, because it puts them behind the `uid` in one
    // object.
    const auto mine = [&](const std::string& changes) {
        Control("profile", Json::Parse("{\"uid\":" + Phone.UserID + "," + changes + "}"));
    };
    const struct {
        const char* Name;
        std::function<void()> Change;
    } changes[] = {
        {"gold was stolen", [&] { mine(R"("gold":77,"notes":{"war":{"stash":12,"score":1044}})"); }},
        {"a hero and an area", [&] { mine(R"("heroes":{"11":{"level":6}},"areas":{"3":{"done":0}})"); }},
        {"a letter",
         [&] {
             Control("villager",
                     {{"id", 1'000'001}, {"letter", "Owls?"}, {"to", Phone.UserID}, {"text", "Owls."}});
         }},
        {"a prize, new quests and goods",
         [&] {
             mine(R"("quests":{"daily":{"1":[9,0]}})");
             Pass(Day);
         }},
        {"a late battle",
         [&] {
             Phone.Play("newgame", {{"area", "2"}, {"deckID", "1"}});
             mine(R"("battle":{"occasion":{"expires":1}})");
         }},
        {"another device",
         [&] {
             Tablet.Play("fullinfo");
             Tablet.Play("profile", {{"type", "nameChange"}, {"name", "Tablet"}});
         }},
    };
    for (const auto& [name, change] : changes)
        for (const int lost : {0, 1, 2, 4}) {
            // A full reply starts each run, so that nothing left over from the run before can hide
            // or cause a difference.
            Open.Take(Phone.Play("fullinfo"));
            change();
            // The replies are thrown away, as if they had never arrived, and `Open` still names
            // the old events. Four rounds are 16 requests after which the server must not take the
            // change for known.
            for (int i = 0; i < lost; ++i)
                for (const char* question : {"storeupdate", "questupdate", "craftupdate", "infoRefresh"})
                    Phone.Ask(question, {{"evs", Open.Events()}});
            Hear();
            // A minute between the refreshes lets countdowns run on, so values told before it are
            // compared with ones that are 60 seconds further.
            Pass(60);
            Hear();  // gets what has changed during the last request
            Known fresh;
            fresh.Take(Tablet.Play("fullinfo"));
            EXPECT_EQ(Open.Misses(fresh), "") << name << ", " << lost << " lost";
        }
}

// Follows both devices through renamings, decks and a battle. A change by one device makes the
// other's orders fail until it has loaded everything, while a battle goes by its own state only.
TEST_F(NewsTest, AnOrderFromADeviceWithOldDataIsRefused) {
    Control("profile", {{"uid", Phone.UserID}, {"gems", 5000}});
    for (Player* device : {&Phone, &Tablet}) device->Play("fullinfo");
    // Returns the error of the reply, which is empty if the order was carried out.
    const auto save = [](Player& device, const char* name) {
        return device.Play("profile", {{"type", "nameChange"}, {"name", name}})["error"].Text();
    };
    EXPECT_EQ(save(Phone, "Phone"), "");
    // A device's own change does not make its data old, so it can go on without loading anew.
    EXPECT_EQ(save(Phone, "Phone Two"), "");
    EXPECT_FALSE(Tablet.Play("infoRefresh").Has("error")) << "it may rest";
    EXPECT_EQ(save(Tablet, "Tablet"), "BEHIND");
    Tablet.Play("fullinfo");
    EXPECT_EQ(save(Tablet, "Tablet"), "");
    EXPECT_EQ(save(Phone, "Phone"), "BEHIND");

    const auto arrange = [](Player& device, const char* name) {
        const Values deck{{"deckAction", "save"}, {"deckID", "1"}, {"name", name}, {"heroes", "11,12,13"}};
        return device.Play("deck", deck)["error"].Text();
    };
    // The phone was left behind by the tablet's renaming, so both have to load before the decks
    // are tried.
    for (Player* device : {&Phone, &Tablet}) device->Play("fullinfo");
    EXPECT_EQ(arrange(Phone, "The Loud Ones"), "");
    EXPECT_EQ(arrange(Tablet, "The Quiet Ones"), "BEHIND") << "it would undo what is new in the party";

    // The fixture has set `restedAt` of hero 11 four hours ahead. He is in deck 1, so this is put
    // back to 0 before the deck goes into battle.
    Control("profile", Json::Parse("{\"uid\":" + Phone.UserID + R"(,"heroes":{"11":{"restedAt":0}}})"));
    Phone.Play("fullinfo");
    const std::string battle = Phone.Play("newgame", {{"area", "6"}, {"deckID", "1"}})["game"]["ID"].Text();
    // Only the text is of interest: where it must differ from `Elsewhere`, the order may still be
    // refused for another reason.
    const auto endTurn = [&](Player& device) {
        return device.Play("actions", {{"gameid", battle}, {"aCount", "1"}, {"A0t", "eti"}})["errortext"]
            .Text();
    };
    constexpr const char* Elsewhere = "You continued this battle on another device.";
    Tablet.Play("fullinfo");
    EXPECT_EQ(save(Tablet, "Tablet Two"), "");
    EXPECT_NE(endTurn(Phone), Elsewhere) << "it goes on, whatever happens elsewhere";
    const std::string refused = Tablet.Play("newgame", {{"area", "2"}, {"deckID", "1"}})["errorTitle"].Text();
    EXPECT_EQ(refused, "Unfinished battle");
    EXPECT_NE(endTurn(Phone), Elsewhere) << "nothing has changed in it";
    // Unlike the renaming and the refused start, this changes the battle itself, so the phone's
    // next turn must be turned down.
    Tablet.Play("cancelgame", {{"gameid", battle}});
    EXPECT_EQ(endTurn(Phone), Elsewhere);
    Phone.Play("fullinfo");
    EXPECT_EQ(endTurn(Phone), Elsewhere) << "what he owns says nothing of the board";

    // Although the phone has loaded everything shortly before, it has to do so again after a
    // restart.
    Restart();
    EXPECT_EQ(save(Phone, "Phone Two"), "BEHIND") << "the server can't know which of both is behind";
    Phone.Play("fullinfo");
    EXPECT_EQ(save(Phone, "Phone Two"), "");
}

// Both devices start with the same shop. The phone empties slot 0, then the tablet, still with old
// data, orders from slot 1 and from slot 0.
TEST_F(NewsTest, AnOrderIsCarriedOutWhenTheOtherDeviceChangedOnlyOtherThings) {
    Control("profile", {{"uid", Phone.UserID}, {"gold", 5000}, {"gems", 5000}});
    for (Player* device : {&Phone, &Tablet}) device->Play("fullinfo");
    const auto buy = [](Player& device, const char* slot) {
        return device.Play("store", {{"type", "Buy"},
                                     {"li", "GE"},
                                     {"slot", slot},
                                     {"cardID", "0"},
                                     {"number", "1"},
                                     {"nonsense", device.SessionID}});
    };
    EXPECT_TRUE(buy(Phone, "0").Has("storeaction"));
    // Slot 1 is as the tablet knows it, so the order goes through in spite of its old data, and
    // `behind` tells the client to load.
    const Json other = buy(Tablet, "1");
    EXPECT_TRUE(other.Has("storeaction")) << other.Print().substr(0, 200);
    EXPECT_EQ(other["behind"].Int(), 1) << "its client loads everything anew";
    EXPECT_EQ(buy(Tablet, "0")["error"].Text(), "BEHIND") << "he has bought it already";
    EXPECT_EQ(Tablet.Play("infoRefresh")["behind"].Int(), 1);
    // The tablet's accepted order already told the gold after both purchases, and the refused one
    // has cost nothing.
    EXPECT_EQ(Tablet.Play("fullinfo")["campaign"]["gold"].Int(), other["campaign"]["gold"].Int());
    EXPECT_TRUE(buy(Tablet, "0").Has("storeaction"));
    EXPECT_FALSE(Tablet.Play("infoRefresh").Has("behind"));
}

TEST_F(NewsTest, ADeviceThatHasMissedManyChangesHasToLoadAnew) {
    for (Player* device : {&Phone, &Tablet}) device->Play("fullinfo");
    const auto arrange = [](Player& device, const std::string& name) {
        const Values deck{{"deckAction", "save"}, {"deckID", "1"}, {"name", name}, {"heroes", "11,12,13"}};
        return device.Play("deck", deck)["error"].Text();
    };
    // Every name is new, so each save is a real change, and the tablet hears of none of the 250.
    for (int change = 0; change < 250; ++change)
        ASSERT_EQ(arrange(Phone, "Wolves " + std::to_string(change)), "");
    // Somebody else signs up under the phone's device name in between. The tablet must be refused
    // all the same.
    Player(Running, "ann's phone").SignUp("Ben");
    EXPECT_EQ(arrange(Tablet, "First Party"), "BEHIND");
    Tablet.Play("fullinfo");
    EXPECT_EQ(arrange(Tablet, "First Party"), "");
}

// Three refreshes, one second apart, follow a full reply. As nothing has happened, none of these
// sections may come again.
TEST_F(NewsTest, UnchangedSectionsAreNotSentAgain) {
    Phone.Play("fullinfo");
    for (int minute = 0; minute < 3; ++minute) {
        Pass(1);
        const Json news = Phone.Play("infoRefresh");
        for (const char* section : {"campaign", "clan", "user", "defenses", "umsg"})
            EXPECT_FALSE(news.Has(section)) << section << news[section].Print();
    }
}

TEST_F(NewsTest, APlainServerTellsWhatAnOrderHasChangedWithTheNextRefresh) {
    // Set before the restart, so that the server that starts then is a plain one.
    IsPlain = true;
    Restart();
    Tablet.Play("fullinfo");
    const Json full = Phone.Play("fullinfo");
    Open.Take(full);
    EXPECT_EQ(full["ini"]["craft"]["cj"].Print(), "[null,null]");
    EXPECT_FALSE(full["campaign"].Has("gameID")) << "a missing number is 0";
    EXPECT_TRUE(full["ini"]["quest"].Has("ds")) << "a missing streak would keep its last value";

    const std::pair<const char*, Values> orders[] = {
        {"store", {{"type", "Buy"}, {"li", "GE"}, {"slot", "0"}, {"cardID", "0"}, {"number", "1"}}},
        {"crafting", {{"action", "craft"}, {"slot", "0"}, {"type", "Craft"}, {"cards", "201"}}},
        {"clan", {{"type", "create"}, {"cname", "Lantern Eaters"}, {"cinvite", "open"}}},
        {"newgame", {{"area", "2"}, {"deckID", "2"}}},
    };
    // The orders build on each other in one account. Their replies carry no campaign and are not
    // given to `Open`, so the refresh alone has to bring it level with the tablet.
    for (const auto& [order, values] : orders) {
        const Json reply = Phone.Play(order, values);
        EXPECT_FALSE(reply.Has("error") || reply.Has("loadGameError")) << order << reply.Print();
        EXPECT_FALSE(reply.Has("campaign")) << order;
        Hear();
        Known fresh;
        fresh.Take(Tablet.Play("fullinfo"));
        EXPECT_EQ(Open.Misses(fresh), "") << order;
    }
    const Values owls{{"deckAction", "save"}, {"deckID", "1"}, {"name", "Owls"}, {"heroes", "11,12,13"}};
    const Json deck = Phone.Play("deck", owls)["deck"];
    EXPECT_EQ(deck["n"].Text() + " " + deck["cards"].Print(), "Owls null") << "the client knows its cards";
}

// All 2000 players are told the same clan of 20'000 letters, which would be 40 million letters if
// each had a copy. The number given to the first player must still be valid after the other 1999.
TEST(News, NewsOfTwoThousandPlayersAreRemembered) {
    const Json clan{{"members", std::string(20'000, 'x')}};
    News news;
    const News::Number first = news.Tell(1, "clan", clan, 0);
    for (int player = 2; player <= 2000; ++player) news.Tell(player, "clan", clan, 0);
    EXPECT_EQ(news.HeardBy(1, "phone", first), first);
}

}  // namespace
