/*
 * Runs a rotator that slides a row of cards along by one place at a time, and checks the order,
 * opacity and position of its children over time. Give hands it new cards named by their index and
 * draws a frame, Wait lets seconds pass, and Shown joins the names from left to right. The
 * expected strings depend on the exact waits, because a slide may be pending, under way or over.
 */
#include "cards/lists/GUICardRotator.h"
#include "cards/widget/GUICard.h"
#include "state/cards/ServerCard.h"
#include "support/CardTexts.h"
#include "support/ExpectedLog.h"
#include "support/UiTest.h"

namespace {

class GUICardRotatorTest : public UiTest {
  protected:
    void SetUp() override {
        UiTest::SetUp();
        Load(R"(<use template="config/All"/><widget name="Cards" size="0 400"><GUICardRotator/></widget>)");
        Rotator = engine::Object::FindActive("Cards")->Get<GUICardRotator>();
    }
    void Give(int count) {
        std::vector<std::shared_ptr<ServerCard>> cards;
        // Field 2 of the text becomes the card's name, which Shown reads back. A name is one digit
        // only up to ten cards.
        for (int i = 0; i < count; ++i)
            cards.push_back(std::make_shared<ServerCard>(TextNode(BoltWith({{2, std::to_string(i)}}))));
        Rotator->SetCards(cards);
        Frame();
    }
    // The names of the cards from left to right.
    std::string Shown() const {
        std::string names;
        for (const engine::Object* card : Rotator->Host().Children())
            names += card->Get<GUICard>()->Card->Name;
        return names;
    }
    float Opacity(int place) const {
        return Rotator->Host().Child(place)->Get<engine::CanvasGroup>()->Alpha();
    }
    float Left(int place) const { return Rotator->Host().Child(place)->Rect()->AnchoredPosition().x; }
    // Counts fifty frames to a second and rounds instead of cutting off, so a product such as
    // 224.999 still gives 225 frames.
    static void Wait(double seconds) { Frames(static_cast<int>(seconds * 50 + 0.5)); }

    engine::Ref<GUICardRotator> Rotator{};
};

TEST_F(GUICardRotatorTest, CardsFollowOneByOneAndBeginAgain) {
    Give(10);
    EXPECT_EQ(Shown(), "0123");
    // The card in the fourth place waits unseen. After the first slide it is opaque, the first has
    // faded out, and the second has taken the place at 0.
    EXPECT_EQ(Opacity(3), 0);
    Wait(1.1 + 0.9);
    EXPECT_EQ(Opacity(0), 0);
    EXPECT_EQ(Opacity(3), 1);
    EXPECT_EQ(Left(1), 0) << "all have moved on by one place";
    std::string shown = Shown();
    // One slide follows every three seconds. After card 9 the row goes on with card 0.
    for (const char* next : {"1235", "2356", "3567", "5678", "6789", "7890", "8901"}) {
        Wait(3);
        EXPECT_EQ(Shown(), next);
    }
}

TEST_F(GUICardRotatorTest, FewCardsShowOnceEach) {
    // With two to four cards the leading one returns at the right end after one round, so no card
    // appears twice. None and one leave the row as it was.
    const std::pair<int, const char*> cases[] = {{0, ""}, {1, "0"}, {2, "10"}, {3, "120"}, {4, "1230"}};
    for (const auto& [count, afterOneRound] : cases) {
        Give(count);
        Wait(1 + 3 + 0.5);
        EXPECT_EQ(Shown(), afterOneRound) << count;
    }
    Give(1);
    Wait(4.5);
    EXPECT_EQ(Opacity(0), 1) << "one alone stays";
}

TEST_F(GUICardRotatorTest, ASlideEndsBeforeTheNextAndNoneFollowsAfterHiding) {
    Rotator->Speed = 5;
    Give(5);
    // This moment lies in the middle of the first slide, so the opacity is near a half. The wide
    // tolerances allow for the exact frame.
    Wait(1 + 1.45);
    EXPECT_NEAR(Opacity(0), 0.5f, 0.2f);
    EXPECT_NEAR(Left(0), -175, 60);
    Wait(1.5);
    EXPECT_EQ(Opacity(0), 0);
    // Hiding must cancel the coming slide. If it went on, the ten seconds after this would change
    // the order.
    Rotator->Host().SetActive(false);
    Wait(5);
    Rotator->Host().SetActive(true);
    Wait(5);
    EXPECT_EQ(Shown(), "0123") << "hidden, it rests until it gets cards";
}

}  // namespace
