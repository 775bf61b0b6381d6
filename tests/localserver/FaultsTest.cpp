/*
 * Checks what becomes of a request whose reply is lost, late or replaced, or which comes twice or
 * too late, and how the server starts with a damaged world or none. Ann sends letters to Ben under
 * numbers that the test chooses, and the count before and after shows whether an order took
 * effect. Control orders set up a fault or move the server's clock, so they come before the
 * request that is to meet them.
 */
#include "Player.h"

namespace {

class FaultsTest : public ServerTest {
  protected:
    // The members below are set up before this body runs, so Ben has signed up before Ann.
    FaultsTest() {
        Ann.SignUp("Ann");
        Ann.Play("messages", {{"type", "get"}});
    }
    // The server knows a repeated order by its netID: until the client loads the game anew, the
    // same number means the same order.
    Json Write(const std::string& number) {
        return Ann.Play("messages", {{"type", "send"}, {"ruid", Ben}, {"txt", "hello"}, {"netID", number}});
    }
    std::int64_t Written() { return Ann.Play("messages", {{"type", "get"}})["umsg"]["c"].At(0).Int(); }
    // Asks with the user's ID alone, without session or signature. The number goes into the query
    // as it is, so a caller can append parameters to it, such as "&age=1".
    std::string Retry(const std::string& number) {
        return Running->Answer({"GET", "/retry.php", "userID=" + Ann.UserID + "&netID=" + number, "", ""})
            .Body;
    }

    Player Ann{Running, "ann's phone"};
    std::string Ben = [this] {
        Player ben{Running, "ben's phone"};
        ben.SignUp("Ben");
        return ben.UserID;
    }();
};

TEST_F(FaultsTest, AMissedReplyIsKeptAndARepetitionTakesEffectOnce) {
    const auto before = Written();
    // The order is carried out and only its reply is dropped, so the letter counts although Ann
    // has not heard of it.
    Control("fault", {{"a", "messages"}, {"do", "drop"}, {"carriedOut", 1}});
    Write("7");
    EXPECT_EQ(Json::Parse(Retry("7"))["umsg"]["action"].Text(), "send");
    EXPECT_EQ(Write("7")["umsg"]["action"].Text(), "send");
    EXPECT_EQ(Written(), before + 1);

    EXPECT_EQ(Retry("8"), "0");
}

// A client that had no connection for long still learns whether its order was carried out.
TEST_F(FaultsTest, RepliesToTheLastTenOrdersAreKeptForLong) {
    // Five characters tell the answers apart: a kept reply is cut to its beginning, while "never"
    // and "0" stay whole.
    const auto ask = [&](const std::string& number, int age) {
        return Retry(number + "&age=" + std::to_string(age)).substr(0, 5);
    };
    // The server can say "never" only about a time in which it was running. After both steps it
    // has run for 1700 seconds, which covers an age of 700 but not one of 5000.
    Control("clock", {{"seconds", 1000}});
    Write("7");
    Control("clock", {{"seconds", 700}});
    EXPECT_EQ(ask("7", 700), R"({"ums)");
    EXPECT_EQ(ask("8", 700), "never");
    EXPECT_EQ(ask("9", 5000), "0") << "this server has not run for so long";
    // Ten newer orders push out number 7, which is 700 seconds old. From then on "never" is
    // certain only for younger orders, so 699 still gets it.
    for (int i = 0; i < 10; ++i) Write("other" + std::to_string(i));
    EXPECT_EQ(ask("7", 700), "0") << "forgotten";
    EXPECT_EQ(ask("8", 699), "never");
}

TEST_F(FaultsTest, AnOrderThatWasReportedAsUnknownIsNeverCarriedOut) {
    const auto before = Written();
    EXPECT_EQ(Retry("8"), "0");
    EXPECT_EQ(Write("8").Print(), "0");
    EXPECT_EQ(Written(), before) << "it has come after all";
    // Loading the game frees the numbers of orders that were carried out, but not those of void
    // ones.
    Ann.Play("fullinfo");
    Write("8");
    EXPECT_EQ(Written(), before);
    Write("9");
    EXPECT_EQ(Written(), before + 1);
}

// If the server is asked for the reply to an order that it does not know, it will never carry that order out.
// Anybody can ask without a session, so this holds for 100 unknown orders at most.
TEST_F(FaultsTest, AStrangersQuestionsVoidAHundredOrdersAtMost) {
    Write("7");
    // Numbers 100 to 199 use up the limit. Number 8 is then no longer made void, so the answer is
    // "0" instead of "never", and the order can still be carried out.
    for (int invented = 100; invented < 200; ++invented) EXPECT_EQ(Retry(std::to_string(invented)), "0");
    EXPECT_EQ(Retry("8&age=1"), "0");
    EXPECT_TRUE(Write("8").Has("umsg"));
    EXPECT_EQ(Retry("7").substr(0, 5), R"({"ums)");
    Control("clock", {{"seconds", 100}});
    EXPECT_EQ(Retry("9"), "0");
}

TEST_F(FaultsTest, AnOrderSignedFourSecondsBeforeALoadIsNotCarriedOut) {
    const auto send = [&](const char* action, int time, const Values& more = {}) {
        Values values{{"a", action}, {"uid", Ann.UserID}, {"sid", Ann.SessionID}};
        values.insert(values.end(), more.begin(), more.end());
        values.emplace_back("ts", std::to_string(time));
        return Json::Parse(Ann.Send("play", values, Ann.Key).Body);
    };
    int number = 0;
    const auto isDone = [&](int time) {
        // Each letter has a number of its own, or the second would pass for a repetition of the
        // first.
        const Values letter{
            {"type", "send"}, {"ruid", Ben}, {"txt", "hello"}, {"netID", "late" + std::to_string(++number)}};
        return send("messages", time, letter).Has("umsg");
    };
    for (const char* load : {"fullinfo", "gamedata"}) {
        send(load, 500);
        // The load was signed at 500: 496 is four seconds earlier and too old, 497 is three
        // seconds earlier and passes.
        for (const auto& [time, done] : {std::pair{470, false}, {496, false}, {497, true}, {520, true}})
            EXPECT_EQ(isDone(time), done) << load << " " << time;
        send(load, 490);  // the device's clock was set back
        // The latest load counts, not the highest time: 491 would be too old after the load at
        // 500, but it comes after 490.
        EXPECT_TRUE(isDone(491));
    }
}

TEST_F(FaultsTest, AFaultCanHitEveryThirdRequestOnly) {
    Control("fault", {{"a", "questupdate"}, {"do", "drop"}, {"every", 3}, {"times", 2}});
    std::string lost;
    for (int i = 0; i < 9; ++i) {
        const Values values{{"a", "questupdate"}, {"uid", Ann.UserID}, {"sid", Ann.SessionID}};
        lost += Ann.Send("play", values, Ann.Key).IsDropped ? "x" : "-";
    }
    // The third and the sixth request are lost. The ninth would be next, but only two hits were
    // ordered.
    EXPECT_EQ(lost, "--x--x---");
}

// The device's clock is years behind, which the server knows from the login.
TEST_F(FaultsTest, AnOldRequestCannotBeSentAgain) {
    const auto ask = [&](const std::string& time) {
        const Values values{{"a", "questupdate"}, {"uid", Ann.UserID}, {"sid", Ann.SessionID}, {"ts", time}};
        return Json::Parse(Ann.Send("play", values, Ann.Key).Body)["error"].Text();
    };
    // Measured from the first request, the second is 31 seconds earlier and passes, while the
    // third is 101 seconds earlier and is refused.
    for (const auto& [time, error] : {std::pair{"1", ""}, {"-30", ""}, {"-100", "SESSION"}})
        EXPECT_EQ(ask(time), error);
    // The limit has to outlast a restart, or old requests would pass again after it.
    Restart();
    EXPECT_EQ(ask("-100"), "SESSION");
    EXPECT_EQ(ask("1"), "");
}

TEST_F(FaultsTest, TheJournalShortensLongReports) {
    const std::string form = "msg=" + std::string(1'000'000, 'a') + "&other=" + std::string(1'000'000, 'b');
    Running->Answer({"POST", "/logError.php", "v=1.0", "", form});
    const Json report = Control("journal")["errors"].At(0);
    EXPECT_TRUE(report["msg"].Text().starts_with("aaa"));
    EXPECT_LT(report.Print().size(), 100'000u);
}

TEST_F(FaultsTest, ControlOrdersNeedTheWordFromTheDataFolder) {
    const HttpRequest order{"POST", "/control/profile", "", "", R"({"uid":)" + Ann.UserID + R"(,"gems":9})"};
    EXPECT_EQ(Running->Answer(order).Status, 403);
    EXPECT_EQ(std::filesystem::status(Folder / "control").permissions(),
              std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
}

TEST_F(FaultsTest, AMistakeInAWorldFileStopsTheServerAndNamesItsLine) {
    const std::filesystem::path whole = World;
    World = Folder / "world";
    for (const auto& file : std::filesystem::directory_iterator(whole)) {
        if (file.path().extension() != ".json") continue;
        const std::string name = file.path().filename();
        // Every round begins with a fresh copy, so only one file has a mistake.
        std::filesystem::remove_all(World);
        std::filesystem::copy(whole, World, std::filesystem::copy_options::recursive);
        std::string text = *ReadFile(World / name);
        const std::size_t comma = text.find(",\n");
        const auto line = std::count(text.begin(), text.begin() + std::ptrdiff_t(comma), '\n') + 2;
        WriteFile(World / name, text.erase(comma, 1));
        try {
            Restart();
            ADD_FAILURE() << name;
        } catch (const std::runtime_error& fault) {
            EXPECT_NE(std::string(fault.what()).find(name + ":" + std::to_string(line)), std::string::npos)
                << fault.what();
        }
    }
}

TEST_F(FaultsTest, AServerWithoutAWorldHasNoEventsAndNoClans) {
    Settings bare;
    bare.Data = Folder / "bare";
    std::filesystem::create_directory(bare.Data);
    // This server takes the place of the fixture's. It has an empty folder and does not know Ann,
    // so she signs up again.
    Running = std::make_unique<Server>(bare);
    Ann.SignUp("Ann");
    EXPECT_EQ(Running->Answer({"GET", "/data/events_future.json", "", "", ""}).Body, R"({"ev":[]})");
    EXPECT_EQ(Ann.Play("fullinfo")["ini"]["quest"]["ev"].Print(), "[]");
    EXPECT_EQ(Ann.Play("clan", {{"type", "create"}, {"cname", "The Owls"}})["errortext"].Text(),
              "This server has no clans.");
}

TEST_F(FaultsTest, ARestartedClientMayUseAnOrdersNumberAgain) {
    const auto before = Written();
    Write("3");
    // Without this load, the second letter would count as a repetition of the first, and only one
    // would be written.
    Ann.Play("fullinfo");
    Write("3");
    EXPECT_EQ(Written(), before + 2);
}

TEST_F(FaultsTest, AFaultHitsAsManyRepliesAsOrdered) {
    Control("fault",
            {{"a", "questupdate"}, {"times", 2}, {"do", "error"}, {"code", "RESYNC"}, {"text", "again"}});
    // A request with another action passes and uses up none of the two hits.
    EXPECT_FALSE(Ann.Play("storeupdate").Has("error"));
    EXPECT_EQ(Ann.Play("questupdate")["error"].Text(), "RESYNC");
    EXPECT_EQ(Ann.Play("questupdate")["errortext"].Text(), "again");
    EXPECT_FALSE(Ann.Play("questupdate").Has("error"));

    Control("fault", {{"do", "status"}, {"status", 503}});
    EXPECT_EQ(Ann.Ask("questupdate").Status, 503);
    Control("fault", {{"do", "body"}});
    EXPECT_TRUE(Ann.Play("questupdate").IsNull());
    Control("fault", {{"do", "late"}, {"seconds", 1.5}});
    EXPECT_EQ(Ann.Ask("questupdate").Late, 1.5);
    Control("fault", {{"do", "add"}, {"values", {{"debugLatency", 30}}}});
    EXPECT_EQ(Ann.Play("questupdate")["debugLatency"].Int(), 30);
}

TEST_F(FaultsTest, ALostRequestIsNotCarriedOut) {
    const auto before = Written();
    // Without "times" the fault hits a single request. The letter takes it, so the count right
    // after gets through.
    Control("fault", {{"a", "messages"}, {"do", "lost"}});
    EXPECT_FALSE(Ann.Ask("questupdate").IsLost);
    const Values letter{{"type", "send"}, {"ruid", Ben}, {"txt", "hello"}, {"netID", "7"}};
    EXPECT_TRUE(Ann.Ask("messages", letter).IsLost);
    EXPECT_EQ(Written(), before);
    // The first letter was not carried out, so the same number is no repetition here.
    EXPECT_FALSE(Ann.Ask("messages", letter).IsLost);
    EXPECT_EQ(Written(), before + 1);
}

TEST_F(FaultsTest, MaintenanceIsAnnouncedAndThenClosesTheGame) {
    const auto start = Ann.Play("questupdate")["t"].Int() + 3600;
    Control("maintenance", {{"textpre", "soon"}, {"text", "closed"}, {"statuschangetime", start}});
    EXPECT_FALSE(Ann.Play("questupdate").Has("serverstatus"));
    const HttpRequest status{"GET", "/status/live/serverstatus.json", "", "", ""};
    EXPECT_EQ(Json::Parse(Running->Answer(status).Body)["textpre"].Text(), "soon");
    // The start lay 3600 seconds ahead, and until then only the status file told of it. One second
    // after it, the replies of the game do too.
    Control("clock", {{"seconds", 3601}});
    EXPECT_EQ(Ann.Play("questupdate")["text"].Text(), "closed");
    EXPECT_GT(Ann.Play("questupdate")["t"].Int(), start);
    Control("maintenance");
    EXPECT_FALSE(Ann.Play("questupdate").Has("serverstatus"));
    EXPECT_EQ(Json::Parse(Running->Answer(status).Body)["serverstatus"].Int(), 1);
}

}  // namespace
