/*
 * Draws a figure between a blue back canvas and a red widget and reads single pixels to check
 * which of them lies in front. The fixture starts the engine with a small window, and each picture
 * is read after one more frame. Comparing the pictures before and after the figure is added shows
 * what the figure itself covers.
 */
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/Screen.h"
#include "engine/core/World.h"
#include "engine/render/Model.h"
#include "engine/scene/ModelInstance.h"
#include "gui/models/ModelDisplayer.h"
#include "support/PictureTest.h"

namespace {

using engine::Object;

class ModelPictureTest : public PictureTest {
  protected:
    void SetUp() override {
        PictureTest::SetUp();
        engine::StartEngine();
        // The window is 100 pixels high, like the canvas's ReferenceHeight, so widget units equal
        // pixels.
        engine::Screen::Set({200, 100}, 160);
    }
    void TearDown() override { engine::ResetEngine(); }
    static engine::Bitmap NextPicture() {
        engine::World::Instance().Frame(0.02);
        return engine::Window::Instance().Read();
    }
};

TEST_F(ModelPictureTest, AModelStandsBeforeItsBackCanvasAndBehindWidgets) {
    engine::Prototype::Enter(engine::Build(engine::ParseNode(R"xml(<scene>
        <object><GameConfig/></object>
        <use template="Backdrop"/>
        <use template="gui/models/ModelDisplayer"><at path="BackCanvas"><widget size="3000 2000"><Image Color="#0000ff"/></widget></at></use>
        <widget name="Canvas"><Canvas ReferenceHeight="100"/>
            <widget name="Slot" anchor="left bottom" size="2 2" pos="59 19"/>
            <widget anchor="left bottom" size="40 6" pos="40 26"><Image Color="#ff0000"/></widget>
        </widget></scene>)xml",
                                                             "t")),
                             nullptr, true);
    // The bar spans x 40 to 80 and y 26 to 32, counted from below. So the chest at y 29 lies
    // behind it and the head at y 36 above it.
    const glm::ivec2 head(60, 36), chest(60, 29);
    ExpectColor(NextPicture(), head.x, head.y, {0, 0, 1, 1});
    Object& figure = engine::AddModel(engine::Model::Load("Heroes/default"));
    ModelDisplayer::Instance->AddModel(&figure, *Object::FindActive("Slot"));
    const engine::Bitmap picture = NextPicture();
    // Only the loss of blue is asked for, so the figure's own colours may change.
    EXPECT_LT(picture.At(head.x, head.y).B, 0.8f);
    ExpectColor(picture, chest.x, chest.y, {1, 0, 0, 1});
    ExpectColor(picture, 150, 36, {0, 0, 1, 1});
}

}  // namespace
