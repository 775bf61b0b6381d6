/*
 * Checks the searches on the tiles: routes within a number of movement points, the tiles offered
 * to a large unit, straight lines and the line of fire. Hero stands at {4, 4}, and each test
 * places things around it before it searches. A route is a string of digits, where digit d is a
 * step of d % 3 - 1 in x and 1 - d / 3 in y: 5 goes to {5, 4}, 2 to {5, 5} and 4 nowhere.
 */
#include "TilesTest.h"
#include "battle/scene/tiles/PathFinding.h"
#include "battle/scene/tiles/RangeTargetCheckLOS.h"

namespace {

class PathFindingTest : public TilesTest {
  protected:
    std::string Route(const Coordinate& to, int32_t movement) {
        const auto paths = Finder().GetValidMoveNodes(*Hero, Hero->Pos(), movement, false);
        const auto node = paths->GetNode(to);
        return node ? fmt::format("{}", fmt::join(node->Steps(), "")) : "";
    }
};

TEST_F(PathFindingTest, EachPathHasFixedStepsRoundUnitsAndObstacles) {
    // Gives back a function, so that the enemy is placed after ClearBoard and not while the table
    // is built. life is copied, as it is gone once foe returns.
    const auto foe = [this](int32_t life) { return [this, life] { AddHero(2, 900, {5, 4}, life); }; };
    const auto free = [] {};
    // The rows with 3 points fix the price of a diagonal step: two of them fit, but two and a
    // straight one to {7, 6} do not, so it costs more than 1 and at most 1.5.
    const struct {
        const char* Name;
        Coordinate To;
        int32_t Move;
        std::function<void()> Stands;
        std::string Sent;
    } ways[]{
        {"a bend", {6, 5}, 5, free, "25"},
        {"a longer one", {7, 5}, 5, free, "255"},
        {"to the left", {1, 5}, 5, free, "033"},
        {"between two obstacles",
         {5, 5},
         5,
         [this] {
             AddObstacles({{5, 4}, {4, 5}});
         },
         "2"},
        {"round an enemy", {6, 4}, 5, foe(10), "28"},
        {"over a fallen one", {6, 4}, 5, foe(0), "55"},
        {"round a wall",
         {6, 4},
         9,
         [this] {
             // The wall fills x 5 from y 2 to 6. 112877 goes to {4, 6}, past its end by {5, 7} and
             // {6, 6}, then twice down to {6, 4}.
             AddObstacles({{5, 2}, {5, 3}, {5, 4}, {5, 5}, {5, 6}});
         },
         "112877"},
        {"a large unit",
         {7, 4},
         5,
         [this] {
             // The unit also covers the next tile in x and y. At {5, 4} it would touch the
             // obstacle on {6, 4}, so it goes by {5, 5} and {6, 5}.
             SetSize(*Hero, {2, 2});
             AddObstacles({{6, 4}});
         },
         "258"},
        {"three points are no two and a half diagonals", {7, 6}, 3, free, ""},
        {"three straight steps", {7, 4}, 3, free, "555"},
        {"two diagonal ones", {6, 6}, 3, free, "22"},
        {"low things are in the way too",
         {5, 4},
         1,
         [this] {
             AddObstacles({{5, 4}}, false);
         },
         ""},
    };
    for (const auto& way : ways) {
        SCOPED_TRACE(way.Name);
        ClearBoard();
        way.Stands();
        EXPECT_EQ(Route(way.To, way.Move), way.Sent);
    }
}

TEST_F(PathFindingTest, AWayBeginsOutsideTheBoardOnlyIfAllowed) {
    PathFinding& finder = Finder();
    // A start that is not allowed gives null, while a good start without points gives a result
    // with no nodes, as the last check shows.
    EXPECT_EQ(finder.GetValidMoveNodes(*Hero, {-2, 4}, 3, false), nullptr);
    EXPECT_EQ(finder.GetValidMoveNodes(*Hero, {-3, 4}, 3, true), nullptr);
    const auto in = finder.GetValidMoveNodes(*Hero, {-1, 4}, 1, true);
    ASSERT_TRUE(in);
    EXPECT_EQ(in->PathNodes.size(), 1U) << "other tiles beside the board are none to go to";
    EXPECT_TRUE(in->GetNode({0, 4}));
    EXPECT_TRUE(finder.GetValidMoveNodes(*Hero, {4, 4}, 0, false)->PathNodes.empty());
}

TEST_F(PathFindingTest, ALargeUnitCanBeSentToEachTileThatItWouldCover) {
    SetSize(*Hero, {2, 2});
    // One point takes the unit to {5, 4}, where it covers x 5 to 6 and y 4 to 5. So {6, 5} leads
    // to that node, and {7, 4} is out of reach.
    const auto covered = Finder().GetValidMoveNodes(*Hero, {4, 4}, 1, false)->CopyWithExtraSizeNodes({2, 2});
    EXPECT_EQ(covered.Get({6, 5})->Pos, Coordinate(5, 4)) << "the tile that it covers from there";
    EXPECT_EQ(covered.Get({7, 4}), nullptr);
}

TEST_F(PathFindingTest, ALineEndsBeforeTheFirstHighObstacle) {
    AddObstacles({{6, 4}}, false);
    AddObstacles({{7, 4}});
    AddHero(2, 900, {5, 4});
    PathFinding& finder = Finder();
    // The hero on {5, 4} and the low obstacle on {6, 4} let the line pass; the high one on {7, 4}
    // ends it one tile earlier.
    EXPECT_EQ(finder.GetCoordLineLast({4, 4}, 5), Coordinate(6, 4));
    EXPECT_EQ(finder.GetCoordLineLast({4, 4}, 2), Coordinate(8, 8));
    EXPECT_EQ(finder.GetCoordLineLast({0, 4}, 3), Coordinate(0, 4));
    // 4 is a step of zero and the others lie outside 0 to 8, so the line stays at its start.
    for (const int32_t none : {4, -1, 9}) EXPECT_EQ(finder.GetCoordLineLast({4, 4}, none), Coordinate(4, 4));
    finder.ReCompute({});
    EXPECT_EQ(finder.GetCoordLineLast({4, 4}, 5), Coordinate(8, 4));
}

TEST_F(PathFindingTest, OnlyLivingHeroesAndHighObstaclesBlockTheLineOfFire) {
    const struct {
        const char* Name;
        std::function<void()> Stands;
        // The number of blocked tiles that the line may cross: 1 lets one high obstacle pass but
        // not two. The ends do not count.
        int32_t MayStandThere;
        bool Sees;
    } lines[]{{"nothing", [] {}, 0, true},
              {"a hero",
               [this] {
                   AddHero(3, 900, {6, 4});
               },
               0, false},
              {"a fallen one",
               [this] {
                   AddHero(3, 900, {6, 4}, 0);
               },
               0, true},
              {"a low thing",
               [this] {
                   AddObstacles({{6, 4}}, false);
               },
               0, true},
              {"a high one",
               [this] {
                   AddObstacles({{6, 4}});
               },
               0, false},
              {"one that may be there",
               [this] {
                   AddObstacles({{6, 4}});
               },
               1, true},
              {"two, and one may",
               [this] {
                   AddObstacles({{6, 4}, {7, 4}});
               },
               1, false},
              {"both ends",
               [this] {
                   AddObstacles({{4, 4}, {8, 4}});
               },
               0, true}};
    for (const auto& line : lines) {
        SCOPED_TRACE(line.Name);
        ClearBoard();
        line.Stands();
        const GameHero& target = AddHero(2, 900, {8, 4});
        RangeTargetCheckLOS atHero(Board->_gameUnitsMap, Board->_obstacles, Hero, &target);
        RangeTargetCheckLOS atTile(Board->_gameUnitsMap, Board->_obstacles, Hero, target.Pos());
        EXPECT_EQ(Coordinates::Line(Hero->Pos(), target.Pos(), atHero, line.MayStandThere), line.Sees);
        EXPECT_EQ(Coordinates::Line(Hero->Pos(), target.Pos(), atTile, line.MayStandThere), line.Sees);
    }
}

}  // namespace
