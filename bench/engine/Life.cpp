/*
 * Checks that the cost of routines and of components grows in step with their number. Each
 * measurement starts the engine, times the same work for a large and a small count, and resets the
 * engine at the end.
 */
#include "engine/app/Engine.h"
#include "engine/core/Object.h"
#include "engine/core/World.h"
#include "support/Measure.h"

using namespace engine;

namespace {

Routine EndsInTheNextFrame() { co_await NextFrame(); }

const bench::Measurement Routines("routines", [] {
    StartEngine();
    const auto end = [](int count) {
        return [count] {
            for (int i = 0; i < count; ++i) StartRoutine(EndsInTheNextFrame());
            World::Instance().Frame(0.01);
        };
    };
    // Three times the routines should cost about three times as much. A goal of 5 leaves room for
    // noise, while quadratic growth would give 9.
    bench::PrintRatio("routines: 3,000 that end in one frame, in times of 1,000", end(3000), end(1000),
                      {.Goal = 5});
    ResetEngine();
});

struct Tile : Component {
    void OnFrame() override {}
};

const bench::Measurement Components("components", [] {
    StartEngine();
    const auto show = [](int count) {
        Object& board = Object::Create("board");
        for (int i = 0; i < count; ++i) Object::Create("tile", &board).Add<Tile>();
        World::Instance().Frame(0.01);
        board.SetActive(false);
        // Both boards exist during both timings, so each round leaves its board inactive.
        return [&board] {
            board.SetActive(true);
            board.SetActive(false);
            World::Instance().Frame(0.01);
        };
    };
    bench::PrintRatio("components: 16,000 with a per-frame notice are switched on and off, in times of 4,000",
                      show(16000), show(4000), {.Goal = 5});
    ResetEngine();
});

}  // namespace
