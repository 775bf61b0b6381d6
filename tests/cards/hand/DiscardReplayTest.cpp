/*
 * Plays replays of discarded cards and checks what the player sees and that the callback at the
 * end runs once. A player's own discards of the running turn leave from the hand; those of others,
 * and of past turns, appear on the display. Most tests pass Count() as the callback and step
 * through frames until `Ends` changes. The rest disturb a replay with taps, a second replay, other
 * animations, a hidden display or the end of the scene, none of which may lose the callback or
 * repeat it.
 */
#include "cards/HandFixture.h"
#include "engine/ui/Label.h"
#include "state/player/GameOptions.h"

#include <random>

namespace {

constexpr int Enemy = 7, Own = -1;  // user IDs; the own one is -1 as nobody is signed in
constexpr int LongEnough = 1500;    // frames

class DiscardReplayTest : public HandFixture {
  protected:
    static GUICardListDiscard& Replay() { return *GUICardListDiscard::Instance; }
    GUICardListDiscard::Callback Count() {
        return [this] { ++Ends; };
    }
    // `count` must not exceed the number of cards in the hand.
    RecordList<ServerCard> First(int count) const { return {Cards.begin(), Cards.begin() + count}; }
    // Stops after LongEnough frames, so a replay that hangs gives a large number and not an
    // endless loop. `Ends` has to be 0 at the call, or the result is 0 at once.
    int FramesToEnd() {
        int frames = 0;
        for (; frames < LongEnough && Ends == 0; ++frames) Pass();
        return frames;
    }
    int Ends = 0;
};

TEST_F(DiscardReplayTest, OwnCardsShatterOutOfTheHandAndLeaveIt) {
    Deal(5);
    Replay().ReplayDiscardedCards({.UserID = Own, .Which = First(2)}, Count());
    Frames(3);
    EXPECT_FALSE(Display->Host().IsActive());
    // The cards are still in the hand while they shatter; they leave it later in the replay.
    EXPECT_EQ(Cards.size(), 5u);
    EXPECT_LT(FramesToEnd(), 150);
    // Dealt cards are numbered from 100, so 100 and 101 have gone.
    EXPECT_EQ(Shown(), "102 103 104 ");
    EXPECT_FALSE(Tapped);
}

TEST_F(DiscardReplayTest, OtherPlayersCardsAndPastTurnsAreShownOnTheDisplay) {
    Deal(3);
    Replay().ReplayDiscardedCards({.UserID = Enemy, .Which = {MakeCard(900)}}, Count());
    EXPECT_EQ(Display->TitleText->Text(), "Enemy discards");
    EXPECT_TRUE(Display->Visible());
    FramesToEnd();
    EXPECT_FALSE(Display->Host().IsActive());
    EXPECT_EQ(Cards.size(), 3u);
    // The same user, but a replay of a past turn: the cards may no longer be in the hand, so the
    // display shows them.
    Replay().ReplayDiscardedCards({.UserID = Own, .Which = First(1), .IsTurnReplay = true}, Count());
    EXPECT_EQ(Display->TitleText->Text(), "You discard");
}

TEST_F(DiscardReplayTest, ATapSpeedsTheReplayUp) {
    const RecordList<ServerCard> cards{MakeCard(1), MakeCard(2), MakeCard(3), MakeCard(4)};
    Replay().ReplayDiscardedCards({.UserID = Enemy, .Which = cards}, Count());
    const int slow = FramesToEnd();
    // Without this FramesToEnd() would return 0 and the comparison would prove nothing.
    Ends = 0;
    Replay().ReplayDiscardedCards({.UserID = Enemy, .Which = cards}, Count());
    Frames(5);
    Tap();
    EXPECT_LT(FramesToEnd(), slow - 50);
}

TEST_F(DiscardReplayTest, OneOfTwoEqualCardsStays) {
    Deal(MakeCard(5));
    Deal(MakeCard(5));
    const GUICard* second = Hand->GetCards()[1];
    // The discard is a third object with the ID 5, so the replay has to find its card by what it
    // is, not by its address, and take just one.
    Replay().ReplayDiscardedCards({.UserID = Own, .Which = {MakeCard(5)}}, Count());
    FramesToEnd();
    ASSERT_EQ(Shown(), "5 ");
    EXPECT_EQ(Hand->GetCards()[0], second);
    // The fading of the card that left must not stay on the one that remains.
    EXPECT_EQ(second->Content->Find("Scaled/Motion")->Get<engine::CanvasGroup>()->Alpha(), 1);
}

TEST_F(DiscardReplayTest, TheManualOptionWaitsForATap) {
    auto& options = engine::Object::Create("Options").Add<GameOptions>();
    options.CardDisplaySpeed = CardDisplaySpeedOption::Manual;
    Deal(1);
    Replay().ReplayDiscardedCards({.UserID = Own, .Which = First(1)}, Count());
    for (int i = 0; i < 300; ++i) Pass();
    // With the manual option time alone does not end a replay.
    EXPECT_EQ(Ends, 0);
    Tap();
    FramesToEnd();
    EXPECT_EQ(Ends, 1);
}

TEST_F(DiscardReplayTest, ASecondReplayEndsTheFirst) {
    Deal(4);
    std::string told;
    // Taken now, as the first replay shortens `Cards` and the index 3 would no longer be valid.
    const CardPointer last = Cards[3];
    Replay().ReplayDiscardedCards({.UserID = Own, .Which = First(2)}, [&] { told += "first " + Shown(); });
    Frames(20);
    Replay().ReplayDiscardedCards({.UserID = Own, .Which = {last}}, [&] { told += "second " + Shown(); });
    // Starting the second replay ends the first on the spot: its cards are out of the hand before
    // its callback runs, and both happen before the call returns.
    EXPECT_EQ(told, "first 102 103 ");
    for (int i = 0; i < 300; ++i) Pass();
    EXPECT_EQ(told, "first 102 103 second 102 ");
}

TEST_F(DiscardReplayTest, AnotherAnimationOfACardDoesNotHoldUpTheReplay) {
    Deal(1);
    Replay().ReplayDiscardedCards({.UserID = Own, .Which = First(1)}, Count());
    for (int i = 0; i < 300 && !Hand->GetCards().empty(); ++i) {
        Pass();
        // Starts another animation on the same widget in the middle of the shattering. A replay
        // that waited for its own animation to finish would hang here.
        if (i % 10 == 0 && !Hand->GetCards().empty()) Hand->GetCards()[0]->CardAnimator->PlayPopIn();
    }
    EXPECT_EQ(Ends, 1);
}

// Some discards are not in the hand, some come twice; taps come at any time, and the display may be hidden.
TEST_F(DiscardReplayTest, EachReplayEndsOnce) {
    // A fixed seed repeats the same rounds in each run, so the number printed on a failure can be
    // looked up again.
    std::mt19937 chance(5);
    // `count` must not be 0, which is why the choice of a card below first asks whether the hand
    // is empty.
    const auto below = [&](size_t count) { return chance() % count; };
    for (int round = 0; round < 150; ++round) {
        Deal(10);
        int ends = 0;
        const int replays = below(3) == 0 ? 2 : 1;
        for (int replay = 0; replay < replays; ++replay) {
            CardDiscard discard{.UserID = below(2) ? Own : Enemy,
                                .IsTurnReplay = below(4) == 0,
                                .ShatterBlue = below(2) == 0};
            // From 0 to 10 discards; a replay without cards has to end as well.
            for (size_t count = below(11); count > 0; --count)
                discard.Which.push_back(below(4) && !Cards.empty() ? Cards[below(Cards.size())]
                                                                   : MakeCard(900));
            Replay().ReplayDiscardedCards(discard, [&] { ++ends; });
            // Up to 59 frames, so that a second replay meets the first at different stages.
            for (size_t frames = below(60); frames > 0; --frames) Pass();
        }
        const bool hides = below(3) == 0;
        for (int frame = 0; frame < LongEnough && ends < replays; ++frame) {
            Pass();
            if (below(40) == 0) Tap();
            if (hides && below(100) == 0) Display->Hide();
        }
        // A few more frames would bring to light a callback that runs twice.
        for (int i = 0; i < 5; ++i) Pass();
        EXPECT_EQ(ends, replays) << round;
        Cards.clear();
        Hand->Clear();
    }
}

TEST_F(DiscardReplayTest, AReplayEndsWithItsScene) {
    Deal(1);
    Replay().ReplayDiscardedCards({.UserID = Own, .Which = First(1)}, Count());
    Frame();
    // The callback belongs to the caller, who may be waiting for it, so it runs even though the
    // cards and the display are gone.
    engine::Destroy(*Scene);
    Frames(3);
    EXPECT_EQ(Ends, 1);
}

}  // namespace
