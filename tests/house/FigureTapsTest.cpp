// A tap on the board selects the figure that is visible there.
#include "battle/scene/camera/LevelCamera.h"
#include "battle/scene/tiles/HoverGUI.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "engine/core/Screen.h"
#include "engine/input/Input.h"
#include "engine/render/Window.h"
#include "engine/scene/Camera.h"
#include "engine/scene/MeshRenderer.h"
#include "foundation/look/GameConfig.h"
#include "state/cards/ServerCard.h"
#include "support/MadeBattle.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

using engine::Bitmap;

// IsBesideSomebody() searches this far in both directions on each axis, so it looks at a square of
// 41 by 41 pixels around a point.
constexpr int FingerReach = 20;  // pixels

// One set of parameters for the tests. SetUp() opens the window in this size and tells the game's
// configuration the class that goes with it.
struct Display {
    glm::ivec2 Size;
    GameConfig::ScreenSize Class;
};

// A battle with seven figures standing close together, drawn in a real window. The tests find out
// what is visible at a point by comparing pictures with and without a figure, then feed a tap at
// that point and compare the tile that the game picks.
class FigureTaps : public testing::TestWithParam<Display> {
  protected:
    void SetUp() override {
        engine::Window::Instance().Open({"test", GetParam().Size, true});
        engine::Screen::Set(GetParam().Size, 160);
        Battle = std::make_unique<MadeBattle>();
        // Has to be set before UpdateZoomLevel() below, so that the zoom is computed with the
        // class of this display already in place.
        GameConfig::Instance->DeviceScreenSize = GetParam().Class;
        Place.Obstacles.clear();
        Battle->Load(Place);
        Battle->Board->CameraTarget->UpdateZoomLevel();
        Battle->Board->CameraTarget->SetPosition(Grid().GetTilePosition({5, 4}));
        Battle->Hero(1).Select();
        // All figures are seen already; the call is here to switch off their shadows. A shadow
        // would vanish together with its figure, and the ground it falls on would then count as
        // part of the figure.
        for (int id = 1; id <= Count(); ++id) SetSeen(id, true);
        MadeBattle::Frames(1);
    }
    void TearDown() override {
        // The battle goes first, while the window that it was drawn in is still open.
        Battle.reset();
        engine::Window::Instance().Close();
    }
    const TileManager& Grid() const { return *Battle->Board->TileManager; }
    // Ids of figures start at 1 and follow the order of Place.Units, so 1 is the fighter, 3 the
    // goblin at 4,5 and 7 the treant.
    int Count() const { return static_cast<int>(Place.Units.size()); }
    void SetSeen(int id, bool seen) const {
        for (auto* mesh : Battle->Hero(id).Host().GetAllBelow<engine::MeshRenderer>(engine::Parts::All)) {
            mesh->SetOn(seen);
            mesh->Shadow = false;
        }
    }
    // The pictures are compared pixel by pixel, so nothing but the figure that is hidden or shown
    // may change from one to the next.
    static Bitmap See() {
        MadeBattle::Frames(1, 0);
        return engine::Window::Instance().Read();
    }
    // Taps at a point and returns the position of the tile that the game picks, such as "4,6", or
    // an empty text without a tile. The tile has to be read between press and release, while the
    // finger is down. The release gets a frame of its own, so that the next call starts with a new
    // press.
    std::string Touched(glm::vec2 point) const {
        using Kind = engine::InputEvent::Kind;
        engine::Input::Feed({.What = Kind::Press, .Position = point});
        MadeBattle::Frames(1, 0);
        const OverlayTile* tile = Grid().GetMouseTilePosition(false);
        engine::Input::Feed({.What = Kind::Release, .Position = point});
        MadeBattle::Frames(1, 0);
        return tile ? tile->Pos.ToString() : "";
    }
    // Whether a figure other than the selected hero is within a finger's reach of this point.
    static bool IsBesideSomebody(glm::ivec2 point, const std::vector<Bitmap>& without, const Bitmap& all) {
        // Picture i lacks the figure with id i + 1. Starting at 1 leaves out the selected hero:
        // ground close to him is still expected to mean the tile.
        for (size_t i = 1; i < without.size(); ++i)
            for (int x = -FingerReach; x <= FingerReach; ++x)
                for (int y = -FingerReach; y <= FingerReach; ++y)
                    if (!(all.At(point.x + x, point.y + y) == without[i].At(point.x + x, point.y + y)))
                        return true;
        return false;
    }
    // The tile at this point, if a tap can select it and the point is not so near to its border that a finger
    // could mean the next one.
    std::optional<Coordinate> TileAt(glm::vec2 point) const {
        const glm::vec3 ground = engine::GroundPoint(Battle->Board->CameraTarget->GameCam->ScreenRay(point)) -
                                 Grid().GetTilePosition({0, 0});
        // Tiles are 2 units apart, and a position is the middle of its tile. With x = 8.5 the
        // quotient 4.25 gives tile 4, and the point is 0.5 off its middle, which is accepted. With
        // x = 9.1 the quotient 4.55 gives tile 5, but the point is 0.9 off and is rejected below.
        const Coordinate pos(static_cast<int>(std::lround(ground.x / 2)),
                             static_cast<int>(std::lround(ground.z / 2)));
        const glm::vec3 off = glm::abs(ground - glm::vec3(pos.X * 2, 0, pos.Y * 2));
        // The border is 1 unit from the middle, so this keeps 0.4 units away from it on each side.
        // Height does not count.
        const OverlayTile* tile = std::max(off.x, off.z) < 0.6F ? Grid().GetTile(pos) : nullptr;
        return tile && (tile->IsVisible || Battle->Board->GetGameUnitAtPos(pos)) ? std::optional(pos)
                                                                                 : std::nullopt;
    }

    // Figures one behind the other, friends and enemies, low and tall ones.
    MadeBattle::Place Place{.Units = {{"fighter", 55, 4, 4},
                                      {"goblin", 900, 4, 3},
                                      {"goblin", 900, 4, 5},
                                      {"ogre", 900, 5, 4},
                                      {"wolf", 900, 5, 5},
                                      {"archer", 55, 6, 3},
                                      {"treant", 900, 6, 4}}};
    std::unique_ptr<MadeBattle> Battle{};
};

// Goes over the middle of the screen in steps of 7 pixels and taps wherever the pictures give a
// clear answer, be it a figure or a free tile.
TEST_P(FigureTaps, MeanTheFigureThatIsVisibleThere) {
    for (int id = 1; id <= Count(); ++id) Battle->Hero(id).ShowCrosshair(false);  // crosshairs cover figures
    const Bitmap all = See();
    std::vector<Bitmap> without;
    // Hides one figure at a time, so that without[id - 1] shows the board with all the others.
    // Each has to be back before the next picture.
    for (int id = 1; id <= Count(); ++id) {
        SetSeen(id, false);
        without.push_back(See());
        SetSeen(id, true);
    }
    // The id of the figure that covers this point; 0: none, -1: the edge of a figure.
    const auto seenAt = [&](glm::ivec2 point) {
        // Hiding a figure changes only pixels where nothing stands in front of it, so a difference
        // points to the foremost figure. All 25 pixels of the 5 by 5 square have to differ. With 1
        // to 24 of them the point lies at an outline, where the expected answer would be unclear.
        for (size_t i = 0; i < without.size(); ++i) {
            int covered = 0;
            for (int x = -2; x <= 2; ++x)
                for (int y = -2; y <= 2; ++y)
                    if (!(all.At(point.x + x, point.y + y) == without[i].At(point.x + x, point.y + y)))
                        ++covered;
            if (covered > 0) return covered == 25 ? static_cast<int>(i) + 1 : -1;
        }
        return 0;
    };
    std::map<int, int> touched;
    // Staying in the middle half also keeps the squares that are compared inside the picture: on
    // the narrowest display x starts at 240, and the search reaches only 20 pixels further.
    for (int x = all.Width() / 4; x < all.Width() * 3 / 4; x += 7)
        for (int y = all.Height() / 4; y < all.Height() * 3 / 4; y += 7) {
            const int seen = seenAt({x, y});
            const auto below = TileAt({x, y});
            if (seen < 0 || (seen == 0 && !below)) continue;
            // Near another figure a tap on the ground may mean that figure; the next test covers
            // this case.
            if (seen == 0 && IsBesideSomebody({x, y}, without, all)) continue;
            const Coordinate meant = seen > 0 ? Battle->Hero(seen).Pos() : *below;
            ++touched[seen];
            ASSERT_EQ(Touched({x, y}), meant.ToString()) << x << ' ' << y << ", seen: " << seen;
        }
    // Makes sure that each figure was really tapped, at three points or more. Otherwise one that
    // is hidden or off the screen would pass unnoticed.
    for (int id = 1; id <= Count(); ++id) EXPECT_GT(touched[id], 2) << id;
}

TEST_P(FigureTaps, CloseBesideAFigureMeanThatFigureUnlessATileToWalkToIsThere) {
    constexpr int Goblin = 3;  // no figure stands behind it
    const std::string own = Battle->Hero(Goblin).Pos().ToString();
    const glm::vec3 feet = Grid().GetTilePosition(Battle->Hero(Goblin).Pos());
    const glm::ivec2 belly =
        Battle->Board->CameraTarget->GameCam->WorldToScreen(feet + glm::vec3(0, 0.6F, 0));
    const Bitmap all = See();
    SetSeen(Goblin, false);
    const Bitmap without = See();
    SetSeen(Goblin, true);
    // Y grows upwards. The search starts 100 pixels above the belly and goes down to the first
    // pixel that the goblin changes, the top of his head in this column. If it finds none, it ends
    // at the belly and the assertion fails.
    int top = belly.y + 100;
    while (top > belly.y && all.At(belly.x, top) == without.At(belly.x, top)) --top;
    ASSERT_GT(top, belly.y);
    // 5 pixels above the head are within a finger's reach, but the tile behind him can be walked
    // to and goes first. 30 pixels are out of reach.
    EXPECT_EQ(Touched({belly.x, top + 5}), "4,6");
    EXPECT_NE(Touched({belly.x, top + 30}), own);
    // Comes last, since the checks above need the tiles. Without them the same point means the
    // goblin.
    Battle->Board->TileManager->HideAllTiles();
    EXPECT_EQ(Touched({belly.x, top + 5}), own);
}

// The figure in front is selected, also while a card waits for its target; the one behind only where it is
// visible.
TEST_P(FigureTaps, MeanTheFigureBehindAHeroOnlyWhereItIsVisible) {
    const engine::Camera& eye = *Battle->Board->CameraTarget->GameCam;
    const auto touched = [&](const Coordinate& pos, float height) {
        const glm::vec3 point = Grid().GetTilePosition(pos) + glm::vec3(0, height, 0);
        return Touched(glm::vec2(eye.WorldToScreen(point)));
    };
    const auto card = std::make_shared<ServerCard>();
    card->CardID = 7;
    card->Target = ServerCard::TargetType::Enemy;
    card->PlayIgnoreObstacles = 20;
    // The round without a card has to come first, because the card stays in play once it waits for
    // its target.
    for (const bool aims : {false, true}) {
        SCOPED_TRACE(aims);
        if (aims) Battle->Board->Table.PlayCard(card);
        EXPECT_EQ(Battle->Board->Choice.IsPlayingCard(), aims);
        EXPECT_EQ(touched({4, 4}, 1.3F), "4,4") << "he is selected himself";
        EXPECT_EQ(touched({6, 3}, 1.3F), "6,3");
        EXPECT_EQ(touched({6, 4}, 2.6F), "6,4") << "the tree's crown";
    }
}

// The tap takes the walk back. Before the first tap on a tile, one on the selected hero would do nothing.
TEST_P(FigureTaps, MeanTheSelectedHeroWhileHisWalkWaitsForItsSecondTap) {
    Battle->Hero(3).SetPosition(9, 9);  // frees the tile behind him
    // The paths were computed while the goblin stood on 4,5. They are computed anew and the hero
    // is selected again, so that this tile counts as one to walk to.
    Battle->Board->ComputePathfinding(Battle->Hero(1));
    GameUnit::ClearSelection();
    Battle->Hero(1).Select();
    MadeBattle::Frames(1);
    const glm::vec3 chest = Grid().GetTilePosition({4, 4}) + glm::vec3(0, 1.1F, 0);
    const glm::vec2 point(Battle->Board->CameraTarget->GameCam->WorldToScreen(chest));
    EXPECT_EQ(Touched(point), "4,5");
    // Stands for the first tap on a tile. The same point on the hero's chest, which meant the tile
    // behind him, now means himself.
    Grid().HoverGUI->CurrentTile = Grid().GetTile({3, 4});
    EXPECT_EQ(Touched(point), "4,4");
}

// With a card that the hero plays on himself, a tap on his body means him, also where it covers other figures
// and tiles.
TEST_P(FigureTaps, MeanTheSelectedHeroIfOnlyHeCanBeTheTarget) {
    ServerCard card;
    card.Target = ServerCard::TargetType::Self;
    Battle->Board->Choice.MarkTargetsOf(&card);
    // Like Touched(), but asks for the hero that the card would be played on, also while the
    // finger is down.
    const auto played = [&](float height) {
        const glm::vec3 point = Grid().GetTilePosition({4, 4}) + glm::vec3(0, height, 0);
        engine::Input::Feed(
            {.What = engine::InputEvent::Kind::Press,
             .Position = glm::vec2(Battle->Board->CameraTarget->GameCam->WorldToScreen(point))});
        MadeBattle::Frames(1, 0);
        const GameHero* hero = Battle->Board->Choice.GetTapped(card, false);
        engine::Input::Feed({.What = engine::InputEvent::Kind::Release});
        MadeBattle::Frames(1, 0);
        return hero == &Battle->Hero(1);
    };
    for (const float height : {0.F, 0.8F, 1.3F}) EXPECT_TRUE(played(height)) << height;
    // A point 6 units above his feet is far from his body. This shows that not just any tap counts
    // as one on him.
    EXPECT_FALSE(played(6));
}

// All displays have the same height and differ in width, from 4:3 to wider than 16:9, so each test
// runs with three shapes of the view and three screen classes.
INSTANTIATE_TEST_SUITE_P(Sizes, FigureTaps,
                         testing::Values(Display{{1280, 720}, GameConfig::ScreenSize::Normal},
                                         Display{{1560, 720}, GameConfig::ScreenSize::Small},
                                         Display{{960, 720}, GameConfig::ScreenSize::Big}));

}  // namespace
