// What the player asks of his clan, through refusals and lost replies, against the real server.
#include "engine/core/Scene.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "gui/GuiTest.h"
#include "gui/boxes/LoadingBox.h"
#include "gui/boxes/MessageBox.h"
#include "gui/boxes/MessageBoxInput.h"
#include "gui/lists/ScrollInfinite.h"
#include "net/session/VaneNetwork.h"
#include "screens/flow/menu/PanelReady.h"
#include "screens/social/clan/ListItemClanBig.h"
#include "screens/social/clan/PanelClan.h"
#include "state/campaign/ServerCampaign.h"
#include "state/heroes/ServerHero.h"
#include "state/hub/GameManager.h"
#include "state/player/ServerUser.h"
#include "support/LocalServer.h"
#include "support/Until.h"

namespace {

class ClanTest : public UiTest {
  protected:
    void SetUp() override {
        UiTest::SetUp();
        VaneNetwork::UsedBehaviour = LoginBehaviourType::autoLogin;
        VaneConnector::OverrideAddress = Server.Url();
        engine::Scenes::Load("maingame");
        Frames(150);
        VaneNetwork::Instance->StartRegisterNew("ann@quillvane.example", "Ann", "owl", nullptr, nullptr);
        ASSERT_TRUE(Until([] { return Quillvane::GameManager::Instance->ReadyToPlay(); }));
        MessageBoxInput::Instance->Hide();  // it asks for a name that he has given
        VaneNetwork::Instance->Connector->TimeOut = 0.5F;
        VaneNetwork::Instance->Connector->ResyncErrors = 1 << 30;
        ASSERT_TRUE(Until([] { return PanelReady::Instance->IsActive(); }));
        Panel().ShowWhenFree();
        ASSERT_TRUE(Until([] { return Panel().ClanList->GetListItem(0) != nullptr; }));
    }
    void TearDown() override {
        UiTest::TearDown();
        VaneConnector::OverrideAddress.clear();
    }
    static PanelClan& Panel() { return *PanelClan::Instance; }
    static ServerCampaign& Campaign() { return *Quillvane::GameManager::Campaign(); }
    void Spoil(const std::string& fault) const { Server.Control("fault", R"({"a":"clan",)" + fault + "}"); }
    void Refuse() const { Spoil(R"("do":"error","code":"CLAN","text":"Not now.")"); }
    void LoseReply() const { Spoil(R"("do":"cut","carriedOut":1)"); }
    void Delay() const { Spoil(R"("do":"late","seconds":0.8)"); }

    static std::string Known() {
        const ServerClan* clan = Campaign().Clan.get();
        return clan ? fmt::format("{}, {}, {}, {}, {}", clan->Name, engine::EnumName(clan->Invite),
                                  clan->MemberCount, clan->Members.size(), clan->GetRank())
                    : "none";
    }
    // Nothing turns any more, and the server says the same when it is asked anew.
    void ExpectTheSameEverywhere(const std::string& clan) {
        EXPECT_TRUE(Until([] { return !LoadingBox::Instance->Host().IsActive(); }));
        EXPECT_EQ(Known(), clan);
        const int before = Updates;
        Campaign().RefreshClan();
        EXPECT_TRUE(Until([&] { return Updates > before; }));
        EXPECT_EQ(Known(), clan);
    }
    static std::string CloseBox() {
        MessageBox& box = *MessageBox::Instance;
        if (!Until([&] { return box.Host().IsActive(); })) return "none";
        std::string title = box.Title->Text();
        box.ClickOK();
        Frames(30);
        return title;
    }

    LocalServer Server{};
    int Updates = 0;
};

TEST_F(ClanTest, WhatTheServerRefusesOrItsReplyLosesHappensOnceOrNot) {
    Campaign().ClanUpdated.Add([this] { ++Updates; });
    Panel().ShowCreateClan();
    Frames(60);
    Panel().NewClanNameInput->SetText("Owl Tower");
    Refuse();
    Panel().SubmitCreateClan();
    ASSERT_TRUE(Until([] { return !VanePackage::IsSyncLocked("createClan"); }));
    ExpectTheSameEverywhere("none");
    LoseReply();
    Panel().SubmitCreateClan();
    ASSERT_TRUE(Until([] { return Campaign().Clan != nullptr; }));
    ExpectTheSameEverywhere("Owl Tower, Open, 1, 1, leader");
    ASSERT_TRUE(Until([] { return Panel().PanelClanMain->IsActive(); }));

    Panel().ShowMainSettings(false);
    Refuse();
    Panel().ClickSettingsInvite();
    Panel().ShowMainMembers(false);  // saves, and is refused
    Frames(60);
    LoseReply();
    Panel().ShowMainSettings(false);
    ASSERT_TRUE(Until([] { return Campaign().Clan->Invite == ServerClan::InviteType::Approve; }));
    ExpectTheSameEverywhere("Owl Tower, Approve, 1, 1, leader");

    Refuse();
    Panel().ClickSettingsLeaveClan();
    EXPECT_EQ(CloseBox(), "Leave Clan");
    EXPECT_EQ(CloseBox(), "Game Error");
    ExpectTheSameEverywhere("Owl Tower, Approve, 1, 1, leader");
    Delay();
    Panel().ClickSettingsLeaveClan();
    EXPECT_EQ(CloseBox(), "Leave Clan");
    ASSERT_TRUE(Until([] { return !Campaign().Clan && !Panel().IsVisible(); }));
    ExpectTheSameEverywhere("none");

    Panel().ShowWhenFree();
    ASSERT_TRUE(Until([] { return Panel().ClanList->GetListItem(0) != nullptr; }));
    const auto clan = dynamic_cast<ListItemClanBig&>(*Panel().ClanList->GetListItem(0)).Clan;
    LoseReply();
    Panel().JoinClan(*clan);
    EXPECT_EQ(CloseBox(), "Joined Clan");
    const int members = clan->MemberCount + 1;
    ExpectTheSameEverywhere(fmt::format("{}, Open, {}, {}, recruit", clan->Name, members, members));
    EXPECT_TRUE(Panel().PanelClanMain->IsActive());
}

TEST_F(ClanTest, RenownIsClaimedOnce) {
    const auto profile = [this](const std::string& change) {
        return engine::Json::Parse(Server.Control(
            "profile", fmt::format(R"({{"uid":{}{}}})", VaneNetwork::Instance->UserID, change)));
    };
    profile(R"(,"notes":{"lent":{"renown":7}})");
    Quillvane::GameManager::Instance->Payments.ReloadInfo();
    ASSERT_TRUE(Until([] { return Campaign().ClanHeroXP == 7; }));
    const auto renown = [] { return Campaign().GetServerHero(Campaign().ClanHeroID)->RenownXP; };
    const auto claim = [] {
        Panel().ClickClanSupportCard();
        ASSERT_TRUE(Until([] { return !VanePackage::IsSyncLocked("claimRenown"); }));
        Frames(5);
    };
    ASSERT_EQ(renown(), 0);
    Refuse();
    claim();
    EXPECT_EQ(renown(), 0);
    EXPECT_EQ(Campaign().ClanHeroXP, 7);
    LoseReply();
    claim();
    EXPECT_EQ(renown(), 7);
    EXPECT_EQ(Campaign().ClanHeroXP, 0);
    EXPECT_EQ(profile("")["notes"]["lent"]["renown"].Int(), 0);
}

}  // namespace
