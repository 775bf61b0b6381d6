// The signs on tiles: where a hero can walk and sprint, where a card can be aimed, and whom it will hit. They
// have to be visible on each ground, also to players with red-green blindness.
#include "battle/scene/camera/LevelCamera.h"
#include "battle/scene/tiles/HoverGUI.h"
#include "battle/scene/tiles/Indicator.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "engine/core/Screen.h"
#include "engine/render/Window.h"
#include "engine/scene/Camera.h"
#include "engine/scene/SpriteRenderer.h"
#include "support/MadeBattle.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <glm/geometric.hpp>

namespace {

using engine::Bitmap;
using engine::Color;
using Light = glm::vec3;  // linear red, green and blue

// The size of the window and of the picture read from it. Least() checks points on the screen
// against it before a pixel is read.
constexpr glm::ivec2 Size{1280, 720};

enum class Eyes { All, NoRed, NoGreen };  // the color receptors that work
constexpr Eyes AllEyes[]{Eyes::All, Eyes::NoRed, Eyes::NoGreen};

// Turns a screen color into linear light first, because the mixing below is only right for amounts
// of light. If a receptor is missing, red and green fall together into one yellow: pure red
// becomes 0.112 in both for NoRed and 0.293 for NoGreen.
Light Seen(Color color, Eyes eyes) {
    const auto linear = [](float value) {
        return value <= 0.04045F ? value / 12.92F : std::pow((value + 0.055F) / 1.055F, 2.4F);
    };
    const float red = linear(color.R), green = linear(color.G), blue = linear(color.B);
    if (eyes == Eyes::All) return {red, green, blue};
    const float share = eyes == Eyes::NoRed ? 0.112F : 0.293F, rest = eyes == Eyes::NoRed ? 0.004F : -0.022F;
    const float yellow = share * red + (1 - share) * green;
    // `rest` is negative for NoGreen, so pure red would give a blue of -0.022. The limit keeps
    // light from going below zero.
    return {yellow, yellow, std::max(0.F, blue + rest * (red - green))};
}

// The weights add up to 1, so white has brightness 1 and black 0.
float Brightness(Light light) { return glm::dot(light, {0.2126F, 0.7152F, 0.0722F}); }

// Gives the same result in either order: 1 for equal brightness, up to 1.05 / 0.05 = 21 for black
// and white. The 0.05 also keeps black from causing a division by zero.
float Contrast(Light a, Light b) {
    const float one = Brightness(a) + 0.05F, other = Brightness(b) + 0.05F;
    return std::max(one, other) / std::min(one, other);
}

// The difference that the eye sees: 100 between black and white.
float Distance(Light a, Light b) {
    const auto lab = [](Light light) {
        const auto felt = [](float value) {
            // Close to zero the cube root is too steep, so a straight line replaces it. Both parts
            // meet at about 0.207.
            return value > 0.008856F ? std::cbrt(value) : 7.787F * value + 16.F / 116;
        };
        // Each row of weights adds up to 1. A grey therefore has x = y = z, and the two color
        // parts of the result are 0.
        const float x = felt(glm::dot(light, {0.4339F, 0.3762F, 0.1899F})), y = felt(Brightness(light)),
                    z = felt(glm::dot(light, {0.0177F, 0.1095F, 0.8728F}));
        return glm::vec3(116 * y - 16, 500 * (x - y), 200 * (y - z));
    };
    return glm::distance(lab(a), lab(b));
}

class BoardSigns : public testing::TestWithParam<const char*> {
  protected:
    // Runs once for all boards, before the first fixture is made, so the window is already open
    // when `Battle` is constructed.
    static void SetUpTestSuite() { engine::Window::Instance().Open({"test", Size, true}); }
    static void TearDownTestSuite() { engine::Window::Instance().Close(); }

    // The place is filled in before Load() gets it. Heroes are switched off so that they do not
    // cover the signs, and the frame at the end lets the new camera target take effect before
    // anything is measured.
    void SetUp() override {
        engine::Screen::Set(Size, 160);
        MadeBattle::Place place;
        place.Board = GetParam();
        place.Obstacles.clear();
        Battle.Load(place);
        Battle.Board->HeroContainer()->SetActive(false);
        Battle.Board->CameraTarget->SetPosition(Grid().GetTilePosition({5, 4}));
        MadeBattle::Frames(1);
    }
    TileManager& Grid() const { return *Battle.Board->TileManager; }

    // A picture of the board after `show` was called for each tile. There are no other signs.
    Bitmap See(const std::function<void(OverlayTile&)>& show) const {
        // Each tile is hidden before `show` runs, so nothing remains of the sign from the previous
        // picture. Places without a tile are skipped. The frame afterwards has to be drawn before
        // the window is read.
        for (int x = 0; x < 12; ++x)
            for (int y = 0; y < 10; ++y)
                if (OverlayTile* tile = Grid().GetTile({x, y})) tile->Hide(), show(*tile);
        MadeBattle::Frames(1);
        return engine::Window::Instance().Read();
    }
    // Where a point of the tile's diagonal is on the screen. `side`: from -1 at one corner to 1 at the other.
    glm::vec2 PointOf(glm::ivec2 tile, float side) const {
        const glm::vec3 middle = Grid().GetTilePosition({tile.x, tile.y});
        return glm::vec2(
            Battle.Board->CameraTarget->GameCam->WorldToScreen(middle + glm::vec3(side, 0, side)));
    }
    // The lowest value among the tiles in the middle of the board that are wholly visible.
    float Least(const std::function<float(glm::ivec2 low, glm::ivec2 high)>& value) const {
        float least = 1000;
        for (int x = 2; x < 10; ++x)
            for (int y = 2; y < 7; ++y) {
                // The two points span the rectangle that the measurements walk through, so `low`
                // must be the smaller on both axes. Stopping at 0.95 leaves out the rim, where the
                // neighboring tile begins.
                const glm::ivec2 low = PointOf({x, y}, -0.95F), high = PointOf({x, y}, 0.95F);
                if (low.x >= 0 && low.y >= 0 && high.x < Size.x && high.y < Size.y)
                    least = std::min(least, value(low, high));
            }
        return least;
    }
    // The contrast that a twentieth of the tile's pixels reach: the sign's lines cover at least that much.
    float LeastContrast(const Bitmap& sign, const Bitmap& ground, Eyes eyes) const {
        // Takes every second pixel in both directions. Of 400 samples the one at index 380 in
        // ascending order counts, so 20 of them reach at least its contrast. The nth_element call
        // puts that value in place without sorting the rest.
        return Least([&](glm::ivec2 low, glm::ivec2 high) {
            std::vector<float> all;
            for (int x = low.x; x < high.x; x += 2)
                for (int y = low.y; y < high.y; y += 2)
                    all.push_back(Contrast(Seen(sign.At(x, y), eyes), Seen(ground.At(x, y), eyes)));
            const auto line = all.begin() + static_cast<ptrdiff_t>(all.size() * 95 / 100);
            std::ranges::nth_element(all, line);
            return *line;
        });
    }
    // The mean over the tile, unlike the contrast above: if a quarter of the samples differ by 80
    // and the others not at all, the result is 20.
    float LeastDistance(const Bitmap& one, const Bitmap& other, Eyes eyes) const {
        return Least([&](glm::ivec2 low, glm::ivec2 high) {
            float sum = 0;
            int count = 0;
            for (int x = low.x; x < high.x; x += 2)
                for (int y = low.y; y < high.y; y += 2, ++count)
                    sum += Distance(Seen(one.At(x, y), eyes), Seen(other.At(x, y), eyes));
            return sum / static_cast<float>(count);
        });
    }

    MadeBattle Battle{};
};

TEST_P(BoardSigns, AreVisibleOnTheGroundAndDifferFromEachOther) {
    const TileManager& grid = Grid();
    const HoverGUI& hover = *grid.HoverGUI;
    // The sprite's type is left open, and the look is applied to every tile, so one picture serves
    // to measure the sign all over the board.
    const auto sign = [this](const auto& sprite, Color color) {
        return See([&](OverlayTile& tile) { tile.SetBaseLook(sprite, color); });
    };
    // The bare board, to which the signs are compared pixel by pixel. That works because nothing
    // moves the camera target between the pictures.
    const Bitmap ground = See([](OverlayTile&) {});
    const Bitmap walk = sign(grid.TileMoveSprite, grid.TileMoveColor);
    const Bitmap run = sign(grid.TileSprintSprite, grid.TileSprintColor);
    const Bitmap theirs = sign(grid.TileMoveSprite, grid.TileMoveColorEnemy);
    const Bitmap aim = sign(grid.TileAttackSprite, grid.TileAttackTileColor);
    // Lays the overlay on top of the same base look as `aim`, so the distance between these two
    // pictures measures what the overlay adds.
    const Bitmap hit = See([&](OverlayTile& tile) {
        tile.SetBaseLook(grid.TileAttackSprite, grid.TileAttackTileColor);
        tile.SetOverlayLook(hover.TileAttackSprite, hover.TileAttackTileColor);
    });
    for (const Eyes eyes : AllEyes) {
        SCOPED_TRACE(static_cast<int>(eyes));
        // Holds pointers, since the list would otherwise copy whole pictures. A limit of 3 means,
        // for example, a brightness of 0.4 on a ground of 0.1: 0.45 / 0.15.
        for (const auto& [name, picture] :
             {std::pair("walk", &walk), {"run", &run}, {"theirs", &theirs}, {"hit", &hit}})
            EXPECT_GE(LeastContrast(*picture, ground, eyes), 3) << name;
        EXPECT_GE(LeastContrast(aim, ground, eyes), 2);
        EXPECT_GE(LeastDistance(walk, run, eyes), 20);
        EXPECT_GE(LeastDistance(aim, hit, eyes), 20);
    }
}

TEST_P(BoardSigns, ACrosshairLiesOnTheTileThatIsAimedAt) {
    const HoverGUI& hover = *Grid().HoverGUI;
    // a free tile, and one with an ogre
    for (const glm::ivec2& tile : {glm::ivec2(5, 4), glm::ivec2(6, 6)}) {
        // The arrow's Show() is what places the crosshair, whose world position is then projected
        // with the same camera as the tile's points. Its height on the screen must fall in the
        // middle half of the tile's diagonal.
        hover.IndicatorArrow->Show(*Grid().GetTile({tile.x, tile.y}), engine::Color::White());
        const glm::vec2 seen(Battle.Board->CameraTarget->GameCam->WorldToScreen(
            hover.RendererCrosshair->Host().Transform().Position()));
        EXPECT_GT(seen.y, PointOf(tile, -0.5F).y) << tile.y;
        EXPECT_LT(seen.y, PointOf(tile, 0.5F).y) << tile.y;
    }
}

// Each name reaches SetUp() through GetParam(), so both tests run on each board with a newly
// loaded battle.
INSTANTIATE_TEST_SUITE_P(Boards, BoardSigns,
                         testing::Values("road", "crypt", "village", "green", "wood", "mill", "river", "boat",
                                         "tower", "moor", "castle", "arena", "stair"));

}  // namespace
