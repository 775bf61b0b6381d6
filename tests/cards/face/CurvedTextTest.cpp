/*
 * Bends a label's characters along a curve and checks, from the corners of the laid out
 * characters, that they rise and lean with it and that a repeated warp does not add up.
 */
#include "cards/face/CurvedText.h"
#include "support/UiTest.h"

namespace {

using CurvedTextTest = UiTest;

TEST_F(CurvedTextTest, CharactersStandOnTheCurveAndLeanWithIt) {
    engine::Object& canvas =
        Load(R"(<widget name="Title" size="400 60"><Label Text="AAAAAAAAA" Across="Center"/>
        <CurvedTextGrab VertexCurve="0 0 0.1, 1 0.1 0.1" CurveScale="400"/></widget>)");
    auto* label = canvas.Find("Title")->Get<engine::Label>();
    const auto middle = [&](int n) {
        const engine::TextCharacter& letter = label->Laid().Characters[static_cast<size_t>(n)];
        return (letter.Corners[0] + letter.Corners[2]) / 2.f;
    };
    // The slope of the edge between corners 0 and 3, which is 0 for an upright character.
    const auto lean = [&](int n) {
        const auto& corners = label->Laid().Characters[static_cast<size_t>(n)].Corners;
        return (corners[3].y - corners[0].y) / (corners[3].x - corners[0].x);
    };
    // A straight line that rises by a tenth of its length.
    EXPECT_NEAR((middle(8).y - middle(0).y) / (middle(8).x - middle(0).x), 0.1f, 0.01f);
    EXPECT_NEAR(lean(4), 0.1f, 0.01f);

    // New text is laid out flat again, so the same text has to end at the same height, even with
    // one more call of the warp.
    const glm::vec2 before = middle(4);
    label->SetText("AAAA");
    label->SetText("AAAAAAAAA");
    canvas.Find("Title")->Get<CurvedTextGrab>()->WarpText2();
    EXPECT_NEAR(middle(4).y, before.y, 0.001f) << "bent twice";
}

}  // namespace
