/*
 * Tests the box of tips at the end of a game: it turns pages in a circle, closes on continue and
 * calls back once for each list that is finished.
 */
#include "PanelTest.h"
#include "battle/board/BattleBoxes.h"
#include "screens/battle/panel/GUIEndGameTips.h"

using GUIEndGameTipsTest = PanelTest;

TEST_F(GUIEndGameTipsTest, TipsHavePagesAndCallBackOnce) {
    Show();
    GUIEndGameTips& tips = *ThePanel->EndGameTips;
    int done = 0;
    const auto show = [&](const std::vector<std::string>& texts) {
        BattleBoxes::Instance().ShowTips(texts, [&done] { ++done; });
    };
    show({"A", "B", "C"});
    std::string read = tips.Text->Text();
    // Three tips and four clicks: after "A" come B, C and then A and B again.
    for (int i = 0; i < 4; ++i) {
        tips.ClickNextTip();
        read += tips.Text->Text();
    }
    EXPECT_EQ(read, "ABCAB");
    show({"D", "E"});
    EXPECT_EQ(tips.Text->Text(), "D");
    tips.ClickNextTip();
    EXPECT_EQ(tips.Text->Text(), "E");
    tips.ClickContinue();
    tips.ClickContinue();
    EXPECT_EQ(done, 1);
    EXPECT_FALSE(tips.Host().IsActive());

    show({"F"});
    EXPECT_FALSE(tips.ButtonNext->Host().IsActive());
    tips.ClickContinue();
    // An empty list calls back without a click. The 3 calls come from D/E, F and this one; A/B/C
    // was replaced before it was finished.
    show({});
    Frames();
    EXPECT_EQ(done, 3) << "nothing to read";
    EXPECT_FALSE(tips.Host().IsActive());
}
