// The client's requests to the real local server.
#include "engine/core/World.h"
#include "engine/data/Files.h"
#include "engine/data/Pattern.h"
#include "engine/data/Preferences.h"
#include "engine/net/HttpClient.h"
#include "foundation/device/PanelDB.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "net/boxes/NetBoxes.h"
#include "net/chat/ChatNetwork2.h"
#include "net/connector/VaneConnectorHTTP.h"
#include "net/connector/VaneLogger.h"
#include "net/messages/MessageNetwork.h"
#include "net/reporting/ErrorReporter.h"
#include "net/reporting/VaneNetworkLog.h"
#include "net/session/VaneNetwork.h"
#include "support/ExpectedLog.h"
#include "support/LocalServer.h"
#include "support/Until.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <random>

namespace {

// Answers the question for a name.
struct Namer : NetBoxes {
    std::string Name{};
    int Asked = 0;
    void Ask(const Question& question) override {
        ++Asked;
        question.Done(true, Name);
    }
};

class LocalServerTest : public testing::Test {
  protected:
    void SetUp() override {
        VaneNetwork::UsedBehaviour = LoginBehaviourType::autoLogin;
        NetBoxes::Use(&Boxes);
        VaneConnector::OverrideAddress = Server.Url();
    }
    void TearDown() override {
        Leave();
        NetBoxes::Use(nullptr);
        VaneConnector::OverrideAddress.clear();
    }

    // Starts the client with the device's own data folder. A second call for the same device is a restart.
    void Enter(const std::string& device, const std::string& name) {
        Leave();
        engine::SetDataFolder(Server.Folder / device);
        Boxes.Name = name;
        engine::Object& object = engine::Object::Create("Network");
        object.SetActive(false);
        Network = &object.Add<VaneNetwork>();
        Http = &object.Add<VaneConnectorHTTP>();
        Network->Connector = Http;
        object.SetActive(true);
        Chat = &engine::Object::Create("Chat").Add<ChatNetwork2>();
        Inbox = &engine::Object::Create("Inbox").Add<MessageNetwork>();
        // The hub does this in the game.
        Http->SubscribePackageReceived.Subscribe(*Inbox, [this](VanePackage& reply) {
            if (reply.ResponseJSON.Has("umsg")) Inbox->UpdateFromJSON(reply.ResponseJSON["umsg"]);
        });
    }
    static void Leave() { engine::World::Instance().Reset(); }
    bool IsConnected() const { return Network->Status() == ServerStatus::connected; }
    void SignUp(const std::string& device, const std::string& name) {
        Enter(device, name);
        Network->SignIn.GooglePlay_LoginByDevice();
        ASSERT_TRUE(Until([&] { return IsConnected(); }));
        Network->Save();
    }

    // Signs up Bob, and waits until he can write into the public channel.
    void SignUpToTalk() {
        SignUp("b", "Bob");
        ASSERT_TRUE(Until([&] { return Chat->IsConnected(); }));
        Chat->JoinPublicChannel();
        ASSERT_TRUE(Until([&] { return Chat->HasChannel("P"); }));
    }
    // Bob writes the text to everybody and to Ann. Returns how many of the two his client reports as sent.
    int Say(const std::string& text, int32_t ann, const std::function<void()>& meanwhile = {}) {
        int ended = 0, said = 0;
        Chat->SendChatMessage("P", text, [&](bool ok) { ++ended, said += ok; });
        Inbox->SendMessage(
            ann, text, [&](VanePackage&) { ++ended, ++said; }, [&](VanePackage&) { ++ended; });
        if (meanwhile) meanwhile();
        EXPECT_TRUE(Until([&] { return ended == 2; })) << text;
        return said;
    }
    // Expects that each text has reached Ann the given number of times in the chat, and as often by letter.
    void ExpectHeard(const std::map<std::string, int>& texts) {
        Enter("a", "");
        ASSERT_TRUE(Network->SetupInitialConnection());
        Inbox->MessagesCount = 1;
        Inbox->LoadMessages(0);
        ASSERT_TRUE(Until([&] { return Chat->IsConnected() && !Inbox->IsLoadingMessages(); }));
        Chat->JoinPublicChannel();
        ASSERT_TRUE(Until([&] { return Chat->GetMessages("P"); }));
        for (const auto& [text, times] : texts) {
            const auto isIt = [&](const auto& message) { return message->Text == text; };
            EXPECT_EQ(std::ranges::count_if(*Chat->GetMessages("P"), isIt), times) << text;
            EXPECT_EQ(std::ranges::count_if(Inbox->GetMessages(0), isIt), times) << text;
        }
    }

    LocalServer Server{};
    Namer Boxes{};
    VaneNetwork* Network = nullptr;
    VaneConnectorHTTP* Http = nullptr;
    ChatNetwork2* Chat = nullptr;
    MessageNetwork* Inbox = nullptr;
};

TEST_F(LocalServerTest, APlayerIsKnownOnBothOfHisDevices) {
    Enter("phone", "");
    Network->StartRegisterNew("ann@quillvane.example", "Ann", "owl in the attic", nullptr, nullptr);
    ASSERT_TRUE(Until([&] { return IsConnected(); }));
    const int32_t user = Network->UserID;
    Enter("phone", "");
    EXPECT_TRUE(Network->SetupInitialConnection());
    EXPECT_EQ(Network->UserID, user);

    Enter("tablet", "");
    int refused = 0;
    Network->StartRegisterExisting("ann@quillvane.example", "wrong", nullptr,
                                   [&](VanePackage&) { ++refused; });
    ASSERT_TRUE(Until([&] { return refused == 1; }));
    Network->StartRegisterExisting("ann@quillvane.example", "owl in the attic", nullptr, nullptr);
    ASSERT_TRUE(Until([&] { return IsConnected(); }));
    EXPECT_EQ(Network->UserID, user);
}

TEST_F(LocalServerTest, APlayerWhomTheServerHasForgottenCanSignUpAgain) {
    SignUp("phone", "Ann");
    Server.Stop();
    std::filesystem::remove_all(Server.Folder / "server");
    Server.Start();
    Enter("phone", "Hilda");
    std::string refusal;
    Network->SignIn.SubscribeServiceConnectionUpdated.Subscribe(
        *Network,
        [&](auto, bool, const std::string&, const std::string& code, auto&&...) { refusal = code; });
    Network->SignIn.GooglePlay_LoginByDevice();
    ASSERT_TRUE(Until([&] { return refusal == "DEVICE"; }));
    Network->SignIn.SignUpByDevice();
    ASSERT_TRUE(Until([&] { return IsConnected(); }));
    Enter("phone", "");
    Network->SignIn.GooglePlay_LoginByDevice();
    ASSERT_TRUE(Until([&] { return IsConnected(); })) << "the new login is remembered";
}

TEST_F(LocalServerTest, NoSecretIsToldToLogsReportsOrStatistics) {
    Enter("phone", "Ann");
    engine::Object::Create("Errors").Add<ErrorReporter>();
    auto& statistics = engine::Object::Create("Log").Add<VaneNetworkLog>();
    VaneLogger::ReportErrors = true;
    for (const char* fault :
         {R"({"page":"register","do":"status","status":500})", R"({"page":"register","do":"body"})"}) {
        Server.Control("fault", fault);
        bool ended = false;
        Network->StartRegisterExisting("ann@quillvane.example", "owl in the attic", nullptr,
                                       [&](VanePackage&) { ended = true; });
        ASSERT_TRUE(Until([&] { return ended; }));
    }
    Network->SignIn.GooglePlay_LoginByDevice();
    ASSERT_TRUE(Until([&] { return IsConnected(); }));
    ExpectedLog::AllowExceptions(1);
    engine::LogException(engine::Fault("refused: skey=" + Network->SharedKey + "&a=1"));
    statistics.ProcessLogs(true);
    std::string told;
    ASSERT_TRUE(Until([&] {
        told = Server.Control("journal", "{}");
        return told.find("refused") != std::string::npos && told.find("reqs") != std::string::npos;
    })) << told;
    // Leaves out the exception, into which the test itself has written the key.
    for (const engine::LogLine& line : ExpectedLog::Lines())
        if (line.Kind != engine::LogKind::Exception) told += line.Text;
    const std::string device = engine::DevicePreferences().GetString("android_lServiceDeviceSecret");
    ASSERT_NE(device, "");
    for (const std::string& secret :
         {Network->SharedKey, device, std::string("owl in the attic"), std::string("owl+in+the+attic")})
        EXPECT_EQ(told.find(secret), std::string::npos) << secret;
    VaneLogger::ReportErrors = false;
}

TEST_F(LocalServerTest, AddressesInTheLogCannotBeUsedAgain) {
    SignUp("phone", "Ann");
    VQPlayerPrefs::SetInt("optDebugLog", 1);
    PanelDB::RefreshLogging();
    Enter("phone", "");
    Network->SignIn.GooglePlay_LoginByDevice();  // signed with the device's secret
    ASSERT_TRUE(Until([&] { return IsConnected() && Chat->IsConnected(); }));
    int ended = 0;
    for (const char* action : {"chat", "iap", "questupdate"}) {
        const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
        package->AddValue("a", action);
        package->CallbackSuccess = package->CallbackError = [&](VanePackage&) { ++ended; };
        Network->SessionSend(package);
    }
    ASSERT_TRUE(Until([&] { return ended == 3; }));
    EXPECT_TRUE(ExpectedLog::Has("DB-chat2: Connect: ws://"));
    const engine::Pattern address("http://\\S+[?&]h=\\S*"), refusal("\"error\":\"(SESSION|DEVICE)\"");
    int sent = 0;
    for (const engine::LogLine& line : std::vector(ExpectedLog::Lines())) {
        EXPECT_FALSE(engine::Pattern("[?&]h=[0-9a-f]").IsIn(line.Text)) << line.Text;
        const auto found = address.Find(line.Text);
        if (!found) continue;
        const auto call = engine::HttpClient::Shared().Send({.Url = std::string((*found)[0])});
        ASSERT_TRUE(Until([&] { return call->IsDone(); }));
        EXPECT_TRUE(refusal.IsIn(call->Reply().Body)) << line.Text << "\n" << call->Reply().Body;
        ++sent;
    }
    EXPECT_EQ(sent, 5) << "a name, a login and what was played";
    VQPlayerPrefs::Delete("optDebugLog");
    PanelDB::RefreshLogging();
}

TEST_F(LocalServerTest, TwoPlayersTalkAndWriteToEachOther) {
    SignUp("a", "Ann");
    const int32_t ann = Network->UserID;
    ASSERT_TRUE(Until([&] { return Chat->IsConnected(); }));
    Chat->JoinPublicChannel();
    ASSERT_TRUE(Until([&] { return Chat->HasChannel("P"); }));
    int sent = 0;
    Chat->SendChatMessage("P", "Anybody here?", [&](bool ok) { sent += ok; });
    ASSERT_TRUE(Until([&] { return sent == 1; }));

    SignUp("b", "Bob");
    ASSERT_TRUE(Until([&] { return Chat->IsConnected(); }));
    Chat->JoinPublicChannel();
    ASSERT_TRUE(Until([&] { return Chat->GetMessages("P") && !Chat->GetMessages("P")->empty(); }));
    EXPECT_EQ(Chat->GetMessages("P")->front()->Username, "Ann");
    EXPECT_EQ(Chat->GetMessages("P")->front()->Text, "Anybody here?");
    Inbox->SendMessage(ann, "Yes: me.", nullptr, nullptr);
    ASSERT_TRUE(Until([&] { return Inbox->MessagesCount == 1; }));

    Enter("a", "");
    ASSERT_TRUE(Network->SetupInitialConnection());
    Inbox->MessagesCount = 1;  // as the player's data say
    Inbox->LoadMessages(0);
    ASSERT_TRUE(Until([&] { return !Inbox->Messages.empty(); }));
    EXPECT_EQ(Inbox->GetMessages(0)[0]->Text, "Yes: me.");
    EXPECT_EQ(Inbox->MessagesUnread, 1);
}

TEST_F(LocalServerTest, WordsWhoseReplyIsLateRefusedOrCutAreSaidAtMostOnce) {
    SignUp("a", "Ann");
    const int32_t ann = Network->UserID;
    SignUpToTalk();
    const std::map<std::string, std::pair<const char*, int>> weather{
        {"late", {R"("do":"late","seconds":5)", 1}},
        {"refused", {R"("do":"error","code":"NO")", 0}},
        {"cut", {R"("do":"cut","carriedOut":1)", 1}}};
    std::map<std::string, int> heard;
    for (const auto& [text, fault] : weather) {
        for (const char* action : {"chat", "messages"})
            Server.Control("fault", fmt::format(R"({{"a":"{}",{}}})", action, fault.first));
        EXPECT_EQ(Say(text, ann), 2 * fault.second) << text;
        heard[text] = fault.second;
    }
    ExpectHeard(heard);
}

// When the client gives up a message, the player reads that it was not sent, and may write it again. The
// server must not get the first one after that.
TEST_F(LocalServerTest, WordsThatWereGivenUpAreNeverSaid) {
    SignUp("a", "Ann");
    const int32_t ann = Network->UserID;
    SignUpToTalk();
    std::map<std::string, int> heard;
    for (const int gap : {8, 14, 28}) {
        const std::string text = "after " + std::to_string(gap);
        const auto loseAll = [&] {
            Live(gap);
            Server.Control("clear", "{}");
        };
        Server.Control("fault", R"({"do":"lost","times":1000000})");
        const int said = Say(text, ann, loseAll);
        EXPECT_TRUE(said == 0 || said == 2) << text;
        heard[text] = said == 0 ? Say(text, ann) / 2 : 1;
        EXPECT_EQ(heard[text], 1);
    }
    Live(60);
    ExpectHeard(heard);
}

// Each request ends once and releases its lock. If the client takes it for carried out, the server has done
// it exactly once.
TEST_F(LocalServerTest, EachRequestEndsOnceWhateverTheServerAnswers) {
    SignUp("a", "Ann");
    const int32_t ann = Network->UserID;
    SignUp("b", "Bob");
    Http->ResyncErrors = 1 << 30;
    std::mt19937 chance(11);
    const char* weather[] = {
        R"({"a":"messages","do":"late","seconds":5})",
        R"({"a":"messages","do":"late","seconds":14})",
        R"({"a":"messages","do":"drop"})",
        R"({"a":"messages","do":"drop","carriedOut":1})",
        R"({"a":"messages","do":"status","status":500})",
        R"({"a":"messages","do":"status","status":503})",
        R"({"a":"messages","do":"status","status":404})",
        R"({"a":"messages","do":"body"})",
        R"({"a":"messages","do":"error","code":"NO","text":"no"})",
    };
    std::map<std::string, int> ends;
    std::set<std::string> arrived;
    int running = 0;
    for (int i = 0; i < 150; ++i) {
        if (chance() % 2) Server.Control("fault", weather[chance() % std::size(weather)]);
        if (i == 75) Server.Start();
        const std::string text = "letter " + std::to_string(i);
        const PackagePointer package = VanePackage::Make("play", OrderKind::Step);
        package->AddValue("a", "messages");
        package->AddValue("type", "send");
        package->AddValue("ruid", ann);
        package->AddValue("txt", text);
        package->SyncLockKey = text;
        ++running;
        package->CallbackSuccess = [&, text](VanePackage&) { --running, ++ends[text], arrived.insert(text); };
        package->CallbackError = [&, text](VanePackage&) { --running, ++ends[text]; };
        Network->SessionSend(package);
        if (chance() % 3 == 0) Until([&] { return running == 0; }, 20);
    }
    ASSERT_TRUE(Until([&] { return running == 0; }));
    EXPECT_EQ(ends.size(), 150u);
    for (const auto& [text, count] : ends) {
        EXPECT_EQ(count, 1) << text;
        EXPECT_FALSE(VanePackage::IsSyncLocked(text)) << text;
    }
    EXPECT_GT(arrived.size(), 40u) << "50 wait for her at most";

    Enter("a", "");
    ASSERT_TRUE(Network->SetupInitialConnection());
    Inbox->MessagesPerPage = 20;
    Inbox->MessagesCount = 1;
    for (int page = 0; page <= Inbox->GetMaxPage(); ++page) {
        Inbox->LoadMessages(page);
        ASSERT_TRUE(Until([&] { return !Inbox->IsLoadingMessages(); }));
    }
    std::map<std::string, int> found;
    for (const auto& [id, message] : Inbox->Messages) ++found[message->Text];
    for (const std::string& text : arrived) EXPECT_EQ(found[text], 1) << text;
    for (const auto& [text, count] : found) EXPECT_EQ(count, 1) << text;
}

}  // namespace
