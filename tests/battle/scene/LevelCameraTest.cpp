#include "battle/scene/EmptyBoardTest.h"
#include "battle/scene/camera/LevelCamera.h"
#include "engine/core/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/Camera.h"
#include "foundation/look/GameConfig.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <glm/geometric.hpp>
#include <optional>

namespace {

class LevelCameraTest : public EmptyBoardTest {
  protected:
    void SetUp() override {
        EmptyBoardTest::SetUp();
        engine::Screen::Set({1280, 720}, 320);
        Load("<object name=\"Options\"><GameConfig/><GameOptions/></object>");
        Rig = Load("<use template=\"battle/scene/camera/LevelCamera\"/>").Get<LevelCamera>();
        Rig->SetCameraZone({100, 0, 0}, {12, 10}, false);
        Rig->SetPosition({100, 0, 0});
    }
    glm::vec3 Place() const { return Rig->Host().Transform().Position(); }
    // Sets the width. A hero's panel, a hand of cards and a button cover parts of the board.
    void SetScreen(float width) {
        engine::Screen::Set({width, 720}, 320);
        Covered = {
            {{0, 460}, {280, 260}}, {{width / 2 - 250, 0}, {500, 190}}, {{width - 120, 170}, {110, 110}}};
    }
    bool IsSeen(glm::vec3 point) const {
        return std::ranges::all_of(std::array{0.F, 1.8F}, [&](float height) {
            const glm::vec2 seen = Rig->GameCam->WorldToScreen(point + glm::vec3(0, height, 0));
            return engine::Rect{{0, 0}, engine::Screen::Size()}.Contains(seen) &&
                   std::ranges::none_of(Covered, [&](const auto& part) { return part.Contains(seen); });
        });
    }
    std::vector<engine::Rect> Covered{};
    engine::Ref<LevelCamera> Rig{};
    int Done = 0;
    std::function<void()> Count = [this] { ++Done; };
};

TEST_F(LevelCameraTest, ScreenSizeAndZoomOptionDecideDistanceAndReach) {
    using Screen = GameConfig::ScreenSize;
    using Zoom = ZoomModeOption;
    const struct {
        Screen Size;
        Zoom Mode;
        float Distance, Reach;
    } cases[]{{Screen::Small, Zoom::Far, 0, 10},
              {Screen::Small, Zoom::Close, 5, 10},
              {Screen::Normal, Zoom::Far, -8, 7},
              {Screen::Normal, Zoom::Dynamic, 0, 10},
              {Screen::Big, Zoom::Close, -15, 8}};
    Frames();
    for (const auto& expected : cases) {
        GameConfig::Instance->DeviceScreenSize = expected.Size;
        GameOptions::Instance->ZoomMode = expected.Mode;
        GameOptions::Instance->SettingsUpdated.Raise();
        EXPECT_EQ(Rig->ZoomCamPoint->Transform().LocalPosition().z, expected.Distance);
        EXPECT_EQ(Rig->MaxPosition.x, 100 + expected.Reach);
        EXPECT_EQ(Rig->MinPosition.z, 2 - expected.Reach);
    }
    GameConfig::Instance->DeviceScreenSize = Screen::Normal;
    Rig->ForceZoomFar(true);
    EXPECT_EQ(Rig->ZoomCamPoint->Transform().LocalPosition().z, -8);
    Rig->SetCameraZone({100, 0, 0}, {2, 2}, false);  // too small to move in
    Rig->SetPosition({200, 5, 50});
    EXPECT_EQ(Place(), glm::vec3(100, 0, 0));
    Rig->SetCameraZone({100, 0, 0}, {2, 2}, true);
    Rig->SetPosition({200, 5, 50});
    EXPECT_EQ(Place(), glm::vec3(200, 0, 50));
}

TEST_F(LevelCameraTest, AMoveEndsOnArrivalOrAtOnceIfItIsShortOrTheCameraIsInactive) {
    Rig->MoveToPosition({101, 0, 0}, 1, Count);  // so short a way that the camera stays
    EXPECT_EQ(Done, 1);
    EXPECT_EQ(Place().x, 100);
    Rig->MoveToPosition({106, 0, 0}, 0.3F, Count);
    Frames(2);
    EXPECT_EQ(Done, 1);
    EXPECT_GT(Place().x, 101);
    Frames(20);
    EXPECT_EQ(Done, 2);
    EXPECT_NEAR(Place().x, 106, 0.25F);

    Rig->MoveToPosition({95, 0, 0}, 1, Count, true);
    Rig->Host().SetActive(false);
    EXPECT_EQ(Done, 3);
    EXPECT_EQ(Place().x, 95);
    Rig->MoveToPosition({100, 0, 0}, 1, Count, true);
    EXPECT_EQ(Done, 4);
    EXPECT_EQ(Place().x, 100);
}

TEST_F(LevelCameraTest, APointOutOfViewIsShownAtTheBorderOfTheFreeArea) {
    Rig->MoveToMakePointVisible({101, 0, 1}, Count);
    EXPECT_EQ(Done, 1);
    EXPECT_EQ(Place().x, 100);
    const glm::vec3 point(109, 0, 0);
    Rig->MoveToMakePointVisible(point, Count);
    Frames(60);
    EXPECT_EQ(Done, 2);
    EXPECT_NEAR(Rig->GameCam->WorldToScreen(point).x, 1280 * (1 - Rig->BorderBoxRight), 15);
    Rig->MoveToMakePointVisible({100, 0, -60}, Count);  // behind the camera
    Frames(60);
    EXPECT_EQ(Done, 3);
    EXPECT_LT(Place().z, -2);
}

TEST_F(LevelCameraTest, FramedUnitsAreClearOfPanels) {
    for (const float width : {1280.F, 1560.F, 960.F}) {
        SCOPED_TRACE(width);
        SetScreen(width);
        const glm::vec3 hero(95, 0, 3);
        for (const glm::vec3& way : {glm::vec3(8, 0, 0), {2, 0, 4}, {-6, 0, -4}, {0, 0, -4}}) {
            Rig->SetPosition({100, 0, 0});
            Rig->MoveToFrame({hero, hero + way}, Covered);
            Frames(60);
            EXPECT_TRUE(IsSeen(hero)) << way.x << ' ' << way.z;
            EXPECT_TRUE(IsSeen(hero + way)) << way.x << ' ' << way.z;
            const glm::vec3 there = Place();
            Rig->MoveToFrame({hero, hero + way}, Covered);
            Frames(60);
            EXPECT_LT(glm::distance(Place(), there), 0.5F) << "they are seen already";
        }
        Rig->MoveToFrame({hero, hero + glm::vec3(90, 0, 0)}, Covered);
        Frames(60);
        EXPECT_TRUE(IsSeen(hero)) << "there is no room for both";
    }
}

TEST_F(LevelCameraTest, TheDynamicZoomStepsBackToShowAll) {
    GameConfig::Instance->DeviceScreenSize = GameConfig::ScreenSize::Small;
    const glm::vec3 hero(91, 0, 1), far = hero + glm::vec3(13, 0, -3), near = hero + glm::vec3(4, 0, 0);
    const auto zoom = [&] { return Rig->ZoomCamPoint->Transform().LocalPosition().z; };
    for (const float width : {1280.F, 960.F})
        for (const ZoomModeOption mode : {ZoomModeOption::Close, ZoomModeOption::Dynamic}) {
            SCOPED_TRACE(fmt::format("{} wide, {}", width, engine::EnumName(mode)));
            SetScreen(width);
            GameOptions::Instance->ZoomMode = mode;
            Rig->SetCameraZone({100, 0, 0}, {12, 10}, false);
            Rig->SetPosition(hero);
            const float usual = zoom();
            Rig->MoveToFrame({hero, far}, Covered, {hero, far});
            Frames(90);
            EXPECT_TRUE(IsSeen(hero));
            EXPECT_EQ(IsSeen(far), mode == ZoomModeOption::Dynamic);
            const float back = zoom();
            Rig->UpdateZoomLevel();
            EXPECT_EQ(zoom(), back) << "saved options do not move it";
            Rig->MoveToFrame({hero}, Covered, {hero, far}, false);
            Frames(90);
            EXPECT_EQ(IsSeen(far), mode == ZoomModeOption::Dynamic) << "it comes no nearer for a moment";
            Rig->MoveToFrame({hero, near}, Covered, {hero, near});
            Frames(90);
            EXPECT_NEAR(zoom(), usual, 0.1F) << "there is room again";
        }
}

TEST_F(LevelCameraTest, TheSecondPointIsShownEvenIfLaterOnesDoNotFit) {
    GameConfig::Instance->DeviceScreenSize = GameConfig::ScreenSize::Small;
    SetScreen(960);
    Rig->UpdateZoomLevel();
    const glm::vec3 hero(98, 0, 1), foe = hero + glm::vec3(8, 0, 0);
    Rig->SetPosition(hero);
    Rig->MoveToFrame({hero, foe, hero + glm::vec3(-8, 0, 0), hero + glm::vec3(-8, 0, -2)}, Covered);
    Frames(90);
    EXPECT_TRUE(IsSeen(hero));
    EXPECT_TRUE(IsSeen(foe));
}

TEST_F(LevelCameraTest, OnlyANewViewMovesForFurtherUnits) {
    const glm::vec3 hero(95, 0, 3), behindPanel(90, 0, 9);
    Rig->SetPosition({100, 0, 0});
    const glm::vec3 start = Place();
    for (const bool isNew : {false, true}) {
        Rig->MoveToFrame({hero}, Covered, {hero, behindPanel}, isNew);
        Frames(90);
        EXPECT_EQ(IsSeen(behindPanel), isNew);
        EXPECT_EQ(Place() != start, isNew);
    }
}

// A crypt that the player enters from its far end, close to the enemies.
TEST_F(LevelCameraTest, ANewViewShowsAllUnitsClearOfTheCards) {
    GameConfig::Instance->DeviceScreenSize = GameConfig::ScreenSize::Small;
    GameOptions::Instance->ZoomMode = ZoomModeOption::Dynamic;
    const auto tile = [](int x, int y) { return glm::vec3(89 + 2 * x, 0, 2 * y - 8); };
    const std::vector<glm::vec3> company{tile(6, 7), tile(2, 3), tile(3, 7), tile(9, 7)};
    std::vector<glm::vec3> all = company;
    all.insert(all.end(), {tile(2, 1), tile(5, 1), tile(8, 1)});
    for (const float width : {1280.F, 1560.F, 960.F}) {
        SCOPED_TRACE(width);
        SetScreen(width);
        Rig->SetCameraZone({100, 0, 0}, {12, 7}, false);
        Rig->SetPosition({100, 0, 0});
        Rig->MoveToFrame(company, Covered, all);
        Frames(90);
        for (const glm::vec3& one : all) EXPECT_TRUE(IsSeen(one)) << one.x << ' ' << one.z;
    }
}

// On a tablet, a view of this broad board cannot show all enemies at its right end and also keep the numbers
// over the head of a hero at its left end clear of the panel.
TEST_F(LevelCameraTest, ANewViewShowsAllEnemiesRatherThanTheNumbersOfAThirdHero) {
    GameConfig::Instance->DeviceScreenSize = GameConfig::ScreenSize::Big;
    SetScreen(960);
    const auto tile = [](int x, int y) { return glm::vec3(89 + 2 * x, 0, 2 * y - 8); };
    const std::vector<glm::vec3> company{tile(0, 2), tile(8, 2), tile(0, 5), tile(0, 4)};
    std::vector<glm::vec3> all = company;
    all.insert(all.end(), {tile(12, 3), tile(12, 5), tile(11, 6)});
    Rig->SetCameraZone({101, 0, 0}, {13, 7}, false);
    Rig->SetPosition(company[0]);
    Rig->MoveToFrame(company, Covered, all);
    Frames(90);
    for (const glm::vec3& one : all) EXPECT_TRUE(IsSeen(one)) << one.x << ' ' << one.z;
}

TEST_F(LevelCameraTest, TheViewOfAllUnitsStaysForTheNextHero) {
    GameConfig::Instance->DeviceScreenSize = GameConfig::ScreenSize::Small;
    GameOptions::Instance->ZoomMode = ZoomModeOption::Dynamic;
    const auto tile = [](int x, int y) { return glm::vec3(89 + 2 * x, 0, 2 * y - 8); };
    std::vector<glm::vec3> company{tile(5, 4), tile(4, 3), tile(4, 5)};
    std::vector<glm::vec3> all = company;
    all.insert(all.end(), {tile(3, 0), tile(8, 0), tile(11, 4)});
    for (const float width : {1280.F, 1560.F, 960.F}) {
        SCOPED_TRACE(width);
        SetScreen(width);
        Rig->SetCameraZone({100, 0, 0}, {12, 9}, false);
        Rig->SetPosition({100, 0, 0});
        std::optional<glm::vec3> first;
        for (size_t hero = 0; hero < company.size(); ++hero) {
            Rig->MoveToFrame(company, Covered, all);
            Frames(90);
            const glm::vec3 eye = Rig->GameCam->Host().Transform().Position();
            EXPECT_LT(glm::distance(eye, first.value_or(eye)), 0.5F) << hero;
            if (!first) first = eye;
            std::ranges::rotate(company, company.begin() + 1);
        }
    }
}

TEST_F(LevelCameraTest, NarrowScreensAllShowTheSameWidthOfTheBoard) {
    const auto width = [&](glm::vec2 screen) {
        engine::Screen::Set(screen, 320);
        const auto at = [&](float x) {
            return engine::GroundPoint(Rig->GameCam->ScreenRay({x, screen.y / 2})).x;
        };
        return at(screen.x) - at(0);
    };
    const float broad = width({1080, 720});
    EXPECT_GT(width({1560, 720}), broad + 5);
    EXPECT_NEAR(width({960, 720}), broad, 0.1F);
    EXPECT_NEAR(width({720, 720}), broad, 0.1F);
}

TEST_F(LevelCameraTest, TheCameraMovesFarToFrameAUnit) {
    Rig->SetCameraZone({100, 0, 0}, {90, 90}, true);
    Rig->SetPosition({160, 0, -20});
    Rig->MoveToFrame({{100, 0, 3}}, {});
    Frames(90);
    EXPECT_LT(glm::distance(glm::vec2(Rig->GameCam->WorldToScreen({100, 0, 3})), {640, 360}), 600);
}

TEST_F(LevelCameraTest, TheGroundFollowsTheFinger) {
    Frames();
    GameOptions::Instance->ZoomMode = ZoomModeOption::Far;
    Rig->UpdateZoomLevel();
    const auto hold = [&](glm::vec2 at, engine::InputEvent::Kind what) {
        engine::Input::Feed({.What = what, .Position = at});
        Frames();
        Rig->TrackMovement();
    };
    hold({640, 360}, engine::InputEvent::Kind::Press);
    const glm::vec3 grabbed = engine::GroundPoint(Rig->GameCam->ScreenRay({640, 360}));
    hold({500, 400}, engine::InputEvent::Kind::Move);
    for (int i = 0; i < 60; ++i) hold({500, 400}, engine::InputEvent::Kind::Move);
    EXPECT_LT(glm::distance(engine::GroundPoint(Rig->GameCam->ScreenRay({500, 400})), grabbed), 0.05F);
    Rig->StopTracking();
}

}  // namespace
