/*
 * Drives the load tool, whose simulated players sign up, play battles and log what they do.
 * Scripted puts a connector into the network object that records each request and lets the test
 * reply by hand, so the exact order and text of the queries can be checked. The test on plain
 * LoadTest runs the same players against a LocalServer and compares the totals. World time moves
 * through Frames, so the waits between requests are measured in simulated seconds. The widget test
 * at the end needs neither players nor a network.
 */
#include "devtools/load/LogWidget.h"
#include "devtools/load/StatWidget.h"
#include "devtools/load/TestUser.h"
#include "devtools/load/TestUserManager.h"
#include "devtools/load/TestVaneNetwork.h"
#include "devtools/load/TimeWidget.h"
#include "devtools/load/ValueWidget.h"
#include "engine/app/Engine.h"
#include "engine/core/Scene.h"
#include "engine/data/Preferences.h"
#include "engine/device/Device.h"
#include "engine/net/HttpClient.h"
#include "engine/ui/Label.h"
#include "gui/buttons/GUIButton.h"
#include "support/ExpectedLog.h"
#include "support/LocalServer.h"
#include "support/ScriptedServer.h"
#include "support/UiTest.h"
#include "support/Until.h"

#include <fmt/format.h>

#include <cstdlib>

namespace {

// Reaches the tool through the environment, and is later searched for in the log and on screen.
constexpr const char* Password = "attic42";

class LoadTest : public testing::Test {
  protected:
    void SetUp() override {
        ::setenv("QUILLVANE_LOAD_PASSWORD", Password, 1);
        // Nothing listens at this address, so a request that escapes a test's own server fails on
        // this machine.
        VaneConnector::OverrideAddress = "http://127.0.0.1:1";
        engine::StartEngine();
        engine::Scenes::Load("tools/load");
        // Manager() dereferences Instance without a check, so the scene has to be up before a test
        // begins.
        Frames(2);
    }
    void TearDown() override {
        engine::ResetEngine();
        // The client, the address and the environment are shared by the whole process, so each is
        // put back for the next test.
        engine::HttpClient::Shared().Configure({});
        VaneConnector::OverrideAddress.clear();
        ::unsetenv("QUILLVANE_LOAD_PASSWORD");
    }
    // Passes count times seconds of world time in small steps: Frames(11) is 1.1 seconds.
    static void Frames(int count, double seconds = 0.1) {
        for (int i = 0; i < count; ++i) engine::World::Instance().Frame(seconds);
    }
    static TestUserManager& Manager() { return *TestUserManager::Instance; }
    // Players who have finished are still found here, so a test can look at them after the run.
    static std::vector<TestUser*> Users() { return Manager().Host().GetAllBelow<TestUser>(); }
};

// The test answers in place of the server.
class Scripted : public LoadTest {
  protected:
    void SetUp() override {
        LoadTest::SetUp();
        // The network object comes from the loaded scene, so the connector can be replaced only
        // after the base SetUp.
        Connector = &engine::Object::Create("Scripted").Add<ScriptedConnector>();
        TestVaneNetwork::Instance->Connector = *Connector;
    }
    // The base query shows secrets as ***. Tests that need the real value read QueryValues
    // instead. At least one request must have been sent.
    std::string Last() const { return Connector->Sent.back()->MakeBaseQuery(); }
    // Replies to the newest request, so one must be waiting. The two frames add up to 0.02
    // seconds: enough to handle the reply and send a request that follows directly, but too short
    // for the pause between turns.
    void Answer(const std::string& reply) {
        Connector->Answer(Connector->Sent.size() - 1, reply);
        Frames(2, 0.01);
    }
    void AnswerWithoutNews() {
        Connector->AnswerWithoutNews(Connector->Sent.size() - 1);
        Frames(2, 0.01);
    }
    // Makes count quoted card strings with rising ids, joined by commas: Cards(21, 3) gives 21, 22
    // and 23. The cards differ in the id alone, so the tests can follow which ones are discarded.
    static std::string Cards(int first, int count) {
        std::string cards;
        for (int id = first; id < first + count; ++id)
            cards += fmt::format(R"({}"{}|31|Rope|a|a|ab|0|x|0|2|1|x|No|0|Self||7|||0|0|||||||3|0||0")",
                                 id == first ? "" : ",", id);
        return cards;
    }

    ScriptedConnector* Connector = nullptr;
};

TEST_F(Scripted, APlayerSignsUpAndPlaysHisBattles) {
    Manager().ConcurrentUsers = 1;
    Manager().StartNewUserIfNeeded();
    const std::string device = "devtype=android&devid=***";
    EXPECT_EQ(Connector->Sent.back()->QueryValues().Get("devid"), TestVaneNetwork::Instance->DeviceID);
    EXPECT_EQ(Last(),
              "a=initial&" + device + "&devname=" + EscapeQueryValue(engine::Device::Name()) +
                  "&newemail=B000000%40load.quillvane.example&newusername=B000000&newpassword=***&trt=1");
    EXPECT_EQ(Connector->Sent.back()->QueryValues().Get("newpassword"), Password);
    // The query has no h until a reply has delivered skey; after that, startSession carries it.
    EXPECT_EQ(Connector->Sent.back()->MakeQuery("").find("&h="), std::string::npos);
    // The index moves on as soon as the name B000000 is taken, so the next player gets another
    // name.
    EXPECT_EQ(engine::DevicePreferences().GetInt("benchIndex"), 1);
    Answer(R"({"uid":7,"skey":"00ff"})");
    EXPECT_EQ(Last(), "a=startSession&" + device);
    EXPECT_NE(Connector->Sent.back()->MakeQuery("").find("&h="), std::string::npos);
    Answer(R"({"seskey":"ab12"})");
    EXPECT_EQ(Last(), "a=fullinfo&lastUpdate=-1&uid=7&seskey=***");
    AnswerWithoutNews();
    for (const int game : {3, 4}) {
        EXPECT_EQ(Last(), "a=newgame&area=6&deckID=1&uid=7&seskey=***");
        // The hand starts with ten cards, 11 to 20. The doubled braces are fmt's way to write a
        // single one.
        Answer(fmt::format(R"({{"game":{{"ID":{}}},"user":{{"cs":[{}]}}}})", game, Cards(11, 10)));
        const std::string order = fmt::format("a=actions&gameid={0}&A0t=eti&A0gid={0}", game),
                          end = "&aCount=1&uid=7&seskey=***";
        // Ten cards are two more than eight, so the two oldest, 11 and 12, are discarded.
        EXPECT_EQ(Last(), order + "&A0dc=11%2c12" + end) << "eight cards stay";
        // The player draws three cards and loses one.
        Answer(fmt::format(R"({{"actions":[{{"t":"eti"}},{{"t":"etf","ccs":[{{"t":"nc","cs":[{}]}},)"
                           R"({{"t":"dc","cs":[{}]}}]}}]}})",
                           Cards(21, 3), Cards(13, 1)));
        Frames(11);
        // After the first discard the hand is 13 to 20. Losing 13 and drawing 21 to 23 makes ten
        // again, so 14 and 15 go.
        EXPECT_EQ(Last(), order + "&A0dc=14%2c15" + end);
        Answer("{\"actions\":[]}");
        Frames(11);
        // Eight cards are left and none came in, so the third order has no discard field.
        EXPECT_EQ(Last(), order + end);
        Answer("{\"actions\":[]}");
        // The third answer ends the battle at once, with no pause before cancelgame.
        EXPECT_EQ(Last(), fmt::format("a=cancelgame&gameid={}&uid=7&seskey=***", game));
        EXPECT_FALSE(Manager().StartButton->Interactable());
        AnswerWithoutNews();
        Frames(11);
    }
    EXPECT_FALSE(Users()[0]->IsActive);
    EXPECT_TRUE(Manager().StartButton->Interactable());
    // Three requests for the sign-up and five for each of two battles: newgame, three orders and
    // cancelgame.
    EXPECT_EQ(Connector->Sent.size(), 13U);
    EXPECT_EQ(Manager().CountRequests->Value(), 13);
}

TEST_F(Scripted, ManyTapsBeginOneRun) {
    Manager().ConcurrentUsers = 3;
    // ConcurrentUsers is 3, yet repeated calls neither add a player nor bring the next one
    // forward.
    for (int i = 0; i < 3; ++i) {
        Manager().StartNewUserIfNeeded();
        EXPECT_EQ(Users().size(), 1U);
    }
    Frames(71);
    EXPECT_EQ(Users().size(), 2U);
    // These 30 seconds leave room for more players, but the run stops at three.
    Frames(300);
    EXPECT_EQ(Users().size(), 3U);
    EXPECT_EQ(Users()[2]->Username, "B000002");
}

TEST_F(Scripted, StartsOnlyWithAServerAndAPasswordForThisRun) {
    for (const bool hasServer : {false, true}) {
        VaneConnector::OverrideAddress = hasServer ? "http://127.0.0.1:1" : "";
        // The first pass has a password but no server, the second a server but no password, so
        // each refusal is seen by itself. Both ways to start are tried, hence the count of 2.
        if (hasServer) ::unsetenv("QUILLVANE_LOAD_PASSWORD");
        Manager().StartNewUserIfNeeded();
        Manager().CreateSingleTestUser();
        EXPECT_EQ(
            ExpectedLog::Count(hasServer ? "NOT STARTED: the password" : "NOT STARTED: name the server"), 2);
    }
    EXPECT_TRUE(Connector->Sent.empty());
    // The refusal comes before a name is taken, so no index is used up.
    EXPECT_FALSE(engine::DevicePreferences().Has("benchIndex"));
}

TEST_F(Scripted, ARefusedPlayerStopsAndTheOthersGoOn) {
    // These six become B000000 to B000005, which makes RESYNC the fifth player, B000004. The
    // seventh gets past the sign-up and is refused at newgame.
    for (const char* refusal : {"NAME", "NAME", "NAME", "NAME", "RESYNC", "SESSION"}) {
        Manager().CreateSingleTestUser();
        Answer(fmt::format(R"({{"error":"{}","errortext":"No."}})", refusal));
    }
    Manager().CreateSingleTestUser();
    Answer(R"({"uid":7,"skey":"00ff"})");
    Answer(R"({"seskey":"ab12"})");
    AnswerWithoutNews();
    Answer(R"({"loadGameError":1,"errorTitle":"No","errorText":"The road is closed."})");
    Frames(50);
    EXPECT_EQ(engine::Scenes::Current(), "tools/load");
    // A stopped player is still counted as active, so the number includes all seven.
    EXPECT_EQ(Manager().CountActiveUsers->Value(), 7);
    EXPECT_TRUE(ExpectedLog::Has("STOPPED: B000004 : RESYNC"));
    EXPECT_TRUE(ExpectedLog::Has("STOPPED: B000006 : The road is closed."));
}

TEST_F(LoadTest, PlayersFinishTheirBattlesAndNoSecretIsLogged) {
    const LocalServer server;
    VaneConnector::OverrideAddress = server.Url();
    Manager().ConcurrentUsers = 3;
    Manager().StartNewUserIfNeeded();
    // Fifteen seconds let all three players begin. Waiting for zero at once could end in a gap
    // between two of them.
    Frames(150);
    EXPECT_TRUE(Until([] { return Manager().CountActiveUsers->Value() == 0; }, 0.1));
    EXPECT_EQ(Manager().CountUsers->Value(), 3);
    EXPECT_EQ(Manager().CountGames->Value(), 6);
    // That is 39: each player sends the 13 requests traced in the scripted test.
    EXPECT_EQ(Manager().CountRequests->Value(), 3 * (3 + 2 * 5));
    std::vector<std::string> secrets{Password};
    for (const TestUser* user : Users()) secrets.insert(secrets.end(), {user->SharedKey, user->SessionKey});
    // The password and two keys for each of three players.
    ASSERT_EQ(secrets.size(), 7U);
    const std::string shown = Manager().LogWidget->Host().Get<engine::Label>()->Text();
    for (const std::string& secret : secrets) {
        // An empty string is found in any text, so a missing key would make the searches below
        // meaningless.
        ASSERT_FALSE(secret.empty());
        EXPECT_FALSE(ExpectedLog::Has(secret));
        EXPECT_EQ(shown.find(secret), std::string::npos);
    }
}

class Widgets : public UiTest {
  protected:
    static std::string Text(const engine::Component& widget) {
        return widget.Host().Get<engine::Label>()->Text();
    }
};

TEST_F(Widgets, ShowTheMeanTheRateAndTheNewestLines) {
    const engine::Object& canvas =
        Load(R"(<widget name="Stat"><Label/><StatWidget RecordSize="3" UpdateInterval="1"/></widget>
        <widget name="Time"><Label/><TimeWidget Interval="2"/></widget>
        <widget name="Log"><Label/><LogWidget MaxLines="2"/></widget>)");
    auto& mean = *canvas.GetBelow<StatWidget>();
    auto& rate = *canvas.GetBelow<TimeWidget>();
    auto& log = *canvas.GetBelow<LogWidget>();
    // These 1.5 seconds are longer than UpdateInterval, so an update without samples must leave
    // the label empty.
    Frames(6, 0.25);
    EXPECT_EQ(Text(mean), "") << "there is no sample yet";
    // With room for three records, the fourth value wraps round and replaces 100. The mean is then
    // (1 + 2 + 4) / 3 = 2.333.
    for (const float value : {100.F, 1.F, 2.F, 4.F}) mean.AddRecord(value);
    EXPECT_EQ(ExpectedLog::Count("RESET STAT INDEX"), 1);
    Frames(8, 0.25);
    EXPECT_EQ(Text(mean), "2.333");
    // Sixteen frames of 0.25 make 4 seconds, two whole intervals of the rate. The five counts thus
    // fall into a fresh one and give 5 / 2 = 2.500.
    Frames(2, 0.25);
    for (int i = 0; i < 5; ++i) rate.AddCount();
    Frames(8, 0.25);
    EXPECT_EQ(Text(rate), "2.500 / sec");
    for (const char* line : {"one", "two", "three"}) log.AddLine(line);
    EXPECT_EQ(Text(log).find("one"), std::string::npos);
    // Each line begins with ten characters that vary, so the test takes them from the text itself.
    // " two" and its line break fill places 10 to 14, and the second prefix starts at 15.
    EXPECT_EQ(Text(log).substr(10), " two\n" + Text(log).substr(15, 10) + " three");
}

}  // namespace
