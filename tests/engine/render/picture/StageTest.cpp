/*
 * Draws small scenes and compares single pixels of the result. A test fills a DrawList in a
 * function given to See, which returns the drawn Bitmap, with y counted from the bottom. The draws
 * hold plain pointers to meshes, sprites, materials and batches, so those have to live until See
 * returns. In the standard view of Eye a unit is 25 pixels and the picture 100 x 100, from which
 * the tested places follow. Shader keywords and global values are shared by the whole program, so
 * tests that switch a keyword on switch it off again.
 */
#include "engine/core/Transform.h"
#include "engine/render/Atlas.h"
#include "engine/render/Shader.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "support/PictureTest.h"

#include <filesystem>
#include <fstream>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/quaternion.hpp>
#include <set>

namespace {

using namespace engine;

constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1}, Black{0, 0, 0, 1};

class StageTest : public PictureTest {};

// Four colours, so that turned and mirrored pictures look different.
std::shared_ptr<Texture> Corners() {
    Bitmap picture(2, 2);
    picture.Set(0, 0, Red);
    picture.Set(1, 0, Green);
    picture.Set(0, 1, Blue);
    picture.Set(1, 1, Color::White());
    // Point filtering keeps the four colours from mixing when the picture is enlarged.
    return std::make_shared<Texture>(picture, TextureFilter::Point);
}

TEST_F(StageTest, ALitBoxIsBrightAboveAndDarkerAtItsSide) {
    const auto box = Mesh::Box({2, 2, 2});
    const Material white("lit");
    CameraView view = Eye();
    view.Place = glm::mat4_cast(FromAngles({45, 0, 0}));
    // From here the middle of the view looks straight at the upper front edge of the box, (0, 1,
    // -1). Pixels above the middle therefore show the top and pixels below it the side.
    view.Place[3] = {0, 5, -5, 1};
    view.Size = 3;
    const Bitmap picture = See(view, [&](DrawList& list) {
        MeshDraw draw;
        draw.Mesh = box.get();
        draw.Material = &white;
        draw.Shadow = false;
        list.Add(draw);
    });
    const Color top = picture.At(50, 60), side = picture.At(50, 40);
    EXPECT_GT(top.R, side.R + 0.1f);
    EXPECT_GT(side.R, 0.2f);
    ExpectColor(picture, 5, 5, Black);
}

TEST_F(StageTest, SpritesAndPngFilesAreNotUpsideDown) {
    const auto sprite = Sprite::Of(Corners());
    const auto draw = [&](bool flip) {
        return See(Eye(), [&, flip](DrawList& list) {
            SpriteDraw drawn;
            drawn.Sprite = sprite.get();
            drawn.Size = {2, 2};
            drawn.FlipX = flip;
            list.Add(drawn);
        });
    };
    const Bitmap picture = draw(false), flipped = draw(true);
    // The sprite covers the pixels from 25 to 75 in both directions, so 35 and 65 lie in different
    // quarters of it.
    ExpectColor(picture, 35, 35, Red);
    ExpectColor(picture, 65, 35, Green);
    ExpectColor(picture, 35, 65, Blue);
    ExpectColor(flipped, 65, 35, Red);
    // A PNG file begins with the top row, a bitmap with the bottom row.
    const auto again = Bitmap::Decode(picture.EncodePng());
    ASSERT_TRUE(again);
    EXPECT_EQ(*again, picture);
}

TEST_F(StageTest, NearerObjectsHideOthersAndTransparentOnesMixFromBackToFront) {
    const auto quad = Mesh::Quad({2, 2});
    Material red("unlit"), green("unlit"), glass("unlit");
    red.Set(Material::MainColor, Red);
    green.Set(Material::MainColor, Green);
    glass.Set(Material::MainColor, Color{0, 0, 1, 0.5f});
    glass.SetTransparent(true);
    const auto draw = [&quad](DrawList& list, const Material& material, glm::vec3 at) {
        MeshDraw mesh;
        mesh.Mesh = quad.get();
        mesh.Material = &material;
        mesh.Place = At(at);
        list.Add(mesh);
    };
    const Bitmap picture = See(Eye(), [&](DrawList& list) {
        // The glass is nearest but is added first, so drawing in the order of the list would not
        // give the mixture expected below.
        draw(list, glass, {0, 0, -1});
        draw(list, green, {0, 0, 0});
        draw(list, red, {0.5f, 0, 1});
    });
    // Half of the blue glass over the green quad gives (0, 0.5, 0.5). The red quad behind adds
    // nothing, since green hides it.
    ExpectColor(picture, 50, 50, {0, 0.5f, 0.5f, 1});
    // The red quad is shifted by half a unit and reaches to pixel 87.5, while the two others end
    // at 75.
    ExpectColor(picture, 85, 50, Red);
}

TEST_F(StageTest, BordersKeepTheirSizeAndClippingEndsAtItsRectangle) {
    Bitmap frame(6, 6, Green);
    // Draws a red line of one pixel round the green picture, two opposite edges at a time.
    for (int i = 0; i < 6; ++i)
        for (const int edge : {0, 5}) frame.Set(i, edge, Red), frame.Set(edge, i, Red);
    auto texture = std::make_shared<Texture>(frame, TextureFilter::Point);
    const auto sprite = Sprite::Of(texture);
    sprite->Border = {1, 1, 1, 1};
    // At 10 pixels per unit a border of one pixel is 0.1 units wide, however large the sprite is
    // drawn.
    sprite->PixelsPerUnit = 10;
    const Bitmap sliced = See(Eye(), [&](DrawList& list) {
        SpriteDraw drawn;
        drawn.Sprite = sprite.get();
        drawn.Size = {3.6f, 2};  // 90 x 50 pixels, a border is 2.5
        list.Add(drawn);
    });
    ExpectColor(sliced, 50, 26, Red);
    // The sprite begins at y 25 and its border ends at 27.5. If the picture were simply stretched,
    // the red edge would be a sixth of 50 pixels and reach to 33.3, so this pixel would be red.
    ExpectColor(sliced, 50, 31, Green);
    ExpectColor(sliced, 6, 50, Red);
    ExpectColor(sliced, 9, 50, Green);

    QuadBatch batch;
    QuadStyle clipped;
    // The rectangle is a corner and a size, so it covers x from 10 up to 30 and y from 10 up to
    // 40. The lower ends belong to it, the upper ones do not.
    clipped.Clip = Rect{{10, 10}, {20, 30}};
    batch.Add(clipped, {{0, 0}, {100, 100}}, {0, 0}, {1, 1}, Green);
    const Bitmap cut = See(CameraView::Screen({100, 100}), [&](DrawList& list) {
        QuadDraw quads;
        quads.Batch = &batch;
        list.Add(quads);
    });
    ExpectColor(cut, 10, 39, Green);
    for (const glm::ivec2& outside : {glm::ivec2(9, 20), {30, 20}, {15, 9}, {15, 40}})
        ExpectColor(cut, outside.x, outside.y, {0, 0, 0, 0});
}

TEST_F(StageTest, FogHidesWhatIsFar) {
    const auto quad = Mesh::Quad({2, 2});
    Material red("unlit");
    red.Set(Material::MainColor, Red);
    Stage::Instance().Air.Fog = true;
    Stage::Instance().Air.FogColor = Blue;
    Stage::Instance().Air.FogNear = 5;
    Stage::Instance().Air.FogFar = 15;
    CameraView eye = Eye();
    const auto at = [&](float z) {
        return See(eye, [&, z](DrawList& list) {
            MeshDraw mesh;
            mesh.Mesh = quad.get();
            mesh.Material = &red;
            mesh.Place = At({0, 0, z});
            list.Add(mesh);
        });
    };
    ExpectColor(at(0), 50, 50, Red);
    // The fog grows evenly between the near and far distances. The eye stands at z -5, so this
    // quad is 10 away, halfway from 5 to 15. The quad at z 0 is just at the near distance and the
    // one at 12 is beyond the far one.
    ExpectColor(at(5), 50, 50, {0.5f, 0, 0.5f, 1});
    ExpectColor(at(12), 50, 50, Blue);
    // The function above refers to eye instead of copying it, so this change reaches the next
    // drawing.
    eye.Fog = false;
    ExpectColor(at(12), 50, 50, Red);
}

TEST_F(StageTest, CamerasDrawOverEachOtherInTheirOrder) {
    // A camera for the test that returns a copy of Seen with the current size of the target. Seen
    // may therefore still be changed after the viewer has started.
    struct Watcher : Viewer {
        Watcher(int order, ClearMode clear, Color background) : Seen(Eye()) {
            Seen.Order = order;
            Seen.Clear = clear;
            Seen.Background = background;
            // Starting comes last, when Seen is complete.
            StartViewing();
        }
        CameraView View(glm::vec2 pixels) const override {
            CameraView view = Seen;
            view.Pixels = pixels;
            return view;
        }
        CameraView Seen;
    };
    const auto sprite = Sprite::Of(std::make_shared<Texture>(Bitmap(1, 1, Color::White())));
    // The camera with the higher order is made first, so the order of creation cannot produce the
    // right result. It clears only the depth, so its green background must not cover what the
    // lower one has drawn.
    Watcher above(2, ClearMode::Depth, Green), below(1, ClearMode::Color, Blue);
    above.Seen.Layers = 1u << 3;
    const Painted painted([&](DrawList& list) {
        SpriteDraw drawn;
        drawn.Sprite = sprite.get();
        drawn.Size = {1, 1};
        // The function runs for several cameras, and what it adds depends on which one is asking.
        if (list.Camera.Shows(3)) drawn.Tint = Red, list.Add(drawn);
        if (list.Camera.IsScreen) drawn.Tint = Green, drawn.Size = {40, 40}, list.Add(drawn);
    });
    const Bitmap picture = Window::Instance().Read();
    ExpectColor(picture, 100, 50, Red);
    // Blue is the background of the lower camera, which shows through where the later ones draw
    // nothing.
    ExpectColor(picture, 190, 90, Blue);
    ExpectColor(picture, 10, 10, Green);
}

TEST_F(StageTest, MissingPicturesAndShadersAreVisibleAndLogged) {
    const auto sprite = Sprite::Load("no/such/picture");
    const Material odd("nosuchshader");
    const auto box = Mesh::Box();
    const Bitmap picture = See(Eye(), [&](DrawList& list) {
        SpriteDraw drawn;
        drawn.Sprite = sprite.get();
        drawn.Size = {2, 2};
        list.Add(drawn);
    });
    // The sprite of a missing picture is still drawn, in a colour that stands out.
    ExpectColor(picture, 32, 47, {1, 0, 0.8f, 1});
    const Bitmap mesh = See(Eye(), [&](DrawList& list) {
        MeshDraw draw;
        draw.Mesh = box.get();
        draw.Material = &odd;
        list.Add(draw);
    });
    EXPECT_GT(mesh.At(50, 50).R, 0.3f);
    EXPECT_TRUE(ExpectedLog::Has("There is no picture no/such/picture"));
    EXPECT_TRUE(ExpectedLog::Has("There is no shader nosuchshader"));
}

TEST_F(StageTest, PixelsWrittenToATextureShowInTheNextDrawing) {
    const auto texture = std::make_shared<Texture>(4, 4);
    const auto sprite = Sprite::Of(texture);
    const auto draw = [&] {
        return See(Eye(), [&](DrawList& list) {
            SpriteDraw drawn;
            drawn.Sprite = sprite.get();
            drawn.Size = {2, 2};
            list.Add(drawn);
        });
    };
    ExpectColor(draw(), 50, 50, Black);
    // SetPixels takes the whole texture, hence 16 colours for 4 x 4, and 4 after the Resize below.
    texture->SetPixels(std::vector<Color>(16, Green));
    ExpectColor(draw(), 50, 50, Green);
    // Replaces the two right columns only. The border between the colours lies at pixel 50, with
    // 40 and 65 on either side.
    texture->SetPart(2, 0, Bitmap(2, 4, Red));
    const Bitmap half = draw();
    ExpectColor(half, 40, 50, Green);
    ExpectColor(half, 65, 50, Red);
    texture->Resize(2, 2);
    texture->SetPixels(std::vector<Color>(4, Blue));
    // The sprite was made when the texture was 4 x 4 and still has to show all of the smaller one.
    ExpectColor(draw(), 50, 50, Blue);
}

TEST_F(StageTest, SmallPicturesShareATextureAndStyleDecidesTheBatches) {
    Atlas atlas(256);
    const auto a = atlas.Add(Bitmap(30, 20, Red)), b = atlas.Add(Bitmap(30, 20, Green));
    EXPECT_EQ(a.Page, b.Page);
    const auto large = atlas.Add(Bitmap(250, 200, Green)), small = atlas.Add(Bitmap(100, 200, Green));
    EXPECT_NE(large.Page, a.Page);
    // A new page does not close the earlier one: the small picture still goes to the first.
    EXPECT_EQ(small.Page, a.Page);
    EXPECT_EQ(atlas.Add(Bitmap(120, 100, Green)).Page->Width(), 128) << "later pages are smaller";
    EXPECT_TRUE(Atlas::Fits(Bitmap(500, 100)));
    // Width alone does not decide: 500 x 100 fits although it is wider than the 300 x 300 that
    // does not.
    EXPECT_FALSE(Atlas::Fits(Bitmap(300, 300)));

    // Rows of a picture with a letter on it take two draw calls, whatever the number of rows.
    QuadBatch batch;
    const QuadStyle picture{a.Page}, letters{std::make_shared<Texture>(8, 8, TextureKind::Coverage)};
    for (int row = 0; row < 20; ++row) {
        batch.Add(picture, {{0, row * 10}, {50, 10}}, {0, 0}, {1, 1}, Red);
        // A letter lies inside its own row: the one of row 0 covers y 2 to 7, and the picture of
        // row 1 begins at 10. As they do not overlap, the later pictures can join the first run
        // without covering a letter.
        batch.Add(letters, {{5, row * 10 + 2}, {5, 5}}, {0, 0}, {1, 1}, Red);
    }
    EXPECT_EQ(batch.RunCount(), 2);
    // This one covers the letter of row 0. Joining the first run would put it under that letter,
    // so it needs a run of its own.
    batch.Add(picture, {{0, 0}, {50, 10}}, {0, 0}, {1, 1}, Red);
    EXPECT_EQ(batch.RunCount(), 3) << "what lies over a letter is drawn after it";
}

TEST_F(StageTest, KeywordsAndGlobalValuesReachTheShaders) {
    const auto quad = Mesh::Quad({4, 4});
    const Material material("test_switch");
    const auto color = [&] {
        return See(Eye(),
                   [&](DrawList& list) {
                       MeshDraw draw;
                       draw.Mesh = quad.get();
                       draw.Material = &material;
                       list.Add(draw);
                   })
            .At(50, 50);
    };
    Shader::SetGlobal("_TimeUnscaled", 1);
    // The shader answers with a colour for each state: red with the value alone, green with the
    // keyword as well, and black once the value is 0, whatever the keyword.
    EXPECT_EQ(color(), Red);
    Shader::SetKeyword("FANCY_STUFF_ON", true);
    EXPECT_EQ(color(), Green);
    Shader::SetGlobal("_TimeUnscaled", 0);
    EXPECT_EQ(color(), Black);
    // The keyword would otherwise stay on for the tests that follow.
    Shader::SetKeyword("FANCY_STUFF_ON", false);
}

TEST_F(StageTest, AFloorMixesItsSurfacesAndADetailMapTintsALitMaterial) {
    const auto quad = Mesh::Quad({4, 4});
    const auto plain = [](Color color) { return std::make_shared<Texture>(Bitmap(2, 2, color)); };
    const auto seen = [&](const Material& material) {
        return See(Eye(), [&](DrawList& list) {
            MeshDraw draw;
            draw.Mesh = quad.get();
            draw.Material = &material;
            list.Add(draw);
        });
    };
    Bitmap shares(2, 1, Red);
    shares.Set(1, 0, Green);
    Material ground("ground");
    // Each channel of the control picture is the share of one surface: red for _Ground0 on the
    // left half, green for _Ground1 on the right. Point filtering keeps the halves apart, so green
    // can be expected to be exactly 0 on the left.
    ground.SetTexture("_Control", std::make_shared<Texture>(shares, TextureFilter::Point));
    ground.SetTexture("_Ground0", plain({0, 0, 0.4f, 1}));
    ground.SetTexture("_Ground1", plain({0, 0.4f, 0, 1}));
    const Bitmap floor = seen(ground);
    EXPECT_GT(floor.At(20, 50).B, 0.2f);
    EXPECT_EQ(floor.At(20, 50).G, 0);
    EXPECT_GT(floor.At(80, 50).G, 0.2f);

    Material stone("lit");
    stone.Set("_Brightness", 0.5f);
    const Color before = seen(stone).At(50, 50);
    // The detail map multiplies by twice its value: 0.5 leaves red as it was, 0.25 halves green
    // and 0 removes blue.
    stone.SetTexture("_DetailAlbedoMap", plain({0.5f, 0.25f, 0, 1}));
    const Color after = seen(stone).At(50, 50);
    EXPECT_NEAR(after.R, before.R, 0.02f);
    EXPECT_NEAR(after.G, before.G / 2, 0.02f);
    EXPECT_EQ(after.B, 0);
}

TEST_F(StageTest, APictureBurnsAwayWithItsLevel) {
    const auto sprite = Sprite::Of(std::make_shared<Texture>(Bitmap(4, 4, {0, 0, 1, 1})));
    Material burning("dissolve");
    const auto left = [&](float level) {
        burning.Set("_Level", level);
        const Bitmap picture = See(Eye(), [&](DrawList& list) {
            SpriteDraw drawn;
            drawn.Sprite = sprite.get();
            drawn.Material = &burning;
            drawn.Size = {4, 4};
            list.Add(drawn);
        });
        int pixels = 0;
        for (int y = 0; y < 100; ++y)
            for (int x = 0; x < 100; ++x) pixels += picture.At(x, y).B > 0.5f;
        return pixels;
    };
    EXPECT_EQ(left(0), 10000);
    const int half = left(0.5f);
    // The pattern decides how much is gone at half the level, so only a wide range around 5000 is
    // expected.
    EXPECT_GT(half, 2500);
    EXPECT_LT(half, 7500);
    EXPECT_EQ(left(1), 0);
}

TEST_F(StageTest, FiguresThrowShadowsOnTheGroundAndTheGroundThrowsNone) {
    const auto disc = Mesh::Disc(3), box = Mesh::Box({0.6f, 1, 0.6f});
    const Material white("unlit");
    CameraView view = Eye();
    view.Place = glm::mat4_cast(FromAngles({90, 0, 0}));
    view.Place[3] = {0, 5, 0, 1};
    // The light falls towards -x and down at 45 degrees, so the box of height 1 throws a shadow
    // that reaches 1 unit beyond its left side, from pixel 42.5 to 17.5.
    Stage::Instance().Air.SunDirection = {-1, -1, 0};
    const auto see = [&](float mirrored) {
        return See(view, [&](DrawList& list) {
            MeshDraw draw;
            draw.Material = &white;
            draw.Shadow = true;
            draw.Mesh = disc.get();
            list.Add(draw);
            draw.Mesh = box.get();
            // A negative scale reverses the winding of the triangles. The shadow has to be there
            // for a mirrored figure too.
            draw.Place = glm::scale(At({0, 0.5f, 0}), {mirrored, 1, 1});
            list.Add(draw);
        });
    };
    for (const float mirrored : {1.f, -1.f}) {
        const Bitmap picture = see(mirrored);
        // The ground also asks for a shadow, but must not darken itself. The material is unlit, so
        // a pixel that is not white can only come from a shadow.
        ExpectColor(picture, 50, 80, Color::White());
        ExpectColor(picture, 75, 50, Color::White());
        EXPECT_LT(picture.At(35, 50).R, 0.7f) << "away from the sun";
    }
    const auto shades = [&] {
        const Bitmap picture = see(1);
        std::set<int> found;
        // The row runs from outside the shadow across its end at 17.5 into its middle. A hard edge
        // gives few different shades, a soft one adds steps between them.
        for (int x = 10; x < 40; ++x) found.insert(static_cast<int>(picture.At(x, 50).R * 255));
        return found;
    };
    const std::set<int> hard = shades();
    Shader::SetKeyword("FANCY_STUFF_ON", true);
    const std::set<int> soft = shades();
    Shader::SetKeyword("FANCY_STUFF_ON", false);
    EXPECT_GE(soft.size(), hard.size() + 4) << "the edge is soft";
    // A set is sorted, so its first element is the darkest shade.
    EXPECT_NEAR(*soft.begin(), *hard.begin(), 4) << "and the middle as dark as before";
}

TEST_F(StageTest, EveryShaderCompilesWithAndWithoutItsOptions) {
    for (const auto& file : std::filesystem::directory_iterator(SOURCE_DIR "/assets/shaders")) {
        std::ifstream stream(file.path());
        const std::string source{std::istreambuf_iterator<char>(stream), {}};
        // Files without a main function are pieces for other shaders to use and cannot be compiled
        // alone.
        if (file.path().extension() != ".glsl" || source.find("void main") == std::string::npos) continue;
        // Both materials use the shader named after the file. The copy gets the options, so with
        // fog on and off each shader is asked for in four variants.
        Material plain(file.path().stem().string()), full = plain;
        for (const char* value : {"_Additive", "_Outline", "_ShadowSoftness"}) full.Set(value, 1);
        full.SetTexture("_DetailAlbedoMap", Corners());
        for (const bool fog : {false, true}) {
            Shader::SetKeyword("FOG", fog);
            plain.Shader().Compiled(&plain);
            full.Shader().Compiled(&full);
        }
    }
    // Fog is a keyword for the whole program and must not stay on after the loop.
    Shader::SetKeyword("FOG", false);
}

}  // namespace
