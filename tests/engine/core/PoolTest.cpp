#include "engine/core/Pool.h"
#include "support/UiTest.h"

namespace {

using namespace engine;

struct Visitor : Component, HearsPool {
    int Out = 0, Back = 0, Created = 0;
    void OnCreated() override { ++Created; }
    void OnHandedOut() override { ++Out; }
    void OnTakenBack() override { Back += Host().IsActive() ? 1 : 100; }
};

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
    EXPECT_EQ(pool.Spawn(source), first);
    EXPECT_NE(pool.Spawn(source), first);
    EXPECT_EQ(visitor.Out, 1);
    EXPECT_EQ(visitor.Created, 1);
    Pool::Return(*first, 0.05);
    World::Instance().Frame(0.1);
    EXPECT_FALSE(first->IsActive());
    Destroy(*first);
    Pool::Return(*first);
    EXPECT_NE(pool.Spawn(source), nullptr);
    World::Instance().Reset();
}

}  // namespace
