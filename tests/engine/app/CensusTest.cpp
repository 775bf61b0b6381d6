/*
 * Compares the engine's counts before, during and after the life of one busy object, a sound, a
 * model and a texture. Each count must rise by exactly one and then return to where it was. The
 * texts of Print() are compared, so a failed check shows the counts.
 */
#include "engine/app/Census.h"
#include "engine/app/Engine.h"
#include "engine/core/Object.h"
#include "engine/core/Tween.h"
#include "engine/core/World.h"
#include "engine/render/Model.h"
#include "engine/render/Texture.h"
#include "engine/sound/AudioSource.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

struct Busy : Component {
    static Routine Wait() { co_await Seconds(100); }
};

TEST(CensusTest, EverythingIsCountedUntilItIsGone) {
    StartEngine();
    const Census before = Census::Take();
    {
        Object& object = Object::Create("busy");
        auto& busy = object.Add<Busy>();
        // The routine, the call and the tween each last 100 seconds. The two short frames below
        // cannot run them out, so it is the destruction that ends them.
        StartRoutineFor(busy, Busy::Wait());
        busy.CallLater(100, [] {});
        Tweens::Value(busy, "value", 0, 1, 100, [](float) {});
        auto& source = object.Add<AudioSource>();
        source.Clip = Sound::Of(std::vector<int16_t>(44100), 1, 44100);
        source.Play();
        const Model model;
        const Texture texture(4, 4);
        const Census now = Census::Take();
        EXPECT_EQ(now.Print(),
                  (Census{before.Objects + 1, before.Routines + 1, before.DelayedCalls + 1, before.Tweens + 1,
                          before.Voices + 1, before.Sounds + 1, before.Models + 1, before.Textures + 1}
                       .Print()));
        // The model and the texture end with this block, but what belongs to the object is counted
        // again only after further frames.
        Destroy(object);
    }
    World::Instance().Frame(0.1);
    World::Instance().Frame(0.1);
    EXPECT_EQ(Census::Take().Print(), before.Print());
    ResetEngine();
}

}  // namespace
}  // namespace engine
