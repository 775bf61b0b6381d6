#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "support/PictureTest.h"
#include "support/UiTest.h"

namespace {

using namespace engine;

class CanvasTest : public PictureTest {
  protected:
    void SetUp() override {
        PictureTest::SetUp();
        StartEngine();
        Screen::Set({200, 100}, 160);
    }
    void TearDown() override { ResetEngine(); }
    static Object& Load(const std::string& content) {
        auto objects = Build(ParseNode("<scene><widget name=\"Canvas\"><Canvas ReferenceHeight=\"200\"/>" +
                                           content + "</widget></scene>",
                                       "t"));
        Object& canvas = *objects[0];
        Prototype::Enter(std::move(objects), nullptr, true);
        return canvas;
    }
};

TEST_F(CanvasTest, LaterWidgetsCoverEarlierOnesAndClippedOnesEndAtTheirView) {
    Object& canvas = Load(R"xml(
        <widget name="Red" anchor="left bottom" size="200 200"><Image Color="#ff0000"/></widget>
        <widget name="Blue" anchor="left bottom" size="100 100"><Image Color="#0000ff"/></widget>
        <widget name="View" anchor="right bottom" size="100 100"><ScrollView/>
            <widget name="Green" anchor="left bottom" size="400 400" pos="-200 0"><Image Color="#00ff00"/></widget></widget>)xml");
    Bitmap picture = Window::Instance().Read();
    ExpectColor(picture, 25, 25, {0, 0, 1, 1});
    ExpectColor(picture, 75, 75, {1, 0, 0, 1});
    ExpectColor(picture, 175, 25, {0, 1, 0, 1});
    ExpectColor(picture, 175, 75, {0, 0, 0, 1});
    ExpectColor(picture, 125, 25, {0, 0, 0, 1});

    canvas.Find("Blue")->MoveToFirst();
    canvas.Find("Red")->Get<Image>()->SetTint({0.5f, 1, 1, 1});
    picture = Window::Instance().Read();
    ExpectColor(picture, 25, 25, {0.5f, 0, 0, 1});
    ExpectColor(picture, 175, 25, {0, 1, 0, 1});
    canvas.Find("View/Green")->Get<Image>()->SetOn(false);
    picture = Window::Instance().Read();
    ExpectColor(picture, 175, 25, {0, 0, 0, 1});
}

TEST_F(CanvasTest, ARadialFillIsAPieFromTheTop) {
    Load(R"xml(<widget size="200 200"><Image Fill="Radial" From="Top" FillAmount="0.3"/></widget>)xml");
    const Bitmap picture = Window::Instance().Read();
    ExpectColor(picture, 130, 75, Color::White());  // right above the middle
    ExpectColor(picture, 145, 42, Color::White());  // and a little below it
    ExpectColor(picture, 110, 10, Color::Black());
    ExpectColor(picture, 70, 75, Color::Black());
}

TEST_F(CanvasTest, APlainRectangleFillsFromEachEdge) {
    Object& canvas =
        Load(R"xml(<widget size="200 200"><Image Fill="Straight" FillAmount="0.3"/></widget>)xml");
    auto* image = canvas.GetBelow<Image>();
    const std::pair<FillFrom, glm::ivec2> edges[] = {{FillFrom::Left, {55, 50}},
                                                     {FillFrom::Right, {145, 50}},
                                                     {FillFrom::Bottom, {100, 5}},
                                                     {FillFrom::Top, {100, 95}}};
    for (const auto& [from, filled] : edges) {
        image->From = from;
        image->MarkDirty();
        const Bitmap picture = Window::Instance().Read();
        for (const auto& [edge, at] : edges)
            ExpectColor(picture, at.x, at.y, edge == from ? Color::White() : Color::Black());
    }
}

}  // namespace
