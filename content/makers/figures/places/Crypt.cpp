/*
 * Builds the crypt board: a floor of worn slabs with bronze rings, broken edges and walls around
 * it, and dark rock with glowing crystals beyond. The floor is made by hand as one Shape of
 * points, tints and faces, while the props go into a Ground at fixed places or around a circle.
 * Lamps are added next to the props that seem to give the light, so the two must be moved
 * together. "ritual", "hoard" and "names" are sets placed by name, and Finish joins land and floor
 * at the end.
 */
#include "figures/places/Board.h"
#include "figures/places/Props.h"

#include <cmath>

using glm::vec3;

namespace {
constexpr int SizeX = 12, SizeY = 10;
const Colour Flag = Hex(0xCAE6CE), Dark = Hex(0xC0DEC8), Moss = Hex(0xB0E2C0), Abyss = Hex(0x141A26),
             Bronze = Hex(0xD8BC84), Stone = Hex(0x76809A);

Colour Floor(float x, float z) {
    // The wave lies between -1 and 1, so Dark makes up at most half of the mix. Moss shows only
    // where the product of the two sines is positive, and reaches 30 percent at most.
    float wave = std::sin(x * 0.31f + std::sin(z * 0.4f)) * std::cos(z * 0.27f);
    return Mix(Mix(Flag, Dark, 0.25f + 0.25f * wave), Moss,
               0.30f * std::max(std::sin(x * 0.5f + 2) * std::sin(z * 0.45f), 0.0f));
}

void Put(Ground& ground, const Shape& prop, float x, float z, float turn = 0, float size = 1) {
    // The drop is divided by the size because the scaling that follows multiplies it again: at
    // 1.15 it is 0.243 here and 0.28 in the end. A size of 0 is not allowed.
    ground.Put(prop.Moved({0, -0.28f / size, 0}), x, z, turn, size);
}

// Adds a quad that faces upwards, whichever way around its corners are given.
void AddQuad(Shape& tiles, const vec3 (&corners)[4], Colour tint) {
    // The corners must follow one another around the quad. Each quad adds its own four points, so
    // that neighbours can differ in tint.
    const int start = int(tiles.Points.size());
    for (const vec3& corner : corners) {
        tiles.Points.push_back(corner);
        tiles.Tints.push_back(tint);
    }
    const bool isUp = glm::cross(corners[1] - corners[0], corners[2] - corners[0]).y > 0;
    // With corners that face up the triangles are 0, 1, 2 and 0, 2, 3. Otherwise they are 0, 2, 1
    // and 0, 3, 2, which turns both over.
    const int second = start + (isUp ? 1 : 2), third = start + (isUp ? 2 : 1);
    tiles.Faces.push_back({start, second, third});
    tiles.Faces.push_back({start, second + 1, third + 1});
}

void AddCrack(Shape& tiles, vec3 middle, float turn) {
    vec3 along(std::sin(turn), 0, std::cos(turn)), aside(along.z, 0, -along.x);
    Colour deep = Floor(middle.x, middle.z) * 0.55f;
    // The bent line runs from 0.85 behind the middle to about 0.73 before it. As a slab reaches 1
    // to each side, a crack stays on its own slab whatever its turn.
    vec3 way[] = {middle - along * 0.85f, middle - along * 0.3f + aside * 0.16f,
                  middle + along * 0.15f - aside * 0.10f, middle + along * 0.72f + aside * 0.14f};
    for (int i = 0; i < 3; ++i) {
        float wide = i == 1 ? 0.032f : 0.022f;
        // The offset is half the width of the crack, so the middle piece is 0.064 wide and the
        // outer ones 0.044.
        vec3 step = glm::normalize(way[i + 1] - way[i]), out = vec3(step.z, 0, -step.x) * wide;
        AddQuad(tiles, {way[i] - out, way[i + 1] - out, way[i + 1] + out, way[i] + out}, deep);
    }
}

Shape Slabs() {
    Shape tiles;
    for (int y = 0; y < SizeY; ++y)
        for (int x = 0; x < SizeX; ++x) {
            // As x stays below 31, each slab has its own key. The first argument of Chance then
            // keeps shade, height and cracks apart.
            unsigned key = unsigned(y * 31 + x);
            float left = 2.0f * x - SizeX, low = 2.0f * y - SizeY,
                  light = ((x + y) % 2 ? 1.03f : 0.97f) * (0.98f + 0.04f * Chance(3, key));
            auto paint = [&](float px, float pz) { return Floor(px, pz) * (light * Ground::Pillow(px, pz)); };
            // Slabs only sink, by up to 0.035, and never rise above 0. The crack lies 0.004 above
            // its slab, and the rings at 0.006 lie above both.
            float top = -0.035f * Chance(8, key);
            tiles.Add(Ground::Slab({left, low}, {left + 2, low + 2}, top, 4, 0.055f, paint, 0.55f));
            // Some slabs are cracked.
            vec3 middle(left + 1, top + 0.004f, low + 1);
            if (Chance(4, key) < 0.22f) AddCrack(tiles, middle, Chance(5, key) * 6.28f);
        }
    return tiles;
}

// Two bronze rings are let into the middle of the floor.
void AddRing(Shape& tiles) {
    for (int i = 0; i < 32; ++i) {
        // A step of 0.19635 is a 32nd of a full circle, so the last piece meets the first. Both
        // rings use the same angles, from 2.45 to 2.54 and from 3.35 to 3.51.
        float a = i * 0.19635f, b = a + 0.19635f;
        vec3 from(std::sin(a), 0, std::cos(a)), to(std::sin(b), 0, std::cos(b)), raised(0, 0.006f, 0);
        for (float radius : {2.45f, 3.35f}) {
            float end = radius + (radius > 3 ? 0.16f : 0.09f);
            AddQuad(tiles,
                    {from * radius + raised, to * radius + raised, to * end + raised, from * end + raised},
                    Bronze * (1.0f + 0.10f * std::sin(a * 3)));
        }
    }
}

// The edge of the floor: blocks, here and there a gap.
void AddEdge(Ground& ground) {
    // These rows have one block more than there are slabs and are centred on the joints, from -12
    // to 12, so they also fill the corners. The blocks on the other two sides are centred on the
    // slabs.
    for (int i = 0; i < SizeX + 1; ++i)
        for (float z : {-SizeY - 0.32f, SizeY + 0.32f})
            if (Chance(31, unsigned(i + int(z))) > 0.1f)
                Put(ground,
                    Shape::Box({0, 0.16f, 0}, {1.94f, 0.42f, 0.60f},
                               Stone * (0.8f + 0.2f * Chance(32, unsigned(i) + unsigned(z > 0) * 40)), 0.05f),
                    2.0f * i - SizeX, z);
    for (int i = 0; i < SizeY; ++i)
        for (float x : {-SizeX - 0.32f, SizeX + 0.32f})
            if (Chance(33, unsigned(i + int(x))) > 0.1f)
                Put(ground,
                    Shape::Box({0, 0.16f, 0}, {0.60f, 0.42f, 1.94f},
                               Stone * (0.8f + 0.2f * Chance(34, unsigned(i) + unsigned(x > 0) * 40)), 0.05f),
                    x, 2.0f * i - SizeY + 1);
}

// Low walls of uneven height, with columns before them.
void AddWalls(Ground& ground) {
    for (float side : {-1.0f, 1.0f}) {
        for (int i = 0; i < 9; ++i) {
            // The height is used by both blocks of this round, the one along x and the one along
            // z.
            float tall = 0.9f + 1.1f * Chance(35, unsigned(i) + unsigned(side > 0) * 9);
            float x = -16.0f + 4.0f * i, z = side * (SizeY + 4.4f), w = side * (SizeX + 4.6f);
            Put(ground,
                Shape::Box({0, tall / 2, 0}, {3.9f, tall, 0.9f},
                           Stone * (0.62f + 0.12f * Chance(36, unsigned(i))), 0.06f)
                    .Rough(0.04f, unsigned(i)),
                x, z);
            // Seven blocks are enough here, from -12 to 12, as the nine of the other walls reach
            // past the corners.
            if (i < 7)
                Put(ground,
                    Shape::Box({0, tall / 2, 0}, {0.9f, tall, 3.9f},
                               Stone * (0.62f + 0.12f * Chance(37, unsigned(i))), 0.06f)
                        .Rough(0.04f, unsigned(i) + 20),
                    w, -12.0f + 4.0f * i);
        }
        // The larger columns stand where x and side have the same sign, so the two sides mirror
        // each other by a half turn. The added 20 keeps the seed positive.
        for (float x : {-9.0f, -3.0f, 3.0f, 9.0f})
            Put(ground, props::Column(x * side > 0 ? 2.3f : 1.3f, true, Stone, unsigned(x + 20)), x,
                side * (SizeY + 3.0f));
        for (float z : {-6.0f, 0.0f, 6.0f})
            Put(ground, props::Column(z * side > 0 ? 2.2f : 1.2f, true, Stone, unsigned(z + 60)),
                side * (SizeX + 3.1f), z);
    }
}

void AddRemains(Ground& ground) {
    for (unsigned i = 0; i < 22; ++i) {
        // 22 steps of 0.2856 make a full circle. The reach stretches each direction to a rectangle
        // 1.3 beyond the floor: the first one, at 0.1, lands at x 1.13, z 11.3. The 0.01 prevents
        // a division by zero along the axes.
        float turn = i * 0.2856f + 0.1f, x = std::sin(turn), z = std::cos(turn),
              reach = std::min((SizeX + 1.3f) / std::max(std::abs(x), 0.01f),
                               (SizeY + 1.3f) / std::max(std::abs(z), 0.01f));
        x *= reach;
        z *= reach;
        if (i % 3 == 0)
            Put(ground, props::Bones(i), x, z, i * 50.0f, 1.1f);
        else if (i % 3 == 1)
            Put(ground, props::Urn(0.9f, i % 2 ? Hex(0x8A5A4A) : Hex(0x4E7A80)), x, z, 0, 1);
        else
            Put(ground, props::Boulders(0.42f, 3, i, Stone * 0.9f, Stone), x, z);
    }
}
}  // namespace

Board MakeCrypt() {
    Board board;
    board.SizeX = SizeX;
    board.SizeY = SizeY;
    board.Solid.Name = "crypt";
    board.Ambient = {0.53f, 0.63f, 0.82f};
    board.AmbientIntensity = 0.70f;
    board.Fog = Hex(0x141A26);
    board.FogNear = 42;
    board.FogFar = 76;
    board.Ambience = "music/ambience_crypt";
    board.Light.Dark = Hex(0x1C2238);
    board.Light.Reach = 1.6f;
    board.Light.Strength = 0.92f;
    board.Light.Tone = {0.74f, 0.77f, 0.84f};

    Ground ground(SizeX, SizeY);
    Shape tiles = Slabs();
    AddRing(tiles);
    // Beyond the floor a step goes down to a walk, then walls, then rock that is lost in the dark.
    auto height = [&](float x, float z) {
        // The ground lies at -0.30, just under the -0.28 where props stand. The rise starts at 5,
        // so the change at 3.6 makes no step.
        float away = ground.Away(x, z);
        return away < 3.6f ? -0.30f
                           : -0.30f + glm::smoothstep(5.0f, 13.0f, away) *
                                          (2.2f + 1.6f * std::sin(x * 0.7f) * std::cos(z * 0.6f));
    };
    auto paint = [&](float x, float z) {
        return Mix(Floor(x, z) * 0.38f, Abyss, glm::smoothstep(3.0f, 15.0f, ground.Away(x, z)));
    };
    auto lamp = [&](float x, float y, float z, Colour glow, float reach) {
        board.Light.Lamps.push_back({{x, y, z}, glow, reach});
    };

    AddEdge(ground);
    AddWalls(ground);
    // Each brazier has a partner at the opposite point through the middle of the board, and the
    // lamp hangs at 1.25 above the same spot.
    const float braziers[][2] = {{-6, -SizeY - 2.0f},   {6, -SizeY - 2.0f},   {-6, SizeY + 2.0f},
                                 {6, SizeY + 2.0f},     {-SizeX - 2.0f, -3},  {SizeX + 2.0f, 3},
                                 {-SizeX - 2.0f, 6.5f}, {SizeX + 2.0f, -6.5f}};
    for (const auto& at : braziers) {
        Put(ground, props::Brazier(), at[0], at[1], at[0] * 30, 1.15f);
        lamp(at[0], 1.25f, at[1], Colour(1.9f, 1.0f, 0.34f), 8.5f);
    }
    Put(ground, props::Tomb(Stone * 1.05f), 0, SizeY + 2.3f, 90);
    Put(ground, props::Tomb(Stone * 1.05f), 0, -SizeY - 2.3f, -90);
    Put(ground, props::Tomb(Stone), SizeX + 2.2f, -1.5f);
    Put(ground, props::Tomb(Stone), -SizeX - 2.2f, 1.5f, 180);
    for (float x : {-1.0f, 1.0f})
        for (float z : {-1.0f, 1.0f}) {
            // The turns point the statues at the middle: at positive x and z, 225 degrees faces
            // back along both axes.
            Put(ground, props::Statue(Stone), x * (SizeX + 2.9f), z * (SizeY + 2.9f),
                x > 0 ? (z > 0 ? 225.0f : 315.0f) : (z > 0 ? 135.0f : 45.0f), 0.95f);
            Put(ground, props::Candles(unsigned(x + z + 9)), x * (SizeX + 1.4f), z * (SizeY + 1.5f), 40 * x,
                1.3f);
            lamp(x * (SizeX + 1.4f), 0.4f, z * (SizeY + 1.5f), Colour(1.4f, 0.85f, 0.40f), 4);
        }
    AddRemains(ground);
    // Cold light seeps from crystals in the rock.
    for (unsigned i = 0; i < 16; ++i) {
        // The crystals stand on a loose ring, 8.5 to 11.5 beyond the floor along each axis, where
        // the rock has begun to rise.
        float turn = i * 0.3927f + 0.2f, x = std::sin(turn) * (SizeX + 8.5f + 3 * Chance(41, i)),
              z = std::cos(turn) * (SizeY + 8.5f + 3 * Chance(42, i));
        Shape crystals;
        for (int k = 0; k < 4; ++k) {
            // Each cluster takes a block of 5 keys for its 4 crystals, so no two crystals share a
            // key.
            vec3 lean((Chance(43, i * 5 + unsigned(k)) - 0.5f) * 0.9f,
                      0.9f + 0.9f * Chance(44, i * 5 + unsigned(k)),
                      (Chance(45, i * 5 + unsigned(k)) - 0.5f) * 0.9f);
            crystals.Add(Shape::Bar({vec3(0), lean * 0.75f, lean}, {0.12f, 0.15f, 0.0f}, Hex(0x5FD8D0), 5, 0)
                             .Tinted([](vec3 p, Colour c) {
                                 return Mix(c * 0.4f, Colour(0.75f, 1, 0.97f),
                                            glm::clamp(p.y / 1.5f, 0.0f, 1.0f));
                             }));
        }
        // The rock is uneven here, so the height at this place is used, where Put has a fixed
        // level. The lamp adds 1.2 to the same height.
        ground.PutOn(height, crystals.Glowing(), x, z, 0, 1.2f);
        lamp(x, height(x, z) + 1.2f, z, Colour(0.35f, 1.5f, 1.5f), 6);
    }
    const auto option = ground.OptionsOn(-0.28f);
    for (unsigned i = 0; i < 20; ++i) {
        // The same stretching to a rectangle, 1.0 beyond the floor. Odd places hold candles for
        // one set and even places a hoard for the other, so the two sets never use the same place.
        float turn = float(i) * 0.314f, x = std::sin(turn), z = std::cos(turn);
        float reach = std::min((SizeX + 1.0f) / std::max(std::abs(x), 0.01f),
                               (SizeY + 1.0f) / std::max(std::abs(z), 0.01f));
        if (i % 2)
            option("ritual", props::Candles(i + 40), x * reach, z * reach, float(i) * 60);
        else
            option("hoard", props::Hoard(i), x * reach, z * reach, float(i) * 70);
    }
    // This goes on the spot of the tomb at positive z, so moving that tomb means moving this too.
    option("names", props::Names(Stone * 1.15f, 4), 0, SizeY + 2.3f, 180);
    board.Edges = ground.Edges(paint);
    ground.Finish(board.Solid, ground.Land(height, paint, 9), tiles);
    return board;
}
