#include "engine/core/Scene.h"
#include "gui/GuiTest.h"
#include "net/session/VaneNetwork.h"
#include "support/LocalServer.h"
#include "support/Until.h"

namespace {

class SignInTest : public GuiTest {
  protected:
    void SetUp() override {
        GuiTest::SetUp();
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
        VaneConnector::OverrideAddress.clear();
    }
    LocalServer Server{};
};

TEST_F(SignInTest, TheMenuDoesNotFollowAPlayerWhoHasGoneElsewhere) {
    At("PanelMainOptions").Show();
    Frames(150);
    EXPECT_EQ(Current(), "PanelMainOptions");
}

}  // namespace
