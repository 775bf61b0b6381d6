#include "engine/core/Screen.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "support/PictureTest.h"

#include <cstdlib>

namespace {

using namespace engine;

class WindowTest : public PictureTest {
  protected:
    static Bitmap Draw(const std::shared_ptr<Sprite>& sprite) {
        return See(Eye(), [&](DrawList& list) {
            SpriteDraw drawn;
            drawn.Sprite = sprite.get();
            drawn.Size = {2, 2};
            list.Add(drawn);
        });
    }
};

TEST_F(WindowTest, WithoutGraphicsTheClientGoesOnAndWithThemItDrawsAgain) {
    const auto sprite = Sprite::Of(std::make_shared<Texture>(Bitmap(4, 4, {0, 1, 0, 1})));
    ExpectColor(Draw(sprite), 50, 50, {0, 1, 0, 1});

    setenv("SDL_VIDEODRIVER", "dummy", 1);
    Window::Instance().Open({"blind", {300, 150}, true});
    EXPECT_FALSE(Window::Instance().CanDraw());
    EXPECT_TRUE(ExpectedLog::Has("Nothing can be drawn"));
    const Bitmap nothing = Window::Instance().Read();
    EXPECT_EQ(nothing.Width(), 300);
    ExpectColor(nothing, 10, 10, {0, 0, 0, 0});
    ExpectColor(Draw(sprite), 50, 50, {0, 0, 0, 0});

    unsetenv("SDL_VIDEODRIVER");
    Window::Instance().Open({"test", {200, 100}, true});
    ASSERT_TRUE(Window::Instance().CanDraw());
    ExpectColor(Draw(sprite), 50, 50, {0, 1, 0, 1});
}

TEST_F(WindowTest, TheScreenAndThePictureHaveOneSize) {
    Window& window = Window::Instance();
    window.SetSize({320, 240});
    EXPECT_EQ(Screen::Size(), glm::vec2(320, 240));
    Screen::Set({400, 100}, 320);
    EXPECT_EQ(window.Size(), glm::ivec2(400, 100));
    EXPECT_EQ(window.Read().Width(), 400);
    EXPECT_EQ(window.ToPixels({10, 30}), glm::vec2(10, 70));
}

TEST_F(WindowTest, ANarrowWindowHasAPictureOfTheLeastShape) {
    Window& window = Window::Instance();
    for (const auto& [size, height] : {std::pair(glm::ivec2(200, 300), 160), {{300, 200}, 200}}) {
        window.Open({.Size = size, .Headless = true, .LeastShape = 1.25F});
        EXPECT_EQ(window.Size(), glm::ivec2(size.x, height));
        EXPECT_EQ(Screen::Size(), glm::vec2(size.x, height));
    }
    window.Open({"test", {200, 100}, true});
}

}  // namespace
