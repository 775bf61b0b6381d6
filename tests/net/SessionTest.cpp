/*
 * Checks how a session queues, signs, repeats and ends its requests, without any network. The
 * scripted connector collects the packages in Sent, and the test answers them by their index with
 * texts of its own. LogIn hands the session its keys, Ask sends a package and notes its end in
 * Story, and Boxes records what the player would see. Waiting is done with Frames, which moves the
 * clock by a chosen time. Resetting the world and calling Make again plays a restart of the game,
 * after which only what was stored is left. The last tests check server addresses and the masking
 * of secrets and need no session.
 */
#include "engine/authored/Loader.h"
#include "engine/core/World.h"
#include "engine/net/HttpClient.h"
#include "foundation/config/ClientBaseConfig.h"
#include "foundation/scene/BattleAbove.h"
#include "foundation/text/Util.h"
#include "foundation/time/Timer.h"
#include "net/boxes/NetBoxes.h"
#include "net/connector/VaneConnectorHTTP.h"
#include "net/connector/VaneLogger.h"
#include "net/package/Secrets.h"
#include "net/session/VaneNetwork.h"
#include "support/ExpectedLog.h"
#include "support/ScriptedServer.h"

#include <gtest/gtest.h>

namespace {

using engine::Object;
using engine::World;

// Stands in for the message boxes. It shows nothing, notes titles and texts, and leaves the
// answers to the test.
struct Boxes : NetBoxes {
    std::vector<std::string> Shown{};
    std::vector<Question> Asked{};
    std::function<void(bool)> Answer{};  // takes the player's answer to the last message
    // The number of loading boxes that are open. The function returned by ShowLoading takes one
    // away again, so 0 means that each box was closed and a negative number that one was closed
    // twice.
    int Covers = 0;
    std::function<void()> ShowLoading(const std::string& text) override {
        Shown.push_back("loading: " + text);
        ++Covers;
        return [this] { --Covers; };
    }
    void ShowMessage(const Message& message) override {
        Shown.push_back(message.Title + ": " + message.Text);
        Answer = message.Done;
    }
    void Ask(const Question& question) override { Asked.push_back(question); }
};

class SessionTest : public testing::Test {
  protected:
    void SetUp() override {
        VaneNetwork::UsedBehaviour = LoginBehaviourType::autoLogin;
        NetBoxes::Use(&Shown);
        Make();
    }
    void TearDown() override {
        // The boxes belong to this fixture, so they are withdrawn before the rest is taken down.
        NetBoxes::Use(nullptr);
        World::Instance().Reset();
    }
    void Make() {
        Object& object = Object::Create("Network");
        // The object stays inactive until the connector is assigned, so that the network is not
        // switched on without one.
        object.SetActive(false);
        Network = &object.Add<VaneNetwork>();
        Connector = &object.Add<ScriptedConnector>();
        Network->Connector = Connector;
        object.SetActive(true);
    }
    // Fills in a session as if the player had signed in. This sends no request of its own, so the
    // first package of a test has index 0 in Sent.
    void LogIn() {
        Network->UserID = 7;
        Network->SharedID = "ab12";
        Network->SharedKey = "00ff";
        Network->SetupConnection();
    }
    static void Frames(int count = 3, double seconds = 0.1) {
        for (int i = 0; i < count; ++i) World::Instance().Frame(seconds);
    }
    // Sends a package and returns it. A success adds the page and "+ " to the story, an error the
    // page and "! ". A package that ends without either leaves no trace there.
    PackagePointer Ask(std::string page, std::string lock = {}, OrderKind kind = OrderKind::Once) {
        auto package = VanePackage::Make(std::move(page), kind);
        package->SyncLockKey = std::move(lock);
        package->CallbackSuccess = [this](VanePackage& p) { Story += p.Page + "+ "; };
        package->CallbackError = [this](VanePackage& p) { Story += p.Page + "! "; };
        Network->SessionSend(package);
        return package;
    }
    VaneNetwork* Network = nullptr;
    ScriptedConnector* Connector = nullptr;
    Boxes Shown{};
    std::string Story{};
};

TEST_F(SessionTest, QueriesAreSignedAsTheyAreSent) {
    // The time is part of what is signed, so it has to be fixed for the expected hash to hold.
    engine::Clock::Reset(engine::Clock::UnixEpoch + 1700000000 * engine::Clock::TicksPerSecond);
    auto package = VanePackage::Make("play", OrderKind::Once);
    package->AddValue("a", "chat");
    package->AddValue("text", "Hé, 50% (ok)!");
    package->AddValue("uid", 1000);
    package->AddValue("sid", "ab12");
    package->AddValue("v", "1.0");
    package->AddValue("a", "chat");
    package->SharedKey = "00ff";
    // The value "a" was added twice but stands in the query once, at its first place. A space
    // becomes "+", the letter é its two UTF-8 bytes in lower-case hex, and brackets stay as they
    // are.
    EXPECT_EQ(package->MakeQuery("p?"),
              "p?a=chat&text=H%c3%a9%2c+50%25+(ok)%21&uid=1000&sid=ab12&v=1.0&ts=1700000000&h="
              "ff6db685b38c56d666b5954b0049d991");
    // The object starts after 32 characters, as many as the hash above has.
    EXPECT_EQ(package->MakeJSON().substr(32, 12), R"({"a":"chat",)");
    package->SharedKey.clear();
    // Without a key there is nothing to sign with, and the query has no "h".
    EXPECT_EQ(package->MakeQuery("").find("&h="), std::string::npos);
}

TEST_F(SessionTest, AChainOfActionsTravelsInOneRequest) {
    struct : BattleAbove {
        int32_t GameID() const override { return 12; }
    } battle;
    // The first chain gives 0 as its game, so the number 12 comes from the battle. The second
    // gives 5 and needs no battle.
    BattleAbove::Use(&battle);
    auto package = VanePackage::Make("play", OrderKind::Once);
    package->AddActions({{{"t", "move"}, {"x", "3"}}, {{"t", "end"}}}, 0);
    BattleAbove::Use(nullptr);
    // Each value's name carries the index of its action, as in A0t and A1t, and aCount says how
    // many actions there are. An empty chain still sends its count of 0.
    EXPECT_EQ(package->MakeBaseQuery(), "gameid=12&A0t=move&A0x=3&A1t=end&aCount=2");
    package = VanePackage::Make("play", OrderKind::Once);
    package->AddActions({}, 5);
    EXPECT_EQ(package->MakeBaseQuery(), "gameid=5&aCount=0");
}

TEST_F(SessionTest, TheTimeZoneIsToldWithoutDaylightSaving) {
    // The zone belongs to the whole process, so the old one is kept and put back at the end.
    const std::string before = getenv("TZ") ? getenv("TZ") : "";
    // Summer time falls in July in the first zone and in January in the second. With both days,
    // each zone is tested once with it and once without.
    for (const int64_t day : {1767225600, 1782864000})  // the first of January and of July
        for (const auto& [zone, name, offset] :
             {std::tuple("CET-1CEST", "CET", "3600"), {"NZST-12NZDT,M9.5.0,M4.1.0/3", "NZST", "43200"}}) {
            setenv("TZ", zone, 1);
            tzset();
            engine::Clock::Reset(engine::Clock::UnixEpoch + day * engine::Clock::TicksPerSecond);
            auto package = VanePackage::Make("register", OrderKind::Once);
            package->AddTimeZone();
            EXPECT_EQ(package->QueryValues().Get("tzID"), name) << day;
            EXPECT_EQ(package->QueryValues().Get("tzOffset"), offset) << day;
        }
    if (before.empty())
        unsetenv("TZ");
    else
        setenv("TZ", before.c_str(), 1);
    tzset();
}

TEST_F(SessionTest, RequestsThatWaitedForTheSessionLeaveOneByOne) {
    // There is no session yet, so both requests wait.
    Ask("a");
    Ask("b");
    EXPECT_TRUE(Connector->Sent.empty());
    LogIn();
    Ask("c");
    // The request "c" came after the sign-in but joins the queue behind "b". Until "a" is
    // answered, nothing else may leave.
    ASSERT_EQ(Connector->Sent.size(), 1u);
    EXPECT_EQ(Connector->Sent[0]->Page, "a");
    Connector->AnswerWithoutNews(0);
    EXPECT_EQ(Connector->Sent.size(), 2u);
    // An error also ends a request, so it must let the next one in the queue go.
    Connector->Answer(1, R"({"error":"E1"})");
    Connector->AnswerWithoutNews(2);
    EXPECT_EQ(Story, "a+ b! c+ ");
    Ask("d");
    Ask("e");
    // "e" does not wait for the answer to "d": only a queue sends in turn.
    EXPECT_EQ(Connector->Sent.size(), 5u);
    EXPECT_EQ(Connector->Sent[4]->QueryValues().Get("sid"), "ab12");
}

TEST_F(SessionTest, ALockedKeyBlocksASecondRequestAndIsFreeAfterEveryEnd) {
    LogIn();
    Ask("a", "deck");
    // The key is taken by "a". This request is not sent and calls neither callback; it only leaves
    // a line in the log.
    Ask("b", "deck");
    EXPECT_EQ(Connector->Sent.size(), 1u);
    EXPECT_TRUE(ExpectedLog::Has("Sync locked (deck)"));
    // A maintenance ends the request without success or error, but the lock has to be released all
    // the same.
    Connector->Answer(0, R"({"serverstatus":0})");
    EXPECT_FALSE(VanePackage::IsSyncLocked("deck"));
    EXPECT_EQ(Story, "");

    Ask("c", "deck", OrderKind::Question);
    Object& owner = Object::Create("owner");
    // The package belongs to an object that is switched off before the answer comes. Its callbacks
    // stay silent, yet its lock must go.
    Connector->Sent[1]->OnlyFor(owner);
    owner.SetActive(false);
    Connector->Answer(1, "broken");
    EXPECT_FALSE(VanePackage::IsSyncLocked("deck"));

    Ask("d", "deck");
    // Here the whole network is destroyed while "d" is still under way. The locks are static, so a
    // forgotten one would outlast it.
    engine::Destroy(Network->Host());
    Frames();
    EXPECT_FALSE(VanePackage::IsSyncLocked("deck"));
    EXPECT_EQ(Story, "");
}

// A gateway may send a status page in place of the answer of a server that has just started again.
TEST_F(SessionTest, AStatusPageIsNoAnswer) {
    LogIn();
    Ask("a");
    // The page has neither news nor an error. For an ordinary order that is a failure.
    Connector->Answer(0, R"({"serverstatus":1})");
    EXPECT_EQ(Story, "a! ");
    const PackagePointer needed = Ask("b", "", OrderKind::Needed);
    Connector->Answer(1, R"({"serverstatus":1})");
    // One second of frames gives the client time to send the needed request again.
    Frames(10);
    ASSERT_EQ(Connector->Sent.size(), 3u) << "it is asked again";
    Connector->AnswerWithoutNews(2);
    EXPECT_EQ(Story, "a! b+ ");
}

TEST_F(SessionTest, EveryEndOfARequestRemovesItsLoadingBoxAndItsLock) {
    // Each function looks up Connector when it is called, because every round makes a new one.
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"carried out", [&] { Connector->AnswerWithoutNews(0); }},
        {"refused", [&] { Connector->Answer(0, R"({"error":"E1"})"); }},
        {"unreadable", [&] { Connector->Answer(0, "broken"); }},
        {"maintenance", [&] { Connector->Answer(0, R"({"serverstatus":0})"); }},
        {"out of date", [&] { Connector->Answer(0, R"({"error":"CLIENTVERSION"})"); }},
        {"signed out", [&] { Connector->Answer(0, R"({"error":"SESSION"})"); }},
        {"cancelled",
         [&] {
             // The answer arrives after the cancellation. It must not end the package a second
             // time, which the count of Over would show.
             Network->CancelAllCurrentPackages();
             Connector->Answer(0, "broken");
         }},
        {"like another one", [&] { Connector->AnswerWithoutNews(0); }},
    };
    for (const auto& [name, end] : ends) {
        World::Instance().Reset();
        Make();
        LogIn();
        // The first package holds the key "deck", so the one sent below is turned away at once.
        // The end of this round then answers the first, which frees the key.
        if (name == std::string("like another one")) Ask("a", "deck");
        const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
        package->SyncLockKey = "deck";
        package->ProcessingMessage = "Saving...";
        int over = 0;
        package->Over = [&] { ++over; };
        Network->SessionSend(package);
        end();
        EXPECT_EQ(Shown.Covers, 0) << name;
        EXPECT_EQ(over, 1) << name;
        EXPECT_FALSE(VanePackage::IsSyncLocked("deck")) << name;
    }
}

TEST_F(SessionTest, FailedRequestsAreRepeatedInRealTimeUpToTheirLimit) {
    LogIn();
    Ask("a", "", OrderKind::SignIn);
    engine::Clock::SetPause(0);
    // The first three broken answers each lead to a new request within 3 s. The fourth reaches the
    // limit and becomes an error, so four requests are sent in all.
    for (size_t i = 0; i < 4; ++i) {
        Connector->Answer(i, "broken");
        Frames(3, 1);
    }
    EXPECT_EQ(Connector->Sent.size(), 4u);
    EXPECT_EQ(Story, "a! ");
}

TEST_F(SessionTest, SecondsCountFromTheMomentAtWhichTheServerSaidThem) {
    LogIn();
    Ask("a");
    Connector->Answer(0, R"({"t":5000})");
    // Late is the part of the way by which the reply is out of date, and Now is Said plus Late:
    // 5002 and 67 give 5069. In the last round the server's clock has been set back, so Late is
    // the whole way of 3 s.
    struct Case {
        int Way = 0, Said = 0;  // the seconds until the reply comes, and the server's time in it
        double Late = 0;
        // The server's time as the client knows it afterwards: a late answer does not set it back, a changed
        // clock of the server does.
        int64_t Now = 0;
    };
    for (const Case& c : std::initializer_list<Case>{
             {70, 5002, 67, 5069}, {1, 5071, 0, 5071}, {2, 9000, 0, 9000}, {3, 100, 3, 103}}) {
        const PackagePointer package = Ask("b");
        std::vector<double> left;
        package->CallbackSuccess = [&](VanePackage&) {
            TimeResource points;
            points.Update(engine::Json::Parse(R"({"m":9,"i":100,"p":8,"t":0})"));
            const Timer timer(100),
                until = Timer::Until(engine::Clock::UtcNow() + engine::Clock::TicksPerSecond);
            // Five ways to measure 100 s, each of which has to be shorter by the seconds the reply
            // was late. The last one counts to a moment one second ahead by the device's clock,
            // which lateness does not shorten, so it is shifted by 99 and Late to match the
            // others.
            left = {double(timer.Remaining()), double(timer.EndTime) - engine::Clock::UnscaledTime(),
                    double(points.Remaining()), double(RefreshTimer(100).TimeToRefresh()),
                    double(until.Remaining()) + 99 - c.Late};
        };
        Frames(c.Way, 1);
        Connector->Answer(Connector->Sent.size() - 1, R"({"t":)" + std::to_string(c.Said) + "}");
        // The list is filled in the callback, so this also proves that the request succeeded.
        ASSERT_EQ(left.size(), 5u);
        for (const double seconds : left) EXPECT_NEAR(seconds, 100 - c.Late, 0.1) << c.Said;
        // Outside a reply nothing is late, and the full 100 s remain.
        EXPECT_NEAR(Timer(100).Remaining(), 100, 0.1) << "what the client begins by itself";
        EXPECT_EQ(Util::ToEpoch(VaneNetwork::ServerNow()), c.Now);
    }
}

TEST_F(SessionTest, AStaticPageDoesNotSetTheServersTime) {
    LogIn();
    Ask("a");
    Connector->Answer(0, R"({"t":5000})");
    const PackagePointer page = VanePackage::Make("events/event_1", OrderKind::Needed);
    page->IsDataPackage = true;
    Network->SessionSend(page);
    Connector->Answer(1, R"({"ID":"1","t":9000000})");  // when the event ends
    Frames();
    // The frames add 0.3 s, which is less than a second, so the time told by the first reply still
    // stands.
    EXPECT_EQ(Util::ToEpoch(VaneNetwork::ServerNow()), 5000);
}

TEST_F(SessionTest, TheServerCanTuneTheConnection) {
    engine::HttpClient& client = engine::HttpClient::Shared();
    // The HTTP client is shared by the whole process. Its settings are kept here and put back at
    // the end, as otherwise later tests would run with those of the server.
    const engine::HttpSettings before = client.Settings();
    LogIn();
    Ask("a");
    Connector->Answer(0, R"({"network":{"cto":2.5,"to":0,"idle":9,"maxc":4,"ka":0,"cpt":7,"logReport":1}})");
    EXPECT_EQ(Connector->ConnectTimeOut, 2.5F);
    EXPECT_EQ(Connector->TimeOut, 10);  // a limit of 0 s would end every request
    Ask("b");
    // Values outside the limits are cut to them: 0.001 s becomes 1 s and 1e30 s becomes 300 s.
    Connector->Answer(1, R"({"network":{"cto":0.001,"to":1e30}})");
    EXPECT_EQ(Connector->ConnectTimeOut, 1);
    EXPECT_EQ(Connector->TimeOut, 300);
    EXPECT_EQ(client.Settings().IdleTime, 9);
    EXPECT_EQ(client.Settings().MaxConnections, 4);
    EXPECT_FALSE(client.Settings().KeepAlive || Connector->KeepAlive);
    // Reads the value that the server has set and restores the old one in the same step, because
    // it is static.
    EXPECT_EQ(std::exchange(VaneNetwork::ChatPingTimer, 5), 7);
    EXPECT_TRUE(std::exchange(VaneLogger::ReportErrors, false));
    client.Configure(before);
}

TEST_F(SessionTest, ErrorsShowTheirBoxAndThreeWithinTenSecondsReloadTheGame) {
    LogIn();
    // The callback is removed so that no caller deals with the error, and the session has to show
    // it itself.
    const auto fail = [&](const std::string& reply) {
        auto package = Ask("a", "", OrderKind::Payment);
        package->CallbackError = nullptr;
        Connector->Answer(Connector->Sent.size() - 1, reply);
    };
    // With errorShow the player reads the plain text. Without it, as in the next case, the error's
    // code stands before the text.
    fail(R"({"error":"E1","errortext":"Too late.","errorShow":1})");
    EXPECT_EQ(Shown.Shown.back(), "Game Error: <#A31919FF>Too late.</color>");
    fail(R"({"error":"E2","errortext":"x"})");
    EXPECT_TRUE(Shown.Shown.back().starts_with("Game Error: <i><#A31919FF>ER-E2: x</color></i>"));
    fail(R"({"error":"CLIENTVERSION"})");
    EXPECT_TRUE(Shown.Shown.back().starts_with("Game Update"));
    fail(R"({"error":"E2"})");
    fail(R"({"error":"E2"})");
    EXPECT_EQ(Shown.Shown.back(), "loading: Resyncing game...");

    Frames(10);
    // Three further errors come while the game is about to reload. They must not start another
    // load, for only one is allowed below.
    for (int i = 0; i < 3; ++i) fail(R"({"error":"E2"})");
    ExpectedLog::AllowExceptions(1);  // one load of the main scene, whose components are not in this program
    Frames(50);
}

TEST_F(SessionTest, AnEndedSessionIsToldOnceAndLeadsToTheSignIn) {
    LogIn();
    Network->Email = "ann@quillvane.example";
    Ask("a", "deck", OrderKind::Needed);
    Ask("b");
    // Both requests learn of the ended session, but the player may see one message about it.
    for (size_t i = 0; i < 2; ++i)
        Connector->Answer(i, R"({"error":"SESSION","errortext":"Please sign in again."})");
    // A request made after the end must not be sent, so the connector still has two.
    Ask("c");
    Frames(10, 1);
    EXPECT_EQ(Connector->Sent.size(), 2u);
    EXPECT_FALSE(VanePackage::IsSyncLocked("deck"));
    EXPECT_EQ(Network->Status(), ServerStatus::disconnected);
    EXPECT_EQ(Shown.Shown, (std::vector<std::string>{"Signed Out: Please sign in again."}));

    Shown.Answer(true);
    ExpectedLog::AllowExceptions(1);  // the main scene, whose components are not in this program
    Frames();
    EXPECT_FALSE(VaneNetwork::Instance);
    // After the restart the address is still there to make the next sign-in easier, while the key
    // is gone.
    Make();
    EXPECT_EQ(Network->Email, "ann@quillvane.example");
    EXPECT_EQ(Network->SharedKey, "");
}

TEST_F(SessionTest, ARefusedStoredSessionIsForgottenOnlyIfThePlayerWants) {
    constexpr auto Refusal = R"({"error":"E7"})";
    // Gives the same answer to up to four tries, with 2.5 s after each for the next one to be
    // sent. It stops early once the key is gone, as the session has then been given up.
    const auto answer = [&](const std::string& reply) {
        for (int i = 0; i < 4 && !Network->SharedKey.empty(); ++i) {
            Connector->Answer(Connector->Sent.size() - 1, reply);
            Frames(5, 0.5);
        }
    };
    // An unreadable answer says nothing about the session, and one that has worked before is kept
    // after a later refusal. Only a refusal from the very beginning drops it.
    for (const auto& [first, isKept] : {std::pair("broken", true),  // the first answer of the session
                                        {R"({"ok":1})", true},
                                        {Refusal, false}}) {
        World::Instance().Reset();
        Make();
        LogIn();
        Network->Save();
        World::Instance().Reset();
        Make();
        ASSERT_TRUE(Network->SetupInitialConnection());
        Ask("play", {}, OrderKind::Needed);
        answer(first);
        if (first == std::string(R"({"ok":1})")) {
            Ask("play", {}, OrderKind::Needed);
            answer(Refusal);
        }
        EXPECT_EQ(!Network->SharedKey.empty(), isKept) << first;
    }
    // The first box comes from the last round above. If the player tries again, the stored key
    // "00ff" is back after the restart, so it was not erased by the refusal itself; if he
    // declines, it is.
    for (const bool triesAgain : {true, false}) {
        EXPECT_TRUE(Shown.Shown.back().starts_with("Sign-in Refused: ")) << Shown.Shown.back();
        Shown.Answer(triesAgain);
        ExpectedLog::AllowExceptions(1);  // the main scene, whose components are not in this program
        Frames();
        Make();
        ASSERT_EQ(Network->SharedKey, triesAgain ? "00ff" : "");
        if (!triesAgain) break;
        ASSERT_TRUE(Network->SetupInitialConnection());
        Ask("play", {}, OrderKind::Needed);
        answer(Refusal);
    }
}

TEST_F(SessionTest, ASessionThatCausesASecondReloadIsGivenUp) {
    LogIn();
    Network->Save();
    World::Instance().Reset();
    Make();
    ASSERT_TRUE(Network->SetupInitialConnection());
    ExpectedLog::AllowExceptions(1);  // the main scene, whose components are not in this program
    // The first order to reload keeps the session. When the reloaded game gets the same order
    // again, the session itself is taken for the cause and given up.
    for (const bool isKept : {true, false}) {
        Ask("play", {}, OrderKind::Needed);
        Connector->Answer(Connector->Sent.size() - 1, R"({"error":"RESYNC"})");
        Frames(8, 0.5);
        EXPECT_EQ(!Network->SharedKey.empty(), isKept);
    }
}

TEST_F(SessionTest, ASecondReloadForTheSameOrderCountsAsARefusal) {
    LogIn();
    ExpectedLog::AllowExceptions(2);  // the main scene, whose components are not in this program
    // The first reload is silent. The second one for the same page is reported as an error and not
    // followed, which ends the series, so the third is silent again. Hence two loads in three
    // rounds.
    for (const char* told : {"", "deck! ", ""}) {
        Story.clear();
        Ask("deck", "", OrderKind::Setting);
        Connector->Answer(Connector->Sent.size() - 1, R"({"error":"RESYNC"})");
        Frames(8, 0.5);
        EXPECT_EQ(Story, told);
    }
}

TEST_F(SessionTest, ADeviceWhoseClockWasSetSignsTheTimeOfTheServer) {
    LogIn();
    Ask("play");
    // The refusal names the server's time in "st". The client sends the request again with that
    // time, and a second refusal then ends the session.
    Connector->Answer(0, R"({"error":"SESSION","st":5000})");
    ASSERT_EQ(Connector->Sent.size(), 2u);
    EXPECT_EQ(Connector->Sent[1]->QueryValues().Get("st"), "5000");
    Connector->Answer(1, R"({"error":"SESSION","st":5001})");
    EXPECT_EQ(Connector->Sent.size(), 2u) << "once";
    EXPECT_EQ(Network->SharedKey, "");
}

TEST_F(SessionTest, TheKindOfSignInIsKeptOverARestart) {
    Network->StartRegisterExisting("ann@quillvane.example", "owl", nullptr, nullptr);
    // The reply holds no address, so the one checked below must come from what was typed in.
    Connector->Answer(0, R"({"uid":7,"sid":"ab","skey":"cd"})");
    World::Instance().Reset();
    Make();
    EXPECT_EQ(Network->SignedInBy, SignInKind::password);
    EXPECT_EQ(Network->Email, "ann@quillvane.example") << "as he has typed it";
}

TEST_F(SessionTest, ANewAccountAsksForItsNameUntilOneIsAccepted) {
    Network->StartRegisterNew("", "", "", nullptr, nullptr);
    EXPECT_EQ(Network->Status(), ServerStatus::registering);
    // The field noUsername has the value 0 and still leads to the question. Its presence counts
    // and not its value; the next test does the same with null.
    Connector->Answer(
        0,
        R"({"uid":7,"aid":"a7","sid":"ab","skey":"cd","uname":"Guest7","noUsername":0,"nameSuggest":"Guest7"})");
    ASSERT_EQ(Shown.Asked.size(), 1u);
    EXPECT_EQ(Shown.Asked[0].Prefilled, "Guest7");
    Shown.Asked[0].Done(true, "Ann");
    Connector->Answer(1, R"({"error":"NAME","errortext":"Taken."})");
    ASSERT_EQ(Shown.Asked.size(), 2u);
    // After a refusal the box opens again with the name that was tried and the server's reason.
    EXPECT_EQ(Shown.Asked[1].Prefilled + Shown.Asked[1].Reason, "AnnTaken.");
    // The terms still have to be shown, but the consent already given is kept.
    EXPECT_TRUE(Shown.Asked[1].NeedsTerms && Shown.Asked[1].HasAgreed);
    Shown.Asked[1].Done(true, "Ann2");
    // An unreadable answer also leads back to the question, as the name has not been accepted.
    Connector->Answer(2, "broken");
    ASSERT_EQ(Shown.Asked.size(), 3u);
    EXPECT_EQ(Shown.Asked[2].Prefilled, "Ann2") << "nobody has refused it";
    Shown.Asked[2].Done(true, "Ann2");
    Connector->Answer(3, R"({"uname":"Ann2","email":""})");
    EXPECT_EQ(Network->Status(), ServerStatus::connected);

    // The next run is signed in at once.
    World::Instance().Reset();
    Make();
    EXPECT_TRUE(Network->SetupInitialConnection());
    EXPECT_EQ(Network->Status(), ServerStatus::connected);
    EXPECT_EQ(Network->UserID, 7);
    EXPECT_EQ(Network->AccountID, "a7");
    EXPECT_EQ(Network->Username, "Ann2");
}

TEST_F(SessionTest, ARegistrationNeedsOnlyAPlayerAndASessionInItsReply) {
    Network->StartRegisterNew("ann@quillvane.example", "Ann", "owl", nullptr, nullptr);
    // This reply has no noUsername, so no question may follow. The one question counted at the end
    // belongs to the second registration.
    Connector->Answer(0, R"({"uid":0,"sid":"ab","skey":"cd"})");
    EXPECT_EQ(Network->Status(), ServerStatus::connected) << "0 is a player too";
    EXPECT_TRUE(Network->IsRegistered());
    EXPECT_EQ(Network->Username, "Ann") << "as he has typed it";
    Network->StartRegisterNew("", "", "", nullptr, nullptr);
    Connector->Answer(1, R"({"uid":7,"sid":"ab","skey":"cd","noUsername":null})");
    EXPECT_EQ(Shown.Asked.size(), 1U);
}

TEST_F(SessionTest, UntilTheServerHasToldItsTimeDatesAreThoseOfThisDevice) {
    // The offset of this device's zone is subtracted, so the test gives the same result wherever
    // it runs.
    const engine::Clock::Ticks zone = engine::Clock::LocalNow() - engine::Clock::UtcNow();
    EXPECT_EQ(Network->GetServerDateTime(1700000000) - zone, Util::FromEpoch(1700000000));
}

TEST_F(SessionTest, NamesHave3To14LettersDigitsOrSpaces) {
    // Spaces at the ends do not count: " ab " has four characters but only two that matter.
    // Fourteen letters are still accepted and fifteen are not.
    for (const auto& [name, error] : {std::pair(" ab ", "Name must be at least 3 characters"),
                                      {"abcdefghijklmn", ""},
                                      {"abcdefghijklmno", "Name must be maximum 14 characters"},
                                      {"a_bc", "Name must contain only A-Z, 0-9 and space."}}) {
        // The name is copied into a variable for the call, and the reason comes back in the second
        // one. It must stay empty exactly when the name is valid.
        std::string given = name, said;
        const bool valid = VaneNetwork::ValidateUsername(given, said);
        EXPECT_EQ(valid, said.empty());
        EXPECT_EQ(said, error);
    }
}

TEST_F(SessionTest, AReloadedSceneHearsOfTheConnection) {
    LogIn();
    VaneNetwork* first = Network;
    std::string heard;
    // Makes a second network, as a scene does when it is loaded again. The first one remains the
    // instance, so the test goes on with it and not with the member Network.
    Make();
    Frames(1);
    EXPECT_EQ(VaneNetwork::Instance, first);
    struct Screen : engine::Component {};
    // The screen subscribes long after the change to connected. It must still be told the present
    // status and the one before, or it would wait for a change that does not come.
    first->SubscribeStatusUpdated.Subscribe(Object::Create("screen").Add<Screen>(),
                                            [&](ServerStatus now, ServerStatus old, auto&&...) {
                                                heard += engine::EnumName(now) + engine::EnumName(old);
                                            });
    Frames(4);
    EXPECT_EQ(heard, "connectedloggingIn");
}

TEST(Servers, AreNamedForEveryEnvironment) {
    auto& config = Object::Create("Configuration").Add<ClientBaseConfig>();
    // Takes the connector from the real template and not a scripted one, so that the addresses the
    // game uses are checked.
    const auto* connector =
        engine::Copy(engine::Template("net/session/VaneNetwork")).Get<VaneConnectorHTTP>();
    for (const GameServer server : engine::EnumValues<GameServer>()) {
        config.Server = server;
        EXPECT_NE(connector->ServerAddress(), "") << engine::EnumName(server);
        EXPECT_NE(connector->ServerLoadAddress(), "") << engine::EnumName(server);
    }
    // There is no fixture here that would clear the world after the test.
    World::Instance().Reset();
}

TEST(Secrets, AreMaskedEvenInBrokenTexts) {
    // A value ends at the next "&" or at its closing quote, where an escaped quote does not count,
    // and a text that breaks off is masked to its end. Names must match as a whole, so "monkey"
    // and "design" are left alone. An "h" is masked as a value in an address but not as a name in
    // JSON.
    for (const auto& [text, masked] : std::initializer_list<std::pair<const char*, const char*>>{
             {"a=1&password=x%26y&email=b", "a=1&password=***&email=b"},
             {"https://h/p?token=abc", "https://h/p?token=***"},
             {"https://h/register.php?a=initial&devid=0c1d&v=1",
              "https://h/register.php?a=initial&devid=***&v=1"},
             {R"({"uid":7,"skey":"c\"d","x":1})", R"({"uid":7,"skey":"***","x":1})"},
             {R"({"lServiceKey": "half of it)", R"({"lServiceKey": "***")"},
             {"monkey=1&design=2", "monkey=1&design=2"},
             {R"({\"skey\":\"ab\",\"n\":1})", R"({\"skey\":\"***\",\"n\":1})"},
             {R"({\"skey\":\"a\\\"b\",\"n\":1})", R"({\"skey\":\"***\",\"n\":1})"},
             {R"({"skey":"half of it\)", R"({"skey":"***"\)"},
             {"{\"skey\":\"a\xFFz\"}", R"({"skey":"***"})"},
             {"https://h/p.php?a=1&ts=5&h=0c1d2e", "https://h/p.php?a=1&ts=5&h=***"},
             {R"({"h":[{"h":5}],"tx":"w x h=3"})", R"({"h":[{"h":5}],"tx":"w x h=3"})"},
         })
        EXPECT_EQ(MaskSecrets(text), masked);
    // Sixteen million characters without a closing quote. A search that calls itself for each
    // character would run out of stack here.
    EXPECT_EQ(MaskSecrets("{\"skey\":\"" + std::string(16 << 20, 'a')), "{\"skey\":\"***\"");
}

}  // namespace
