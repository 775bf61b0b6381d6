/*
 * Checks how a question to the player is asked, answered and asked again, with a small action in
 * place of a screen. The tests perform that action through the board's queue, call or drop the
 * callback it has stored, and then count the questions or the requests sent. The server's replies
 * are given by hand, so a test decides what happens before them.
 */
#include "ActionTest.h"
#include "battle/actions/choices/PlayerChoice.h"

namespace {

// An action that asks which way to go.
struct Asker : ClientAction {
    PlayerChoice Choice{*this};
    std::function<void(int32_t)> Tapped{};  // kept here, as the screen would keep it
    int Asked = 0;

    void OnPerform(bool) override {
        Choice.Ask(
            [this] {
                ++Asked;
                Tapped = Choice.Heard([this](int32_t way) {
                    Choice.Send({{"t", "nd"}, {"blockid", "7"}, {"oc", std::to_string(way)}});
                });
            },
            {.Banner = "Wrong way"});
    }
};

}  // namespace

class PlayerChoiceTest : public ActionTest {
  protected:
    Asker& Ask(float forced = -1) {
        Asker& asker = ClientAction::CreateAction<Asker>(&Board->Host());
        asker.ValidFromServer = true;
        asker.ForcedCompletion = forced;
        Board->Queue.PerformActions({asker}, {}, false);
        return asker;
    }
    size_t Requests() const { return Connector->Sent.size(); }
    std::string LastAnswer() const { return Connector->Sent.back()->QueryValues().Get("A0oc"); }
};

TEST_F(PlayerChoiceTest, TwoTapsSendOneAnswer) {
    Asker& asker = Ask();
    const size_t before = Requests();
    // Both taps come before the reply. The first one uses up the question, so the request carries
    // way 2 and way 3 is not sent.
    asker.Tapped(2), asker.Tapped(3);
    EXPECT_EQ(Requests(), before + 1);
    EXPECT_EQ(LastAnswer(), "2");
    Answer(R"({"actions":[{"t":"x"}]})");
    EXPECT_EQ(asker.State, ClientAction::PerformState::Completed);
    Wait([&] { return !Board->PerformingActions(); });
}

TEST_F(PlayerChoiceTest, ARefusedAnswerIsAskedForAgain) {
    Asker& asker = Ask();
    asker.Tapped(2);
    Answer(R"({"error":"7","errorShow":1})");
    EXPECT_EQ(Shown(), "failed: Wrong way\n");
    EXPECT_EQ(asker.Asked, 2);
    asker.Tapped(3);
    EXPECT_EQ(LastAnswer(), "3");
}

TEST_F(PlayerChoiceTest, AQuestionWhoseCallbackIsLostIsAskedAgain) {
    Asker& asker = Ask();
    // Frees the handler that Heard returned. With nothing left that could answer, the question is
    // put again within two frames.
    asker.Tapped = nullptr;
    Frames(2);
    EXPECT_EQ(asker.Asked, 2);
    EXPECT_TRUE(asker.Choice.IsOpen());
}

TEST_F(PlayerChoiceTest, AQuestionTakesNoAnswerAfterItsTimeLimit) {
    Asker& asker = Ask(0.5F);
    // This copy outlives the action's own use of it, so a tap can still come after the limit of
    // half a second.
    const auto tapped = asker.Tapped;
    const size_t before = Requests();
    Wait([&] { return !Board->PerformingActions(); });
    tapped(2);
    EXPECT_EQ(Requests(), before);
}
