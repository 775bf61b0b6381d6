/*
 * Drives ServerQuests with JSON sections and checks its counts, claims, completion popups, daily
 * renewal and events. ReadFirst() delivers the full info that has to come before Read() has an
 * effect. Requests land in Connector->Sent, where tests count them, and Answer() supplies the
 * replies. Frames() moves time on, which is what triggers popups, the end of the day and repeated
 * requests.
 */
#include "foundation/device/SaveObject.h"
#include "state/cards/ServerCard.h"
#include "state/quests/ServerQuests.h"
#include "state/upward/GameView.h"
#include "support/ExpectedLog.h"
#include "support/ScriptedServer.h"

namespace {

using Type = ServerQuest::QuestType;

// Stands in for the game's view and records each popup as title and text. A popup counts as
// playing for as long as Done holds its callback.
struct Popups : GameView {
    void ShowQuestCompleted(const std::string& title, const std::string& text,
                            const std::function<void()>& done) override {
        Shown.push_back(title + " " + text);
        Done = done;
    }
    bool IsQuestCompletedPlaying() override { return Done != nullptr; }
    // Empties Done before calling it, because the callback may show the next popup at once and
    // store a new Done, which a later reset would erase. A popup must be playing: calling an empty
    // std::function throws.
    void End() { std::exchange(Done, nullptr)(); }
    std::vector<std::string> Shown{};
    std::function<void()> Done{};
};

class QuestTest : public ScriptedServer {
  protected:
    void SetUp() override {
        ScriptedServer::SetUp();
        // The view is a member of the fixture, so TearDown() has to unregister it before the
        // fixture is destroyed.
        GameView::Use(&View);
        Quests = &engine::Object::Create("quests").Add<ServerQuests>();
        Connect();
    }
    void TearDown() override {
        GameView::Use(nullptr);
        ScriptedServer::TearDown();
    }
    void Read(const std::string& section) { Quests->UpdateFromJSON(engine::Json::Parse(section)); }
    void ReadFirst(const std::string& section) {
        Quests->UpdateFromJSONInitial(engine::Json::Parse(section));
    }
    int Asked(std::string_view page) const {
        return static_cast<int>(std::count_if(Connector->Sent.begin(), Connector->Sent.end(),
                                              [&](const auto& package) { return package->Page == page; }));
    }
    // Counts from the start of the test, since Sent is not cleared here. The expected numbers in
    // the tests below are therefore totals, not requests since the last check.
    int AskedForQuests() const {
        return static_cast<int>(std::count_if(
            Connector->Sent.begin(), Connector->Sent.end(),
            [&](const auto& package) { return package->QueryValues().Get("a") == "questupdate"; }));
    }

    Popups View{};
    ServerQuests* Quests = nullptr;
};

// The quests of a day: 0 counts the others, 1 and 2 are done and claimed, 3 can be claimed, 4 is open. A
// story quest and three achievements follow.
constexpr const char* Day = R"({"dt":3600,"ds":2,"qs":{
    "d":[{"ID":"0","tx":"Do three.","t":3,"co":[0,1],"rw":{"t":"gems","v":5}},
         {"ID":"1","tx":"a","co":[1,1],"a":[7]},
         {"ID":"2","tx":"b","co":[1,1]},
         {"ID":"3","tx":"c","co":[1,1],"cl":1,"rw":{"t":"gold","v":100}},
         {"ID":"4","tx":"d","t":9,"co":[0,1],"a":[8]}],
    "s":[{"ID":"1","tx":"e","co":[0,2],"a":[9]}],
    "a":[{"ID":"1","tx":"f","co":[1,3],"cl":1,"a":[10]},
         {"ID":"2","tx":"g","cat":"gnt","co":[2,3],"cl":2},
         {"ID":"3","tx":"h","cat":"old","co":[1,3],"cl":1}]}})";

TEST_F(QuestTest, WhatCanBeClaimedIsCounted) {
    Read(Day);
    EXPECT_TRUE(Quests->QuestsDaily.empty()) << "before the full info nothing is read";
    ReadFirst(Day);
    // Quests 1 and 2 count. Quest 3 is completed too, but its reward is still unclaimed.
    EXPECT_EQ(Quests->QuestsDaily.Get("0")->Progress, 2);
    EXPECT_EQ(Quests->UnclaimedDaily, 1);
    EXPECT_EQ(Quests->UnclaimedAchievements, 1);
    // The category gnt has its own count, and quest 2 adds one to it although its cl is 2. The
    // category old is left out, so the total is 1 + 1 + 1.
    EXPECT_EQ(Quests->UnclaimedAchievementsGauntlet, 1);
    EXPECT_EQ(Quests->UnclaimedTotal, 3);
    EXPECT_TRUE(Quests->CanClaimDaily);
    // Only open quests mark their areas: 7 belongs to a finished one. The story quest adds 9, but
    // the achievement's 10 is not marked.
    EXPECT_EQ(Quests->MarkDailyAreas, (std::set<int32_t>{8}));
    EXPECT_EQ(Quests->MarkAreas, (std::set<int32_t>{8, 9}));
    EXPECT_EQ(Quests->GetQuest("a", "1")->Type, Type::Achievement);
    EXPECT_FALSE(Quests->GetQuest(Type::Daily, "9"));
}

TEST_F(QuestTest, ListsAfterADamagedOneAreRead) {
    ExpectedLog::AllowExceptions(2);
    // The daily section is a number, one achievement is a bare 7, and the other has text where its
    // completion belongs. None of this may keep the readable achievement from being counted or the
    // event from being read.
    ReadFirst(
        R"({"qs":{"d":5,"a":[7,{"ID":"1","tx":"f","co":"x","cl":1,"a":{"b":1}}]},"ev":[{"ID":"e","n":"x"}]})");
    EXPECT_EQ(Quests->UnclaimedAchievements, 1);
    EXPECT_EQ(Quests->Events.size(), 1u);
}

TEST_F(QuestTest, AClaimCountsAtOnceAndARefusalTakesItBack) {
    ReadFirst(Day);
    std::string heard;
    // Each notification adds two digits, the unclaimed total and the progress of quest 0. The
    // claim gives 2 and 3, the refusal 3 and 2, hence "2332" below.
    Quests->QuestsUpdated.Add([&] {
        heard +=
            std::to_string(Quests->UnclaimedTotal) + std::to_string(Quests->QuestsDaily.Get("0")->Progress);
    });
    const auto quest = Quests->GetQuest(Type::Daily, "3");
    const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
    // The claim takes the reward off the quest at once and keeps it for a rollback. QuestUpdated()
    // then recounts and tells the listeners.
    quest->ClientClaim(*package);
    Quests->QuestUpdated(*quest);
    EXPECT_FALSE(quest->Reward);
    quest->DoRollback();
    // A second rollback must find nothing left to undo.
    quest->DoRollback();
    Quests->QuestUpdated(*quest);
    EXPECT_EQ(heard, "2332");
    EXPECT_EQ(quest->Reward->TextNumberValue, 100);
}

TEST_F(QuestTest, ALateRefusalKeepsWhatTheServerHasToldSince) {
    ReadFirst(Day);
    const auto quest = Quests->GetQuest(Type::Daily, "3");
    quest->ClientClaim(*VanePackage::Make("play", OrderKind::Once));
    // A short entry without a title arrives between claim and refusal. The rollback returns the
    // reward of 100 but must leave the newer progress of 9 alone.
    quest->UpdateFromJSON(engine::Json::Parse(R"({"ID":"3","p":9})"));
    quest->DoRollback();
    EXPECT_EQ(quest->Progress, 9);
    EXPECT_EQ(quest->Reward->TextNumberValue, 100);
    quest->ClientClaim(*VanePackage::Make("play", OrderKind::Once));
    // This entry is complete and brings its own reward, so the rollback must not put the old 100
    // back over the 70.
    quest->UpdateFromJSON(
        engine::Json::Parse(R"({"ID":"3","tx":"Win.","p":9,"co":[0,1],"cl":1,"rw":{"t":"gold","v":70}})"));
    quest->DoRollback();
    EXPECT_EQ(quest->Reward->TextNumberValue, 70);
}

TEST_F(QuestTest, AShortEntryTellsOfProgressOnly) {
    ReadFirst(Day);
    // Without a title the entry changes only what it names, so the target of 9 and the marked area
    // stay. The list uo contains the player's own id, 55, which makes the quest completed for him.
    // The streak stays at 2 because the section has no ds.
    Read(R"({"qs":{"d":[{"ID":"4","p":5,"uo":[55]}]}})");
    const auto quest = Quests->GetQuest(Type::Daily, "4");
    EXPECT_EQ(quest->Progress, 5);
    EXPECT_EQ(quest->ProgressTarget, 9);
    EXPECT_EQ(quest->MarkAreas.size(), 1u);
    EXPECT_TRUE(quest->HasPersonalCompleted());
    EXPECT_EQ(Quests->DailyStreak, 2);
}

// In the first area our server counts a completed quest as completed only when its reward is claimed.
TEST_F(QuestTest, AQuestThatThePlayerHasJustClaimedIsNotAnnounced) {
    ReadFirst(Day);
    Read(R"({"qs":{"d":[{"ID":"4","tx":"d","co":[0,1],"cl":1}]}})");
    Quests->GetQuest(Type::Daily, "4")->ClientClaim(*VanePackage::Make("play", OrderKind::Once));
    // Completions rise from 0 to 1, which would normally bring a popup within these 20 frames. The
    // claim just made has to suppress it.
    Read(R"({"qs":{"d":[{"ID":"4","tx":"d","co":[1,1],"cl":0}]}})");
    Frames(20);
    EXPECT_TRUE(View.Shown.empty());
}

TEST_F(QuestTest, CompletedQuestsPopUpOneAfterAnother) {
    ReadFirst(Day);
    const std::string news = R"({"qs":{"d":[{"ID":"4","tx":"d","co":[1,1],"cl":1}],
                                       "a":[{"ID":"1","tx":"f","co":[2,3],"cl":1}]}})";
    // Quest 4 rises from 0 to 1 and the achievement from 1 to 2. Reading the same news again
    // brings no further rise, so just two popups may follow.
    Read(news);
    Read(news);
    // Popups wait a little: none after 10 frames, the first after 20.
    Frames(10);
    EXPECT_TRUE(View.Shown.empty());
    Frames(10);
    EXPECT_EQ(View.Shown, (std::vector<std::string>{"Quest Completed! d"}));
    // Ending the first popup shows the second from within the callback, without another frame; the
    // second call ends that one.
    View.End();
    View.End();
    EXPECT_EQ(View.Shown.size(), 2u);
    EXPECT_EQ(View.Shown.back(), "Achievement! f");

    Quests->HoldCompletetionPopups = true;
    Read(R"({"qs":{"s":[{"ID":"1","tx":"e","co":[1,2]}]}})");
    Frames(30);
    EXPECT_EQ(View.Shown.size(), 2u);
    // A direct call shows the waiting popup even though the hold was set and 30 frames had passed
    // without it.
    Quests->ShowCompletePopups();
    EXPECT_EQ(View.Shown.size(), 3u);

    Read(R"({"qs":{"a":[{"ID":"1","tx":"f","co":[3,3],"cl":2}]}})");
    View.Done = nullptr;  // the popup has gone with its screen, and calls nothing
    // No callback will ever come for the lost popup. The queue must go by
    // IsQuestCompletedPlaying(), or the fourth popup would wait forever.
    Frames(20);
    EXPECT_EQ(View.Shown.size(), 4u);
}

TEST_F(QuestTest, AQuestThatBeginsAnewIsNotCompleted) {
    ReadFirst(Day);
    // Quest 1 falls from one completion to none. Only a rise is announced.
    Read(R"({"dn":1,"qs":{"d":[{"ID":"1","tx":"new","co":[0,1]}]}})");
    Frames(20);
    EXPECT_TRUE(View.Shown.empty());
}

TEST_F(QuestTest, QuestsOfANewDayStayNewUntilThePlayerHasSeenThem) {
    int renewals = 0;
    Quests->DailyQuestsRenewed.Add([&] { ++renewals; });
    ReadFirst(Day);
    Read(R"({"dn":1,"qs":{"d":[{"ID":"1","tx":"new","co":[0,1]}]}})");
    // Event news, mere progress and even dn 0 must neither clear the mark nor raise the renewal
    // event again.
    for (const char* news : {R"({"ev":[{"ID":"tolls","n":"The Long Toll"}]})",
                             R"({"qs":{"d":[{"ID":"1","p":1}]}})", R"({"dn":0})"}) {
        Read(news);
        EXPECT_TRUE(Quests->DailyRenewed) << news;
    }
    EXPECT_EQ(renewals, 1);
    // Makes a new ServerQuests and reads a section without dn, so the mark it shows afterwards can
    // only come from storage.
    const auto restart = [this] {
        Quests = &engine::Object::Create("quests").Add<ServerQuests>();
        ReadFirst(Day);
    };
    restart();
    EXPECT_TRUE(Quests->DailyRenewed);
    Quests->MarkAsViewed();
    restart();
    EXPECT_FALSE(Quests->DailyRenewed);
}

TEST_F(QuestTest, TheDayEndsAndNewQuestsAreAskedForUntilTheyCome) {
    ReadFirst(Day);
    int updates = 0, renewals = 0;
    Quests->QuestsUpdated.Add([&] { ++updates; });
    Quests->DailyQuestsRenewed.Add([&] { ++renewals; });
    // The day lasts 3600 seconds. After 3000 nothing is asked; the next frame reaches 3700, and
    // the two after it must not send a second request.
    Frames(1, 3000);
    EXPECT_EQ(AskedForQuests(), 0);
    Frames(3, 700);
    EXPECT_EQ(AskedForQuests(), 1);
    EXPECT_TRUE(Quests->QuestsDaily.empty());
    EXPECT_FALSE(Quests->Ready);
    EXPECT_EQ(updates, 1);
    EXPECT_FALSE(Quests->RefreshQuests());

    // Each failure is followed by another request within four seconds, up to five in all. The
    // fifth failure brings no sixth request here.
    for (int attempt = 1; attempt <= 5; ++attempt) {
        Answer("broken");
        Frames(4, 1);
    }
    EXPECT_EQ(AskedForQuests(), 5);
    Read(R"({"qs":{"a":[]}})");  // other news bring no quests of the day
    // About 594 seconds after the last failure it is still quiet; 40 seconds more pass the
    // ten-minute pause, and the sixth request goes out.
    Frames(1, 590);
    EXPECT_EQ(AskedForQuests(), 5);
    Frames(2, 20);
    ASSERT_EQ(AskedForQuests(), 6);
    AnswerWithoutNews();  // a reply without quests counts as a failed request
    Frames(2, 601);
    ASSERT_EQ(AskedForQuests(), 7);
    Answer(R"({"quest":{"dt":86400,"dn":1,"qs":{"d":[{"ID":"5","tx":"new","co":[0,1]}]}}})");
    // The reply brought an end time a day away, so 1202 seconds later nothing more is asked.
    Frames(2, 601);
    EXPECT_EQ(Quests->QuestsDaily.size(), 1u);
    EXPECT_TRUE(Quests->Ready);
    EXPECT_EQ(renewals, 1);
    EXPECT_EQ(AskedForQuests(), 7);
}

TEST_F(QuestTest, QuestsThatDidNotComeAreRequestedAgainAtMostOnceAMinute) {
    ReadFirst(Day);
    Frames(2, 3601);
    const auto fail = [&] {
        for (int attempt = 1; attempt <= 5; ++attempt) {
            Answer("broken");
            Frames(4, 1);
        }
    };
    // Any reply that succeeds shows that the server can be reached again, which lets a failed
    // quest request restart early.
    const auto answerAnythingElse = [&] {
        Network->SessionSend(VanePackage::Make("play", OrderKind::Once));
        AnswerWithoutNews();
        Frames(2);
    };
    fail();
    EXPECT_TRUE(Quests->HasFailed());
    EXPECT_EQ(AskedForQuests(), 5);
    answerAnythingElse();
    EXPECT_EQ(AskedForQuests(), 6);
    EXPECT_FALSE(Quests->HasFailed());
    // The sixth request and four repeats make ten. The next good reply comes less than a minute
    // after the restart and must not cause another; after 60 more seconds the eleventh goes out.
    fail();
    answerAnythingElse();
    EXPECT_EQ(AskedForQuests(), 10) << "it answers everything but that";
    Frames(1, 60);
    EXPECT_EQ(AskedForQuests(), 11);
}

TEST_F(QuestTest, ARequestThatCameTooEarlyIsRepeatedWhenTheDayEnds) {
    const std::string day = R"("qs":{"d":[{"ID":"5","tx":"a","co":[0,1]}]})";
    ReadFirst(R"({"dt":5,)" + day + "}");
    // Seven seconds exceed the five left of the day. The reply again names five, so the request
    // must be repeated after those and not count as settled.
    Frames(7, 1);
    ASSERT_EQ(AskedForQuests(), 1);
    Answer(R"({"quest":{"dt":5,)" + day + "}}");  // by the server's clock the day has not ended
    Frames(7, 1);
    EXPECT_EQ(AskedForQuests(), 2);
}

TEST_F(QuestTest, QuestsWithoutAnEndTimeAreRequestedWithPauses) {
    const std::string day = R"("qs":{"d":[{"ID":"5","tx":"new","co":[0,1]}]})";
    ReadFirst("{" + day + "}");
    Frames();
    for (int asked = 1; asked <= 3; ++asked) {
        ASSERT_EQ(AskedForQuests(), asked);
        Answer(R"({"quest":{)" + day + "}}");
        // Each round lasts 610 seconds, just over the ten-minute pause. During the first 500 the
        // quests stay readable, and the count at the top of the next round proves that one request
        // was made, not one per frame.
        Frames(50, 10);
        EXPECT_EQ(Quests->QuestsDaily.size(), 1u);
        Frames(1, 110);
    }
}

TEST_F(QuestTest, QuestsToClaimStandFirstThenTheOpenOnes) {
    const auto quest = [](const char* title, int completed, bool unclaimed) {
        ServerQuest made;
        made.Title = title;
        made.Completed = completed;
        made.CompletionTiers = 2;
        made.UnclaimedRewards = unclaimed;
        return made;
    };
    // The titles run against the expected order: "z" leads because it has a reward to claim, and
    // the last "a" is behind "b" because it is finished with nothing to claim. Checking both
    // directions makes sure that the sign flips, as sorting needs.
    const ServerQuest inOrder[] = {quest("z", 2, true), quest("a", 1, false), quest("b", 0, false),
                                   quest("a", 2, false)};
    for (size_t i = 0; i < 3; ++i) {
        EXPECT_LT(ServerQuests::CompareForView(inOrder[i], inOrder[i + 1]), 0) << i;
        EXPECT_GT(ServerQuests::CompareForView(inOrder[i + 1], inOrder[i]), 0) << i;
    }
}

// ---- events ----

TEST_F(QuestTest, EventsAreCurrentAnnouncedOrOver) {
    ReadFirst(
        R"({"ev":[{"ID":"9","n":"b","a":1},{"ID":"10","n":"a","a":1},{"ID":"1","n":"c","a":1,"st":4000000000},
                        {"ID":"e3","n":"d"},{"ID":"e2","n":"e"},{"ID":"e1","n":"f","sr":0},{"ID":"e0"}]})");
    EXPECT_EQ(Quests->GetCurrentEvent()->ID, "10");
    EXPECT_FALSE(Quests->Events.Has("e0")) << "a new event needs its name";
    // Marking the same event twice must have no more effect than marking it once.
    Quests->MarkEventViewed("e2");
    Quests->MarkEventViewed("e2");
    ASSERT_EQ(Quests->GetCompletedEvents(true).size(), 1u);
    ASSERT_EQ(Quests->GetCompletedEvents(false).size(), 2u);
    EXPECT_EQ(Quests->GetCompletedEvents(false)[0]->ID, "e2");

    Quests->RefreshFutureEvents();
    Quests->RefreshFutureEvents();
    EXPECT_EQ(Asked("events_future"), 1) << "it is tried until the server answers";
    Answer(
        R"({"ev":[{"ID":"f1","n":"x","dl":-5},{"ID":"f2","n":"y","dl":900},{"ID":"f3","n":"z","dl":300}]})");
    // f1 has a negative time and is passed over; of the other two, 300 comes before 900. Announced
    // events stay out of Events.
    EXPECT_EQ(Quests->FirstFutureEvent->ID, "f3");
    EXPECT_FALSE(Quests->Events.Has("f3"));
    // The earlier request has been answered, so this call may send a new one.
    Quests->RefreshFutureEvents();
    EXPECT_EQ(Asked("events_future"), 2);
}

TEST_F(QuestTest, SeenResultsStaySeenUntilTheEventIsGone) {
    // The record's name ends in the player's id, 55. Reading the events drops e7 from the saved
    // list, since the server no longer sends it, and keeps e3.
    SaveObject record("events55");
    record.SetList("viewed", std::vector<std::string>{"e7", "e3"});
    record.Save();
    ReadFirst(R"({"ev":[{"ID":"e3","n":"d"},{"ID":"e4","n":"d"}]})");
    EXPECT_TRUE(Quests->Events.Get("e3")->Viewed);
    EXPECT_FALSE(Quests->Events.Get("e4")->Viewed);
    EXPECT_EQ(SaveObject::Load("events55")->GetList<std::string>("viewed"), (std::vector<std::string>{"e3"}));
}

TEST_F(QuestTest, AnEventFetchesItsPageAndReportsItsGoals) {
    int heard = 0;
    Quests->EventsUpdated.Add([&] { ++heard; });
    const std::string open =
        R"({"ev":[{"ID":"e1","n":"Hunt","a":1,"r":4,"rs":3,"eo":[{"ID":"g","tx":"Win.","co":[0,1]}]}]})";
    ReadFirst(open);
    Read(open);
    EXPECT_EQ(Asked("events/event_e1"), 1) << "it is tried until the server answers";
    // The page carries only some of the fields; the shown rank of 3 from the list must survive it.
    Answer(R"({"ID":"e1","d":"Hunt them all.","ms":{"100":[{"t":"gold","v":5}]}})");
    EXPECT_EQ(Quests->GetCurrentEvent()->Description, "Hunt them all.");
    EXPECT_EQ(Quests->GetCurrentEvent()->RankShow, 3);
    // One message completes goal g and replaces the goals with h. The popup for g must still come,
    // although g is no longer among the event's goals.
    Read(R"({"ev":[{"ID":"e1","eo":[{"ID":"g","tx":"Win.","co":[1,1]}],
                    "new":{"eo":[{"ID":"h","tx":"Win more.","co":[0,1]}]}}]})");
    Frames(20);
    EXPECT_EQ(View.Shown, (std::vector<std::string>{"Event Goal Completed! Win."}));
    EXPECT_EQ(Quests->Events.Get("e1")->ExtraQuests.size(), 1u);
    EXPECT_TRUE(Quests->Events.Get("e1")->ExtraQuests.Has("h"));
    EXPECT_EQ(heard, 3);
}

}  // namespace
