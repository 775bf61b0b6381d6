/*
 * Checks that a pool hands its copies out again once they are returned, and that a new use starts
 * without leftovers. Each test builds a source object and a pool, spawns by list name or by
 * source, returns copies at once or after a delay, and steps the world by hand with Frame, so that
 * time passes only where a test wants it. The Reset at the end clears the shared world for the
 * next test.
 */
#include "engine/authored/Registry.h"
#include "engine/core/Pool.h"
#include "engine/core/Tween.h"
#include "support/UiTest.h"

namespace {

using namespace engine;

// Back grows by 1 if the host is still active during the call and by 100 if not, so a total of 1
// proves a single call made before the switch-off.
struct Visitor : Component, HearsPool {
    int Out = 0, Back = 0, Created = 0;
    void OnCreated() override { ++Created; }
    void OnHandedOut() override { ++Out; }
    void OnTakenBack() override { Back += Host().IsActive() ? 1 : 100; }
};

// An effect that hands itself back when it is switched off.
struct Spark : Component {
    static inline int Created = 0;
    void OnCreated() override { ++Created; }
    void OnDisabled() override { Pool::Return(Host()); }
};
AUTHORED(Spark, Component);

TEST(Pool, UsesItsCopiesAgainAndASecondReturnDoesNothing) {
    Object& source = Object::Create("Popup");
    Object& home = Object::Create("Pool");
    auto& pool = home.Add<Pool>();
    pool.Lists.push_back({"PopupText", Ref<Object>(source), 0});
    Object* first = pool.Spawn("PopupText", {1, 2, 3});
    auto& visitor = first->Add<Visitor>();
    EXPECT_EQ(first->Parent(), nullptr);
    EXPECT_EQ(first->Transform().Position(), glm::vec3(1, 2, 3));
    Pool::Return(*first);
    Pool::Return(*first);
    EXPECT_EQ(visitor.Back, 1);
    EXPECT_FALSE(first->IsActive());
    // Spawning by source draws on the same copies as the list name, so the returned copy comes
    // back; with that one out, the next spawn has to give another.
    EXPECT_EQ(pool.Spawn(source), first);
    EXPECT_NE(pool.Spawn(source), first);
    // The visitor was added after the first spawn, so only the second handing out is counted.
    EXPECT_EQ(visitor.Out, 1);
    EXPECT_EQ(visitor.Created, 1);
    Pool::Return(*first, 0.05);
    World::Instance().Frame(0.1);
    EXPECT_FALSE(first->IsActive());
    // A destroyed copy that is returned must not be handed out again or stop the pool from
    // spawning.
    Destroy(*first);
    Pool::Return(*first);
    EXPECT_NE(pool.Spawn(source), nullptr);
    World::Instance().Reset();
}

// The function is taken by value because the coroutine keeps its parameters across the wait, while
// a reference to the caller's temporary would dangle.
Routine CallsIn(double seconds, std::function<void()> call) {
    co_await Seconds(seconds);
    call();
}

TEST(Pool, NothingOfACopysLastUseReachesIntoTheNext) {
    Object& source = Object::Create("Popup");
    Object::Create("Text", &source);
    auto& pool = Object::Create("Pool").Add<Pool>();
    pool.Lists.push_back({"PopupText", Ref<Object>(source), 0});
    Object& copy = *pool.Spawn("PopupText");
    Object& below = *copy.Find("Text");
    int late = 0;
    const auto count = [&] { ++late; };
    // Both the copy and its child get work tied to the object and to a component, since a return
    // has to end all of it throughout the tree.
    for (Object* part : {&copy, &below}) {
        auto& visitor = part->Add<Visitor>();
        Tweens::Move(*part, {10, 0, 0}, 0.2f);
        Tweens::Value(visitor, "size", 0, 1, 0.2f, [&](float) { ++late; });
        visitor.CallLater(0.1, count);
        StartRoutineFor(*part, CallsIn(0.1, count));
        StartRoutineFor(visitor, CallsIn(0.1, count));
    }
    Pool::Return(copy);
    EXPECT_EQ(pool.Spawn("PopupText"), &copy);
    // Three frames of 0.1 make 0.3 seconds, beyond the longest delay of 0.2, so anything that
    // survived the return would show.
    for (int i = 0; i < 3; ++i) World::Instance().Frame(0.1);
    EXPECT_EQ(late, 0);
    EXPECT_EQ(below.Transform().Position(), glm::vec3(0));
    World::Instance().Reset();
}

TEST(Pool, EffectsThatHandThemselvesBackAreUsedAgain) {
    Object& source = Object::Create("Spark");
    source.SetActive(false);
    source.Add<Spark>();
    source.SetActive(true);
    source.Transform().SetLocalAngles({0, 90, 0});
    // The counter is static and may hold the source's own call, so it starts again from zero here.
    Spark::Created = 0;
    Object& home = Object::Create("Pool");
    // The pool stays switched off until its list is filled, so that the copy asked for in advance
    // can be made when it is switched on.
    home.SetActive(false);
    auto& pool = home.Add<Pool>();
    pool.Lists.push_back({"Spark", Ref<Object>(source), 1});
    home.SetActive(true);
    EXPECT_EQ(Spark::Created, 0);  // copies made in advance get OnCreated at their first use
    World::Instance().Frame(0.1);

    Object& board = Object::Create("Board");
    Object* first = pool.Spawn("Spark");
    EXPECT_EQ(Spark::Created, 1);
    EXPECT_EQ(first->Transform().Rotation(), glm::quat(1, 0, 0, 0));
    first->SetParent(&board);
    Pool::Return(*first, 1);
    // Switching off the parent disables the effect, which returns itself from within OnDisabled;
    // the very next spawn must already find it.
    board.SetActive(false);
    EXPECT_EQ(pool.Spawn("Spark"), first);
    World::Instance().Frame(2);  // the delayed return of its previous use no longer applies
    EXPECT_TRUE(first->IsActiveInTree());
    World::Instance().Reset();
}

}  // namespace
