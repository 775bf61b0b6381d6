/*
 * Builds a forest board: 12 by 9 tiles crossed by a winding track, with trees, undergrowth and
 * signs around them and one tree that can step aside. TrackAt ties it together: the colour of the
 * ground, its height and the placing of plants all measure from it, so a change there moves the
 * whole track. MakeWood draws spots and rejects those too near the track, then adds the moving
 * tree and finishes land and tiles with the same Paint.
 */
#include "figures/places/Board.h"
#include "figures/places/Motion.h"
#include "figures/places/Props.h"

#include <cmath>

using glm::vec3;

namespace {
constexpr int SizeX = 12, SizeY = 9;
const Colour Litter = Hex(0xDCC68C), MossGround = Hex(0xB4C474), Track = Hex(0xE2C79A), Deep = Hex(0x64804A),
             Stone = Hex(0xA8A89E);
const Colour Leaves[] = {Hex(0x7CAE4A), Hex(0x5E9C50), Hex(0x98B84C), Hex(0xE0A04A)};

// The z of the track for a given x. The two sines sum to at most 1.3 either way, so the track
// stays near the middle of the board.
float TrackAt(float x) { return 0.9f * std::sin(x * 0.17f + 1) + 0.4f * std::sin(x * 0.41f); }

// Distance to the rectangle of tiles, 0 on or inside it. The point (15, 13) lies 3 and 4 beyond
// the edges, so it is 5 away.
float Away(float x, float z) {
    return glm::length(glm::max(glm::abs(glm::vec2(x, z)) - glm::vec2(SizeX, SizeY), glm::vec2(0)));
}

// Sun falls through the leaves where the tiles are; the wood around them is dim.
Colour Paint(float x, float z) {
    Colour ground = Mix(Litter, MossGround, 0.5f + 0.5f * Wave(x, z, 0.33f));
    ground = Mix(ground, Hex(0xF0E0A4), 0.45f * glm::smoothstep(0.35f, 0.8f, Wave(x + 3, z, 0.62f)));
    // The wave is added to the distance and not to the colour, so the border of the track wanders.
    // Below 1.0 the track shows alone, from 2.1 the ground.
    float off = std::abs(z - TrackAt(x)) + 0.4f * Wave(x, z, 1.2f);
    Colour dim = Mix(Deep, Hex(0x4E6A40), 0.5f + 0.5f * Wave(x, z, 0.2f));
    ground = Mix(ground, dim, glm::smoothstep(0.5f, 3.6f, Away(x, z)));
    return Mix(Mix(Track, dim, 0.35f * glm::smoothstep(4.0f, 16.0f, Away(x, z))), ground,
               glm::smoothstep(1.0f, 2.1f, off));
}

// The label that the larger trees near the tiles have.
Shape Label() {
    // The face looks to +z, and the dark lines stand 0.007 out of the sheet so that they show.
    return Shape::Box({0, 0, 0}, {0.30f, 0.40f, 0.02f}, palette::Parchment, 0)
        .Add(Shape::Box({0, 0.05f, 0.012f}, {0.20f, 0.03f, 0.01f}, Hex(0x6A5444), 0))
        .Add(Shape::Box({0, -0.05f, 0.012f}, {0.20f, 0.03f, 0.01f}, Hex(0x6A5444), 0))
        .Turned(8, {0, 0, 1});
}

// A tree that can walk aside.
BoardPart Walker() {
    const Shape shape =
        props::Tree(3.7f, 4, Hex(0x74A64A)).Add(Label().Turned(180, {0, 1, 0}).Moved({0.02f, 0.95f, -0.24f}));
    BoardPart tree;
    tree.IsOption = true;
    Model& model = tree.Solid;
    model.Name = "tree";
    const int body = model.Add("Body", -1, {0, 0, 0}, shape);
    int feet[4];
    for (int i = 0; i < 4; ++i) {
        // Quarter turns that begin at 0.8, about 46 degrees, so the roots point to the corners of
        // a tile.
        float turn = 0.8f + 1.5708f * float(i);
        vec3 out(std::sin(turn), 0, std::cos(turn));
        feet[i] = model.Add(
            "Foot" + std::to_string(i), -1, out * 0.16f,
            Shape::Bar({{0, 0.30f, 0}, out * 0.24f + vec3(0, 0.16f, 0), out * 0.5f - vec3(0, 0.02f, 0)},
                       {0.11f, 0.09f, 0.035f}, Hex(0x7A5640), 5, 25));
    }
    // One whole sine as t goes from 0 to 1, so the end of the loop meets its start.
    model.Clips.push_back(Motion(model, "idle", 4, true, [=](float t, Pose& pose) {
        pose[size_t(body)].Turn = glm::angleAxis(0.012f * std::sin(t * 6.2832f), vec3(0, 0, 1));
    }));
    // Four steps, each with every second root; the crown leans with each step.
    constexpr float way = -2;
    model.Clips.push_back(Motion(model, "aside", 2, false, [=](float t, Pose& pose) {
        // 12.566 is two full waves, so beat has four half waves, one for each step. The clamp
        // holds beat at 0 before t 0.1 and after 0.92, so the walk begins and ends at rest. At t
        // 0.51 beat is 0 and gone is -1, half the way.
        float gone = way * glm::smoothstep(0.12f, 0.90f, t),
              beat = std::sin(glm::clamp((t - 0.1f) / 0.82f, 0.0f, 1.0f) * 12.566f);
        Placement& trunk = pose[size_t(body)];
        trunk.At.z += gone;
        trunk.At.y += 0.12f * std::abs(beat);
        trunk.Turn = glm::angleAxis(0.11f * beat, vec3(0, 0, 1)) *
                     glm::angleAxis(-0.06f * std::abs(beat), vec3(1, 0, 0));
        for (int i = 0; i < 4; ++i) {
            Placement& foot = pose[size_t(feet[i])];
            // Odd feet rise on positive half waves and even feet on negative ones, so two opposite
            // roots stay down while the others swing. At the peak a foot is 0.30 up and 0.25 ahead
            // of the trunk.
            float step = i % 2 ? std::max(beat, 0.0f) : std::max(-beat, 0.0f);
            foot.At.z += gone - 0.25f * step;
            foot.At.y += 0.30f * step;
        }
    }));
    Model aside;
    aside.Name = "tree_aside";
    aside.Add("Body", -1, {0, 0, way}, shape);
    tree.Later.push_back(aside);
    return tree;
}
}  // namespace

Board MakeWood() {
    Board board = Outdoors("wood", SizeX, SizeY);
    board.Ambient = {0.66f, 0.74f, 0.66f};
    board.Fog = Hex(0x8EB090);
    board.FogNear = 40;
    board.FogFar = 84;
    board.Ambience = "music/ambience_wood";
    board.Light.Dark = Hex(0x46583E);
    board.Light.Reach = 1.4f;
    board.Light.Strength = 0.8f;
    board.Light.SunShade = 0.34f;

    Ground ground(SizeX, SizeY);
    auto height = [&](float x, float z) {
        // The last factor flattens the hills within 1.5 of the track, so it runs through them
        // level; beyond 6 they have their full height.
        float away = ground.Away(x, z), off = std::abs(z - TrackAt(x));
        return -0.05f + (glm::smoothstep(2.5f, 12.0f, away) * (0.7f + 0.9f * Wave(x, z, 0.19f)) +
                         glm::smoothstep(14.0f, 40.0f, away) * 5) *
                            glm::smoothstep(1.5f, 6.0f, off);
    };
    auto put = [&](const Shape& prop, float x, float z, float turn = 0, float size = 1) {
        ground.PutOn(height, prop, x, z, turn, size);
    };
    // Trees stand close to the tiles: the nearer, the lower.
    std::vector<glm::vec2> trees;
    for (unsigned i = 0; i < 9000 && trees.size() < 215; ++i) {
        // The power crowds trees towards the tiles: a draw of 0.5 gives an out of about 11.5,
        // where an even spread would give 17.7. reach stretches the direction to a rectangle that
        // lies out beyond the tiles. On the z axis x is 0, the floor of 0.01 prevents a division
        // by zero, and the z term wins with 9 + out.
        float turn = Chance(21, i) * 6.2832f, out = 1.7f + 32 * std::pow(Chance(22, i), 1.7f),
              x = std::sin(turn), z = std::cos(turn),
              reach = std::min((SizeX + out) / std::max(std::abs(x), 0.01f),
                               (SizeY + out) / std::max(std::abs(z), 0.01f));
        x *= reach;
        z *= reach;
        // The spacing is that of the new spot: nearer than 7 trees may stand 2.15 apart, farther
        // out they need 2.9.
        float away = ground.Away(x, z), space = away < 7 ? 2.15f : 2.9f;
        if (std::abs(z - TrackAt(x)) < 2.5f) continue;
        bool free = true;
        for (const glm::vec2& tree : trees) free &= glm::distance(tree, {x, z}) > space;
        if (!free) continue;
        trees.push_back({x, z});
        // At 1.7 away a tree is at most 2.3 tall, which is also too low for a label.
        float tall = std::min(3.0f + 2.6f * Chance(24, i), 0.6f + away * 1.0f);
        Colour leaves = Leaves[Chance(25, i) > 0.86f ? 3 : i % 3];
        if (away > 6.5f) {
            put(props::FarTree(tall * 1.25f, i, leaves), x, z);
        } else if (i % 4 == 0) {
            put(props::Pine(tall * 1.05f, i, Hex(0x4E8A5C)), x, z);
        } else {
            put(props::Tree(tall, i, leaves), x, z);
            // The label faces the tiles.
            float turn = std::atan2(glm::clamp(x, -float(SizeX), float(SizeX)) - x,
                                    glm::clamp(z, -float(SizeY), float(SizeY)) - z);
            // Put on the tree's own spot, so label and trunk take the same ground height. The
            // shift is a share of tall: 0.81 up and 0.225 forward for 3.0. For a tree at (15, 0)
            // the nearest tile edge is 3 towards -x, so the turn is -90 degrees.
            if (tall > 2.6f) put(Label().Moved({0, 0.27f * tall, 0.075f * tall}), x, z, glm::degrees(turn));
        }
    }
    // Undergrowth at the edge of the wood.
    for (unsigned i = 0; i < 110; ++i) {
        // 110 steps of 0.0571 make one round of 6.28, so the plants ring the board evenly.
        float turn = float(i) * 0.0571f, x = std::sin(turn), z = std::cos(turn),
              out = 0.7f + 1.6f * Chance(31, i),
              reach = std::min((SizeX + out) / std::max(std::abs(x), 0.01f),
                               (SizeY + out) / std::max(std::abs(z), 0.01f));
        x = x * reach + 0.6f * (Chance(32, i) - 0.5f);
        z *= reach;
        // x was shifted by up to 0.3 after the stretch, so a plant may have slid towards the
        // tiles; this test drops it.
        if (std::abs(z - TrackAt(x)) < 1.9f || ground.Away(x, z) < 0.55f) continue;
        // The numbers 0 to 8 weigh the kinds: three for ferns, two each for bushes and grass, one
        // each for mushrooms and boulders.
        unsigned kind = unsigned(Chance(33, i) * 9);
        if (kind < 3)
            put(props::Fern(0.62f, i, Hex(0x86B450)), x, z);
        else if (kind < 5)
            put(props::Bush(0.42f, i, Leaves[i % 3]), x, z);
        else if (kind == 5)
            put(props::Mushrooms(0.55f, i, i % 2 ? Hex(0xD8583E) : Hex(0xD89A54)), x, z);
        else if (kind == 6)
            put(props::Boulders(0.5f, 2, i, Stone, MossGround), x, z);
        else
            put(props::Grass(0.38f, i, Hex(0xA8BE60)), x, z);
    }
    put(props::Log(2.8f, 3), -8.2f, SizeY + 1.9f, 12);
    put(props::Log(2.4f, 5), 7.0f, -SizeY - 1.8f, -16);
    put(props::Notice(), -4.0f, SizeY + 1.5f, 176);
    put(props::Notice(), 5.0f, -SizeY - 1.6f, 4);
    // z comes from the track, so the post stays beside it: at x 13.6 the track lies at -0.41 and
    // the post at 1.29.
    put(props::Signpost(), SizeX + 1.6f, TrackAt(SizeX + 1.6f) + 1.7f, 30);
    put(props::Milestone(), -SizeX - 1.5f, TrackAt(-SizeX - 1.5f) - 1.8f, 90);
    put(props::Stump(3), SizeX + 2.0f, -5.6f, 40, 0.9f);
    put(props::Stump(7), -SizeX - 1.9f, 5.2f, 190, 0.9f);
    // Fallen leaves, and some grass.
    ground.AtCorners(110, 0.4f, [&](unsigned i, float x, float z) {
        // Grass takes the colour painted at its spot. A leaf is first laid almost flat and then
        // spun about the upright axis; in the other order the leaves would tilt unevenly.
        if (i % 4 == 0)
            ground.Grow(props::Grass(0.2f, i, Paint(x, z)).Moved({x, 0, z}));
        else
            ground.Grow(Shape::Plate({{0, -0.11f}, {0.07f, 0}, {0, 0.13f}, {-0.07f, 0}}, 0.012f, 0,
                                     i % 3 ? Hex(0xD88A3C) : Hex(0xB85A34), Hex(0xB87A3C))
                            .Turned(84, {1, 0, 0})
                            .Turned(Chance(45, i) * 360, {0, 1, 0})
                            .Moved({x, 0.025f, z}));
    });
    board.Moving.push_back(Walker());
    // Its walk of 2 along -z ends at -8, still on the board, whose half depth is 9.
    board.Moving.back().At = {1, 0, -6};
    board.Edges = ground.Edges(Paint);
    ground.Finish(board.Solid, ground.Land(height, Paint, 5), ground.Tiles(Paint, 0.038f, 0.60f, 7));
    return board;
}
