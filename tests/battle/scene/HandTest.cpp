/*
 * Checks the lists of cards in hand and in play: how cards are added, replaced and removed, which
 * events the hand sends, and what heroes and the described state show of them. The tests change
 * Board->Table directly with cards from MakeCard, where a second card with the same ID plays the
 * part of a newer version sent by the server.
 */
#include "BoardTest.h"

using HandTest = BoardTest;

TEST_F(HandTest, TheHandReportsItsChanges) {
    std::string heard;
    const auto listen = [&](const char* what) {
        return [&heard, what](const LevelManager::CardPointer& card) {
            // An entry is the sign of the event, the card's ID and its name, such as "=2Bolt".
            // Cards from MakeCard show no name.
            heard += what + std::to_string(card->CardID) + card->Name + " ";
        };
    };
    CardTable::PlayerHandCardAdded.Add(Board, listen("+"));
    CardTable::PlayerHandCardRemoved.Add(Board, listen("-"));
    CardTable::PlayerHandCardUpdated.Add(Board, listen("="));

    const auto foreign = MakeCard(3);
    foreign->OwnerUserID = 900;
    for (const auto& card : {MakeCard(1), MakeCard(2), foreign}) Board->Table.AddCardToHand(card);
    const auto kept = Board->Table.PlayerHand()[1];
    const auto other = MakeCard(2);
    other->Name = "Bolt";
    Board->Table.ReplaceCardInHand(*other);
    // Card 8 is not in the hand: replacing it neither adds it nor sends an event.
    Board->Table.ReplaceCardInHand(*MakeCard(8));
    // Only card 1 goes. Card 3 belongs to user 900 and stays, and 8 was never there.
    for (const int32_t id : {1, 3, 8}) Board->Table.RemoveCardFromHand(id);
    EXPECT_EQ(heard, "+1 +2 +3 =2Bolt -1 ");
    EXPECT_EQ(Board->Table.PlayerHand(), (LevelManager::Cards{kept, foreign}));
}

TEST_F(HandTest, CardsInPlayLieOnHeroes) {
    GameHero& hero = AddHero(3, 55, {1, 2});
    const auto first = MakeCard(12, 3);
    // Card 15 has no hero yet, card 16 names hero 77, who is not on the board, and the first card
    // is sent twice.
    for (const auto& card : {first, MakeCard(15), MakeCard(16, 77), first}) Board->Table.AddCardToPlay(card);
    Board->Table.ReplaceCardInPlay(*MakeCard(15, 3));
    Board->Table.RefreshHeroCards();
    EXPECT_EQ(hero.RealCardIDsOnHero, (std::set<int32_t>{120, 150}));
    // Hero 3 stands at 1,2 with 10 life; then come the cards with their targets.
    EXPECT_EQ(Board->DescribeState().Readable, "H3:1,2/10 C12:3 15:3 16:77 H");
    // Adding the card again has moved it to the end of the list.
    EXPECT_EQ(Board->CardsInPlay().back(), first);

    Board->Table.ExpireCardInPlay(12);
    Board->Table.RefreshHeroCards();
    EXPECT_EQ(hero.RealCardIDsOnHero, std::set<int32_t>{150});
    EXPECT_FALSE(Board->Table.GetCardInPlay(12));
    // Expiring a card twice does no harm, and replacing one that has gone does not bring it back,
    // so 15 and 16 remain.
    Board->Table.ExpireCardInPlay(12);
    Board->Table.ReplaceCardInPlay(*MakeCard(12));
    EXPECT_EQ(Board->CardsInPlay().size(), 2u);
}

TEST_F(HandTest, ACardInPlayIsListedOnceHoweverOftenItIsSent) {
    for (const int32_t hero : {3, 4}) AddHero(hero, 55, {hero, 2});
    Board->Table.AddCardToPlay(MakeCard(12, 3));
    Board->Table.AddCardToPlay(MakeCard(15, 3));
    Board->Table.AddCardToPlay(MakeCard(12, 4));
    // The fields are the card's ID, its real ID and its target, so this moves card 15 to hero 4.
    Board->Table.ReadCardsInPlay(engine::Json::Parse(R"(["15|150|4"])"));
    EXPECT_EQ(Board->CardsInPlay().size(), 2u);
    for (const int32_t card : {12, 15}) EXPECT_EQ(Board->Table.GetCardInPlay(card)->InPlayTargetID, 4);
}

TEST_F(HandTest, AReplacedCardShowsItsNewFace) {
    Board->Table.AddCardToHand(MakeCard(2));
    Board->Table.AddCardToPlay(MakeCard(15));
    // These pointers are taken before the replacement and must show the new text afterwards: the
    // card is changed in place.
    const auto inHand = Board->Table.PlayerHand()[0], inPlay = Board->Table.GetCardInPlay(15);
    const std::string before = inHand->Hash() + inPlay->Hash();
    const auto newInHand = MakeCard(2), newInPlay = MakeCard(15);
    newInHand->Text = newInPlay->Text = "Deal 9 damage.";
    Board->Table.ReplaceCardInHand(*newInHand);
    Board->Table.ReplaceCardInPlay(*newInPlay);
    EXPECT_EQ(inHand->Hash(), newInHand->Hash());
    EXPECT_EQ(inPlay->Hash(), newInPlay->Hash());
    EXPECT_NE(inHand->Hash() + inPlay->Hash(), before);
}

TEST_F(HandTest, ALoadReadsCardsWithoutEvents) {
    const engine::Json cards = engine::Json::Parse(R"(["21|101|3","22|101|-1"])");
    CardTable::PlayerHandCardAdded.Add(Board, [](const auto&) { ADD_FAILURE(); });
    Board->Table.ReadCardsInHand(cards);
    Board->Table.ReadCardsInPlay(cards);
    // Reading an empty value leaves the cards in play as they are, as the digest below shows.
    Board->Table.ReadCardsInPlay({});
    EXPECT_EQ(Board->Table.HandSize(), 2);
    // First each card in play with its target, 21 3 and 22 -1, then the hand, 21 22, all without
    // separators.
    EXPECT_EQ(Board->DescribeState().Digested, "21322-12122");
}
