/*
 * Changes a tree of objects at random, also from inside the callbacks that such changes cause, and
 * checks that each component still gets its notices in order. Witness keeps its own record of what
 * it has been told and compares it at each notice. Its callbacks call Meddle(), which may call
 * ChangeTheTree(), which causes more notices. All choices come from one seeded generator, so a
 * failing seed can be run again.
 */
#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/core/World.h"

#include <gtest/gtest.h>

#include <random>

namespace {

using namespace engine;

void Meddle();

// Checks that its notices come in their order, whatever happens to the tree meanwhile.
struct Witness : Component {
    // State goes from New to Created to Over and never back. On may change many times, but only
    // while State is Created.
    enum class Life { New, Created, Over } State = Life::New;
    bool On = false, Started = false;

    // A witness may end without ever having been created. If it is still Created or On here, it
    // has missed OnDestroyed or OnDisabled.
    ~Witness() override { EXPECT_TRUE(State != Life::Created && !On); }
    void OnCreated() override {
        EXPECT_EQ(State, Life::New);
        State = Life::Created;
        Meddle();
        // a component that is destroyed in OnCreated gets no further calls
        if (!IsAlive()) State = Life::Over;
    }
    void OnEnabled() override {
        EXPECT_TRUE(State == Life::Created && !On);
        On = true;
        Meddle();
    }
    void OnStarted() override {
        EXPECT_TRUE(On && !Started);
        Started = true;
        Meddle();
    }
    void OnFrame() override { ExpectAtWork(); }
    void OnLateFrame() override { ExpectAtWork(); }
    void OnFirstDrawn() override { ExpectAtWork(); }
    void OnDisabled() override {
        EXPECT_TRUE(State == Life::Created && On);
        On = false;
        Meddle();
    }
    void OnDestroyed() override {
        EXPECT_TRUE(State == Life::Created && !On && !IsAlive());
        State = Life::Over;
        Meddle();
    }

  private:
    // The check comes before Meddle(), which may switch off or destroy this very witness.
    void ExpectAtWork() {
        EXPECT_TRUE(On && Started && IsAlive());
        Meddle();
    }
};
AUTHORED(Witness, Component);

// The standard fixes the numbers of mt19937 for each seed, and the remainder in Below() keeps them
// equal everywhere. The standard distributions may differ between libraries.
std::mt19937 chance;
int depth = 0;

int Below(int end) { return static_cast<int>(chance() % static_cast<unsigned>(end)); }

std::vector<Object*> All() {
    std::vector<Object*> all = Object::Roots();
    // The list grows while it is walked, so the loop needs an index: push_back can invalidate
    // iterators. Parents come before their children.
    for (size_t i = 0; i < all.size(); ++i)
        for (Object* child : all[i]->Children()) all.push_back(child);
    return all;
}

void ChangeTheTree() {
    const std::vector<Object*> all = All();
    // A null parent stands for the top level. It is chosen in about one of three cases, and when
    // there are no objects.
    Object* parent = all.empty() || Below(3) == 0 ? nullptr : all[chance() % all.size()];
    // With fewer than three objects the only change is a new one, so there is soon something to
    // work on.
    if (all.size() < 3) {
        Object::Create("new", parent).Add<Witness>();
        return;
    }
    Object& object = *all[chance() % all.size()];
    auto* witness = object.Get<Witness>();
    // The limit keeps copies of whole branches from growing without end, and an object must not be
    // put below itself.
    const bool fits = all.size() < 100 && !(parent && parent->IsBelow(object));
    switch (Below(10)) {
        case 0:
            Destroy(object);
            // Code that still runs may go on using the destroyed object.
            Object::Create("late", &object).Add<Witness>();
            break;
        case 1:
            if (witness) Destroy(*witness);
            break;
        case 2:
            if (witness) witness->SetOn(!witness->IsOn());
            break;
        case 3:
            if (fits) object.SetParent(parent);
            break;
        case 4:
            if (fits) Copy(object, parent);
            break;
        case 5:
            object.Add<Witness>();
            break;
        case 6:
            World::Instance().ChangeScene([] { ChangeTheTree(); });
            break;
        // 7, 8 and 9 come here, so about three of ten changes switch an object on or off.
        default:
            object.SetActive(!object.IsActive());
    }
}

void Meddle() {
    // One call in three goes on, and at most four lie inside each other. Without the limit,
    // changes and notices could call each other without end.
    if (depth >= 4 || Below(3) != 0) return;
    ++depth;
    ChangeTheTree();
    --depth;
}

TEST(LifeTest, NoticesKeepTheirOrderWhenCallbacksChangeTheTree) {
    // Stops after the first seed that fails, which the trace names.
    for (unsigned seed = 0; seed < 1000 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        chance.seed(seed);
        for (int frame = 0; frame < 12; ++frame) {
            for (int i = 0; i < 6; ++i) ChangeTheTree();
            for (const Object* object : All())
                for (const auto* witness : object->GetAll<Witness>())
                    EXPECT_EQ(witness->On, witness->IsWorking());
            World::Instance().Frame(0.1);
        }
        // Reset() still sends notices, and the witnesses must not build new objects while the
        // world is cleared.
        depth = 4;  // at this depth Meddle() changes nothing
        World::Instance().Reset();
        depth = 0;
    }
}

}  // namespace
