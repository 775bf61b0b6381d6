/*
 * Builds the boards and obstacles and checks the position of their points against the tiles they
 * belong to. EachPoint places the parts of a model in its rest pose and hands each corner of each
 * face to a check. A tile is 2 units wide, so a board centred on the origin reaches from -SizeX to
 * SizeX.
 */
#include "figures/kit/Mesh.h"
#include "figures/places/Board.h"
#include "figures/places/Obstacle.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

using glm::vec3;

// Places and Parts share their index. A point is visited once for each face that uses it, and
// points without a face are left out.
void EachPoint(const Model& model, const std::function<void(vec3)>& visit) {
    std::vector<glm::mat4> places = model.Places(model.RestPose());
    for (size_t i = 0; i < places.size(); ++i)
        for (const Shape::Face& f : model.Parts[i].Solid.Faces)
            for (int point : {f.A, f.B, f.C})
                visit(vec3(places[i] * glm::vec4(model.Parts[i].Solid.Points[size_t(point)], 1)));
}

class Boards : public testing::TestWithParam<Board (*)()> {};

TEST_P(Boards, NothingStandsOnTilesOrHidesThem) {
    Board board = GetParam()();
    EXPECT_GE(board.SizeX, 10);
    EXPECT_GE(board.SizeY, 8);
    // A floor size of 0 means that the floor is as large as the board.
    const glm::vec2 floor(board.FloorX ? board.FloorX : board.SizeX,
                          board.FloorY ? board.FloorY : board.SizeY);
    int tall = 0, hiding = 0;
    vec3 low(0), high(0);
    EachPoint(board.Solid, [&](vec3 p) {
        low = glm::min(low, p);
        high = glm::max(high, p);
        // The distance to the floor's rectangle, 0 for points above it. A point 2 units outside
        // may rise to 1.2 + 2.3 = 3.5 before it counts as hiding.
        float away = glm::length(glm::max(glm::abs(glm::vec2(p.x, p.z)) - floor, glm::vec2(0)));
        tall += away == 0 && p.y > 0.5f;
        // The camera looks down steeply: what is higher than this covers tiles behind it.
        hiding += away > 0 && p.y > 1.2f + 1.15f * away;
    });
    EXPECT_EQ(tall, 0);
    EXPECT_EQ(hiding, 0);
    // The land reaches further than the camera sees.
    EXPECT_LT(low.x, -float(board.SizeX) - 40);
    EXPECT_GT(high.z, float(board.SizeY) + 40);
}

INSTANTIATE_TEST_SUITE_P(All, Boards, testing::ValuesIn(AllBoards()));

TEST(Obstacles, StayWithinTheirTiles) {
    for (auto& make : AllObstacles()) {
        Obstacle obstacle = make();
        SCOPED_TRACE(obstacle.Solid.Name);
        EXPECT_GE(obstacle.Solid.Find("RotateObject"), 0);
        EXPECT_GE(obstacle.Solid.Find("Speech"), 0);
        EachPoint(obstacle.Solid, [&](vec3 p) {
            // Above a height of 1, leaves may reach further over the border.
            float over = p.y > 1 ? 0.5f : 0.2f;
            ASSERT_GT(p.x, -1 - over);
            ASSERT_GT(p.z, -1 - over);
            // The origin is the middle of the first tile, so an obstacle two tiles wide covers -1
            // to 3 and may reach 3.2, or 3.5 higher up. A failed ASSERT leaves the lambda for this
            // point alone; the visit goes on.
            ASSERT_LT(p.x, 2 * obstacle.SizeX - 1 + over);
            ASSERT_LT(p.z, 2 * obstacle.SizeY - 1 + over);
        });
        for (const Model& look : obstacle.Looks)
            EachPoint(look, [&](vec3 p) {
                const float over = p.y > 1 ? 0.5f : 0.2f;
                // Looks are centred on the origin instead: two tiles cover -2 to 2.
                ASSERT_LT(std::abs(p.x), obstacle.SizeX + over) << look.Name;
                ASSERT_LT(std::abs(p.z), obstacle.SizeY + over) << look.Name;
            });
    }
}

}  // namespace
