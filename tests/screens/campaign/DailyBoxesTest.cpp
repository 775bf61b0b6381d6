/*
 * Tests two boxes with daily gifts: one tells the days to the next reward and pays when none are
 * left, the other pays out gems. Login and Gems show them with JSON as from the server and a
 * callback that raises Done, which tells how often a box has finished. A claim leaves as a
 * request, and the test then plays the server by granting it, refusing it or letting it wait.
 */
#include "../shared/ShopTest.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "screens/campaign/ModalDailyGems.h"
#include "screens/campaign/ModalDailyLogin.h"
#include "screens/shared/PackCards.h"

namespace {

class DailyBoxesTest : public ShopTest {
  protected:
    void SetUp() override {
        ShopTest::SetUp();
        Load(R"(<use template="screens/shared/PackCards"/><use template="screens/campaign/ModalDailyLogin"/>
                <use template="screens/campaign/ModalDailyGems"/>)");
        Connect();
        Frames(2);
    }
    // The key in "rws" is the number of days still to wait: "4" gives "Next reward in 4 days", and
    // with "0" the reward can be claimed.
    void Login(const std::string& days) {
        const std::string reward = R"({"t":"gold","v":5,"a":1})";
        Box().Show(R"({"rws":{")" + days + "\":" + reward + "}}", [this] { ++Done; });
        Frames(40);
    }
    void Gems() {
        GemBox().Show(R"({"claim":{"id":"g7"},"rws":{"v":1200},"tl":3})", [this] { ++Done; });
        Frames(3);
    }
    static ModalDailyLogin& Box() { return *ModalDailyLogin::Instance; }
    static ModalDailyGems& GemBox() { return *ModalDailyGems::Instance; }
    static bool IsOpen(const GUIElement& box) { return box.Host().IsActive(); }

    // A refusal that can be read. After it the gift may be claimed again, unlike after the
    // "broken" answer below.
    static constexpr const char* No = R"({"error":"CLAIM","errortext":"no"})";
    int Done = 0;
};

TEST_F(DailyBoxesTest, TheBoxTellsTheDaysToTheNextRewardAndClosesByATap) {
    Login("4");
    EXPECT_EQ(Box().LabelInfo->Text(), "Next reward in 4 days");
    EXPECT_TRUE(IsOpen(Box()));
    EXPECT_TRUE(Box().WayOn->IsActiveInTree());
    Box().ClickScreen();
    EXPECT_FALSE(IsOpen(Box()));
    EXPECT_EQ(Done, 1);
    Login("1");
    EXPECT_EQ(Box().LabelInfo->Text(), "Next reward in 1 day");
}

TEST_F(DailyBoxesTest, WithoutAValidDayTheBoxStaysClosedAndCallsBack) {
    int closed = 0;
    // Too many days, no number or a negative one: the box must not open, but the callback has to
    // come once each time, so that whoever waits for it goes on.
    for (const char* days : {"9", "", "x", "-1"}) {
        Login(days);
        EXPECT_FALSE(IsOpen(Box())) << days;
        EXPECT_EQ(Done, ++closed) << days;
    }
    Box().Show("{}", [this] { ++Done; });
    Frames(3);
    EXPECT_EQ(Done, closed + 1);
}

TEST_F(DailyBoxesTest, TheFifthDayPaysAndBackClosesTheBoxAfterARefusal) {
    Login("0");
    EXPECT_FLOAT_EQ(Box().GlowSlider->Value(), 1);
    // On other days a tap on the screen closes the box. Here it must not, or the reward would be
    // passed over.
    Box().ClickScreen();
    ASSERT_TRUE(IsOpen(Box())) << "the reward waits";
    EXPECT_FALSE(Box().WayOn->IsActive());
    Box().ClickClaim();
    Refuse(No);
    Frames(30);
    EXPECT_TRUE(Box().ClaimButton->IsActive());
    Box().ClickClaim();
    EXPECT_FALSE(Box().ClaimButton->IsActive());
    AnswerWithoutNews();
    Frames(40);
    EXPECT_FALSE(IsOpen(Box()));
    EXPECT_TRUE(IsOpen(*PackCards::Instance)) << "it deals the card that was shown";
    EXPECT_EQ(Done, 1);

    Login("0");
    EXPECT_FALSE(Box().HearsBack());
    Box().ClickClaim();
    Refuse(No);
    Frames(30);
    EXPECT_TRUE(Box().HearsBack()) << "he may have it from another device";
    Box().OnBack();
    EXPECT_EQ(Done, 2);
}

TEST_F(DailyBoxesTest, TheBoxClosesWhenItsClaimedGemsAreCounted) {
    Gems();
    EXPECT_EQ(GemBox().LabelGemCount->Text(), "1.200\n<size=-80>Gems");
    GemBox().ClickScreen();
    EXPECT_TRUE(IsOpen(GemBox()));
    GemBox().Claim();
    // The second tap comes while the first claim is still unanswered.
    GemBox().Claim();
    EXPECT_EQ(Sent("a", "timedEvent")->QueryValues().Get("teid"), "g7");
    Frames(5);
    Refuse(No);
    Frames(30);
    EXPECT_EQ(GemBox().LabelGemCount->Text(), "1.200\n<size=-80>Gems") << "it counts no further";
    EXPECT_TRUE(IsOpen(GemBox()));
    EXPECT_TRUE(GemBox().HearsBack());
    GemBox().Claim();
    EXPECT_FALSE(GemBox().HearsBack());
    AnswerWithoutNews();
    // The box closes only when the claim is granted and the counting is over, whichever comes
    // last.
    Frames(3);
    EXPECT_TRUE(IsOpen(GemBox())) << "they are still being counted";
    Frames(30);
    EXPECT_FALSE(IsOpen(GemBox()));
    EXPECT_EQ(Done, 1);
}

// An answer that cannot be read leaves open whether the gems were paid, so the box finishes as if
// they were.
TEST_F(DailyBoxesTest, GemsWhoseAnswerIsLostAreNotOfferedAgain) {
    Gems();
    GemBox().Claim();
    Frames(30);
    Refuse("broken");
    Frames(3);
    EXPECT_FALSE(IsOpen(GemBox()));
    EXPECT_EQ(Done, 1);
}

// Without a connection a claim may stay unanswered.
TEST_F(DailyBoxesTest, ABoxCanBeClosedIfItsClaimIsNotAnswered) {
    // Back is still deaf after 20 frames of length 1 and is heard after 31. A failed ASSERT_TRUE
    // ends only this function, not the test.
    const auto leave = [](IGUIModalScreen& box) {
        Frames(20, 1);
        EXPECT_FALSE(box.HearsBack());
        Frames(11, 1);
        ASSERT_TRUE(box.HearsBack());
        box.OnBack();
    };
    Gems();
    GemBox().Claim();
    leave(GemBox());
    EXPECT_FALSE(IsOpen(GemBox()));
    // This answer belongs to the box that was left. It must not close the one opened next.
    AnswerWithoutNews();
    Gems();
    Frames(30);
    EXPECT_TRUE(IsOpen(GemBox())) << "it offers others";

    Login("0");
    Box().ClickClaim();
    leave(Box());
    EXPECT_FALSE(IsOpen(Box()));
    EXPECT_FALSE(IsOpen(*PackCards::Instance));
    AnswerWithoutNews();
    EXPECT_TRUE(IsOpen(*PackCards::Instance)) << "he sees what he has got";
    // One call for each box left by Back. The late answers add none.
    EXPECT_EQ(Done, 2);
}

}  // namespace
