// Claims of rewards that are refused or answered late, against the real server.
#include "AccountTest.h"
#include "cards/lists/GUICardList.h"
#include "cards/widget/GUICard.h"
#include "engine/ui/Label.h"
#include "gui/boxes/MessageBox.h"
#include "screens/campaign/ListItemReward.h"
#include "screens/campaign/ModalDailyGems.h"
#include "screens/campaign/ModalDailyLogin.h"
#include "screens/campaign/PanelRewards.h"
#include "screens/shared/PackCards.h"
#include "state/cards/ServerCard.h"

namespace {

// Give puts a reward on the server and waits until the client knows it, then Claim taps its first
// card under a chosen fault. Both go by Last, so Give has to come first.
class ClaimsTest : public AccountTest {
  protected:
    // Gives the player a reward with one entry: copies of a card, a pack or money.
    void Give(const std::string& card) {
        // Doubled braces come out of the format as single ones. The first gold reward becomes
        // "gifts":{"1":{"text":"Yours","at":0,"list":[{"t":"gold","v":50}]}}.
        Profile(fmt::format(R"(,"gifts":{{"{}":{{"text":"Yours","at":0,"list":[{}]}}}})", ++Last, card));
        Quillvane::GameManager::Instance->Payments.ReloadInfo();
        ASSERT_TRUE(Until([this] { return Campaign().Rewards.Has(Last); }));
    }
    static ListItemReward* Item() {
        return PanelRewards::Instance->RewardListContainer->GetBelow<ListItemReward>();
    }
    // Taps the card while the server treats claims with this fault, and waits for the answer.
    void Claim(const std::string& fault) const {
        // The fault holds only the inner fields; a refusal is sent as
        // {"a":"claim","do":"error","code":"CLAIM"}.
        Server.Control("fault", R"({"a":"claim",)" + fault + "}");
        GUICard& card = *Item()->CardList->GetItemCast<GUICard>(0);
        // When a claim is repeated after a refusal, the card has to accept taps again first.
        ASSERT_TRUE(Until([&] { return card.Enabled(); }));
        card.Click();
        const std::string lock = fmt::format("reward_{}_0", Last);
        // The lock has to be held right after the tap. Otherwise the wait below would end at once,
        // before there is an answer.
        EXPECT_TRUE(VanePackage::IsSyncLocked(lock));
        ASSERT_TRUE(Until([&] { return !VanePackage::IsSyncLocked(lock); }));
        Frames(2);
    }
    int Last = 0;  // ID of the latest reward
};

TEST_F(ClaimsTest, ClaimedRewardsAreTheSameInTheBarTheClientAndTheServer) {
    Profile(R"(,"cards":{"501":[1,0]})");
    for (const std::string card :
         {R"({"t":"gold","v":50})", R"({"t":"gems","v":5})", R"({"t":"card","id":301,"n":2})",
          R"({"t":"pack","tt":"cp2","inside":[{"t":"card","id":115,"n":1},{"t":"card","id":116,"n":2}]})",
          R"({"t":"card","id":501,"n":1,"instead":{"t":"card","id":422,"n":3}})"}) {
        Give(card);
        PanelRewards::Instance->ShowWhenFree();
        ASSERT_TRUE(Until([] { return Item(); }));
        // The same card is claimed twice: a refusal must leave the reward in the list, for the
        // second claim needs it there.
        Claim(R"("do":"error","code":"CLAIM")");
        ExpectTheSameEverywhere("refused: " + card);
        Claim(R"("do":"late","seconds":14)");
        PackCards::Instance->ClickDone();
        ExpectTheSameEverywhere("late: " + card);
        EXPECT_TRUE(Until([] { return !Item(); })) << "it goes when all is taken";
        PanelRewards::Instance->ClickBack();
        Frames(60);
    }
}

// Each claim is refused at first, and answered late when it is repeated.
TEST_F(ClaimsTest, DailyBoxesComeOneAfterAnotherAndAgreeWithTheServer) {
    const auto comes = [](const GUIElement& box) { return Until([&] { return box.Host().IsActive(); }); };
    // Prepares two answers for the next two requests: the first is an error, the second comes 14
    // seconds late.
    const auto refuse = [this] {
        Server.Control("fault", R"({"a":"timedEvent","do":"error","code":"CLAIM"})");
        Server.Control("fault", R"({"a":"timedEvent","do":"late","seconds":14})");
    };
    Profile(R"(,"notes":{"battles":3,"login":{"day":0,"streak":5},"dailyGems":{"gems":10,"until":4000000000},
                         "messages":[{"t":"news","tl":"The ford","txt":"It is open."}]})");
    Quillvane::GameManager::Instance->Payments.ReloadInfo();
    ASSERT_TRUE(Until([] { return Campaign().CampaignStarted; }));
    PanelRewards::Instance->ShowWhenFree();
    Frames(60);
    // The rewards panel is opened and closed again before the daily boxes are awaited.
    PanelRewards::Instance->ClickBack();

    ASSERT_TRUE(comes(*MessageBox::Instance));
    EXPECT_EQ(MessageBox::Instance->Text->Text(), "It is open.");
    MessageBox::Instance->ClickOK();

    ModalDailyLogin& login = *ModalDailyLogin::Instance;
    ASSERT_TRUE(comes(login));
    refuse();
    // The first round is refused and the second is late. The button has to be active before each
    // tap.
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(Until([&] { return login.ClaimButton->IsActive(); }));
        login.ClickClaim();
    }
    ASSERT_TRUE(comes(*PackCards::Instance));
    ASSERT_TRUE(Until([&] { return !login.Host().IsActive(); }));
    EXPECT_FALSE(ModalDailyGems::Instance->Host().IsActive()) << "he still looks at his cards";
    PackCards::Instance->ClickDone();
    ExpectTheSameEverywhere("login");

    ModalDailyGems& gems = *ModalDailyGems::Instance;
    ASSERT_TRUE(comes(gems));
    refuse();
    const int before = Campaign().Gold2;
    gems.Claim();
    // The counter shows the 10 gems as soon as they are claimed, before any answer. After the
    // refusal, client and server must agree again.
    EXPECT_EQ(InfoBarCampaign::Instance->GemCounter->Value(), before + 10);
    ASSERT_TRUE(Until([] { return !VanePackage::IsSyncLocked("gemsTime"); }));
    ExpectTheSameEverywhere("refused gems");
    gems.Claim();
    ASSERT_TRUE(Until([&] { return !gems.Host().IsActive(); }));
    ExpectTheSameEverywhere("late gems");
    // The 10 gems are added once. Had the refused claim counted as well, this would be 70.
    EXPECT_EQ(Campaign().Gold2, 60);
}

}  // namespace
