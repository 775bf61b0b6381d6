/*
 * Tests the elements that stop the action queue for the player: questions, speech and text boxes.
 * The two twins below keep the callbacks they are given instead of answering, so a test decides
 * when a tap or an answer comes. Begin starts the elements, Wait and Frames let time pass, and
 * Shown hands out the lines told since it was last asked. An answer sends a request through
 * Connector, and Answer plays the server's reply, after which the queue goes on or the question is
 * asked again.
 */
#include "ActionTest.h"
#include "battle/scene/level/GameMapObjectTag.h"
#include "engine/input/Input.h"

namespace {

// Questions that wait until the test answers.
struct OpenQuestion : Twins::Story {
    // Empty while no question is open. Tests wait for it to be filled, and HideDialogue empties it
    // again.
    Choice Chosen{};
    // Unlike the methods of Twins::Story, this does not hand the question on to BattleStory, so
    // nothing answers it until a test calls Chosen.
    void Ask(const std::string& what, Choice chosen) {
        Twins::Tell(what);
        Chosen = std::move(chosen);
    }
    void ShowDialogue(const std::string& lastText, const engine::Json&, int32_t forced,
                      Choice chosen) override {
        Ask(fmt::format("{} {}", lastText, forced), std::move(chosen));
    }
    void ShowDialogueInitiate(const engine::Json&, Choice chosen) override {
        Ask("whom?", std::move(chosen));
    }
    void ShowDialogueNextLevel(const engine::Json&, Choice chosen) override {
        Ask("where?", std::move(chosen));
    }
    void HideDialogue() override { Chosen = nullptr; }
};
struct OpenPanel : Twins::Panel {
    Callback Tapped{};
    int32_t ModalEnable(Callback tapped, float) override {
        Tapped = std::move(tapped);
        return 1;
    }
    void Tap() {
        // The callback is taken out before it runs, since it may lead to ModalEnable, which stores
        // the next one; clearing Tapped afterwards would lose that. A second tap with nothing new
        // to wait for does nothing.
        if (const Callback tapped = std::exchange(Tapped, nullptr)) tapped();
    }
    void ShowSelectForTalk(GameHero& hero) override { Twins::Tell(hero.Name + ":"); }
    void ShowSelectForTalk(const std::string& name, HeroClass, const std::string&) override {
        Twins::Tell(name + ":");
    }
    void HideSelectPanel() override { Twins::Tell("nobody speaks"); }
};

}  // namespace

class StoryActionsTest : public ActionTest {
  protected:
    // The request that an answer sends; empty if it sends none.
    std::string Choose(const BattleStory::Choice& tap, int32_t option) {
        // Sent may already hold older requests, so only a growing count shows that this tap has
        // sent one. It must do so at once, as no frame runs in between.
        const size_t before = Connector->Sent.size();
        tap(option);
        if (Connector->Sent.size() == before) return "";
        const auto& values = Connector->Sent.back()->QueryValues();
        // Option 2 of block 7 gives "nd 7 2", for an ni element too.
        return fmt::format("{} {} {}", values.Get("A0t"), values.Get("A0blockid"), values.Get("A0oc"));
    }

    // The constructors of the twins register them, so declaring these members is enough.
    OpenQuestion Question{};
    OpenPanel Screen{};
};

TEST_F(StoryActionsTest, AQuestionIsAskedUntilTheAnswerOrItsTimeLimit) {
    struct Case {
        std::string Element{}, Asked{};
    };
    // The elements below lack their braces and end in a comma, so that these options, and later a
    // time limit, can be joined to them.
    const std::string options = R"("bid":7,"opt":[{"id":1,"t":"Yes"},{"id":2,"t":"No"}])";
    for (const auto& [element, asked] :
         {Case{R"("t":"nd","lt":"Well?","sc":2,)", "Well? 2\n"},
          Case{R"("t":"nd","lt":"Well?",)", "Well? -1\n"}, Case{R"("t":"nd","gui":"lvl",)", "where?\n"},
          Case{R"("t":"ni",)", "whom?\n"}}) {
        SCOPED_TRACE(element);
        Begin("{" + element + options + "}");
        Wait([&] { return !!Question.Chosen; });
        EXPECT_EQ(Shown(), asked);
        // A copy, as Question.Chosen may be emptied or replaced while the test still taps the old
        // callback.
        const BattleStory::Choice tap = Question.Chosen;
        EXPECT_EQ(Choose(tap, 2), "nd 7 2");
        EXPECT_EQ(Choose(tap, 1), "") << "a second tap in one frame";
        // A refused answer opens the question again: the failure is told, then the same text as
        // before, and the new callback can send once more.
        Answer(R"({"error":"7","errorShow":1})");
        EXPECT_EQ(Shown(), "failed: Combat Action Failed\n" + asked);
        EXPECT_EQ(Choose(Question.Chosen, 1), "nd 7 1");
        Answer(R"({"actions":[]})");
        EXPECT_FALSE(Board->PerformingActions());

        // With dtn 1 and no answer, the action has to end by itself and take the question back.
        // The copy kept in late must then send nothing.
        Begin("{" + element + options + R"(,"dtn":1})");
        Wait([&] { return !!Question.Chosen; });
        const BattleStory::Choice late = Question.Chosen;
        Wait([&] { return !Board->PerformingActions(); });
        EXPECT_FALSE(Question.Chosen) << "nobody waits for the answer any more";
        EXPECT_EQ(Choose(late, 1), "");
        // Drops the lines of this round, so that the next element starts with an empty record.
        Shown();
    }
    EXPECT_LT(Play(R"({"t":"nd","bid":7},{"t":"ni","bid":7})"), 1) << "nothing to choose from";
}

TEST_F(StoryActionsTest, TheHeroWhoAsksIsShownUntilTheAnswer) {
    Begin(R"({"t":"nd","bid":7,"lt":"Well?","asks":{"hid":1},"opt":[{"id":1,"t":"Yes"}]},{"t":"x"})");
    EXPECT_EQ(Shown(), "Well? -1\nAldwen:\n");
    Choose(Question.Chosen, 1);
    Answer(R"({"actions":[]})");
    Wait([&] { return !Board->PerformingActions(); });
    EXPECT_EQ(Shown(), "nobody speaks\n");
}

TEST_F(StoryActionsTest, AnAnswerWithAPriceShowsThePlayersMoney) {
    const auto shows = [&](const std::string& text) {
        // One priced option is enough, here the second, but the price must stand in brackets:
        // "(40G)" counts and "40G" does not.
        return Read(R"({"t":"nd","opt":[{"id":1},{"id":2,"t":")" + text + R"("}]})")[0]
            ->ShowCampaignCurrency();
    };
    EXPECT_TRUE(shows("Forty coins. (40G)"));
    EXPECT_FALSE(shows("Forty coins. 40G"));
}

TEST_F(StoryActionsTest, TheSpeakerIsShownWhileHeTalks) {
    engine::Object::Create("Window", &Board->Block({5, 5}).Host()).Add<GameMapObjectTag>().Label = "speech";
    // In this raw string \\n is an escaped backslash and an n, so the parsed text holds these two
    // characters. The bubble must show them as a line break.
    Begin(R"({"t":"nt","hid":1,"txt":"Cold.\\nWet."},{"t":"nt","hid":99,"txt":"I am not here."},
             {"t":"nt","pos":"5,5","txt":"Creak.","d":{"n":"The Mill","c":"m"}},{"t":"x"})");
    EXPECT_EQ(Shown(), "Aldwen:\nsays Cold.\nWet.\n");
    // One tap leads from Aldwen straight to The Mill: there is no hero 99, so his text is passed
    // over without a tap of its own.
    Screen.Tap();
    Frames(3);
    EXPECT_EQ(Shown(), "The Mill:\nsays Creak.\n");
    // The space key has to work like a tap.
    engine::Input::Feed({.What = engine::InputEvent::Kind::KeyDown, .Key = engine::Key::Space});
    Frames(2);
    EXPECT_EQ(Shown(), "nobody speaks\n");
    Wait([&] { return !Board->PerformingActions(); });
}

TEST_F(StoryActionsTest, TheNextTextAppearsByItselfOrAtATap) {
    Begin(R"({"t":"nb","txt":["One","Two","Three"]})");
    EXPECT_EQ(Shown(), "nobody speaks\nbox One\n");
    // The second text must not be there after 14 frames, but must be after 16.
    Frames(14);
    EXPECT_EQ(Shown(), "");
    Frames(2);
    EXPECT_EQ(Shown(), "box Two\n");
    Frames(16);
    EXPECT_EQ(Shown(), "box Three\n");
    Screen.Tap();
    EXPECT_TRUE(Board->PerformingActions()) << "the tap was meant for the text before";
    Frames(4);
    Screen.Tap();
    EXPECT_FALSE(Board->PerformingActions());

    // Here the second text comes by a tap and not by itself, so the next tap counts at once,
    // without the few frames that the third text above needed.
    Begin(R"({"t":"nb","txt":["One","Two"]})");
    Screen.Tap();
    EXPECT_EQ(Shown(), "nobody speaks\nbox One\nbox Two\n");
    Screen.Tap();
    EXPECT_FALSE(Board->PerformingActions());
    EXPECT_LT(Play(R"({"t":"nb"})"), 1);
}
