/*
 * Checks where tutorial signs stand and which taps they take for their target. The placement tests
 * load a small layout, let frames pass so that the hint can follow its target, and compare the
 * rectangle of its words with the screen, the panel's areas and other signs. Where a panel is
 * needed, a local BattlePanel supplies fixed areas between Use and Forget. The tap tests keep the
 * name of the last listener in one string. The last test calls BoardRoom::WayOut directly with
 * plain rectangles.
 */
#include "battle/board/BattlePanel.h"
#include "battle/figures/units/GameUnit.h"
#include "engine/scene/Camera.h"
#include "screens/flow/tutorials/TutorialHint.h"
#include "screens/shared/BoardRoom.h"
#include "support/UiTest.h"

namespace {

TEST_F(UiTest, AHintStandsBesideItsTargetAndOnTheScreen) {
    const engine::Object& canvas = Load(
        R"(<widget name="Target" size="60 40"/><use template="screens/flow/tutorials/Pointer" name="Hint" active="true"><TutorialHint TargetRect="Target"/></use>)");
    // Offsets count from the middle of a canvas of 1000 by 500. A target at 0, 220 reaches up to
    // 240 of 250, which leaves no room above, so the sign goes below it and the arrow turns by 180
    // degrees to point up. At 900, 30 the target is beyond the right edge, and 90 points right.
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
        // An angle of 270 is as good as the expected -90: their difference is 360, and its
        // remainder is 0.
        EXPECT_NEAR(std::remainder(hint->Arrow->Transform().LocalAngles().z - expected.Turn, 360), 0, 0.1);
        const glm::vec2 words(hint->Words->Transform().Position()), half = hint->Words->Rect()->Size() / 2.F;
        const glm::vec2 arrow(hint->Arrow->Transform().Position());
        EXPECT_TRUE(words.x >= half.x && words.x <= 1000 - half.x && words.y >= half.y &&
                    words.y <= 500 - half.y);
        EXPECT_TRUE(arrow.x > 0 && arrow.x < 1000 && arrow.y > 0 && arrow.y < 500);
    }
}

// The hero may be outside the view, or behind the buttons.
TEST_F(UiTest, AHintForAHeroOutOfSightCoversNoButtons) {
    engine::Screen::Set({3000, 500}, 160);
    engine::Object::Create("Eye").Add<engine::Camera>();
    // A Rect is a corner and a size. The buttons fill x 0 to 440 and y 250 to 500, the cards y 0
    // to 60, so words at the far left have to fit between y 60 and 250.
    struct Panel : BattlePanel {  // a column of buttons to the left, and cards
        std::vector<engine::Rect> Covered() const override {
            return {{{0, 250}, {440, 250}}, {{0, 0}, {2600, 60}}};
        }
    } panel;
    BattlePanel::Use(&panel);
    engine::Object& hero = engine::Object::Create("Hero");
    const engine::Object& canvas =
        Load(R"(<use template="screens/flow/tutorials/Pointer" name="Hint" active="true"/>)");
    auto* hint = canvas.Find("Hint")->Get<TutorialHint>();
    hint->Target = hero;
    for (const glm::vec3& place : {glm::vec3(-900, 0, 20), {-55, 7, 20}, {0, -90, 20}, {900, -9, 20}}) {
        hero.Transform().SetPosition(place);
        Frames(2);
        const glm::vec2 words(hint->Words->Transform().Position()), half = hint->Words->Rect()->Size() / 2.F;
        const glm::vec2 arrow(hint->Arrow->Transform().Position()), low = words - half, high = words + half;
        EXPECT_TRUE(low.x >= 0 && low.y >= 0 && high.x <= 3000 && high.y <= 500) << place.x;
        for (const engine::Rect& part : panel.Covered())
            EXPECT_FALSE(low.x < part.Max().x && part.Min.x < high.x && low.y < part.Max().y &&
                         part.Min.y < high.y)
                << place.x << ": " << words.x << ", " << words.y;
        if (std::abs(place.x) == 900) {
            EXPECT_LT(std::min(arrow.x, 3000 - arrow.x), 80) << "at the rim";
        }
    }
    // The panel is a local variable and must be withdrawn before the test returns. An ASSERT after
    // Use would return early and skip this.
    BattlePanel::Forget(panel);
}

TEST_F(UiTest, HintsCoverNeitherEachOtherNorOtherSigns) {
    struct Panel : BattlePanel {
        std::vector<engine::Rect> Signs() const override { return {{{300, 380}, {400, 60}}}; }
    } panel;
    BattlePanel::Use(&panel);
    const engine::Object& canvas = Load(
        R"(<widget name="Card" size="60 40" pos="0 60"/>
           <use template="screens/flow/tutorials/Note" name="Note" active="true"/>
           <use template="screens/flow/tutorials/Note" name="Beside" active="true"><TutorialHint TargetRect="Card"/></use>
           <use template="screens/flow/tutorials/Pointer" name="Pointer" active="true"><TutorialHint TargetRect="Card" Side="Right"/></use>)");
    Frames(4);
    // The list grows with the loop: Note is compared with the panel's sign, Beside also with Note,
    // and Pointer with all three, so no pair is left out.
    std::vector<engine::Rect> places = panel.Signs();
    for (const char* name : {"Note", "Beside", "Pointer"}) {
        const engine::Object& words = *canvas.Find(name)->Get<TutorialHint>()->Words;
        const glm::vec2 middle(words.Transform().Position()), size = words.Rect()->Size();
        for (const engine::Rect& other : places)
            EXPECT_FALSE(BoardRoom::Overlap({middle - size / 2.F, size}, other)) << name;
        places.push_back({middle - size / 2.F, size});
    }
    BattlePanel::Forget(panel);
}

// An open card reaches over a panel, so a hint beside the card has to move off the panel.
TEST_F(UiTest, AHintForACardLiesNeitherOnTheCardNorOnThePanelBelowIt) {
    // The panel fills x 0 to 480 and y 330 to 500, the card x 400 to 600 and y 100 to 370. Badge
    // has its middle at 425, 345, where the two overlap. A sign straight to its left would leave
    // the card but land on the panel.
    struct Panel : BattlePanel {
        std::vector<engine::Rect> Covered() const override { return {{{0, 330}, {480, 170}}}; }
        std::vector<engine::Rect> Signs() const override { return {{{400, 100}, {200, 270}}}; }
    } panel;
    BattlePanel::Use(&panel);
    const engine::Object& canvas = Load(
        R"(<widget name="Badge" size="60 60" pos="-75 95"/>
           <use template="screens/flow/tutorials/Sign" name="Sign" active="true"><TutorialHint TargetRect="Badge" Side="Left"/></use>
           <widget name="Top" size="160 20" pos="0 105"/>
           <use template="screens/flow/tutorials/Pointer" name="Pointer" active="true"><TutorialHint TargetRect="Top"/></use>)");
    Frames(3);
    for (const char* name : {"Sign", "Pointer"}) {
        const engine::Object& words = *canvas.Find(name)->Get<TutorialHint>()->Words;
        const glm::vec2 middle(words.Transform().Position()), size = words.Rect()->Size();
        for (const engine::Rect& place : {panel.Covered()[0], panel.Signs()[0]})
            EXPECT_FALSE(BoardRoom::Overlap({middle - size / 2.F, size}, place))
                << name << " " << middle.x << ", " << middle.y;
    }
    BattlePanel::Forget(panel);
}

// Players also tap the words or the arrow. What the sign covers must not hear that.
TEST_F(UiTest, ATapOnASignCountsForItsTarget) {
    const engine::Object& canvas = Load(
        R"(<widget name="Behind" size="900 400"><TouchArea/><ClickEvents/><widget name="Beside" pos="300 100"/></widget>
           <widget name="Target" size="60 40" pos="0 -100"><TouchArea/><ClickEvents/></widget>
           <use template="screens/flow/tutorials/Pointer" name="Hint" active="true"><TutorialHint TargetRect="Target"/></use>
           <widget name="Box" size="900 400" active="false"><TouchArea/><ClickEvents/></widget>)");
    // The name is not cleared between taps. The names expected below differ from one tap to the
    // next, so a tap that nobody hears shows up as the old name.
    std::string heard;
    for (const char* name : {"Behind", "Target", "Box"})
        canvas.Find(name)->Get<engine::ClickEvents>()->Click.Add([&heard, name] { heard = name; });
    auto* hint = canvas.Find("Hint")->Get<TutorialHint>();
    const auto tap = [&](const engine::Object& part) {
        Frames(2);
        Tap(glm::vec2(part.Transform().Position()));
        return heard;
    };
    EXPECT_EQ(tap(*hint->Words), "Behind") << "it only explains";
    hint->AsksForTap = true;
    EXPECT_EQ(tap(*hint->Words), "Target");
    EXPECT_EQ(tap(*canvas.Find("Behind/Beside")), "Behind");
    EXPECT_EQ(tap(*hint->Arrow), "Target");
    hint->OffersChoice = true;
    EXPECT_EQ(tap(*hint->Words), "Behind");
    EXPECT_EQ(tap(*hint->Arrow), "Target");
    // Box comes last in the layout and so covers the sign, which must not claim a tap through it.
    canvas.Find("Box")->SetActive(true);
    Frames(60);
    EXPECT_EQ(tap(*hint->Arrow), "Box") << "it lies on the sign";
}

TEST_F(UiTest, ATapThatMeetsANewSignCountsForWhatLiesBelowIt) {
    const engine::Object& canvas = Load(
        R"(<widget name="Behind" size="900 400"><TouchArea/><ClickEvents/></widget>
           <widget name="Target" size="60 40" pos="0 -100"><TouchArea/><ClickEvents/></widget>
           <use template="screens/flow/tutorials/Pointer" name="Hint"><TutorialHint TargetRect="Target"/></use>)");
    std::string heard;
    for (const char* name : {"Behind", "Target"})
        canvas.Find(name)->Get<engine::ClickEvents>()->Click.Add([&heard, name] { heard = name; });
    Frames(50);
    auto* hint = canvas.Find("Hint")->Get<TutorialHint>();
    hint->AsksForTap = true;
    // The layout leaves the sign inactive, and it appears only three frames before the first tap.
    // Such a tap was meant for what the player saw before, so Behind hears it. After 60 more
    // frames the same spot counts for Target.
    hint->Host().SetActive(true);
    Frames(3);
    const glm::vec2 words(hint->Words->Transform().Position());
    Poke(words);
    Release(words);
    EXPECT_EQ(heard, "Behind");
    Frames(60);
    Tap(words);
    EXPECT_EQ(heard, "Target");
    heard = "";
    // No frame runs between the end of the sign and this tap, and its spot still counts for the
    // target.
    hint->Host().SetActive(false);
    Poke(words);
    Release(words);
    EXPECT_EQ(heard, "Target") << "the second tap of a double tap, after the first has ended the sign";
    Frames(60);
    hint->Host().SetActive(true);
    // With AsksAgain the old spot stands for the target even while the words are hidden. The tap
    // 300, 100 away from the middle of Behind ends that, and the spot then belongs to Behind
    // again.
    hint->AsksAgain = true;
    hint->Words->SetActive(false);
    Tap(words);
    EXPECT_EQ(heard, "Target") << "the sign has moved and asks to tap again";
    Tap(glm::vec2(canvas.Find("Behind")->Transform().Position()) + glm::vec2(300, 100));
    Tap(words);
    EXPECT_EQ(heard, "Behind") << "he has tapped elsewhere meanwhile";
}

TEST_F(UiTest, ATapOnASignOverAHeadCountsForTheMiddleOfTheUnit) {
    auto& eye = engine::Object::Create("Eye").Add<engine::Camera>();
    auto& unit = engine::Object::Create("Hero").Add<GameUnit>();
    unit.SpeechTransform = engine::Object::Create("Speech", &unit.Host());
    // The unit stands at height -1 and its speech point 2 higher, at 1. The tap has to mean the
    // point halfway, at height 0, to within a pixel.
    unit.Host().Transform().SetPosition({0, -1, 20});
    unit.SpeechTransform->Transform().SetLocalPosition({0, 2, 0});
    const engine::Object& canvas =
        Load(R"(<use template="screens/flow/tutorials/Pointer" name="Hint" active="true"/>)");
    auto* hint = canvas.Find("Hint")->Get<TutorialHint>();
    hint->Target = *unit.SpeechTransform;
    hint->AsksForTap = true;
    Frames(3);
    const auto meant = hint->PlaceMeant(glm::vec2(hint->Words->Transform().Position()));
    ASSERT_TRUE(meant);
    EXPECT_LT(glm::distance(*meant, glm::vec2(eye.WorldToScreen({0, 0, 20}))), 1);
}

TEST(BoardRoomTest, TheWayOutLeadsOverAFigureOnlyIfTheOtherSideIsBlocked) {
    const engine::Rect box{{-10, -10}, {20, 20}}, panel{{-15, -15}, {30, 30}}, figure{{15, -30}, {40, 60}};
    // The box spans x -10 to 10 and the panel -15 to 15, so a move of 25 to either side just
    // clears it. On the right the box would span 15 to 35, over the figure at 15 to 55, so it goes
    // left. The second call also blocks x -60 to -15, and then the way over the figure is taken.
    EXPECT_EQ(BoardRoom::WayOut(box, {panel}, {60, 60}, {1, 0}, {figure}).x, -25);
    EXPECT_EQ(BoardRoom::WayOut(box, {panel, {{-60, -60}, {45, 120}}}, {60, 60}, {1, 0}, {figure}).x, 25);
}

}  // namespace
