/*
 * Draws canvases and checks the colors of single pixels, counted from the lower left corner.
 * SetUp() makes the screen 200 by 100 pixels, and Load() puts widgets on a canvas with a
 * ReferenceHeight of 200, so that there two units make one pixel. The tests change order, tint,
 * pivot or text, or destroy objects, and read the picture again without a frame in between, so
 * each change has to show at once. Two tests build their own scenes with a camera, one to draw
 * into a target and one to compare depths.
 */
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/Screen.h"
#include "engine/scene/Camera.h"
#include "engine/scene/MeshRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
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
        // Taken before the list is handed over; the canvas lives on in the scene under the same
        // reference.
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
    // Red covers 100 by 100 pixels at the left, with Blue over its lower left quarter. Green is
    // far larger than its view, which covers x from 150 and y up to 50, so it must not show at
    // 125, 25 or at 175, 75.
    Bitmap picture = Window::Instance().Read();
    ExpectColor(picture, 25, 25, {0, 0, 1, 1});
    ExpectColor(picture, 75, 75, {1, 0, 0, 1});
    ExpectColor(picture, 175, 25, {0, 1, 0, 1});
    ExpectColor(picture, 175, 75, {0, 0, 0, 1});
    ExpectColor(picture, 125, 25, {0, 0, 0, 1});

    canvas.Find("Blue")->MoveToFirst();
    // The tint multiplies the color, so red goes from 1 to 0.5. Blue now comes first and is
    // covered at 25, 25.
    canvas.Find("Red")->Get<Image>()->SetTint({0.5f, 1, 1, 1});
    picture = Window::Instance().Read();
    ExpectColor(picture, 25, 25, {0.5f, 0, 0, 1});
    ExpectColor(picture, 175, 25, {0, 1, 0, 1});
    canvas.Find("View/Green")->Get<Image>()->SetOn(false);
    picture = Window::Instance().Read();
    ExpectColor(picture, 175, 25, {0, 0, 0, 1});
}

TEST_F(CanvasTest, APivotMovesTheDrawnPicture) {
    Object& canvas =
        Load(R"(<widget name="Red" anchor="center bottom" size="100 200"><Image Color="#ff0000"/></widget>)");
    ExpectColor(Window::Instance().Read(), 85, 50, {1, 0, 0, 1});
    // Red is 50 pixels wide and stood from 75 to 125. With its left edge on the anchor it reaches
    // from 100 to 150.
    canvas.Find("Red")->Rect()->SetPivot({0, 0});
    const Bitmap picture = Window::Instance().Read();
    ExpectColor(picture, 85, 50, {0, 0, 0, 1});
    ExpectColor(picture, 140, 50, {1, 0, 0, 1});
}

// Card faces are drawn like this: the canvas is only active while its own camera renders.
TEST_F(CanvasTest, ACanvasFitsThePictureThatItsCameraDrawsInto) {
    // The camera is off and draws when Render() is called. The canvas counts 80 units for the 80
    // pixels of the target, so the face of 40 by 80 fills it exactly although the screen has
    // another size.
    auto objects = Build(ParseNode(R"xml(<scene>
        <object name="Eye"><Camera on="false" Orthographic="true" Layers="20" Background="#00000000"/></object>
        <widget name="Faces" layer="20" active="false"><Canvas Mode="Camera" Camera="Eye" ReferenceHeight="80"/>
            <widget name="Face" anchor="left top" size="40 80"><Image Color="#0000ff"/>
                <widget name="Column" anchor="left top" size="40 60"><LayoutGroup Vertical="true"/>
                    <widget name="Art" size="40 20"><Image Color="#ff0000"/></widget>
                    <widget name="Name" size="40 20"><Label FontSize="20" Wrap="false"/></widget></widget>
            </widget></widget></scene>)xml",
                                   "t"));
    Object& eye = *objects[0];
    Object& canvas = *objects[1];
    Prototype::Enter(std::move(objects), nullptr, true);
    auto& camera = *eye.Get<Camera>();
    camera.SetTarget(std::make_shared<RenderTarget>(40, 80));
    // No frame runs between these changes and Render(), so the text and the column have to be laid
    // out within that call.
    const auto draw = [&](bool hasArt, const std::string& name) {
        canvas.SetActive(true);
        canvas.Find("Face/Column/Art")->SetActive(hasArt);
        canvas.Find("Face/Column/Name")->Get<Label>()->SetText(name);
        camera.Render();
        canvas.SetActive(false);
        return camera.Target()->Read();
    };
    // Counts the pixels with much green in the 20 rows from y upwards. The red and blue areas have
    // none, so what is counted comes from the letters.
    const auto lettersFrom = [](const Bitmap& picture, int y) {
        int pixels = 0;
        for (int row = y; row < y + 20; ++row)
            for (int x = 0; x < 40; ++x) pixels += picture.At(x, row).G > 0.5f;
        return pixels;
    };
    // The art takes rows 60 to 79 and the name rows 40 to 59.
    const Bitmap first = draw(true, "I");
    for (const glm::ivec2& corner : {glm::ivec2(1, 1), glm::ivec2(38, 1)})
        ExpectColor(first, corner.x, corner.y, {0, 0, 1, 1});
    for (const glm::ivec2& corner : {glm::ivec2(1, 78), glm::ivec2(38, 78)})
        ExpectColor(first, corner.x, corner.y, {1, 0, 0, 1});
    EXPECT_GT(lettersFrom(first, 40), 0);
    // Without the art the name moves up to rows 60 to 79, and nothing of it may be left in the old
    // rows.
    const Bitmap second = draw(false, "MM");
    EXPECT_GT(lettersFrom(second, 60), 2 * lettersFrom(first, 40))
        << "its own text, moved up in the same call";
    EXPECT_EQ(lettersFrom(second, 40), 0);

    canvas.SetActive(true);
    // The canvas names Eye as its camera, so a copy of Eye must not draw it, though it has the
    // same layers. Its target shows just the clear background.
    Object& other = Copy(eye);
    other.Get<Camera>()->SetTarget(std::make_shared<RenderTarget>(40, 80));
    other.Get<Camera>()->Render();
    ExpectColor(other.Get<Camera>()->Target()->Read(), 20, 1, {0, 0, 0, 0});
}

TEST_F(CanvasTest, ACanvasInFrontIsDrawnOverNearerObjects) {
    auto objects = Build(ParseNode(R"xml(<scene>
        <object name="Eye"><Camera IsMain="true" Orthographic="true" Size="2"/></object>
        <widget name="Text" size="2 2"><Canvas Mode="World"/><Image Color="#0000ff"/></widget></scene>)xml",
                                   "t"));
    Object& text = *objects[1];
    Prototype::Enter(std::move(objects), nullptr, true);
    text.Transform().SetPosition({0, 0, 9});
    Object& wall = Object::Create("Wall");
    // The wall at 5 is nearer than the text at 9, and larger, so it hides the text until InFront
    // is set.
    wall.Transform().SetPosition({0, 0, 5});
    wall.Add<MeshRenderer>().Mesh = Mesh::Quad({4, 4});
    const auto isSeen = [] { return Window::Instance().Read().At(100, 50) == Color{0, 0, 1, 1}; };
    EXPECT_FALSE(isSeen());
    text.Get<Canvas>()->InFront = true;
    EXPECT_TRUE(isSeen());
}

TEST_F(CanvasTest, DestroyedObjectsAreNotDrawnInTheSameFrame) {
    Object& canvas = Load(R"xml(
        <widget name="Red" anchor="left bottom" size="200 200"><Image Color="#ff0000"/></widget>
        <widget name="Blue" anchor="right bottom" size="200 200"><Image Color="#0000ff"/></widget>)xml");
    ExpectColor(Window::Instance().Read(), 25, 25, {1, 0, 0, 1});
    // The image alone is destroyed and its widget stays; what lies behind it shows in the very
    // next picture.
    Destroy(*canvas.Find("Red")->Get<Image>());
    Bitmap picture = Window::Instance().Read();
    ExpectColor(picture, 25, 25, {0, 0, 0, 1});
    ExpectColor(picture, 175, 25, {0, 0, 1, 1});
    Destroy(canvas);
    ExpectColor(Window::Instance().Read(), 175, 25, {0, 0, 0, 1});
}

TEST_F(CanvasTest, ARadialFillIsAPieFromTheTop) {
    Load(R"xml(<widget size="200 200"><Image Fill="Radial" From="Top" FillAmount="0.3"/></widget>)xml");
    const Bitmap picture = Window::Instance().Read();
    // 0.3 of a turn is 108 degrees, clockwise from the top around the middle at 100, 50. This
    // point lies at about 50 degrees and the next one at about 100, still inside; the two black
    // ones lie at about 166 and 310.
    ExpectColor(picture, 130, 75, Color::White());  // above the middle, to the right
    ExpectColor(picture, 145, 42, Color::White());  // right of the middle, a little below
    ExpectColor(picture, 110, 10, Color::Black());
    ExpectColor(picture, 70, 75, Color::Black());
}

TEST_F(CanvasTest, APlainRectangleFillsFromEachEdge) {
    Object& canvas =
        Load(R"xml(<widget size="200 200"><Image Fill="Straight" FillAmount="0.3"/></widget>)xml");
    auto* image = canvas.GetBelow<Image>();
    // The image covers x from 50 to 150 and the full height, and 0.3 of it is 30 pixels. Each
    // point is 5 pixels from its own edge and more than 30 from the others, so one of the four is
    // white at a time.
    const std::pair<FillFrom, glm::ivec2> edges[] = {{FillFrom::Left, {55, 50}},
                                                     {FillFrom::Right, {145, 50}},
                                                     {FillFrom::Bottom, {100, 5}},
                                                     {FillFrom::Top, {100, 95}}};
    for (const auto& [from, filled] : edges) {
        image->From = from;
        // From is a plain field, so the image has to be told that it has changed.
        image->MarkDirty();
        const Bitmap picture = Window::Instance().Read();
        for (const auto& [edge, at] : edges)
            ExpectColor(picture, at.x, at.y, edge == from ? Color::White() : Color::Black());
    }
}

}  // namespace
