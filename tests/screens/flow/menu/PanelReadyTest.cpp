/*
 * Plays the server for the main menu and checks where its buttons lead and what it shows by
 * itself. SetUp builds the hub and a scene with the menu, the map, the story and the loading
 * panel. It leaves the menu waiting for its data, so a test goes on with LoadInfo, whose last
 * reply holds the player's state. After that it clicks, lets frames pass, and looks at the active
 * screen, the open box or the requests sent.
 */
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/Screen.h"
#include "engine/ui/Label.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "gui/elements/UIFader.h"
#include "gui/screens/GUIRoot.h"
#include "screens/campaign/ModalDailyGems.h"
#include "screens/campaign/ModalDailyLogin.h"
#include "screens/flow/menu/PanelReady.h"
#include "screens/shared/Offers.h"
#include "state/ads/ServerAds.h"
#include "state/campaign/ServerCampaign.h"
#include "state/crafting/ServerCrafting.h"
#include "state/hub/GameManager.h"
#include "state/quests/ServerQuests.h"
#include "state/store/ServerStore.h"
#include "state/war/ServerWar.h"
#include "support/ScriptedServer.h"

namespace {

// The menu, with the test as its server.
class PanelReadyTest : public ScriptedServer {
  protected:
    void SetUp() override {
        engine::StartEngine();
        engine::Screen::Set({1920, 1080}, 160);
        ScriptedServer::SetUp();
        engine::Object& object = engine::Object::Create("Hub");
        // The object stays inactive until the hub has the pointers to its parts, so that they are
        // set when it becomes active.
        object.SetActive(false);
        Hub = &object.Add<Quillvane::GameManager>();
        Hub->ServerCampaign = Campaign = &object.Add<ServerCampaign>();
        Hub->ServerQuests = &object.Add<ServerQuests>();
        Hub->ServerStore = &object.Add<ServerStore>();
        Hub->ServerCrafting = &object.Add<ServerCrafting>();
        Hub->ServerWar = &object.Add<ServerWar>();
        Hub->ServerAds = &object.Add<ServerAds>();
        object.SetActive(true);
        engine::Prototype::Enter(
            engine::Build(engine::ParseNode(
                R"(<scene><use template="config/All"/><use template="screens/campaign/MapManager"/>
            <widget name="Canvas"><Canvas/><use template="gui/screens/GUIRoot">
                <at path="Screens"><use template="Screen" name="MainGUI"><GUIScreen ScreenContent="Content" DefaultChildScreen="PanelReady"/>
                    <use template="screens/flow/menu/PanelReady"/>
                    <use template="screens/campaign/PanelCampaignMap"/>
                    <use template="screens/flow/story/PanelStory"/>
                    <use template="screens/shared/PanelLoadLevel"/>
                </use></at>
                <at path="Boxes"><use template="screens/campaign/ModalDailyLogin"/><use template="screens/campaign/ModalDailyGems"/>
                    <use template="screens/flow/documents/ModalTextBox"/></at>
            </use></widget></scene>)",
                "test.xml")),
            nullptr, true);
        Frames(3);
        Connect();
        Frames();
        PanelReady::Instance->Show();
        Frames(5);
    }
    void TearDown() override {
        ScriptedServer::TearDown();
        engine::ResetEngine();
    }
    // Answers the last request whose page or action is `request`.
    void AnswerTo(const std::string& request, const std::string& reply) {
        // Runs from the newest request to the oldest. The index is tested before it is lowered, so
        // three requests are visited as 2, 1, 0 and an empty list ends the loop at once, though
        // size_t cannot be negative.
        for (size_t i = Connector->Sent.size(); i-- > 0;) {
            const VanePackage& package = *Connector->Sent[i];
            if (package.Page == request || package.QueryValues().Get("a") == request)
                return Connector->Answer(i, reply);
        }
        FAIL() << "nobody asked for " << request;
    }
    void LoadInfo(const std::string& info) {
        // The order matters: AnswerTo fails for a page that has not been requested, and the frames
        // after each reply give the game time to ask for the next. Only fullinfo carries the
        // test's data.
        for (const char* page : {"changelog", "rules", "craftcards", "events_future", "fullinfo"}) {
            // The std::string makes this a comparison of characters; two plain literals would be
            // compared by address.
            AnswerTo(page, page == std::string("fullinfo") ? info : "{}");
            Frames(2);
        }
    }
    // Returns the name of the screen that the campaign button has led to, after ten frames for the
    // change.
    static std::string Play() {
        PanelReady::Instance->ClickCampaign();
        Frames(10);
        return GUIScreen::CurrentActiveScreen()->Host().Name();
    }
    // Compares identities, so another box of the same type does not count. A null modal screen
    // stays null in the cast and counts as not open.
    static bool IsOpen(const GUIElement& box) {
        return dynamic_cast<const GUIElement*>(GUIRoot::Instance->ModalScreen()) == &box;
    }

    Quillvane::GameManager* Hub = nullptr;
    ServerCampaign* Campaign = nullptr;
};

TEST_F(PanelReadyTest, ANewPlayerHearsTheStoryBeforeHisFirstBattle) {
    LoadInfo(R"({"campaign":{"started":0}})");
    EXPECT_TRUE(PanelReady::Instance->FullMenuFirstTime->IsActiveInTree());
    EXPECT_EQ(Play(), "PanelStory");
    // Nobody clicks here: the story has to run to its end by itself and then start the battle.
    Frames(600);
    EXPECT_EQ(GUIScreen::CurrentActiveScreen()->Host().Name(), "PanelLoadLevel");
    const VanePackage* asked = Sent("a", "newgame");
    ASSERT_TRUE(asked);
    EXPECT_EQ(asked->QueryValues().Get("area"), "6");
}

TEST_F(PanelReadyTest, OnlyAnAccountOfThisDeviceIsOfferedAnEmail) {
    for (const auto& [kind, offer] : {std::pair(SignInKind::device, "Use e-mail"),
                                      {SignInKind::password, "Log out"},
                                      {SignInKind::platform, "Log out"}}) {
        // Set before the data are loaded, because the label is read as that load leaves it.
        VaneNetwork::Instance->SignedInBy = kind;
        LoadInfo(R"({"campaign":{"started":0}})");
        EXPECT_EQ(PanelReady::Instance->LabelAccount->Text(), offer);
    }
}

TEST_F(PanelReadyTest, AStartedCampaignLeadsToTheMap) {
    LoadInfo(R"({"campaign":{"started":1}})");
    EXPECT_TRUE(PanelReady::Instance->FullMenuRegular->IsActiveInTree());
    EXPECT_EQ(Play(), "PanelCampaignMap");
}

TEST_F(PanelReadyTest, ARunningBattleGoesOn) {
    LoadInfo(R"({"campaign":{"started":1,"gameID":41}})");
    EXPECT_TRUE(PanelReady::Instance->ResumeCampaign->IsActive());
    // The running game has priority over the map, which a started campaign without a gameID would
    // open.
    EXPECT_EQ(Play(), "PanelLoadLevel");
    EXPECT_TRUE(Sent("gameid", "41"));
}

TEST_F(PanelReadyTest, ARunningRaidIsOpenAlsoIfRaidsAreLocked) {
    LoadInfo(R"({"campaign":{"started":0,"wGameID":42}})");
    const PanelReady& menu = *PanelReady::Instance;
    EXPECT_TRUE(menu.ButtonRaids->Host().IsActiveInTree()) << "though he has not begun the story";
    EXPECT_TRUE(menu.ButtonRaids->Interactable());
    PanelReady::Instance->ClickWar();
    Frames(10);
    EXPECT_TRUE(Sent("gameid", "42"));
}

TEST_F(PanelReadyTest, TheLoadingPanelShowsUntilThePlayersDataHaveCome) {
    const PanelReady& menu = *PanelReady::Instance;
    EXPECT_FALSE(menu.FullMenu->IsVisible());
    // The loading panel is held back at first and has to appear within the next 20 frames if no
    // data come.
    EXPECT_FALSE(menu.LoadingPanel->IsVisible());
    Frames(20);
    EXPECT_TRUE(menu.LoadingPanel->IsVisible());
    LoadInfo(R"({"campaign":{"started":1}})");
    EXPECT_FALSE(menu.LoadingPanel->IsVisible());
    // The loading panel goes at once, but the menu gets 15 frames to reach its full opacity.
    Frames(15);
    EXPECT_FLOAT_EQ(menu.FullMenu->Opacity(), 1);
}

TEST_F(PanelReadyTest, MessagesOfTheServerAreShownOneAfterAnother) {
    // The text is JSON inside a JSON string, hence the escaped quotes. The day is used twice: for
    // "3" the tl is 3 and the only reward in txt is stored under the key "3".
    const auto login = [](const char* day) {
        return std::string(R"({"t":"dailyLogin","tl":")") + day + R"(","txt":"{\"rws\":{\")" + day +
               R"(\":{\"t\":\"gold\",\"v\":5,\"a\":1}}}"})";
    };
    // Five messages wait: a plain one, three daily logins and the timed gems. The logins with day
    // 9 and with an empty text come before the one with day 3.
    LoadInfo(
        R"({"campaign":{"started":1},"ini":{"quest":{"dt":60},"store":{"refresh":60},"craft":{"cj":[]}},)"
        R"("msgs":[{"t":"gold","tl":"Hello","txt":"You"},)" +
        login("9") + "," + R"({"t":"dailyLogin","txt":"{}"},)" + login("3") +
        R"(,{"t":"gemsTime","txt":"{\"claim\":{\"id\":\"g\"},\"rws\":{\"v\":5},\"tl\":2}"}]})");
    PanelReady::Instance->Show();
    Frames(10);
    ASSERT_TRUE(IsOpen(*MessageBox::Instance));
    EXPECT_EQ(MessageBox::Instance->Title->Text(), "Hello");
    MessageBox::Instance->ClickOK();
    Frames(30);
    ASSERT_TRUE(IsOpen(*ModalDailyLogin::Instance)) << "the two that make no sense close by themselves";
    // One click is enough for three logins, as the other two are gone already.
    ModalDailyLogin::Instance->ClickScreen();
    Frames(10);
    ASSERT_TRUE(IsOpen(*ModalDailyGems::Instance));
    ModalDailyGems::Instance->Claim();
    // The gems are claimed from the server, so the box needs this answer before the queue can be
    // checked as empty.
    AnswerTo("timedEvent", "{}");
    Frames(40);
    EXPECT_FALSE(GUIRoot::Instance->HasActiveModalScreens());
    EXPECT_FALSE(Hub->Messages.GetMessage());
}

// Stands in for the screens that show event results and notes the IDs it is given. It registers
// itself when built and withdraws when destroyed, so that Offers keeps no pointer to a dead
// object.
struct EventScreens : Offers {
    std::string Told{};
    EventScreens() { Use(this); }
    ~EventScreens() override { Forget(*this); }
    bool ShowEventResult(const std::shared_ptr<ServerQuestEvent>& event) override {
        Told += event->ID;
        // True tells the caller that the result was shown, so the event counts as told.
        return true;
    }
};

TEST_F(PanelReadyTest, ABeginnerHearsOnlyOfEventsThatHeWasPartOf) {
    const auto event = [](const char* id, int rank) {
        // Doubled braces are literal ones for fmt. For ("b", 4) the text is
        // {"ID":"b","a":0,"n":"Hunt","r":4,"dl":0}; the rank -1 marks an event without him.
        return fmt::format(R"({{"ID":"{}","a":0,"n":"Hunt","r":{},"dl":0}})", id, rank);
    };
    LoadInfo(R"({"campaign":{"started":1,"prg":3},"ini":{"quest":{"dt":60,"ev":[)" + event("a", -1) + "," +
             event("b", 4) + "," + event("c", -1) + "]}}}");
    EXPECT_EQ(Hub->ServerQuests->GetCompletedEvents(true).size(), 2U)
        << "who shows no result has told nothing";
    EventScreens screens;
    // Each closing of the last box gives the menu a chance to tell one more thing. Three rounds
    // must empty the list although only b is shown, so the others are dropped in silence.
    for (int i = 0; i < 3; ++i) {
        PanelReady::Instance->AllModalClosed();
        Frames(5);
    }
    EXPECT_EQ(screens.Told, "b");
    EXPECT_TRUE(Hub->ServerQuests->GetCompletedEvents(true).empty());
}

TEST_F(PanelReadyTest, ADestroyedMenuIsNoLongerTheRunningScene) {
    // Kept only to compare addresses; it must not be followed once the menu is destroyed.
    // Instance() returns a reference, so something else has to take the menu's place.
    const RunningScene* menu = PanelReady::Instance.Get();
    EXPECT_EQ(&RunningScene::Instance(), menu);
    engine::Destroy(PanelReady::Instance->Host());
    Frames(1);
    EXPECT_NE(&RunningScene::Instance(), menu);
}

}  // namespace
