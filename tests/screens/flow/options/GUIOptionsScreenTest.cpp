/*
 * Clicks through the options screen and checks its labels, the stored settings and the requests
 * for a new name or a reset story. The test is the server: a click opens a box, Confirm sends the
 * request, and then Answer, LoseConnection or Drop ends it. The loading box tells whether the game
 * still waits, and must be gone after every kind of failure. Some tests stop the game clock first,
 * because the options are also used in a paused battle, where waiting and boxes must still work.
 */
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Clock.h"
#include "engine/core/Prototype.h"
#include "engine/core/Screen.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "foundation/device/SaveObject.h"
#include "gui/boxes/LoadingBox.h"
#include "gui/boxes/MessageBox.h"
#include "gui/boxes/MessageBoxInput.h"
#include "gui/buttons/GUIButton.h"
#include "gui/counters/GUICounter.h"
#include "gui/counters/InfoBarCampaign.h"
#include "gui/screens/GUIRoot.h"
#include "gui/screens/InGameMessage.h"
#include "screens/flow/options/GUIOptionsScreen.h"
#include "screens/flow/options/PanelMainOptions.h"
#include "screens/shared/Offers.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/player/GameOptions.h"
#include "state/player/ServerUser.h"
#include "support/ScriptedServer.h"

namespace {

// The options in a screen of their own, as in the menu and in a paused battle.
class GUIOptionsScreenTest : public ScriptedServer {
  protected:
    void SetUp() override {
        engine::StartEngine();
        engine::Screen::Set({1280, 720}, 160);
        ScriptedServer::SetUp();
        engine::Prototype::Enter(
            engine::Build(engine::ParseNode(
                R"(<scene><use template="config/All"/><use template="state/hub/GameManager"/>
            <widget name="Canvas"><Canvas/><use template="gui/screens/GUIRoot">
                <at path="Screens"><use template="Screen" name="MainGUI"><GUIScreen ScreenContent="Content" DefaultChildScreen="Menu"/>
                    <use template="Screen" name="Menu"><GUIScreen ScreenContent="Content"/></use>
                    <use template="screens/flow/options/PanelMainOptions"/>
                </use></at>
                <at path="UnderBoxes"><use template="gui/counters/InfoBarCampaign"/></at>
            </use></widget></scene>)",
                "test.xml")),
            nullptr, true);
        Frames(3);
        Connect();
        // Marked as loaded by hand, since no test here sends rules or crafting data.
        Hub().RulesLoaded = Hub().CraftLoaded = true;
        // The tests calculate with these two numbers: 450 gems, of which a new name costs 100.
        Campaign().Gold2 = 450;
        Campaign().NameChangeGemCost = 100;
        // Opens the options from the main options panel, so that going back has a place to return
        // to.
        GUIElementHidden::Visit(PanelMainOptions::Instance->OptionsScreen->Host(),
                                *PanelMainOptions::Instance);
        Frames(5);
        // Drops what the start has requested, so that a search or back() finds only requests made
        // by the test.
        Connector->Sent.clear();
    }
    void TearDown() override {
        ScriptedServer::TearDown();
        engine::ResetEngine();
    }
    static Quillvane::GameManager& Hub() { return *Quillvane::GameManager::Instance; }
    static ServerCampaign& Campaign() { return *Quillvane::GameManager::Campaign(); }
    static GUIOptionsScreen& Widget() { return *PanelMainOptions::Instance->OptionsScreen; }
    static bool Waits() { return LoadingBox::Instance->Host().IsActive(); }
    // Confirms the open box, and returns its title.
    static std::string Confirm() {
        // Read before confirming, because the next question may open in the same box and replace
        // the title.
        const std::string title = MessageBox::Instance->Title->Text();
        MessageBox::Instance->ClickOK();
        EXPECT_TRUE(MessageBox::Instance->Host().IsActive()) << "it wants a long press";
        MessageBox::Instance->ClickOKHold();
        Frames(5);
        return title;
    }
    // Ends with an error message, the box to confirm the price, or an offer of gems, depending on
    // the name and on the gems the player has.
    void AskForName(const std::string& name) {
        Widget().ClickChangeName();
        MessageBoxInput::Instance->InputText->SetText(name);
        MessageBoxInput::Instance->ClickOK();
        Frames(5);
    }
    void ResetStory() {
        Widget().ClickResetStory();
        // A reset takes three confirmations in this order; the request is sent after the last.
        for (const char* title : {"Confirm", "Confirm Again", "And... Again"}) EXPECT_EQ(Confirm(), title);
    }
    void LoseConnection() {
        // The newest request comes back with an error instead of a reply, by the same way a
        // received package takes.
        const PackagePointer lost = Connector->Sent.back();
        lost->Error = true;
        lost->ErrorCode = "WWW";
        Connector->ProcessReceivedPackage(lost);
        Frames();
        EXPECT_FALSE(Waits()) << "the line may be gone for long";
        Answer(R"({"campaign":{"gold2":450}})");  // the player's data are loaded anew
    }
    void ExpectNewGameAfter(const std::function<void()>& end) {
        // With the clock standing still, the wait below can end only if it does not count game
        // time.
        engine::Clock::SetPause(0);
        ResetStory();
        ASSERT_TRUE(Sent("type", "resetStory"));
        end();
        // The loading box has to stay for these 25 frames even though the request has ended; the
        // new game is there ten frames later.
        Frames(25);
        EXPECT_TRUE(Waits());
        Frames(10);
        EXPECT_TRUE(GUIRoot::Instance->Host().Find("Screens/MainGUI/PanelReady"));
        // The new game must run again, whatever pause the old one was left in.
        EXPECT_EQ(engine::Clock::Pause(), 1);
    }
    // The request gets no answer, as when the server is closed.
    void Drop() {
        // Takes the whole list and leaves an empty one. The pointer is copied out of the temporary
        // list, so the package can still be used in the next lines.
        const PackagePointer lost = std::exchange(Connector->Sent, {}).back();
        lost->CancelRequest();
        VaneConnector::Abandon(*lost);
    }
};

TEST_F(GUIOptionsScreenTest, ChangedOptionsAreShownAtOnceAndStored) {
    GUIOptionsScreen& widget = Widget();
    widget.ClickDisplayCards();
    widget.ClickGameSpeed();
    widget.ClickEnemyHUD();
    widget.ClickLongpress();
    for (int i = 0; i < 3; ++i) widget.ClickZoomMode();
    widget.ValueMusicVolume->SetValue(33);
    EXPECT_EQ(widget.ValueDisplayCards->Text(), "Fast");
    EXPECT_EQ(widget.ValueHUD->Text(), "Selected") << "a new player sees them always";
    EXPECT_EQ(widget.ValueZoomMode->Text(), "Far") << "once around";
    EXPECT_EQ(GameOptions::Instance->VolumeMusic, 33);
    // The player's own options are stored with each click, so they can be read back before the
    // screen is closed.
    const auto player = SaveObject::Load("uOpt55");
    ASSERT_TRUE(player);
    // Joined, the three values need one comparison: Fast, Fast and Attack.
    EXPECT_EQ(player->GetString("cardSpd") + player->GetString("animSpd") + player->GetString("longpr"),
              "FastFastAttack");
    // Loads the save anew at each call, so it tells what is stored and not what is in memory. A
    // missing save throws and fails the test.
    const auto storedVolume = [] { return SaveObject::Load("gOpt").value().GetInt("vMus"); };
    EXPECT_NE(storedVolume(), 33) << "the finger still moves it";
    PanelMainOptions::Instance->ClickBack();
    EXPECT_EQ(storedVolume(), 33);
}

TEST_F(GUIOptionsScreenTest, BackClosesWhatLiesOverTheOptionsFirst) {
    // Lies over the options, so the first press of the back key may close only this and the second
    // the options.
    Widget().ShowDebugScreen(true);
    GUIRoot::Instance->ClickBackKey();
    Frames(5);
    EXPECT_FALSE(Widget().DebugScreen->IsActive());
    EXPECT_TRUE(Widget().Host().IsActiveInTree());
    GUIRoot::Instance->ClickBackKey();
    Frames(5);
    EXPECT_FALSE(Widget().Host().IsActiveInTree());
}

TEST_F(GUIOptionsScreenTest, TheNameCanBeChangedWhileABattleIsPaused) {
    engine::Clock::SetPause(0);
    // Given a user of its own, so that the test can see the new name arrive there too.
    Hub().UserData = std::make_shared<ServerUser>();
    // This name is refused on the spot with an error message, without a box to confirm.
    AskForName("a-b");
    EXPECT_GT(GUIRoot::Instance->ErrorMessage->Host().Get<engine::CanvasGroup>()->Alpha(), 0.9F);
    // The spaces around the name must be gone in the request.
    AskForName("  Hilda ");
    EXPECT_EQ(Confirm(), "Confirm");
    ASSERT_TRUE(Sent("name", "Hilda"));
    EXPECT_TRUE(Waits());
    // The 100 gems are paid, 450 - 100 = 350, and ncg brings the price of the next change.
    Answer(R"({"nameChangeOK":1,"uname":"Hilda","campaign":{"gold2":350,"ncg":200}})");
    Frames(25);
    // The answer is there, but the loading box stays for a minimum time: still open after 25
    // frames, closed after 35.
    EXPECT_TRUE(Waits());
    Frames(10);
    EXPECT_FALSE(Waits());
    EXPECT_EQ(MessageBox::Instance->Title->Text(), "Name Changed");
    EXPECT_EQ(Network->Username, "Hilda");
    EXPECT_EQ(Hub().UserData->Name, "Hilda");
    EXPECT_EQ(Widget().LabelChangeNameGemCost->Text(), "200");
    EXPECT_EQ(InfoBarCampaign::Instance->GemCounter->Value(), 350);
}

TEST_F(GUIOptionsScreenTest, AFailedRequestBlocksNothing) {
    // Both ways to fail are tried on both requests, one after the other in the same screen, so a
    // wait left over from one would show in the next.
    const std::function<void()> ends[] = {[this] { AnswerWithoutNews(); }, [this] { Drop(); }};
    for (const auto& end : ends) {
        AskForName("Hilda");
        Confirm();
        EXPECT_TRUE(Waits());
        end();
        Frames(5);
        EXPECT_FALSE(Waits());
        ResetStory();
        EXPECT_TRUE(Waits());
        end();
        Frames(5);
        EXPECT_FALSE(Waits());
    }
    AskForName("Hilda");
    Confirm();
    LoseConnection();
    Frames(5);
    EXPECT_FALSE(Waits());
    // A lost request must not take gems on the player's side.
    EXPECT_EQ(Campaign().Gold2, 450);
}

// Another device may have changed the name meanwhile, which raises the price.
TEST_F(GUIOptionsScreenTest, ARisenPriceIsNotPaidButShownOnTheButton) {
    AskForName("Hilda");
    Campaign().NameChangeGemCost = 200;
    Confirm();
    // The price was fixed when the box opened, so the request names the 100 that the player agreed
    // to, although the campaign now says 200. That lets the server refuse.
    EXPECT_EQ(Sent("type", "nameChange")->QueryValues().Get("c"), "100");
    Answer(R"({"error":"PRICE","errortext":"The price is now 200 gems.","errorShow":1})");
    Frames(5);
    // Answers the reload of the player's data that follows the refusal; it brings the new price to
    // the button.
    Answer(R"({"campaign":{"gold2":450,"ncg":200}})");
    Frames(5);
    EXPECT_FALSE(Waits());
    EXPECT_EQ(Widget().LabelChangeNameGemCost->Text(), "200");
}

TEST_F(GUIOptionsScreenTest, MissingGemsAreOffered) {
    struct Shop : Offers {
        int32_t Missing = 0;
        bool SellGems(int32_t missing) override {
            Missing = missing;
            return true;
        }
    } shop;
    Offers::Use(&shop);
    // 40 gems against a price of 100 leave 60 to be offered.
    Campaign().Gold2 = 40;
    AskForName("Hilda");
    // The shop is a local object, so it is withdrawn before it goes out of scope.
    Offers::Use(nullptr);
    EXPECT_EQ(shop.Missing, 60);
    EXPECT_FALSE(MessageBox::Instance->Host().IsActive());
}

TEST_F(GUIOptionsScreenTest, AResetStoryLoadsTheGameAgain) {
    ExpectNewGameAfter([this] { Answer(R"({"resetStoryOK":1})"); });
}
TEST_F(GUIOptionsScreenTest, AnUnansweredResetLoadsTheGameAgainToo) {
    ExpectNewGameAfter([this] { LoseConnection(); });
}

TEST_F(GUIOptionsScreenTest, TheLinkToThePlatformsAccountTellsHowItWent) {
    // Raises a failed connection and returns the message. The box keeps its text after it is
    // closed, so it can be read after the click.
    const auto fail = [this](const char* code) {
        Network->SignIn.SubscribeServiceConnectionUpdated.Raise(ServiceSignIn::ServiceTypes::Provider, false,
                                                                "", code, "The owl said no.", false);
        MessageBox::Instance->ClickOK();
        return MessageBox::Instance->Text->Text();
    };
    // The code 12501 has a text of its own; for another code the message that came with it is
    // shown.
    EXPECT_EQ(fail("12501"), "Connection to Google Play failed:\nCancelled by user.");
    EXPECT_EQ(fail("7"), "Connection to Google Play failed:\nThe owl said no.");
    const GUIButton& button = *Widget().ButtonConnectGooglePlay;
    EXPECT_TRUE(button.Interactable());
    // Plays a registration whose answer lists googleplay among the linked services. The button is
    // checked after the signal that the connection is done.
    const PackagePointer linked = VanePackage::Make("register", OrderKind::Once);
    linked->ResponseJSON =
        engine::Json::Parse(R"({"uid":55,"sid":"ab12","skey":"00ff","services":["googleplay"]})");
    Network->InitialRegistrationCallback(*linked);
    Network->SignIn.SubscribeServiceIngameConnectionDone.Raise();
    EXPECT_FALSE(button.Interactable());
    EXPECT_EQ(Widget().ButtonConnectGooglePlayText->Text(), "Google\nPlay:\nLinked");
}

TEST_F(GUIOptionsScreenTest, HiddenButtonsOpenTheDevelopersOptionsInTheirOrderOnly) {
    GUIOptionsScreen& widget = Widget();
    // Returns whether the row for the server override has appeared, which is the sign that the
    // hidden options are open.
    const auto tap = [&](std::initializer_list<int> buttons) {
        for (const int button : buttons) widget.ClickMisc(button);
        return widget.ValueServerOverride->Host().Parent()->IsActive();
    };
    EXPECT_FALSE(tap({0, 0, 0, 0, 0, 0, 0, 0, 0, 0})) << "without an order none does";
    widget.MiscOrder = {0, 1, 2, 3, 0, 1, 2, 3, 0};
    // The first five taps fit, but the sixth should be a 1 and is a 0, so the order is broken.
    EXPECT_FALSE(tap({0, 1, 2, 3, 0, 0, 1, 2, 3, 0})) << "a wrong one does not count as the first";
    Frames(51);
    EXPECT_FALSE(tap({0, 1, 2, 3, 0}));
    Frames(51);
    // Together with the five taps before the pause these would make the nine of the order, so only
    // the pause of 51 frames can have undone them.
    EXPECT_FALSE(tap({1, 2, 3, 0})) << "too late";
    Frames(51);
    EXPECT_TRUE(tap({0, 1, 2, 3, 0, 1, 2, 3, 0}));

    for (int i = 0; i < 5; ++i) widget.ClickMisc2();
    Frames(51);
    // After the pause this tap counts as the first. Five more without a pause make six and turn
    // the log on.
    widget.ClickMisc2();
    EXPECT_FALSE(GameOptions::Instance->IsDebugLog);
    for (int i = 0; i < 5; ++i) widget.ClickMisc2();
    EXPECT_TRUE(GameOptions::Instance->IsDebugLog);
}

}  // namespace
