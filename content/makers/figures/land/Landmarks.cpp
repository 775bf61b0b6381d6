/*
 * Builds the small models that stand on the map, from trees and houses to a castle, a ship and a
 * sea serpent, by adding together simple solids from Shape. Each function makes its model around
 * its own origin with y = 0 near the ground, except Stairs, which is given its two ends. Parts are
 * made to overlap slightly and many reach below 0, so that no gap shows between them or above
 * uneven ground. Variation comes from Chance with a seed, so the same arguments give the same
 * model again.
 */
#include "figures/land/Landmarks.h"

#include <cmath>

using glm::vec2;
using glm::vec3;

namespace landmarks {
namespace {
const Colour Stone = Hex(0xC4BCB0), DarkStone = Hex(0x8E8A92), Timber = Hex(0x8A5A38),
             Plaster = Hex(0xEADBBE);

// A round tower that widens below its top, with a pointed roof.
Shape Tower(vec3 at, float radius, float height, Colour wall, Colour roof) {
    const float r = radius;
    // The foot is a little wider than the shaft, and the head widens between 0.8 and 0.86 of the
    // height.
    Shape tower = Shape::Loft({{at, r * 1.15f, r * 1.15f, wall * 0.8f},
                               {at + vec3(0, height * 0.8f, 0), r, r, wall},
                               {at + vec3(0, height * 0.86f, 0), r * 1.25f, r * 1.25f, wall * 1.06f},
                               {at + vec3(0, height, 0), r * 1.25f, r * 1.25f, wall * 1.08f}},
                              8, 20);
    // The roof is wider than the head, 1.4 against 1.25 radii, which makes eaves. The tip is at
    // height + 3.2 radii: a tower of radius 0.42 and height 2.7 ends at 4.04.
    return tower.Add(
        Shape::Cone(at + vec3(0, height, 0), at + vec3(0, height + r * 3.2f, 0), r * 1.4f, roof, 8, 20));
}

// A house's body under a saddle roof whose ridge runs along x.
Shape Hall(vec3 at, vec3 size, float roofHeight, Colour wall, Colour roof) {
    const vec3 half = size / 2.0f;
    // A box is placed by its middle, so it is lifted by half its height to stand on `at`.
    Shape hall = Shape::Box(at + vec3(0, half.y, 0), size, wall, 0.01f);
    const float out = 1.18f;
    // The gable is drawn in x and y and gets its thickness along z. The quarter turn lays that
    // thickness along x, so the outline must be measured with the depth of the house. The roof
    // stands out by 18% at the eaves and 10% at the gables.
    return hall.Add(
        Shape::Plate({{-half.z * out, 0}, {half.z * out, 0}, {0, roofHeight}}, size.x * 1.1f, 0, roof, roof)
            .Turned(90, {0, 1, 0})
            .Moved(at + vec3(0, size.y, 0)));
}
}  // namespace

Shape Oak(unsigned seed, Colour leaves) {
    const float size = 0.26f + 0.1f * Chance(seed, 1);
    // The trunk begins below the ground, so that it still touches where the land falls away a
    // little.
    Shape tree = Shape::Bar({{0, -0.05f, 0}, {0, size, 0}}, {0.055f, 0.04f}, Hex(0x7A5640), 4, 0);
    for (int i = 0; i < 2; ++i) {
        const float own = size * (i ? 0.66f : 1);
        // The second, smaller ball sits higher and to the side, with another seed so that its
        // dents differ. A crease of 0 keeps the facets visible.
        tree.Add(Shape::Ball({0, 0, 0}, {own, own * 0.86f, own}, leaves, i ? 5 : 6, i ? 3 : 4, 0)
                     .Rough(own * 0.16f, seed + unsigned(i))
                     .Moved(i ? vec3(0.12f, size * 1.95f, 0.06f) : vec3(0, size * 1.35f, 0)));
    }
    // The shade goes by height over the whole tree: the trunk and the underside of the crown are
    // dark, and the leaves grow lighter towards the top. It has to come after both balls are in
    // place.
    return tree
        .Tinted([=](vec3 p, Colour was) {
            return p.y < size * 0.6f ? was * 0.75f
                                     : was * (0.74f + 0.42f * std::min(p.y / (size * 2.3f), 1.0f));
        })
        .Turned(Chance(seed, 2) * 360, {0, 1, 0})
        .Faceted(0.07f, seed);
}

Shape Fir(unsigned seed, Colour needles) {
    const float height = 0.8f + 0.45f * Chance(seed, 1);
    Shape tree = Shape::Bar({{0, -0.05f, 0}, {0, height * 0.3f, 0}}, {0.045f, 0.04f}, Hex(0x6A4A38), 4, 0);
    for (int i = 0; i < 3; ++i) {
        // The cones start at 0.16, 0.4 and 0.64 of the height and are 0.4 tall, so each tip is
        // hidden in the next cone. Higher ones are narrower and lighter.
        const float low = height * (0.16f + 0.24f * i), radius = height * (0.27f - 0.062f * i);
        // Turns of 0, 25 and 50 degrees keep the corners of the six-sided cones from lining up.
        tree.Add(
            Shape::Cone({0, low, 0}, {0, low + height * 0.4f, 0}, radius, needles * (0.78f + 0.17f * i), 6, 0)
                .Turned(i * 25.0f, {0, 1, 0}));
    }
    return tree.Turned(Chance(seed, 2) * 360, {0, 1, 0}).Faceted(0.07f, seed);
}

Shape Palm(unsigned seed) {
    const float height = 0.62f + 0.3f * Chance(seed, 1), lean = 0.16f;
    const vec3 top(lean, height, 0);
    Shape tree = Shape::Bar({{0, -0.05f, 0}, {lean * 0.2f, height * 0.5f, 0}, top}, {0.05f, 0.04f, 0.03f},
                            Hex(0x9A7650), 4, 0);
    for (int i = 0; i < 6; ++i) {
        // 1.047 is a sixth of a full turn in radians, so the six leaves spread evenly.
        const float turn = i * 1.047f;
        const vec3 out(std::sin(turn), 0, std::cos(turn));
        // A leaf rises from the top, then droops below it. It is widest in the middle and thin at
        // its end.
        tree.Add(
            Shape::Bar({top, top + out * 0.2f + vec3(0, 0.07f, 0), top + out * 0.38f - vec3(0, 0.07f, 0)},
                       {0.03f, 0.065f, 0.008f}, Hex(0x6FA048) * (0.9f + 0.05f * (i % 3)), 3, 0));
    }
    // The trunk leans along x until here. This turn gives each palm its own direction.
    return tree.Turned(Chance(seed, 2) * 360, {0, 1, 0});
}

Shape Cottage(unsigned seed) {
    const Colour roofs[] = {Hex(0xB9523E), Hex(0x56749E), Hex(0xA26C3C), Hex(0xA4463C)};
    const float width = 0.62f + 0.2f * Chance(seed, 1);
    Shape house = Hall({0, 0, 0}, {width, 0.34f, 0.5f}, 0.36f, Plaster * (0.92f + 0.1f * Chance(seed, 2)),
                       roofs[seed % 4]);
    // The front is at -z. Door and window are centred on the wall's plane and stand out by 0.015,
    // so that their surfaces do not coincide with the wall.
    house.Add(Shape::Box({0.06f, 0.11f, -0.25f}, {0.12f, 0.22f, 0.03f}, Timber * 0.7f, 0));
    house.Add(Shape::Box({-0.18f, 0.2f, -0.25f}, {0.1f, 0.1f, 0.03f}, Hex(0xFFD27A), 0));
    // The chimney reaches from 0.47 to 0.77: its foot is inside the roof and its top just above
    // the ridge at 0.7.
    house.Add(Shape::Box({width * 0.3f, 0.62f, 0.1f}, {0.1f, 0.3f, 0.1f}, DarkStone, 0));
    return house;
}

Shape BellTower() {
    Shape tower = Shape::Box({0, 0.6f, 0}, {0.5f, 1.2f, 0.5f}, Stone, 0.02f);
    for (float x : {-0.2f, 0.2f})
        for (float z : {-0.2f, 0.2f})
            tower.Add(Shape::Box({x, 1.38f, z}, {0.09f, 0.36f, 0.09f}, Stone * 1.05f, 0));
    tower.Add(Shape::Ball({0, 1.38f, 0}, {0.12f, 0.13f, 0.12f}, palette::Brass, 6, 4));
    tower.Add(Shape::Cone({0, 1.54f, 0}, {0, 2.3f, 0}, 0.46f, Hex(0x56749E), 4, 0).Turned(45, {0, 1, 0}));
    // The hall begins at x = 0.22, a little inside the tower's side at 0.25, so the two join
    // without a gap.
    return tower.Add(Hall({0.72f, 0, 0}, {1, 0.5f, 0.56f}, 0.42f, Plaster, Hex(0x56749E)));
}

Shape Mill() {
    // The rings at 0.35 and 0.36 are almost at one height. They make a ledge and a sharp change
    // from stone to plaster, where a wider distance would blend the colours.
    Shape mill = Shape::Loft({{{0, -0.05f, 0}, 0.5f, 0.5f, Stone * 0.85f},
                              {{0, 0.35f, 0}, 0.46f, 0.46f, Stone},
                              {{0, 0.36f, 0}, 0.42f, 0.42f, Plaster},
                              {{0, 1.25f, 0}, 0.3f, 0.3f, Plaster}},
                             8, 20);
    mill.Add(Shape::Cone({0, 1.22f, 0}, {0, 1.8f, 0}, 0.42f, Hex(0xA4463C), 8, 0));
    mill.Add(Shape::Box({0, 0.16f, -0.47f}, {0.17f, 0.32f, 0.06f}, Timber * 0.7f, 0));
    // The axle for the sails runs along z and ends at (0, 1.3, -0.46).
    return mill.Add(Shape::Bar({{0, 1.3f, -0.1f}, {0, 1.3f, -0.46f}}, {0.05f, 0.05f}, Timber, 6));
}

Shape Sails() {
    // The hub is at the origin and the arms lie in the x-y plane, so a turn about z spins the
    // sails in place.
    Shape sails = Shape::Ball({0, 0, 0}, {0.08f, 0.08f, 0.06f}, Timber, 6, 4);
    for (int i = 0; i < 4; ++i) {
        Shape arm = Shape::Box({0, 0.5f, 0}, {0.05f, 1, 0.03f}, Timber, 0);
        // The cloth lies on one side of its arm. As every arm is turned from the same shape, all
        // four have it on the same side.
        arm.Add(Shape::Box({0.12f, 0.6f, 0}, {0.2f, 0.74f, 0.02f}, Hex(0xF4E8CC), 0));
        sails.Add(arm.Turned(i * 90.0f, {0, 0, 1}));
    }
    return sails;
}

Shape Lighthouse() {
    Shape tower;
    for (int i = 0; i < 5; ++i) {
        const float low = 0.36f * i, r = 0.34f - 0.035f * i;
        const Colour band = i % 2 ? Hex(0xB8443C) : Hex(0xF0E8DA);
        // Each band ends with the radius at which the next begins, and is 0.005 taller than the
        // distance between them. Separate lofts keep the colours from running into each other.
        tower.Add(Shape::Loft(
            {{{0, low, 0}, r, r, band}, {{0, low + 0.365f, 0}, r - 0.035f, r - 0.035f, band}}, 8, 20));
    }
    tower.Add(Shape::Loft(
        {{{0, 1.78f, 0}, 0.28f, 0.28f, DarkStone}, {{0, 1.86f, 0}, 0.28f, 0.28f, DarkStone}}, 8, 20));
    // Only the lamp glows, so Glowing is applied before it joins the tower.
    tower.Add(
        Shape::Loft(
            {{{0, 1.86f, 0}, 0.13f, 0.13f, Hex(0xFFE08A)}, {{0, 2.1f, 0}, 0.13f, 0.13f, Hex(0xFFC860)}}, 8)
            .Glowing());
    tower.Add(Shape::Cone({0, 2.1f, 0}, {0, 2.4f, 0}, 0.24f, Hex(0x8E62C7), 8, 0));
    return tower.Add(Shape::Box({0, 0.02f, 0}, {1.1f, 0.16f, 1}, DarkStone, 0.03f));
}

Shape Castle() {
    const Colour wall = Hex(0xC6C2CC), roof = Hex(0x46619A);
    Shape castle = Shape::Box({0, 0.7f, 0.5f}, {1.5f, 1.4f, 0.9f}, wall, 0.02f);
    castle.Add(Tower({0, 0, 0.55f}, 0.42f, 2.7f, wall * 1.04f, roof));
    // Both sides come from the sign of x. The front with its gate is at -z.
    for (float x : {-1.0f, 1.0f}) {
        castle.Add(Tower({x, 0, 0.8f}, 0.3f, 2.05f, wall, roof));
        castle.Add(Tower({x * 1.5f, 0, -0.75f}, 0.3f, 1.35f, wall, roof));
        castle.Add(Shape::Box({x * 1.28f, 0.4f, 0.05f}, {0.2f, 0.8f, 1.7f}, wall * 0.94f, 0.01f));
        castle.Add(Shape::Box({x * 0.82f, 0.4f, -0.75f}, {1.05f, 0.8f, 0.2f}, wall * 0.97f, 0.01f));
        // These small towers hide the joints between the front walls, which begin at x = 0.295,
        // and the gatehouse, which ends at 0.25.
        castle.Add(Tower({x * 0.34f, 0, -0.8f}, 0.17f, 1.2f, wall * 1.04f, roof));
        for (int i = 0; i < 4; ++i)
            castle.Add(Shape::Box({x * (0.5f + 0.23f * i), 0.86f, -0.75f}, {0.11f, 0.14f, 0.2f}, wall, 0));
    }
    castle.Add(Shape::Box({0, 0.45f, -0.76f}, {0.5f, 0.9f, 0.2f}, wall * 0.9f, 0.01f));
    return castle.Add(Shape::Box({0, 0.25f, -0.86f}, {0.3f, 0.5f, 0.06f}, Timber * 0.6f, 0));
}

Shape Arena() {
    Shape arena;
    constexpr int bays = 22;
    for (int i = 0; i < bays; ++i) {
        // The front has fallen, so that one can see in.
        const float turn = 6.2832f * float(i) / bays, back = 0.5f + 0.5f * std::cos(turn);
        // The factor `back` is 1 at +z and 0 at -z, so the wall is 0.3 high in front and between
        // 1.1 and 1.45 at the back.
        const float height = 0.3f + 1.15f * back * (0.7f + 0.3f * Chance(5, unsigned(i)));
        const Colour stone = Hex(0xD2C4A8) * (0.88f + 0.14f * Chance(6, unsigned(i)));
        // The pillar reaches 0.4 below the ground, whatever its height, and ends exactly at
        // `height`.
        Shape bay = Shape::Box({-0.2f, height / 2 - 0.2f, 0}, {0.14f, height + 0.4f, 0.26f}, stone, 0.01f);
        // Beams are sure to stand where `back` is above 0.8; at the very front only about one in
        // five does. Their length of 0.56 just covers the widest distance between bays, about
        // 0.54.
        if (Chance(7, unsigned(i)) < 0.2f + back) {
            bay.Add(Shape::Box({0, height, 0}, {0.56f, 0.13f, 0.3f}, stone * 1.05f, 0.01f));
            if (height > 0.9f)
                bay.Add(Shape::Box({0, height * 0.5f, 0}, {0.56f, 0.11f, 0.28f}, stone, 0.01f));
        }
        // The bay is turned about its own middle first and then moved out onto the ellipse. In the
        // other order it would swing away from its place.
        arena.Add(bay.Turned(glm::degrees(turn), {0, 1, 0})
                      .Moved({std::sin(turn) * 1.9f, 0, std::cos(turn) * 1.4f}));
    }
    return arena;
}

Shape Gate() {
    Shape gate;
    for (float x : {-0.62f, 0.62f}) gate.Add(Tower({x, 0, 0}, 0.24f, 0.95f, Stone, Hex(0xA4463C)));
    // The beam's ends at 0.5 are inside the towers, whose inner sides are at about 0.38.
    gate.Add(Shape::Box({0, 0.72f, 0}, {1, 0.2f, 0.16f}, Stone * 0.95f, 0.01f));
    return gate.Add(
        Shape::Bar({{-0.5f, 0.26f, -0.1f}, {0.55f, 0.34f, -0.1f}}, {0.035f, 0.03f}, Hex(0xC8503C), 4));
}

Shape Pier(float length) {
    Shape pier = Shape::Box({0, 0.12f, 0}, {length, 0.05f, 0.34f}, Hex(0xA87C50), 0);
    // Posts start 0.1 from one end and follow at 0.45. A length of 2 gives five pairs, at -0.9,
    // -0.45, 0, 0.45 and 0.9; for other lengths the last pair may be farther from its end.
    for (float x = -length / 2 + 0.1f; x < length / 2; x += 0.45f)
        for (float z : {-0.15f, 0.15f})
            pier.Add(Shape::Box({x, 0.04f, z}, {0.07f, 0.34f, 0.07f}, Timber * 0.8f, 0));
    return pier;
}

Shape Ship(Colour sails) {
    const Colour hull = Hex(0x7E5234);
    Shape ship = Shape::Box({0, 0.09f, 0}, {0.8f, 0.2f, 0.3f}, hull, 0.05f);
    ship.Add(Shape::Cone({0.36f, 0.1f, 0}, {0.72f, 0.2f, 0}, 0.15f, hull * 1.05f, 4, 0));
    ship.Add(Shape::Box({-0.34f, 0.25f, 0}, {0.22f, 0.16f, 0.28f}, hull * 1.1f, 0.02f));
    for (int i = 0; i < 2; ++i) {
        // The bow is at +x, so the first mast, the taller one, stands nearer the stern.
        const float x = i ? 0.18f : -0.14f, height = i ? 0.72f : 0.9f;
        ship.Add(Shape::Bar({{x, 0.1f, 0}, {x, 0.15f + height, 0}}, {0.022f, 0.015f}, Timber, 4));
        std::vector<std::vector<vec3>> rows;
        for (int row = 0; row < 3; ++row) {
            const float y = 0.3f + height * 0.36f * float(row);
            // The two middle points are 0.08 farther forward than the outer ones, which makes the
            // sail belly towards the bow.
            rows.push_back(
                {{x + 0.02f, y, -0.26f}, {x + 0.1f, y, -0.1f}, {x + 0.1f, y, 0.1f}, {x + 0.02f, y, 0.26f}});
        }
        ship.Add(Shape::Cloth(rows, 0.04f, [=](float, float) { return sails; }));
    }
    return ship;
}

Shape Serpent() {
    const Colour skin = Hex(0x4E8C7A);
    Shape serpent;
    for (int i = 0; i < 3; ++i) {
        const float r = 0.34f - 0.07f * i;
        std::vector<vec3> hump;
        std::vector<float> radii;
        for (int k = 0; k <= 6; ++k) {
            const float turn = 3.1416f * float(k) / 6;
            // Each hump is a half circle of seven points from -r to r, with both ends just under
            // the surface. Bar needs one radius for each point, so both lists grow together.
            hump.emplace_back(0.85f * i - std::cos(turn) * r, std::sin(turn) * r - 0.06f,
                              0.1f * std::sin(i * 2.0f));
            radii.push_back(0.13f - 0.025f * i);
        }
        serpent.Add(Shape::Bar(hump, radii, skin * (1 - 0.05f * i), 6, 30));
    }
    serpent.Add(Shape::Bar(
        {{-0.7f, -0.1f, 0}, {-0.78f, 0.3f, 0}, {-0.7f, 0.62f, 0}, {-0.86f, 0.74f, 0}, {-1.08f, 0.68f, 0}},
        {0.14f, 0.12f, 0.1f, 0.13f, 0.05f}, skin * 1.08f, 6, 30));
    return serpent.Add(Shape::Cone({-0.74f, 0.8f, 0}, {-0.56f, 1, 0}, 0.05f, Hex(0xE8D49A), 4));
}

Shape Stairs(vec3 from, vec3 to) {
    Shape stairs;
    constexpr int steps = 16;
    const vec3 way = to - from;
    for (int i = 0; i < steps; ++i) {
        // The last step is at 15/16 of the way, so `to` itself is not covered. The boxes are not
        // turned, so their broad side is along x whichever way the stairs lead.
        const vec3 at = from + way * (float(i) / steps);
        // The stairs wind a little.
        stairs.Add(Shape::Box(at + vec3(0.22f * std::sin(i * 0.8f), 0, 0), {0.5f, 0.16f, 0.2f},
                              Hex(0xFFFDF8) * (i % 2 ? 1 : 0.9f), 0.01f));
    }
    return stairs;
}

Shape StandingStones(unsigned seed) {
    Shape stones;
    for (unsigned i = 0; i < 7; ++i) {
        // Seven stones at 0.9 radians leave a last gap of 6.28 - 5.4 = 0.88, so the ring looks
        // evenly closed.
        const float turn = 0.9f * float(i), height = 0.35f + 0.35f * Chance(seed, i);
        // The offsets 0, 9 and 20 keep the draws for height, shade and tilt apart. The tilt of up
        // to 4 degrees comes before the turn, so each stone leans along the ring.
        stones.Add(Shape::Box({0, height / 2, 0}, {0.16f, height + 0.1f, 0.12f},
                              DarkStone * (0.9f + 0.2f * Chance(seed, i + 9)), 0.03f)
                       .Turned(8 * (Chance(seed, i + 20) - 0.5f), {0, 0, 1})
                       .Turned(glm::degrees(turn), {0, 1, 0})
                       .Moved({std::sin(turn) * 0.7f, 0, std::cos(turn) * 0.5f}));
    }
    return stones;
}

Shape Field(float width, float depth, Colour crop, unsigned seed) {
    Shape field = Shape::Box({0, -0.12f, 0}, {width + 0.1f, 0.3f, depth + 0.1f}, Hex(0x8E7448), 0.02f);
    // Rounds down, and the rows then spread over the whole depth: a depth of 1 gives 6 rows at a
    // distance of 0.167. Below 0.15 there are none, and the division in the loop is not reached.
    const int rows = int(depth / 0.15f);
    for (int i = 0; i < rows; ++i)
        field.Add(Shape::Box({0, 0.05f, depth * ((float(i) + 0.5f) / float(rows) - 0.5f)},
                             {width, 0.07f, 0.1f}, crop * (0.94f + 0.1f * Chance(seed, unsigned(i))), 0.02f));
    return field;
}
}  // namespace landmarks
