/*
 * Tests how a player signs in, leaves his account and comes back, against a local server of its
 * own. Each test begins with Ann, who has a password, signed in and the login menu open. From
 * there the tests log out, wait in Choice() until the menu is ready, and press its buttons or call
 * the network object directly. Beth and Cid are added where players are needed who have no
 * password and are known to this device only. Screens need time to change, so a test waits for a
 * state or lets some frames pass before it looks.
 */
#include "engine/core/Scene.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "gui/GuiTest.h"
#include "gui/boxes/MessageBox.h"
#include "net/session/VaneNetwork.h"
#include "screens/flow/signin/PanelLoginService.h"
#include "screens/flow/signin/PanelNew.h"
#include "support/LocalServer.h"
#include "support/Until.h"

namespace {

class SignInTest : public GuiTest {
  protected:
    void SetUp() override {
        GuiTest::SetUp();
        // Both settings are static and must be in place before the scene loads, as the client
        // starts to connect from there.
        VaneNetwork::UsedBehaviour = LoginBehaviourType::autoLogin;
        VaneConnector::OverrideAddress = Server.Url();
        engine::Scenes::Load("maingame");
        Frames(150);
        VaneNetwork::Instance->StartRegisterNew("ann@quillvane.example", "Ann", "owl", nullptr, nullptr);
        ASSERT_TRUE(Until([] { return VaneNetwork::Instance->Status() == ServerStatus::connected; }));
        ASSERT_EQ(Current(), "PanelLoginService");
    }
    void TearDown() override {
        GuiTest::TearDown();
        // The address would otherwise stay for later tests, although this server ends with its
        // test.
        VaneConnector::OverrideAddress.clear();
    }
    static PanelLoginService& Choice() {
        engine::Ref<PanelLoginService> choice;
        // Both conditions are needed: the menu offers its buttons, and the client is not
        // connecting by itself. The panel is looked up at each poll, as it may not be the same
        // after a restart.
        EXPECT_TRUE(Until([&] {
            choice = At("PanelLoginService").Host().Get<PanelLoginService>();
            return choice->PanelRetry->IsActiveInTree() &&
                   VaneNetwork::Instance->Status() == ServerStatus::disabled;
        })) << "nobody signs him in unasked";
        return *choice;
    }
    static bool IsConnected() { return VaneNetwork::Instance->Status() == ServerStatus::connected; }
    // Two players without a password, who can sign in on this device only.
    static void SignUpBethAndCid() {
        for (const char* name : {"Beth", "Cid"}) {
            VaneNetwork::Instance->LogOut();
            Choice();
            VaneNetwork::Instance->SignIn.SignUpByDevice();
            // The key shows that the server has made the account. Only then can the name be set,
            // which completes the sign-up.
            ASSERT_TRUE(Until([&] { return VaneNetwork::Instance->SharedKey != ""; }));
            VaneNetwork::Instance->SetInitialUsername(name);
            ASSERT_TRUE(Until(&IsConnected));
        }
    }
    LocalServer Server{};
};

TEST_F(SignInTest, TheMenuDoesNotOpenIfThePlayerHasGoneElsewhere) {
    At("PanelMainOptions").Show();
    // The same span in which SetUp() sees the menu open, so a late opening would show.
    Frames(150);
    EXPECT_EQ(Current(), "PanelMainOptions");
}

TEST_F(SignInTest, LeavingADeviceAccountWarnsOnce) {
    VaneNetwork& network = *VaneNetwork::Instance;
    // With these entries stored from the start, the first check proves that they alone bring no
    // warning; what counts is how the player signed in.
    for (const char* key : {"android_lServiceDeviceID", "android_lServiceDeviceSecret"})
        VQPlayerPrefs::SetString(key, "5ec");
    const auto warns = [&] {
        At("PanelLoginService").Show();
        Frames(60);
        At("PanelUnregistered").Show();
        Frames(60);
        return MessageBox::Instance->Host().IsActiveInTree();
    };
    EXPECT_FALSE(warns()) << "a password opens his account anywhere";
    // Set directly, which spares a real sign-in by device.
    network.SignedInBy = SignInKind::device;
    ASSERT_TRUE(warns());
    MessageBox::Instance->ClickCancel();
    Frames(60);
    EXPECT_EQ(Current(), "PanelLoginService");
    // The same way a second time: having been warned once, he is not stopped again.
    EXPECT_FALSE(warns());
}

TEST_F(SignInTest, APlayerWithAPasswordIsAskedForItBeforeADeviceLogin) {
    const int32_t ann = VaneNetwork::Instance->UserID;
    VaneNetwork::Instance->LogOut();
    Choice().ClickLocalService();
    ASSERT_TRUE(MessageBox::Instance->Host().IsActiveInTree());
    MessageBox::Instance->ClickOK();
    Frames(60);
    EXPECT_EQ(Current(), "PanelUnregistered");
    // The number is still Ann's, so the click has not made a new account behind the question.
    EXPECT_EQ(VaneNetwork::Instance->UserID, ann);
}

TEST_F(SignInTest, EachPlayerWhomOnlyThisDeviceKnowsIsOffered) {
    SignUpBethAndCid();
    VaneNetwork::Instance->LogOut();
    Choice().ClickLocalService();
    // Cid signed in last and is offered first; Cancel goes on to the one before him, and OK signs
    // in whoever is named.
    EXPECT_NE(MessageBox::Instance->Text->Text().find("Cid"), std::string::npos);
    MessageBox::Instance->ClickCancel();
    EXPECT_NE(MessageBox::Instance->Text->Text().find("Beth"), std::string::npos);
    MessageBox::Instance->ClickOK();
    ASSERT_TRUE(Until(&IsConnected));
    EXPECT_EQ(VaneNetwork::Instance->Username, "Beth");
}

TEST_F(SignInTest, ARefusedDeviceLoginOffersThePlayersOfThisDevice) {
    SignUpBethAndCid();
    // Makes the sign-in page refuse up to eight times, enough for the attempts that follow on
    // their own.
    Server.Control("fault", R"({"page":"register","times":8,"do":"error","code":"DEVICE"})");
    VaneNetwork::StartAgain();
    const auto says = [](const char* words) {
        // The box may not exist for a while during the restart, hence the check of Instance.
        return MessageBox::Instance && MessageBox::Instance->Text->Text().find(words) != std::string::npos;
    };
    ASSERT_TRUE(Until([&] { return says("refused to sign in") && says("Cid"); }));
    MessageBox::Instance->ClickCancel();
    EXPECT_TRUE(says("Beth"));
    // A new player then signs up, whom the server refuses too.
    for (int i = 0; i < 2; ++i) MessageBox::Instance->ClickCancel();
    auto& choice = *At("PanelLoginService").Host().Get<PanelLoginService>();
    // Waits for the two in this order: first the new attempt must be seen to run, then to have
    // failed. The retry panel alone could still be from before.
    for (const auto& part : {choice.PanelLoading, choice.PanelRetry})
        ASSERT_TRUE(Until([&] { return part->IsActiveInTree(); }));
    Frames(60);
    EXPECT_FALSE(MessageBox::Instance->Host().IsActiveInTree()) << "he reads why";
    choice.ClickLocalService();
    // Only his own click brings the question back, and it begins with Cid again.
    EXPECT_TRUE(says("refused to sign in") && says("Cid"));
    MessageBox::Instance->ClickCancel();
    MessageBox::Instance->ClickOK();
    ASSERT_TRUE(Until(&IsConnected));
    EXPECT_EQ(VaneNetwork::Instance->Username, "Beth");
}

TEST_F(SignInTest, TheFormForANewAccountIsEmptyAfterASignIn) {
    const auto leave = [] {
        VaneNetwork::Instance->LogOut();
        Choice();
        At("PanelNew").Show();
        Frames(60);
        // Joins both fields, so an empty result means that neither has kept anything.
        return PanelNew::Instance->Username->Text() + PanelNew::Instance->Email->Text();
    };
    EXPECT_EQ(leave(), "");
    PanelNew& sheet = *PanelNew::Instance;
    sheet.Username->SetText("Bea");
    sheet.Email->SetText("bea@quillvane.example");
    for (const auto& field : {sheet.Password, sheet.PasswordRepeat}) field->SetText("owl in the attic");
    sheet.ClickSubmitNew();
    ASSERT_TRUE(Until(&IsConnected));
    // Only leads back to the form, so that it can be left half filled before Ann signs in.
    leave();
    PanelNew::Instance->Username->SetText("Dora");  // this account is never created
    VaneNetwork::Instance->StartRegisterExisting("ann@quillvane.example", "owl", nullptr, nullptr);
    ASSERT_TRUE(Until(&IsConnected));
    EXPECT_EQ(leave(), "");
}

}  // namespace
