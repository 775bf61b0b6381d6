// Raids, keeps and war rankings.
#include "Player.h"
#include "state/Villagers.h"

#include <algorithm>
#include <memory>
#include <set>

namespace {

// Times are in seconds, the unit that Pass hands to the clock. The tests take user IDs from
// FirstVillager up to be villagers.
constexpr int Hour = 3600, Day = 24 * Hour, Week = 7 * Day, FirstVillager = 1'000'000;

// Sets up two equal players for each test and drives them through the requests a game would send.
// Control reaches around those requests to set profiles, the clock and the outcome of a battle. A
// raid needs an order of calls: a "find" that offers the opponent, then Raid, which notes the
// battle's ID in Battle, then End, which uses that ID.
class AtWar : public ServerTest {
  protected:
    AtWar() {
        for (Player* player : {&Ann, &Ben}) {
            player->SignUp(player == &Ann ? "Ann" : "Ben");
            Enrich(player->UserID);
            Train(*player, 4);
            // Later sums start from these numbers: a keep with 200 gold puts 50 at stake in a
            // raid, and 100 gems pay for refills and new offers.
            Change(*player, {{"gems", 100}, {"notes", {{"war", {{"stash", 200}}}}}});
            player->Play("fullinfo");
        }
    }

    // `more` is a copy, so a caller can send the same list twice, and the type goes in front of
    // its fields.
    static Json War(Player& player, const std::string& type, Values more = {}) {
        more.insert(more.begin(), {"type", type});
        return player.Play("war", more);
    }
    Json Raid(Player& player, const std::string& userID) {
        Json reply = War(player, "start", {{"userID", userID}, {"deckID", "1"}});
        // This is overwritten by a refused raid as well, so a test that still needs the earlier
        // battle must copy its ID first.
        Battle = reply["game"]["ID"].Text();
        return reply;
    }
    // Ends the raid, and returns what the attacker is told.
    Json End(Player& player, const char* outcome) {
        // The outcome is set before the player acts. The claim has to come before "cancelgame",
        // because a raid that is cancelled without a claim counts as lost.
        Control("battle", {{"end", outcome}});
        player.Play("actions", {{"gameid", Battle}, {"A0t", "eti"}, {"aCount", "1"}});
        Json told = player.Play("claim", {{"t", "game"}, {"gameid", Battle}});
        player.Play("cancelgame", {{"gameid", Battle}});
        return told;
    }
    // Without a wish this only reads the profile. Unlike Play it does so without a request from
    // the player, which matters where a player has to stay away.
    Json Change(const Player& player, Json wish = Json::Object()) {
        wish["uid"] = player.UserID;
        return Control("profile", wish);
    }
    // Three heroes get the same level, which serves as the player's strength. It can also be
    // lowered: at 3 a player is a beginner whom nobody can raid, at 4 he is open to war.
    void Train(const Player& player, int level) {
        const Json grown{{"level", level}};
        Change(player, {{"heroes", {{"11", grown}, {"12", grown}, {"13", grown}}}});
    }
    // Finds opponents as if the player had not been offered or beaten any before.
    Json FindAnew(Player& player) {
        // Both notes must go. A standing offer would come back unchanged for 300 seconds, and a
        // beaten opponent would be left out of the new one.
        Change(player, {{"notes", {{"war", {{"offer", Json()}, {"beaten", Json()}}}}}});
        return War(player, "find")["oppo"]["us"];
    }
    static bool Names(const Json& list, const std::string& userID) {
        return std::ranges::any_of(list.AsItems(),
                                   [&](const Json& one) { return one["uid"].Text() == userID; });
    }
    // More players who can raid and be raided.
    std::vector<std::unique_ptr<Player>> Strangers(int number, int level) {
        // The pointers keep each Player at one address while the vector grows. References to them
        // hold as long as the caller keeps the vector.
        std::vector<std::unique_ptr<Player>> strangers;
        for (int i = 0; i < number; ++i) {
            const std::string name = "Stranger " + std::to_string(i);
            strangers.push_back(std::make_unique<Player>(Running, name));
            strangers.back()->SignUp(name);
            Enrich(strangers.back()->UserID);
            Train(*strangers.back(), level);
            strangers.back()->Play("fullinfo");
        }
        return strangers;
    }
    // The gifts in the player's inbox whose text begins with `text`.
    static Json GiftsOf(Player& player, const std::string& text) {
        Json gifts = Json::List();
        for (const Json& gift : player.Play("fullinfo")["campaign"]["rewards"].AsItems())
            if (gift["t"].Text().starts_with(text)) gifts.Add(gift);
        return gifts;
    }
    // Weeks are whole multiples of Week since time zero. Half a week into one, this passes the
    // other 302,400 seconds; exactly at a beginning it passes a full week. Both players then call
    // in, so that neither enters the new week unseen.
    void BeginWeek() {
        Pass(Week - Now() % Week);
        for (Player* player : {&Ann, &Ben}) player->Play("fullinfo");
    }
    // Asking for the time is a request by Ann. It can use up news that "infoRefresh" tells only
    // once, and it ends her absence, so tests in which she is away read the clock beforehand.
    std::int64_t Now() { return Ann.Play("infoRefresh")["t"].Int(); }
    // Negative seconds turn the clock back.
    void Pass(std::int64_t seconds) { Control("clock", {{"seconds", seconds}}); }

    Player Ann{Running, "ann's phone"}, Ben{Running, "ben's phone"};
    std::string Battle{};
};

// Follows one offer through each place that repeats it: the claim, Ann's campaign and Ben's
// report. With 16 points and 50 gold at stake, Ann goes from 1000 to 1016, while Ben falls to 984
// and keeps 150 of his 200 gold.
TEST_F(AtWar, ARaidMovesTheScoreAndGoldThatWereShown) {
    const Json found = War(Ann, "find")["oppo"];
    ASSERT_EQ(found["us"].Size(), 3u);
    const Json ben = found["us"].At(0);
    ASSERT_EQ(ben["uid"].Text(), Ben.UserID) << "players come before villagers";
    EXPECT_EQ(ben["di"].Text(), "saltmarsh_keep");
    const std::int64_t win = ben["x"]["win"].Int(), gold = ben["x"]["gold"].Int();
    EXPECT_EQ(win, 16) << "they are equals";
    EXPECT_EQ(gold, 50);

    // One of five rations is spent when the raid begins, not when it ends.
    EXPECT_EQ(Raid(Ann, Ben.UserID)["campaign"]["tr"]["war"]["p"].Int(), 4);
    const Json told = End(Ann, "won");
    EXPECT_EQ(told["claim"]["war"]["me"]["scm"].Int(), win);
    EXPECT_EQ(told["claim"]["rws"]["main"]["v"].Int(), gold);
    EXPECT_EQ(told["campaign"]["goldwar"].Int(), gold) << "war pays in tokens";
    const Json purse = told["claim"]["rws"]["war"].At(0);
    // The difference between the gold after the claim and the claim's "sg" must be exactly the
    // purse, so nothing else may have been paid in between.
    EXPECT_EQ(told["campaign"]["gold"].Int() - told["claim"]["sg"].Int(), purse["v"].Int())
        << "and some gold";
    EXPECT_EQ(told["campaign"]["wScore"].Int(), 1000 + win);
    EXPECT_EQ(told["campaign"]["wAWins"].Int(), 1);
    EXPECT_EQ(told["campaign"]["wRank"].Int(), told["claim"]["war"]["me"]["new"].Int());

    const Json news = Ben.Play("infoRefresh");
    const Json report = news["defenses"]["list"].At(0);
    EXPECT_EQ(report["un"].Text(), "Ann");
    // The report is told from the defender's side: 0 because he did not hold the keep, and his
    // losses as negative numbers.
    EXPECT_EQ(report["w"].Int(), 0);
    EXPECT_EQ(report["s"].Int(), -win);
    EXPECT_EQ(report["g"].Int(), -gold);
    EXPECT_EQ(report["r"].Int(), news["defenses"]["wRank"].Int());
    EXPECT_EQ(news["defenses"]["wScore"].Int(), 1000 - win);
    EXPECT_EQ(news["defenses"]["wGold"].Int(), 200 - gold);
    EXPECT_GE(news["lr"].Int(), report["t"].Int());
    // News comes once with "infoRefresh", while "fullinfo" goes on listing the old reports.
    EXPECT_FALSE(Ben.Play("infoRefresh").Has("defenses"));
    EXPECT_EQ(Ben.Play("fullinfo")["defenses"]["list"].Size(), 1u);

    War(Ben, "find");
    Raid(Ben, Ann.UserID);
    const Json lost = End(Ben, "lost")["claim"];
    EXPECT_LT(lost["war"]["me"]["scm"].Int(), 0);
    EXPECT_EQ(lost["next"]["action"].Text(), "war");
    const Json held = Ann.Play("fullinfo")["defenses"];
    EXPECT_EQ(held["wDWins"].Int(), 1);
    // Ann's own 200 gold is whole again, and 100 more is added for the defence. What she won from
    // Ben lies in "goldwar" and does not count here.
    EXPECT_EQ(held["wGold"].Int(), 300) << "a keep that was held brings gold";
}

// Ben looks for opponents before he is raided, so the start of his own raid is the first reply
// that can tell him of his loss. His changed score must not arrive there without the report that
// explains it.
TEST_F(AtWar, ANewScoreComesWithTheReportOfTheRaid) {
    War(Ann, "find");
    War(Ben, "find");
    Raid(Ann, Ben.UserID);
    const std::int64_t score = End(Ann, "won")["claim"]["war"]["me"]["scm"].Int();

    const Json begun = Raid(Ben, Ann.UserID);
    EXPECT_EQ(begun["campaign"]["wScore"].Int(), 1000 - score);
    EXPECT_EQ(begun["defenses"]["list"].At(0)["un"].Text(), "Ann");
    EXPECT_GE(begun["lr"].Int(), begun["defenses"]["list"].At(0)["t"].Int());
}

TEST_F(AtWar, ARaidBringsTheGoldThatWasOffered) {
    const std::int64_t gold = War(Ann, "find")["oppo"]["us"].At(0)["x"]["gold"].Int();
    // The offer promised 50 gold and the keep now holds 10. Ann still gets 50, but Ben's report
    // shows a loss of 10, so his stash cannot fall below zero.
    Change(Ben, {{"notes", {{"war", {{"stash", 10}}}}}});  // Ben's keep holds less by now
    Raid(Ann, Ben.UserID);
    EXPECT_EQ(End(Ann, "won")["campaign"]["goldwar"].Int(), gold);
    EXPECT_EQ(Ben.Play("fullinfo")["defenses"]["list"].At(0)["g"].Int(), -10) << "he loses what he had";
}

TEST_F(AtWar, GivingUpARaidLosesIt) {
    War(Ann, "find");
    Raid(Ann, Ben.UserID);
    // The second cancel must change nothing. One loss of 16 points gives 984 and one report;
    // counting it twice would lower the score again and add another report.
    for (int i = 0; i < 2; ++i) Ann.Play("cancelgame", {{"gameid", Battle}});
    EXPECT_EQ(Ann.Play("fullinfo")["campaign"]["wScore"].Int(), 984);
    EXPECT_EQ(Ben.Play("fullinfo")["defenses"]["list"].Size(), 1u);
}

// FindAnew lets Ann raid the same keep again at once. Ben gains 16 points and 100 gold from the
// first raid alone, so giving up raids cannot be used to feed a friend's keep.
TEST_F(AtWar, ASecondRaidThatIsGivenUpEarnsTheKeepNothing) {
    for (int raid = 0; raid < 2; ++raid) {
        FindAnew(Ann);
        Raid(Ann, Ben.UserID);
        Ann.Play("cancelgame", {{"gameid", Battle}});
    }
    const Json held = Ben.Play("fullinfo")["defenses"];
    EXPECT_EQ(held["wScore"].Int(), 1016);
    EXPECT_EQ(held["wGold"].Int(), 300);
    EXPECT_EQ(held["list"].Size(), 1u) << "the second one has changed nothing";
}

TEST_F(AtWar, OtherOpponentsCostGemsUntilTheOfferIsOver) {
    const Json first = War(Ann, "find")["oppo"];
    EXPECT_LE(first["us"].At(1)["dsh"].Int(), 6) << "beginners find weak villagers";
    Pass(100);
    const Json again = War(Ann, "find")["oppo"];
    EXPECT_EQ(again["us"].Print(), first["us"].Print());
    // An offer lasts 300 seconds, and 100 of them have passed.
    EXPECT_LE(again["ttl"].Int(), 200);

    // The "netID" marks a repeated request. Sent twice, it costs 5 gems once and brings the same
    // list, so a reply that got lost can be asked for again.
    const Values pay{{"type", "find"}, {"pay", "1"}, {"netID", "7"}};
    const Json other = Ann.Play("war", pay);
    EXPECT_EQ(other["campaign"]["gold2"].Int(), 95);
    EXPECT_NE(other["oppo"]["us"].Print(), first["us"].Print());
    EXPECT_EQ(Ann.Play("war", pay)["oppo"]["us"].Print(), other["oppo"]["us"].Print());
    EXPECT_EQ(Change(Ann)["gems"].Int(), 95) << "the same request again costs nothing";
    std::set<std::string> seen;
    // The last of these three lists is paid for without a "netID" and counts as a new request. A
    // user ID that is in the set already means that somebody was offered twice.
    for (const Json& offer :
         {first["us"], other["oppo"]["us"], War(Ann, "find", {{"pay", "1"}})["oppo"]["us"]})
        for (const Json& one : offer.AsItems())
            EXPECT_TRUE(seen.insert(one["uid"].Text()).second) << "he has turned this one down";
    // A new offer costs 5 gems, so 4 are one too few.
    Change(Ann, {{"gems", 4}});
    EXPECT_EQ(War(Ann, "find", {{"pay", "1"}})["error"].Text(), "MONEY");
}

TEST_F(AtWar, NoTwoOpponentsInARowLookAlike) {
    const auto strangers = Strangers(1, 4);
    Player& raider = *strangers.front();
    for (const int level : {4, 9, 15}) {
        Train(raider, level);
        // Ten gems pay for exactly the two replacements below, and 300 seconds end the offer of
        // the level before.
        Change(raider, {{"gems", 10}});
        Pass(300);
        Json::Items row;
        for (const char* pay : {"0", "1", "1"})
            for (const Json& one : War(raider, "find", {{"pay", pay}})["oppo"]["us"].AsItems())
                row.push_back(one);
        // Three lists of three opponents form one row, so the last of a list is also compared with
        // the first of the next.
        ASSERT_EQ(row.size(), 9U);
        for (std::size_t i = 1; i < row.size(); ++i) {
            if (!Villagers::IsOne(int(row[i]["uid"].Int()))) continue;  // Ann and Ben may look alike
            const Json &one = row[i], &other = row[i - 1];
            const auto heroes = [](const Json& villager) {
                return Villagers::HeroesOf(int(villager["uid"].Int()));
            };
            // Neighbours must differ in each of four things: the keep, the heroes, the "dsh" value
            // and the gold. A single match is enough to fail.
            const int alike = int(one["di"].Text() == other["di"].Text()) +
                              int(heroes(one) == heroes(other)) +
                              int(one["dsh"].Int() == other["dsh"].Int()) +
                              int(one["x"]["gold"].Int() == other["x"]["gold"].Int());
            EXPECT_EQ(alike, 0) << i << " at level " << level;
        }
    }
}

TEST_F(AtWar, OpponentsThatWereReplacedForGemsStayAway) {
    std::set<std::string> away;
    for (const Json& one : War(Ann, "find")["oppo"]["us"].AsItems()) away.insert(one["uid"].Text());
    ASSERT_TRUE(away.contains(Ben.UserID)) << "players come first";
    // Paying turns down the whole first list. The three lists after it are free ones, each asked
    // for once the one before has run out.
    War(Ann, "find", {{"pay", "1"}});
    for (int list = 0; list < 3; ++list) {
        Pass(300);
        for (const Json& one : War(Ann, "find")["oppo"]["us"].AsItems())
            EXPECT_FALSE(away.contains(one["uid"].Text())) << "list " << list;
    }
}

TEST_F(AtWar, OpponentsAreAboutAsStrongAsThePlayer) {
    const auto strong = Strangers(3, 15);
    std::set<std::string> seen;
    for (int list = 0; list < 5; ++list) {
        const Json easy = War(Ann, "find")["oppo"]["us"], hard = War(*strong[0], "find")["oppo"]["us"];
        for (const Json& one : easy.AsItems()) EXPECT_LE(one["dsh"].Int(), 6) << one.Print();
        for (const Json& one : hard.AsItems()) EXPECT_GE(one["dsh"].Int(), 13) << one.Print();
        // Ben is offered in lists 0 and 4, with three lists of others between. That is why the
        // check for repeats below lets list 4 off.
        EXPECT_EQ(Names(easy, Ben.UserID), list % 4 == 0) << "others come in between";
        for (const Json& one : easy.AsItems())
            EXPECT_TRUE(seen.insert(one["uid"].Text()).second || list == 4) << one.Print();
        Pass(300);
    }
}

TEST_F(AtWar, BeatenOpponentsAreNotOfferedAgainThatDay) {
    std::set<std::string> beaten;
    // The clock is not moved between the raids, so it is the victory and not the end of the offer
    // that takes an opponent off the list.
    for (int raid = 0; raid < 4; ++raid) {
        const Json found = War(Ann, "find")["oppo"]["us"];
        for (const std::string& userID : beaten) EXPECT_FALSE(Names(found, userID)) << raid;
        beaten.insert(found.At(0)["uid"].Text());
        ASSERT_TRUE(Raid(Ann, found.At(0)["uid"].Text()).Has("game"));
        End(Ann, "won");
    }
}

TEST_F(AtWar, AKeepCanBeRaidedThreeTimesADay) {
    BeginWeek();
    // The reports are cleared and "next" is set six days off, so that raids by villagers do not
    // mix with the three that are counted here.
    Change(Ben,
           {{"notes",
             {{"war", {{"stash", 1000}, {"score", 1000}, {"reports", Json()}, {"next", Now() + 6 * Day}}}}}});
    const auto raiders = Strangers(4, 4);
    std::vector<std::string> battles;
    for (const auto& raider : raiders) {
        // FindAnew stands first in the condition because it must run for each raider: without an
        // offer the raid would be refused for another reason. The fourth raider may or may not see
        // Ben.
        ASSERT_TRUE(Names(FindAnew(*raider), Ben.UserID) || battles.size() == 3);
        const bool isRefused = Raid(*raider, Ben.UserID)["errorTitle"].Text() == "No opponent";
        EXPECT_EQ(isRefused, battles.size() == 3) << "those that are under way count";
        if (!isRefused) battles.push_back(Battle);
    }
    for (std::size_t i = 0; i < battles.size(); ++i) {
        // End works on Battle, which holds whatever the latest Raid left there, so each raider's
        // own battle is put back first.
        Battle = battles[i];
        End(*raiders[i], "won");
    }
    for (int times = 0; times < 2; ++times) Ben.Play("infoRefresh");
    EXPECT_GT(Ben.Play("fullinfo")["campaign"]["wGold"].Int(), 400);
    EXPECT_FALSE(Names(FindAnew(*raiders[3]), Ben.UserID)) << "also while he plays";
    Pass(25 * Hour);
    // His score returns to 1000, where the raiders found him before, so the lost raids do not
    // decide whether he is offered.
    Change(Ben, {{"notes", {{"war", {{"score", 1000}}}}}});
    EXPECT_TRUE(Names(FindAnew(*raiders[3]), Ben.UserID));
}

TEST_F(AtWar, ARaidBeginsOnceAndCostsOneRation) {
    EXPECT_EQ(Raid(Ann, Ben.UserID)["errorTitle"].Text(), "No opponent") << "he was not offered";
    War(Ann, "find");
    Raid(Ann, Ben.UserID);
    // The next Raid overwrites Battle, and the copy shows that it has led back to the same battle.
    // Neither the refusal above nor this repeat costs a ration: 5 - 1 = 4.
    const std::string battle = Battle;
    EXPECT_TRUE(Raid(Ann, Ben.UserID).Has("game"));
    EXPECT_EQ(Battle, battle);
    EXPECT_EQ(Ann.Play("fullinfo")["campaign"]["tr"]["war"]["p"].Int(), 4);
    End(Ann, "won");
    EXPECT_EQ(Raid(Ann, Ben.UserID)["errorTitle"].Text(), "No opponent") << "he is warned now";
}

TEST_F(AtWar, BeginnersCannotBeRaided) {
    War(Ann, "find");
    // Ben drops below the limit after he was offered, so the check has to be made again when the
    // raid begins. The refusal leaves Ann her five rations.
    Train(Ben, 3);
    EXPECT_EQ(Raid(Ann, Ben.UserID)["errorTitle"].Text(), "No opponent");
    EXPECT_EQ(Ann.Play("fullinfo")["campaign"]["tr"]["war"]["p"].Int(), 5);
    Pass(Hour);
    EXPECT_NE(War(Ann, "find")["oppo"]["us"].At(0)["uid"].Text(), Ben.UserID);
    Train(Ben, 4);
    EXPECT_EQ(FindAnew(Ann).At(0)["uid"].Text(), Ben.UserID);
}

TEST_F(AtWar, RationsComeBackByTimeAndForGems) {
    const auto rations = [&] { return Ann.Play("fullinfo")["campaign"]["tr"]; };
    // The note holds the time at which the rations are complete. One returns each hour, so five
    // hours ahead means none now, and two hours later there are two.
    const auto starve = [&] { Change(Ann, {{"notes", {{"rations", {{"war", Now() + 5 * Hour}}}}}}); };
    EXPECT_EQ(War(Ann, "refill", {{"pay", "gems"}})["error"].Text(), "WAR") << "he has all of them";
    starve();
    War(Ann, "find");
    EXPECT_EQ(Raid(Ann, Ben.UserID)["errorTitle"].Text(), "No rations");
    EXPECT_EQ(rations()["warr"]["p"].Int(), 5);
    int gems = 100;
    // The price rises with each refill: 100 gems become 100, 90, 70 and 30, and the fifth refill
    // costs more than that. Each round starves her first, as a refill with full rations is
    // refused.
    for (const int price : {0, 10, 20, 40}) {
        starve();
        EXPECT_EQ(War(Ann, "refill", {{"pay", "gems"}})["campaign"]["gold2"].Int(), gems -= price);
        EXPECT_EQ(rations()["war"]["p"].Int(), 5);
    }
    starve();
    EXPECT_EQ(War(Ann, "refill", {{"pay", "gems"}})["error"].Text(), "MONEY");
    // "warr" counts the refills left: four of five are used, and the refused one does not count. A
    // day later there are five again.
    EXPECT_EQ(rations()["warr"]["p"].Int(), 1);
    Pass(2 * Hour);
    EXPECT_EQ(rations()["war"]["p"].Int(), 2);
    Pass(Day);
    EXPECT_EQ(rations()["warr"]["p"].Int(), 5);
}

TEST_F(AtWar, GoldAtStakeInARaidCannotBeClaimed) {
    for (const char* outcome : {"won", "lost"}) {
        const bool isWon = std::string(outcome) == "won";
        Change(Ben, {{"notes", {{"war", {{"stash", 200}}}}}});
        FindAnew(Ann);
        Raid(Ann, Ben.UserID);
        // The raid has set 50 of the 200 gold aside. Ben can take the other 150, which empties
        // what he sees, but not the stake that Ann was promised.
        EXPECT_EQ(War(Ben, "claimStash")["campaign"]["wGold"].Int(), 0);
        const Json claim = End(Ann, outcome)["claim"];
        EXPECT_EQ(claim["rws"]["main"]["v"].Int(), isWon ? 50 : 0);
        // One line checks both outcomes: after a victory the stake is gone, and after a defeat it
        // is back in the stash.
        EXPECT_EQ(Change(Ben)["notes"]["war"]["stash"].Int() >= 50, !isWon);
    }
}

TEST_F(AtWar, GoldAtStakeReturnsWhenARaidIsAbandoned) {
    for (const char* outcome : {"won", "lost"}) {
        // "next" keeps villagers away for six days. Their raids would change the stash during the
        // day that passes here.
        Change(Ben, {{"notes", {{"war", {{"stash", 200}, {"next", Now() + 6 * Day}}}}}});
        FindAnew(Ann);
        Raid(Ann, Ben.UserID);
        const auto stash = [&] { return Ben.Play("fullinfo")["campaign"]["wGold"].Int(); };
        EXPECT_EQ(stash(), 150);
        // After a day the 50 gold goes back, 150 + 50 = 200. If Ann wins after all, she gets her
        // 50 and Ben keeps his 200; if she loses, the usual 100 is added.
        Pass(Day);
        EXPECT_EQ(stash(), 200);
        const bool isWon = std::string(outcome) == "won";
        EXPECT_EQ(End(Ann, outcome)["claim"]["rws"]["main"]["v"].Int(), isWon ? 50 : 0) << "as promised";
        EXPECT_EQ(stash(), isWon ? 200 : 300) << "and what a raid that fails leaves there";
    }
}

TEST_F(AtWar, AClaimOfAnOldSumIsRefusedWithTheNewOne) {
    War(Ann, "find");
    Raid(Ann, Ben.UserID);
    // "c" is the sum the player believes he is claiming. The raid has lowered it from 200 to 150,
    // so the claim is refused and pays nothing. The second one adds 150 to his 500 gold.
    const Json refused = War(Ben, "claimStash", {{"c", "200"}});
    EXPECT_EQ(refused["error"].Text(), "PRICE");
    EXPECT_NE(refused["errortext"].Text().find("150 gold"), std::string::npos) << refused.Print();
    EXPECT_EQ(War(Ben, "claimStash", {{"c", "150"}})["campaign"]["gold"].Int(), 650);
}

TEST_F(AtWar, TheStashIsTakenOnce) {
    const Json campaign = War(Ben, "claimStash")["campaign"];
    // His 500 gold and the 200 from the stash. An empty stash is then refused rather than paid out
    // as zero.
    EXPECT_EQ(campaign["gold"].Int(), 700);
    EXPECT_EQ(campaign["wGold"].Int(), 0);
    EXPECT_EQ(War(Ben, "claimStash")["error"].Text(), "WAR");
}

TEST_F(AtWar, CardsEarnWhileTheyStandInTheKeep) {
    const auto claim = [&] { return War(Ann, "claimDefCardTimer", {{"claimCardID", "511"}}); };
    const auto furnish = [&](const char* cards) {
        return War(Ann, "changeDefenseMods", {{"levelID", "501"}, {"modIDs", cards}});
    };
    BeginWeek();
    const Json earnings = Ann.Play("fullinfo")["campaign"]["wDC"];
    EXPECT_EQ(earnings["t"]["ally"]["r1"]["at"].Int(), Day);
    EXPECT_EQ(earnings["cs"].Size(), 4u);
    Pass(20 * Hour);
    EXPECT_EQ(claim()["error"].Text(), "WAR");
    // The ally 511 leaves after 20 of the 24 hours she needs. The 30 hours without her do not
    // count, so 4 are left when she returns.
    furnish("531,0,521");
    Pass(30 * Hour);
    EXPECT_EQ(claim()["error"].Text(), "WAR") << "its time stands still";
    EXPECT_LE(furnish("531,511,521")["campaign"]["wDC"]["cs"]["511"]["ar"].At(0).Int(), 4 * Hour);
    Pass(4 * Hour);
    const Json claimed = claim()["campaign"];
    EXPECT_EQ(claimed["cards"].Size(), 1u);
    EXPECT_EQ(claimed["wDC"]["cs"]["511"]["cl"].Int(), 1);
    EXPECT_EQ(claim()["error"].Text(), "WAR") << "once a week";
    // By now 54 hours and 7 days have passed since the week began. The second week is more than
    // two days old, long enough for her to have earned again.
    Pass(7 * Day);
    EXPECT_EQ(claim()["campaign"]["cards"].Size(), 1u) << "the new week has begun without her";
    Pass(8 * Day);
    Ann.Play("infoRefresh");
    // Moves exactly to the next week, so the claim asks for earnings of a week that is over. These
    // have gone to the inbox, and the refusal has to say so.
    Pass(Week - Now() % Week);
    const Json late = Ann.Play("war", {{"type", "claimDefCardTimer"}, {"claimCardID", "531"}});
    EXPECT_NE(late["errortext"].Text().find("under \"Rewards\""), std::string::npos) << late.Print();
}

TEST_F(AtWar, EachOfTwoEqualCardsInTheKeepEarns) {
    const auto owned = [&] {
        std::int64_t copies = 0;
        // The first number of a card's entry is how many copies she owns.
        for (const auto& [card, count] : Change(Ann)["cards"].AsMembers()) copies += count.At(0).Int();
        return copies;
    };
    const auto furnish = [&](const char* cards) {
        War(Ann, "changeDefenseMods", {{"levelID", "502"}, {"modIDs", cards}});
    };
    const auto claim = [&] { return War(Ann, "claimDefCardTimer", {{"claimCardID", "511"}}); };
    Change(Ann, {{"cards", {{"502", Json::List({1, 0})}, {"511", Json::List({2, 0})}}}});
    BeginWeek();
    furnish("511,0,0");
    Pass(Day / 2);
    // The second copy comes and goes at once. The first must still need at most 12 hours, so
    // neither its time nor the time needed may be upset by this.
    furnish("511,511,0");
    furnish("511,0,0");
    EXPECT_LE(Ann.Play("fullinfo")["campaign"]["wDC"]["cs"]["511"]["ar"].At(0).Int(), 12 * Hour)
        << "whoever has come for a moment takes nothing along";
    furnish("511,511,0");
    Pass(Day / 2);
    EXPECT_EQ(claim()["error"].Text(), "WAR") << "the second one has just come";
    // The copies have now stood for 30 and 18 hours, 48 together, or a day for each. At the
    // refused claim it was 24 and 12, only 36.
    Pass(Day / 4);
    const std::int64_t before = owned();
    claim();
    EXPECT_EQ(owned() - before, 6) << "3 for each";
}

TEST_F(AtWar, EarningsOfPastWeeksWaitInTheInbox) {
    const auto earned = [&] {
        int cards = 0;
        for (const Json& gift : GiftsOf(Ann, "Earned by the cards in your keep").AsItems())
            for (const Json& reward : gift["rw"].AsItems()) cards += int(reward["n"].Int());
        return cards;
    };
    const auto furnish = [&](const char* cards) {
        return War(Ann, "changeDefenseMods", {{"levelID", "501"}, {"modIDs", cards}});
    };
    BeginWeek();
    const int before = earned();
    furnish("0,511,0");  // each week the keep itself earns 10 cards, and the ally 3
    Pass(3 * Day);
    // This claim takes the ally's 3 cards for the first week, which is why only the keep's 10
    // reach the inbox when that week ends.
    War(Ann, "claimDefCardTimer", {{"claimCardID", "511"}});
    EXPECT_EQ(earned() - before, 0);
    Pass(7 * Day);
    EXPECT_EQ(earned() - before, 10);
    // She has stood for more than a day of the second week without a claim, so her 3 cards are
    // sent when she leaves: 10 + 3 = 13.
    furnish("0,0,0");
    EXPECT_EQ(earned() - before, 13) << "he had earned it when he went";
    Pass(21 * Day);
    // Three more weeks end with no ally in the keep: 13 + 3 * 10 = 43. Asking again must not pay
    // them a second time.
    EXPECT_EQ(earned() - before, 43);
    EXPECT_EQ(earned() - before, 43);
}

TEST_F(AtWar, TheKeepIsDefendedByADeckWithHeroes) {
    EXPECT_EQ(War(Ben, "changeDeck", {{"deckID", "2"}})["campaign"]["wDeck"].Int(), 2);
    EXPECT_EQ(War(Ben, "changeDeck", {{"deckID", "7"}})["error"].Text(), "WAR");
    War(Ann, "find");
    const Json game = Raid(Ann, Ben.UserID);
    EXPECT_NE(game.Print().find("Quick Tansy"), std::string::npos);
}

TEST_F(AtWar, VillagersRaidOneToThreeTimesADay) {
    Train(Ann, 3);
    Pass(3 * Day);
    EXPECT_EQ(Ann.Play("fullinfo")["defenses"]["list"].Size(), 0u) << "war is closed to beginners";
    Train(Ann, 4);
    for (int day = 0; day < 5; ++day) {
        const std::size_t before = Ann.Play("fullinfo")["defenses"]["list"].Size();
        Pass(Day);
        const Json news = Ann.Play("infoRefresh");
        const std::size_t raids = news["defenses"]["list"].Size() - before;
        EXPECT_GE(raids, 1u);
        EXPECT_LE(raids, 3u);
        // Each day the sums are worked out anew from the whole list, so a report that differs from
        // what was booked shows up at once.
        std::int64_t score = 1000, gold = 200;
        for (const Json& raid : news["defenses"]["list"].AsItems()) {
            EXPECT_GE(raid["u"].Int(), FirstVillager);
            EXPECT_NE(raid["un"].Text(), "");
            score += raid["s"].Int();
            gold += raid["g"].Int();
        }
        EXPECT_EQ(news["defenses"]["wScore"].Int(), score);
        EXPECT_EQ(news["defenses"]["wGold"].Int(), gold);
    }
    Pass(300 * Day);
    // Five days bring at most 15 reports, and a long absence adds no more than three, however long
    // it was.
    EXPECT_LE(Ann.Play("fullinfo")["defenses"]["list"].Size(), 18u) << "nothing is left to fetch";
}

TEST_F(AtWar, EachWeekBringsAPrizeForThePlaceInTheRanking) {
    War(Ann, "find");
    Raid(Ann, Ben.UserID);
    End(Ann, "won");
    // The restart comes before the ranking is looked at, so the result of the raid has to outlast
    // it.
    Restart();
    EXPECT_EQ(GiftsOf(Ann, "Weekly war reward").Size(), 0u) << "it is not over";
    EXPECT_GT(Ben.Play("fullinfo")["campaign"]["wRank"].Int(), 0) << "he was raided only";
    for (const std::size_t weeks : {1, 2, 3}) {
        Pass(7 * Day);
        for (Player* player : {&Ann, &Ben})
            EXPECT_EQ(GiftsOf(*player, "Weekly war reward").Size(), weeks) << "each one pays";
    }
    Pass(70 * Day);
    // Three prizes from the loop and ten for the 70 days.
    EXPECT_EQ(GiftsOf(Ben, "Weekly war reward").Size(), 13u) << "also those in which he was away";
}

TEST_F(AtWar, RaidsOnAbsentPlayersCountInTheirWeek) {
    BeginWeek();
    // From here until the last line Ann sends no request; Change reads her profile from outside.
    // It is Ben's request that brings her raids and her prize up to date.
    Change(Ann, {{"notes", {{"war", {{"week", Now() / Week}, {"next", Now() + Day}}}}}});
    const Json before = Change(Ann)["notes"]["war"];
    Pass(7 * Day);
    Ben.Play("infoRefresh");
    const Json war = Change(Ann)["notes"]["war"];
    EXPECT_EQ(war["reports"].Size(), before["reports"].Size() + 3);
    EXPECT_NE(war["score"].Int(), before["score"].Int());
    const Json prize = Change(Ann)["notes"]["debts"].At(0);
    EXPECT_EQ(prize["text"].Text().substr(0, 17), "Weekly war reward");
    EXPECT_EQ(prize["at"].Int() % Week, 0) << "when the week was over";
    Pass(20 * Day);
    Ben.Play("infoRefresh");
    EXPECT_EQ(Ann.Play("fullinfo")["defenses"]["list"].Size(), war["reports"].Size()) << "nothing is left";
}

TEST_F(AtWar, AClockThatWasAheadLeavesNoRaidsInTheFuture) {
    BeginWeek();
    Pass(30 * Day);
    // Ann's request brings Ben's raids up to a time 30 days ahead. Once the clock is back, those
    // reports and the time of his next raid would lie in the future.
    Ann.Play("infoRefresh");  // Ben is away
    Pass(-30 * Day);
    Ben.Play("infoRefresh");
    const Json war = Change(Ben)["notes"]["war"];
    EXPECT_LT(war["next"].Int(), Now() + Day);
    EXPECT_GT(war["reports"].Size(), 0u);
    for (const Json& report : war["reports"].AsItems()) EXPECT_LE(report["t"].Int(), Now() + 5);
}

TEST_F(AtWar, EqualResultsOfTheGauntletShareTheLowerPlace) {
    // The result must carry the number of the current week, counted in whole weeks since time
    // zero.
    const Json best{{"gauntlet", 90'000}, {"gauntletWeek", Now() / (7 * Day)}};
    for (const Player* player : {&Ann, &Ben}) Change(*player, {{"notes", best}});
    const Values list{{"list", "AR8"}, {"r", "0"}, {"uid", Ann.UserID}, {"sid", Ann.SessionID}, {"ts", "1"}};
    const Json ranking = Json::Parse(Ann.Send("rankList", list, Ann.Key).Body);
    // Two players share the best result and both are shown as second, not first. Whoever follows
    // them is at least third, and the prize names place 2 as well.
    EXPECT_EQ(ranking["userRankShow"].Int(), 2);
    for (const std::size_t row : {0, 1}) EXPECT_EQ(ranking["data"].At(row)["rs"].Int(), 2);
    EXPECT_GT(ranking["data"].At(2)["rs"].Int(), 2);
    Pass(7 * Day);
    for (Player* player : {&Ann, &Ben}) EXPECT_EQ(GiftsOf(*player, "The Drowned Arena: place 2.").Size(), 1u);
}

TEST_F(AtWar, AVillagerCanBeRaided) {
    // With this deck nobody defends Ben, so he is not offered, and the first place in the list
    // goes to a villager.
    Change(Ben, {{"notes", {{"keep", {{"deck", 9}}}}}});
    const Json villager = War(Ann, "find")["oppo"]["us"].At(0);
    EXPECT_GE(villager["uid"].Int(), FirstVillager) << "nobody defends Ben";
    EXPECT_GT(villager["x"]["gold"].Int(), 0);
    ASSERT_TRUE(Raid(Ann, villager["uid"].Text()).Has("game"));
    EXPECT_EQ(End(Ann, "won")["campaign"]["wScore"].Int(), 1000 + villager["x"]["win"].Int());
}

}  // namespace
