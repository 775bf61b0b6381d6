/*
 * Plays server actions on a loaded battle and checks which cards are in the hand and in play, and
 * what the screens and the log were told. Most changes go through Change(), which wraps card
 * records in one action and plays it to its end. Shown() empties its record when it is read, so a
 * check covers only what came since the one before. Within a test the steps build on each other,
 * so their order matters.
 */
#include "ActionTest.h"

// What the server's actions do to cards in the hand and in play, and what the player is shown.
class CardActionsTest : public ActionTest {
  protected:
    // The record of a card, as JSON text. `mods` are its modifiers, such as "ec=Gift".
    static std::string Card(int id, const std::string& name, int owner = 55, const std::string& mods = "") {
        // The quotes are part of the result, so records can be joined with commas and set straight
        // into a JSON array.
        return fmt::format("\"{}|107|{}|a|a|ab|0|x|1|1|1|x|No|0|Self||{}|{}||0|0|||||||0|0||0\"", id, name,
                           owner, mods);
    }
    double Change(const std::string& code, const std::string& cards, bool turnReplay = false) {
        return Play(fmt::format(R"({{"t":"x","ccs":[{{"t":"{}","u":55,"cs":[{}]}}]}})", code, cards),
                    turnReplay);
    }
    std::string Hand() const { return Twins::Names(Board->Table.PlayerHand()); }
    std::string InPlay() const { return Twins::Names(Board->CardsInPlay()); }
    // Looks card 101 up at each call and so returns its replacement after an "rc". The card must
    // be in play, because the result is dereferenced.
    const ServerCard& Mail() const { return *Board->Table.GetCardInPlay(101); }  // worn by Aldwen

    void SetUp() override {
        ActionTest::SetUp();
        // Cards go from the back, so the one that stays is the front card, number 111.
        while (Board->Table.HandSize() > 1)
            Board->Table.RemoveCardFromHand(Board->Table.PlayerHand().back()->CardID);
        // A failed ASSERT in SetUp keeps the test body from running on a wrong starting hand.
        ASSERT_EQ(Hand(), "Hold the Bridge");
        ASSERT_EQ(InPlay(), "Tinker's Mail, Heronwing Bow");
    }
};

TEST_F(CardActionsTest, CardsThatAnotherCardBringsAreDrawnLast) {
    // Rope is first in the list, but "ec=Gift" moves it behind Torch and Oil, in the message as in
    // the hand.
    Change("nc", Card(116, "Rope", 55, "ec=Gift") + "," + Card(117, "Torch") + "," + Card(118, "Oil"));
    EXPECT_EQ(Shown(), "draw You draw: Torch, Oil, Rope\n");
    EXPECT_EQ(Hand(), "Hold the Bridge, Torch, Oil, Rope");
    // Salt belongs to player 900: it is announced, but the last check of this test finds no Salt
    // in the hand.
    Change("ncd", Card(119, "Salt", 900));
    EXPECT_EQ(Shown(), "draw You draw: Salt\n");
    Change("nc", "");
    EXPECT_EQ(Shown(), "");
    // Torch 117 is already in the hand, so this replayed draw adds only Bell.
    Change("nc", Card(117, "Torch") + "," + Card(120, "Bell"), true);
    EXPECT_EQ(Hand(), "Hold the Bridge, Torch, Oil, Rope, Bell");
}

TEST_F(CardActionsTest, DiscardedCardsLeaveTheHand) {
    Change("dc", Card(111, "Hold the Bridge"));
    EXPECT_EQ(Shown(), "discard Hold the Bridge\n");
    EXPECT_EQ(Hand(), "");
    Change("dc", "");
    EXPECT_EQ(Shown(), "");
}

TEST_F(CardActionsTest, CardsGoBackIntoTheDeck) {
    // Neither card is in the hand here; what is shown comes from the records alone.
    Change("ddc", Card(117, "Torch") + "," + Card(118, "Oil"));
    EXPECT_EQ(Shown(), "into the deck Torch\ninto the deck Oil\n");
    Change("dxc", Card(117, "Torch"));
    EXPECT_EQ(Shown(), "");
    EXPECT_TRUE(Board->Log.GetLog().ends_with("shuffle <b><#ffffff>Torch</color></b> into the deck."));
    Change("dhc", Card(111, "Hold the Bridge"));
    EXPECT_EQ(Shown(), "discard Hold the Bridge\n");
    EXPECT_EQ(Hand(), "");
}

TEST_F(CardActionsTest, AReplacedCardKeepsItsPlaceInHandAndInPlay) {
    const std::string face = Mail().Hash();
    // Cards are matched by number: 111 is found in the hand, 101 in play, and 199 in neither, so
    // it changes nothing.
    Change("rc", Card(111, "Rope") + "," + Card(101, "Rust") + "," + Card(199, "Nothing"));
    EXPECT_EQ(Hand(), "Rope");
    EXPECT_EQ(InPlay(), "Rust, Heronwing Bow");
    EXPECT_NE(Mail().Hash(), face);
    Play(R"({"t":"x","ucc":{"cs":[)" + Card(111, "Torch") + "]}}");
    EXPECT_EQ(Hand(), "Torch");
}

TEST_F(CardActionsTest, CardsOfTheCatalogueComeIntoPlay) {
    const auto oath = std::make_shared<ServerCard>();
    oath->Name = "Oath";
    oath->ExpireCountTotal = 3;
    ServerCard::StandardCards.Set(7, oath);
    ExpectedLog::AllowExceptions(1);
    // An entry is catalogue number, card number, target: "7|130|2" makes an Oath with CardID 130
    // on hero 2. Four entries, among them a malformed number, an empty target and a repeat, add
    // two cards.
    Play(R"({"t":"x","scp":["7|130|2","x|131|2","7|132|","7|130|2"]})");
    ServerCard::StandardCards.Remove(7);
    EXPECT_EQ(InPlay(), "Tinker's Mail, Heronwing Bow, Oath, Oath");
    EXPECT_EQ(Board->Table.GetCardInPlay(130)->ExpireCount, 3);
    EXPECT_EQ(Board->Table.GetCardInPlay(130)->InPlayTargetID, 2);
}

TEST_F(CardActionsTest, ActionsChangeTheStateOfCardsInPlay) {
    int told = 0;
    BattleBoard::CardInPlayUpdated.Add(Board, [&](const auto&) { ++told; });
    Play(R"({"t":"x","exc":["101|1","199|1"],"iac":["101|1"],"ce":["101|4"],"cm":["101|2"]})");
    EXPECT_TRUE(Mail().Exhausted && Mail().Inactive);
    EXPECT_EQ(Mail().ExpireCount, 4);
    EXPECT_EQ(Mail().Markers, 2);
    // Five changes were played, but card 199 is not in play, so four are told.
    EXPECT_EQ(told, 4);
}

TEST_F(CardActionsTest, ReadingAnActionChangesOnlyTheTemporaryMarkers) {
    // Read() creates the action without playing it, so Markers is still 0.
    Read(R"({"t":"x","cm":["101|2"]})");
    EXPECT_EQ(Mail().MarkersTemp, 2);
    EXPECT_EQ(Mail().Markers, 0);
}

TEST_F(CardActionsTest, OnlyCardsWithTheModifierSoaAreShownWhenTheyBecomeActive) {
    Change("rc", Card(101, "Oath", 55, "soa") + "," + Card(102, "Bow"));
    Board->Table.GetCardInPlay(101)->InPlayTargetID = 1;
    Play(R"({"t":"x","iac":["101|1","102|1"]})");
    EXPECT_EQ(Shown(), "");
    Play(R"({"t":"x","iac":["101|0","102|0"]})");
    EXPECT_EQ(Shown(), "trigger Oath\n");
    EXPECT_FALSE(Mail().Inactive);
}

TEST_F(CardActionsTest, ExpiredCardsLeavePlayAndAreLogged) {
    // Both cards leave play whatever their number says, but only 101, with a 1, is shown.
    Play(R"({"t":"x","ex":{"101":1,"102":0}})");
    EXPECT_EQ(Shown(), "text Tinker's Mail\n");
    EXPECT_EQ(InPlay(), "");
    EXPECT_TRUE(Board->Log.GetLog().ends_with("expired on <#77FF77>Aldwen</color>."));
}
