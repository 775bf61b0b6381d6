/*
 * Checks that quests, achievements and events count deeds properly and pay each reward once, even
 * when days pass or the clock jumps. Some tests use a Quests object directly and hand it the time
 * with each call; the others play through a running server. There, Control writes a player's state
 * into his profile and moves the clock, and the next request of the player shows what the server
 * makes of it. Asking is therefore a step of its own: it can renew the day, pay prizes or use up a
 * notice, so the order of the calls matters. Payment is mostly checked by counting the gifts in
 * the inbox before and after.
 */
#include "Player.h"
#include "state/Quests.h"

namespace {

// A moment 100 seconds after midnight UTC, so 86,300 seconds of the day are left.
constexpr std::int64_t Day = 86400, Morning = 20450 * Day + 100;

struct QuestsOnServer : ServerTest {
    // Does and claims the three quests of the day, but not the reward for all of them.
    static void FinishDay(Quests& quests, std::int64_t now) {
        // The quests differ from day to day, so all five kinds of deeds are counted, which covers
        // whichever three are due. A claim for an unfinished quest would throw.
        for (const char* deed : {"win", "area", "craft", "raid", "potion"}) quests.Count(deed, 5, now);
        for (const char* id : {"1", "2", "3"}) quests.Claim("d", id, now);
    }
};

TEST_F(QuestsOnServer, DailyQuestsAreClaimedOnceAndFinishedDaysMakeAStreak) {
    Quests quests;
    FinishDay(quests, Morning);
    EXPECT_THROW(quests.Claim("d", "1", Morning), Refusal);
    EXPECT_THROW(quests.Claim("d", "9", Morning), Refusal);

    // Goes through the printed text, as saving does, so what follows also checks that claims and
    // the streak survive it.
    quests = Quests(Json::Parse(quests.Save().Print()));
    Json section = quests.Section(Morning);
    EXPECT_EQ(section["dt"].Int(), Day - 100);
    EXPECT_EQ(section["ds"].Int(), 1);
    EXPECT_EQ(section["qs"]["d"].At(0)["cl"].Int(), 1);
    EXPECT_EQ(quests.Claim("d", "0", Morning)["n"].Int(), 1) << "one on the first day";

    EXPECT_EQ(section["dn"].Int(), 0) << "the first day renews nothing";
    section = quests.Section(Morning + Day);
    EXPECT_EQ(section["dn"].Int(), 1);
    // Asking for the section uses up the notice of the new day. That is why the first answer is
    // kept in a variable for the checks that follow.
    EXPECT_EQ(quests.Section(Morning + Day)["dn"].Int(), 0) << "told once";
    EXPECT_EQ(section["ds"].Int(), 1);
    EXPECT_EQ(section["qs"]["d"].Size(), 4u);
    for (const Json& quest : section["qs"]["d"].AsItems()) EXPECT_EQ(quest["p"].Int(), 0);
    FinishDay(quests, Morning + Day);
    // The second finished day makes the streak 2. Nothing is done on the third day, so on the
    // fourth it is 0.
    EXPECT_EQ(quests.Section(Morning + 2 * Day)["ds"].Int(), 2);
    EXPECT_EQ(quests.Section(Morning + 3 * Day)["ds"].Int(), 0);
}

TEST_F(QuestsOnServer, TheQuestsOfADayCountDifferentDeeds) {
    for (const bool mayRaid : {true, false})
        for (int day = 0; day < 7; ++day) {
            // Each deed is tried on a fresh object, and `wanted` counts those that move a quest of
            // the day. It has to be 3 on each of seven days in a row, also when raids are ruled
            // out and another deed must take their place.
            int wanted = 0;
            for (const char* deed : {"win", "area", "craft", "raid", "potion"}) {
                Quests quests;
                quests.MayRaid = mayRaid;
                const Json changed = quests.Count(deed, 1, Morning + day * Day);
                wanted += changed["qs"]["d"].Size() == 1;
                // The deed is compared as a std::string, because comparing the two pointers would
                // say nothing about the text.
                EXPECT_FALSE(!mayRaid && deed == std::string("raid") && changed["qs"].Has("d"));
            }
            EXPECT_EQ(wanted, 3) << day;
        }
}

TEST_F(QuestsOnServer, UnclaimedQuestsArePaidWhenTheDayEnds) {
    Quests quests;
    for (const char* deed : {"win", "area", "craft", "raid", "potion"}) quests.Count(deed, 5, Morning);
    quests.Claim("d", "2", Morning);
    EXPECT_EQ(quests.TakeUnclaimed(Morning).Size(), 0u);
    // One of the three quests was claimed in time. The other two and the reward for all three are
    // left, and they can be taken only once the day is over, and only once.
    const Json rewards = quests.TakeUnclaimed(Morning + Day);
    EXPECT_EQ(rewards.Size(), 3u) << "two, and the one for all of them: " << rewards.Print();
    EXPECT_EQ(quests.TakeUnclaimed(Morning + Day).Size(), 0u);
    EXPECT_EQ(quests.Section(Morning + Day)["ds"].Int(), 1) << "the day counts";
}

TEST_F(QuestsOnServer, AClockThatIsSetBackAndForthChangesNoQuest) {
    Quests quests;
    FinishDay(quests, Morning);
    quests.Count("win", 1, Morning + Day);
    // Without this call the text kept below would contain the notice of the new day, and the later
    // ones would not.
    quests.Section(Morning + Day);  // reports once that the day is new
    const std::string before = quests.Section(Morning + Day).Print();
    // Both moments are 100 seconds after midnight, so the time left in the day is the same too and
    // the whole text can be compared.
    EXPECT_EQ(quests.Section(Morning).Print(), before);
    EXPECT_EQ(quests.Section(Morning + Day).Print(), before);
}

TEST_F(QuestsOnServer, AClockThatWasAMonthAheadLeavesNoLongWaits) {
    const auto pass = [&](std::int64_t seconds) { Control("clock", {{"seconds", seconds}}); };
    Player ann(Running, "tablet");
    ann.SignUp("Ann");
    pass(30 * Day);
    // Everything below is dated by the clock that is a month ahead. After it is set back, a wait
    // of one hour would last 30 days and an hour if the server kept the dates as they are.
    const std::int64_t now = ann.Play("fullinfo")["t"].Int(), later = now + 3600;
    const Json wait{{"until", later}, {"type", "Craft"}, {"made", 301}, {"number", 1}, {"seconds", 3600}};
    Control("profile", {{"uid", ann.UserID},
                        {"heroes", {{"11", {{"wounds", 3}, {"restedAt", later}}}}},
                        {"quests", {{"daily", {{"1", Json::List({1, 1})}}}}},
                        {"notes",
                         {{"rations", {{"war", later}}},
                          {"jobs", {{"0", wait}}},
                          {"helped", {{"101", now}}},
                          {"war", {{"score", 1200}, {"week", now / (7 * Day) + 1}}}}}});
    ann.Play("infoRefresh");
    pass(-30 * Day);
    // Checked once in the running server and once after a restart, so the corrected dates must
    // hold in what was stored as well.
    for (int start = 0; start < 2; ++start) {
        const Json all = ann.Play("fullinfo");
        EXPECT_EQ(all["ini"]["quest"]["qs"]["d"].At(1)["p"].Int(), 0) << "today has its own";
        EXPECT_LE(all["campaign"]["heroes"].At(0)["it"].Int(), 2 * 3600);
        EXPECT_LE(all["ini"]["craft"]["cj"].At(0)["t"].Int(), 2 * 3600);
        EXPECT_GE(all["campaign"]["tr"]["war"]["p"].Int(), 3);
        const Json notes = Control("profile", {{"uid", ann.UserID}})["notes"];
        EXPECT_LE(notes["helped"]["101"].Int(), all["t"].Int()) << "he may help again in half a day";
        Restart();
    }
    // The score was noted for the week after the one a month ahead. The prize must nevertheless
    // come after one week from now and not wait for that date.
    const std::size_t gifts = ann.Play("fullinfo")["campaign"]["rewards"].Size();
    pass(7 * Day);
    EXPECT_GT(ann.Play("fullinfo")["campaign"]["rewards"].Size(), gifts) << "the week has its prize";
}

TEST_F(QuestsOnServer, AClockThatIsSetBackKeepsTheLoginStreak) {
    const auto pass = [&](std::int64_t seconds) { Control("clock", {{"seconds", seconds}}); };
    Player ann(Running, "tablet");
    ann.SignUp("Ann");
    const std::int64_t now = ann.Play("fullinfo")["t"].Int();
    // Moves to the next midnight: if 3600 seconds of the day have passed, by 82,800. So even one
    // second back leads into the day before.
    pass(Day - now % Day);
    for (const std::int64_t seconds : {std::int64_t{1}, Day / 2, 30 * Day}) {
        // Says that the player has already logged in on the day that starts at this midnight, with
        // a streak of 3.
        const Json login{{"day", now / Day + 1}, {"streak", 3}};
        Control("profile", {{"uid", ann.UserID}, {"notes", {{"there", now / 3600 + 15}, {"login", login}}}});
        // One second back and a day forward ends at the last second of the day already noted, so
        // the streak stays 3. After 30 days back, the second login comes a day after the first
        // though 29 days before the noted one, and has to make it 4.
        pass(-seconds);
        ann.Play("fullinfo");
        pass(Day);
        ann.Play("fullinfo");
        EXPECT_EQ(Control("profile", {{"uid", ann.UserID}})["notes"]["login"]["streak"].Int(),
                  seconds == 1 ? 3 : 4)
            << seconds;
        // The moves of a round add up to zero, so each round starts from the same midnight.
        pass(seconds - Day);
    }
}

// A machine with a dead battery shows 1970 until it has got the time from the network.
TEST_F(QuestsOnServer, AClockThatShows1970ForAMomentChangesNothingForAPlayer) {
    Player ann(Running, "tablet");
    ann.SignUp("Ann");
    const Json first = ann.Play("fullinfo");
    // Setting the clock back by this much leaves it at ten minutes past midnight on the first day
    // of 1970. The second move in the loop returns it to exactly `now`.
    const std::int64_t now = first["t"].Int(), back = now - 600;
    const std::string event = first["ini"]["quest"]["ev"].At(0)["ID"].Text();
    Control("profile", {{"uid", ann.UserID},
                        {"cards", {{"531", Json::List({1, 0})}}},
                        {"heroes", {{"11", {{"level", 5}, {"xp", 4000}}}}},
                        {"notes",
                         {{"keep", {{"level", 531}}},
                          {"events", {{event, {{"points", 30}}}}},
                          {"war", {{"score", 1200}, {"stash", 900}, {"week", now / (7 * Day)}}}}}});
    const Json before = ann.Play("fullinfo")["campaign"];
    // The player asks at both ends of the jump, so the server handles his profile once in 1970 and
    // once on the way back, when all the weeks between seem to have passed.
    for (const std::int64_t seconds : {-back, back}) {
        Control("clock", {{"seconds", seconds}});
        ann.Play("fullinfo");
    }
    const Json all = ann.Play("fullinfo"), &after = all["campaign"];
    EXPECT_EQ(all["ini"]["quest"]["ev"].At(0)["sc"].Int(), 30) << "his points of the event";
    for (const char* key : {"heroes", "wScore", "wGold"})
        EXPECT_EQ(after[key].Print(), before[key].Print()) << key;
    EXPECT_LE(after["rewards"].Size(), 53u)
        << "a prize for each week of a year, and what the keep has earned";
    // The amounts are limited as well as the number of gifts, to 1060 each; otherwise one gift
    // could hold the yield of all those years.
    for (const Json& gift : after["rewards"].AsItems())
        for (const Json& reward : gift["rw"].AsItems()) EXPECT_LE(reward["n"].Int(), 53 * 20) << gift.Print();
}

TEST_F(QuestsOnServer, AchievementsPayTierByTier) {
    Quests quests;
    // 60 victories complete two tiers at once. They are claimed one by one under the same number,
    // for 10 and then 20 gems, and a third claim is refused.
    const Json changed = quests.Count("win", 60, Morning);
    const Json& entry = changed["qs"]["a"].At(0);
    EXPECT_EQ(entry["co"].At(0).Int(), 2);
    EXPECT_EQ(entry["cl"].Int(), 2);
    EXPECT_EQ(entry["t"].Int(), 250);
    for (const int gems : {10, 20}) EXPECT_EQ(quests.Claim("a", "1", Morning)["v"].Int(), gems);
    EXPECT_THROW(quests.Claim("a", "1", Morning), Refusal);
    // A deed that no quest asks for reports no change at all.
    EXPECT_TRUE(quests.Count("sleep", 1, Morning).IsNull());
}

TEST_F(QuestsOnServer, QuestsComeWithTheFullInfoAndWithTheirOwnRequest) {
    Player ann(Running, "tablet");
    ann.SignUp("Ann");
    const Json asked = ann.Play("questupdate")["quest"];
    EXPECT_GT(asked["dt"].Int(), 0);
    // The three quests of the day and the entry for finishing all of them.
    EXPECT_EQ(asked["qs"]["d"].Size(), 4u);
    EXPECT_EQ(ann.Play("fullinfo")["ini"]["quest"]["qs"]["a"].Size(), asked["qs"]["a"].Size());
}

TEST_F(QuestsOnServer, AClaimPaysOnceAndReturnsTheQuestsNewState) {
    Player ann(Running, "tablet");
    ann.SignUp("Ann");
    // Writes the counts of achievements straight into the profile, which saves playing the
    // battles.
    const auto hasDone = [&](const Json& deeds) {
        Control("profile", {{"uid", ann.UserID}, {"quests", {{"lasting", deeds}}}});
    };
    const auto claim = [&](const char* id) {
        return ann.Play("quest", {{"action", "claim"}, {"t", "a"}, {"id", id}});
    };
    ann.Play("fullinfo");
    hasDone(Json::Parse(R"({"1":[10,0],"2":[5,0],"4":[5,0]})"));
    const std::int64_t gems = ann.Play("fullinfo")["campaign"]["gold2"].Int();
    const Json won = claim("1");
    EXPECT_EQ(won["campaign"]["gold2"].Int(), gems + 10);
    EXPECT_EQ(won["qUpd"]["qs"]["a"].At(0)["cl"].Int(), 0);
    // The refusal has to come from the server's record, as the client sends exactly the same
    // request as before.
    EXPECT_TRUE(claim("1").Has("error"));
    EXPECT_EQ(claim("2")["packItems"].Size(), 3u);
    const Json card = claim("4");
    EXPECT_EQ(card["campaign"]["cards"].Size(), 1u);
    EXPECT_FALSE(card["qUpd"]["qs"]["a"].At(0)["rw"]["d"].IsNull()) << "the next one is shown";
}

TEST_F(QuestsOnServer, AnEventPaysItsPrizesOnceWhenItIsOver) {
    Player ann(Running, "tablet"), ben(Running, "phone");
    ann.SignUp("Ann");
    ben.SignUp("Ben");
    // Asks the server anew each time, so that the answer fits the clock after each move.
    const auto events = [&] { return ann.Play("questupdate")["quest"]["ev"]; };
    const auto advance = [&](std::int64_t seconds) { Control("clock", {{"seconds", seconds}}); };
    // Moves the clock to the first minute of an event.
    const Json coming = Json::Parse(Running->Answer({"GET", "/data/events_future.json", "", "", ""}).Body);
    // The reply tells in how many seconds the next event begins; a minute more makes sure that it
    // is running.
    advance(coming["ev"].At(0)["dl"].Int() + 60);
    const std::string id = events().At(0)["ID"].Text();
    EXPECT_EQ(events().At(0)["a"].Int(), 1);
    EXPECT_FALSE(events().At(0).Has("r")) << "he has done nothing yet";
    const Json done = Json::Parse(R"({"counts":{"win":3},"points":1000})");
    Control("profile", {{"uid", ann.UserID}, {"notes", {{"events", {{id, done}}}}}});
    EXPECT_EQ(events().At(0)["rs"].Int(), 1);
    // Seven hours later the event is over but still first in the list, now with its final ranking.
    advance(7 * 3600);
    const Json over = events().At(0);
    EXPECT_EQ(over["a"].Int(), 0);
    EXPECT_EQ(over["urw"].Int(), 1);
    EXPECT_EQ(over["tr"].At(0)["un"].Text(), "Ann");
    // Ben took no part and asks for the event by its ID; he must see the same ranking as Ann.
    const Json looked = ben.Play("infoRefresh", {{"evs", id}})["qUpd"]["ev"].At(0);
    EXPECT_EQ(looked["a"].Int(1), 0);
    EXPECT_EQ(looked["tr"].Print(), over["tr"].Print()) << "he has its page open";
    const std::size_t gifts = ann.Play("fullinfo")["campaign"]["rewards"].Size();
    EXPECT_EQ(gifts, 4u) << "three milestones and the place";
    // The next event is running by now. Ann's inbox must not have grown, although the old event is
    // told to her once more.
    advance(3600);
    EXPECT_EQ(events().Size(), 2u) << "beside the next event he hears once more how it ended";
    EXPECT_EQ(ann.Play("fullinfo")["campaign"]["rewards"].Size(), gifts);
}

TEST_F(QuestsOnServer, EqualPointsOfAnEventShareThePlaceAndItsPrize) {
    Player ann(Running, "tablet"), ben(Running, "phone");
    ann.SignUp("Ann");
    ben.SignUp("Ben");
    const Json coming = Json::Parse(Running->Answer({"GET", "/data/events_future.json", "", "", ""}).Body);
    Control("clock", {{"seconds", coming["ev"].At(0)["dl"].Int() + 60}});
    const auto event = [](Player& player) { return player.Play("questupdate")["quest"]["ev"].At(0); };
    const std::string id = event(ann)["ID"].Text();
    for (const Player* player : {&ann, &ben})
        Control("profile", {{"uid", player->UserID}, {"notes", {{"events", {{id, {{"points", 1000}}}}}}}});
    // The ranking is a page of its own, while Play always asks for "play", so the request is put
    // together here and signed with her key.
    const Values first{{"list", id}, {"r", "0"}, {"uid", ann.UserID}, {"sid", ann.SessionID}, {"ts", "1"}};
    const Json list = Json::Parse(ann.Send("rankList", first, ann.Key).Body)["data"];
    // With equal points, a ranking by order alone would give 1 and 2. Both have to be first,
    // during the event and in the prizes after it.
    for (std::size_t row = 0; row < 2; ++row) EXPECT_EQ(list.At(row)["rs"].Int(), 1) << list.Print();
    for (Player* player : {&ann, &ben}) EXPECT_EQ(event(*player)["rs"].Int(), 1);

    Control("clock", {{"seconds", 7 * 3600}});
    for (Player* player : {&ann, &ben}) {
        EXPECT_EQ(event(*player)["rs"].Int(), 1);
        EXPECT_NE(player->Play("fullinfo")["campaign"]["rewards"].Print().find("place 1."),
                  std::string::npos);
    }
}

TEST_F(QuestsOnServer, EventsPayPlayersWhoComeBackWeeksLater) {
    constexpr int Points = 150;
    Player ann(Running, "tablet"), ben(Running, "phone");
    ann.SignUp("Ann");
    ben.SignUp("Ben");
    const Json coming = Json::Parse(Running->Answer({"GET", "/data/events_future.json", "", "", ""}).Body);
    const std::int64_t next = coming["ev"].At(0)["dl"].Int() + 60;
    Control("clock", {{"seconds", next}});
    // Events follow each other every 8 hours, so moving the clock by that much at the end of a
    // round leads to the first minute of the next one.
    for (int event = 0; event < 2; ++event) {
        const std::string id = ann.Play("questupdate")["quest"]["ev"].At(0)["ID"].Text();
        for (const Player* player : {&ann, &ben})
            Control("profile",
                    {{"uid", player->UserID}, {"notes", {{"events", {{id, {{"points", Points}}}}}}}});
        Control("clock", {{"seconds", 8 * 3600}});
    }
    // Ben starts his client after the two events. Then the server gets no request for 30 days.
    ben.Play("fullinfo");
    // What is owed must come from the stored data, because the new server knows nothing of the old
    // one's memory.
    Restart();
    Control("clock", {{"seconds", 30 * Day}});
    const auto gifts = [](Player& player) {
        std::string texts;
        for (const Json& gift : player.Play("fullinfo")["campaign"]["rewards"].AsItems())
            texts += gift["t"].Text().substr(gift["t"].Text().find(": ") + 2) + " ";
        return texts;
    };
    for (Player* player : {&ann, &ben}) {
        const std::string paid = gifts(*player);
        std::size_t places = 0;
        for (std::size_t at = paid.find("place"); at != std::string::npos; at = paid.find("place", at + 1))
            ++places;
        // One place for each of the two events. Asking again has to give the same texts, so a
        // second visit pays nothing more.
        EXPECT_EQ(places, 2u) << paid;
        EXPECT_EQ(gifts(*player), paid);
    }
}

}  // namespace
