/*
 * Checks that a function wrapped by Surely runs exactly once, either when called or after its last
 * copy is gone, unless its owner was destroyed. The fixture wraps a counter, and the tests copy,
 * call or drop the wrapper and then step frames.
 */
#include "engine/core/Object.h"
#include "engine/core/Surely.h"
#include "engine/core/World.h"

#include <gtest/gtest.h>

#include <optional>

namespace {

using namespace engine;

class SurelyTest : public testing::Test {
  protected:
    void TearDown() override { World::Instance().Reset(); }
    static void Frame() { World::Instance().Frame(0.1); }

    Component& _action = Object::Create("action").Add<Component>();
    int _ends = 0;
    // Initialised last, as it uses _action; the optional lets a test drop this copy early.
    std::optional<std::function<void()>> _done = Surely(_action, [this] { ++_ends; });
};

TEST_F(SurelyTest, TheFunctionRunsOnceAlsoIfSeveralCopiesAreCalled) {
    const auto copy = *_done;
    copy();
    EXPECT_EQ(_ends, 1);
    (*_done)();
    _done.reset();
    Frame();
    EXPECT_EQ(_ends, 1);
}

TEST_F(SurelyTest, AnUncalledFunctionRunsInTheFrameAfterItsLastCopyIsDestroyed) {
    Object& effect = Object::Create("effect");
    // Nine seconds are never reached here, so the pending call merely keeps the last copy alive.
    effect.Add<Component>().CallLater(9, *_done);
    _done.reset();
    Frame();
    EXPECT_EQ(_ends, 0);
    Destroy(effect);
    Frame();
    EXPECT_EQ(_ends, 0);
    Frame();
    EXPECT_EQ(_ends, 1);
}

TEST_F(SurelyTest, ADestroyedOwnerIsNotCalled) {
    const auto called = *_done;
    const auto other = Surely(_action, [this] { ++_ends; });
    Destroy(_action.Host());
    called();
    _done.reset();
    Frame();
    Frame();
    EXPECT_EQ(_ends, 0);
}

}  // namespace
