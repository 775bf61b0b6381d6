// The player's orders to the local server, whose answers come late, damaged or not at all.
#include "ServerBattle.h"

// Runs one battle against the local server for each fault in the list below. Every kind of order
// is spoiled once through Spoil, and the client must take orders again afterwards. At the end a
// turn without a fault shows whether both boards still agree.
class LostAnswersTest : public ServerBattleTest, public testing::WithParamInterface<const char*> {
  protected:
    void SetUp() override { SignIn(Exits); }

    // Fails with the name of the order that blocked the client, since many waits look alike.
    void Settle(const std::string& after) {
        ASSERT_TRUE(Until([&] { return TakesOrders(); }, 0.1)) << "no order is taken after " << after;
    }
    template <class Order>
    void Spoil(const std::string& name, Order order) {
        const int sent = Sent(name);
        // The parameter is a piece of JSON without braces, which completes the fault set here. It
        // has to be set before the order is given, or the request would be gone already.
        Server.Control("fault", std::string(R"({"page":"play","a":"actions",)") + GetParam() + "}");
        order();
        Settle(name);
        EXPECT_GT(Sent(name), sent) << "nothing was ordered";
        // Three errors within 10 seconds would make the client load all its data again.
        Live(11);
    }
    void EndTurn() {
        Board->EndTurn();
        Settle("a turn");
    }
    static int Sent(const std::string& name) { return ExpectedLog::Count("A0t=" + name); }
    GameHero& Hero() const { return *Board->PlayerHeroes().front(); }

    Reloads Exits{};
};

TEST_P(LostAnswersTest, TheNextOrderIsTakenAndTheBoardMatchesTheServers) {
    Hub->Battles.NewGameSingle(6, 1, 0, {}, nullptr);
    ASSERT_TRUE(Until([&] { return Board->IsLevelLoaded(); }));
    Settle("the load");
    Spoil("mv", [&] {
        // Looks for tiles within reach and takes the one three to the right, which must be free:
        // the node is used without a check.
        const auto way = Board->PathFinding->GetValidMoveNodes(Hero(), Hero().Pos(), 5, false);
        Hero().OrderMove(*way->GetNode(Hero().Pos() + Coordinate(3, 0)));
    });
    EndTurn();
    Spoil("plc", [&] {
        Hero().Select();
        const auto& hand = Board->Table.PlayerHand();
        // A card that neither attacks nor costs a discard can be played without further choices.
        // The hand must hold one, as the result is used at once.
        Board->Table.PlayCard(*std::find_if(hand.begin(), hand.end(), [](const auto& card) {
            return card->Attack == ServerCard::AttackType::No && card->PlayDiscard == 0;
        }));
    });
    Board->ComputePathfinding();
    // Whether an enemy stands in reach depends on the turns before, so the attack is left out if
    // there is none.
    if (!Hero().TargetsMelee.empty())
        Spoil("atk", [&] { Hero().OrderAttack(AttackType::Melee, *Hero().TargetsMelee.front(), {}); });
    Spoil("eti", [&] { Board->EndTurn(); });
    EndTurn();
    // Counted only now, because boards may differ for a while after a fault. The last turn must
    // add an agreement and no new difference.
    const int differences = ExpectedLog::Count("GAME SYNC: FAIL"),
              agreed = ExpectedLog::Count("GAME SYNC: OK");
    EndTurn();
    EXPECT_EQ(ExpectedLog::Count("GAME SYNC: FAIL"), differences);
    EXPECT_GT(ExpectedLog::Count("GAME SYNC: OK"), agreed);
}

INSTANTIATE_TEST_SUITE_P(
    Faults, LostAnswersTest,
    testing::Values(R"("do":"late","seconds":14)", R"("do":"drop")", R"("do":"drop","carriedOut":1)",
                    R"("do":"cut")", R"("do":"cut","carriedOut":1)", R"("do":"status","status":500)",
                    R"("do":"status","status":500,"carriedOut":1)",
                    R"("do":"body","body":"{\"t\":1}","carriedOut":1)",
                    R"("do":"body","body":"{\"actions\":[]}","carriedOut":1)",
                    R"("do":"body","body":"{\"actions\":[{\"t\":\"?\"}]}","carriedOut":1)"));

class OtherBoardTest : public ServerBattleTest {
  protected:
    Reloads Exits{};
};

TEST_F(OtherBoardTest, ABoardThatDiffersFromTheServersIsReportedAndLoadedAgain) {
    SignIn(Exits);
    Hub->Battles.NewGameSingle(6, 1, 0, {}, nullptr);
    ASSERT_TRUE(Until([&] { return TakesOrders(); }, 0.1));
    GameHero& hero = *Board->PlayerHeroes().front();
    // Changes the life on the client alone, so the next comparison with the server has to fail.
    hero.UpdateStat(Stat::Life, hero.Life() + 1);
    Board->EndTurn();
    EXPECT_TRUE(Until([&] { return ExpectedLog::Has("a=gamedata") && TakesOrders(); }, 0.1));
    // The report must also have reached the server, not just the client's own log.
    EXPECT_TRUE(Until([&] { return Server.Control("journal", "").find("GAMESYNC") != std::string::npos; }));
}
