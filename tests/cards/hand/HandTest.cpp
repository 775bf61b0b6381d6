/*
 * Checks the row of cards in the player's hand and the larger display that opens from it. The
 * first half raises the events for removed and updated cards, then measures where the cards lie,
 * where taps land and which cards are shaded. The second half puts cards on the display to be
 * played, cast or chosen as discards, and counts the callbacks. Two things recur: a card is told
 * from its twins by identity, and whatever is shown from a callback or during a movement must
 * survive the end of what came before.
 */
#include "cards/HandFixture.h"
#include "cards/widget/CardGlowManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "gui/buttons/GUIButton.h"

#include <fmt/format.h>

namespace {

class HandTest : public HandFixture {
  protected:
    // Taps a card on the display, not one in the hand; at() throws if there is no such card.
    void TapCard(int which) { Display->GetCards().at(static_cast<size_t>(which))->Click(); }
    // The label may keep old text while its back is hidden, so only a visible back counts as a
    // message.
    std::string Message() const {
        return Display->CardLabelBack->Host().IsActive() ? Display->CardLabel->Text() : "";
    }
    static const engine::RectTransform& Face(const GUICard& card) {
        return *card.CardAnimator->FrontSide->Rect();
    }
    // `part`: (0, 0) is the lower left corner of the card, (1, 1) the upper right one.
    static glm::vec2 PointOn(const GUICard& card, glm::vec2 part) {
        // The point is found in the card's own space and then moved to the world, so it follows a
        // card that leans.
        const engine::Rect face = Face(card).Local();
        return glm::vec2(Face(card).ToWorld({face.Min + face.Size * part, 0}));
    }
    Hero Mage{};
};

// ---- the hand ----

TEST_F(HandTest, OnlyTheRemovedCardLeavesAndTheOthersCloseTheGap) {
    Deal(8);
    // Has the ID of a card that is already in the hand; removing it must leave the other 103.
    const CardPointer twin = MakeCard(103);
    Deal(twin);
    auto& row = *Hand->Host().Get<engine::LayoutGroup>();
    Frames(3);
    const float narrow = row.Spacing();
    PlayerHandCardRemoved.Raise(twin);
    EXPECT_EQ(Shown(), "100 101 102 103 104 105 106 107 ");
    Frames(10);
    // Cards move apart over several frames, so after ten of them the spacing has only begun to
    // grow.
    EXPECT_GT(row.Spacing(), narrow);
    Deal(MakeCard(110));  // while the gap closes
    Frames(50);
    // Nine cards again: the spacing has to return to exactly the old value, although the new card
    // came in the middle of the movement.
    EXPECT_EQ(row.Spacing(), narrow);
    PlayerHandCardRemoved.Raise(MakeCard(100));  // another card 100, which is not in the hand
    EXPECT_EQ(Hand->GetCards().size(), 9u);
}

TEST_F(HandTest, UpToSevenCardsCanAllBeReadAndUpToTwelveFitIntoTheHand) {
    for (const int width : {2340, 1920, 1440}) {
        Hand->Host().Rect()->SetSize({width, 476});
        while (!Cards.empty()) RemoveCardFromHand(Cards.back()->CardID);
        for (int count = 1; count <= 12; ++count) {
            SCOPED_TRACE(fmt::format("{} cards on {}", count, width));
            Deal(count);
            Frames(3);
            const std::vector<GUICard*> cards = Hand->GetCards();
            // Beyond seven cards the text may be covered; only the width is checked then.
            for (size_t i = 1; i < cards.size() && count <= 7; ++i)
                for (const glm::vec2& endOfLine : {glm::vec2(0.93f, 0.36f), {0.93f, 0.1f}})
                    EXPECT_FALSE(Face(*cards[i]).ContainsWorld({PointOn(*cards[i - 1], endOfLine), 0})) << i;
            // The distance between the first and the last card plus one card's width is the width
            // of the row. On a hand of 1440 it may be at most 1201.
            const engine::RectTransform &first = *cards.front()->Host().Rect(),
                                        &last = *cards.back()->Host().Rect();
            EXPECT_LE(last.LocalPosition().x - first.LocalPosition().x + last.Size().x, width - 239)
                << "buttons lie beside it";
        }
    }
}

TEST_F(HandTest, ATapBetweenTwoCardsDoesNotReachTheBoard) {
    Hand->Host().Rect()->SetSize({2340, 476});
    Deal(5);
    Frames(3);
    const std::vector<GUICard*> cards = Hand->GetCards();
    for (size_t i = 1; i < cards.size(); ++i) {
        // Halfway between the right edge of one card and the left edge of the next, at four fifths
        // of their height.
        const glm::vec2 gap = (PointOn(*cards[i - 1], {1, 0.8f}) + PointOn(*cards[i], {0, 0.8f})) / 2.f;
        // The hand itself catches the tap, so it neither picks a card nor goes through to the
        // board.
        EXPECT_EQ(engine::Canvas::HitAny(gap), &Hand->Host()) << i;
    }
}

TEST_F(HandTest, TapsAboveTheCardsReachTheBoard) {
    for (const int width : {2340, 1440})
        for (const int count : {5, 8, 12}) {
            Hand->Host().Rect()->SetSize({width, 476});
            Deal(count);
            Frames(3);
            const std::vector<GUICard*> cards = Hand->GetCards();
            // The highest upper corner of all cards; both corners are needed as a leaning card
            // raises one of them.
            float top = 0;
            for (const GUICard* card : cards)
                top = std::max({top, PointOn(*card, {0, 1}).y, PointOn(*card, {1, 1}).y});
            // Goes along the whole row in steps of 4, at three heights above it; nothing of the
            // interface may be hit there.
            for (float x = PointOn(*cards.front(), {0, 1}).x; x < PointOn(*cards.back(), {1, 1}).x; x += 4)
                for (const float above : {10.F, 300.F, 600.F})
                    ASSERT_EQ(engine::Canvas::HitAny({x, top + above}), nullptr)
                        << count << " cards on " << width << ": " << x << ' ' << above;
            while (!Cards.empty()) RemoveCardFromHand(Cards.back()->CardID);
        }
}

TEST_F(HandTest, OnlyCardsThatThePlayersHeroCantPlayNowAreShaded) {
    const CardPointer dear = MakeCard(1, "4");
    Deal(dear);
    Deal(MakeCard(2));
    // Gives one sign for each card, '#' if it is shaded. It filters first, so it can't show
    // whether shading came about without that call.
    const auto shaded = [&] {
        Hand->FilterCards();
        std::string cards;
        for (const GUICard* card : Hand->GetCards())
            cards += card->CardBackground->Color() == engine::Color::White() ? '-' : '#';
        return cards;
    };
    // No hero is set, so there is nobody who could lack the mana.
    EXPECT_EQ(shaded(), "--");
    Hand->FilterHero = Mage;
    EXPECT_EQ(shaded(), "#-");
    PlayerHandCardUpdated.Raise(dear);  // its new face is shaded as well
    // Looks at the color directly, since shaded() would filter again and hide a missing update.
    EXPECT_NE(Hand->GetCard(1)->CardBackground->Color(), engine::Color::White());
    // The hand refers to this hero and holds no copy, so the change counts without setting
    // FilterHero again.
    Mage.Now.IsAlly = false;
    EXPECT_EQ(shaded(), "--");
    Mage.Now.IsAlly = true;
    Hand->EnableCards(false);
    EXPECT_EQ(shaded(), "##");
    Lay(Type::Info, {dear});
    EXPECT_FALSE(Display->DiscardVeil->IsActive()) << "the board is part of the choice";
    Display->Hide();
    // Hiding the display enables the hand again, and the hero alone decides once more.
    EXPECT_EQ(shaded(), "#-");
}

// ---- the display ----

TEST_F(HandTest, ATappedCardIsPlayedOnceOrSaysWhyNot) {
    Deal(1);
    // A tap in the hand brings the card to the display; a tap there plays it, if a hero is
    // selected.
    Hand->GetCards()[0]->Click();
    TapCard(0);
    EXPECT_EQ(Message(), "Select a hero\nto play card");
    EXPECT_TRUE(Played.empty());

    Selected = Mage;
    Hand->GetCards()[0]->Click();
    EXPECT_EQ(Message(), "");
    Frame();
    EXPECT_TRUE(Display->GetCards()[0]->GlowManager->GlowImage->Host().IsActive());
    TapCard(0);
    EXPECT_EQ(Played, Cards);
    // The button goes off with the first play, so the card can't be played twice.
    EXPECT_FALSE(Display->GetCards()[0]->Button->IsOn());

    Mage.Now.Power = 1;
    Hand->GetCards()[0]->Click();
    EXPECT_EQ(Message(), "Not enough mana");
    EXPECT_FALSE(Display->GetCards()[0]->Button->IsOn());
    // The second tap in the hand would play the card, but the mana is still missing.
    Hand->GetCards()[0]->Click();
    EXPECT_EQ(Played, Cards);
}

TEST_F(HandTest, TheSecondTapOnACardOfTheHandPlaysItToo) {
    Deal(2);
    Selected = Mage;
    Hand->GetCards()[0]->Click();
    Hand->GetCards()[1]->Click();
    EXPECT_TRUE(Played.empty()) << "another card only takes its place";
    Hand->GetCards()[1]->Click();
    EXPECT_EQ(Played, RecordList<ServerCard>{Cards[1]});
}

TEST_F(HandTest, TheEndOfACastDoesNotHideCardsShownSince) {
    Selected = Mage;
    const CardPointer card = MakeCard(1);
    int ends = 0;
    // Tells whether the cast was accepted. The card has to be on the display for that, and a
    // refused cast does not call back: `ends` is 1 after the first accepted one.
    const auto cast = [&] { return Display->CastCard(card, true, [&] { ++ends; }); };
    EXPECT_FALSE(cast());
    Lay(Type::Cast, {card});
    EXPECT_TRUE(cast());
    // The display counts as closed as soon as the cast begins, though its object stays active
    // until the movement ends.
    EXPECT_FALSE(Display->Visible());
    Frames(100);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(Display->Host().IsActive());

    Lay(Type::Cast, {card});
    EXPECT_TRUE(cast());
    Frames(2);
    // New cards during the movement: the cast still calls back at its end but must not hide them.
    Lay(Type::Replay, {MakeCard(2)});
    Frames(100);
    EXPECT_EQ(ends, 2);
    EXPECT_TRUE(Display->Visible());
}

TEST_F(HandTest, DiscardsAreChosenAndHandedOverOnce) {
    struct Case {
        // With -1 any number of cards may be chosen, from one up.
        int Number;
        const char* Title;
        const char* Ready;  // after each of four taps: 1 if the discards can be submitted
        size_t Chosen;
    };
    Deal(4);
    // For 1 each tap moves the choice to another card, so it stays at one. For 3 the third tap
    // makes it complete, and the fourth takes the place of an earlier card: still three.
    for (const Case& choice : {Case{1, "Discard 1 card", "1111", 1}, Case{3, "Discard 3 cards", "0011", 3},
                               Case{-1, "Discard cards", "1111", 4}}) {
        std::vector<size_t> answers;
        Display->SetList(MakeListObjects(Cards));
        Display->ShowDiscard(choice.Number, [&](const auto& cards) { answers.push_back(cards.size()); });
        EXPECT_EQ(Display->TitleText->Text(), choice.Title);
        EXPECT_TRUE(Display->DiscardVeil->IsActive());
        EXPECT_FALSE(Display->SubmitButton->IsInteractable());
        std::string ready;
        for (int card = 0; card < 4; ++card) {
            TapCard(card);
            ready += Display->SubmitButton->IsInteractable() ? '1' : '0';
        }
        EXPECT_EQ(ready, choice.Ready) << choice.Title;
        Display->ClickSubmitButton();
        // A second click must not hand the cards over again; `answers` would then have two
        // entries.
        Display->ClickSubmitButton();
        EXPECT_EQ(answers, std::vector{choice.Chosen}) << choice.Title;
    }
}

TEST_F(HandTest, ManyCardsLieInTheOrderOfTheHandAndEachCanBeTouched) {
    for (const size_t count : {2, 5, 10, 12, 14, 20}) {
        Deal(static_cast<int>(count));
        Display->SetList(MakeListObjects(Cards));
        Display->ShowDiscard(1, {});
        Frame();
        float last = 0, beforeLast = 0;
        for (size_t i = 0; i < count; ++i) {
            const engine::Object& card = Display->ListItems[i]->Host();
            const float at = card.Rect()->LocalPosition().x;
            // Positions rise in the order of the hand, and at least about 72 units of each card
            // stay free to touch.
            EXPECT_TRUE(i == 0 || at - last > 71.9F) << count << ": " << at - last;
            // Up to ten cards, a card begins beyond the end of the last but one, so it overlaps
            // only its direct neighbours.
            EXPECT_TRUE(i < 2 || count > 10 || at - beforeLast > card.Rect()->Size().x)
                << "each of " << count << " can be read";
            beforeLast = std::exchange(last, at);
        }
        // More than 14 cards need not fit into the width.
        if (count > 14) continue;
        const float width = Display->Content->Rect()->Size().x,
                    card = Display->ListItems[0]->Host().Rect()->Size().x;
        // Positions count from the middle of the row, so half a card is added to reach the right
        // edge; 1 is left for rounding.
        EXPECT_LE(last + card / 2, width / 2 + 1) << count;
        EXPECT_TRUE(count < 5 || last + card / 2 > width / 2 - 1) << "the row is filled: " << count;
        Display->Hide();
    }
}

TEST_F(HandTest, TheCallbackOfADiscardMayShowTheNextCards) {
    Deal(2);
    Display->SetList(MakeListObjects(Cards));
    // Runs inside ClickSubmitButton(), which must not hide the display afterwards.
    Display->ShowDiscard(1, [&](const auto&) { Lay(Type::Info, Cards, "Next"); });
    TapCard(0);
    Display->ClickSubmitButton();
    EXPECT_TRUE(Display->Visible());
}

TEST_F(HandTest, ACardThatReplacesAnotherShowsNothingOfIt) {
    Display->SetList({ListObject(MakeCard(1))});
    Display->ShowDiscard(1, {});
    // The choice and the pop out leave a mark, a glow and a faded card on the widget, all of which
    // the next card has to clear.
    TapCard(0);
    GUICard* widget = Display->GetCards()[0];
    widget->CardAnimator->PlayPopOut();
    Frames(60);
    Lay(Type::Replay, {MakeCard(2)});
    Frames(60);
    // If another widget were used, the checks below would prove nothing.
    ASSERT_EQ(Display->GetCards()[0], widget);
    EXPECT_FALSE(widget->Selected());
    EXPECT_EQ(Display->SelectedCount(), 0);
    EXPECT_FALSE(widget->GlowManager->GlowImage->Host().IsActive());
    EXPECT_EQ(widget->Content->Find("Scaled/Motion")->Get<engine::CanvasGroup>()->Alpha(), 1);
    Lay(Type::Facedown, {MakeCard(3)});
    Frames(60);
    EXPECT_FALSE(widget->CardAnimator->FrontSide->IsActive());
    // Facedown has switched the front side off; a card that lies open has to bring it back.
    Lay(Type::Cast, {MakeCard(4)});
    Frames(60);
    EXPECT_TRUE(widget->CardAnimator->FrontSide->IsActive());
}

}  // namespace
