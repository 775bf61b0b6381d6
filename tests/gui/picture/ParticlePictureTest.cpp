/*
 * Draws one particle between two widgets of a canvas and reads pixels to check that it covers the
 * widget before it and is covered by the one after it. The fixture starts the engine with a window
 * of 200 by 100, which the canvas matches unit for unit.
 */
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Object.h"
#include "engine/core/Prototype.h"
#include "engine/core/Screen.h"
#include "engine/core/World.h"
#include "support/PictureTest.h"

namespace {

class ParticlePictureTest : public PictureTest {
  protected:
    void SetUp() override {
        PictureTest::SetUp();
        engine::StartEngine();
        engine::Screen::Set({200, 100}, 160);
    }
    void TearDown() override { engine::ResetEngine(); }
};

TEST_F(ParticlePictureTest, ParticlesLieBetweenTheWidgetsBeforeAndAfterThem) {
    // One large green particle in the middle, on blue and under a red bar.
    engine::Prototype::Enter(engine::Build(engine::ParseNode(R"xml(<scene>
        <object name="Eye" at="100 50 -20"><Camera IsMain="true"/></object>
        <widget name="Canvas"><Canvas ReferenceHeight="100"/>
            <widget><Image Color="#0000ff"/></widget>
            <widget size="10 10">
                <ParticlePlayer Rate="0" Shape="Point" Speed="0" Size="60" Lifetime="9" Tint="#00ff00">
                    <Bursts><item Time="0" Count="1"/></Bursts></ParticlePlayer>
                <ParticleGraphic/>
            </widget>
            <widget size="200 10"><Image Color="#ff0000"/></widget>
        </widget></scene>)xml",
                                                             "t")),
                             nullptr, true);
    // The burst gives a single particle that neither moves nor ends within these two short frames,
    // as its speed is 0 and its lifetime 9.
    engine::World::Instance().Frame(0.02);
    engine::World::Instance().Frame(0.02);
    const engine::Bitmap picture = engine::Window::Instance().Read();
    ExpectColor(picture, 10, 20, {0, 0, 1, 1});
    ExpectColor(picture, 100, 50, {1, 0, 0, 1});
    // The particle reaches 30 from the middle at y 50, and the bar only 5. So y 40 and 60 show
    // green, while y 90 stays blue. The loose bound allows for a soft edge.
    EXPECT_GT(picture.At(100, 40).G, 0.6f);
    EXPECT_GT(picture.At(100, 60).G, 0.6f);
    ExpectColor(picture, 100, 90, {0, 0, 1, 1});
}

}  // namespace
