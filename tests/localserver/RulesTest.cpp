/*
 * Plays short battles on small drawn boards and checks which orders the rules accept, what they
 * cost and what they do to the units. A test mostly draws a board, gives orders by the letters of
 * the units and reads the result back through At. An order returns an empty text when it was
 * carried out, and otherwise the reason against it. Lives outlast a new board and are read when a
 * unit is added, so they are set before that.
 */
#include "Skirmish.h"
#include "battle/opponent/Judgement.h"

#include <algorithm>
#include <set>

namespace {

class RulesTest : public Skirmish {};

TEST_F(RulesTest, OrdersThatCannotBePlayedAreRefusedWithTheirReason) {
    Draw({"s.......",  //
          ".x......",  //
          "g.F.A..c",  //
          ".#.....b"});
    // The orders are given while the list is being built. A refused order is not carried out, so
    // each one meets the same board, with F on (2, 1). In the steps, 5 leads right, 3 left, 2 up
    // and to the right and 7 down, so "77" would end below the lowest row; 4 and 9 are no steps at
    // all.
    const std::vector<std::pair<std::string, std::string>> refused{
        {Walk('F', "59"), "There is no such step"},
        {Walk('F', "54"), "There is no such step"},
        {Walk('F', ""), "These steps do not lead there"},
        {Try({.Does = Order::Kind::Move, .Unit = At('F').ID, .At = {0, 0}, .Steps = "5"}),
         "These steps do not lead there"},
        {Walk('F', "0"), "Something is in the way"},   // a rock
        {Walk('F', "55"), "Something is in the way"},  // a friend
        {Walk('F', "77"), "Something is in the way"},  // the rim
        {Walk('F', "151111"), "Something is in the way"},
        {Walk('F', "125555"), "This is too far"},
        {Walk('g', "5"), "This is not your hero"},
        {Try({.Does = Order::Kind::Move, .Unit = 5, .At = {3, 1}, .Steps = "5"}), "There is no such hero"},
        {Strike('F', 'A'), "This is not an enemy"},
        {Strike('F', 'b'), "This is not an enemy"},  // a bystander
        {Strike('F', 'g'), "Target is not adjacent"},
        {Strike('F', 'g', true), "Out of range or out of sight"},
        {Strike('A', 'g', true), "Out of range or out of sight"}};
    for (const auto& [reason, expected] : refused) EXPECT_EQ(reason, expected);

    EXPECT_EQ(Walk('F', "3"), "");
    EXPECT_EQ(Strike('F', 'g'), "");
    EXPECT_EQ(Strike('F', 'g'), "No attacks left");
    NextTurn();
    EXPECT_EQ(Walk('F', "5"), "This is not your hero");
    EXPECT_EQ(Strike('g', 'F'), "");
}

TEST_F(RulesTest, LongWalksTakeBothMovesAndStrikesLeaveOne) {
    // A straight step costs 10 and a diagonal one 15, as the path costs further down show. "22"
    // thus costs 30 and leaves one of the two moves, while "225" costs 40 and takes both.
    const std::vector<std::tuple<std::string, int>> walks{
        {"555", 1}, {"22", 1}, {"25", 1}, {"225", 0}, {"55555", 0}};
    for (const auto& [steps, left] : walks) {
        Draw({"........", "........", "........", "F......."});
        EXPECT_EQ(Walk('F', steps), "");
        EXPECT_EQ(At('F').MovesLeft, left) << steps;
    }
    Draw({"Fg......"});
    EXPECT_EQ(Strike('F', 'g'), "");
    EXPECT_EQ(At('F').MovesLeft, 1);
    Draw({"F.......", "g......."});
    EXPECT_EQ(Strike('F', 'g'), "");
    EXPECT_EQ(Walk('F', "555"), "This is too far");
    EXPECT_EQ(Walk('F', "55"), "");
    EXPECT_EQ(At('F').MovesLeft, 0);
}

// The hero is shut in by rocks, but may step diagonally between two of them.
TEST_F(RulesTest, PathsCutCornersAndTakeTheShortestWay) {
    Draw({"x.......",  //
          "Fx......",  //
          "x......."});
    const std::map<Tile, Path> paths = Fight->PathsOf(At('F'));
    // F starts on (0, 1). One diagonal step leads to (1, 2) and a second one down to (2, 1), which
    // makes 15 + 15 = 30; (4, 2) costs 15 + 3 * 10 = 45. His own tile is not among the paths, and
    // (5, 2) would cost 55, which is out of reach.
    EXPECT_EQ(paths.at({1, 2}).Steps, "2");
    EXPECT_EQ(paths.at({2, 1}).Cost, 30);
    EXPECT_EQ(paths.at({4, 2}).Cost, 45);
    EXPECT_FALSE(paths.contains({0, 1}));
    EXPECT_FALSE(paths.contains({5, 2}));
}

TEST_F(RulesTest, ShotsNeedRangeSightAndDistance) {
    // A rock leaves the view open; a tree or another unit closes it. On the first board with two
    // trees, they stand on the diagonal from (0, 0) to (3, 3). On the second, the line passes
    // between them, through the point where their corners meet.
    const std::vector<std::pair<std::vector<std::string>, bool>> boards{
        {{"A....g.."}, true},
        {{"A.....g."}, false},
        {{"Ag......"}, false},
        {{"A..x.g.."}, true},
        {{"A..#.g.."}, false},
        {{"A..w.g.."}, false},
        {{"...g....", "..#.....", ".#......", "A......."}, false},
        {{"...g....", ".#......", "..#.....", "A......."}, true},  // exactly through the corners
        {{"....g...", "........", "........", "A......."}, true},  // the distance is 5, the range 5.25
        {{"....g...", "........", "........", "........", "A......."}, false}};
    for (const auto& [rows, isSeen] : boards) {
        Draw(rows);
        EXPECT_EQ(Strike('A', 'g', true), isSeen ? "" : "Out of range or out of sight") << rows.front();
    }
}

TEST_F(RulesTest, AverageDamageIsTheExpectedDamage) {
    Draw({"Ro......"});
    const Swing swing{.By = At('R').ID, .From = At('R').At};
    const double expected = Fight->ExpectedDamage(swing, At('o'));
    const int life = At('o').Life;
    double sum = 0;
    std::set<int> seen;
    constexpr int Blows = 4000;
    // The copy keeps the battle as it was before the first blow. Each round restores it with other
    // dice, so the target has its full life every time. The letters still find their units only
    // because the IDs are restored as well.
    Battle before = *Fight;
    for (int i = 0; i < Blows; ++i) {
        Fight.emplace(Rules(), [&] {
            Json saved = before.Now().Save();
            saved["dice"] = Json::List({i, 0});
            return saved;
        }());
        EXPECT_EQ(Strike('R', 'o'), "");
        seen.insert(life - At('o').Life);
        sum += life - At('o').Life;
    }
    EXPECT_NEAR(sum / Blows, expected, 0.05);
    // Critical hits deal 9, 10.5 or 12 before armor and 8, 10 or 11 after it: the half is rounded
    // up, which is why 9 is missing from the set.
    EXPECT_EQ(seen, (std::set{5, 6, 7, 8, 10, 11}));  // 6 to 8, critical hits half more, less 1 for armor
}

TEST_F(RulesTest, FallenUnitsDoNotBlockTheWay) {
    Lives = {{'w', 1}, {'F', 1}};
    Draw({"RFw.....",  //
          "xxxxxxxx"});
    EXPECT_EQ(Strike('F', 'w'), "");
    EXPECT_TRUE(At('w').IsGone);
    EXPECT_EQ(Walk('F', "5"), "");
    Add('g', {3, 1});
    NextTurn();
    EXPECT_EQ(Strike('g', 'F'), "");
    EXPECT_FALSE(At('F').Stands());
    EXPECT_FALSE(At('F').IsGone);
    NextTurn();
    EXPECT_EQ(Walk('F', "3"), "Hero is dead");
    // R ends on (2, 1), where F lies, so Raise has to put F on another tile.
    EXPECT_EQ(Walk('R', "55"), "");

    // The fallen hero stands up on a free tile with half his life, and it is the player's turn.
    Fight->Raise();
    EXPECT_EQ(Fight->Now().Active(), Side::Player);
    EXPECT_EQ(At('F').Life, At('F').Own.Life / 2);
    EXPECT_NE(At('F').At, At('R').At);
    EXPECT_EQ(At('F').MovesLeft, 2);
}

TEST_F(RulesTest, AnEliteOnThePlayersSideCannotPlayCards) {
    Draw({"F......."});
    Unit elite = Rules().Muster.Make("goblin", 1);
    Rules().Muster.MakeElite(elite);
    Units['g'] = Fight->Add(elite);
    EXPECT_FALSE(Fight->StatsOf(At('g')).Has("cpc"));
    Fight->ChangeSide(Units['g'], Side::Player);
    EXPECT_TRUE(Fight->StatsOf(At('g')).Has("cpc"));
    NextTurn();
    NextTurn();
    EXPECT_EQ(At('g').Power, 0) << "mana would promise that he can";
}

TEST_F(RulesTest, HiddenUnitsDoNotBlockTheWayAndAppearOnAFreeTile) {
    Draw({"A...g...",  //
          "R..xxxxx"});
    Unit wolf = Rules().Muster.Make("wolf", 1);
    wolf.At = {2, 1};
    wolf.IsHidden = true;
    Units['w'] = Fight->Add(wolf);
    // The hidden wolf is on (2, 1), in the line of the shot and at the end of the walk. When it is
    // shown, R already stands there, so it has to appear on (1, 1); showing it a second time must
    // not move it again.
    EXPECT_EQ(Strike('A', 'g', true), "");
    EXPECT_EQ(Walk('R', "25"), "");
    EXPECT_EQ(At('R').At, At('w').At);
    for (int times = 0; times < 2; ++times) {
        Fight->Show(Units['w']);
        EXPECT_EQ(At('w').At, Tile(1, 1)) << times;
    }
}

TEST_F(RulesTest, AHeroWhoFallsOnRedGroundIsNotHealedByGreenGround) {
    Board ground(Json{{"b", Json::List({0, 0, 7, 5})}});
    ground.Lay({{1, 1}, 3, 1, 'r'});
    ground.Lay({{2, 1}, 3, 1, 'g'});
    // The battle is built by hand because Draw lays no ground. A, who rises from 9 to 10, shows
    // that healing took place in the same two turns that left F at 0.
    Fight.emplace(Rules(), ground, 1);
    Lives = {{'F', 3}, {'A', 9}};
    Add('F', {2, 1});
    Add('A', {3, 1});
    NextTurn();
    NextTurn();
    EXPECT_EQ(At('F').Life, 0);
    EXPECT_EQ(At('A').Life, 10);
}

TEST_F(RulesTest, ASingleHeroGainsMorePower) {
    for (const auto& [row, gained] : {std::pair("F.....g.", 2), {"FA....g.", 1}}) {
        Draw({row});
        const int before = At('F').Power;
        NextTurn();
        NextTurn();
        EXPECT_EQ(At('F').Power - before, gained) << row;
    }
}

TEST_F(RulesTest, LongBattlesHurtEverybodyAndChestsDisappear) {
    Draw({"F..g...c"});
    while (Fight->Now().Round() < 13) {
        EXPECT_EQ(At('c').Stands(), Fight->Now().Round() <= 4);
        NextTurn();
    }
    const int whole = At('F').Own.Life;
    EXPECT_EQ(At('F').Life, whole);
    // The numbers are totals: the rounds take 2, then 4, then 6 life.
    for (const int taken : {2, 6, 12}) {
        NextTurn();
        NextTurn();
        EXPECT_EQ(At('F').Life, whole - taken);
        EXPECT_EQ(At('g').Stands(), taken < 12);
    }
}

TEST_F(RulesTest, ABrokenChestStandsOpenUntilTheTurnEnds) {
    Lives = {{'c', 1}};
    Draw({"Fc.....g"});
    EXPECT_EQ(Strike('F', 'c'), "");
    EXPECT_FALSE(At('c').IsGone);
    NextTurn();
    EXPECT_TRUE(At('c').IsGone) << "or the goblin could stand in it";
}

TEST_F(RulesTest, AHeroDefeatsAGoblin) {
    Draw({"........",  //
          "..F.....",  //
          ".....g.."});
    // Judgement chooses for whichever side has the turn, and each of its orders must pass the
    // rules. The limit keeps a battle that nobody wins from running forever; the checks after the
    // loop then fail.
    for (int orders = 0; orders < 500; ++orders) {
        const auto stands = [&](Side side) {
            return std::ranges::any_of(Fight->Now().Units,
                                       [&](const Unit& unit) { return unit.Stands() && unit.Owner == side; });
        };
        if (!stands(Side::Enemy) || !stands(Side::Player)) break;
        const Order order = Judgement::Next(*Fight);
        ASSERT_EQ(Try(order), "");
        if (Fight->Now().IsTurnOver) Fight->BeginTurn(Nobody);
    }
    EXPECT_TRUE(At('F').Stands());
    EXPECT_FALSE(At('g').Stands());
    EXPECT_LT(Fight->Now().Round(), 25);
}

}  // namespace
