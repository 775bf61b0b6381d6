#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "gui/screens/GUIScreen.h"
#include "screens/flow/menu/PanelReady.h"
#include "support/ExpectedLog.h"
#include "support/Hub.h"

namespace {

class PanelReadyTest : public HubTest {
  protected:
    void SetUp() override {
        engine::StartEngine();
        HubTest::SetUp();
        Connect();
        engine::Prototype::Enter(engine::Build(engine::ParseNode(R"(<scene><use template="config/All"/>
            <widget name="Canvas"><Canvas/><use template="gui/screens/GUIRoot"><at path="Screens">
                <use template="Screen" name="MainGUI"><GUIScreen ScreenContent="Content" DefaultChildScreen="PanelReady"/>
                    <use template="screens/flow/menu/PanelReady"/>
                    <use template="screens/flow/story/PanelStory"/>
                    <use template="screens/shared/PanelLoadLevel"/>
                </use>
            </at></use></widget></scene>)",
                                                                 "test.xml")),
                                 nullptr, true);
        Frames(3);
        PanelReady::Instance->Show();
        Frames(5);
    }
    void TearDown() override {
        HubTest::TearDown();
        engine::ResetEngine();
    }
    static std::string Play() {
        PanelReady::Instance->ClickCampaign();
        Frames(10);
        return GUIScreen::CurrentActiveScreen()->Host().Name();
    }
};

TEST_F(PanelReadyTest, ANewPlayerHearsTheStoryBeforeHisFirstBattle) {
    EXPECT_EQ(Play(), "PanelStory");
    Frames(600);
    EXPECT_EQ(GUIScreen::CurrentActiveScreen()->Host().Name(), "PanelLoadLevel");
    const VanePackage* asked = Sent("a", "newgame");
    ASSERT_TRUE(asked);
    EXPECT_EQ(asked->QueryValues().Get("area"), "6");
}

TEST_F(PanelReadyTest, WhoeverHasBegunGoesStraightOn) {
    Campaign->CampaignStarted = true;
    EXPECT_EQ(Play(), "PanelLoadLevel");
}

}  // namespace
