/*
 * Draws through the one shared Window and compares pixels, frame counts and sizes. Draw() renders
 * a single sprite into a bitmap, and most tests take such a picture before and after they disturb
 * the window, its context or a texture. The window is a singleton that outlives each test, so the
 * tests that reopen it or switch painting modes put back the 200 by 100 window at their end.
 */
#include "engine/core/Screen.h"
#include "engine/render/Shader.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "support/PictureTest.h"

#include <SDL.h>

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

// Goes from working graphics to none and back with the same sprite. With the dummy video driver,
// opening must not fail: reading and drawing still give bitmaps of the right size, but fully
// transparent ones. The variable has to be unset before the second Open, or that window would be
// blind too.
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

// Paints a scene in which nearly each kind of input occurs once, then alters one input at a time
// and counts the frames that are really drawn.
TEST_F(WindowTest, AFrameIsOnlyDrawnIfItLooksDifferent) {
    Window& window = Window::Instance();
    const auto texture = std::make_shared<Texture>(Bitmap(4, 4, {0, 1, 0, 1}));
    const auto sprite = Sprite::Of(texture);
    const auto mesh = Mesh::Box({30, 30, 30});
    Material material("lit"), fancy("test_switch");
    RenderTarget picture(20, 20, 1);
    const auto shown = Sprite::Of(picture.Picture());
    QuadBatch batch;
    batch.Add({texture}, {{10, 10}, {20, 20}}, {0, 0}, {1, 1}, {});
    glm::vec3 place(100, 50, 0);
    Color tint;
    bool hasBodies = true;
    const Painted painted([&](DrawList& list) {
        // Only the screen gets these draws. The sprite "shown" displays the target "picture", so a
        // view drawn into that target must not contain it.
        if (!list.Camera.IsScreen) return;
        list.Add(
            SpriteDraw{.Sprite = sprite.get(), .Place = At({50, 50, 0}), .Size = {20, 20}, .Tint = tint});
        list.Add(SpriteDraw{.Sprite = shown.get(), .Place = At({150, 50, 0}), .Size = {20, 20}});
        list.Add(QuadDraw{.Batch = &batch});
        if (!hasBodies) return;
        list.Add(MeshDraw{.Mesh = mesh.get(), .Material = &material, .Place = At(place)});
        list.Add(MeshDraw{.Mesh = mesh.get(), .Material = &fancy, .Place = At({100, 90, 0})});
    });
    Shader::SetGlobal("_TimeUnscaled", 1);
    window.SetPainting(Painting::Changes);
    // Gives 1 if the window drew the requested frame and 0 if it skipped it, as the difference of
    // its running count.
    const auto draws = [&window] {
        const int before = window.DrawnFrames();
        window.DrawFrame();
        return window.DrawnFrames() - before;
    };
    // The very first frame has nothing to be compared with. It is drawn here so that the loop can
    // begin with an unchanged scene.
    draws();
    // The entries run in this order and build on each other. The bodies must have come back before
    // the material, mesh and keyword entries, which change something only the bodies show.
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"pixels",
         [&] {
             texture->SetPart(0, 0, Bitmap(4, 4, {1, 0, 0, 1}));
         }},
        {"a filter", [&] { texture->SetFilter(TextureFilter::Point); }},
        {"a tint",
         [&] {
             tint = {1, 1, 1, 0.5f};
         }},
        {"a place", [&] { place.x += 5; }},
        {"bodies that leave", [&] { hasBodies = false; }},
        {"bodies that come", [&] { hasBodies = true; }},
        {"a material",
         [&] {
             material.Set(Material::MainColor, Color{0, 0, 1, 1});
         }},
        {"a material's picture", [&] { material.SetTexture(Material::MainTexture, texture); }},
        {"a mesh",
         [&] {
             // The vertices are written directly, so Changed() has to follow for the mesh to count
             // as different.
             for (MeshVertex& vertex : mesh->Vertices) vertex.Position *= 0.5f;
             mesh->Changed();
         }},
        {"quads",
         [&] {
             batch.Add({texture}, {{10, 50}, {20, 20}}, {0, 0}, {1, 1}, {});
         }},
        {"a clip",
         [&] {
             // Clearing also drops the quad that the entry before has added. What remains is the
             // first quad, now cut down to a small part of its area.
             batch.Clear();
             batch.Add({texture, nullptr, Rect{{15, 15}, {5, 5}}}, {{10, 10}, {20, 20}}, {0, 0}, {1, 1}, {});
         }},
        {"a keyword", [&] { Shader::SetKeyword("FANCY_STUFF_ON", true); }},
        {"the time of a shader that pulses", [&] { Shader::SetGlobal("_TimeUnscaled", 0); }},
        {"the light", [&] { Stage::Instance().Air.SunIntensity = 0.2f; }},
        {"a camera's picture", [&] { Stage::Instance().DrawView(Eye(), picture); }},
        {"smooth edges", [&] { window.SetSmoothEdges(false); }},
        {"the size",
         [&] {
             window.SetSize({180, 100});
         }},
        {"a window that was covered", [&] { window.Uncover(); }},
        {"a lost context", [&] { window.ContextLost(); }},
    };
    // Each change must cause exactly one frame, and none may be pending before it. Comparing
    // ReadShown() with Read() also proves that the frame holds the new state, not just that one
    // was counted.
    for (const auto& [what, change] : changes) {
        EXPECT_EQ(draws(), 0) << "before " << what;
        change();
        EXPECT_EQ(draws(), 1) << what;
        EXPECT_TRUE(window.ReadShown() == window.Read()) << what;
    }
    // A global value that no shader in the scene reads is no reason to draw.
    Shader::SetGlobal("_NobodyAsks", 1);
    EXPECT_EQ(draws(), 0);
    window.SetHidden(true);
    EXPECT_EQ(draws(), 0) << "nobody sees it";
    // Asked for while the window is hidden, staying awake takes effect only once the window is
    // visible again, so the screen saver remains enabled until then.
    window.KeepAwake();
    EXPECT_TRUE(SDL_IsScreenSaverEnabled());
    window.SetHidden(false);
    EXPECT_FALSE(SDL_IsScreenSaverEnabled());
    EXPECT_EQ(draws(), 1);
    // Keyword, edges, size and painting mode belong to shared objects and would otherwise reach
    // into the next test.
    Shader::SetKeyword("FANCY_STUFF_ON", false);
    window.SetSmoothEdges(true);
    window.SetSize({200, 100});
    window.SetPainting(Painting::Asked);
}

TEST_F(WindowTest, APictureFromAFileOutlivesItsContext) {
    Bitmap pixels(4, 4, {0, 1, 0, 1});
    pixels.Set(1, 1, {1, 0, 0, 0.5f});
    const auto texture = Texture::Decode(pixels.EncodePng(), "leaf");
    const auto sprite = Sprite::Of(texture);
    const Bitmap before = Draw(sprite);
    // The wider tolerance leaves room for the half transparent red pixel at (1, 1), which touches
    // the middle of the 4 by 4 picture and can bleed into its neighbours when filtered.
    ExpectColor(before, 50, 50, {0, 1, 0, 1}, 0.3f);
    Window::Instance().ContextLost();
    EXPECT_EQ(Draw(sprite), before);
    EXPECT_EQ(texture->ToBitmap(), pixels);
    // A texture that is written to in part keeps the rest.
    texture->SetPart(0, 0, Bitmap(1, 1, {0, 0, 1, 1}));
    Window::Instance().ContextLost();
    Draw(sprite);
    // The expected bitmap gets the same single blue pixel, so the comparison covers the new pixel
    // as well as the fifteen old ones, among them the half transparent one.
    pixels.Set(0, 0, {0, 0, 1, 1});
    EXPECT_EQ(texture->ToBitmap(), pixels);
}

// ReleaseUnseen() frees what was not drawn since its previous call. The decoded texture therefore
// survives the first call and goes at the second, while the one made from a Bitmap stays. Handing
// over ahead does not count as drawing, and a released texture comes back unchanged when it is
// drawn again.
TEST_F(WindowTest, APictureFromAFileIsOnTheGraphicsCardWhileItIsDrawn) {
    const auto file = Texture::Decode(Bitmap(4, 4, {0, 1, 0, 1}).EncodePng(), "leaf");
    const auto own = std::make_shared<Texture>(Bitmap(4, 4, {0, 1, 0, 1}));
    const Bitmap before = Draw(Sprite::Of(file));
    file->HandOverAhead();
    own->HandOverAhead();
    Texture::ReleaseUnseen();
    EXPECT_TRUE(file->IsHandedOver()) << "it was drawn since the last time";
    Texture::ReleaseUnseen();
    EXPECT_FALSE(file->IsHandedOver());
    EXPECT_TRUE(own->IsHandedOver()) << "it lies in memory anyway";
    file->HandOverAhead();
    Texture::ReleaseUnseen();
    EXPECT_FALSE(file->IsHandedOver()) << "nothing has drawn it yet";
    EXPECT_EQ(Draw(Sprite::Of(file)), before);
}

TEST_F(WindowTest, TheScreenAndTheWindowHaveTheSameSize) {
    Window& window = Window::Instance();
    window.SetSize({320, 240});
    EXPECT_EQ(Screen::Size(), glm::vec2(320, 240));
    Screen::Set({400, 100}, 320);
    EXPECT_EQ(window.Size(), glm::ivec2(400, 100));
    EXPECT_EQ(window.Read().Width(), 400);
    // Pixels are counted from the other vertical end: in a window 100 high, y = 30 becomes 100 -
    // 30 = 70, while x stays.
    EXPECT_EQ(window.ToPixels({10, 30}), glm::vec2(10, 70));
}

TEST_F(WindowTest, InANarrowWindowThePictureIsLowerThanTheWindow) {
    Window& window = Window::Instance();
    // The height is at most the width divided by LeastShape. 200 / 1.25 = 160 is less than 300 and
    // wins; 300 / 1.25 = 240 is more than 200, so the window keeps its 200.
    for (const auto& [size, height] : {std::pair(glm::ivec2(200, 300), 160), {{300, 200}, 200}}) {
        window.Open({.Size = size, .Headless = true, .LeastShape = 1.25F});
        EXPECT_EQ(window.Size(), glm::ivec2(size.x, height));
        EXPECT_EQ(Screen::Size(), glm::vec2(size.x, height));
    }
    window.Open({"test", {200, 100}, true});
}

}  // namespace
