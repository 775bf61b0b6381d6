/*
 * Renders small scenes with quads, lines, skins and particles and checks single pixels of the
 * result. SetUp() places one orthographic camera that shows 4 by 4 units on a target of 100 by 100
 * pixels. A unit is therefore 25 pixels, and a world position x lies at pixel 50 + 25x, with rows
 * counted from the bottom. The expected pixels in all tests follow from this, so a change of the
 * camera's size or target moves them all.
 */
#include "engine/core/Object.h"
#include "engine/core/World.h"
#include "engine/render/Model.h"
#include "engine/scene/Camera.h"
#include "engine/scene/LineRenderer.h"
#include "engine/scene/MeshRenderer.h"
#include "engine/scene/ModelInstance.h"
#include "engine/scene/ParticlePlayer.h"
#include "engine/scene/SkinnedMeshRenderer.h"
#include "support/PictureTest.h"

namespace {

using namespace engine;

constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Black{0, 0, 0, 1};

// Objects in front of a camera that is off and renders into its target on request.
class SceneTest : public PictureTest {
  protected:
    void SetUp() override {
        PictureTest::SetUp();
        Object& object = Object::Create("Eye");
        object.Transform().SetLocalPosition({0, 0, -5});
        _camera = object.Add<Camera>();
        _camera->Orthographic = true;
        _camera->Size = 2;
        _camera->Background = Black;
        _camera->SetOn(false);
        _camera->SetTarget(std::make_shared<RenderTarget>(100, 100));
    }
    // The objects go first, while everything the base class has set up for drawing still exists.
    void TearDown() override {
        World::Instance().Reset();
        PictureTest::TearDown();
    }
    // The camera is switched off and draws only here, so each call shows the scene as it is at
    // that moment.
    Bitmap Shot() {
        _camera->Render();
        return _camera->Target()->Read();
    }
    // Gives each quad a material of its own, so that one can be recoloured without touching the
    // others. The default quad covers 25 pixels in each direction.
    static MeshRenderer& AddQuad(glm::vec3 at, Color color, glm::vec2 size = {1, 1}) {
        Object& object = Object::Create("quad");
        object.Transform().SetLocalPosition(at);
        auto& renderer = object.Add<MeshRenderer>();
        renderer.Mesh = Mesh::Quad(size);
        renderer.SetMaterial(std::make_shared<Material>("unlit"));
        renderer.OwnMaterial().Set("_Color", color);
        return renderer;
    }
    Ref<Camera> _camera{};
};

TEST_F(SceneTest, ACameraRenderedOnRequestShowsChangesAtOnce) {
    MeshRenderer& left = AddQuad({-1, 0, 0}, Red);
    MeshRenderer& right = AddQuad({1, 0, 0}, Red);
    // A copy of the left quad's red material, which is then made green. If the two still shared
    // anything, the left one would change as well.
    right.SetMaterial(std::make_shared<Material>(*left.SharedMaterial()));
    right.OwnMaterial().Set("_Color", Green);
    Bitmap picture = Shot();
    ExpectColor(picture, 25, 50, Red);
    ExpectColor(picture, 75, 50, Green);
    left.SetValue("_Brightness", 0.5f);
    right.Host().SetActive(false);
    picture = Shot();
    ExpectColor(picture, 25, 50, {0.5f, 0, 0, 1});
    ExpectColor(picture, 75, 50, Black);
    left.Host().SetLayer(13);
    _camera->SetShown(13, false);
    ExpectColor(Shot(), 25, 50, Black);
    // The layer is shown again before the object is destroyed. Otherwise the black pixel would
    // prove nothing about Destroy().
    _camera->SetShown(13, true);
    Destroy(left.Host());
    ExpectColor(Shot(), 25, 50, Black);
}

TEST_F(SceneTest, AStretchedProjectionStretchesThePicture) {
    AddQuad({0, 0, 0}, Red);
    ExpectColor(Shot(), 70, 50, Black);
    glm::mat4 projection = _camera->Projection();
    // The quad covers the pixels 37.5 to 62.5, so 70 is black. Doubling the horizontal scale
    // widens it to 25 to 75, and 70 becomes red.
    projection[0][0] *= 2;
    _camera->SetProjection(projection);
    ExpectColor(Shot(), 70, 50, Red);
    _camera->ResetProjection();
    ExpectColor(Shot(), 70, 50, Black);
}

TEST_F(SceneTest, BlurSoftensAndGreyTakesTheColour) {
    AddQuad({0, 0, 0}, Red, {2, 4});
    ExpectColor(Shot(), 70, 50, Red);
    _camera->Blur = true;
    // The quad ends at pixel 75. Two pixels inside its edge, the blur must have mixed in some
    // black, but not so much that the red is gone.
    const Color edge = Shot().At(73, 50);
    EXPECT_GT(edge.R, 0.2f);
    EXPECT_LT(edge.R, 0.9f);
    _camera->Blur = false;
    _camera->Grey = true;
    _camera->GreyRamp = 0.1f;
    // Pure red has a brightness of about 0.3, and the ramp of 0.1 lifts it to 0.4. The black
    // background beside the quad goes from 0 to 0.1.
    ExpectColor(Shot(), 50, 50, {0.4f, 0.4f, 0.4f, 1});
    ExpectColor(Shot(), 90, 50, {0.1f, 0.1f, 0.1f, 1});
}

TEST_F(SceneTest, ALineFadesFromItsFirstColourToItsSecond) {
    auto& line = Object::Create("line").Add<LineRenderer>();
    // The line runs from pixel 12.5 to 87.5, so 13 is its start and 50 its middle, where both
    // colours are equally strong. Its width of 0.4 units reaches 5 pixels up and down from row 50,
    // which leaves row 57 black.
    line.Points = {{-1.5f, 0, 0}, {1.5f, 0, 0}};
    line.StartColor = Red;
    line.EndColor = Green;
    line.StartWidth = line.EndWidth = 0.4f;
    const Bitmap picture = Shot();
    ExpectColor(picture, 13, 50, Red, 0.05f);
    ExpectColor(picture, 50, 50, {0.5f, 0.5f, 0, 1}, 0.05f);
    ExpectColor(picture, 50, 57, Black);
}

TEST_F(SceneTest, ALineKeepsItsWidthAroundACorner) {
    auto& line = Object::Create("line").Add<LineRenderer>();
    // The corner lies at pixel (75, 25), and half the width is 10 pixels. The outer corner must
    // therefore be filled up to (85, 15): (82, 17) is just inside and 88 is beyond it.
    line.Points = {{-1.5f, -1, 0}, {1, -1, 0}, {1, -0.5f, 0}};
    line.StartColor = line.EndColor = Red;
    line.StartWidth = line.EndWidth = 0.8f;
    const Bitmap picture = Shot();
    ExpectColor(picture, 50, 17, Red);
    ExpectColor(picture, 82, 17, Red);  // the outer corner
    ExpectColor(picture, 88, 17, Black);
}

TEST_F(SceneTest, ASkinFollowsItsJoints) {
    auto model = std::make_shared<Model>();
    model->Nodes.resize(3);
    model->Nodes[0].Name = "body";
    model->Nodes[1] = {"still", 0};
    model->Nodes[2] = {"moving", 0};
    auto mesh = std::make_shared<Mesh>();
    const auto quad = Mesh::Quad({1, 1});
    mesh->Vertices = quad->Vertices;
    mesh->Corners = quad->Corners;
    mesh->Parts = quad->Parts;
    for (const MeshVertex& vertex : mesh->Vertices) {
        MeshWeights weights;
        // The number is an index into the skin's joint list {1, 2}, not a node index. Vertices on
        // the right follow joint 1, which is the node "moving"; the others follow joint 0, the
        // node "still".
        weights.Joints = {static_cast<uint16_t>(vertex.Position.x > 0 ? 1 : 0), 0, 0, 0};
        weights.Weights = {1, 0, 0, 0};
        mesh->Weights.push_back(weights);
    }
    mesh->Changed();
    model->Nodes[0].Mesh = mesh;
    model->Nodes[0].Materials = {std::make_shared<Material>("unlit")};
    model->Nodes[0].Skin = 0;
    model->Skins.push_back({{1, 2}, {glm::mat4(1), glm::mat4(1)}});
    Object& figure = AddModel(model);
    ExpectColor(Shot(), 80, 50, Black);
    // Only the right edge moves, from pixel 62.5 to 87.5, and stretches the quad over pixel 80.
    // The left edge must stay at 37.5, so 40 is still white and 33 black.
    figure.Find("body/moving")->Transform().SetLocalPosition({1, 0, 0});
    const Bitmap picture = Shot();
    ExpectColor(picture, 80, 50, Color::White());
    ExpectColor(picture, 40, 50, Color::White());
    ExpectColor(picture, 33, 50, Black);
}

TEST_F(SceneTest, AParticleIsBrightestInItsMiddle) {
    auto& player = Object::Create("spark").Add<ParticlePlayer>();
    // No steady emission, one burst of a single particle, no speed and a point as its source:
    // exactly one particle stands still in the middle of the picture, 25 pixels wide.
    player.Rate = 0;
    player.Bursts = {{0, 1}};
    player.Shape = EmitShape::Point;
    player.Speed = {0, 0};
    player.Size = {1, 1};
    player.Tint = Red;
    player.Simulate(0.1f);
    const Bitmap picture = Shot();
    EXPECT_GT(picture.At(50, 50).R, 0.9f);
    EXPECT_LT(picture.At(60, 50).R, 0.5f);
    EXPECT_EQ(player.ParticleCount(), 1);
}

}  // namespace
