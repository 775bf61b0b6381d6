// Tools that play the animations of figures, and show how the game breaks a text into lines.
#include "battle/figures/animators/HeroAnimator.h"
#include "battle/figures/units/GameHero.h"
#include "devtools/testers/HeroAnimationTest.h"
#include "devtools/testers/TextTester.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Label.h"
#include "support/ExpectedLog.h"
#include "support/UiTest.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

// Walks until the test lets the hero arrive.
class SlowAnimator : public HeroAnimator {
  public:
    // Notes the x of the last destination and keeps the callback without calling it, so the figure
    // stays on its way until a test calls Done.
    void Move(const std::vector<glm::vec3>& destinations, Callback done) override {
        Ways.push_back(destinations.back().x);
        Done = std::move(done);
    }
    // Goes through Move so that Ways lists runs and teleports together, in the order they came.
    void Teleport(glm::vec3 destination, Callback done) override { Move({destination}, std::move(done)); }
    void TakeHit() override { ++Hits; }

    std::vector<float> Ways{};
    int Hits = 0;
    Callback Done{};
};
// Registers the class by name, which lets the scene text below create a SlowAnimator.
AUTHORED(SlowAnimator, HeroAnimator);

namespace {

class PlayTest : public UiTest {};

TEST_F(PlayTest, AFigureVisitsItsPlacesInTurnAndPlaysOneActionAtATime) {
    const engine::Object& canvas = Load(R"(<object name="Troop">
        <HeroAnimationTest MoveDestinations="A; B; C"/><object name="Hero"><GameHero/><SlowAnimator/></object></object>
        <object name="A" at="1 0 0"/><object name="B" at="2 0 0"/><object name="C" at="3 0 0"/>)");
    auto& tester = *canvas.GetBelow<HeroAnimationTest>();
    auto& hero = *canvas.GetBelow<SlowAnimator>();
    tester.PlayRun();
    // Neither this call nor the next may reach the hero, because the run has not reported its end.
    tester.PlayTeleport();
    tester.PlayTakeHit();
    EXPECT_EQ(hero.Ways.size(), 1U) << "he is still on his way";
    EXPECT_EQ(hero.Hits, 0);
    hero.Done();
    EXPECT_TRUE(ExpectedLog::Has("ANIMATION DONE!"));
    tester.PlayTakeHit();
    EXPECT_EQ(hero.Hits, 1);
    // Teleports and runs share one round of places. The first run went to A, so these three go to
    // B, C and, after the last place, A again.
    for (const auto play :
         {&HeroAnimationTest::PlayTeleport, &HeroAnimationTest::PlayRun, &HeroAnimationTest::PlayRun}) {
        (tester.*play)();
        // Each action must end here, or the tester would ignore the next one.
        hero.Done();
    }
    const float unit = canvas.Find("A")->Transform().Position().x;
    EXPECT_THAT(hero.Ways, ElementsAre(unit, canvas.Find("B")->Transform().Position().x,
                                       canvas.Find("C")->Transform().Position().x, unit));
}

TEST_F(PlayTest, ATextBreaksAsInTheGame) {
    const engine::Object& canvas =
        Load(R"(<widget name="All"><TextTester MaxLineLength="40" TextOriginal="First" TextNoMarkup="Second"/>
        <widget name="First"><Label/></widget><widget name="Second"><Label/></widget></widget>)");
    auto& tester = *canvas.GetBelow<TextTester>();
    // In a raw string \n is a backslash and an n; the tester has to turn the two into a line
    // break.
    tester.Text = R"(An <m>owl</m>\nwaits)";
    Frame();
    EXPECT_EQ(tester.TextOriginal->Text(), "An <b><i>owl</b></i>\nwaits");
    EXPECT_EQ(tester.TextNoMarkup->Text(), "An owl\nwaits");
    // This call passes real line breaks. Here the marked word becomes bold small caps, not bold
    // italics, and lines after the first are indented.
    tester.TestTextBox("one\ntwo\n<m>three</m>\nfour");
    EXPECT_EQ(tester.TextOriginal->Text(), "one\n  two\n <b><smallcaps>three</smallcaps></b>\n  four");
}

}  // namespace
