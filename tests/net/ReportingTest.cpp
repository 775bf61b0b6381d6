/*
 * Checks error reports, request logs, milestones, maintenance notices and lost replies by sending
 * real requests to a test server. A test scripts the reply of a page, sends a package or calls a
 * component, runs frames until the expected requests or callbacks have come, and then looks at
 * what the server was asked. Some maintenance tests put the scripted connector back in place,
 * because there the exact text and moment of a reply matter. Fake platform services write what
 * they hear into a string of the test, so they are installed at its start and withdrawn before
 * that string ends.
 */
#include "engine/core/Clock.h"
#include "engine/core/Untold.h"
#include "engine/data/Preferences.h"
#include "engine/device/Reporting.h"
#include "engine/device/SignIn.h"
#include "net/connector/VaneConnectorHTTP.h"
#include "net/connector/VaneConnectorWS.h"
#include "net/reporting/AttributionManager.h"
#include "net/reporting/ErrorReporter.h"
#include "net/reporting/VQFaceBook.h"
#include "net/reporting/VaneNetworkLog.h"
#include "net/status/ScreenWatch.h"
#include "net/status/VaneServerStatus.h"
#include "support/ExpectedLog.h"
#include "support/ScriptedServer.h"
#include "support/TestServer.h"
#include "support/Until.h"

#include <fmt/format.h>

namespace {

// A signed-in player, and real requests to a test server.
class ReportingTest : public ScriptedServer {
  protected:
    void SetUp() override {
        ScriptedServer::SetUp();
        engine::Object& object = engine::Object::Create("Http");
        Http = &object.Add<VaneConnectorHTTP>();
        // The address and the connector are set before Connect, so that whatever the session sends
        // from then on goes to the test server.
        VaneConnector::OverrideAddress = Server.Url("");
        Network->Connector = Http;
        Connect();
    }
    void TearDown() override {
        // The address is static and outlives the fixture. Left in place, it would send the
        // requests of a later test to a server that is gone.
        VaneConnector::OverrideAddress.clear();
        ScriptedServer::TearDown();
    }
    // Runs frames so short that the client's clock does not run ahead of the server's delays.
    template <class Condition>
    static bool Until(Condition condition) {
        // The leading colons reach the free function, which this member would otherwise hide.
        // Tests that wait for time-outs or pauses call the free one directly, because there the
        // client's clock has to move on.
        return ::Until(condition, 0.001);
    }
    // The server's status, with a banner for announcements and a wall while the server is down.
    VaneServerStatus& AddStatus() {
        Banner = &engine::Object::Create("Banner");
        Wall = &engine::Object::Create("Wall");
        // The wall begins hidden, so a test that finds it active knows that the status has raised
        // it.
        Wall->SetActive(false);
        auto& status = engine::Object::Create("Status").Add<VaneServerStatus>();
        status.PanelPreMessage = Banner;
        status.PanelServerDown = Wall;
        return status;
    }
    // Compares only the beginning of the target, so the query behind the page's name does not
    // matter. For the same reason "page1" would also count requests for "page10". The result is a
    // copy that later requests do not change.
    std::vector<ServedRequest> Asked(const std::string& page) const {
        std::vector<ServedRequest> asked;
        for (const ServedRequest& request : Server.Requests())
            if (request.Target.starts_with("/" + page)) asked.push_back(request);
        return asked;
    }

    TestServer Server{};
    VaneConnectorHTTP* Http = nullptr;
    // Both are null until AddStatus has made them, so a test may look at them only after calling
    // it.
    engine::Object *Banner = nullptr, *Wall = nullptr;
};

TEST_F(ReportingTest, AnExceptionIsReportedOnceUntilAnotherComes) {
    engine::Object::Create("Errors").Add<ErrorReporter>();
    Network->Send(VanePackage::Make("play", OrderKind::Once), {});
    Frames();
    ExpectedLog::AllowExceptions(4);
    // The first three texts are equal and give one report. The fourth differs and gives another,
    // which makes two requests out of four exceptions.
    for (const char* text : {"the roof leaks", "the roof leaks", "the roof leaks", "password=owl&x=1"})
        engine::LogException(engine::Fault(text));
    EXPECT_TRUE(Until([&] { return Asked("logError.php").size() == 2; }));
    // The wait ends as soon as two reports are there. These frames give a surplus third one the
    // time to show itself before the count is taken again.
    Frames(5);
    const auto reports = Asked("logError.php");
    ASSERT_EQ(reports.size(), 2u);
    EXPECT_EQ(reports[0].Target, "/logError.php?v=1.0&uid=55");
    // The second report belongs to the text with the password, whose value must not appear in what
    // is sent.
    EXPECT_EQ(reports[1].Body.find("owl"), std::string::npos);
}

// A sign-in service that can fail in two ways: it is unavailable at first, and once Available is
// set it declines. It calls done inside SignIn, so the answer is there before the call returns.
struct Refusing : engine::SignInService {
    bool Available = false;
    bool IsAvailable() const override { return Available; }
    void MakeAvailable(std::function<void(bool)>) override {}
    void SignIn(const std::string&, std::function<void(const Answer&)> done) override {
        done({.ErrorCode = 16, .ErrorText = "declined"});
    }
    std::string PlayerName() const override { return {}; }
    void SignOut() override {}
};

TEST_F(ReportingTest, FailedPlatformSignInsAreReportedWithTheirReason) {
    engine::Object::Create("Errors").Add<ErrorReporter>();
    auto given = std::make_unique<Refusing>();
    // The reference is taken before the pointer is handed over, because the test has to change
    // Available later. It must not be used once the service has been replaced.
    Refusing& service = *given;
    engine::SignInService::Use(std::move(given));
    Network->SignIn.StartRegisterToService();
    // The comma runs further frames before each look at the server, since the short frames of
    // Until hardly move the client's clock.
    ASSERT_TRUE(Until([&] { return Frames(), Asked("logError.php").size() == 1; }));
    service.Available = true;
    Network->SignIn.StartRegisterToService();
    ASSERT_TRUE(Until([&] { return Frames(), Asked("logError.php").size() == 2; }));
    engine::SignInService::Use(nullptr);
    const auto reports = Asked("logError.php");
    // The first attempt failed because the service was unavailable, the second with the text that
    // Refusing gives. Each report has to carry its own reason.
    EXPECT_NE(reports[0].Body.find("Unavailable"), std::string::npos) << reports[0].Body;
    EXPECT_NE(reports[1].Body.find("declined"), std::string::npos) << reports[1].Body;
}

TEST_F(ReportingTest, RecordsOfRequestsSurviveUntilTheyHaveArrived) {
    engine::Object& object = engine::Object::Create("Log");
    auto* log = &object.Add<VaneNetworkLog>();
    const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
    package->AddValue("a", "deck");
    package->AddValue("password", "owl");
    package->AddError("TOC");
    log->LogLevelUser = 3;
    // The two records differ in level: 1 lies below LogLevelUser and 3 just reaches it.
    log->AddResult(1, *package, true, 0);  // below the level that is kept
    log->AddResult(3, *package, false, 0);
    // The component goes away before anything was sent. The record has to be found again by the
    // new component below, so it cannot live in the object alone.
    engine::Destroy(object);
    Frames();

    log = &engine::Object::Create("Log").Add<VaneNetworkLog>();
    // The first report gets no reply at all, so the client cannot know whether it arrived and has
    // to keep the record.
    Server.Answer("/logStats.php", {.Dropped = true});
    const int32_t user = std::exchange(Network->UserID, -1);  // failures before the sign-in are reported, too
    log->ProcessLogs(true);
    Network->UserID = user;
    ASSERT_TRUE(Until([&] { return Asked("logStats.php").size() == 1; }));
    // A status of 500 is still a reply. It is enough for the record to count as delivered, as the
    // emptied store at the end shows.
    Server.Answer("/logStats.php", {.Status = 500});
    ASSERT_TRUE(Until([&] {
        log->ProcessLogs(true);  // sends nothing while the first report is on its way
        return Asked("logStats.php").size() == 2;
    }));
    // Index 1 is the repeated report. It must hold the same values as the lost one, with the
    // password's value left out.
    const std::string body = Asked("logStats.php")[1].Body;
    EXPECT_NE(body.find("deck"), std::string::npos) << body;
    EXPECT_NE(body.find("TOC"), std::string::npos);
    EXPECT_EQ(body.find("owl"), std::string::npos);
    // The store is emptied when the reply has been handled, which is later than the moment at
    // which the server saw the request. Hence another wait.
    EXPECT_TRUE(Until([&] { return engine::DevicePreferences().GetString("netlog_main").empty(); }));
}

// Writes down the name of each event, followed by a space, and ignores its values. It holds a
// reference, so the string must live longer than the service.
struct Counted : engine::ReportingService {
    explicit Counted(std::string& told) : Told(told) {}
    std::string& Told;
    void Initialise(const std::string&) override {}
    void Event(const std::string& name, const Values&) override { Told += name + " "; }
};

TEST_F(ReportingTest, MilestonesAreToldOnce) {
    std::string told;
    engine::Reporting::UseAttribution(std::make_unique<Counted>(told));
    auto& manager = engine::Object::Create("Attribution").Add<AttributionManager>();
    // This progress comes before the manager is enabled, has its key and is started. The expected
    // text must hold no trace of it.
    manager.Event_Progress(9);
    manager.EnableAttribution = true;
    manager.AttributionKey = "key";
    manager.OnStarted();
    // The second 3 repeats a milestone and the 4 comes after the 5, so four calls give two events.
    for (const int progress : {3, 3, 5, 4}) manager.Event_Progress(progress);
    // Sixteen starts give an event at the fifth and at the tenth. The fifteenth adds none.
    for (int i = 0; i < 16; ++i) manager.Event_VideoWatchStart();
    EXPECT_EQ(told, "level_achieved_3 level_achieved_5 start_rewarded5 start_rewarded10 ");
    engine::Reporting::UseAttribution(nullptr);
}

// Writes an event as its name, then "/key=value" for each value, then a space: "b" with k set to 2
// becomes "b/k=2 ". It says that it is initialised but that nobody is signed in, and events are
// expected all the same.
struct Friends : engine::SocialNetworkService {
    explicit Friends(std::string& told) : Told(told) {}
    std::string& Told;
    void Initialise(const std::string&) override {}
    void Event(const std::string& name, const Values& values) override {
        Told += name;
        for (const auto& [key, value] : values) Told += "/" + key + "=" + value;
        Told += " ";
    }
    bool IsInitialised() const override { return true; }
    bool IsSignedIn() const override { return false; }
    std::string AccessToken() const override { return {}; }
    void SignIn(std::function<void(bool, const std::string&)>) override {}
    void SignOut() override {}
};

TEST_F(ReportingTest, TheSocialNetworkGetsTheEventsThatTheServerLists) {
    std::string told;
    engine::Reporting::UseSocial(std::make_unique<Friends>(told));
    // A plain list holds names. "completedTutorial" is translated into an event with two values,
    // while "x" has no translation and passes through as it is.
    VQFaceBook::LogEvents(engine::Json::Parse(R"(["completedTutorial","x"])"));
    // Here each entry is an object with its name in "ev" and its values in "ps". The name "k" is
    // given twice and the later value wins, so k=2 is expected.
    VQFaceBook::LogEvents2(
        engine::Json::Parse(R"([{"ev":"a"},{"ev":"b","ps":[{"n":"k","v":"1"},{"n":"k","v":"2"}]}])"));
    EXPECT_EQ(told, "tutorial_completion/content_id=1/success=1 x a b/k=2 ");
    engine::Reporting::UseSocial(nullptr);
}

TEST_F(ReportingTest, AMaintenanceIsAnnouncedStopsRequestsAndEnds) {
    const auto read = [](const std::string& status) {
        VaneServerStatus::Instance->ReadServerStatus(engine::Json::Parse(status));
        Frames();
    };
    AddStatus();
    Frames();
    // Ticks since the Unix epoch are divided down to whole seconds, the unit in which
    // statuschangetime is given.
    const int64_t now = (engine::Clock::UtcNow() - engine::Clock::UnixEpoch) / engine::Clock::TicksPerSecond;
    const auto announced = [&](int seconds) {
        return R"({"serverstatus":0,"textpre":"Soon","statuschangetime":)" + std::to_string(now + seconds) +
               "}";
    };
    read(announced(60));
    EXPECT_TRUE(Banner->IsActive());
    EXPECT_TRUE(ServerWatcher::Instance().ServerAvailable());
    // One frame of 61 s passes the announced moment, which was 60 s away. The banner must give way
    // to the wall, and requests stop.
    Frames(1, 61);
    Frames();
    EXPECT_FALSE(Banner->IsActive());
    EXPECT_TRUE(Wall->IsActive());
    EXPECT_FALSE(ServerWatcher::Instance().ServerAvailable());
    // Once the server is down, an announcement for a later time does not open the game again.
    read(announced(9000));
    EXPECT_TRUE(Wall->IsActive());

    // A request made during the maintenance has to give its lock back. Otherwise the key "deck"
    // would stay taken and block later requests that use it.
    const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
    package->SyncLockKey = "deck";
    Network->SessionSend(package);
    Frames();
    EXPECT_FALSE(VanePackage::IsSyncLocked("deck"));
    ExpectedLog::AllowExceptions(1);  // the main scene has components that are not in this program
    Server.Answer("/play.php", {.Body = "{}"});
    bool isTold = false;
    // Stands for an edit that has not been sent yet. The first call finds the flag false and sends
    // the request; further calls find it true and send nothing.
    engine::Untold::Keep(*VaneServerStatus::Instance, [&] {
        if (!std::exchange(isTold, true)) Network->SessionSend(VanePackage::Make("play", OrderKind::Once));
    });
    VaneServerStatus::Instance->ReadServerStatus(engine::Json::Parse(R"({"serverstatus":1})"));
    EXPECT_TRUE(Until([] { return !VaneNetwork::Instance; })) << "the game begins anew";
    // The count of one also shows that the request made during the maintenance did not reach the
    // server.
    EXPECT_EQ(Asked("play.php").size(), 1u) << "what he was editing is saved before";
}

TEST_F(ReportingTest, AnUnreadableStatusDoesNotCloseTheGame) {
    AddStatus();
    // Status 0 is the one that closes the game. None of these values is a 0, and none may be
    // turned into one when it is read as a number.
    for (const char* value : {"null", "[]", "{}", "\"\"", "\"soon\""}) {
        const std::string page = R"({"serverstatus":)" + std::string(value) + "}";
        VaneServerStatus::Instance->ReadServerStatus(engine::Json::Parse(page));
        // The same text comes a second time as the reply to a request, because a status can reach
        // the client in either way. The request must still succeed.
        Server.Answer("/play.php", {.Body = page});
        bool isAnswered = false;
        const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
        package->CallbackSuccess = [&](VanePackage&) { isAnswered = true; };
        Network->SessionSend(package);
        EXPECT_TRUE(Until([&] { return isAnswered; })) << value;
        EXPECT_FALSE(Wall->IsActive()) << value;
    }
    VaneServerStatus::Instance->ReadServerStatus(engine::Json::Parse("{}"));
    EXPECT_FALSE(Wall->IsActive());
}

TEST_F(ReportingTest, AReplyWithoutItsTimeAnnouncesAMaintenanceByThisDevicesClock) {
    const VaneServerStatus& status = AddStatus();
    // From here on the test itself gives the replies, with Answer.
    Network->Connector = Connector;
    const auto ask = [&](const char* change) {
        Network->SessionSend(VanePackage::Make("play", OrderKind::Once));
        Answer(fmt::format(R"({{"ok":1,"serverstatus":0,"textpre":"Soon"{}}})", change));
        Frames();
    };
    // The time lies decades ahead, so the banner is shown and the server still counts as
    // available.
    ask(R"(,"statuschangetime":4000000000)");
    EXPECT_TRUE(Banner->IsActive());
    EXPECT_TRUE(status.ServerAvailable());
    // Status 0 without a time of change takes effect at once.
    ask("");
    EXPECT_FALSE(status.ServerAvailable());
}

TEST_F(ReportingTest, AReplyAnnouncesAMaintenanceByTheServersClock) {
    const VaneServerStatus& status = AddStatus();
    Network->Connector = Connector;
    int answered = 0;
    const auto ask = [&](int now) {  // the server's clock and this device's are years apart
        const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
        package->CallbackSuccess = [&](VanePackage&) { ++answered; };
        Network->SessionSend(package);
        Answer(fmt::format(R"({{"t":{},"ok":1,"serverstatus":0,"textpre":"Soon","statuschangetime":5000}})",
                           now));
        Frames();
    };
    // By the server's clock the change is 1000 s away. By this device's clock second 5000 passed
    // in 1970, so a comparison with it would close the game immediately.
    ask(4000);
    EXPECT_TRUE(Banner->IsActive());
    VaneServerStatus::Instance->HidePreMessage();
    // The second reply repeats the same announcement. It must not bring back a banner that the
    // player has closed.
    ask(4010);
    EXPECT_FALSE(Banner->IsActive()) << "he has closed it";
    EXPECT_EQ(answered, 2);
    EXPECT_TRUE(status.ServerAvailable());
    // The server's time has reached the time of change. This reply closes the game and is not
    // passed on as a success, so the count stays at 2.
    ask(5000);
    EXPECT_FALSE(status.ServerAvailable());
    EXPECT_EQ(answered, 2);
}

TEST_F(ReportingTest, AFastClockDoesNotCloseTheGameBeforeTheMaintenance) {
    VaneServerStatus& status = AddStatus();
    // The server's clock is set an hour behind this device's. The change comes 600 s later by the
    // server's clock, which is already 3000 s in the past by the device's.
    const int64_t now =
        (engine::Clock::UtcNow() - engine::Clock::UnixEpoch) / engine::Clock::TicksPerSecond - 3600;
    Network->Connector = Connector;
    Network->SessionSend(VanePackage::Make("play", OrderKind::Once));
    Answer(fmt::format(R"({{"t":{}}})", now));
    status.ReadServerStatus(engine::Json::Parse(
        fmt::format(R"({{"serverstatus":0,"textpre":"Soon","statuschangetime":{}}})", now + 600)));
    Frames();
    EXPECT_TRUE(Banner->IsActive());
    EXPECT_TRUE(ServerWatcher::Instance().ServerAvailable());
    // Two frames of 301 s make 602 s, just past the 600 s that were announced.
    Frames(2, 301);
    EXPECT_FALSE(ServerWatcher::Instance().ServerAvailable());
}

TEST_F(ReportingTest, AnAnnouncementShowsOnItsScreensUntilItIsClosed) {
    VaneServerStatus& status = AddStatus();
    struct Screen : engine::Component {};
    auto& menu = engine::Object::Create("Menu").Add<Screen>();
    auto& shop = engine::Object::Create("Shop").Add<Screen>();
    auto& battle = engine::Object::Create("Battle").Add<Screen>();
    // The menu shows the banner without a limit and the shop for a limited time. The battle is in
    // neither list and must not show it.
    status.ScreensShowAlways = {menu.Host()};
    status.ScreensShowTimed = {shop.Host()};
    Frames();
    const auto announce = [&](const std::string& text) {
        const int64_t now =
            (engine::Clock::UtcNow() - engine::Clock::UnixEpoch) / engine::Clock::TicksPerSecond;
        status.ReadServerStatus(engine::Json::Parse(R"({"serverstatus":0,"textpre":")" + text +
                                                    R"(","statuschangetime":)" + std::to_string(now + 9000) +
                                                    "}"));
    };
    // Tells the watch which screen is open, lets one frame of the given length pass and then looks
    // at the banner. The seconds add up from call to call.
    const auto shows = [&](Screen& screen, double seconds) {
        ScreenWatch::Tell(&screen);
        Frames(1, seconds);
        return Banner->IsActive();
    };
    // An announcement without a text has nothing to show, even on the menu.
    announce("");
    EXPECT_FALSE(shows(menu, 1));
    announce("Soon");
    EXPECT_TRUE(shows(menu, 100));
    // After 19 s the shop still shows the banner; 21 s later its time is over. The menu shows it
    // again afterwards, since the limit belongs to the shop.
    EXPECT_TRUE(shows(shop, 19));
    EXPECT_FALSE(shows(shop, 21));
    EXPECT_TRUE(shows(menu, 1));
    EXPECT_FALSE(shows(battle, 1));
    EXPECT_TRUE(shows(menu, 1));
    // Closing hides the banner for about ten minutes. After 599 s the menu is still without it; 2
    // s more pass in the battle, and then the menu shows it again.
    status.HidePreMessage();
    EXPECT_FALSE(shows(menu, 599));
    EXPECT_FALSE(shows(battle, 2));
    EXPECT_TRUE(shows(menu, 1));
    // The screens end with this test, so the watch is told that none is open.
    ScreenWatch::Tell(nullptr);
}

TEST_F(ReportingTest, APlayerIsToldWhyARequestFailed) {
    const ScriptedReply late{.Headers = {{"X-Late", "14"}}}, dropped{.Dropped = true}, none{.Body = "0"};
    const ScriptedReply stored{.Body = R"({"error":"E1","errortext":"stored"})"};
    // Fault is the error's code and text as the player's side gets them, ForStatistics the first
    // entry of the package's errors, and Replays the number of times the stored reply is asked
    // for.
    struct Case {
        ScriptedReply Reply{}, Stored{};  // Stored: the reply of the page "retry"
        const char *Fault = "", *ForStatistics = "";
        size_t Replays = 0;
    };
    int number = 0;
    // A 404 is final and asks for no stored reply. Other failures ask for it: a usable one ends
    // the matter after one question, while a failing one is asked for twice. So 500 with a stored
    // "E1" gives "E1 stored" after one question, and 500 twice gives "WWW Server error" after two.
    for (const Case& c : std::initializer_list<Case>{
             {{.Status = 404, .Reason = "Not Found"}, stored, "WWW 404:Not Found"},
             {{.Status = 503}, {.Status = 503}, "WWW Connection error", "CERR503", 2},
             {{.Status = 500}, {.Status = 500}, "WWW Server error", "CERR500", 2},
             {{.Body = "Welcome!"}, {.Body = ""}, "JSON Response syntax invalid.", "JSON", 2},
             {dropped, dropped, "WWW No response received.", "", 2},
             {late, late, "WWW Connection timeout", "TO", 2},
             {late, none, "WWW No response received.", "NONC", 1},
             {late, stored, "E1 stored", "", 1},
             {dropped, stored, "E1 stored", "", 1},
             {{.Body = R"({"a":1,"b":)", .HalfBody = true}, stored, "E1 stored", "", 1},
             {{.Body = "{"}, stored, "E1 stored", "", 1},
             {{.Status = 500}, stored, "E1 stored", "", 1},
         }) {
        // Each round has a page of its own, so the check for exactly one request needs no count
        // from before. The page "retry" is shared, which is why its count is taken as a
        // difference.
        const std::string page = "page" + std::to_string(++number);
        Server.Answer("/" + page + ".php", c.Reply);
        Server.Answer("/retry.php", c.Stored);
        const size_t replays = Asked("retry.php").size();
        const PackagePointer package = VanePackage::Make(page, OrderKind::Step);
        std::string fault;
        package->CallbackError = [&](VanePackage& p) { fault = p.ErrorCode + " " + p.ErrorText; };
        Network->SessionSend(package);
        EXPECT_TRUE(::Until([&] { return !fault.empty(); })) << c.Fault;
        EXPECT_EQ(fault, c.Fault);
        EXPECT_EQ(package->GetErrors().empty() ? "" : *package->GetErrors().begin(), c.ForStatistics);
        EXPECT_EQ(Asked("retry.php").size() - replays, c.Replays) << c.Fault;
        // Whatever happens, the order itself is sent once. Repeating a step could carry it out
        // twice.
        EXPECT_EQ(Asked(page).size(), 1u) << c.Fault;
    }
}

TEST_F(ReportingTest, ABrokenConnectionHasTimeToComeBackBeforeTheStoredReplyIsAskedFor) {
    Server.Answer("/play.php", {.Dropped = true});
    Server.Answer("/retry.php", {.Dropped = true});
    const PackagePointer package = VanePackage::Make("play", OrderKind::Words);
    int unknown = 0;
    package->CallbackUnknown = [&](VanePackage&) { ++unknown; };
    const double start = engine::Clock::UnscaledTime();
    Http->ResyncErrors = 1;
    Network->SessionSend(package);
    // The first question may not come earlier than 0.5 s after the order was sent, the second not
    // earlier than 2.5 s. Both are lower limits, measured from one start.
    for (const auto& [question, seconds] : {std::pair(1u, 0.5), {2u, 2.5}}) {
        ASSERT_TRUE(::Until([&, wanted = question] { return Asked("retry.php").size() == wanted; }));
        EXPECT_GE(engine::Clock::UnscaledTime() - start, seconds);
    }
    EXPECT_TRUE(::Until([&] { return unknown == 1; })) << "and no error of the player's";
}

// The next payment is not sent before this one has ended.
TEST_F(ReportingTest, APaymentWhoseReplyIsLostEndsWithin45Seconds) {
    struct Case {
        ScriptedReply Stored{};
        const char* End = "";
    };
    // A readable stored reply is a success, even an empty object, which gives "got " without a
    // number. The word "never" means refused. Everything else, such as "0", a failure or silence,
    // leaves the outcome unknown.
    for (const Case& c : std::initializer_list<Case>{{{.Body = R"({"cards":5})"}, "got 5"},
                                                     {{.Body = "never"}, "refused"},
                                                     {{.Body = "0"}, "unknown"},
                                                     {{.Body = "{}"}, "got "},
                                                     {{.Status = 500}, "unknown"},
                                                     {{.Dropped = true}, "unknown"}}) {
        Server.Answer("/play.php", {.Dropped = true});
        Server.Answer("/retry.php", c.Stored);
        const PackagePointer package = VanePackage::Make("play", OrderKind::Payment);
        std::string became;
        package->CallbackSuccess = [&](VanePackage& reply) {
            became = "got " + reply.ResponseJSON["cards"].TextOr("");
        };
        package->CallbackError = [&](VanePackage& failed) {
            // Both outcomes arrive as errors. IsLostOrder separates a payment that may have been
            // carried out from one that was not.
            became = failed.IsLostOrder() ? "unknown" : "refused";
        };
        const double start = engine::Clock::UnscaledTime();
        // The rounds share one page, so earlier requests have to be subtracted.
        const size_t before = Asked("play.php").size();
        Network->SessionSend(package);
        EXPECT_TRUE(::Until([&] { return !became.empty(); }, 0.02));
        EXPECT_EQ(became, c.End);
        EXPECT_LT(engine::Clock::UnscaledTime(), start + 45);
        EXPECT_EQ(Asked("play.php").size(), before + 1) << "nothing is paid twice";
    }
}

TEST_F(ReportingTest, ALostOrderCountsAsNeverDoneOnlyIfTheServerSaysSo) {
    // This package is not sent. Its query is built by hand, and then the connector is asked about
    // it.
    const PackagePointer package = VanePackage::Make("play", OrderKind::Payment);
    package->MakeQuery("");
    std::string story;
    // Neither "0" nor a real reply may run the callback, so the story has to consist of the last
    // word alone.
    for (const std::string stored : {"0", R"({"cards":5})", "never"}) {
        Server.Answer("/retry.php", {.Body = stored});
        const size_t asked = Asked("retry.php").size();
        Http->AskIfNeverDone(*package, [&] { story += stored; });
        EXPECT_TRUE(Until([&] { return Asked("retry.php").size() > asked; }));
        Frames(3);
    }
    EXPECT_TRUE(Until([&] { return story == "never"; })) << story;
}

// A request for a stored reply is not signed: only the number protects the reply.
TEST(StoredReplies, HaveRandomNumbers) {
    std::set<std::string> names;
    for (int i = 0; i < 100; ++i) {
        const PackagePointer package = VanePackage::Make("play", OrderKind::Payment);
        const std::string first = package->MakeQuery("");
        EXPECT_NE(first.find("netID=" + package->NetCode), std::string::npos);
        // Reading the number and writing it again must give the same text. A leading zero or
        // trailing letters would be lost on the way, and a number too large for int would make
        // stoi throw.
        EXPECT_EQ(package->NetCode, std::to_string(std::stoi(package->NetCode))) << "a number of 32 bits";
        // The insertion reports false if the number has been drawn before.
        EXPECT_TRUE(names.insert(package->NetCode).second);
        package->MakeQuery("");
        EXPECT_TRUE(names.contains(package->NetCode)) << "sent again it is the same request";
    }
}

TEST_F(ReportingTest, EachPackageOverASocketEndsWithAReplyOrAnError) {
    VaneConnectorWS::Port = Server.Port();
    auto& socket = engine::Object::Create("Socket").Add<VaneConnectorWS>();
    std::string story;
    // Sends a package whose end is added to the story, and returns its number so that the server
    // can name it in the reply.
    const auto ask = [&] {
        const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
        package->CallbackSuccess = [&](VanePackage& reply) {
            story += reply.ResponseJSON["say"].TextOr("?");
        };
        package->CallbackError = [&](VanePackage& reply) { story += reply.ErrorCode; };
        socket.Send(package);
        return package->PackageNumber;
    };
    const int first = ask(), second = ask();
    const PackagePointer cancelled = VanePackage::Make("play", OrderKind::Once);
    socket.Send(cancelled);
    cancelled->CancelRequest();  // before the socket is open
    ASSERT_TRUE(Until([&] { return Server.Texts().size() >= 2; }));
    // The replies come in the wrong order, and 999 belongs to no request. The story "ba" shows
    // that rpID decides who gets a reply and that the stray one is dropped.
    for (const int number : {second, first, 999})
        Server.SendText("{\"rpID\":" + std::to_string(number) + ",\"say\":\"" +
                        (number == first ? "a" : "b") + "\"}");
    ASSERT_TRUE(Until([&] { return story == "ba"; }));
    // Still two texts: the package that was cancelled early did not leave when the socket opened.
    EXPECT_EQ(Server.Texts().size(), 2u);
    ask();
    ASSERT_TRUE(Until([&] { return Server.Texts().size() == 3; }));
    // The third request is waiting when the connection breaks. It must end with the error "WWW"
    // and not wait on.
    Server.BreakConnections();
    EXPECT_TRUE(Until([&] { return story == "baWWW"; })) << story;
}

}  // namespace
