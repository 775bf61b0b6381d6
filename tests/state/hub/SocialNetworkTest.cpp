/*
 * Checks the account link with a scripted social network: the button's visibility, a refused
 * sign-in and a successful one. Login() asks the network to sign in; on success its token goes to
 * the server, whose reply brings the number of friends.
 */
#include "engine/device/Reporting.h"
#include "engine/ui/Label.h"
#include "net/boxes/NetBoxes.h"
#include "state/player/ServerFacebook.h"
#include "support/ScriptedServer.h"

namespace {

// A social network whose sign-in fails with the text in `Refusal`; an empty text lets it succeed.
struct Friends : engine::SocialNetworkService {
    std::string Refusal{};
    bool SignedIn = false;
    void Initialise(const std::string&) override {}
    void Event(const std::string&, const Values&) override {}
    bool IsInitialised() const override { return true; }
    bool IsSignedIn() const override { return SignedIn; }
    std::string AccessToken() const override { return "proof"; }
    // Calls back before it returns, so a test can check the result right after Login().
    void SignIn(std::function<void(bool, const std::string&)> done) override {
        SignedIn = Refusal.empty();
        done(SignedIn, Refusal);
    }
    void SignOut() override {}
};

class SocialNetworkTest : public ScriptedServer, protected NetBoxes {
  protected:
    void SetUp() override {
        ScriptedServer::SetUp();
        NetBoxes::Use(this);
    }
    void TearDown() override {
        // The fixture itself is the registered message box and must be unregistered before it
        // goes.
        NetBoxes::Use(nullptr);
        engine::Reporting::UseSocial(nullptr);
        ScriptedServer::TearDown();
    }
    // A test that needs a social network must install it first, since the button's visibility is
    // checked right after this.
    void Make() {
        Link = &engine::Object::Create("Link").Add<ServerFacebook>();
        Link->LoginButton = engine::Object::Create("Button");
        Link->StatusLabel = Link->LoginButton->Add<engine::Label>();
        Frames();
    }
    void ShowMessage(const Message& message) override { Shown = message.Text; }

    ServerFacebook* Link = nullptr;
    std::string Shown{};
};

TEST_F(SocialNetworkTest, WithoutASocialNetworkTheLoginButtonIsHidden) {
    Make();
    EXPECT_FALSE(Link->LoginButton->IsActive());
}

TEST_F(SocialNetworkTest, ThePlayerLinksHisAccount) {
    auto service = std::make_unique<Friends>();
    // Ownership passes to Reporting on the next line; the reference stays usable until TearDown()
    // removes the service.
    Friends& friends = *service;
    engine::Reporting::UseSocial(std::move(service));
    Make();
    EXPECT_TRUE(Link->LoginButton->IsActive());
    EXPECT_EQ(Link->StatusLabel->Text(), "Connect to Facebook");
    Connect();
    friends.Refusal = "Not today.";
    Link->Login();
    EXPECT_EQ(Shown, "Facebook login failed.\n<#A31919FF>Not today.</color>");
    // A refused sign-in must send nothing to the server.
    EXPECT_EQ(Sent("a", "profile"), nullptr);

    friends.Refusal.clear();
    Link->Login();
    ASSERT_NE(Sent("a", "profile"), nullptr);
    EXPECT_EQ(Sent("a", "profile")->QueryValues().Get("token"), "proof");
    Answer(R"({"friendsFB":{"count":3}})");
    EXPECT_EQ(Link->FriendsCount, 3);
    EXPECT_EQ(Link->StatusLabel->Text(), "Connected");
}

}  // namespace
