/*
 * Builds a boat on open water whose deck is the floor of the board. Side holds half the outline;
 * Outline mirrors it, Strake lifts it to a height, and Body stretches hull, railing and end planks
 * along these loops. Deck lays planks tile by tile in the middle. MakeBoat puts Body and the loose
 * props on a Ground of the deck's size, then passes Water as the land and Deck as the tiles to
 * Finish.
 */
#include "figures/places/Board.h"
#include "figures/places/Props.h"
#include "figures/places/Stream.h"

#include <cmath>

using glm::vec2;
using glm::vec3;

namespace {
// The deck lies in the middle of a board as large as the others.
constexpr int DeckX = 8, DeckY = 5;
constexpr float Level = -1.0f;
const Colour Scrubbed = Hex(0xF6CC88), Weathered = Hex(0xEABC78), Hull = Hex(0x9A6A48), Rail = Hex(0x3F7C8A),
             Rope = Hex(0xD8BC88);

// Half the outline of the boat, from the stern to the bow.
const vec2 Side[] = {{-11.2f, 3.9f}, {-9.4f, 5.2f}, {-8, 5.45f},   {0, 5.55f},
                     {8, 5.45f},     {9.8f, 4.7f},  {12.0f, 2.9f}, {14.0f, 0.4f}};

// Runs from stern to bow, back along the mirrored side and to the first point again, 17 points in
// all. `wider` moves the sides out by that much and stretches the length by a share of wider / 12.
std::vector<vec2> Outline(float wider) {
    std::vector<vec2> loop;
    for (const vec2& p : Side) loop.emplace_back(p.x + wider * p.x / 12, p.y + wider);
    for (int i = int(std::size(Side)) - 1; i >= 0; --i)
        loop.emplace_back(Side[i].x + wider * Side[i].x / 12, -Side[i].y - wider);
    loop.push_back(loop.front());
    return loop;
}

std::vector<vec3> Strake(float wider, float high) {
    std::vector<vec3> row;
    // Bow and stern ride higher.
    for (const vec2& p : Outline(wider))
        row.emplace_back(p.x, high + 0.34f * glm::smoothstep(8.2f, 13.5f, std::abs(p.x)), p.y);
    return row;
}

Shape Body() {
    // One plate below the whole deck; the tiles lie on its middle.
    std::vector<vec2> loop = Outline(-0.1f);
    loop.pop_back();
    Shape body = Shape::Plate(loop, 0.10f, 0, Weathered, Hull).Turned(90, {1, 0, 0}).Moved({0, -0.20f, 0});
    // In bow and stern the planks lie across.
    for (float x = -10.6f; x < 12.6f; x += 0.66f) {
        if (std::abs(x + 0.33f) < 8.3f) continue;
        // Finds the piece of the outline that holds the plank's middle. The middles run from
        // -10.27 to 12.83, inside Side's -11.2 to 14; the search relies on this, so the limits of
        // the loop must stay within the outline.
        size_t next = 1;
        while (Side[next].x < x + 0.33f) next++;
        vec2 a = Side[next - 1], b = Side[next];
        // The first plank's middle lies 0.52 along its piece, which gives a half width of 4.57,
        // less 0.22 to stay inside the hull.
        float half = glm::mix(a.y, b.y, (x + 0.33f - a.x) / (b.x - a.x)) - 0.22f;
        // The 90 keeps the key positive: x goes down to -10.6, and a negative float has no defined
        // value as unsigned.
        Colour wood = Weathered * (1.04f + 0.16f * Chance(9, unsigned(x * 7 + 90)));
        body.Add(Ground::Slab(
            {x, -half}, {x + 0.66f, half}, -0.03f, 3, 0.014f, [=](float, float) { return wood; }, 0.7f));
    }
    body.Add(Shape::Cloth(
        {Strake(0.05f, 0.20f), Strake(0.14f, -0.12f), Strake(0.02f, -0.55f), Strake(-0.5f, -1.3f)}, 0.16f,
        [](float, float down) { return down < 0.4f ? Rail : Hull * (1.1f - 0.3f * down); }, 20));
    const std::vector<vec3> rail = Strake(0.05f, 0.30f);
    // The outline repeats its first point at the end, so these 16 bars close the railing all the
    // way round.
    for (size_t i = 0; i + 1 < rail.size(); ++i)
        body.Add(Shape::Bar({rail[i], rail[i + 1]}, {0.11f, 0.11f}, Hex(0xC89A64), 5, 0));
    return body;
}

// Planks along the boat; the borders of the tiles are wider than the joints between planks.
Shape Deck() {
    Shape deck;
    constexpr float rim = 0.035f;
    for (int y = 0; y < DeckY; ++y)
        for (int x = 0; x < DeckX; ++x)
            for (int plank = 0; plank < 3; ++plank) {
                unsigned key = unsigned((y * DeckX + x) * 3 + plank);
                // The three planks share what the two rims leave of a tile: 1.93 / 3, about 0.64
                // each.
                vec2 low(2.0f * float(x) - DeckX + rim,
                         2.0f * float(y) - DeckY + rim + (2 - 2 * rim) / 3 * float(plank));
                float light = ((x + y) % 2 ? 1.035f : 0.965f) * (0.97f + 0.06f * Chance(3, key));
                Colour wood = Mix(Scrubbed, Weathered, Chance(4, key) * 0.8f) * light;
                // DeckY is odd, so tiles meet at odd z but at even x; the 1 shifts z so that
                // Pillow sees both alike.
                deck.Add(Ground::Slab(
                    low, low + vec2(2 - 2 * rim, (2 - 2 * rim) / 3), 0, 2, 0.010f,
                    [=](float px, float pz) { return wood * (0.5f + 0.5f * Ground::Pillow(px, pz + 1)); },
                    0.80f));
            }
    return deck;
}
}  // namespace

Board MakeBoat() {
    Board board = Outdoors("boat", 12, 9);
    board.FloorX = DeckX;
    board.FloorY = DeckY;
    board.Ambient = {0.66f, 0.74f, 0.82f};
    // Fog hides the banks: the boat is in the middle of the water.
    board.Fog = Hex(0xB8D0D2);
    board.FogNear = 38;
    board.FogFar = 72;
    board.Ambience = "music/ambience_water";
    board.HasStorms = true;
    board.Light.Dark = Hex(0x4A6078);
    board.Light.Reach = 1.0f;
    board.Light.Strength = 0.7f;
    board.Light.SunShade = 0.3f;

    // The ground is only as large as the deck, not as the board of 12 by 9. The deck's tiles fall
    // on the board's because 8 and 12 are both even, 5 and 9 both odd; another parity would shift
    // them by half a tile.
    Ground ground(DeckX, DeckY);
    ground.Put(Body(), 0, 0);
    // In the stern are the ferryman's bench, his oar and his light; the bow ends in a carved heron.
    ground.Put(Shape::Box({0, 0.30f, 0}, {0.7f, 0.5f, 3.4f}, Hex(0xB0845A), 0.03f), -10.0f, 0);
    ground.Put(Shape::Bar({{-9.4f, 1.35f, 1.2f}, {-11.4f, 0.65f, 2.0f}, {-14.8f, -1.0f, 3.4f}},
                          {0.06f, 0.07f, 0.07f}, Hex(0xC89A64), 5)
                   .Add(Shape::Box({0, 0, 0}, {1.7f, 0.06f, 0.44f}, Hex(0xE0C08A), 0)
                            .Turned(-26, {0, 0, 1})
                            .Turned(-20, {0, 1, 0})
                            .Moved({-14.6f, -0.85f, 3.35f})),
               0, 0);
    ground.Put(props::LampPost().Scaled({0.85f, 0.8f, 0.85f}), -10.4f, -2.4f, 90);
    ground.Put(props::Luggage(2), -8.9f, -4.1f, 10, 0.62f);
    // The heron is drawn in board coordinates, as Body is, hence the Put at 0, 0.
    Shape heron =
        Shape::Bar({{12.4f, 0.1f, 0}, {13.6f, 0.9f, 0}, {14.1f, 1.7f, 0}, {13.9f, 2.3f, 0}, {14.3f, 2.5f, 0}},
                   {0.26f, 0.22f, 0.14f, 0.11f, 0.13f}, Hex(0xE8E0CC), 7, 25);
    heron.Add(Shape::Cone({14.35f, 2.5f, 0}, {15.3f, 2.34f, 0}, 0.075f, palette::Brass, 5, 0))
        .Add(Shape::Cone({14.2f, 2.58f, 0}, {13.4f, 2.72f, 0}, 0.06f, Hex(0x4A5668), 4, 0));
    ground.Put(heron, 0, 0);
    for (float z : {-0.2f, 1.9f}) {
        Shape coil;
        for (float y : {0.0f, 0.13f, 0.26f})
            coil.Add(Shape::Loft({{{0, y, 0}, 0.44f, 0.44f, Rope * 0.7f},
                                  {{0, y + 0.065f, 0}, 0.50f, 0.50f, Rope},
                                  {{0, y + 0.13f, 0}, 0.44f, 0.44f, Rope * 0.8f}},
                                 10, 0));
        coil.Add(Shape::Loft(
            {{{0, 0.38f, 0}, 0.25f, 0.25f, Hex(0x5E4A38)}, {{0, 0.40f, 0}, 0.22f, 0.22f, Hex(0x5E4A38)}}, 10,
            0));
        ground.Put(coil, 9.9f, z);
    }
    for (unsigned i = 0; i < 3; ++i)
        ground.Put(props::Barrel(0.72f), 9.0f, -3.2f + 0.85f * float(i), float(i) * 40);
    // Rocks and reeds in the water.
    const vec2 rocks[] = {{-4, 13}, {11, 16}, {-17, -12}, {6, -14}, {21, -3}, {-24, 7}};
    unsigned number = 0;
    for (const vec2& at : rocks) {
        ground.Put(
            props::Boulders(1.0f, 3, ++number, Hex(0x8A9A9C), Hex(0x9AB48C)).Moved({0, Level - 0.25f, 0}),
            at.x, at.y);
        ground.Put(props::Reeds(0.9f, number).Moved({0, Level, 0}), at.x + 1.1f, at.y + 0.6f);
    }
    ground.Put(props::Log(3.2f, 4).Moved({0, Level - 0.32f, 0}), 3.5f, 9.8f, 12);
    // The chair is tipped around its own origin first and then lowered to the water, so the tilt
    // does not shift its place.
    ground.Put(props::Chair(Hex(0xB07C4C)).Turned(64, {0, 0, 1}).Moved({0, Level + 0.05f, 0}), -8.5f, 9.2f,
               40);
    board.Moving.push_back(Drift({-24, -15}, {24, 17}, {15, 6.4f}, Level, 1.1f));
    // The water takes the place of the land. Props have to be put before this call, which adds
    // them to the model.
    ground.Finish(board.Solid, Water({-64, -61}, {64, 61}, Level, 4, 7), Deck());
    return board;
}
