#include "engine/core/Completions.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/device/SignIn.h"
#include "engine/device/SignedPlayer.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "net/boxes/NetBoxes.h"
#include "net/session/DeviceLogins.h"
#include "support/ExpectedLog.h"
#include "support/ScriptedServer.h"

namespace {

// The platform's account, as the device knows it.
struct Account : engine::SignInService {
    Answer Next{.Success = true, .AuthCode = "code", .IdToken = "identity"};
    bool IsAvailable() const override { return true; }
    void MakeAvailable(std::function<void(bool)>) override {}
    void SignIn(const std::string&, std::function<void(const Answer&)> done) override {
        engine::Completions::Post([this, done = std::move(done)] { done(Next); });
    }
    std::string PlayerName() const override { return "Ann"; }
    void SignOut() override {}
};

struct SignedAccount : engine::SignedPlayerService {
    bool SignedIn = false;
    Answer Next{.Success = true};
    Proof Signed{.Result = {.Success = true},
                 .PublicKeyUrl = "https://keys",
                 .Salt = "ab",
                 .Signature = "c",
                 .Time = 5};
    bool IsSignedIn() const override { return SignedIn; }
    std::string PlayerID() const override { return "G:1"; }
    std::string Alias() const override { return "Ann"; }
    void SignIn(std::function<void(const Answer&)> done) override {
        engine::Completions::Post([this, done = std::move(done)] { done(Next); });
    }
    void Prove(std::function<void(const Proof&)> done) override {
        engine::Completions::Post([this, done = std::move(done)] { done(Signed); });
    }
};

class PlatformLoginTest : public ScriptedServer {
  protected:
    struct Boxes : NetBoxes {
        std::string Shown{};
        Question Asked{};
        void Ask(const Question& question) override { Asked = question; }
        void ShowMessage(const Message& message) override { Shown += message.Text; }
    };
    void SetUp() override {
        ScriptedServer::SetUp();
        NetBoxes::Use(&Shown);
        auto account = std::make_unique<Account>();
        auto signedAccount = std::make_unique<SignedAccount>();
        Platform = account.get();
        SignedPlatform = signedAccount.get();
        engine::SignInService::Use(std::move(account));
        engine::SignedPlayerService::Use(std::move(signedAccount));
        Network->SignIn.SubscribeServiceConnectionUpdated.Subscribe(
            *Connector, [this](ServiceSignIn::ServiceTypes, bool success, const std::string& status,
                               const std::string& code, const std::string& message, bool) {
                Told = success ? status.substr(status.find('\n') + 1) : status + " " + code + " " + message;
            });
    }
    void TearDown() override {
        engine::SignInService::Use(nullptr);
        engine::SignedPlayerService::Use(nullptr);
        NetBoxes::Use(nullptr);
        ScriptedServer::TearDown();
    }
    // Signs in. Returns the service that the request to the server names; empty without a request.
    std::string SignIn() {
        Connector->Sent.clear();
        Network->SignIn.StartRegisterToService();
        Frames(10);
        return Connector->Sent.empty() ? "" : Connector->Sent.back()->QueryValues().Get("service");
    }
    void Link() {
        Network->SignIn.Login_GooglePlay_Manual();
        Frames(10);
    }

    // Whether the file on the disk names the platform: the next run reads it, even if this one crashes now.
    static bool IsPlatformRemembered() {
        return engine::Preferences(engine::DataFolder().Path() / "preferences.json")
                   .GetInt("android_pServiceUse") == 1;
    }

    Account* Platform = nullptr;
    SignedAccount* SignedPlatform = nullptr;
    Boxes Shown{};
    std::string Told{};
};

TEST_F(PlatformLoginTest, ADeviceLoginIsUsedOnlyWithoutAPlatformLogin) {
    for (const auto& [platform, device, id, secret, service] : {std::tuple(0, 0, "", "", "googlePlay"),
                                                                {0, 1, "d1", "5ec", "device"},
                                                                {0, 1, "d1", "", "googlePlay"},
                                                                {0, 1, "", "5ec", "googlePlay"},
                                                                {1, 1, "d1", "5ec", "googlePlay"}}) {
        VQPlayerPrefs::SetInt("android_pServiceUse", platform);
        VQPlayerPrefs::SetInt("android_lServiceUse", device);
        VQPlayerPrefs::SetString("android_lServiceDeviceID", id);
        VQPlayerPrefs::SetString("android_lServiceDeviceSecret", secret);
        EXPECT_EQ(SignIn(), service) << platform << device << id << secret;
    }
}

TEST_F(PlatformLoginTest, WithoutAPlatformAPasswordPlayerNeedsAStoredSession) {
    engine::SignInService::Use(nullptr);
    for (const auto& [kind, key, service, status] :
         {std::tuple(SignInKind::password, "", "", ServerStatus::disconnected),
          {SignInKind::device, "00ff", "device", ServerStatus::registering},
          {SignInKind::none, "", "device", ServerStatus::registering},
          {SignInKind::password, "00ff", "", ServerStatus::connected}}) {
        Network->SignedInBy = kind;
        Network->SharedKey = key;
        EXPECT_EQ(SignIn(), service) << engine::EnumName(kind) << key;
        EXPECT_EQ(Network->Status(), status) << engine::EnumName(kind) << key;
    }
}

TEST_F(PlatformLoginTest, WithoutAPlatformThePlayerMayChooseHisNameLater) {
    constexpr auto Nameless =
        R"({"uid":7,"sid":"ab","skey":"cd","lServiceID":"d1","lServiceKey":"5ec","noUsername":1})";
    ASSERT_EQ(SignIn(), "googlePlay");
    Answer(Nameless);
    EXPECT_FALSE(Shown.Asked.HasCancel);
    engine::SignInService::Use(nullptr);
    ASSERT_EQ(SignIn(), "device");
    Answer(Nameless);
    ASSERT_TRUE(Shown.Asked.HasCancel);
    Told = "nothing";
    Shown.Asked.Done(false, "");
    EXPECT_EQ(Told, "  ") << "no status, no error";
}

TEST_F(PlatformLoginTest, TheFirstDeviceLoginBringsTheSecretThatSignsTheNext) {
    Network->SignIn.GooglePlay_LoginByDevice();
    EXPECT_EQ(Connector->Sent[0]->MakeQuery("").find("&h="), std::string::npos);
    Answer(R"({"uid":7,"sid":"ab","skey":"cd","lServiceID":"d1","lServiceKey":"a-secret"})");
    EXPECT_EQ(Network->Status(), ServerStatus::connected);

    Network->SignIn.GooglePlay_LoginByDevice();
    const std::string query = Connector->Sent[1]->MakeQuery("");
    EXPECT_NE(query.find("&lServiceID=d1"), std::string::npos) << query;
    EXPECT_NE(query.find("&h="), std::string::npos);
    EXPECT_EQ(query.find("a-secret"), std::string::npos);
    EXPECT_EQ(Connector->Sent[1]->SharedKey, "a-secret");
}

TEST_F(PlatformLoginTest, AReplyWithoutAUsableLoginCountsAsNone) {
    constexpr auto Whole = R"({"uid":7,"sid":"ab","skey":"cd","lServiceID":"d1","lServiceKey":"5ec"})";
    const auto spoil = [&](const std::string& key, const std::string& value) {
        std::string reply = Whole;
        const size_t at = reply.find("\"" + key + "\":") + key.size() + 3;
        return reply.replace(at, reply.find_first_of(",}", at) - at, value);
    };
    for (const bool isKnown : {false, true}) {
        for (const char* key : {"uid", "sid", "skey", "lServiceID", "lServiceKey"})
            for (const char* value : {"null", "[]", "\"\""}) {
                const bool isEnough = isKnown && key[0] == 'l';
                Connector->Sent.clear();
                Network->SignIn.GooglePlay_LoginByDevice();
                Answer(spoil(key, value));
                Frames(5, 0.5);
                EXPECT_EQ(Connector->Sent.size(), isEnough ? 1u : 2u) << key << value << isKnown;
                EXPECT_EQ(DeviceLogins::All().size(), isKnown ? 1u : 0u) << key << value;
            }
        Answer(Whole);
        ASSERT_EQ(DeviceLogins::All().size(), 1u);
        EXPECT_EQ(DeviceLogins::All()[0].Secret, "5ec");
        EXPECT_EQ(Network->Status(), ServerStatus::connected);
    }
}

TEST_F(PlatformLoginTest, ALoginThatAServerRefusesIsKeptAndTriedAgain) {
    const auto refuse = [&] {
        for (int tries = 0; tries < 4; ++tries) {
            Answer(R"({"error":"DEVICE","errortext":"Not known."})");
            Frames(5, 0.5);
        }
    };
    const auto login = [&] { return Connector->Sent.back()->QueryValues().Get("lServiceID"); };
    const auto key = [&] { return Connector->Sent.back()->SharedKey; };
    const auto getNew = [&](const std::string& id, const std::string& secret) {
        Network->SignIn.SignUpByDevice();
        EXPECT_EQ(login(), "");
        Answer(R"({"uid":7,"sid":"ab","skey":"cd","lServiceKey":")" + secret + R"(","lServiceID":")" + id +
               "\"}");
    };
    getNew("old", "a1");
    Network->SignIn.GooglePlay_LoginByDevice();
    refuse();
    EXPECT_EQ(Told, "Authorization Failed DEVICE Not known.");
    EXPECT_EQ(Network->SignIn.RefusedLogin(), 0);
    getNew("old", "b2");  // from another server that gives the same ID
    EXPECT_FALSE(Network->SignIn.RefusedLogin());

    Network->SignIn.GooglePlay_LoginByDevice();
    EXPECT_EQ(key(), "b2");
    refuse();
    EXPECT_EQ(key(), "b2") << "nobody becomes somebody else unasked";
    Network->SignIn.LoginByDevice(1);
    EXPECT_EQ(key(), "a1");
    Answer(R"({"uid":7,"sid":"ab","skey":"cd"})");
    Network->SignIn.GooglePlay_LoginByDevice();
    EXPECT_EQ(key(), "a1") << "from now on";
}

TEST_F(PlatformLoginTest, NoPlayerIsRegisteredIfHisLoginCannotBeStored) {
    const auto file = engine::DataFolder().Path() / "preferences.json";
    std::filesystem::remove(file);
    std::filesystem::create_directory(file);  // nothing can be written in its place
    Network->SignIn.GooglePlay_LoginByDevice();
    Frames(3);
    EXPECT_TRUE(Connector->Sent.empty());
    EXPECT_EQ(Shown.Shown, VaneNetwork::NoRoom);
    EXPECT_EQ(Told, std::string("Authorization Failed DISK ") + VaneNetwork::NoRoom);
    std::filesystem::remove(file);
    Network->SignIn.GooglePlay_LoginByDevice();
    EXPECT_EQ(Connector->Sent.size(), 1u);
}

TEST_F(PlatformLoginTest, ThePlatformsAccountBecomesAnAccountOfTheGame) {
    ASSERT_EQ(SignIn(), "googlePlay");
    EXPECT_EQ(Told, "Authorizing");
    EXPECT_EQ(Connector->Sent[0]->PostValues().Get("token"), "code");
    EXPECT_EQ(Connector->Sent[0]->PostValues().Get("token2"), "identity");
    Answer(R"({"error":"E1","errortext":"Not now."})");
    EXPECT_EQ(Told, "Authorization Failed E1 Not now.");
    EXPECT_TRUE(IsPlatformRemembered());

    ASSERT_EQ(SignIn(), "googlePlay");
    Answer(R"({"uid":7,"sid":"ab","skey":"cd","services":["googleplay"]})");
    EXPECT_EQ(Network->Status(), ServerStatus::connected);
    EXPECT_TRUE(Network->HasLoginService("googleplay"));
}

TEST_F(PlatformLoginTest, DevelopersCanLetTheFirstTwoAttemptsFail) {
    VQPlayerPrefs::SetInt("gpSfal", 1);
    for (int attempt = 0; attempt < 2; ++attempt) {
        EXPECT_EQ(SignIn(), "");
        EXPECT_EQ(Told, "Connection Failed 16 SIGN_IN_CANCELLED");
    }
    EXPECT_EQ(SignIn(), "googlePlay");
}

TEST_F(PlatformLoginTest, AccountsAreLinkedAndTheButtonWorksAgainAfterAnyAnswer) {
    Connect();
    for (const auto& [reply, said] : {std::pair(R"({"result":0})", ""),
                                      {R"({"serverstatus":0})", ""},
                                      {R"({"error":"E1","errortext":"Taken."})",
                                       "Connection to Google Play (\u2068Ann\u2069) failed:\nTaken."},
                                      {R"({"result":1,"services":["googleplay"]})",
                                       "Account is now connected to Google Play (\u2068Ann\u2069)."}}) {
        Shown.Shown.clear();
        Connector->Sent.clear();
        Link();
        Link();  // while the first is on its way
        ASSERT_EQ(Connector->Sent.size(), 1u) << reply;
        EXPECT_EQ(Connector->Sent[0]->QueryValues().Get("action"), "connect");
        EXPECT_FALSE(Connector->Sent[0]->QueryValues().Has("sid"));
        Answer(reply);
        EXPECT_EQ(Shown.Shown, said);
    }
    EXPECT_TRUE(IsPlatformRemembered());
}

TEST_F(PlatformLoginTest, ASignatureProvesThePlayerOfTheOtherPlatform) {
    Network->GameCenter.Login_GameCenter();
    Frames(3);
    ASSERT_EQ(Connector->Sent.size(), 1u);
    std::string asked;
    for (const auto& [key, value] : Connector->Sent[0]->QueryValues())
        if (!key.starts_with("dev") && !key.starts_with("tz")) asked += key + "=" + value + " ";
    EXPECT_EQ(asked,
              "a=loginService service=gameCenter username=Ann url=https://keys playerID=G:1 time=5 "
              "salt=YWI= sig=Yw== v=1.0 ");
    EXPECT_FALSE(ExpectedLog::Has("Yw=="));
    Answer(R"({"uid":7,"sid":"ab","skey":"cd"})");
    EXPECT_EQ(Network->Status(), ServerStatus::connected);
}

TEST_F(PlatformLoginTest, TheOtherPlatformsFailuresAreToldAndTriedAgain) {
    SignedPlatform->Next = {.ErrorCode = 3, .ErrorText = "offline"};
    Network->GameCenter.Login_GameCenter();
    Frames(3);
    EXPECT_EQ(Told, "Connection Failed 3 offline");
    SignedPlatform->SignedIn = true;
    SignedPlatform->Signed.Result = {.ErrorCode = 4, .ErrorText = "unsigned"};
    Network->GameCenter.LoginRetry_GameCenter();
    Frames(1, 1.5);
    EXPECT_EQ(Told, "Connection Failed 3 offline");
    Frames(3, 1);
    EXPECT_EQ(Told, "Connection Failed 4 unsigned");
    SignedPlatform->Signed.Result = {.Success = true};
    Network->GameCenter.LoginRetry_GameCenter();
    Frames(3, 1);
    EXPECT_EQ(Connector->Sent.size(), 1u);
}

}  // namespace
