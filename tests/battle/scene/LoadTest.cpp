#include "battle/board/BattleExits.h"
#include "battle/scene/EmptyBoardTest.h"
#include "battle/scene/camera/LevelCamera.h"
#include "battle/scene/level/GameMapObject.h"
#include "battle/scene/level/GameObstacle.h"
#include "battle/scene/level/LevelTemplate.h"
#include "battle/scene/tiles/PathFinding.h"
#include "engine/scene/SceneLighting.h"
#include "support/ExpectedLog.h"

#include <fmt/format.h>

namespace {

class LoadTest : public EmptyBoardTest {
  protected:
    struct Exits : BattleExits {
        int Loaded = 0, Summaries = 0;
        void LevelLoaded() override { ++Loaded; }
        void ShowSummary(const engine::Json&, Callback) override { ++Summaries; }
    };
    void SetUp() override {
        EmptyBoardTest::SetUp();
        BattleExits::Use(&Told);
        Board->CameraTarget = Load("<use template=\"battle/scene/camera/LevelCamera\"/>").Get<LevelCamera>();
    }
    void TearDown() override {
        BattleExits::Forget(Told);
        EmptyBoardTest::TearDown();
    }
    static engine::Json Reply(const std::string& game, const std::string& more = "\"user\": {}") {
        return engine::Json::Parse(fmt::format(
            R"({{"game": {{"ID": 7, "tn": "wood", "b": [1, 1, 6, 4], "lm": "battle_road"{}}}, {}}})", game,
            more));
    }
    int FramesToLoad() {
        for (int frames = 0; frames < 50; ++frames) {
            if (Board->IsLevelLoaded()) return frames;
            Frames(1, 0.02);
        }
        return -1;
    }
    Exits Told{};
};

constexpr const char* Things = R"(, "to": "camp,dusk", "lmd": {"gate": "0"}, "cam": "3,2",
    "os": ["2,2|rock|2,1|1|0|90", "3,2|rock|1,1|0|0|0", "far|away|1,1|0|0|0", "5,3||1,1|1|0|0"],
    "obs": {"vortex": {"1": [2, 2]}})";

TEST_F(LoadTest, ABoardIsBuiltOverSeveralFrames) {
    Board->Init(Reply(Things));
    EXPECT_FALSE(Board->IsLevelLoaded());
    EXPECT_EQ(FramesToLoad(), 9 + 4);
    EXPECT_EQ(Told.Loaded, 1);
    EXPECT_TRUE(ExpectedLog::Has("BOARD MODEL NOT FOUND: wood"));
    EXPECT_TRUE(ExpectedLog::Has("OBSTACLE DAMAGED: far|away"));
    EXPECT_TRUE(ExpectedLog::Has("OBJECT MODEL NOT FOUND: vortex"));

    EXPECT_EQ(Board->GameID(), 7);
    EXPECT_EQ(Board->LevelBounds.MaxX, 6);
    EXPECT_EQ(Board->MusicName, "battle_road");
    const engine::Object& place = Board->GameBoard->Host();
    EXPECT_TRUE(place.Find("camp"));
    EXPECT_FALSE(place.Find("gate")->IsActive());
    EXPECT_FLOAT_EQ(engine::SceneLighting::Now().AmbientIntensity, 0.25F);
    EXPECT_EQ(Board->CameraTarget->MinPosition.z, Board->CameraTarget->MaxPosition.z);  // all 4 rows fit

    GameObstacle* wide = Board->GetObstacle({2, 2});
    GameObstacle* later = Board->GetObstacle({3, 2});
    ASSERT_TRUE(wide && later);
    EXPECT_NE(wide, later);
    EXPECT_EQ(later->Host().Transform().Position(), Board->TilePosition({3, 2}));
    EXPECT_FALSE(Board->GetObstacle({0, 0}));
    EXPECT_TRUE(Board->RemoveObstacle({2, 2}));
    EXPECT_EQ(Board->GetObstacle({3, 2}), later);
    EXPECT_FALSE(Board->RemoveObstacle({2, 2}));
}

TEST_F(LoadTest, AnotherLoadEndsTheOneThatRuns) {
    Board->Init(Reply(Things));
    Frames(8, 0.02);
    Board->Init(Reply(""));
    EXPECT_EQ(FramesToLoad(), 9);
    Frames(20, 0.02);
    EXPECT_EQ(Told.Loaded, 1);
    EXPECT_FALSE(Board->GetObstacle({5, 3}));
    EXPECT_EQ(Board->Host().GetAllBelow<LevelTemplate>(engine::Parts::All).size(), 1U);
}

TEST_F(LoadTest, ABattleThatIsOverShowsItsSummary) {
    Board->Init(Reply(R"(, "to": "dusk", "st": "Completed")"));
    EXPECT_EQ(FramesToLoad(), 9);
    EXPECT_EQ(Told.Loaded, 0);
    EXPECT_EQ(Told.Summaries, 1);
    EXPECT_NE(engine::SceneLighting::Now().AmbientIntensity, 0.25F);
}

}  // namespace
