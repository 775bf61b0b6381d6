#include "screens/flow/tutorials/TutorialHint.h"
#include "support/UiTest.h"

namespace {

TEST_F(UiTest, AHintStandsBesideItsTargetAndOnTheScreen) {
    const engine::Object& canvas = Load(
        R"(<widget name="Target" size="60 40"/><use template="screens/flow/tutorials/Pointer" name="Hint" active="true"><TutorialHint TargetRect="Target"/></use>)");
    const struct {
        glm::vec2 Target;
        float Turn;  // of the arrow, which points down at first
    } cases[]{{{0, 0}, 0},       {{490, 0}, 0},   {{0, 220}, 180}, {{900, 30}, 90},
              {{-900, 30}, -90}, {{40, -600}, 0}, {{40, 600}, 180}};
    for (const auto& expected : cases) {
        SCOPED_TRACE(testing::Message() << expected.Target.x << ", " << expected.Target.y);
        canvas.Find("Target")->Rect()->SetAnchoredPosition(expected.Target);
        Frames(2);
        const auto* hint = canvas.Find("Hint")->Get<TutorialHint>();
        EXPECT_NEAR(std::remainder(hint->Arrow->Transform().LocalAngles().z - expected.Turn, 360), 0, 0.1);
        const glm::vec2 words(hint->Words->Transform().Position()), half = hint->Words->Rect()->Size() / 2.F;
        const glm::vec2 arrow(hint->Arrow->Transform().Position());
        EXPECT_TRUE(words.x >= half.x && words.x <= 1000 - half.x && words.y >= half.y &&
                    words.y <= 500 - half.y);
        EXPECT_TRUE(arrow.x > 0 && arrow.x < 1000 && arrow.y > 0 && arrow.y < 500);
    }
}

}  // namespace
