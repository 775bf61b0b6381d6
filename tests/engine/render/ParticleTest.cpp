/*
 * Steps particle systems by fixed times and checks the number, state and look of their particles.
 * Most tests start from the settings of Fountain and change what they need before constructing the
 * system. A system emits only after Play, or is brought to a given time by Simulate, which leaves
 * it paused. The times are chosen a little off the exact moments at which something is emitted or
 * dies, so that rounding does not decide a result.
 */
#include "engine/render/ParticleSystem.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

using namespace engine;

ParticleSettings Fountain() {
    ParticleSettings settings;
    settings.Duration = 1;
    settings.Loops = false;
    settings.Rate = 20;
    settings.Lifetime = {0.5f, 1};
    settings.Gravity = 1;
    return settings;
}

TEST(ParticleTest, EmitsForItsDurationAndEndsWithTheLastParticle) {
    ParticleSystem fountain(Fountain());
    EXPECT_FALSE(fountain.IsAlive());
    fountain.Play();
    fountain.Step(0.41f);
    // 0.41 s at 20 per second make 8.2, so 8 particles are out. None is gone yet, as the shortest
    // life is 0.5 s.
    EXPECT_EQ(fountain.Particles().size(), 8u);
    fountain.Step(0.7f);
    EXPECT_FALSE(fountain.IsEmitting());
    EXPECT_TRUE(fountain.IsAlive());
    // The last particle is emitted by second 1 and lives for 1 s at most, so by 2.21 s the effect
    // has to be over.
    fountain.Step(1.1f);
    EXPECT_FALSE(fountain.IsAlive());
    EXPECT_FALSE(fountain.IsPlaying());
}

TEST(ParticleTest, StopsClearsAndPlaysAgain) {
    ParticleSettings settings = Fountain();
    settings.Loops = true;
    settings.Bursts = {{0, 5}};
    ParticleSystem system(settings);
    system.Play();
    system.Step(0.01f);
    // These are the burst alone: 0.01 s at 20 per second is only 0.2 of a particle.
    EXPECT_EQ(system.Particles().size(), 5u);
    system.StopEmitting();
    EXPECT_TRUE(system.IsPlaying());
    // After StopEmitting the remaining particles alone kept the system playing, so removing them
    // ends it.
    system.Clear();
    EXPECT_FALSE(system.IsPlaying());
    system.Play();
    system.Step(0.01f);
    EXPECT_EQ(system.Particles().size(), 5u) << "a stopped effect begins anew, its burst included";
    system.Restart();
    for (int i = 0; i < 100; ++i) system.Step(0.02f);
    EXPECT_TRUE(system.IsEmitting());
}

TEST(ParticleTest, TheSameSeedGivesTheSameParticlesAndSimulatePausesThem) {
    ParticleSystem a(Fountain(), 7), b(Fountain(), 7), c(Fountain(), 8);
    b.Play();
    b.Step(0.3f);
    // System b is already 0.3 s old, yet has to match a: Simulate counts from the beginning and
    // not from the current state.
    for (ParticleSystem* system : {&a, &b, &c}) system->Simulate(0.6f);
    ASSERT_EQ(a.Particles().size(), b.Particles().size());
    ASSERT_GT(a.Particles().size(), 5u);
    for (size_t i = 0; i < a.Particles().size(); ++i)
        EXPECT_EQ(a.Particles()[i].Position, b.Particles()[i].Position);
    EXPECT_NE(a.Particles()[0].Position, c.Particles()[0].Position);
    const auto before = a.Particles()[0].Position;
    a.Step(0.1f);
    EXPECT_EQ(a.Particles()[0].Position, before);
    a.Play();
    a.Step(0.1f);
    EXPECT_NE(a.Particles()[0].Position, before);
}

TEST(ParticleTest, ALongPauseDoesNotChangeTheNumberOfParticles) {
    ParticleSettings settings = Fountain();
    settings.Loops = true;
    ParticleSystem fire(settings);
    fire.Play();
    fire.Step(1);
    const size_t before = fire.Particles().size();
    // This is 30 days in one step. At 20 per second, emitting one by one would create almost 52
    // million particles, though only about 15 are alive at a time (20 times a mean life of 0.75
    // s). The tolerance allows for random lifetimes.
    fire.Step(30.f * 24 * 3600);
    EXPECT_NEAR(static_cast<double>(fire.Particles().size()), static_cast<double>(before), 5);
}

TEST(ParticleTest, CurvesAndGradientsRunOverTheLife) {
    ParticleSettings settings = Fountain();
    settings.Lifetime = {1, 1};
    settings.Size = {2, 2};
    settings.SizeOverLife = Curve::Line(1, 0);
    settings.ColorOverLife = *Gradient::Parse("0 #ffffff, 1 #ffffff00");
    settings.Rate = 0;
    settings.Bursts = {{0, 1}};
    ParticleSystem system(settings);
    system.Play();
    system.Step(0.01f);
    // The first step lets the burst out, and this one ages its particle to about a quarter of its
    // life. The size is then 2 times 0.75, and the alpha 0.75.
    system.Step(0.25f);
    ASSERT_EQ(system.Particles().size(), 1u);
    EXPECT_NEAR(system.SizeOf(system.Particles()[0]), 1.5f, 0.03f);
    EXPECT_NEAR(system.ColorOf(system.Particles()[0]).A, 0.75f, 0.02f);
}

}  // namespace
