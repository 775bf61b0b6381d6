/*
 * Plays small controllers, written as markup in the tests, and checks the values, notices and
 * calls that an animator produces. SetUp gives Panel a controller whose states Show and Hide are
 * reached by triggers from any state and fall back to Rest when their clips end. Notices and the
 * called operation append to the shared string told, which Told returns and empties. The tests set
 * a parameter, run frames of known length and compare both the text and the animated values.
 */
#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Graphic.h"
#include "support/ExpectedLog.h"
#include "support/UiTest.h"

namespace {

using namespace engine;

std::string told;

// Writes down when a state begins and ends, and can interfere from within OnExit. The controller
// creates notices from their names in markup, so the tests steer this one through static flags.
struct TellTale : StateNotice {
    void OnEnter(Animator& animator) override { told += "enter:" + animator.Host().Name() + " "; }
    void OnExit(Animator& animator) override {
        told += "exit ";
        if (HidesOnExit) animator.Host().SetActive(false);
        // The flag is cleared before Play, so a later exit does not start Show once more.
        if (std::exchange(ReplaysOnExit, false)) animator.Play("Show");
    }
    static inline bool HidesOnExit = false, ReplaysOnExit = false;
};
STATE_NOTICE(TellTale);

// Receives the value that the markup gives in brackets after the notice's name.
struct Whisper : StateNotice {
    void OnExitWith(Animator&, const std::string& value) override { told += value; }
};
STATE_NOTICE(Whisper);

struct Caller : Component {
    void Slide(const std::string& word) { told += "slide:" + word + " "; }
};
AUTHORED(Caller, Component, Slide);

// Counts how often the animator writes to its fields, which the value of Light alone would not
// show.
struct Lamp : Component {
    float Light = 0;
    int Written = 0;
    void OnFieldsWritten() override { ++Written; }
};
AUTHORED(Lamp, Component, Light);

class AnimatorTest : public UiTest {
  protected:
    void SetUp() override {
        UiTest::SetUp();
        told.clear();
        // Static, so it would otherwise carry over from the test that sets it; ReplaysOnExit
        // clears itself when it is used.
        TellTale::HidesOnExit = false;
        Object& canvas = Load(
            R"xml(<widget name="Panel"><CanvasGroup/><Caller/><Animator/><widget name="Glow" size="10 10"/></widget>)xml");
        Panel = canvas.Find("Panel");
        Player = Panel->Get<Animator>();
        Player->SetController(Controller::Read(ParseNode(R"xml(<controller>
            <parameter name="Show" kind="trigger"/><parameter name="Hide" kind="trigger"/>
            <parameter name="Pace" kind="float" value="1"/>
            <clip name="Show"><track value="CanvasGroup.Alpha" keys="0 0, 0.1 1" ease="linear"/>
                <track part="Glow" value="pos.x" keys="0 100, 0.1 0" ease="linear"/><call at="0.05" operation="Slide" value="in"/></clip>
            <clip name="Hide"><track value="CanvasGroup.Alpha" keys="0 1, 0.1 0"/></clip>
            <layer><state name="Rest"/>
                <state name="Show" clip="Show" speedBy="Pace" tells="TellTale"><to state="Rest" when="end"/></state>
                <state name="Hide" clip="Hide" tells="Whisper(doors/creak)"><to state="Rest" when="end"/></state>
                <any><to state="Show" when="Show"/><to state="Hide" when="Hide"/></any></layer></controller>)xml",
                                                         "screen.xml")));
    }
    // Empties the record as it reads it, so each check sees just what happened since the one
    // before.
    static std::string Told() { return std::exchange(told, {}); }
    float Alpha() const { return Panel->Get<CanvasGroup>()->Alpha(); }

    Object* Panel = nullptr;
    Animator* Player = nullptr;
};

TEST_F(AnimatorTest, AStateMovesItsValuesCallsItsOperationsAndEndsOnce) {
    Player->SetTrigger("Show");
    Frame(0.04);
    EXPECT_EQ(Told(), "enter:Panel ");
    // The frame that enters a state shows it at time 0; its 0.04 s do not count towards the clip.
    EXPECT_EQ(Alpha(), 0);
    Frame(0.04);
    EXPECT_FLOAT_EQ(Alpha(), 0.4f);
    // At 0.04 s of 0.1 s the part has covered 0.4 of the way from 100 to 0, which leaves 60.
    EXPECT_FLOAT_EQ(Panel->Find("Glow")->Rect()->AnchoredPosition().x, 60);
    Frame(0.04);
    // The clip is now at 0.08 s and has passed the call at 0.05 s. The next frame takes it to 0.12
    // s, beyond its end, and the final value 1 stays.
    EXPECT_EQ(Told(), "slide:in ");
    Frame(0.04);
    EXPECT_EQ(Told(), "exit ");
    EXPECT_EQ(Alpha(), 1);
    EXPECT_TRUE(Player->IsIn("Rest"));
    Frames(10);
    EXPECT_EQ(Told(), "");
}

TEST_F(AnimatorTest, AClipWritesOnlyWhatChanges) {
    Lamp& lamp = Panel->Add<Lamp>();
    Player->SetController(Controller::Read(ParseNode(R"xml(<controller>
        <clip name="Flash" loop="true"><track value="Lamp.Light" keys="0 1, 0.5 1, 1 0"/></clip>
        <layer><state name="Flash" clip="Flash"/></layer></controller>)xml",
                                                     "lamp.xml")));
    Frames(10);
    // The track stays at 1 for its first half second, so one write is enough for these ten frames.
    EXPECT_EQ(lamp.Written, 1);
    lamp.Light = 0.5f;  // other code changes the value
    Frame();
    // The animator must compare with the field as it is now, not with the value it wrote last, or
    // the change would remain.
    EXPECT_EQ(lamp.Light, 1);
    Frames(20);
    EXPECT_GT(lamp.Written, 5);
}

TEST_F(AnimatorTest, APartThatReplacesAnotherMovesLikeIt) {
    Player->SetTrigger("Show");
    Frame(0.04);
    Destroy(*Panel->Find("Glow"));
    Frame(0.04);
    // The track has to find its part by name again. The clip is at 0.04 s, and the next frame
    // brings it to 0.05 s, halfway from 100 to 0.
    const Object& glow = Object::Create("Glow", Panel, true);
    Frame(0.01);
    EXPECT_FLOAT_EQ(glow.Rect()->AnchoredPosition().x, 50);
}

TEST_F(AnimatorTest, OnExitComesWhenATriggerEndsAStateButNotWhenTheObjectIsDisabled) {
    Player->SetTrigger("Show");
    Frames(2);
    Player->SetTrigger("Hide");
    Frame();
    // Hide has begun too, but its notice writes at the exit alone, so nothing of it appears yet.
    EXPECT_EQ(Told(), "enter:Panel exit ");
    Player->SetTrigger("Show");
    Frames(2);
    // Drops what the change from Hide back to Show has written, so the check below sees the
    // disabling alone.
    Told();
    Panel->SetActive(false);
    Panel->SetActive(true);
    Frame();
    EXPECT_EQ(Told(), "");
    EXPECT_TRUE(Player->IsIn("Rest"));

    Player->KeepState = true;
    // Pace multiplies the speed of Show. At 0 the clip never reaches its end, so ten frames cannot
    // lead back to Rest.
    Player->SetFloat("Pace", 0);
    Player->SetTrigger("Show");
    Frames(10);
    Panel->SetActive(false);
    Panel->SetActive(true);
    EXPECT_TRUE(Player->IsIn("Show"));
}

TEST_F(AnimatorTest, OnlyATriggerRestartsTheStateThatIsPlaying) {
    for (const std::string kind : {"bool", "trigger"}) {
        Player->SetController(Controller::Read(ParseNode(R"xml(<controller>
            <parameter name="Go" kind=")xml" + kind + R"xml("/>
            <clip name="Go"><track part="Glow" value="pos.x" keys="0 0, 0.1 50" ease="linear"/></clip>
            <layer><state name="Rest"/><state name="Go" clip="Go" tells="TellTale"/>
                <any><to state="Go" when="Go"/></any></layer></controller>)xml",
                                                         "again.xml")));
        Player->SetBool("Go", true);
        Frames(10);
        EXPECT_EQ(Told(), "enter:Panel ") << kind;
        EXPECT_EQ(Panel->Find("Glow")->Rect()->AnchoredPosition().x, 50) << kind;
        Player->SetBool("Go", true);
        Frame();
        // A bool that is still true keeps its condition fulfilled, and must not restart Go in each
        // frame. Setting the trigger again ends the state and enters it anew.
        EXPECT_EQ(Told(), kind == "bool" ? "" : "exit enter:Panel ");
    }
}

TEST_F(AnimatorTest, AStateGivesItsNoticeAValue) {
    Player->SetTrigger("Hide");
    Frames(20);
    EXPECT_EQ(Told(), "doors/creak");
}

TEST_F(AnimatorTest, ANoticeMayPlayAnotherStateInPlaceOfTheNext) {
    Player->SetTrigger("Show");
    Frames(2);
    // Set after Show has begun, so the exit caused by Hide is the one that replays it. Hide is
    // dropped before it starts, and its doors/creak must not appear.
    TellTale::ReplaysOnExit = true;
    Player->SetTrigger("Hide");
    Frame();
    EXPECT_TRUE(Player->IsIn("Show"));
    EXPECT_EQ(Told(), "enter:Panel exit enter:Panel ") << "what never began does not end";
}

TEST_F(AnimatorTest, ANoticeMaySwitchOffItsOwnObject) {
    // The object goes inactive in the middle of its own animator's update, when Show reaches its
    // end.
    TellTale::HidesOnExit = true;
    Player->SetTrigger("Show");
    Frames(20);
    EXPECT_FALSE(Panel->IsActive());
    // A trigger the controller does not declare is ignored and reads as 0, also on an inactive
    // object.
    Player->SetTrigger("Nonsense");
    EXPECT_EQ(Player->Get("Nonsense"), 0);
}

TEST_F(AnimatorTest, IdleAnimationsStopWithoutInput) {
    Player->SetController(Controller::Read(ParseNode(R"xml(<controller>
        <clip name="Sway" loop="true"><track part="Glow" value="pos.x" keys="0 0, 3 10, 7 0"/></clip>
        <layer><state name="Sway" clip="Sway" idles="true"/></layer></controller>)xml",
                                                     "test.xml")));
    // Tells whether the part changes its place within five frames; the clip loops, so it would
    // otherwise go on moving for good.
    const auto moves = [this] {
        const float before = Panel->Find("Glow")->Rect()->AnchoredPosition().x;
        Frames(5);
        return Panel->Find("Glow")->Rect()->AnchoredPosition().x != before;
    };
    Tap({10, 10});
    // 80 frames of 0.1 s are 8 s after the tap, and the state still moves. Another 40 take it past
    // 12 s, by which time it must stand still until the next tap.
    Frames(80, 0.1);
    EXPECT_TRUE(moves());
    Frames(40, 0.1);
    EXPECT_FALSE(moves());
    Tap({10, 10});
    EXPECT_TRUE(moves());
}

TEST_F(AnimatorTest, AConditionNamesAParameterOfItsController) {
    // The first condition names a parameter that the controller lacks, the other two name none.
    // Each must fail while the controller is read, not when it plays.
    for (const std::string when : {"Speed > 3", "> 3", "!"})
        EXPECT_THROW(
            Controller::Read(ParseNode("<controller><layer><state name=\"Rest\"><to state=\"Rest\" when=\"" +
                                           when + "\"/></state></layer></controller>",
                                       "test.xml")),
            AuthoredError)
            << when;
}

}  // namespace
