/*
 * Checks the way from a menu over the loading screen into a battle, with the test answering as the
 * server. The loading screen sends its request once it is shown, waits for LevelLoadSucces() and
 * then opens the battle's screen; an error leads through a message box back to the menu. The
 * fixture builds a scene of three named screens, and the tests let frames pass between steps
 * because screens change gradually.
 */
#include "battle/board/BattleExits.h"
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/Screen.h"
#include "engine/ui/Label.h"
#include "gui/boxes/MessageBox.h"
#include "screens/shared/PanelLoadLevel.h"
#include "support/ExpectedLog.h"
#include "support/Hub.h"

namespace {

// A menu, the loading screen and the screen of a battle, with the test as the server.
class PanelLoadLevelTest : public HubTest {
  protected:
    struct Exits : BattleExits {
        // The way out of a battle leads to the test's menu. At() finds it only once the scene has
        // been entered.
        void ShowHub() override { At("Menu").Show(); }
    };
    // The engine is started before the hub and reset after it in TearDown(). Ways is registered by
    // address and must be forgotten before the fixture goes.
    void SetUp() override {
        engine::StartEngine();
        HubTest::SetUp();
        Connect();
        Campaign->CurrentAreaID = 3;
        BattleExits::Use(&Ways);
        engine::Prototype::Enter(engine::Build(engine::ParseNode(Scene, "test.xml")), nullptr, true);
        Frames(3);
        At("Menu").Show();
        Frames(9);
    }
    void TearDown() override {
        BattleExits::Forget(Ways);
        HubTest::TearDown();
        engine::ResetEngine();
    }
    static GUIScreen& At(const std::string& name) {
        // Searches hidden parts too, as screens other than the current one may be switched off.
        for (engine::Object* root : engine::Object::Roots())
            for (GUIScreen* screen : root->GetAllBelow<GUIScreen>(engine::Parts::All))
                if (screen->Host().Name() == name) return *screen;
        engine::Fail("the test has no " + name);
    }
    static std::string Current() { return GUIScreen::CurrentActiveScreen()->Host().Name(); }
    static PanelLoadLevel& Load() { return *PanelLoadLevel::Instance; }
    void BackToMenu() {
        // Waits for a screen change still under way instead of cutting into it.
        At("Menu").ShowWhenFree();
        Frames(9);
    }
    size_t Asked() const { return Connector->Sent.size(); }
    // Reads the newest request, so at least one must have been sent; back() on an empty list is
    // undefined.
    std::string Value(const std::string& key) const {
        return std::string(Connector->Sent.back()->QueryValues().Get(key));
    }
    Exits Ways{};

  private:
    // The names given here are those that At() and Current() work with, and BattleScreen ties the
    // loading screen to "Board".
    static constexpr const char* Scene = R"(<scene><use template="config/All"/>
        <widget name="Canvas"><Canvas/><use template="gui/screens/GUIRoot"><at path="Screens">
            <use template="Screen" name="MainGUI"><GUIScreen ScreenContent="Content"/>
                <use template="Screen" name="Menu"><GUIScreen ScreenContent="Content"/></use>
                <use template="screens/shared/PanelLoadLevel"><PanelLoadLevel BattleScreen="Board"/></use>
                <use template="Screen" name="Board"><GUIScreen ScreenContent="Content"/></use>
            </use>
        </at></use></widget>
    </scene>)";
};

TEST_F(PanelLoadLevelTest, RequestsTheBattleWhenShownAndOpensItAfterAPause) {
    EXPECT_FALSE(Load().IsLoading());
    Load().ShowAndLoad_NewGameSingle(6, 1);
    EXPECT_TRUE(Load().IsLoading()) << "late packs would cover it";
    // Loading counts as begun at once, but the request waits until the screen is shown.
    EXPECT_EQ(Asked(), 0u);
    Frames(9);
    ASSERT_EQ(Asked(), 1u);
    EXPECT_EQ(Value("a") + Value("area") + Value("deckID"), "newgame61");
    Load().LevelLoadSucces();
    // The pause after the reply is still running after 24 frames; 9 more carry the player to the
    // battle.
    Frames(24);
    EXPECT_EQ(Current(), "PanelLoadLevel");
    Frames(9);
    EXPECT_EQ(Current(), "Board");
    EXPECT_FALSE(Load().IsLoading());
}

TEST_F(PanelLoadLevelTest, AResyncedBattleIsShownAgainAtOnce) {
    At("Board").Show();
    Frames(9);
    Load().ShowAndLoad_ResyncGame(41);
    EXPECT_TRUE(Load().PanelResync->IsActive());
    EXPECT_FALSE(Load().PanelLoad->IsActive());
    while (Asked() == 0) Frames(1, 0.02);
    // The small time steps above stop right after the request, so the reply comes as early as it
    // can.
    EXPECT_EQ(Value("a") + Value("gameid"), "gamedata41");
    Load().LevelLoadSucces();
    // Nine frames are enough here, whereas a new battle is still held back after 24.
    Frames(9);
    EXPECT_EQ(Current(), "Board");
}

TEST_F(PanelLoadLevelTest, ABattleIsLoadedAlsoWhileAnotherScreenIsOpening) {
    Load().ShowAndLoad_ExistingGame(7);
    Frames(9);
    At("Menu").Show();
    // A tiny step leaves the change to the menu unfinished, so the second battle is asked for in
    // the middle of it and must still prevail.
    Frames(1, 0.02);
    EXPECT_TRUE(Load().InTransition());
    Load().ShowAndLoad_ExistingGame(8);
    Frames(15);
    EXPECT_EQ(Current(), "PanelLoadLevel");
    EXPECT_EQ(Value("gameid"), "8");
}

TEST_F(PanelLoadLevelTest, TellsOneTipAfterAnother) {
    ServerRules::LoadingTips = {"one", "two"};
    const auto next = [this] {
        Load().ShowAndLoad_ExistingGame(7);
        BackToMenu();
        return Load().LoadingTip->Text();
    };
    const std::string first = next();
    // A resync must not use up a tip. If it did, the two tips would be spent already and the next
    // call would start a new round.
    Load().ShowAndLoad_ResyncGame(7);
    BackToMenu();
    const std::string second = next();
    EXPECT_NE(first, second);
    // The list itself is shuffled, so the new round begins with whatever now stands in front.
    EXPECT_EQ(next(), ServerRules::LoadingTips.front()) << "shuffled anew";
    // With no tips the label must be emptied, not keep the last one.
    ServerRules::LoadingTips.clear();
    EXPECT_EQ(next(), "");
}

TEST_F(PanelLoadLevelTest, AFailureLeadsToTheMenu) {
    struct Case {
        const char *Reply, *Title, *Text;
    };
    // With errorShow the server's text is shown as it is, under a milder title. Without it the
    // code is put in front, "ER-X: Boom", and a general explanation follows.
    for (const Case& one : {Case{R"({"error":"DECK","errortext":"Too few cards.","errorShow":1})",
                                 "Game Problem", "Too few cards."},
                            Case{R"({"error":"X","errortext":"Boom"})", "Game Error",
                                 "<i><#FF9A7A>ER-X: Boom</color></i>\nThere was regrettably an error "
                                 "loading the game. You will be "
                                 "returned to the main menu."}}) {
        Load().ShowAndLoad_NewGameNextInArea(12);
        Frames(9);
        EXPECT_EQ(Value("fromGameID"), "12");
        Answer(one.Reply);
        Frames(9);
        EXPECT_EQ(MessageBox::Instance->Title->Text(), one.Title);
        EXPECT_EQ(MessageBox::Instance->Text->Text(), one.Text);
        EXPECT_FALSE(Load().IsVisible());
        // The menu comes only after the box has been confirmed, by way of ShowHub().
        MessageBox::Instance->ClickOK();
        Frames(9);
        EXPECT_EQ(Current(), "Menu");
        // Answers the request that follows the return, so the next case starts with nothing
        // pending.
        Answer(R"({"campaign":{"areaID":3}})");  // the player's data are loaded again
        Frames(3);
    }
}

}  // namespace
