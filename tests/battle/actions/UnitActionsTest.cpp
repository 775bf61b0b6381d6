/*
 * Plays actions whose additional fields change heroes: damage, deaths, triggered cards, moves,
 * removals, updated records and messages. The results are read from the heroes, from the lines the
 * twins told and from the battle's log. Several lists contain an id that is not on the board, such
 * as 99 or 199, which must be passed over without stopping the entries after it. Steps within a
 * test share the board, so later ones build on the positions and cards of earlier ones.
 */
#include "ActionTest.h"
#include "battle/actions/units/PostActionMessage.h"
#include "battle/figures/effects/GameUnitEffectManager.h"
#include "state/battles/ServerGameUser.h"

// Changes to heroes that come with an action.
class UnitActionsTest : public ActionTest {
  protected:
    static int Count(const std::string& text, const std::string& part) {
        int count = 0;
        // The search goes on one character after each find, so overlapping ones count as well:
        // "aa" is in "aaa" twice.
        for (size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + 1)) ++count;
        return count;
    }
    // Puts a card into play as if it had been played on heroID. That hero need not exist, which
    // the card on hero 99 makes use of.
    void PutCard(const char* name, int32_t id, int32_t heroID) {
        const auto card = std::make_shared<ServerCard>();
        card->Name = name;
        card->CardID = id;
        card->InPlayTargetID = heroID;
        Board->Table.AddCardToPlay(card);
    }
};

TEST_F(UnitActionsTest, EachEntryDoesItsDamageOnce) {
    const int32_t life = Hero(11).Life();
    // Hero 11 loses 2 + 1 = 3. There is no hero 99 and the entry for 12 has no fd, so the log
    // counts two damages.
    Play(R"({"t":"x","dmg":[{"ID":11,"fd":2,"el":["ew",2,1]},{"ID":99,"fd":5},{"ID":11,"fd":1},{"ID":12}]})");
    EXPECT_EQ(Hero(11).Life(), life - 3);
    EXPECT_EQ(Shown(), "element 2 ew 1\n");
    EXPECT_EQ(Count(Board->Log.GetLog(), "damage!"), 2);
}

TEST_F(UnitActionsTest, AHeroIsKilledOnce) {
    PutCard("Curse", 130, 11), PutCard("Ward", 131, 11), PutCard("Feast", 132, 11);
    // The first entry kills him and names cards by a single number or by a list, in which the
    // unknown 199 is skipped. The second entry hits a dead hero and must not log another death.
    Play(R"({"t":"x","dmg":[{"ID":11,"fd":60,"kc0":130,"kc1":[131,199],"kc2":[132]},{"ID":11,"fd":1}]})");
    EXPECT_LE(Hero(11).Life(), 0);
    EXPECT_EQ(Shown(), "trigger Curse\ntrigger Ward\ntrigger Feast\n");
    EXPECT_EQ(Count(Board->Log.GetLog(), "KILLED"), 1);
    PutCard("Curse", 133, 12);
    Play(R"({"t":"x","dmg":[{"ID":12,"fd":1,"kc0":133}]})");
    EXPECT_EQ(Shown(), "") << "he lives";
}

TEST_F(UnitActionsTest, CardsOnHeroesAreTriggered) {
    PutCard("Thorns", 130, 11), PutCard("Oath", 131, 11), PutCard("Lost", 132, 99);
    Board->Table.GetCardInPlay(131)->UpdateFromJSON(
        engine::Json::Parse(R"(["131|7|Oath|a|a|ab|0|x|1|1|1|x|No|0|Self||55|soa|11|0|0|||||||0|0||0"])")[0]);
    // This card has an effect, but its hero 99 is missing, so it is logged instead of triggered.
    Board->Table.GetCardInPlay(132)->OngoingEffectName = "thorns";
    Play(R"({"t":"x","tcs":[130,131,132,199]})");
    EXPECT_EQ(Shown(), "trigger Oath\n");
    EXPECT_TRUE(ExpectedLog::Has("The triggered card Lost has no hero"));
}

TEST_F(UnitActionsTest, HeroesAreMovedAndRemoved) {
    Play(
        R"({"t":"x","fmv":[{"hid":11,"pos":"6,5"},{"hid":12,"pos":"1,1","t":"tp"},{"hid":99,"pos":"1,1"}]})");
    EXPECT_EQ(Hero(11).Pos(), Coordinate(6, 5));
    EXPECT_EQ(Hero(12).Pos(), Coordinate(1, 1));
    EXPECT_EQ(Shown(), "");
    // The first move takes him from 6,5 to 7,5. The second has the same target, so he stays where
    // he is, and that is shown as a bump.
    Play(R"({"t":"x","fmv":[{"hid":11,"pos":"7,5"},{"hid":11,"pos":"7,5"}]})");
    EXPECT_EQ(Hero(11).Pos(), Coordinate(7, 5));
    EXPECT_EQ(Shown(), "Bump!\n") << "something has stopped him";
    // Back to 6,5, the tile that must be empty once he is removed.
    Hero(11).SetPosition(6, 5);
    Play(R"({"t":"x","ds":[11,99,12],"dsins":1})");
    EXPECT_FALSE(Board->GetHero(11) || Board->GetHero(12));
    EXPECT_EQ(Board->GetGameUnitAtPos({6, 5}), nullptr);
}

TEST_F(UnitActionsTest, TheGamesRecordIsUpdated) {
    Play(R"({"t":"x","ugs":{"55":"55|0|f|a||0|3|45|7|2|3|1|1|7"},"WV":{"cwave":2,"tpw":3,"nwt":9,"mf":0}})");
    EXPECT_EQ(Board->Game()->PluginWavesCurrent, 2);
    EXPECT_EQ(Board->Game()->CurrentUser()->HandSize, 3);
}

TEST_F(UnitActionsTest, MessagesOfRulesAndHeroesAreShownLongEnough) {
    const double seconds = Play(R"({"t":"x","tlk":["1|Halt!","99|Who?"],"ams":["One","Two"]})");
    EXPECT_EQ(Shown(), "says Halt!\nOne\nTwo\n");
    EXPECT_NEAR(seconds, 3.7, 0.5);
    // Again two messages, but one has 100 letters, so 7.7 seconds are expected instead of 3.7.
    EXPECT_NEAR(Play(R"({"t":"x","ams":[")" + std::string(100, 'a') + R"(","Two"]})"), 7.7, 0.5)
        << "a long one stays until it is read";
    Play(R"({"t":"x","ams":[]})");
}

TEST_F(UnitActionsTest, AMessageAfterAnActionKeepsItsDelayAndItsDuration) {
    const auto actions = Read(R"({"t":"x"})");
    // The message belongs to the action it is created for, and has to be filled in before the
    // queue starts.
    auto& message = PostAction::CreatePostAction<PostActionMessage>(*actions[0]);
    message.MessageText = "Your turn";
    message.Delay = message.DurationBeforeContinue = 1;
    const double start = engine::Clock::Time();
    Board->Queue.PerformActions(actions, {}, false);
    Wait([&] { return !Board->PerformingActions(); });
    EXPECT_EQ(Shown(), "Your turn\n");
    // One second of delay and one of duration make 2.
    EXPECT_NEAR(engine::Clock::Time() - start, 2, 0.5);
}
