/*
 * Checks two looks that change the scene over time: a light that flashes and a part that hovers
 * above its shadow. Each test loads a small object from XML, lets frames pass and reads the result
 * from the scene.
 */
#include "battle/figures/LooksTest.h"
#include "battle/figures/looks/AmbientLightFlicker.h"
#include "engine/scene/SceneLighting.h"

namespace {

using SceneryTest = LooksTest;

TEST_F(SceneryTest, LightningLeavesTheLightAsItWas) {
    float& light = engine::SceneLighting::Now().AmbientIntensity;
    light = 0.5f;
    engine::Object& storm = Load(R"(<object><AmbientLightFlicker TargetIntensity="3"/></object>)");
    Frames();
    EXPECT_EQ(light, 3);
    Frames();
    EXPECT_EQ(light, 0.5f);
    Frames();
    EXPECT_EQ(light, 3);
    storm.SetActive(false);
    EXPECT_EQ(light, 0.5f) << "switched off in the middle of a flash";

    storm.SetActive(true);
    Frames();
    // A value other than the flash's own 3 stands for a second writer, so switching off must not
    // bring back the remembered 0.5.
    light = 0.7f;
    storm.SetActive(false);
    EXPECT_EQ(light, 0.7f) << "another one has lit the scene since";
}

TEST_F(SceneryTest, AHoveringPartAndItsShadowStayWithinBounds) {
    engine::Object& ghost = Load(R"(<object at="3 1 0"><object name="body"><Hover ShadowTransform="../shade"
        ShadowAmp="0.25"/></object><object name="shade"/></object>)");
    // The starting values lie outside the expected ranges, so the first sample replaces them.
    float low = 9, high = 0, small = 9, large = 0;
    for (int i = 0; i < 60; ++i) {
        Frames();
        const float height = ghost.Find("body")->Transform().Position().y;
        const float shade = ghost.Find("shade")->Transform().LocalScale().x;
        low = std::min(low, height);
        high = std::max(high, height);
        small = std::min(small, shade);
        large = std::max(large, shade);
    }
    // The object stands at height 1, so the body swings 0.4 either way.
    EXPECT_NEAR(low, 0.6f, 0.01f);
    EXPECT_NEAR(high, 1.4f, 0.01f);
    EXPECT_NEAR(small, 0.5f, 0.01f);
    EXPECT_NEAR(large, 1, 0.01f);
}

}  // namespace
