/*
 * Checks the life of objects and components, transforms, scenes, routines, events and tweens by
 * the order in which things happen. Teller components, routines and tweens append words to the
 * shared text story, and the fixture's Frame() runs one frame and returns just the words of that
 * frame. An expected text such as "astart aframe alate " is therefore both a list of the callbacks
 * and their order. The hooks Then and whenTold let a test act in the middle of a callback. SetUp()
 * clears the shared state and TearDown() resets the world, so each test begins with an empty one.
 */
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Completions.h"
#include "engine/core/Object.h"
#include "engine/core/OneOnly.h"
#include "engine/core/Scene.h"
#include "engine/core/Scheduler.h"
#include "engine/core/Tween.h"
#include "engine/core/World.h"
#include "support/ExpectedLog.h"

#include <gtest/gtest.h>

namespace {

using namespace engine;

std::string story;                                   // words that callbacks, routines and steps add, in order
std::function<void(const std::string&)> whenTold{};  // called with each word that a Teller adds

// Stands for a picture or a sound.
struct Asset {
    // Counts over all tests, so a test that uses it sets it to 0 first.
    inline static int Read = 0;
    static std::shared_ptr<Asset> Load(std::string_view) {
        ++Read;
        return std::make_shared<Asset>();
    }
};

// Turns each notice into a word: with the Word "a", creation reads "a+", enabling "aon" and
// destruction "a-".
struct Teller : Component {
    std::string Word{};
    std::shared_ptr<Asset> Picture{};
    std::function<void(const std::string&)> Then{};

    void Tell(const std::string& what) {
        // The word is added before the hooks run, so whatever they cause stands after it in the
        // story.
        story += Word + what + " ";
        if (whenTold) whenTold(Word + what);
        if (Then) Then(what);
    }
    void OnCreated() override { Tell("+"); }
    void OnEnabled() override { Tell("on"); }
    void OnStarted() override { Tell("start"); }
    void OnFrame() override { Tell("frame"); }
    void OnLateFrame() override { Tell("late"); }
    void OnDisabled() override { Tell("off"); }
    void OnDestroyed() override { Tell("-"); }
    void Ring() { Tell("ring"); }
    void OnPaused(bool paused) override { Tell(paused ? "paused" : "back"); }
};
AUTHORED(Teller, Component, Word, Picture, Ring);

struct Hub : Component {
    inline static Ref<Hub> Instance{};
    void OnCreated() override {
        // Only the hub that becomes the instance is kept across scenes. A later one that is
        // refused does not get that far.
        if (BecomeInstance(*this)) KeepAcrossScenes(Host());
    }
};
AUTHORED(Hub, Component);

class ObjectTest : public testing::Test {
  protected:
    void SetUp() override {
        story.clear();
        // A hook left by an earlier test would otherwise go on acting in this one.
        whenTold = nullptr;
    }
    void TearDown() override { World::Instance().Reset(); }

    static Teller& Add(Object& object, std::string word) {
        const bool active = object.IsActive();
        // Adding to an active object calls OnCreated at once, before Word could be set. Switched
        // off, the object holds its notices back until the word is there. An object that was
        // inactive stays so.
        object.SetActive(false);
        auto& teller = object.Add<Teller>();
        teller.Word = std::move(word);
        object.SetActive(active);
        return teller;
    }
    static std::string Frame(double seconds = 0.1) {
        // Drops the words told since the last frame. Tests that look at those read story before
        // they call this.
        story.clear();
        World::Instance().Frame(seconds);
        return story;
    }
};

TEST_F(ObjectTest, CreationAndEnablingComeAtOnceAndStartComesOnceBeforeTheFirstFrame) {
    Object& object = Object::Create("a");
    Add(object, "a");
    EXPECT_EQ(story, "a+ aon ");
    EXPECT_EQ(Frame(), "astart aframe alate ");
    EXPECT_EQ(Frame(), "aframe alate ");
    story.clear();
    object.SetActive(false);
    object.SetActive(true);
    // Switching off and on repeats neither "+" nor, in the frame that follows, "start".
    EXPECT_EQ(story, "aoff aon ");
    EXPECT_EQ(Frame(), "aframe alate ");
}

TEST_F(ObjectTest, OnFirstDrawnComesOnceAndOnlyForVisibleObjects) {
    struct Sight : Component {
        void OnFirstDrawn() override { story += "seen "; }
    };
    Object& object = Object::Create("a");
    object.Add<Sight>();
    Object& other = Object::Create("b");
    other.Add<Sight>();
    // The other object is switched off before the frame is drawn, so only one "seen" comes. The
    // second follows once that object is visible, two frames later.
    Add(object, "a").Then = [&](const std::string& what) {
        if (what == "frame") other.SetActive(false);
    };
    EXPECT_EQ(Frame(), "astart aframe alate seen ");
    EXPECT_EQ(Frame(), "aframe alate ");
    other.SetActive(true);
    object.SetActive(false);
    EXPECT_EQ(Frame(), "seen ");
}

TEST_F(ObjectTest, ChildrenOfADisabledObjectAreCreatedAtTheirFirstActivation) {
    Object& parent = Object::Create("parent");
    parent.SetActive(false);
    // The child is active itself, but its parent is not, so even "c+" has to wait.
    Add(Object::Create("child", &parent), "c");
    EXPECT_EQ(story, "");
    EXPECT_EQ(Frame(), "");
    parent.SetActive(true);
    EXPECT_EQ(story, "c+ con ");
}

TEST_F(ObjectTest, AnObjectThatSwitchesItselfOffInOnDisabledStaysOff) {
    Object& parent = Object::Create("parent");
    Object& child = Object::Create("child", &parent);
    // The child is told "off" because of its parent. It then clears its own flag, so switching the
    // parent on again does not bring it back.
    Add(child, "c").Then = [&](const std::string& what) {
        if (what == "off") child.SetActive(false);
    };
    parent.SetActive(false);
    parent.SetActive(true);
    EXPECT_EQ(story, "c+ con coff ");
}

TEST_F(ObjectTest, DestroyedObjectsAreGoneAtOnceAndGetOnDestroyedAtTheEndOfTheFrame) {
    Object& parent = Object::Create("parent");
    Object& first = Object::Create("first", &parent);
    Object& second = Object::Create("second", &parent);
    const Ref<Teller> reference(Add(first, "1"));
    Add(second, "2").Then = [&](const std::string& what) {
        if (what == "frame") Destroy(first);
    };
    Frame();
    EXPECT_FALSE(reference);
    EXPECT_EQ(parent.ChildCount(), 1);
    EXPECT_EQ(second.SiblingIndex(), 0);
    EXPECT_EQ(parent.GetAllBelow<Teller>().size(), 1u);
    // Destroyed during the frame callback of the second, the first gets no "late" any more. Its
    // "off" and "-" come after the last callbacks of the others.
    EXPECT_TRUE(story.ends_with("2frame 2late 1off 1- ")) << story;

    Destroy(parent);
    // Destroying twice changes nothing: each notice still comes once.
    Destroy(parent);
    EXPECT_EQ(Frame(), "2off 2- ");
}

TEST_F(ObjectTest, AnObjectThatIsDestroyedInOnCreatedGetsNoFurtherCallbacks) {
    Object& object = Object::Create("second hub");
    object.SetActive(false);
    auto& hub = object.Add<Teller>();
    hub.Word = "hub";
    hub.Then = [&](const std::string&) { Destroy(object); };
    object.Add<Teller>().Word = "next";
    object.SetActive(true);
    // Frame() clears the "hub+" of the activation. The empty story then shows that neither
    // component gets "off" or "-", as neither was ever enabled.
    Frame();
    EXPECT_EQ(story, "");
}

TEST_F(ObjectTest, NoticesAreNeverNestedInEachOther) {
    Object& object = Object::Create("a");
    Add(object, "");
    object.SetActive(false);
    story.clear();
    Teller& teller = object.Add<Teller>();
    teller.Word = "a";
    // The bar marks the end of this callback, so a notice that came inside it would stand before
    // the bar.
    teller.Then = [&](const std::string& what) {
        if (what == "+") {
            object.SetActive(false);
            object.SetActive(true);
        }
        if (what == "on") Destroy(object);
        story += "| ";
    };
    object.SetActive(true);
    // The other teller hears "off on" while "a+" is still being handled, but the teller's own
    // "aon" waits until that callback has ended.
    EXPECT_EQ(story, "on a+ off on | aon | ");
    EXPECT_EQ(Frame(), "off aoff | - a- | ");
}

TEST_F(ObjectTest, ACopyHasItsOwnPartsAndAuthoredFields) {
    Object& source = Object::Create("row");
    Add(Object::Create("label", &source), "x");
    source.Transform().SetLocalPosition({1, 2, 3});
    story.clear();
    Object& copy = Copy(source);
    EXPECT_EQ(story, "x+ xon ");
    EXPECT_EQ(copy.Find("label")->Get<Teller>()->Word, "x");
    EXPECT_EQ(copy.Transform().Position(), glm::vec3(1, 2, 3));
    // The source ends only after a second, so it can still be copied. The long frame below then
    // removes it and leaves the two copies.
    Destroy(source, 1);
    EXPECT_EQ(CopyAt(source, {5, 0, 0}).Transform().Position(), glm::vec3(5, 0, 0));
    Frame(2);
    EXPECT_TRUE(copy.IsAlive());
    EXPECT_EQ(Object::Roots().size(), 2u);
}

TEST_F(ObjectTest, ACopyCanKeepItsPlaceInTheWorld) {
    Object& panel = Object::Create("panel", nullptr, true);
    panel.Rect()->SetPosition({300, 200, 0});
    panel.Transform().SetLocalScale(2);
    Object& source = Object::Create("badge", nullptr, true);
    source.Rect()->SetAnchors({0, 1}, {0, 1});
    source.Rect()->SetPosition({30, 40, 0});
    // The panel doubles the size of what hangs in it. To keep its world scale of 1, the copy needs
    // a local scale of one half.
    const Transform& copy = Copy(source, &panel, Keep::World).Transform();
    EXPECT_LT(glm::distance(copy.Position(), {30, 40, 0}), 1e-3f);
    EXPECT_EQ(copy.Scale(), glm::vec3(1));
}

TEST_F(ObjectTest, ChildrenAddedToADestroyedObjectEndWithItWithoutCallbacks) {
    Object& source = Object::Create("source");
    Add(source, "s");
    Object& host = Object::Create("host");
    Ref<Teller> child;
    // The hook destroys the host again and adds to it, once in its frame and once in its "off".
    // Neither the new child nor the copy of the source may leave a word such as "s+".
    Add(host, "h").Then = [&](const std::string& what) {
        if (what != "frame" && what != "off") return;
        Destroy(host);
        child = Object::Create("child", &host).Add<Teller>();
        Copy(source, &host);
    };
    EXPECT_EQ(Frame(), "sstart hstart sframe hframe slate hoff h- ");
    EXPECT_FALSE(child);
    EXPECT_EQ(Frame(), "sframe slate ");
}

TEST_F(ObjectTest, ADestroyedObjectKeepsItsPlace) {
    Object& parent = Object::Create("parent");
    parent.Transform().SetPosition({10, 0, 0});
    Object& child = Object::Create("child", &parent);
    child.Transform().SetLocalPosition({1, 0, 0});
    Destroy(child);
    // The parent no longer counts the child, but the child's position still includes the parent's:
    // 10 + 1 = 11. Code that is still running can rely on it.
    EXPECT_EQ(child.Transform().Position(), glm::vec3(11, 0, 0));
    EXPECT_EQ(parent.ChildCount(), 0);
}

TEST_F(ObjectTest, ComponentsMayBeAddedAndDestroyedInOnPaused) {
    Object& object = Object::Create("a");
    Teller &first = Add(object, "a"), &second = Add(object, "b");
    Add(object, "c");
    first.Then = [&](const std::string& what) {
        if (what != "paused") return;
        // So many additions make the object's list of components grow while the notice is on its
        // way through it.
        for (int i = 0; i < 20; ++i) object.Add<Component>();
        // The second has not had its turn yet, so "bpaused" must be missing, while the third is
        // still told.
        Destroy(second);
    };
    story.clear();
    World::Instance().TellPaused(true);
    EXPECT_EQ(story, "apaused cpaused ");
}

TEST_F(ObjectTest, AnExceptionEndsItsCallbackOnly) {
    ExpectedLog::AllowExceptions(1);
    // "aframe" is in the story before the check throws. The frame of the other object and the
    // "alate" of this one still follow.
    Add(Object::Create("a"), "a").Then = [](const std::string& what) { Check(what != "frame", "broken"); };
    Add(Object::Create("b"), "b");
    EXPECT_EQ(Frame(), "astart bstart aframe bframe alate blate ");
}

TEST_F(ObjectTest, DelayedCallsComeInLaterFramesAlsoToDisabledObjects) {
    Object& object = Object::Create("a");
    Teller& teller = Add(object, "a");
    int calls = 0;
    // Even a delay of 0 waits for the next frame. The call after 0.15 seconds comes in the second
    // frame, at 0.2.
    teller.CallLater(0, [&] { ++calls; });
    teller.CallLater(0.15, [&] { calls += 10; });
    object.SetActive(false);
    EXPECT_EQ(calls, 0);
    Frame();
    EXPECT_EQ(calls, 1);
    Frame();
    EXPECT_EQ(calls, 11);
    teller.CallLater(0, [&] { ++calls; });
    // Drops the calls that wait now, but not the one by name that is added afterwards. The number
    // of calls stays 11.
    teller.CancelCalls();
    teller.CallLater(0, "Ring");
    EXPECT_EQ(Frame(), "aring ");
    EXPECT_EQ(calls, 11);
}

TEST_F(ObjectTest, WidgetsHangInTheirParentsRectangle) {
    Object& panel = Object::Create("panel", nullptr, true);
    panel.Rect()->SetPivot({0, 0});
    panel.Rect()->SetSizeDelta({200, 100});
    RectTransform& rect = *Object::Create("label", &panel, true).Rect();
    rect.SetAnchors({0, 0}, {1, 1});
    // With anchors at both ends the size follows the panel: 200 - 10 - 30 = 160 wide and 100 - 20
    // - 40 = 40 high. A panel 100 wider makes the label 100 wider.
    rect.SetOffsets({10, 20}, {-30, -40});
    EXPECT_EQ(rect.Size(), glm::vec2(160, 40));
    EXPECT_EQ(rect.ToWorld({rect.Local().Min, 0}), glm::vec3(10, 20, 0));
    panel.Rect()->SetSizeDelta({300, 100});
    EXPECT_EQ(rect.Size(), glm::vec2(260, 40));
    const glm::vec2 before = rect.AnchoredPosition();
    rect.SetPosition({100, 50, 0});
    EXPECT_EQ(rect.Position(), glm::vec3(100, 50, 0));
    EXPECT_NE(rect.AnchoredPosition(), before);
}

TEST_F(ObjectTest, PositiveTurnsAboutYTurnForwardIntoRight) {
    Object& object = Object::Create("a");
    object.Transform().SetLocalAngles({0, 90, 0});
    EXPECT_LT(glm::distance(object.Transform().Forward(), glm::vec3(1, 0, 0)), 1e-5f);
    // The angles must come back as the same numbers, not just as an equal rotation, and thus
    // between 0 and 360.
    for (const glm::vec3& angles : {glm::vec3(10, 200, 30), glm::vec3(350, 20, 300), glm::vec3(0, 90, 0)})
        EXPECT_LT(glm::distance(ToAngles(FromAngles(angles)), angles), 1e-2f);
    object.Transform().LookAt({0, 0, -5});
    object.Transform().LookAt({0, 0, 0});  // a unit that stands on its target keeps its direction
    EXPECT_LT(glm::distance(object.Transform().Forward(), glm::vec3(0, 0, -1)), 1e-5f);
    // Straight up there is no natural right side, so the result is pinned to the x axis.
    object.Transform().LookAt({0, 5, 0});
    EXPECT_LT(glm::distance(object.Transform().Forward(), glm::vec3(0, 1, 0)), 1e-5f);
    EXPECT_LT(glm::distance(object.Transform().Right(), glm::vec3(1, 0, 0)), 1e-5f) << "not turned round";
}

TEST_F(ObjectTest, MovesAndTurnsInSmallStepsArrive) {
    // On a board that is moved and turned, positions have small rounding errors.
    Object& board = Object::Create("board");
    board.Transform().SetLocalPosition({-13.7f, 0.3f, 21.1f});
    board.Transform().SetLocalAngles({0, 33, 0});
    Transform& unit = Object::Create("unit", &board).Transform();
    for (int i = 0; i < 200; ++i) {
        // Targets lie within 30 of the middle along x and z, so no way is longer than about 85. A
        // hundred steps of length 1 are enough unless rounding keeps the unit from ever arriving.
        const glm::vec3 target(std::fmod(i * 7.31f, 60) - 30, 0.1f, std::fmod(i * 3.77f, 60) - 30);
        int steps = 0;
        for (; !IsSame(unit.Position(), target) && steps < 100; ++steps)
            unit.SetPosition(MoveTowards(unit.Position(), target, 1));
        ASSERT_LT(steps, 100) << "on the way to " << target.x << " " << target.z;
    }
    EXPECT_EQ(MoveTowards({0, 0, 0}, {0, 0, 5}, 2), glm::vec3(0, 0, 2));
    // With no distance and no step there is nothing to divide by, and the point has to come back
    // unchanged.
    EXPECT_EQ(MoveTowards({1, 1, 1}, {1, 1, 1}, 0), glm::vec3(1, 1, 1));
    EXPECT_FALSE(IsSame(glm::vec3(0), glm::vec3(2e-5f, 0, 0)));
    // Factors above 1 count as 1, so the result does not run past the end.
    EXPECT_EQ(Lerp(glm::vec3(0), glm::vec3(2), 1.5f), glm::vec3(2));

    const glm::quat open = FromAngles({0, 0, 170});
    // A negated quaternion is the same rotation, but a plain blend with it would take the long
    // way. From 300 to 170 degrees the short way is 130, and half of it ends at 235.
    glm::quat lid = -FromAngles({0, 0, -60});
    EXPECT_LT(glm::distance(ToAngles(Lerp(lid, open, 0.5f)), glm::vec3(0, 0, 235)), 1e-3f) << "the short way";
    int steps = 0;
    // Each step covers 8 percent of what is left, so the lid gets slower and slower. IsSame() has
    // to end this before 200 steps.
    for (; !IsSame(lid, open) && steps < 200; ++steps) lid = Lerp(lid, open, 0.08f);
    EXPECT_GT(steps, 20);
    EXPECT_LT(steps, 200);
}

// ---- notices of the tree ----------------------------------------------------------------------------------

struct Listener : Component {
    std::function<void(Object&)> Moved{}, Children{};
    void OnMoved() override {
        if (Moved) Moved(Host());
    }
    void OnChildrenChanged() override {
        if (Children) Children(Host());
    }
};

TEST_F(ObjectTest, OnMovedComesAfterAllObjectsHaveMovedAndMayCreateAndDestroyObjects) {
    const std::pair<const char*, std::function<void(Object&)>> cases[] = {
        {"ends itself", [](Object& own) { Destroy(own); }},
        {"makes another", [](Object& own) { Object::Create("puff", own.Parent()); }},
        {"fails", [](Object&) { Fail("broken"); }},
    };
    for (const auto& [name, does] : cases) {
        SCOPED_TRACE(name);
        if (std::string_view(name) == "fails") ExpectedLog::AllowExceptions(1);
        Object& board = Object::Create("board");
        Object& first = Object::Create("first", &board);
        Object& last = Object::Create("last", &board);
        EXPECT_EQ(first.Transform().Position() + last.Transform().Position(), glm::vec3(0));
        float told = 0;
        // The last board piece must already be at 2 when the first is told. With the 10 from its
        // own notice the sum is 12; told too early, it would be 10.
        first.Add<Listener>().Moved = [&, does = does](Object& own) {
            told += last.Transform().Position().x;
            does(own);
        };
        last.Add<Listener>().Moved = [&](Object&) { told += 10; };
        board.Transform().SetPosition({2, 0, 0});
        EXPECT_EQ(told, 12);
        // Whatever the first listener does, including throwing, the last one has moved and been
        // told.
        EXPECT_EQ(last.Transform().Position().x, 2);
    }
}

TEST_F(ObjectTest, ADestroyedChildGetsItsCallbacksWhateverItsParentDoes) {
    const std::pair<const char*, std::function<void(Object&)>> cases[] = {
        {"fails", [](Object&) { Fail("lists are out of step"); }},
        {"destroys it too", [](Object& child) { Destroy(child); }},
    };
    ExpectedLog::AllowExceptions(1);
    for (const auto& [name, does] : cases) {
        SCOPED_TRACE(name);
        Object& hand = Object::Create("hand");
        Object& card = Object::Create("card", &hand);
        Add(card, "card");
        Frame();
        // The parent hears of the loss inside Destroy(card). It throws there or destroys the card
        // again, and the card still gets each notice once.
        hand.Add<Listener>().Children = [&, does = does](Object&) { does(card); };
        Destroy(card);
        EXPECT_EQ(Frame(), "cardoff card- ");
        // The hand stays in the world during the next pass, so its hook is cleared.
        hand.Get<Listener>()->Children = nullptr;
    }
}

TEST_F(ObjectTest, AReferenceToADestroyedObjectEndsOnlyTheCallbackThatUsesIt) {
    ExpectedLog::AllowExceptions(2);
    Object& hero = Object::Create("hero");
    const Ref<Teller> gone(Add(hero, "hero"));
    Teller& effect = Add(Object::Create("effect"), "effect");
    // Both ways through a dead reference, the arrow and the star, have to throw. Each ends just
    // its own call, so the third still says "next".
    effect.CallLater(0, [gone] { gone->Tell("hit"); });
    effect.CallLater(0, [gone] { (*gone).Tell("hit"); });
    effect.CallLater(0, [] { story += "next "; });
    Destroy(hero);
    EXPECT_EQ(Frame(), "effectstart effectframe next effectlate herooff hero- ");
}

// ---- frames and scenes ------------------------------------------------------------------------------------

Routine SaysSo() {
    co_await NextFrame();
    story += "routine ";
}

TEST_F(ObjectTest, AFrameKeepsItsOrder) {
    static bool listens = true;  // a step of the frame cannot be removed again
    const auto says = [](const char* word) {
        // The inner lambda copies the word and reads a static flag, so it may stay in the world
        // after this test has ended.
        return [word] {
            if (listens) story += std::string(word) + " ";
        };
    };
    World& world = World::Instance();
    world.AddToStep(FrameStep::Input, says("input"));
    world.AddToStep(FrameStep::Animation, says("animation"));
    world.AddToStep(FrameStep::Layout, says("layout"));
    world.AddToStep(FrameStep::Draw, says("draw"));
    Object& object = Object::Create("a");
    Teller& teller = Add(object, "a");
    teller.Then = [&](const std::string& what) {
        if (what == "late") Destroy(object);
    };
    // The scene change is asked for first and yet comes last, after the destroyed object's
    // notices. The order below is fixed by the frame, not by the order of these requests.
    world.ChangeScene(says("scene"));
    Completions::Post(says("completion"));
    Tweens::Value(object, "alpha", 0, 1, 0.1f, [&](float) { story += "tween "; });
    teller.CallLater(0, says("call"));
    StartRoutine(SaysSo());
    EXPECT_EQ(Frame(),
              "input astart aframe routine call tween completion animation alate layout draw aoff a- scene ");
    // Silences the four steps for the tests that follow.
    listens = false;
}

TEST_F(ObjectTest, TheAuthoredFlagsOfASceneDecideWhatIsCreated) {
    whenTold = [](const std::string& told) {
        // Acts while the scene is being created, before the section has had its turn. The section
        // is still told "+", because it is authored as active, but neither "on" nor "start" until
        // it is switched on.
        if (told == "root+") Object::FindActive("Section")->SetActive(false);
    };
    Scenes::Load("test/Town");
    EXPECT_EQ(Frame(), "root+ rooton section+ ");
    // The scene came in at the end of the frame before, so its first start and frame callbacks are
    // here.
    EXPECT_EQ(Frame(), "rootstart rootframe rootlate ");
    story.clear();
    Object::Roots()[2]->SetActive(true);
    EXPECT_EQ(story, "sectionon ");
    EXPECT_EQ(Frame(), "sectionstart rootframe sectionframe rootlate sectionlate ");
}

TEST_F(ObjectTest, ASceneEndsWholeBeforeTheNextAndSurvivorsStay) {
    Scenes::Load("test/Town");
    Frame();
    const Ref<Hub> hub = Hub::Instance;
    EXPECT_TRUE(hub);
    // Changing the scene has to undo this, which the check of the pause below shows.
    Clock::SetPause(0);
    whenTold = [](const std::string& told) {
        // An object that is made while the old scene ends belongs to that scene. It has to be gone
        // before "root+" of the next.
        if (told == "root-") Add(Object::Create("ghost"), "ghost");
    };
    Scenes::Load("test/Town");
    Frame();
    EXPECT_TRUE(story.ends_with("sectionoff section- ghostoff ghost- root+ rooton section+ sectionon "))
        << story;
    EXPECT_EQ(Clock::Pause(), 1);
    EXPECT_EQ(Hub::Instance, hub);
    Frame();
    EXPECT_EQ(Object::Roots().size(), 3u);  // the second hub is gone

    // The hub is destroyed just before the next scene is loaded. The hub of that scene replaces it.
    Destroy(hub->Host());
    Scenes::Load("test/Town");
    Frame();
    EXPECT_FALSE(hub);
    EXPECT_TRUE(Hub::Instance);
}

TEST_F(ObjectTest, ASceneReadInTheBackgroundWaitsForItsActivation) {
    Asset::Read = 0;
    const auto loading = Scenes::LoadInBackground("test/Town");
    // However many frames pass, the scene waits at 0.9 and creates nothing until it is activated.
    for (int i = 0; i < 3; ++i) Frame();
    EXPECT_EQ(loading->Progress(), 0.9f);
    EXPECT_TRUE(Object::Roots().empty());
    EXPECT_EQ(Asset::Read, 1);
    loading->Activate();
    Frame();
    EXPECT_TRUE(loading->IsDone());
    // Activation uses the asset that was read in the background and does not read it a second
    // time.
    EXPECT_EQ(Asset::Read, 1);
    EXPECT_EQ(story, "root+ rooton section+ sectionon ");
}

// ---- routines ---------------------------------------------------------------------------------------------

Routine Steps(std::string word, int count) {
    // With a count of 2 this takes three steps: "r0", "r1" and "rend".
    for (int i = 0; i < count; ++i) {
        story += word + std::to_string(i) + " ";
        co_await NextFrame();
    }
    story += word + "end ";
}

TEST_F(ObjectTest, ObjectsThatARoutineMakesStartBeforeTheFrameIsDrawn) {
    struct Maker {
        static Routine Make() {
            co_await NextFrame();
            Add(Object::Create("hit"), "hit");
        }
    };
    StartRoutine(Maker::Make());
    // Routines run after the frame callbacks, so the new object gets "start" and "late" now but
    // its first "frame" only in the next one.
    EXPECT_EQ(Frame(), "hit+ hiton hitstart hitlate ");
    EXPECT_EQ(Frame(), "hitframe hitlate ");
}

Routine WaitsFor(RoutineHandle other) {
    co_await other;
    story += "after ";
}

TEST_F(ObjectTest, ARoutineStepsAtOnceAndThenOnceAFrame) {
    // The first step runs inside StartRoutine(), up to the first wait.
    RoutineHandle steps = StartRoutine(Steps("r", 2));
    EXPECT_EQ(story, "r0 ");
    StartRoutine(WaitsFor(steps));
    EXPECT_EQ(Frame(), "r1 ");
    EXPECT_TRUE(steps.IsRunning());
    // The waiting routine goes on in the same frame in which the other one ends.
    EXPECT_EQ(Frame(), "rend after ");
    EXPECT_FALSE(steps.IsRunning());
}

TEST_F(ObjectTest, HowARoutineIsStartedDecidesWhetherItEndsWithItsObject) {
    Object& object = Object::Create("a");
    Teller& teller = Add(object, "");
    teller.Then = nullptr;
    // Three ways to start the same routine: bound to the active life of the component's object, to
    // the life of the object, or to nothing.
    teller.StartRoutine(Steps("component", 9));
    StartRoutineFor(object, Steps("life", 9));
    StartRoutine(Steps("free", 9));
    // Switching off just the component does not stop its routine. Switching off the object does,
    // and destroying the object also ends the second. Only the free one reaches "free3".
    teller.SetOn(false);
    Frame();
    EXPECT_EQ(story, "component1 life1 free1 ");
    object.SetActive(false);
    EXPECT_EQ(Frame(), "life2 free2 ");
    Destroy(object);
    EXPECT_EQ(Frame(), "free3 - ");

    Object& off = Object::Create("off");
    off.SetActive(false);
    // An inactive object cannot start a routine through its component: the handle is not running
    // and the log says so.
    EXPECT_FALSE(Add(off, "").StartRoutine(Steps("refused", 1)).IsRunning());
    EXPECT_TRUE(ExpectedLog::Has("No routine started"));
}

Routine Hurries() {
    story += "now ";
    co_await NextFrame();
    story += "next ";
    // Even a wait of zero seconds lasts until the next frame.
    co_await Seconds(0);
    story += "later ";
}

TEST_F(ObjectTest, EachWaitTakesAFrameAlsoInARoutineStartedInOnStarted) {
    Teller& teller = Add(Object::Create("a"), "");
    teller.Then = [&](const std::string& what) {
        // The routine starts early in the frame, before routines are stepped. Its wait for the
        // next frame must still not end in this one.
        if (what == "start") StartRoutine(Hurries());
    };
    EXPECT_EQ(Frame(), "start now frame late ");
    EXPECT_EQ(Frame(), "frame next late ");
    EXPECT_EQ(Frame(), "frame later late ");
}

// A component that can end while its object goes on.
struct Fire : Component {
    Routine Burn() {
        // Never ends by itself, so if "burn" falls silent, something else has stopped the routine.
        for (;;) {
            co_await NextFrame();
            story += "burn ";
        }
    }
};

TEST_F(ObjectTest, RoutinesAndCallsOfAComponentEndWithIt) {
    const auto glow = [](float) { story += "glow "; };
    const std::pair<const char*, std::function<void(Fire&)>> cases[] = {
        {"burn ", [](Fire& fire) { StartRoutineFor(fire, Steps("burn", 9)); }},
        {"its operation for the object", [](Fire& fire) { StartRoutineFor(fire.Host(), fire.Burn()); }},
        {"its operation for nobody", [](Fire& fire) { StartRoutine(fire.Burn()); }},
        {"a tween", [&](Fire& fire) { Tweens::Value(fire, "glow", 0, 1, 9, glow); }},
    };
    for (const auto& [name, start] : cases) {
        SCOPED_TRACE(name);
        auto& fire = Object::Create("obstacle").Add<Fire>();
        start(fire);
        // There must be words first. Otherwise the silence after the destruction would prove
        // nothing.
        EXPECT_NE(Frame(), "");
        Destroy(fire);
        EXPECT_EQ(Frame(), "");
    }
}

TEST_F(ObjectTest, ADestroyedComponentIsFreedAfterTheTweensOfItsObject) {
    struct Lamp : Component {
        std::vector<float> Lights = std::vector<float>(100);
    };
    Object& object = Object::Create("obstacle");
    auto& lamp = object.Add<Lamp>();
    // The tween belongs to the object but writes into the lamp. The lamp's memory therefore has to
    // outlast the tween, though Get() no longer finds the lamp.
    Tweens::Value(object, "glow", 0, 1, 0.25f, [&lamp](float v) { lamp.Lights[50] = v; });
    Destroy(lamp);
    EXPECT_EQ(object.Get<Lamp>(), nullptr);
    Frame();
    Frame();
    EXPECT_FALSE(object.Components().empty());
    // The tween lasts 0.25 seconds and so ends in this third frame, after which the lamp is freed.
    Frame();
    EXPECT_TRUE(object.Components().empty());
}

TEST_F(ObjectTest, AFaultInARoutineNamesItsOwner) {
    struct Walker : Component {
        Routine Walk() {
            co_await NextFrame();
            Fail("no way");
        }
        Routine Waits() {
            co_await Until([]() -> bool { Fail("no way"); });
        }
    };
    ExpectedLog::AllowExceptions(3);
    auto& walker = Object::Create("move 7").Add<Walker>();
    StartRoutineFor(walker.Host(), walker.Walk());
    // No owner is given here or in the next line, yet the message names the object of the
    // component whose member runs.
    StartRoutine(walker.Walk());
    StartRoutine(walker.Waits());
    Frame();
    EXPECT_EQ(ExpectedLog::Count("no way (in a routine: move 7)"), 3);
}

// Lets its owner tell "free" when the routine that holds it ends.
struct Occupied {
    Teller& Owner;
    // Uses the owner while the routine's variables are destroyed, so the owner must still be in
    // memory then.
    ~Occupied() { Owner.Tell("free"); }
};

Routine Occupies(Teller* owner) {
    const Occupied occupied{*owner};
    co_await Seconds(9);
}

TEST_F(ObjectTest, ARoutineDestroysItsLocalVariablesBeforeItsOwnerIsFreed) {
    Object& object = Object::Create("a");
    Teller& teller = Add(object, "a");
    Frame();
    teller.StartRoutine(Occupies(&teller));
    teller.Then = [&](const std::string& what) {
        if (what == "late") Destroy(object);
    };
    // "afree" comes after "a-": the routine is taken down once the component has been told of its
    // end, but before its memory is freed.
    EXPECT_EQ(Frame(), "aframe alate aoff a- afree ");
}

Routine Waits() {
    co_await Seconds(0.25);
    story += "game ";
    co_await RealSeconds(0.25);
    story += "real ";
    bool ready = false;
    // Returns false at the first check and true at the second. The flag lives in the routine and
    // stays valid during the wait.
    auto condition = [&ready] { return std::exchange(ready, true); };
    co_await Until(condition);
    story += "condition ";
    co_await FrameDrawn();
    story += "drawn ";
    Fail("thrown in a routine");
}

TEST_F(ObjectTest, RoutinesWaitInGameTimeRealTimeAndForConditions) {
    ExpectedLog::AllowExceptions(1);
    RoutineHandle waits = StartRoutine(Waits());
    Frame(0.2);
    Clock::SetPause(0);
    // Only 0.2 of the 0.25 seconds have passed in game time, and paused frames add none. The next
    // 0.1 without pause completes the wait.
    Frame(1);
    EXPECT_EQ(story, "");
    Clock::SetPause(1);
    EXPECT_EQ(Frame(0.1), "game ");
    Clock::SetPause(0);
    // Real time runs on during the pause, so 0.3 seconds are enough here.
    EXPECT_EQ(Frame(0.3), "real ");
    Frame();
    // The condition holds at this second check, and the wait for drawing ends within the same
    // frame.
    EXPECT_EQ(Frame(), "condition drawn ");
    EXPECT_FALSE(waits.IsRunning());
}

Routine StopsItself(std::shared_ptr<RoutineHandle> own) {
    co_await NextFrame();
    // Stopping does not cut off the step that is running: "last" is still said, and the routine
    // ends at the next wait. The handle is shared because it is filled only after the routine has
    // started.
    own->Stop();
    story += "last ";
    co_await NextFrame();
    story += "never ";
}

TEST_F(ObjectTest, ARoutineMayStopItself) {
    auto own = std::make_shared<RoutineHandle>();
    *own = StartRoutine(StopsItself(own));
    Frame();
    EXPECT_EQ(story, "last ");
    EXPECT_EQ(Frame(), "");
}

// A routine that takes a parameter by reference does not compile: the reference would dangle after the first
// step. The first parameter may be a reference to an object or a component, because a member function gets
// its `this` that way.
static_assert(detail::ByValue<> && detail::ByValue<Fire&, std::string, Object*>);
static_assert(!detail::ByValue<const std::string&> && !detail::ByValue<Fire&, int&>);

// ---- events, tweens ---------------------------------------------------------------------------------------

TEST_F(ObjectTest, EventsReachDisabledObjectsButNoDestroyedOnes) {
    Event<int> event;
    Object& a = Object::Create("a");
    Object& b = Object::Create("b");
    Object& c = Object::Create("c");
    Teller &first = Add(a, ""), &second = Add(b, ""), &third = Add(c, "");
    std::string heard;
    ExpectedLog::AllowExceptions(2);
    // Throws in both raises, and the handlers after it are still called each time.
    event.Add([](int) { Fail("broken"); });
    event.Add(&first, [&](int n) {
        heard += "a" + std::to_string(n);
        Destroy(b);
        event.Remove(&first);
        // Added during a raise, this handler has to wait for the next one. It then stands last, so
        // its word comes after "c2".
        event.Add(&first, [&](int) { heard += "late"; });
    });
    event.Add(&second, [&](int) { heard += "b"; });
    event.Add(&third, [&](int n) { heard += "c" + std::to_string(n); });
    c.SetActive(false);
    event.Raise(1);
    EXPECT_EQ(heard, "a1c1");
    event.Raise(2);
    EXPECT_EQ(heard, "a1c1c2late");
}

TEST_F(ObjectTest, AHandlerThatIsAddedAgainDuringARaiseIsCalledOnce) {
    Event<> event;
    Object& a = Object::Create("a");
    Teller &first = Add(a, ""), &second = Add(a, ""), &third = Add(a, "");
    std::string heard;
    const auto listen = [&] { event.Add(&second, [&] { heard += "b"; }); };
    event.Add(&first, [&] {
        // The second handler is removed and added again before its turn and must be called once,
        // not twice or never. The third is removed before its turn and stays silent.
        event.Remove(&second);
        listen();
        event.Remove(&third);
    });
    listen();
    event.Add(&third, [&] { heard += "c"; });
    event.Raise();
    EXPECT_EQ(heard, "b");
}

TEST_F(ObjectTest, AnEventThatEndsInItsOwnRaiseStillReachesAll) {
    struct Record {
        Event<int> Changed{};
    };
    auto record = std::make_unique<Record>();
    // Destroys the record, and with it the event that is being raised. The next handler must still
    // get its value.
    record->Changed.Add([&](int) { record.reset(); });
    record->Changed.Add([](int n) { story += "left " + std::to_string(n); });
    record->Changed.Raise(3);
    EXPECT_EQ(story, "left 3");
}

TEST_F(ObjectTest, ATweenStoppedInItsLastStepDoesNotCallDone) {
    Object& object = Object::Create("a");
    const auto step = [&](float v) {
        // The last step gives exactly 1. Stopping there has to hold back Done, although the tween
        // has run its full time.
        if (v == 1) Tweens::Stop(object);
    };
    Tweens::Value(object, "alpha", 0, 1, 0.1f, step, {.Done = [] { story += "done "; }});
    EXPECT_EQ(Frame() + Frame(), "");
}

TEST_F(ObjectTest, TweensEndOnTheirTargetAndTheNewerReplacesTheOlder) {
    Object& object = Object::Create("a");
    float value = 0;
    int ends = 0;
    const auto step = [&](float v) { value = v; };
    Tweens::Value(object, "alpha", 0, 1, 0.25f, step, {.Done = [&] { ++ends; }});
    // The same object and name replace the tween above, whose Done is never called: ends becomes
    // 10, not 11. Switching the object off does not hold up the newer one.
    Tweens::Value(object, "alpha", 5, 0.3f, 0.25f, step,
                  {.Curve = Ease::CubicInOut, .Done = [&] { ends += 10; }});
    object.SetActive(false);
    for (int i = 0; i < 4; ++i) Frame();
    // Compared exactly: the last step must give the target itself, without rounding errors from
    // the way there.
    EXPECT_EQ(value, 0.3f);
    EXPECT_EQ(ends, 10);
}

}  // namespace
