/*
 * Tests that models stand where their widgets appear on the screen, that a tag or a closing screen
 * switches or removes them, and that brightness can be tweened. The fixture builds a displayer
 * with an orthographic camera of its own, next to two small widgets. Positions are compared as
 * pixels of that camera, so one check covers both the place of the model and the view of it.
 */
#include "engine/scene/Camera.h"
#include "engine/ui/Canvas.h"
#include "gui/GuiTest.h"
#include "gui/models/ModelDisplay.h"
#include "gui/models/ModelDisplayer.h"

namespace {

using engine::Object;

class ModelTest : public GuiTest {
  protected:
    void SetUp() override {
        GuiTest::SetUp();
        Load(R"(<widget name="Slot" size="10 10"/><widget name="Other" size="10 10"/>)");
        Object& displayer = Object::Create("Displayer");
        // Stays off until camera and container are in place, so that the displayer finds both when
        // it becomes active.
        displayer.SetActive(false);
        Object::Create("Camera", &displayer).Add<engine::Camera>().Orthographic = true;
        _models = &displayer.Add<ModelDisplayer>();
        _models->ModelContainer = Object::Create("Models", &displayer);
        displayer.SetActive(true);
        Frame();
    }
    static Object& Widget(const char* name) { return *Object::FindActive(name); }
    // The pixel at which the camera of the models sees this model.
    glm::vec2 Seen(const ModelDisplay& display) const {
        const auto* camera = _models->Host().GetBelow<engine::Camera>();
        return glm::round(glm::vec2(camera->WorldToScreen(display.Host().Transform().Position())));
    }
    ModelDisplayer* _models = nullptr;
};

TEST_F(ModelTest, ModelsStandOverTheirWidgets) {
    ModelDisplay& hero = _models->AddModel(&Object::Create("Knight"), Widget("Slot"));
    ModelDisplay& once = _models->AddModel(nullptr, Widget("Slot"));
    once.KeepFollow = false;
    EXPECT_EQ(hero.Host().Name(), "Model: Knight");
    EXPECT_EQ(Seen(hero), glm::vec2(500, 250));
    // Both models go to 600 in the first round. In the second only hero moves on to 700, as once
    // is placed a single time and then left there.
    for (const float x : {100.f, 200.f}) {
        Widget("Slot").Rect()->SetAnchoredPosition({x, 0});
        Frame();
        EXPECT_EQ(Seen(hero), glm::vec2(500 + x, 250));
        EXPECT_EQ(Seen(once), glm::vec2(600, 250));
    }
    Widget("Slot").Rect()->SetAnchors({0, 0}, {0, 0});
    Frame();
    const glm::vec2 place = Seen(hero);
    engine::Screen::Set({1400, 500}, 160);
    Frame();
    EXPECT_EQ(Seen(hero), place) << "in a wider window";
}

TEST_F(ModelTest, ModelsOfATagShowTogetherAndAClosingScreenRemovesItsOwn) {
    auto& screen = Widget("Slot").Add<GUIScreen>();
    const engine::Ref<ModelDisplay> own = _models->AddModel(nullptr, Widget("Slot"), "heroes");
    const engine::Ref<ModelDisplay> next = _models->AddModel(nullptr, Widget("Other"), "heroes");
    _models->ShowTag("heroes", false);
    EXPECT_FALSE(own->Host().IsActiveInTree() || next->Host().IsActiveInTree());
    _models->ShowTag("heroes", true);
    // Removes own, whose widget Slot carries this screen. The widget of next is Other, so next
    // stays until the call without a screen.
    _models->Disable(&screen);
    Frame();
    EXPECT_FALSE(own);
    ASSERT_TRUE(next);
    EXPECT_TRUE(next->Host().IsActiveInTree());
    _models->Disable();
    Frame();
    EXPECT_FALSE(next);
}

TEST_F(ModelTest, TheLastBrightnessThatWasSetStays) {
    ModelDisplay& hero = _models->AddModel(nullptr, Widget("Slot"));
    hero.SetBrightness(1);
    hero.TweenBrightness(0.5f, 0.2f);
    // Five frames of 0.02 s are half of the tween. The ten after the repeated call finish it,
    // which they could not if that call had begun a new tween of 10 s.
    Frames(5);
    hero.TweenBrightness(0.5f, 10);  // changes nothing: the brightness is on its way there already
    Frames(10);
    EXPECT_EQ(hero.Brightness(), 0.5f);
    hero.TweenBrightness(0, 0.2f);
    Frames(5);
    // Has to end the tween to 0, which still has 0.1 s to go: the 15 frames that follow would
    // otherwise carry it to its end.
    hero.SetBrightness(1);
    Frames(15);
    EXPECT_EQ(hero.Brightness(), 1);
}

}  // namespace
