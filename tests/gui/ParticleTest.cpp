/*
 * Tests particles that an emitter makes from a template, a particle that stands in the layout by
 * itself, and particle systems that are hung on an object. Minimum and maximum of each range in
 * the markup are equal, so the random values are known and the tests can compute place, angle and
 * color from the time that passed. Frames are given long steps for the same reason.
 */
#include "engine/core/Clock.h"
#include "engine/core/Pool.h"
#include "engine/scene/ParticlePlayer.h"
#include "engine/ui/Image.h"
#include "gui/GuiTest.h"
#include "gui/particles/GUIParticle.h"
#include "gui/particles/GUIParticleEmmitter.h"
#include "gui/particles/GUIParticleSystem.h"

// Particles on screens.
namespace {

using engine::Object;

class ParticleTest : public GuiTest {
  protected:
    // The emitter fields are pasted into the tag of Heap. The template Glint lies below an
    // inactive widget, so it does not fly itself and only its copies are counted.
    static void LoadHeap(const std::string& emitter) {
        Load(R"(<widget name="Coins"><Image/></widget>
                <widget name="Heap" size="200 100"><GUIParticleEmmitter ParticleTemplate="Glint" )" +
             emitter + R"(/></widget>
                <widget name="Off" active="false"><widget name="Glint" size="10 10"><Image/>
                    <GUIParticle LifetimeMin="2" LifetimeMax="2" SpeedMin="50" SpeedMax="50" SizeMin="2" SizeMax="2"
                                 RotationSpeedMin="90" RotationSpeedMax="90" ColorOverLifetime="0 #ffffff, 1 #ff0000"/>
                </widget></widget>)");
    }
    // Looks below Heap only, where the emitted particles are put. The result is a new list, so a
    // caller may destroy particles while going through it.
    static std::vector<GUIParticle*> Flying() {
        return Object::FindActive("Heap")->GetAllBelow<GUIParticle>();
    }
};

TEST_F(ParticleTest, ParticlesComeAtMostOnceAFrameAndOnlyWhileTheirPictureIsSeen) {
    struct Case {
        const char* Fields;
        size_t After10Frames;  // of 0.06 s
    };
    // Ten frames are 0.6 s. A rate of 100 would mean 60 particles in that time, but one a frame
    // gives 10. None is gone before the count, as each lives for 2 s.
    for (const Case& one : {Case{"EmitRate=\"10\"", 5},
                            {"EmitRate=\"100\"", 10},
                            {"EmitRate=\"0\"", 0},
                            {"EmitRate=\"100\" EmitEnabled=\"false\"", 0}}) {
        SCOPED_TRACE(one.Fields);
        LoadHeap(one.Fields);
        // The count has to begin at none, even if loading has already let some particles out.
        for (GUIParticle* particle : Flying()) engine::Destroy(particle->Host());
        Frames(10, 0.06);
        EXPECT_EQ(Flying().size(), one.After10Frames);
        engine::ResetEngine();
        SetUp();
    }
    LoadHeap(R"(EmitRate="100" LockToImage="Coins")");
    auto& coins = At<engine::Image>("Coins");
    // An invisible picture stops the emitter although its rate stays at 100. The count is compared
    // with the one before, since particles may have come while Coins was still visible.
    coins.SetAlpha(0);
    const size_t before = Flying().size();
    Frames(3, 0.06);
    EXPECT_EQ(Flying().size(), before);
    coins.SetAlpha(0.5f);
    Frame(0.06);
    EXPECT_EQ(Flying().size(), before + 1);
}

TEST_F(ParticleTest, AParticleRisesTurnsAndGoesAlsoWhileTheGameStandsStill) {
    LoadHeap(R"(EmitRate="0")");
    engine::Clock::SetPause(0);
    At<GUIParticleEmmitter>("Heap").EmitParticle();
    ASSERT_EQ(Flying().size(), 1);
    Object& glint = Flying().front()->Host();
    const glm::vec2 start = glint.Rect()->AnchoredPosition();
    // Heap is 200 by 100 and places are measured from its middle, so a start within it is at most
    // 100 to the side and 50 up or down.
    EXPECT_LE(std::abs(start.x), 100);
    EXPECT_LE(std::abs(start.y), 50);
    EXPECT_EQ(glint.Transform().LocalScale().x, 1) << "until it starts";
    // One second in two steps: 50 units up at speed 50, a quarter turn at 90 degrees a second, and
    // half of the life of 2 s, where green is halfway from white to red.
    Frame(0.5);
    Frame(0.5);
    EXPECT_EQ(glint.Transform().LocalScale().x, 2);
    EXPECT_NEAR(glint.Rect()->AnchoredPosition().y - start.y, 50, 0.01f);
    EXPECT_NEAR(glint.Transform().LocalAngles().z, 90, 0.01f);
    EXPECT_NEAR(glint.Get<engine::Image>()->Color().G, 0.5f, 0.01f);
    // Brings the age to 2 s, the whole life, and an emitted particle is then removed.
    Frame(1);
    EXPECT_TRUE(Flying().empty());
}

TEST_F(ParticleTest, AnAuthoredParticleStartsAgainAfterItsLife) {
    Load(R"(<widget name="Glint" size="10 10" pos="5 7"><Image/>
            <GUIParticle LifetimeMin="1" LifetimeMax="1" SpeedMin="10" SpeedMax="10"/></widget>)");
    const auto height = [] { return Object::FindActive("Glint")->Rect()->AnchoredPosition().y; };
    // The particle climbs 10 units a second from 7, so it is near 12 here. After the full second
    // it is back at exactly 7, and the next half second can be checked closely.
    Frame(0.5);
    EXPECT_GT(height(), 11);
    Frame(0.5);
    EXPECT_EQ(height(), 7);
    Frame(0.5);
    EXPECT_NEAR(height(), 12, 0.01f);
}

TEST_F(ParticleTest, PooledAndCopiedParticlesFollowTheirObject) {
    Load(R"(<widget name="Pool"><Pool><Lists><item Name="Sparks" Template="Pooled"/></Lists></Pool></widget>
            <widget name="Holder" scale="3"/><widget name="Card" pos="30 40" turn="0 0 20" scale="2"/>
            <widget name="Off" active="false">
                <widget name="Pooled"><ParticlePlayer/><GUIParticleSystem/></widget>
                <widget name="Plain"><ParticlePlayer/></widget>
            </widget>)");
    Object& card = *Object::FindActive("Card");
    Object& holder = *Object::FindActive("Holder");
    // Pooled is the template of a pool and Plain is not. Only the copy of Plain becomes a child of
    // Holder, yet both have to follow Card.
    for (const char* name : {"Pooled", "Plain"}) {
        const Object& source = At<engine::ParticlePlayer>(name).Host();
        auto* sparks = GUIParticleSystem::InstantiateOnObject(source, holder, &card, &card);
        ASSERT_TRUE(sparks);
        EXPECT_EQ(sparks->Host().Parent() == &holder, std::string(name) == "Plain");
        card.Rect()->SetAnchoredPosition({-50, 10});
        Frame();
        EXPECT_NEAR(glm::distance(sparks->Host().Transform().Position(), card.Transform().Position()), 0,
                    0.01f);
        // The local scale is that of Card, 2, also below Holder, whose own scale is 3.
        EXPECT_NEAR(sparks->Host().Transform().LocalScale().x, 2, 0.001f);
    }
}

}  // namespace
