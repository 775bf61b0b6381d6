/*
 * Plays one player's life outside battle against a running server and checks what the map, decks,
 * gifts and messages then say. State is set up through Control, which edits the stored profile or
 * moves the server's clock, and is then exercised through Ann.Play, which sends the requests of a
 * client. Tests share the fixture's helpers, while the profile and the clock carry over from step
 * to step inside a test. The order of steps therefore matters: many expected numbers are the sum
 * of everything done before them.
 */
#include "Player.h"
#include "base/authored/Authored.h"

#include <gmock/gmock.h>

#include <map>

namespace {

// What happens between battles: the map, decks, gifts and messages.
class OnTheRoad : public ServerTest {
  protected:
    static constexpr int Day = 24 * 3600;

    // Each test begins with a freshly registered player. The sign-up comes after the clock has
    // moved, so that the jump does not count as time in which the player was away.
    OnTheRoad() {
        // Moves the clock between two events, so that none gives prizes.
        const Json next =
            Json::Parse(Running->Answer({"GET", "/data/events_future.json", "", "", ""}).Body)["ev"].At(0);
        // The clock moves by a distance, not to a point in time. If the first coming event has a
        // "dl" of 90000, the clock goes forward by 86400 seconds and stops an hour short of it.
        Control("clock", {{"seconds", next["dl"].Int() - 3600}});
        Ann.SignUp("Ann");
    }
    // Merges the wish into the stored profile and returns the profile as it is afterwards. An
    // empty wish therefore just reads it, which is how the tests look behind what the client is
    // told. Nested fields that are not named stay as they are, and a value of Json() takes an
    // entry away.
    Json Change(Json wish) {
        wish["uid"] = Ann.UserID;
        return Control("profile", wish);
    }
    Json Campaign() { return Ann.Play("fullinfo")["campaign"]; }
    // Looks the area up in a fresh reply, so each call sees the latest state. An area that is not
    // on the map gives a null Json, and tests rely on that to tell hidden areas from shown ones.
    Json Area(int id) {
        for (const Json& area : Campaign()["areas"].AsItems())
            if (area["ID"].Int() == id) return area;
        return {};
    }
    void OpenAll() {
        for (int id = 1; id <= 12; ++id) Change({{"areas", {{std::to_string(id), {{"open", 1}}}}}});
    }
    Json Enter(int area) { return Ann.Play("newgame", {{"area", std::to_string(area)}, {"deckID", "1"}}); }
    // Plays one level to its end: start, win at once, answer what is asked, claim, leave. The
    // tester note has to be there before the "tm" action is sent. The claim must come before
    // cancelgame, which gives the battle up.
    void Win(int area, bool isHard = false) {
        Change({{"notes", {{"tester", 1}}}});
        const std::string battle = Enter(area)["game"]["ID"].Text();
        // The hero has to fall while the battle is still running, so this stands between its start
        // and the winning action.
        if (isHard) Fell(Ann.UserID, 1);
        Ann.Play("actions", {{"gameid", battle}, {"aCount", "1"}, {"A0t", "tm"}});
        // Scenes may ask questions before the end: takes the last option, which costs nothing.
        for (Json asked = Question(); !asked.IsNull() && asked["t"].Text() != "egf"; asked = Question())
            Ann.Play("actions", {{"gameid", battle},
                                 {"aCount", "1"},
                                 {"A0t", asked["t"].Text()},
                                 {"A0blockid", asked["bid"].Text()},
                                 {"A0oc", asked["opt"].At(asked["opt"].Size() - 1)["id"].Text()}});
        // Kept for tests that check the reply itself, since a later request would no longer show
        // what came with the claim.
        LastClaim = Ann.Play("claim", {{"t", "game"}, {"gameid", battle}});
        Ann.Play("cancelgame", {{"gameid", battle}});
    }
    // Gives null when no question is open and also when there is no battle at all, which ends the
    // loop in Win.
    Json Question() { return Change({})["battle"]["scene"]["question"]; }
    // Looks at all heroes in the profile, not only those in a deck, and gives 0 if there are none.
    std::int64_t BestLevel() {
        std::int64_t best = 0;
        for (const auto& [id, hero] : Change({})["heroes"].AsMembers())
            best = std::max(best, hero["level"].Int());
        return best;
    }
    // The messages that a client gets when it starts, by their type.
    Json Messages() {
        // Two messages of one type would leave only the later one here. Asking is not free of
        // effects: the server counts the request as a visit, so a second call on the same day no
        // longer brings the daily login message.
        Json messages = Json::Object();
        for (const Json& message : Ann.Play("fullinfo")["msgs"].AsItems())
            messages[message["t"].Text()] = Json::Parse(message["txt"].Text());
        return messages;
    }
    // The place counts from 0 within the gift's own list, so a gift of two rewards takes two
    // claims, with places 0 and 1.
    Json ClaimGift(int id, int place) {
        return Ann.Play("claim",
                        {{"t", "reward"}, {"rid", std::to_string(id)}, {"rslot", std::to_string(place)}});
    }

    Player Ann{Running, "ann's phone"};
    Json LastClaim{};
};

TEST_F(OnTheRoad, OnlyOpenAreasAreOnTheMap) {
    // Maps each area's ID to its "pID" and the size of its "chl" list in one string, so that a
    // single comparison checks which areas are shown and what they hang on.
    const auto seen = [&] {
        std::map<std::int64_t, std::string> areas;
        for (const Json& area : Campaign()["areas"].AsItems())
            areas[area["ID"].Int()] = area["pID"].Text() + " " + std::to_string(area["chl"]["t"].Size());
        return areas;
    };
    EXPECT_THAT(seen(), testing::ElementsAre(testing::Pair(6, "0 3")));
    // Area 2 appears because 6, its "pID", is now done. Area 8 is opened directly, so it shows
    // although 11, the one it hangs on, was not touched.
    Change({{"areas", {{"6", {{"done", 1}, {"won", 4}}}, {"8", {{"open", 1}}}}}});
    EXPECT_THAT(seen(), testing::AllOf(testing::Contains(testing::Pair(6, "0 3")),
                                       testing::Contains(testing::Pair(2, "6 3")),
                                       testing::Contains(testing::Pair(8, "11 0"))));
    EXPECT_FALSE(seen().contains(3)) << "the one before it is not done";
    // Areas that are hidden at this point give null and pass. Those that are shown must stand
    // where the authored data puts them.
    for (const Json& area : ReadAuthored(World / "areas.json").AsItems()) {
        const Json told = Area(int(area["id"].Int()));
        EXPECT_TRUE(told.IsNull() || told["pos"].Text() == area["pos"].Text()) << area["name"].Text();
    }
}

// The player wins each level of the main areas once, and a hero falls in every third battle.
TEST_F(OnTheRoad, WinningAMainAreaOnceMakesAHeroStrongEnoughForTheNext) {
    constexpr int Rest = 4 * 3600;
    int battles = 0;
    for (const Json& area : ReadAuthored(World / "areas.json").AsItems()) {
        // Areas with a type are not main areas and are left out. The others must stand in the file
        // in the order in which they open, because the next assertion wants each one open as soon
        // as those before it are won.
        if (area.Has("type")) continue;
        const int id = int(area["id"].Int());
        const Json door = Area(id);
        ASSERT_EQ(door["acc"].Int(), 1) << id;
        EXPECT_GE(BestLevel(), door["lvl"].Int()) << area["name"].Text();
        for (int level = 1; level <= area["levels"].Int(); ++level) {
            // The count runs on from area to area. After an area of four levels, whose third
            // battle was hard, the next hard one is battle 6, the second level of the following
            // area.
            Win(id, ++battles % 3 == 0);
            // Four hours pass after each battle, so wounds have time to heal before the next one.
            // Without this the player could be refused for a hero who must rest.
            Control("clock", {{"seconds", Rest}});
        }
        ASSERT_EQ(Area(id)["cpl"].Int(), 1) << area["name"].Text();
    }
    EXPECT_FALSE(Area(13)["sg"].Text().empty()) << "the map says that the story is over";
}

TEST_F(OnTheRoad, AnAreasTextNamesTheHeroLevelThatItNeeds) {
    OpenAll();
    // Reads the best level anew at each call, so the expected sentence follows the changes below:
    // with hero 11 at level 4 it must end in 4, and at level 5 it must be gone.
    const auto isTold = [&] {
        return Area(5)["desc"].Text().find("hero of level 5; your best is level " +
                                           std::to_string(BestLevel())) != std::string::npos;
    };
    EXPECT_TRUE(isTold());
    Change({{"heroes", {{"11", {{"level", 4}}}}}});
    EXPECT_TRUE(isTold());
    Change({{"heroes", {{"11", {{"level", 5}}}}}});
    EXPECT_FALSE(isTold());
}

TEST_F(OnTheRoad, SomeAreasNeedAHeroADeckOrACard) {
    OpenAll();
    Enrich(Ann.UserID);
    const auto titleOf = [&](int area) { return Enter(area)["errorTitle"].Text(); };

    EXPECT_EQ(Area(10)["rhN"].Text(), "Aldwen");
    // Aldwen is not among these three heroes, so the party lacks the one whom the area asks for.
    Change({{"decks", {{"1", {{"heroes", Json::List({12, 13, 14})}}}}}});
    EXPECT_EQ(titleOf(10), "Hero Required");

    EXPECT_EQ(Area(8)["dszm"]["t"].Int(), 20);
    EXPECT_FALSE(Area(8)["rank"].Has("rs")) << "he has no score yet";
    Change({{"decks", {{"1", {{"cards", Json()}}}}}});
    EXPECT_EQ(titleOf(8), "The deck is too small");

    const auto now = [&] { return Ann.Play("infoRefresh")["t"].Int(); };
    // Area 11 follows a cycle of three days, or 259200 seconds. If 100000 of them have passed, the
    // clock moves by 137600 and stops at 237600, a quarter of a day before the next cycle begins.
    Control("clock", {{"seconds", 3 * Day - now() % (3 * Day) - Day / 4}});
    EXPECT_EQ(Area(11)["xpt"].Int(), 0);
    EXPECT_EQ(titleOf(11), "Closed");
    // Half a day later the clock is a quarter of a day into the new cycle. The area is then open,
    // with more than two days left to it.
    Control("clock", {{"seconds", Day / 2}});
    EXPECT_GT(Area(11)["xpt"].Int(), 2 * Day);
    EXPECT_EQ(Area(11)["ub"].Int(), 1);
    Change({{"cards", {{"204", Json()}}}, {"areas", {{"11", {{"won", 1}}}}}});
    EXPECT_EQ(Area(11)["ub"].Int(), 0);
    EXPECT_EQ(titleOf(11), "Card Required");
}

TEST_F(OnTheRoad, ATollIsPaidOnceAndDailyAttemptsAreLimited) {
    OpenAll();
    // Answers the open question with the given option and returns the gems that are left, so that
    // each call shows what the choice has cost.
    const auto answer = [&](const std::string& battle, const char* choice) {
        const Json asked = Change({})["battle"]["scene"]["question"];
        Ann.Play("actions", {{"gameid", battle},
                             {"aCount", "1"},
                             {"A0t", asked["t"].Text()},
                             {"A0blockid", asked["bid"].Text()},
                             {"A0oc", choice}});
        return Campaign()["gold2"].Int();
    };
    EXPECT_EQ(Area(4)["entry"]["gemcost"].Int(), 2);
    // Option "4" turns back and costs nothing, so the 50 gems of a new player are still there.
    EXPECT_EQ(answer(Enter(4)["game"]["ID"].Text(), "4"), 50) << "he was asked, and came back";
    // The first round pays the toll of 2 with option "3", and 50 becomes 48. The second round
    // begins the level again after it was given up, and must still end at 48.
    for (int i = 0; i < 2; ++i) {
        const std::string battle = Enter(4)["game"]["ID"].Text();
        EXPECT_EQ(answer(battle, "3"), 48);
        Ann.Play("cancelgame", {{"gameid", battle}});
        EXPECT_FALSE(Area(4).Has("entry")) << "the ferry is paid for";
    }
    Win(4);
    EXPECT_FALSE(Area(4).Has("entry")) << "he is on his way";
    Win(4);
    EXPECT_EQ(Campaign()["gold2"].Int(), 48);
    // With three levels won the area is complete and the toll is due anew. One gem does not cover
    // the price of 2, so the battle is refused and the gem stays.
    Change({{"gems", 1}, {"areas", {{"4", {{"won", 3}}}}}});
    EXPECT_EQ(Enter(4)["loadGameError"].Int(), 1);
    EXPECT_EQ(Campaign()["gold2"].Int(), 1);

    Enrich(Ann.UserID);
    // An attempt counts when the battle begins, so giving it up at once uses it all the same.
    for (int i = 0; i < 3; ++i) Ann.Play("cancelgame", {{"gameid", Enter(8)["game"]["ID"].Text()}});
    EXPECT_EQ(Area(8)["entry"]["attempts"].Print(), "[3,3]");
    EXPECT_EQ(Enter(8)["errorTitle"].Text(), "Enough for today");
    Control("clock", {{"seconds", Day}});
    EXPECT_EQ(Area(8)["entry"]["attempts"].Print(), "[0,3]");
}

TEST_F(OnTheRoad, APlayerWhoseOnlyPartyIsStrongEnoughIsNotAskedToChooseAParty) {
    const auto isAsked = [&](int area) { return Area(area)["ds"].Int() == 1; };
    EXPECT_FALSE(isAsked(6));
    Change({{"areas", {{"2", {{"open", 1}}}}}});
    EXPECT_TRUE(isAsked(2)) << "his heroes are beginners, and the choice says so";
    Change({{"heroes", {{"11", {{"level", 2}, {"xp", 100}}}}}});
    EXPECT_FALSE(isAsked(2));
    // Saves the second deck and returns the "ds" flag of the first area in the reply, or -1 when
    // the reply has no areas. The server sends them only if the save has changed the answer.
    const auto save = [&](const char* heroes) {
        const Json areas = Ann.Play("deck", {{"deckID", "2"}, {"heroes", heroes}})["campaign"]["areas"];
        return areas.IsNull() ? -1 : int(areas.At(0)["ds"].Int());
    };
    // With a second party there is a choice to make, so the flag turns to 1. The same save again
    // changes nothing and gives -1. Hero "0" empties the party, which leaves one and turns the
    // flag back to 0.
    EXPECT_EQ(save("11"), 1) << "he learns it at once";
    EXPECT_EQ(save("11"), -1);
    EXPECT_EQ(save("0"), 0);
}

TEST_F(OnTheRoad, MoreDecksAreBoughtInPages) {
    const auto save = [&](const char* id) { return Ann.Play("deck", {{"deckID", id}})["error"].Text(); };
    const auto buy = [&] { return Ann.Play("deck", {{"deckAction", "buyPage"}}); };
    EXPECT_EQ(Campaign()["ds"].Int(), 6);
    // Joining the two errors checks both saves at once: the result is one "DECK" only if exactly
    // one of them was refused. The same form is used below for each new limit.
    EXPECT_EQ(save("6") + save("7"), "DECK");
    Change({{"gems", 400}});
    EXPECT_EQ(buy()["error"].Text(), "DECK") << "the pages belong to the premium account";

    Change({{"notes", {{"premium", 1}}}});
    EXPECT_EQ(save("9") + save("10"), "DECK");
    const Json bought = buy()["campaign"];
    EXPECT_EQ(bought["dps"].Int(), 1);
    EXPECT_EQ(bought["ds"].Int(), 18);
    EXPECT_EQ(bought["gold2"].Int(), 300);
    EXPECT_EQ(save("18") + save("19"), "DECK");
    buy();
    // Each page costs 100 more than the one before. The first two take 100 and 200 of the 400
    // gems, and the 100 that are left do not pay for the third at 300.
    EXPECT_EQ(buy()["error"].Text(), "MONEY");
    Change({{"gems", 9999}});
    // The first two of these buy the pages for 300 and 400, and the third is refused without
    // taking gems. Four bought pages and the first one make 5 times 9 decks, which is 45.
    for (int i = 0; i < 3; ++i) buy();
    EXPECT_EQ(Campaign()["ds"].Int(), 45);
    EXPECT_EQ(Campaign()["gold2"].Int(), 9999 - 300 - 400) << "there is no sixth page";
}

TEST_F(OnTheRoad, TheFirstBattlesBringGiftsThatAreTakenOnce) {
    for (int i = 0; i < 5; ++i) {
        // Sets the area back, so that the same first level is won five times. Only four gifts come
        // of it, so the fifth victory brings none.
        Change({{"areas", {{"6", {{"won", 0}}}}}});
        Win(6);
    }
    const Json gifts = Campaign()["rewards"];
    ASSERT_EQ(gifts.Size(), 4u);
    // Asks only for gifts after number 3, which leaves the fourth.
    EXPECT_EQ(Ann.Play("infoRefresh", {{"lastID", "3"}})["rewards"].Size(), 1u);
    for (const Json& gift : gifts.AsItems())
        for (const Json& reward : gift["rw"].AsItems())
            EXPECT_TRUE(reward["t"].Text() != "card" || reward["n"].Int() > 0) << "the client would add none";

    // Read before anything is claimed, and compared again at the end of the test. The packs and
    // cards claimed in between must therefore hold neither card 501 nor card 422.
    const Json before = Change({});
    const Json gold = ClaimGift(1, 0);
    EXPECT_EQ(gold["campaign"]["gold"].Int(), before["gold"].Int() + 50);
    EXPECT_EQ(gold["rewardaction"]["rw"]["rw"].At(0)["a"].Int(), 0);
    EXPECT_EQ(gold["rewardaction"]["rw"]["c"].Int(), 0) << "the gems are left";
    EXPECT_EQ(ClaimGift(1, 0)["error"].Text(), "CLAIM");
    EXPECT_EQ(ClaimGift(1, 1)["rewardaction"]["rw"]["c"].Int(), 1);
    // A place past the end, a negative place and an unknown gift must all be refused. The first
    // pair is written out because the type of the list is deduced from it.
    for (const auto& [id, place] : {std::pair(1, 2), {1, -1}, {9, 0}})
        EXPECT_EQ(ClaimGift(id, place)["error"].Text(), "CLAIM") << id << " " << place;

    EXPECT_EQ(ClaimGift(2, 0)["campaign"]["cards"].Size(), 1u);
    const Json pack = ClaimGift(3, 0);
    EXPECT_EQ(pack["rewardaction"]["ris"].Size(), 5u);
    EXPECT_EQ(pack["campaign"]["cards"].Size(), 5u);
    EXPECT_EQ(ClaimGift(4, 0)["campaign"]["cards"].Size(), 1u);

    // The player has this card already, so the three cards under "instead" are given in its place.
    const Json keep{
        {"t", "card"}, {"id", 501}, {"n", 1}, {"instead", {{"t", "card"}, {"id", 422}, {"n", 3}}}};
    Change(
        {{"gifts",
          {{"5",
            {{"text", "Yours"}, {"at", 0}, {"list", Json::List({keep, {{"t", "pack"}, {"tt", "cp2"}}})}}}}}});
    const Json replaced = ClaimGift(5, 0);
    EXPECT_TRUE(replaced["rewardaction"]["rCard"].Text().starts_with("422|"));
    EXPECT_EQ(replaced["campaign"]["cards"].Size(), 2u) << "the client has counted the keep already";
    const Json after = Change({});
    EXPECT_EQ(after["cards"]["501"].Print(), before["cards"]["501"].Print());
    EXPECT_EQ(after["cards"]["422"].At(0).Int(), before["cards"]["422"].At(0).Int() + 3);
    EXPECT_EQ(ClaimGift(5, 1)["rewardaction"]["ris"].Size(), 3u) << "nobody has written what lies in it";
}

TEST_F(OnTheRoad, TheReplyToAClaimOfLootAlsoHasTheGiftForTheBattle) {
    Win(6);
    ASSERT_EQ(LastClaim["campaign"]["rewards"].Size(), 1u);
    EXPECT_EQ(LastClaim["campaign"]["rewards"].At(0)["ID"].Int(), 1);
}

TEST_F(OnTheRoad, FiveDaysInARowAreRewarded) {
    // Each call is a visit on the current day, so the number and order of the calls is part of the
    // test.
    const auto left = [&] { return Messages()["dailyLogin"]["rws"].AsMembers(); };
    EXPECT_EQ(left().size(), 0u) << "first he has to find his battle";
    Win(6);
    Control("clock", {{"seconds", Day}});
    const auto claim = [&] { return Ann.Play("timedEvent", {{"do", "claim"}, {"teid", "l"}}); };
    // The day of the first victory is day one. The four visits after it show 3, 2, 1 and 0, which
    // makes five days in a row.
    for (const char* day : {"3", "2", "1"}) {  // days left until the reward
        const auto entry = left();
        ASSERT_EQ(entry.size(), 1u);
        EXPECT_EQ(entry[0].Key, day);
        EXPECT_EQ(entry[0].Value["t"].Text(), "crate");
        EXPECT_GT(entry[0].Value["d"]["c"].Size(), 0u) << "he can see what may be in it";
        EXPECT_EQ(left().size(), 0u) << "once a day";
        EXPECT_EQ(claim()["error"].Text(), "CLAIM");
        Control("clock", {{"seconds", Day}});
    }
    // The clock moves by 0, 1 and then 2 days. The reward that is ready must survive a second
    // visit on one day, the next day, and a day without any visit.
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(left().at(0).Key, "0") << "until he takes it";
        Control("clock", {{"seconds", i * Day}});
    }
    const std::int64_t gold = Change({})["gold"].Int();
    EXPECT_EQ(claim()["claim"]["ris"].Size(), 2u);
    EXPECT_EQ(Change({})["gold"].Int(), gold + 150);
    EXPECT_EQ(claim()["error"].Text(), "CLAIM");
    EXPECT_EQ(left().at(0).Key, "4");
    // Two days at once leave one without a visit, so the count starts again at 4 instead of going
    // down to 3.
    Control("clock", {{"seconds", 2 * Day}});
    EXPECT_EQ(left().at(0).Key, "4") << "he has missed a day";
}

TEST_F(OnTheRoad, DailyGemsCanBeClaimedOnceADayUntilTheyRunOut) {
    const auto claim = [&] { return Ann.Play("timedEvent", {{"do", "claim"}, {"teid", "gems"}}); };
    EXPECT_EQ(claim()["error"].Text(), "CLAIM");
    const std::int64_t now = Ann.Play("fullinfo")["lr"].Int();
    // The gems are limited by an end time here: claims on this day and the next bring 50 to 60 and
    // then to 70, and after two days the offer is over.
    Change({{"notes",
             {{"dailyGems", {{"gems", 10}, {"until", now + 2 * Day}}},
              {"messages", Json::List({Json{{"t", "news"}, {"tl", "The ford"}, {"txt", "{}"}}})}}}});
    const Json messages = Messages();
    EXPECT_TRUE(messages.Has("news"));
    EXPECT_EQ(messages["gemsTime"]["rws"]["v"].Int(), 10);
    EXPECT_EQ(messages["gemsTime"]["claim"]["id"].Text(), "gems");
    EXPECT_EQ(claim()["campaign"]["gold2"].Int(), 60);
    EXPECT_EQ(claim()["error"].Text(), "CLAIM");
    EXPECT_EQ(Messages().Size(), 0u);
    Control("clock", {{"seconds", Day}});
    EXPECT_EQ(claim()["campaign"]["gold2"].Int(), 70);
    Control("clock", {{"seconds", Day}});
    EXPECT_EQ(Messages().Size(), 0u) << "they have run out";

    // Now a number of claims is the limit, not a time, so the end time has to be removed first.
    Change({{"notes", {{"dailyGems", {{"until", Json()}, {"left", 30}}}}}});
    int days = 0;
    for (int day = 0; day < 40; ++day) {
        // Days 3, 10, 17, 24, 31 and 38 are skipped. That leaves 34 tries in 40 days, more than
        // the 30 gifts, so the last four must fail and a skipped day must not use one up.
        if (day % 7 != 3) days += !claim().Has("error");
        Control("clock", {{"seconds", Day}});
    }
    EXPECT_EQ(days, 30) << "also for who does not come each day";
}

TEST_F(OnTheRoad, AnAreaThatIsCompletedWithoutAFightGivesItsRewards) {
    OpenAll();
    Enrich(Ann.UserID);
    // The steps below finish the area from here, without any victory.
    Change({{"areas", {{"10", {{"won", 1}}}}}});
    const std::int64_t gifts = Campaign()["rewards"].Size();
    const std::string battle = Enter(10)["game"]["ID"].Text();
    ASSERT_NE(battle, "");
    // Confirms all messages: the reply to an order has new ones only if no older ones wait.
    Ann.Play("infoRefresh", {{"msid", "2147483647"}});
    Json last{};
    // These answers leave the mill without a fight.
    for (const char* choice : {"1", "2", "4", "4"}) {
        const Json kept = Change({})["battle"]["scene"]["question"];
        // Fewer answers may be enough, and then the last reply kept is the one that ended the
        // area.
        if (kept.IsNull()) break;
        last = Ann.Play("actions", {{"gameid", battle},
                                    {"aCount", "1"},
                                    {"A0t", kept["t"].Text()},
                                    {"A0blockid", kept["bid"].Text()},
                                    {"A0oc", choice}});
    }
    EXPECT_EQ(last["msgs"].At(0)["tl"].Text(), "The Listening Mill") << "he reads so when he leaves it";
    EXPECT_EQ(Area(10)["cpl"].Int(), 1);
    const Json rewards = Campaign()["rewards"];
    ASSERT_EQ(rewards.Size(), gifts + 1);
    // New gifts are added at the end, so the old count is the place of the new one.
    EXPECT_EQ(rewards.At(std::size_t(gifts))["rw"].Size(), 2u);
}

TEST_F(OnTheRoad, WhoTurnsBackAtTheFerryIsLedToTheMap) {
    OpenAll();
    Change({{"areas", {{"4", {{"won", 0}}}}}});
    const std::string battle = Enter(4)["game"]["ID"].Text();
    const Json asked = Change({})["battle"]["scene"]["question"];
    const Json told = Ann.Play("actions", {{"gameid", battle},
                                           {"aCount", "1"},
                                           {"A0t", asked["t"].Text()},
                                           {"A0blockid", asked["bid"].Text()},
                                           {"A0oc", "4"}})["actions"];
    ASSERT_GT(told.Size(), 0u);
    EXPECT_EQ(told.AsItems().back()["leave"].Int(), 1) << told.Print();
    EXPECT_TRUE(Change({})["battle"].IsNull()) << "the level begins anew when she returns";
}

TEST_F(OnTheRoad, TheMapShowsTheEndThatThePlayerHasChosen) {
    OpenAll();
    Enrich(Ann.UserID);
    Change({{"notes", {{"tester", 1}}}});
    std::set<std::string> told;
    const auto relics = [&] { return Change({})["cards"]["431"].At(0).Int(); };
    const std::int64_t before = relics();
    // `won` is the number of relics won so far: the first victory gives one, the first answer "2" another.
    for (const auto& [choice, won] : {std::pair("1", 1), {"2", 2}, {"1", 2}, {"2", 2}}) {
        // Puts the player before the last level in each round, so that the same end can be chosen
        // again.
        Change({{"areas", {{"9", {{"won", 6}}}}}});
        const std::string battle = Enter(9)["game"]["ID"].Text();
        // The steps of Win are written out here, because Win would answer the question about the
        // end by itself.
        Ann.Play("actions", {{"gameid", battle}, {"aCount", "1"}, {"A0t", "tm"}});
        const Json asked = Change({})["battle"]["scene"]["question"];
        ASSERT_EQ(asked["t"].Text(), "nd") << choice;
        Ann.Play("actions", {{"gameid", battle},
                             {"aCount", "1"},
                             {"A0t", "nd"},
                             {"A0blockid", asked["bid"].Text()},
                             {"A0oc", choice}});
        Ann.Play("claim", {{"t", "game"}, {"gameid", battle}});
        Ann.Play("cancelgame", {{"gameid", battle}});
        const std::string text = Area(9)["desc"].Text();
        EXPECT_EQ(text.find("shut") != std::string::npos, *choice == '2') << text;
        // Four rounds with two choices must give just two texts: the same end reads the same each
        // time.
        told.insert(text);
        EXPECT_EQ(relics() - before, won);
    }
    EXPECT_EQ(told.size(), 2u);
}

TEST_F(OnTheRoad, OwnedRewardsOfWonLevelsCountAsGivenInOlderData) {
    for (const int owned : {0, 1}) {
        // Without "given" the profile looks like older data. The request that follows makes the
        // server fill it in from the cards that the player owns.
        Change({{"areas", {{"9", {{"done", 1}, {"won", 6}}}}},
                {"cards", {{"431", Json::List({owned, 0})}}},
                {"notes", {{"given", Json()}}}});
        Ann.Play("infoRefresh");
        EXPECT_EQ(Change({})["notes"]["given"].Has("9.7.431"), owned == 1);
    }
}

TEST_F(OnTheRoad, AfterANewBeginningAreasShowOnlyRewardsThatCanStillBeWon) {
    OpenAll();
    // Joins the types of the rewards still shown, each with a space after it, so an area with
    // nothing left gives an empty string.
    const auto promised = [&](int area) {
        std::string left;
        for (const Json& reward : Area(area)["rws"]["s"].AsItems()) left += reward["t"].Text() + " ";
        return left;
    };
    EXPECT_EQ(promised(9), "gold card ");
    Change({{"notes", {{"explored", {{"9", 1}, {"6", 1}}}}}});
    EXPECT_EQ(promised(9), "card ") << "the relic comes with each telling";
    EXPECT_EQ(promised(6), "");
    EXPECT_EQ(Area(6)["rws"]["had"].Int(), 1);
    Change({{"areas", {{"9", {{"done", 1}}}}}});
    EXPECT_EQ(promised(9), "");
}

TEST_F(OnTheRoad, TheAnswersOfAnAreaAreForgottenWhenItIsCompleted) {
    OpenAll();
    Enrich(Ann.UserID);
    Change({{"heroes", {{"11", {{"level", 5}}}, {"12", {{"level", 5}}}, {"13", {{"level", 5}}}}},
            {"notes", {{"story", {{"reason", 1}, {"paid", 1}}}}}});
    // The area has three levels. The victory from 1 to 2 must keep the answers, which the next
    // round checks first, and the victory from 2 to 3 must drop them.
    for (const int won : {1, 2}) {
        Change({{"areas", {{"4", {{"won", won}}}}}});
        EXPECT_TRUE(Change({})["notes"]["story"].Has("reason")) << "he is still on his way";
        Win(4);
    }
    const Json story = Change({})["notes"]["story"];
    EXPECT_FALSE(story.Has("reason"));
    EXPECT_TRUE(story.Has("paid")) << "that is another area's";
    // Being done once counts for more than the number of wins, so one won level still shows 100.
    Change({{"areas", {{"4", {{"won", 1}, {"done", 1}}}}}});
    EXPECT_EQ(Area(4)["xpl"].Int(), 100) << "he has seen it all before";
}

TEST_F(OnTheRoad, TestsCanChangeAPlayersCardsAndHeroes) {
    Change({{"cards", {{"104", Json::List({3, 0})}, {"101", Json::List({5, 0})}}},
            {"heroes",
             {{"16", {{"level", 4}, {"xp", 0}}},
              {"11", {{"wounds", 3}, {"restedAt", std::int64_t{1} << 32}}}}}});
    const Json campaign = Campaign();
    ASSERT_EQ(campaign["heroes"].Size(), 2u);
    EXPECT_EQ(campaign["heroes"].At(0)["hc"].Text(), campaign["heroes"].At(1)["hc"].Text());
    EXPECT_EQ(campaign["heroes"].At(0)["i"].Int(), 3);
    // The cards are sent with 104 first and come back in the order of their numbers.
    EXPECT_EQ(Ann.Play("deck", {{"deckID", "2"}, {"cards", "104=2,101=4"}})["deck"]["cards"].Text(),
              "101=4;104=2");
    // The player owns three of this card, so the refusal is not for a lack of copies.
    EXPECT_EQ(Ann.Play("deck", {{"deckID", "2"}, {"cards", "104=3"}})["error"].Text(), "DECK");
    EXPECT_EQ(Enter(6)["errorTitle"].Text(), "A hero must rest");
}

TEST_F(OnTheRoad, ABattleWithoutADeckIsRefused) {
    // Removes the only deck, so there is no party that the server could take instead.
    Change({{"decks", {{"1", Json()}}}});
    const Json reply = Ann.Play("newgame", {{"area", "6"}, {"deckID", "-1"}});
    EXPECT_EQ(reply["loadGameError"].Int(), 1);
    EXPECT_EQ(reply["errorTitle"].Text(), "Party empty");
}

}  // namespace
