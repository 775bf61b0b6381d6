/*
 * Checks the dialogues of a story: the box with a question, the one that leads to the next level,
 * and the bubbles that mark whom to talk to. Options go in as JSON through BattleStory, and the
 * chosen ID comes back through a callback that appends it to Chosen. Shown turns the answers of a
 * box into a short string, so one comparison covers their order and their state.
 */
#include "battle/board/BattleStory.h"
#include "cards/hand/GUICardListPlayerHand.h"
#include "engine/scene/Camera.h"
#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "gui/elements/UIFader.h"
#include "screens/battle/PanelTest.h"
#include "screens/battle/story/DialogueInitiateInterface.h"
#include "screens/battle/story/DialogueInterface.h"
#include "screens/battle/story/DialogueNextLevelInterface.h"
#include "state/campaign/ServerCampaign.h"

namespace {

class DialogueTest : public PanelTest {
  protected:
    void SetUp() override {
        PanelTest::SetUp();
        Show();
        engine::Object::Create("Eye").Add<engine::Camera>().IsMain = true;
    }
    static BattleStory& Story() { return BattleStory::Instance(); }
    // Appends instead of replacing, so a second call for the same question would show up as one ID
    // too many.
    BattleStory::Choice Writes() {
        return [this](int32_t option) { Chosen += std::to_string(option) + " "; };
    }
    static std::vector<DialogueChoice*> Answers(const DialogueBaseInterface& box) {
        return box.Host().GetAllBelow<DialogueChoice>();
    }
    // The IDs of the answers: "1 " can be chosen, "2! " cannot, "3- " is struck out.
    static std::string Shown(const DialogueBaseInterface& box) {
        std::string shown;
        // Being struck out is looked at first, since such an answer may be closed as well, and "-
        // " then hides the "! ".
        for (const DialogueChoice* answer : Answers(box))
            shown += std::to_string(answer->OptionID) + (answer->RedLine->IsActive()       ? "- "
                                                         : !answer->Button->Interactable() ? "! "
                                                                                           : " ");
        return shown;
    }
    std::string Chosen{};
};

TEST_F(DialogueTest, OnlyTheFirstAnswerCountsAlsoWhenAQuestionIsAskedAgain) {
    const auto options = engine::Json::Parse(R"([{"id":1,"t":"Pay"},{"id":2,"t":"Row","s":1}])");
    const DialogueInterface& box = *DialogueInterface::Instance;
    // The second round asks the same question again and expects "2 2 ": the first answer must not
    // block the next question.
    for (const char* chosen : {"2 ", "2 2 "}) {
        Story().ShowDialogue("Forty coins.", options, -1, Writes());
        EXPECT_EQ(Text(box.LastTextLabel), "\"Forty coins.\"");
        // The answers appear after the text: none after 0.05 seconds, both after 0.45.
        Frames(1, 0.05);
        EXPECT_EQ(Shown(box), "");
        Frames(8, 0.05);
        EXPECT_EQ(Shown(box), "1 2 ");
        EXPECT_EQ(box.ChoiceContainer->Opacity(), 1);
        const engine::Ref<engine::Object> answer = Answers(box)[1]->Host();
        Tap(*answer);
        EXPECT_EQ(Chosen, chosen) << "in the frame that gets the release";
        // Calls the method itself, as the closed box can't be tapped any more. The question has
        // its answer, so this one is dropped.
        DialogueInterface::Instance->ClickOption(1);
        EXPECT_EQ(Chosen, chosen) << "once";
        EXPECT_FALSE(box.Host().IsActive());
    }
    // An empty text gets no quotation marks either.
    Story().ShowDialogue("", options, -1, Writes());
    EXPECT_EQ(Text(box.LastTextLabel), "");
    Story().HideDialogue();
    Frames(10, 0.05);
    DialogueInterface::Instance->ClickOption(1);
    EXPECT_EQ(Chosen, "2 2 ") << "the question was over";
}

TEST_F(DialogueTest, HidesThePlayersCardsWhileItIsShown) {
    const auto hand = [&] { return ThePanel->PlayerCardList->Host().Get<engine::CanvasGroup>()->Alpha(); };
    Story().ShowDialogue("Well?", engine::Json::Parse(R"([{"id":1,"t":"Pay"}])"), -1, {});
    EXPECT_EQ(hand(), 0);
    Story().HideDialogue();
    EXPECT_EQ(hand(), 1);
}

TEST_F(DialogueTest, AnAnswerIsOpenIfThePlayerMeetsItsConditions) {
    // The cases below count on a balance of 150 gold and no gems.
    Campaign->ModifyCurrency(MoneyType::Gold, 150);
    struct Case {
        const char* Condition;
        bool Met;
    };
    // Each condition follows "GLD:>=:0", which is met, so the result hangs on the second one: all
    // of them must hold. Whatever can't be read counts as not met, be it an unknown operator, a
    // word for the number, a missing number or card ID, a fourth part, an unknown name or nothing
    // at all.
    for (const Case& one : {Case{"GLD:>=:100", true}, Case{"GLD:==:150", true}, Case{"GLD:!=:150", false},
                            Case{"GLD:<:150", false}, Case{"GMS:<:5", true}, Case{"GMS:>:0", false},
                            Case{"CRD1203:=:0", true}, Case{"CRD1203:>=:1", false}, Case{"GLD:~:1", false},
                            Case{"GLD:>=:abc", false}, Case{"GLD:>=:", false}, Case{"CRD:=:0", false},
                            Case{"GLD:>=:100:1", false}, Case{"XYZ:>=:0", false}, Case{"", false}})
        EXPECT_EQ(DialogueBaseInterface::ReEvaluateOption(
                      engine::Json::Parse("[\"GLD:>=:0\",\"" + std::string(one.Condition) + "\"]")),
                  one.Met)
            << one.Condition;

    // "d" closes an answer unless it has conditions and they are met. With 150 gold, 1 has none
    // and 3 asks for more than 900, so both are closed, while 4 asks for more than 9 and opens.
    // Answer 2 fails its condition too but has no "d", so it stays open.
    const auto options = engine::Json::Parse(
        R"([{"id":1,"d":1},{"id":2,"ci":["GLD:>:900"]},{"id":3,"d":1,"ci":["GLD:>:900"]},{"id":4,"d":1,"ci":["GLD:>:9"]}])");
    Story().ShowDialogue("", options, -1, {});
    Frames(5, 0.1);
    EXPECT_EQ(Shown(*DialogueInterface::Instance), "1! 2 3! 4 ");
    // The third argument is the answer given before. All others are struck out, even 4, which
    // could be chosen above.
    Story().ShowDialogue("", options, 2, {});
    Frames(5, 0.1);
    EXPECT_EQ(Shown(*DialogueInterface::Instance), "1- 2 3- 4- ") << "answered so before";
}

TEST_F(DialogueTest, TheDefaultAnswerHasAButtonOfItsOwn) {
    Story().ShowDialogueNextLevel(engine::Json::Parse(R"([{"id":-1,"t":"On"},{"id":5,"t":"The mill"}])"),
                                  Writes());
    Frames(5, 0.1);
    // The answer with the ID -1 is missing from the list, because ClickDefault stands for it.
    EXPECT_EQ(Shown(*DialogueNextLevelInterface::Instance), "5 ");
    DialogueNextLevelInterface::Instance->ClickDefault();
    EXPECT_EQ(Chosen, "-1 ");
}

TEST_F(DialogueTest, MarksWhomToTalkToAndWhatToLookAt) {
    AddHero(7, 900, {1, 1});
    const DialogueInitiateInterface& marks = *DialogueInitiateInterface::Instance;
    const auto bubbles = [&] { return marks.Host().GetAllBelow<ButtonBubble>(); };
    // The argument is put inside the array behind the fifth entry, hence the comma it begins with.
    // An empty string leaves the array without an entry for the end.
    const auto show = [&](const std::string& done) {
        Story().ShowDialogueInitiate(
            engine::Json::Parse(
                R"([{"id":1,"hid":7},{"id":2,"hid":7,"s":1},{"id":3,"hid":8},{"id":4,"hid":0},)"
                R"({"id":5,"pos":"900,1"})" +
                done + "]"),
            Writes());
    };
    show(R"(,{"id":6,"x":1,"leads":"Leave"})");
    EXPECT_EQ(Text(marks.DoneLabel), "Leave");
    // Hero 7 is the one added above, and the first two entries name him. The others name hero 8,
    // hero 0 and a position, and get no bubble.
    ASSERT_EQ(bubbles().size(), 2U) << "nobody stands in for who is not there";
    EXPECT_EQ(Text(bubbles()[0]->Text), "?");
    // The green part of the colour serves as brightness; the entry with "s":1 is the darker one.
    const auto light = [&](size_t n) { return bubbles()[n]->Bubble->GetBelow<engine::Image>()->Color().G; };
    EXPECT_GT(light(0), light(1)) << "seen before";
    bubbles()[1]->ClickBubble();
    EXPECT_EQ(Chosen, "2 ");
    // One choice clears all bubbles, not just the one that was clicked.
    EXPECT_EQ(bubbles().size(), 0U);
    // The end reports the ID of the entry with "x":1, here 6, or -1 if there is none.
    for (const char* done : {R"(,{"id":6,"x":1})", ""}) {
        show(done);
        DialogueInitiateInterface::Instance->ClickDone();
    }
    EXPECT_EQ(Chosen, "2 6 -1 ");
}

}  // namespace
