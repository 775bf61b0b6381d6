#include "battle/scene/EmptyBoardTest.h"
#include "battle/scene/level/GameMapObjectFire.h"
#include "battle/scene/level/GameMapObjectZone.h"
#include "battle/scene/level/GameObstacle.h"
#include "engine/data/JsonWriter.h"
#include "engine/data/Random.h"
#include "engine/scene/SpriteRenderer.h"

#include <glm/geometric.hpp>

namespace {

engine::Json Text(const std::string& text) {
    return engine::Json::Parse(engine::JsonWriter().BeginArray().Value(text).EndArray().Text())[0];
}

class MapObjectTest : public EmptyBoardTest {
  protected:
    void SetUp() override {
        EmptyBoardTest::SetUp();
        Board->TileManager->Init({{0, 0}, {9, 9}}, 9, 9, Units, Obstacles);
    }
    UnitMap Units{};
    ObstacleMap Obstacles{};
};

TEST_F(MapObjectTest, AnObstacleIsReadFromItsRecordOrLeftOut) {
    auto& obstacle =
        *Put("<object name=\"rock\"><GameObstacle Name=\"Rock\" Size=\"2 3\" RotateObject=\"Part\"/>"
             "<object name=\"Part\"/></object>")
             .Get<GameObstacle>();
    engine::JsonWriter upload;
    obstacle.ToJSON(upload);
    EXPECT_EQ(upload.Text(), R"({"filename":"rock","sizex":2,"sizey":3,"name":"Rock","blocklos":0})");

    ASSERT_TRUE(obstacle.Init(Text("3,4|rock|2,1|1|0|90")));
    EXPECT_EQ(obstacle.Positions, (std::vector<Coordinate>{{3, 4}, {4, 4}}));
    EXPECT_TRUE(obstacle.BlockLOS);
    EXPECT_FALSE(obstacle.Invert);
    EXPECT_NEAR(obstacle.RotateObject->Transform().LocalAngles().y, 90, 0.01F);

    const glm::vec3 before = obstacle.Host().Transform().Position();
    ASSERT_TRUE(obstacle.Init(Text("3,4||1,3|0|1|")));
    EXPECT_EQ(obstacle.Positions, (std::vector<Coordinate>{{3, 4}, {3, 5}, {3, 6}}));
    obstacle.AdjustPosition();
    EXPECT_EQ(obstacle.Host().Transform().Position() - before, glm::vec3(0, 0, 4));
    EXPECT_NEAR(obstacle.Host().Transform().Forward().x, 1, 1e-5F);

    for (const char* damaged : {"", "3,4|rock", "x,4|rock|1,1|0|0|0", "3|rock|1,1|0|0|0",
                                "3,4|rock|1,1|0|0|left", "3,4|rock|99999999,99999999|0|0|0"})
        EXPECT_FALSE(obstacle.Init(Text(damaged))) << damaged;
}

TEST_F(MapObjectTest, AZoneColoursItsTiles) {
    auto& zone =
        *Put(R"xml(<object name="zone"><GameMapObjectZone tileSprite="Tiles" ColorGreen="#00FF00" ColorRed="#FF0000"/>
        <object name="Tiles"><SpriteRenderer/></object></object>)xml")
             .Get<GameMapObjectZone>();
    const engine::SpriteRenderer& tiles = *zone.tileSprite;
    zone.Init(engine::Json::Parse(R"([1, 1, 3, 2, "g"])"), true);
    EXPECT_EQ(zone.Host().Transform().Position(), Board->TilePosition({1, 1}));
    EXPECT_EQ(tiles.Host().Transform().LocalPosition(), glm::vec3(2, 0.1F, 1));
    EXPECT_LT(glm::distance(tiles.Size, glm::vec2(6.1F, 4.1F)), 1e-5F);
    EXPECT_EQ(tiles.Color.G, 1);
    zone.Refresh(engine::Json::Parse(R"([4, 4, 1, 1, "?"])"));
    EXPECT_EQ(zone.Host().Transform().Position(), Board->TilePosition({4, 4}));
    EXPECT_EQ(tiles.Color.G, 1);
}

TEST_F(MapObjectTest, AFireSpreadsToTheNearestPointFirst) {
    engine::Random::Seed(7);
    std::string points;
    for (int i = 0; i < 12; ++i)
        points += "<object at=\"" + std::to_string(10 * (i + 1)) +
                  " 0 0\"><GameMapObjectTag Label=\"fire\"/></object>";
    Put("<object name=\"Place\">" + points +
        "<object at=\"1 0 0\"><GameMapObjectTag Label=\"speech\"/></object></object>");
    const auto burns = [&](bool instant) {
        auto& fire = *Put("<object><GameMapObjectFire FlameSpreadTemplate=\"template:Obstacles/default\" "
                          "InitialSpreadDelay=\"1\" "
                          "SpreadDistanceDelayModifier=\"0.1\"/></object>")
                          .Get<GameMapObjectFire>();
        fire.Init(engine::Json::Parse("[4, 4]"), instant);
        return engine::Ref<engine::Object>(fire.Host());
    };
    const auto known = burns(true), fresh = burns(false);
    Frames(2);
    EXPECT_GE(known->ChildCount(), 5);
    EXPECT_LE(known->ChildCount(), 12);
    EXPECT_EQ(fresh->ChildCount(), 0);
    Frames(20);  // one second, and one more for each 10 units of distance
    EXPECT_EQ(fresh->ChildCount(), 1);
    EXPECT_NEAR(fresh->Child(0)->Transform().Position().x - Board->Host().Transform().Position().x, 10,
                1e-3F);
    Frames(45);
    EXPECT_EQ(fresh->ChildCount(), 5);
}

}  // namespace
