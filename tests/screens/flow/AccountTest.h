/*
 * Starts the whole game against a local server, registers a new player and waits until the client
 * is ready to play. Tests built on it act on the client, then use ExpectTheSameEverywhere to
 * compare three views of the same wealth: the campaign, the counters of the info bar and the
 * server's profile.
 */
#pragma once
#include "engine/core/Scene.h"
#include "gui/GuiTest.h"
#include "gui/boxes/MessageBoxInput.h"
#include "gui/counters/GUICounter.h"
#include "gui/counters/InfoBarCampaign.h"
#include "net/session/VaneNetwork.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "support/LocalServer.h"
#include "support/Until.h"

// A new player in the whole game, with a server of his own whose records the test can read.
class AccountTest : public UiTest {
  protected:
    void SetUp() override {
        UiTest::SetUp();
        // The login behaviour and the address are static and are set before the scene loads, so
        // the network code finds them when it starts.
        VaneNetwork::UsedBehaviour = LoginBehaviourType::autoLogin;
        VaneConnector::OverrideAddress = Server.Url();
        engine::Scenes::Load("maingame");
        Frames(150);
        VaneNetwork::Instance->StartRegisterNew("ann@quillvane.example", "Ann", "owl", nullptr, nullptr);
        ASSERT_TRUE(Until([] { return Quillvane::GameManager::Instance->ReadyToPlay(); }));
        MessageBoxInput::Instance->Hide();  // it asks for a name that the player has given
        VaneNetwork::Instance->Connector->ResyncErrors = 1 << 30;
    }
    void TearDown() override {
        UiTest::TearDown();
        // The static address would outlive this test and point the next one to a server that is
        // gone.
        VaneConnector::OverrideAddress.clear();
    }
    static ServerCampaign& Campaign() { return *Quillvane::GameManager::Campaign(); }
    engine::Json Profile(const std::string& change = "") const {
        // The change is put right behind the player's id, so it has to be empty or begin with a
        // comma, as in {"uid":7,"gold":5}.
        return engine::Json::Parse(Server.Control(
            "profile", fmt::format(R"({{"uid":{}{}}})", VaneNetwork::Instance->UserID, change)));
    }
    void ExpectTheSameEverywhere(const std::string& after) const {
        const engine::Json profile = Profile();
        const InfoBarCampaign& bar = *InfoBarCampaign::Instance;
        EXPECT_EQ(Campaign().Gold, profile["gold"].Int()) << after;
        EXPECT_EQ(bar.GoldCounter->Value(), Campaign().Gold) << after;
        EXPECT_EQ(Campaign().Gold2, profile["gems"].Int()) << after;
        EXPECT_EQ(bar.GemCounter->Value(), Campaign().Gold2) << after;
        // The server keeps two numbers for a card, and the client's count is their sum.
        for (const auto& [id, copies] : profile["cards"].Members())
            EXPECT_EQ(Campaign().GetCardCount(std::stoi(std::string(id))), copies[0].Int() + copies[1].Int())
                << after << ", card " << id;
    }

    LocalServer Server{};
};
