/*
 * Checks scene components by stepping the world and reading the transforms and objects they leave
 * behind, and then the geometry and table helpers. The fixture supplies a main camera, which the
 * billboard and shake tests turn or move. Components act during frames, so a test changes a field,
 * runs Frames and only then looks at the result. Resetting the world afterwards removes whatever
 * the test created.
 */
#include "engine/core/Object.h"
#include "engine/core/World.h"
#include "engine/data/OrderedMap.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Texture.h"
#include "engine/scene/Camera.h"
#include "engine/scene/LineRenderer.h"
#include "engine/scene/SpriteRenderer.h"
#include "foundation/collections/UtilCollections.h"
#include "foundation/look/ColorHSL.h"
#include "foundation/scene/CameraShake.h"
#include "foundation/scene/Facing.h"
#include "foundation/scene/GizmoUtil.h"
#include "foundation/scene/RepeatSpriteBoundary.h"
#include "foundation/scene/UtilScene.h"
#include "foundation/text/UtilDebug.h"
#include "support/ExpectedLog.h"

#include <glm/gtx/norm.hpp>

namespace {

using engine::Object;

class SceneTest : public testing::Test {
  protected:
    void SetUp() override {
        Object& object = Object::Create("Camera");
        Camera = &object.Add<engine::Camera>();
        Camera->IsMain = true;
    }
    void TearDown() override { engine::World::Instance().Reset(); }
    // Ten frames of the default length make one second.
    static void Frames(int count, double seconds = 0.1) {
        for (int i = 0; i < count; ++i) engine::World::Instance().Frame(seconds);
    }
    engine::Camera* Camera = nullptr;
};

TEST_F(SceneTest, BillboardsFaceTheCameraAndMayStayUpright) {
    Camera->Host().Transform().SetAngles({70, 30, 0});
    Object& sign = Object::Create("Sign");
    auto& billboard = sign.Add<Billboard>();
    Frames(1);
    // The sign takes over the camera's direction of view; it does not turn towards the camera's
    // position.
    EXPECT_LT(glm::distance2(sign.Transform().Forward(), Camera->Host().Transform().Forward()), 1e-6F);
    billboard.VerticalOnly = true;
    Frames(1);
    EXPECT_NEAR(sign.Transform().Up().y, 1, 1e-5F);
    // Looking straight down, the forward direction has no horizontal part to turn the sign by.
    // Normalizing such a zero vector would give NaN, which fails the check below.
    Camera->Host().Transform().SetAngles({90, 0, 0});  // from straight above
    Frames(1);
    EXPECT_NEAR(sign.Transform().Up().y, 1, 1e-5F);
}

TEST_F(SceneTest, AShakeEndsWhereItBegan) {
    auto& shake = Camera->Host().Add<CameraShake>();
    const glm::vec3 place(1, 2, 3);
    Camera->Host().Transform().SetPosition(place);
    // The timer sits on an object of its own and still reaches the shake on the camera. After 0.3
    // s its delay of 0.5 s is still running, and after 0.7 s it is over.
    auto& timer = Object::Create("Blow").Add<ShakeTimer>();
    timer.Delay = 0.5F;
    Frames(3);
    EXPECT_FALSE(shake.IsShaking());
    Frames(4);
    ASSERT_TRUE(shake.IsShaking());
    EXPECT_NE(Camera->Host().Transform().Position(), place);
    // Restarts while the camera is displaced. The displaced position must not be taken as the
    // place to return to, which the next check proves.
    shake.StartShake();
    shake.SetOn(false);
    EXPECT_EQ(Camera->Host().Transform().Position(), place);
    shake.SetOn(true);
    shake.StartShake();
    Frames(20);
    EXPECT_FALSE(shake.IsShaking());
    EXPECT_EQ(Camera->Host().Transform().Position(), place);
}

TEST_F(SceneTest, ASpriteFillsItsAreaWithTiles) {
    Object& wall = Object::Create("Wall");
    // Kept inactive so that the sprite and grid are set before the component wakes and lays its
    // tiles.
    wall.SetActive(false);
    auto& renderer = wall.Add<engine::SpriteRenderer>();
    renderer.Sprite = engine::Sprite::Of(std::make_shared<engine::Texture>(350, 200));
    auto& repeat = wall.Add<RepeatSpriteBoundary>();
    repeat.gridX = 3.5F;
    repeat.gridY = 2;
    wall.SetActive(true);
    // The pivot is only reported in the log; the tiles are made all the same.
    EXPECT_TRUE(ExpectedLog::Has("pivot to Top Right"));
    // Eight is 4 by 2, so the 3.5 across counts as 4 whole tiles. The wall's own renderer is
    // switched off once its children show the picture.
    EXPECT_EQ(wall.ChildCount(), 8);
    EXPECT_FALSE(renderer.IsOn());
}

TEST_F(SceneTest, OutlinesAreShownForOneFrameIfSwitchedOn) {
    GizmoUtil::DrawBox({0, 0, 0}, 1, 2);
    EXPECT_FALSE(Object::FindActive("Gizmo"));
    GizmoUtil::IsShown = true;
    GizmoUtil::DrawBox(Camera->Host().Transform(), 1, 2, 1, 2);
    // The switch is static and would outlast this test. The outline already drawn stays until the
    // frame ends.
    GizmoUtil::IsShown = false;
    const Object* line = Object::FindActive("Gizmo");
    ASSERT_TRUE(line);
    EXPECT_EQ(line->Get<engine::LineRenderer>()->Points[2], glm::vec3(1, 0.3F, 2));
    Frames(1);
    EXPECT_FALSE(Object::FindActive("Gizmo"));
}

TEST_F(SceneTest, LinesLeaveARectangleAtItsBorder) {
    const engine::Rect box{{0, 0}, {10, 6}};
    // At is empty when the line does not cross the border.
    struct Case {
        glm::vec2 From, To;
        std::optional<glm::vec2> At;
    };
    // A line that ends inside, such as (5,3) to (6,4), has no crossing, nor has one that passes
    // outside at x = 20. The last line climbs one for one from (8,4) and meets the border exactly
    // at the corner (10,6).
    const Case cases[] = {{{5, 3}, {15, 3}, glm::vec2(10, 3)},
                          {{5, 3}, {-5, 3}, glm::vec2(0, 3)},
                          {{5, 3}, {5, 9}, glm::vec2(5, 6)},
                          {{5, 3}, {5, -3}, glm::vec2(5, 0)},
                          {{5, 3}, {6, 4}, {}},
                          {{20, 0}, {20, 9}, {}},
                          {{8, 4}, {12, 8}, glm::vec2(10, 6)}};
    for (const Case& each : cases) EXPECT_EQ(Util::LineRectIntersection(each.From, each.To, box), each.At);
}

TEST_F(SceneTest, HelpersChangeAndCompareTablesDestroyChildrenAndComputeColors) {
    engine::OrderedMap<std::string, int> table{{"a", 2}};
    // A missing key counts as 0, so "b" becomes 5. SetIfHigher keeps the 2 because 1 is lower, and
    // SetIfLower simply stores 9 for the missing "c".
    Util::Increase(table, std::string("b"), 5);
    Util::SetIfHigher(table, std::string("a"), 1);
    Util::SetIfLower(table, std::string("c"), 9);
    EXPECT_EQ(Util::Print(table, "-"), "-a: 2-b: 5-c: 9");
    EXPECT_EQ(Util::Join(std::vector<int>{1, 2}, ", "), "1, 2");

    const engine::OrderedMap<std::string, int> turned{{"c", 9}, {"b", 5}, {"a", 2}};
    // Tables are equal whatever the order of their entries, whereas for vectors the order counts.
    EXPECT_TRUE(Util::EqualContents(table, turned));
    EXPECT_FALSE(Util::EqualContents(table, {{"a", 2}, {"b", 5}, {"c", 8}}));
    EXPECT_FALSE(Util::EqualContents(std::vector{1, 2}, {2, 1}));
    // The second argument is a null pointer of the table's type, which is identical to no table.
    EXPECT_FALSE(Util::Identical(table, decltype (&table)()));
    EXPECT_EQ(UtilDebug::ToDebug(turned), "'c': 9\n'b': 5\n'a': 2");
    engine::OrderedMap<int, std::shared_ptr<int>> records{{1, std::make_shared<int>(7)}};
    // Clone copies the objects behind the pointers too, so writing 8 through the copy leaves the
    // original at 7.
    auto copies = Util::Clone(records);
    *copies[1] = 8;
    EXPECT_EQ(*records[1], 7);

    Object& parent = Object::Create("Parent");
    for (int i = 0; i < 3; ++i) Object::Create("Child", &parent);
    // Spares one of the three children; the count is read after a frame has passed.
    Util::DestroyChildren(&parent, 1);
    Frames(1);
    EXPECT_EQ(parent.ChildCount(), 1);

    // Red, green and blue are halved while alpha keeps its 0.8.
    const engine::Color dark = Util::Lightness({1, 0.5F, 0.25F, 0.8F}, 0.5F);
    EXPECT_EQ(dark, (engine::Color{0.5F, 0.25F, 0.125F, 0.8F}));
    engine::Texture texture(2, 1);
    texture.SetPixels({{1, 0, 0, 1}, {0, 0, 0, 1}});
    // The mean of 255 and 0 is 127.5, which is cut to a whole 127.
    EXPECT_FLOAT_EQ(Util::AverageColorFromTexture(texture).R, 127.0F / 255);
}

}  // namespace
