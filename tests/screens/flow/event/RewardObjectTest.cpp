/*
 * Checks how a group of reward cards sets its width and its title, and what claiming does to its
 * cards.
 */
#include "../../shared/ShopTest.h"
#include "engine/ui/Label.h"
#include "screens/flow/event/RewardObject.h"

class RewardObjectTest : public ShopTest {
  protected:
    void SetUp() override {
        ShopTest::SetUp();
        Load(R"(<use template="screens/flow/event/RewardObject"/>)");
        Group = engine::Object::FindActive("RewardObject")->Get<RewardObject>();
    }
    engine::Ref<RewardObject> Group{};
};

TEST_F(RewardObjectTest, IsAsWideAsItsCards) {
    // The third argument of Potion() is the amount: 4 is written as x 4, while 1 hides the number.
    // With three cards the fourth anchor is gone.
    Group->Show({Potion(7, 0, 4, 0), Potion(8, 1, 1, 0), Potion(9, 2, 1, 0)}, "Rank 1");
    const auto cards = Group->Host().GetAllBelow<GUICard>();
    ASSERT_EQ(cards.size(), 3U);
    EXPECT_EQ(cards[0]->NumberDeck->Text(), "x 4");
    EXPECT_FALSE(cards[1]->NumberDeck->Host().IsActive());
    EXPECT_FALSE(Group->Anchors[3]);
    EXPECT_EQ(Group->Host().Rect()->Size().x, 800);
    Group->SetToClaimed();
    EXPECT_FALSE(cards[2]->Enabled());
}

TEST_F(RewardObjectTest, AGroupWithoutATitleCanBeClaimedToo) {
    // Without a title the label does not exist, so EnableGlow() and SetToClaimed() have to manage
    // without it.
    Group->Show({Potion(7, 0, 1, 0)});
    EXPECT_FALSE(Group->Label);
    Group->EnableGlow(false, true);
    Group->SetToClaimed();
    EXPECT_TRUE(Group->Host().GetBelow<GUICard>()->Glowing());
}

TEST_F(RewardObjectTest, TheSignOfASingleRankStandsHigher) {
    // The usual heights are read before Show() moves the sign. The title #1 lifts the sign by 20,
    // and the text keeps its place within it.
    const engine::RectTransform& sign = *Group->Label->Host().Parent()->Rect();
    const engine::RectTransform& text = *Group->Label->Host().Rect();
    const float usual = sign.AnchoredPosition().y, within = text.AnchoredPosition().y;
    Group->Show({Potion(7, 0, 1, 0)}, "#1");
    EXPECT_EQ(sign.AnchoredPosition().y, usual + 20);
    EXPECT_EQ(text.AnchoredPosition().y, within);
}
