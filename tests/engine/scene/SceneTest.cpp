/*
 * Checks what scene components calculate, from camera rays and collider hits to material copies,
 * model trees, effect lifetimes and sprite bounds. Objects come either from authored XML through
 * Load() or from Object::Create(), and both end up in the shared World. Time there is moved by
 * explicit calls of Frame(), so lifetimes can be worked out as sums of steps. The World is emptied
 * after each test, because rays and Camera::Main() would otherwise find objects of an earlier one.
 */
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/Screen.h"
#include "engine/core/World.h"
#include "engine/render/Model.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Collider.h"
#include "engine/scene/Light.h"
#include "engine/scene/MeshRenderer.h"
#include "engine/scene/ModelInstance.h"
#include "engine/scene/ParticlePlayer.h"
#include "engine/scene/SceneLighting.h"
#include "engine/scene/SpriteRenderer.h"
#include "engine/ui/Canvas.h"
#include "support/ExpectedLog.h"

#include <gtest/gtest.h>

#include <glm/geometric.hpp>

namespace {

using namespace engine;

// Scene components need no screen for their calculations.
class SceneTest : public testing::Test {
  protected:
    void TearDown() override { World::Instance().Reset(); }

    // Wraps the text in a root element, builds it and lets the objects enter the World. The
    // reference is taken before the list is moved away; moving hands on the pointers and leaves
    // the objects where they are. The text must hold at least one object, since the first is read
    // without a check.
    static Object& Load(const std::string& text) {
        auto objects = Build(ParseNode("<scene>" + text + "</scene>", "test.xml"));
        Object& first = *objects[0];
        Prototype::Enter(std::move(objects), nullptr, true);
        return first;
    }
};

TEST_F(SceneTest, CamerasAreAuthoredAndSeeTheGroundWhereAFingerPoints) {
    Screen::Set({1280, 720}, 320);
    // Ten units up, ten back and turned down by 45 degrees, the camera looks straight at the
    // origin. The ray through the middle of the 1280 by 720 screen must meet the ground there, at
    // a distance of the root of 10² + 10² = 200.
    Object& object = Load(R"xml(<object name="Eye" at="0 10 -10" turn="45 0 0">
        <Camera IsMain="true" FieldOfView="40" Layers="all -BoardGUI -Screen" Clear="Depth"/></object>)xml");
    auto& camera = *object.Get<Camera>();
    EXPECT_EQ(Camera::Main(), &camera);
    // Layer 13 is among those the authored list takes out of "all", until SetShown() adds it
    // again.
    EXPECT_FALSE(camera.View().Shows(13));
    camera.SetShown(13, true);
    EXPECT_TRUE(camera.View().Shows(13));
    EXPECT_LT(glm::length(GroundPoint(camera.ScreenRay({640, 360}))), 1e-3f);
    EXPECT_NEAR(camera.WorldToScreen({0, 0, 0}).z, std::sqrt(200.f), 1e-3f);
    // An inactive camera is no main camera, and there is no other to take its place.
    object.SetActive(false);
    EXPECT_EQ(Camera::Main(), nullptr);
}

TEST_F(SceneTest, RaysMeetOnlyActiveCollidersOfTheirLayer) {
    // Along the ray from above, the ball comes first with its top at 5 + 0.5 * 2 = 6, then the
    // hero's box with its top at 1 + 1 = 2, then the board at 0. Hits are ordered by distance, so
    // the board is the third.
    Object& board = Load(R"xml(<object name="Board"><BoxCollider Size="20 1 20" Center="0 -0.5 0"/>
        <object name="Hero" layer="HeroColliders" at="0 1 0" turn="0 45 0"><BoxCollider Size="2 2 2"/></object>
        <object name="Ball" layer="HeroColliders" at="0 5 0" scale="2"><SphereCollider Radius="0.5"/></object>
        </object>)xml");
    const Ray down{{0, 20, 0}, {0, -1, 0}};
    const int heroes = *Layers::Find("HeroColliders");
    auto hit = CastRay(down, heroes);
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->Target->Name(), "Ball");
    EXPECT_NEAR(hit->Point.y, 6, 1e-4);
    EXPECT_EQ(CastRayThrough(down).size(), 3u);
    EXPECT_EQ(CastRayThrough(down)[2].Target, &board);

    // With the ball moved aside, the hero below it becomes the nearest hit of the layer.
    board.Find("Ball")->Transform().SetLocalPosition({9, 5, 0});
    EXPECT_EQ(CastRay(down, heroes)->Target->Name(), "Hero");
    // Turned by 45 degrees, the box reaches 1.41 units along the axes instead of 1.
    EXPECT_TRUE(CastRay({{1.3f, 20, 0}, {0, -1, 0}}, heroes));
    // The turned box covers the points where |x| + |z| is at most 1.41. The ray before had 1.3 + 0
    // and hit; here 1.1 + 1.1 = 2.2 lies outside, although neither coordinate alone exceeds 1.41.
    EXPECT_FALSE(CastRay({{1.1f, 20, 1.1f}, {0, -1, 0}}, heroes));
    // Switching off the component is enough: neither the search through the layer nor a direct
    // Cast() at the collider finds it any more, while the board's own collider still answers.
    board.Find("Hero")->Get<BoxCollider>()->SetOn(false);
    EXPECT_FALSE(CastRay(down, heroes));
    EXPECT_FALSE(board.Find("Hero")->Get<BoxCollider>()->Cast(down));
    EXPECT_TRUE(board.Get<BoxCollider>()->Cast(down));
    // The board lies straight below, but 200 units are more than a ray reaches by default.
    EXPECT_FALSE(CastRay({{0, 200, 0}, {0, -1, 0}}, 0)) << "out of reach";
    // An inactive parent takes the colliders of its children out of the search as well.
    board.SetActive(false);
    EXPECT_TRUE(CastRayThrough(down).empty());
}

TEST_F(SceneTest, MaterialsAreCopiedAtTheFirstWriteAndCopiesGoTheirOwnWay) {
    const auto shared = std::make_shared<Material>("lit");
    Object& a = Object::Create("a");
    Object& b = Object::Create("b");
    auto& first = a.Add<MeshRenderer>();
    auto& second = b.Add<MeshRenderer>();
    // Both renderers hold the same material. The first write through one of them gives it a copy
    // of its own, and the other must still point to the shared one.
    first.SetMaterial(shared);
    second.SetMaterial(shared);
    first.SetValue("_Brightness", 2);
    first.SetValue("_NobodyKnowsThis", 2);
    EXPECT_EQ(first.SharedMaterial()->Number("_Brightness"), 2);
    // A value the shader does not know is dropped, so looking it up gives null and not 2.
    EXPECT_EQ(first.SharedMaterial()->Value(ValueNumber("_NobodyKnowsThis")), nullptr);
    EXPECT_EQ(second.SharedMaterial(), shared.get());

    // The copied object starts with the 2 that was set before copying. The later 3 must reach the
    // original alone.
    auto& copied = *Copy(a).Get<MeshRenderer>();
    first.SetValue("_Brightness", 3);
    EXPECT_EQ(copied.SharedMaterial()->Number("_Brightness"), 2);
    Material& own = first.OwnMaterial();
    own.SetOffset("_MainTex", {0.5f, 0});
    own.SetScale("_MainTex", {-1, 1});
    EXPECT_EQ(own.Offset("_MainTex"), glm::vec2(0.5f, 0));
    // Once a renderer has its own material, asking again returns the same one. References such as
    // "own" therefore stay usable between calls.
    EXPECT_EQ(&first.OwnMaterial(), &own);
}

TEST_F(SceneTest, ModelsBecomeObjectsAndTheirCopiesPointIntoThemselves) {
    auto model = std::make_shared<Model>();
    model->Title = "Knight";
    model->Nodes.resize(3);
    model->Nodes[0].Name = "body";
    // A node is given by name, index of its parent and position relative to it. The hand at (0, 2,
    // 0) hangs on the arm at (1, 0, 0), which puts it at (1, 2, 0) in the world.
    model->Nodes[1] = {"arm", 0, {1, 0, 0}};
    model->Nodes[1].Mesh = Mesh::Box();
    model->Nodes[2] = {"hand", 1, {0, 2, 0}};
    Model::Name("test/knight", model);
    Object& knight =
        Load(R"xml(<object name="Hero" layer="3"><ModelInstance Model="test/knight"/></object>)xml");
    Object* hand = knight.Find("body/arm/hand");
    ASSERT_TRUE(hand);
    EXPECT_EQ(hand->Transform().Position(), glm::vec3(1, 2, 0));
    // The parts built from the model take over the layer of the object that carries the
    // ModelInstance.
    EXPECT_EQ(hand->Layer(), 3);
    EXPECT_TRUE(knight.Find("body/arm")->Get<MeshRenderer>());

    Object& copy = Copy(knight);
    // The copy brings its parts along. A count of 2 would mean that the model had been built a
    // second time inside it.
    EXPECT_EQ(copy.ChildCount(), 1);
    EXPECT_EQ(copy.Get<ModelInstance>()->Part("hand"), copy.Find("body/arm/hand"));
    Destroy(*copy.Find("body/arm"));
    // Destroying the arm takes the hand with it, and Part() then gives null instead of a pointer
    // to a dead object.
    EXPECT_EQ(copy.Get<ModelInstance>()->Part("hand"), nullptr);
    EXPECT_EQ(AddModel(model).Name(), "Knight");
}

TEST_F(SceneTest, AFileCanReferToPartsOfAModelAndAddComponentsAndChildrenToThem) {
    auto model = std::make_shared<Model>();
    model->Nodes.resize(3);
    model->Nodes[0].Name = "body";
    model->Nodes[1] = {"arm", 0, {0, 0, 0}};
    model->Nodes[2] = {"hand", 1, {0, 0, 0}};
    Model::Name("test/knight", model);
    // The canvas names a part that does not exist until the model further down has been built, so
    // references must be resolved after that. The path "hand" finds the part although it lies two
    // levels below the root node.
    Object& knight = Load(R"xml(<object name="Hero"><Canvas Camera="hand"/>
        <object name="Model"><ModelInstance Model="test/knight"/>
            <at path="hand"><Light Range="3"/><object name="Ring" at="0 1 0"/></at></object></object>)xml");
    Object& hand = *knight.Find("Model/body/arm/hand");
    EXPECT_EQ(knight.Get<Canvas>()->Camera, &hand);
    EXPECT_EQ(hand.Get<Light>()->Range, 3);
    EXPECT_EQ(hand.Find("Ring")->Transform().Position(), glm::vec3(0, 1, 0));
    // A path that matches no part is an error in the file and throws, rather than being skipped.
    EXPECT_THROW(Load(R"xml(<object><ModelInstance Model="test/knight"/><at path="tail"/></object>)xml"),
                 Fault);
}

// Steps of 0.2 seconds make the order visible. Dust has a timer of 0.5 and is gone at 0.6. Flash
// has no timer and waits for the particles of its child, which are emitted for 0.3 seconds and
// live 0.25, so it is still there at 0.6 and gone at 0.8.
TEST_F(SceneTest, EffectsRemoveThemselves) {
    const Ref<Object> board = Load(R"xml(<object name="Board">
        <object name="Dust"><SelfRemoval Timer="0.5"/></object>
        <object name="Flash"><SelfRemoval/>
            <object><ParticlePlayer Rate="10" Lifetime="0.25" Duration="0.3" Loops="false"/></object></object>
        <object name="Glow"><SelfRemoval Timer="9"/></object></object>)xml");
    const auto after = [&](double seconds) {
        World::Instance().Frame(seconds);
        std::string names;
        for (const Object* effect : board->Children()) names += effect->Name() + " ";
        return names;
    };
    EXPECT_EQ(after(0.2), "Dust Flash Glow ");
    EXPECT_EQ(after(0.2), "Dust Flash Glow ");
    EXPECT_EQ(after(0.2), "Flash Glow ");
    EXPECT_EQ(after(0.2), "Glow ");
    // Glow has more than 8 seconds left on its timer, yet it also goes at the next frame once its
    // parent is inactive.
    board->SetActive(false);
    EXPECT_EQ(after(0.2), "");
}

TEST_F(SceneTest, PlayAlsoStartsTheParticlesOfChildObjects) {
    Object& fire = Load(R"xml(<object name="Fire">
        <ParticlePlayer Rate="10" Lifetime="0.2 0.4" Duration="0.5" Loops="false" Shape="Sphere" Seed="5"
                        SizeOverLife="0 1, 1 0"><Bursts><item Time="0" Count="3"/></Bursts></ParticlePlayer>
        <object name="Smoke"><ParticlePlayer Rate="5" Lifetime="2" PlaysAtOnce="false"/></object></object>)xml");
    auto& flames = *fire.Get<ParticlePlayer>();
    auto& smoke = *fire.Find("Smoke")->Get<ParticlePlayer>();
    World::Instance().Frame(0.05);
    EXPECT_GE(flames.ParticleCount(), 3);
    EXPECT_FALSE(smoke.IsPlaying());
    // Twenty more steps make over 1 second in all, longer than the 0.5 seconds of emission plus
    // the longest lifetime of 0.4.
    for (int i = 0; i < 20; ++i) World::Instance().Frame(0.05);
    EXPECT_FALSE(flames.AnyAlive());
    // Simulate() restarts the flames, brings them to 0.3 seconds and holds them there: the next
    // frame must not change their number. The false leaves the child objects out, so there is
    // still no smoke.
    flames.Simulate(0.3f, false);
    EXPECT_GT(flames.ParticleCount(), 0);
    EXPECT_EQ(smoke.ParticleCount(), 0);
    const int still = flames.ParticleCount();
    World::Instance().Frame(0.3);
    EXPECT_EQ(flames.ParticleCount(), still);
    // Unlike Simulate() with false, Play() reaches the children, even a player that does not start
    // by itself. At a rate of 5, half a second is enough for some smoke.
    flames.Play();
    World::Instance().Frame(0.5);
    EXPECT_GT(smoke.ParticleCount(), 0);
    // Stopping only ends the emission, so living particles remain until Clear() removes them.
    flames.StopEmitting();
    EXPECT_TRUE(flames.AnyAlive());
    flames.Clear();
    EXPECT_FALSE(flames.AnyAlive());

    fire.SetActive(false);
    // A time set while the object is inactive must survive its activation, which therefore may not
    // rewind the player to 0.
    flames.SetTime(0.25f);
    fire.SetActive(true);
    EXPECT_FLOAT_EQ(flames.Time(), 0.25f) << "flames that begin at different times";
}

TEST_F(SceneTest, TheSceneHasItsLightWhileItsComponentIsOn) {
    Object& light = Load(R"xml(<object name="Light">
        <SceneLighting Ambient="#ff0000" AmbientIntensity="0.4" Fog="true" FogNear="3" FogFar="9"/></object>)xml");
    EXPECT_EQ(SceneLighting::Now().Ambient, (Color{1, 0, 0, 1}));
    EXPECT_EQ(SceneLighting::Now().FogFar, 9);
    // Now() gives a reference to the light in force, so a value written through it can be read
    // back. When the component's object is switched off, its fog no longer applies.
    SceneLighting::Now().AmbientIntensity = 2;
    EXPECT_EQ(SceneLighting::Now().AmbientIntensity, 2);
    light.SetActive(false);
    EXPECT_FALSE(SceneLighting::Now().Fog);
}

TEST_F(SceneTest, SpritesKnowTheirBounds) {
    Object& object = Object::Create("picture");
    object.Transform().SetLocalPosition({5, 0, 0});
    object.Transform().SetLocalScale(2);
    auto& renderer = object.Add<SpriteRenderer>();
    renderer.Sprite = std::make_shared<Sprite>();
    renderer.Sprite->Area.Size = {300, 100};
    renderer.Sprite->Pivot = {0, 0};
    // The 300 by 100 pixels count as 3 by 1 units, at 100 pixels each, and the scale of 2 makes
    // them 6 by 2. With the pivot at (0, 0), the lower left corner is the object's own position.
    EXPECT_EQ(renderer.Bounds().Size(), glm::vec3(6, 2, 0));
    EXPECT_EQ(renderer.Bounds().Min, glm::vec3(5, 0, 0));
    // A size of its own replaces the one derived from the sprite's pixels; the scale still
    // applies, so 1 becomes 2.
    renderer.Size = {1, 1};
    EXPECT_EQ(renderer.Bounds().Size(), glm::vec3(2, 2, 0));
}

}  // namespace
