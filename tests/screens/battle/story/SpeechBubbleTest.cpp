/*
 * Checks the speech bubbles over a speaker: how long they stay, how they look, and where they
 * stand when the speaker nears or leaves the edge of the screen. Say shows a bubble through
 * BattleStory and waits three frames, and Bubbles reads what the manager holds. The tests of
 * placement move Speaker in the world and compare the bubble in pixels, which works because the
 * camera of SetUp has a fixed scale.
 */
#include "battle/board/BattleStory.h"
#include "engine/scene/Camera.h"
#include "engine/ui/Image.h"
#include "screens/battle/PanelTest.h"
#include "screens/battle/story/SpeechBubbleManager.h"

namespace {

class SpeechBubbleTest : public PanelTest {
  protected:
    void SetUp() override {
        PanelTest::SetUp();
        Show();
        engine::Camera& eye = engine::Object::Create("Eye").Add<engine::Camera>();
        eye.IsMain = eye.Orthographic = true;
        // Half the height of the view, so ten units fill the 1080 pixels and one unit is 108 of
        // them.
        eye.Size = 5;
        // Ten units away along z, and in the middle of the picture. Tests that move the speaker
        // keep this depth.
        Speaker->Transform().SetPosition({0, 0, 10});
    }
    // Zero seconds mean no time limit, and such a bubble stays until the next one without a limit
    // takes its place.
    void Say(const std::string& text, float seconds = 0, const std::string& style = "") {
        BattleStory::Instance().ShowBubble(
            {.Speaker = Speaker, .Text = text, .Style = style, .Seconds = seconds});
        Frames(3);
    }
    static std::vector<SpeechBubble*> Bubbles() {
        return SpeechBubbleManager::Instance->Host().GetAllBelow<SpeechBubble>();
    }
    static std::string Heard() {
        std::string heard;
        for (const SpeechBubble* bubble : Bubbles()) heard += bubble->Text->Text() + "|";
        return heard;
    }
    static float MiddleOf(const engine::Object& widget) {
        return widget.Transform().ToWorld({widget.Rect()->Local().Center(), 0}).x;
    }
    engine::Ref<engine::Object> Speaker = engine::Object::Create("Speaker");
};

TEST_F(SpeechBubbleTest, OnlyTheLatestBubbleWithoutATimeLimitStays) {
    Say("Three", 3);
    Say("Stays");
    Say("Stays too");
    // The bubble with a limit stands beside the others and is not replaced; it goes by itself
    // after its three seconds.
    EXPECT_EQ(Heard(), "Three|Stays too|");
    Frames(30, 0.1);
    EXPECT_EQ(Heard(), "Stays too|");

    int ended = 0;
    const auto count = [&ended] { ++ended; };
    SpeechBubbleManager::Instance->Show(*Speaker, "A", "D", 1, count);
    Frames(20, 0.1);
    EXPECT_EQ(ended, 1);
    SpeechBubbleManager::Instance->Show(*Speaker, "B", "D", 1, count);
    // The cleared bubble does not call back, so the count stays at the 1 of the bubble that ran
    // its full time.
    BattleStory::Instance().ClearBubbles(true);
    Frames(20, 0.1);
    EXPECT_EQ(Heard(), "");
    EXPECT_EQ(ended, 1);
    // Without a speaker there is no place for a bubble, and none appears.
    BattleStory::Instance().ShowBubble({.Text = "Nobody there"});
    EXPECT_EQ(Heard(), "");
}

TEST_F(SpeechBubbleTest, EachStyleHasABubbleOfItsOwn) {
    // Each bubble here has no time limit and replaces the one before, so the front one is the one
    // just shown.
    const auto pictureOf = [&](const std::string& style) {
        Say("A", 0, style);
        return Bubbles().front()->Bubble->Get<engine::Image>()->Sprite();
    };
    const auto usual = pictureOf("D");
    // An empty style and an unknown one both fall back to the picture of "D".
    EXPECT_EQ(pictureOf(""), usual);
    EXPECT_EQ(pictureOf("PIRATE"), usual);
    std::vector<std::shared_ptr<engine::Sprite>> seen{usual};
    for (const char* style : {"DEAD", "DEM", "ELF", "ELFS", "FAE", "MAGE", "ORC"}) {
        const auto picture = pictureOf(style);
        // Compares with all the pictures so far, so two styles can't share one, nor use the usual
        // one.
        EXPECT_EQ(std::count(seen.begin(), seen.end(), picture), 0) << style;
        seen.push_back(picture);
    }
}

TEST_F(SpeechBubbleTest, LeansInwardsWhileTheSpeakerIsNearTheEdgeOfTheScreen) {
    Say("Forty paces");
    struct Step {
        float Across;
        BaseBubble::Placement Placement;
    };
    using enum BaseBubble::Placement;
    const float width = 10 * 1920 / 1080.F;
    // The order of the steps matters, as the placement depends on the one before. At 0.3 the
    // bubble is still in the middle when it comes from there, but after 0.2 it stays on the left
    // until 0.36. On the other side, 0.7 gives the middle first and the right after 0.8. This gap
    // keeps a bubble from flickering at a border.
    for (const Step& step : {Step{0.5F, Middle}, Step{0.3F, Middle}, Step{0.2F, Left}, Step{0.3F, Left},
                             Step{0.36F, Middle}, Step{0.7F, Middle}, Step{0.8F, Right}, Step{0.7F, Right}}) {
        // Turns a fraction of the screen's width into world units: 0.2 gives (0.2 - 0.5) * 17.78,
        // about -5.3.
        Speaker->Transform().SetPosition({(step.Across - 0.5F) * width, 0, 10});
        Frames();
        const SpeechBubble& bubble = *Bubbles().front();
        EXPECT_EQ(bubble.LastPlacement(), step.Placement) << step.Across;
        // The text has to stay in the middle of its bubble, within a pixel, whichever way it
        // leans.
        EXPECT_NEAR(MiddleOf(bubble.Text->Host()), MiddleOf(*bubble.Bubble), 1) << step.Across;
    }
    // Far outside, to the left and above: the view reaches about 8.9 units to each side and 5 up.
    Speaker->Transform().SetPosition({-width, 9, 10});
    Frames();
    const engine::RectTransform& rect = *Bubbles().front()->Bubble->Rect();
    EXPECT_GE(rect.ToWorld({rect.Local().Min, 0}).x, 0) << "his words stay on the screen";
    EXPECT_LE(rect.ToWorld({rect.Local().Max(), 0}).y, 1080);
}

TEST_F(SpeechBubbleTest, CoversNoButtonWhereverTheSpeakerStands) {
    Say("I thought I would excuse me.");
    const auto cornersOf = [](const engine::Object& widget) {
        const engine::Rect local = widget.Rect()->Local();
        return std::pair(widget.Transform().ToWorld({local.Min, 0}),
                         widget.Transform().ToWorld({local.Max(), 0}));
    };
    SpeechBubble& bubble = *Bubbles().front();
    const std::vector<engine::Rect> covered = BattlePanel::Instance().Covered();
    // An empty list would let the loops below pass without comparing anything.
    EXPECT_GT(covered.size(), 5U);
    // The outer values, 30 across and 9 up or down, lie beyond the view, so the bubble has to be
    // pushed back onto the screen and still keep off the covered parts.
    for (const float x : {-30.F, -8.F, 0.F, 8.F, 30.F})
        for (const float y : {-9.F, 0.F, 4.F, 9.F}) {
            Speaker->Transform().SetPosition({x, y, 10});
            Frames();
            const auto [low, high] = cornersOf(*bubble.Bubble);
            for (const engine::Rect& part : covered) {
                const glm::vec2 from = part.Min, to = part.Max();
                // Two areas overlap if they do so in both directions. The one pixel taken off lets
                // edges touch: a bubble from 99.5 on beside a part up to 100 is no overlap.
                EXPECT_FALSE(low.x < to.x - 1 && from.x < high.x - 1 && low.y < to.y - 1 &&
                             from.y < high.y - 1)
                    << from.x << ", " << from.y << " at " << x << ", " << y;
            }
            EXPECT_TRUE(low.x >= 0 && low.y >= 0 && high.x <= 1920 && high.y <= 1080) << x << ", " << y;
        }
}

TEST_F(SpeechBubbleTest, PointsAtTheSpeakerAlsoNearTheEdgeOfTheScreen) {
    Say("I offered him a pot. He wants my name.");
    const SpeechBubble& bubble = *Bubbles().front();
    const engine::RectTransform& rect = *bubble.Bubble->Rect();
    // How far the tail is from the speaker on the screen, in pixels: the middle is at 960 and a
    // unit is 108 wide, so a speaker at 3 stands at 960 + 324 = 1284.
    const auto lead = [&] { return MiddleOf(*bubble.Tail) - 960 - 108 * Speaker->Transform().Position().x; };
    // Measured with the speaker in the middle. Near the edges the tail may differ from this by 30
    // pixels, though the bubble itself is pushed inwards.
    const float usual = lead();
    for (const float x : {-5.F, -3.F, 3.F, 5.F}) {
        Speaker->Transform().SetPosition({x, 3, 10});
        Frames();
        EXPECT_NEAR(lead(), usual, 30) << x;
        // The tail must not leave its bubble on either side to reach the speaker.
        EXPECT_GT(MiddleOf(*bubble.Tail), rect.ToWorld({rect.Local().Min, 0}).x);
        EXPECT_LT(MiddleOf(*bubble.Tail), rect.ToWorld({rect.Local().Max(), 0}).x);
    }
}

TEST_F(SpeechBubbleTest, BreaksALongTextIntoLongerLines) {
    const auto longest = [&](const std::string& text) {
        Say(text);
        std::string line, best;
        // The line break added at the end closes the last line too, which would not be compared
        // otherwise.
        for (const char letter : Bubbles().front()->Text->Text() + "\n") {
            if (letter != '\n') {
                line += letter;
                continue;
            }
            best = std::max(best, line, [](const auto& a, const auto& b) { return a.size() < b.size(); });
            line.clear();
        }
        return static_cast<int>(best.size());
    };
    std::string words;
    // The text is made to measure from this limit. With a limit of 20, words are added up to 34
    // letters or more, which gives 35, just short of two full lines. The second loop goes on with
    // the same text towards three.
    const int limit = SpeechBubbleManager::Instance->BubbleDefault->MaxLineLength;
    while (static_cast<int>(words.size()) < 2 * limit - 6) words += "word ";
    // Three letters of slack, since lines break between words. The longer text must exceed even
    // that: it gets wider lines rather than more lines of the usual length.
    EXPECT_LE(longest(words), limit + 3);
    while (static_cast<int>(words.size()) < 3 * limit - 6) words += "word ";
    EXPECT_GT(longest(words), limit + 3);
}

}  // namespace
