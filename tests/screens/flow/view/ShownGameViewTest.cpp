/*
 * Checks that a popup for a completed quest is shown one at a time, and that it reports its end
 * and removes itself.
 */
#include "state/upward/GameView.h"
#include "support/UiTest.h"

namespace {

class ShownGameViewTest : public UiTest {};

TEST_F(ShownGameViewTest, ACompletedQuestIsNotToldWhileAnotherIsBeingTold) {
    const engine::Object& canvas = Load(R"(<widget name="Root">
        <ShownGameView QuestPopup="template:screens/flow/view/QuestPopup"/><widget name="OverBoxes"/>
    </widget>)");
    const engine::Object& above = *canvas.Find("Root/OverBoxes");
    GameView& view = GameView::Instance();
    int played = 0;
    // The second call is dropped, not queued: after three seconds only one callback has run.
    for (int i = 0; i < 2; ++i) view.ShowQuestCompleted("Quest Completed!", "Win.", [&] { ++played; });
    EXPECT_EQ(above.ChildCount(), 1) << "not while one is playing";
    EXPECT_TRUE(view.IsQuestCompletedPlaying());
    Frames(60, 0.05);
    EXPECT_EQ(played, 1);
    EXPECT_FALSE(view.IsQuestCompletedPlaying());
    EXPECT_EQ(above.ChildCount(), 0);
}

}  // namespace
