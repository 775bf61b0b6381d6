/*
 * Builds the model of the world map and gives the settings for its light. A Scenery collects
 * everything that stands on the land, sorted into the grid pieces the land itself is cut into, and
 * remembers where each thing stands. The Build functions fill it first, from fixed places and
 * seeded chance, and PlantWoods fills the gaps. MakeWorldMap then walks the grid and adds two
 * parts for a piece, its ground and, if there are any, its things. The mill's sails become a part
 * of their own, placed to match the mill.
 */
#include "figures/land/WorldMap.h"

#include "figures/land/Land.h"
#include "figures/land/Landmarks.h"
#include "figures/places/Props.h"

#include <algorithm>
#include <cmath>
#include <map>

using glm::vec2;
using glm::vec3;

namespace {
using land::Columns;

// Things by the piece of land on which they stand.
class Scenery {
  public:
    // Scales and turns the thing about its own origin before moving it, so `at` is where that
    // origin ends up. It sinks by 0.02 so that no gap shows below it on uneven ground. A thing
    // that crosses a border goes whole to the piece that holds `at`, which must therefore lie on
    // the map, or the key would name a wrong piece.
    void Put(const Shape& thing, vec2 at, float turn = 0, float size = 1, float lift = 0) {
        _places.push_back(at);
        const vec2 cell = glm::floor((at - vec2(land::Left, land::Near)) / land::Cell);
        _pieces[int(cell.y) * Columns + int(cell.x)].Add(
            thing.Scaled(vec3(size))
                .Turned(turn, {0, 1, 0})
                .Moved({at.x, land::Height(at) - 0.02f + lift, at.y}));
    }
    // Measures from origin to origin and knows nothing of sizes, so `reach` has to allow for both
    // things.
    bool IsFree(vec2 at, float reach) const {
        return std::none_of(_places.begin(), _places.end(),
                            [&](vec2 place) { return glm::distance(place, at) < reach; });
    }
    // Moves the shape out, so ask for a piece once. A piece on which nothing stands gives an empty
    // Shape, which operator[] creates.
    Shape Take(int column, int row) { return std::move(_pieces[row * Columns + column]); }

  private:
    std::map<int, Shape> _pieces;
    std::vector<vec2> _places;
};

// Walks a grid with steps of 0.62 and shifts each place by up to half a step, so that the trees
// don't stand in rows.
void PlantWoods(Scenery& scenery) {
    const Colour leaves[] = {Hex(0x7BA64C), Hex(0x6C9A48), Hex(0x8FAE4E), Hex(0x6C9A48), Hex(0xC88E42)};
    constexpr float step = 0.62f;
    unsigned key = 0;
    for (float z = land::Near + 1; z < land::Far - 1; z += step)
        for (float x = land::Left + 1; x < land::Right - 1; x += step) {
            // Counted before any test, so a place keeps its number, and with it its tree, whatever
            // happens to the places before it.
            ++key;
            const vec2 at = vec2(x, z) + step * vec2(Chance(61, key) - 0.5f, Chance(62, key) - 0.5f);
            if (Chance(63, key) > 0.8f * land::Wood(at) || land::Coast(at) < 0.7f) continue;
            if (land::ToSite(at) < 1.5f || land::ToRoad(at) < 0.5f) continue;
            const float height = land::Height(at);
            // Shifted neighbours can come closer than 0.5 to each other; the one planted first
            // then keeps the place.
            if (height > 1.7f || !scenery.IsFree(at, 0.5f)) continue;
            // Tested before the firs, so palms win on the southern coast even where the height or
            // the noise would ask for a fir.
            const bool isSouth = at.y < -19 && land::Coast(at) < 2.2f;
            if (isSouth)
                scenery.Put(landmarks::Palm(key), at);
            else if (height > 0.7f || land::Noise(at * 0.2f, 64) > 0.56f || at.y > 24)
                scenery.Put(landmarks::Fir(key, Mix(Hex(0x3F7052), Hex(0x4E8460), Chance(65, key))), at);
            else
                scenery.Put(landmarks::Oak(key, leaves[key % 5]), at);
        }
}

// Sets the houses of each village in a loose ring around its centre.
void BuildVillages(Scenery& scenery) {
    struct Village {
        vec2 At{0};
        int Houses = 7;
        float Reach = 2.4f;
    };
    unsigned number = 0;
    for (const Village& village :
         {Village{{-8.5f, -4}, 9, 2.5f}, Village{{4, -4.5f}, 7, 2.5f}, Village{{16.5f, 7.5f}, 6, 3.1f},
          Village{{-15.6f, 2.6f}, 5, 1.9f}, Village{{-37, 7}, 4, 1.1f}, Village{{17.5f, -26}, 5, 1.5f},
          Village{{-29, 21.6f}, 4, 1.3f}, Village{{35.5f, 18.2f}, 5, 1.4f}})
        for (int i = 0; i < village.Houses; ++i) {
            ++number;
            // The houses share the circle evenly and stray by up to 0.4 of a gap, so they keep
            // their order. With 9 houses a gap is 40 degrees and the stray at most 16.
            const float turn =
                6.2832f * (float(i) + 0.4f * Chance(71, number)) / float(village.Houses) + 0.5f;
            // The distance runs from 0.85 to 1.25 times Reach, for a Reach of 2.5 from about 2.1
            // to 3.1, and the ring is a tenth wider than deep.
            const vec2 at = village.At + village.Reach * (0.85f + 0.4f * Chance(72, number)) *
                                             vec2(std::sin(turn) * 1.1f, std::cos(turn));
            // Houses is thus an upper limit: those too near the sea or a road are left out, while
            // their numbers stay used.
            if (land::Coast(at) < 0.7f || land::ToRoad(at) < 0.62f) continue;
            scenery.Put(landmarks::Cottage(number), at, 50 * (Chance(73, number) - 0.5f), 1.05f);
        }
    scenery.Put(landmarks::BellTower(), {-7.9f, -1.7f}, 0, 1.1f);
    const Colour cloths[] = {Hex(0xC8503C), Hex(0x3F78A0), Hex(0xE0A83C), Hex(0x6E9A44)};
    for (unsigned i = 0; i < 6; ++i)
        scenery.Put(props::Stall(cloths[i % 4]), {2.1f + 0.82f * float(i % 3), i < 3 ? -2.9f : -6.4f},
                    i < 3 ? 180 : 0, 0.26f);
}

void BuildRoadsides(Scenery& scenery) {
    scenery.Put(landmarks::Gate(), {-12.9f, -6.4f}, 62, 1.1f);
    scenery.Put(props::Tent(Hex(0xB8483E)), {-16.4f, -5.6f}, 40, 0.28f);
    scenery.Put(props::Cart(), {-13.6f, -8.6f}, 110, 0.22f);
    // The mill, with its fields.
    scenery.Put(landmarks::Mill(), {-4.4f, -7.7f}, 0, 1.25f);
    const Colour crops[] = {Hex(0xD9BC62), Hex(0xA8B85C), Hex(0xC8A458)};
    for (unsigned i = 0; i < 6; ++i) {
        // Three fields to a row, two rows: field 4 is in column 1 of row 1, at {-6.05, -9.82}.
        const vec2 at(-7.6f + 1.55f * float(i % 3), -8.7f - 1.12f * float(i / 3));
        float lift = 0;  // on a slope the field lies as high as its highest corner
        // The tested corners, 0.7 and 0.55 from the middle, lie a little beyond half the field's
        // 1.3 by 0.95. Since lift starts at 0, a field on a hilltop isn't lowered.
        for (const vec2& corner : {vec2(-1, -1), vec2(1, -1), vec2(-1, 1), vec2(1, 1)})
            lift = std::max(lift, land::Height(at + corner * vec2(0.7f, 0.55f)) - land::Height(at));
        scenery.Put(landmarks::Field(1.3f, 0.95f, crops[i % 3], i), at, 8, 1, lift);
    }
    for (unsigned i = 0; i < 4; ++i)
        scenery.Put(props::Haystack(1.1f), {-0.8f + 0.5f * float(i % 2), -8.3f - 0.45f * float(i / 2)},
                    40.0f * float(i), 0.24f);
    // The saint's graves.
    scenery.Put(props::Tomb(Hex(0xB4B0BE)), {-3.9f, 3.1f}, 20, 0.42f);
    // Two rows of seven, slightly out of line; graves that would come too near the road are left
    // out.
    for (unsigned i = 0; i < 14; ++i) {
        const vec2 at(-4.9f + 0.62f * float(i % 7) + 0.2f * Chance(81, i),
                      2.5f + 0.7f * float(i / 7) + 0.2f * Chance(82, i));
        if (land::ToRoad(at) > 0.4f)
            scenery.Put(props::Gravestone(Hex(0xAAA6B4), i), at, 30 * (Chance(83, i) - 0.5f), 0.24f);
    }
    for (unsigned i = 0; i < 3; ++i)
        scenery.Put(props::DeadTree(3, i), {-4.8f + 2.1f * float(i), 3.9f}, 70.0f * float(i), 0.27f);
    // The moor.
    scenery.Put(landmarks::StandingStones(3), {17.6f, -5.9f}, 0, 1.1f);
    for (unsigned i = 0; i < 16; ++i) {
        // A step of 2.4 radians, about 137.5 degrees, puts each tree far round the ring from the
        // one before, so even a few trees spread to all sides.
        const vec2 at =
            vec2(16, -3) + (2.1f + 2.2f * Chance(84, i)) * vec2(std::sin(i * 2.4f), std::cos(i * 2.4f));
        if (land::Coast(at) > 0.3f && land::ToRoad(at) > 0.5f)
            scenery.Put(props::DeadTree(3, i), at, 50.0f * float(i), 0.26f);
    }
}

void BuildShores(Scenery& scenery) {
    // Outweighs the 0.02 by which Put sinks things, leaving them 0.01 above the height of the land
    // there.
    constexpr float sea = 0.03f;
    scenery.Put(landmarks::Pier(1.7f), {-18.3f, 0.5f}, 0, 1, sea);
    scenery.Put(landmarks::Pier(1.3f), {-18.2f, 1.7f}, 0, 1, sea);
    scenery.Put(landmarks::Lighthouse(), {10.6f, 4.9f}, 0, 1.3f);
    scenery.Put(landmarks::Lighthouse(), {-32.6f, 5}, 0, 1);
    scenery.Put(landmarks::Arena(), {11.4f, -11.9f}, 0, 1.1f, sea);
    scenery.Put(landmarks::Castle(), {16.9f, 10.2f}, 0, 1.2f);
    scenery.Put(landmarks::StandingStones(8), {41, -17.6f}, 0, 1.2f);
    scenery.Put(landmarks::Serpent(), {-30, -9}, 20, 1.5f, sea);
    scenery.Put(landmarks::Serpent(), {38, 4}, 160, 1.2f, sea);
    const Colour sails[] = {Hex(0xF6EEDC), Hex(0xE8C890), Hex(0xC8606A), Hex(0xF6EEDC)};
    const vec2 ships[] = {{-20, 1.1f}, {-25.6f, 4.6f}, {-27, -17}, {12.8f, 8.4f}, {13.4f, 14.6f}, {6, -18},
                          {27, -19},   {-44, 20},      {-14, 30},  {46, -21},     {44, 16},       {20, 34},
                          {-55, -16},  {-9, -36},      {24, -40},  {-36, 41}};
    // Raised after each Put, so colour, turn and size of a ship all use the same number; ship 0 is
    // the smaller one.
    unsigned number = 0;
    for (const vec2& ship : ships)
        scenery.Put(landmarks::Ship(sails[number % 4]), ship, 360 * Chance(91, number),
                    number == 0 ? 0.9f : 1.15f, sea),
            ++number;
    // Rocks off the coast.
    for (unsigned i = 0; i < 2600; ++i) {
        // Throws places over the whole map and keeps the few that pass the tests below.
        const vec2 at = glm::mix(vec2(land::Left, land::Near), vec2(land::Right, land::Far),
                                 vec2(Chance(92, i), Chance(93, i)));
        const float coast = land::Coast(at);
        // Coast is negative out at sea, so this is a belt from 0.9 to 2.4 off the land. The noise
        // gathers the rocks into groups, and IsFree keeps them off ships, piers and rocks already
        // placed.
        if (coast < -0.9f && coast > -2.4f && land::Noise(at * 0.4f, 94) > 0.62f && land::ToSite(at) > 3 &&
            scenery.IsFree(at, 1.4f))
            scenery.Put(props::Rock(0.14f + 0.26f * Chance(95, i), i, Hex(0x8E8C9E), Hex(0x7E9862)), at);
    }
    // Put will add 2.6 and 9.9 again, so they are taken off here. The height stays that of the
    // map.
    const auto foot = [](vec2 at) { return vec3(at.x, land::Height(at), at.y) - vec3(2.6f, 0, 9.9f); };
    // The stairs already hold heights of the map, so the lift cancels the height Put adds: Height
    // - 0.02 + 0.06 - Height leaves them 0.04 above the ground.
    scenery.Put(landmarks::Stairs(foot({2.6f, 9.9f}), foot({3.1f, 12.2f})), {2.6f, 9.9f}, 0, 1,
                0.06f - land::Height({2.6f, 9.9f}));
}
}  // namespace

Model MakeWorldMap() {
    Scenery scenery;
    BuildVillages(scenery);
    BuildRoadsides(scenery);
    BuildShores(scenery);
    PlantWoods(scenery);  // last, since trees only grow where nothing else stands
    Model model;
    model.Name = "WorldMap";
    model.Still = true;
    model.Add("Depths", -1, {0, 0, 0}, land::Depths());
    for (int row = 0; row < land::Rows; ++row)
        for (int column = 0; column < Columns; ++column) {
            const std::string name = std::to_string(column) + "_" + std::to_string(row);
            model.Add("Land" + name, -1, {0, 0, 0}, land::Piece(column, row));
            if (Shape things = scenery.Take(column, row); !things.Faces.empty())
                model.Add("Things" + name, -1, {0, 0, 0}, std::move(things));
        }
    // Must follow the mill's place and size in BuildRoadsides. The hub at {0, 1.3, -0.46} grows by
    // 1.25 to a height of 1.625, less the 0.02 of Put, and to a depth of -7.7 - 0.575, about
    // -8.28.
    const int sails = model.Add("Sails", -1, {-4.4f, land::Height({-4.4f, -7.7f}) + 1.6f, -8.28f},
                                landmarks::Sails().Scaled(vec3(1.25f)));
    model.Parts[size_t(sails)].Casts = false;
    return model;
}

BakedLight WorldMapLight() {
    BakedLight light;
    light.Reach = 0.7f;
    light.Strength = 0.75f;
    light.Dark = Hex(0x3E5A6E);
    light.Sun = glm::normalize(vec3(-0.5f, 0.75f, -0.35f));
    light.SunShade = 0.28f;
    light.Samples = 20;
    light.Tone = {0.90f, 0.88f, 0.90f};
    return light;
}
