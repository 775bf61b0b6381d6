/*
 * Follows one battle from its first record through turns to its end. Read sends a complete record
 * with two participants, and the tests add fields to it or send shorter records afterwards. Two
 * listeners note how often the battle reports an update and which states it goes through, so the
 * tests also see when nothing should be reported.
 */
#include "state/battles/ServerGame.h"
#include "state/battles/ServerGameUser.h"
#include "state/rules/ChallengeMode.h"
#include "support/ExpectedLog.h"
#include "support/Hub.h"

namespace {

class BattleTest : public HubTest {
  protected:
    void SetUp() override {
        HubTest::SetUp();
        // Added before the first Read, so that record counts as the first update.
        Game.GameUpdated.Add([this] { ++Updates; });
        Game.GameStateChanged.Add([this](GameState state) { States.push_back(state); });
    }
    // The extra fields come last. If they repeat a key, as the test of the types does with ty, the
    // later value counts.
    void Read(const std::string& more = "") {
        Game.UpdateFromJSON(engine::Json::Parse(
            R"({"ID":41,"n":"The Road","ty":"c","aid":3,"st":"Active","t":1,"au":55,"p":2,)"
            R"("us":["55|0|f|w|Ann|3|5|20|2|10|1|0|2|7","900|12|s|q|Foe"])" +
            (more.empty() ? "" : "," + more) + "}"));
    }
    ServerGame Game{};
    int Updates = 0;
    std::vector<GameState> States{};
};

TEST_F(BattleTest, ABattleHasTheValuesThatTheServerSends) {
    Read(R"("xp":60,"ob":"Hold the gate","plg":{"WV":{"cwave":2,"tpw":3,"nwt":9,"mf":1}})");
    EXPECT_EQ(Game.Type, GameType::Campaign);
    EXPECT_EQ(Game.State, GameState::Combat);
    EXPECT_EQ(Game.Objective, "Hold the gate");
    EXPECT_NEAR(Game.Expire->Remaining(), 60, 0.1);
    EXPECT_EQ(Game.PluginWavesTurnNext, 9);
    EXPECT_TRUE(Game.PluginWavesMoreNextTurn);
    EXPECT_TRUE(Game.IsMyTurn());
    // One record gives one report, however many parts it has.
    EXPECT_EQ(Updates, 1);

    const auto player = Game.CurrentUser();
    // The second field is the real user. It is 0 for Ann, so her own id 55 is used; Foe has 12
    // there and keeps it apart from his id 900.
    EXPECT_EQ(player->RealUserID, 55);
    EXPECT_EQ(player->Status, UserStatus::Win);
    EXPECT_EQ(player->DeckID, 3);
    EXPECT_EQ(player->HandSize, 5);
    EXPECT_EQ(player->DeckSize, 20);
    EXPECT_EQ(player->Consumables.Get("heal"), 1);
    EXPECT_EQ(player->HandMaxSize, 7);
    EXPECT_EQ(Game.CamDirection(), 2);
    ASSERT_EQ(Game.Opponents().size(), 1u);
    EXPECT_EQ(Game.Opponents()[0]->RealUserID, 12);
    EXPECT_EQ(Game.Opponents()[0]->Status, UserStatus::Active);

    // Since the type before it was Coop, the unknown letter x shows a real return to Campaign and
    // not a value left over.
    for (const auto& [letter, type] :
         {std::pair("v", GameType::Duel), {"t", GameType::Coop}, {"x", GameType::Campaign}}) {
        Read(R"("ty":")" + std::string(letter) + "\"");
        EXPECT_EQ(Game.Type, type) << letter;
    }
}

TEST_F(BattleTest, ParticipantsComeInAListOrUnderTheirIds) {
    for (const auto& [before, after] : {std::pair("[", "]"), {R"({"55":)", "}"}}) {
        ServerGame game;
        // Wraps the record in either form, as ["..."] or as {"55":"..."}; the result must be the
        // same.
        const auto tell = [&, &before = before, &after = after](const std::string& record) {
            game.UpdateFromJSON(
                engine::Json::Parse(R"({"ID":41,"us":)" + (before + ("\"" + record + "\"")) + after + "}"));
            return game.CurrentUser();
        };
        // The third field tells the kind of record: f is complete, i has the counts, and s has
        // status and name.
        auto player = tell("55|0|f|a|Ann|3|5|20|2|10|1|0|2|7");
        ASSERT_TRUE(player) << before;
        EXPECT_EQ(player->Name, "Ann");
        EXPECT_EQ(player->DeckSize, 20);
        player = tell("55|0|i|4|19|3|10|0|1|8");
        EXPECT_EQ(player->HandSize, 4);
        EXPECT_EQ(player->DeckSize, 19);
        EXPECT_EQ(player->Status, UserStatus::Active);
        // The status changes while the 19 cards from the record before stay. It is still one
        // player, because the id finds the one who is there.
        player = tell("55|0|s|w|Ann");
        EXPECT_EQ(player->Status, UserStatus::Win);
        EXPECT_EQ(player->DeckSize, 19);
        EXPECT_EQ(game.Players.size(), 1u);
    }
}

TEST_F(BattleTest, AShortUpdateChangesOnlyTheCounts) {
    Read();
    // Taken before the update on purpose: the same object has to show the new counts, as others
    // may hold it.
    const auto player = Game.CurrentUser();
    Game.UpdateUsersFromJSON(engine::Json::Parse(R"(["55|0|i|4|19|3|10|0|1|8"])"));
    EXPECT_EQ(player->HandSize, 4);
    EXPECT_EQ(player->Consumables.Get("power"), 1);
    EXPECT_EQ(player->Name, "Ann");
    EXPECT_EQ(player->DeckID, 3);

    // A damaged record is left out, and the next one is still read.
    ExpectedLog::AllowExceptions(1);
    // The first record ends after two counts. Nothing of it is taken over, so the hand stays at 4
    // and does not become 1.
    Game.UpdateUsersFromJSON(engine::Json::Parse(R"(["55|0|i|1|1","900|12|s|l|Foe"])"));
    EXPECT_EQ(player->HandSize, 4);
    EXPECT_EQ(Game.Players.Get(900)->Status, UserStatus::Lose);
}

TEST_F(BattleTest, TurnsPassUntilTheEnd) {
    Read();
    // The battle is in combat already, so this reports nothing and Story is the one change in the
    // list.
    Game.SetState(GameState::Combat);
    Game.SetState(GameState::Story);
    EXPECT_EQ(States, std::vector{GameState::Story});
    Game.GoToNextTurn(2, 900);
    EXPECT_FALSE(Game.IsMyTurn());
    EXPECT_EQ(Game.ActiveUser()->Name, "Foe");
    Game.GoToNextTurn(3, 55);
    EXPECT_TRUE(Game.IsMyTurn());
    Game.End(12);
    EXPECT_EQ(Game.Turn, 12);
    EXPECT_EQ(Game.Status, GameStatus::Completed);
    // Nobody has the turn after the end, so there is no active user to ask for a name.
    EXPECT_FALSE(Game.IsMyTurn() || Game.ActiveUser());
    // One for Read, two for the turns and one for the end; changes of state are reported
    // separately.
    EXPECT_EQ(Updates, 4);
}

TEST_F(BattleTest, BoardsHaveOptionsAndTags) {
    EXPECT_FALSE(Game.HasOption("freeCam") || Game.HasTag("a"));
    Read(R"("lo":{"freeCam":"1","tags":"a,b"})");
    EXPECT_TRUE(Game.HasTag("b"));
    EXPECT_EQ(Game.GetOption("freeCam"), "1");
    // Tags arrive among the options but are split at the comma and kept apart from them.
    EXPECT_FALSE(Game.HasOption("tags"));
    Game.SetOption("fog", "2");
    // Setting an empty value removes the option.
    Game.SetOption("freeCam", {});
    EXPECT_TRUE(Game.HasOption("fog"));
    EXPECT_FALSE(Game.HasOption("freeCam"));
    // A record without options drops the one set by hand, but the tags stay.
    Read();
    EXPECT_FALSE(Game.HasOption("fog"));
    EXPECT_TRUE(Game.HasTag("a"));
}

TEST_F(BattleTest, AChallengeIsACopyFromTheRules) {
    const auto rule = std::make_shared<ChallengeMode>();
    rule->UpdateFromJSON(engine::Json::Parse(R"({"ID":"dark","title":"Dark","desc":"No light.","l":2})"));
    // Progress belongs to the rule. The battle's copy starts without it, and a later change of the
    // title does not reach the copy.
    rule->Completed = true;
    Rules->ChallengeModes.Set("dark", rule);
    Read(R"("chl":"dark")");
    rule->Title = "Changed";
    EXPECT_EQ(Game.ChallengeMode->Title, "Dark");
    EXPECT_EQ(Game.ChallengeMode->Level, 2);
    EXPECT_FALSE(Game.ChallengeMode->Completed);
    // An unknown name clears the challenge of the record before instead of leaving it in place.
    Read(R"("chl":"unknown")");
    EXPECT_FALSE(Game.ChallengeMode);
}

}  // namespace
