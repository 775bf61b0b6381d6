/*
 * Turns a table of obstacles into functions that each build one obstacle when called. A row gives
 * the size in tiles, the flags and a Maker for the shapes. Look 0 becomes the body inside the
 * turning part, and higher looks become separate models. The places for speech, light and fire are
 * parts under the same turning part, so they follow the obstacle around. The result has the order
 * of the rows, and a row's name links it to the table of flames.
 */
#include "figures/places/Obstacle.h"
#include "figures/places/Props.h"

#include <algorithm>
#include <map>
#include <string>
#include <string_view>
#include <type_traits>

using glm::vec3;

namespace {
const Colour Stone = Hex(0xA4A6A8), Moss = Hex(0x86A456), Cold = Hex(0x8A93AA), Wood = Hex(0x9A6A44);

// Makes the shape of an obstacle: the same for all looks, or a different one for each.
struct Maker {
    // Not explicit, so a row can hold a lambda or a function name directly. A function with
    // default arguments needs a lambda around it, since its pointer does not carry the defaults.
    template <class Make>
    Maker(Make make)
        : Of([make](unsigned look) {
              // The choice is made while compiling and the other branch is dropped, so a function
              // without an argument compiles too and is called the same way for each look.
              if constexpr (std::is_invocable_v<Make, unsigned>)
                  return make(look);
              else
                  return make();
          }) {}
    std::function<Shape(unsigned look)> Of;
};

// Rows fill the fields in order, so one that sets Looks must also write out Breaks.
struct Kind {
    const char* Name;
    int SizeX, SizeY;
    bool BlocksSight, Burns;
    float Top;  // where speech starts
    Maker Make;
    bool Breaks = false;
    unsigned Looks = 1;  // the number of its shapes; the first one is painted on cards
};

// Three barrels, or two barrels and a sack.
Shape Barrels(unsigned look) {
    Shape group = props::Barrel(1.0f).Moved({-0.42f, 0, 0.30f});
    group.Add(props::Barrel(0.85f).Turned(50, {0, 1, 0}).Moved({0.44f, 0, 0.38f}));
    if (look == 1) return group.Add(props::Sack(1.05f, 5).Turned(40, {0, 1, 0}).Moved({0.02f, 0, -0.46f}));
    // The shift along the barrel's axis comes before the turn that lays it down, and so becomes a
    // shift sideways. The last move lifts the lying barrel out of the ground.
    return group.Add(props::Barrel(0.90f)
                         .Moved({0, -0.45f, 0})
                         .Turned(90, {0, 0, 1})
                         .Turned(24, {0, 1, 0})
                         .Moved({0.05f, 0.35f, -0.50f}));
}

// Three crates; the looks differ in where the upper one lies, and in what stands beside them.
Shape Crates(unsigned look) {
    // Look 1 mirrors the places of the crates and the sack, but not their turns.
    const float side = look == 1 ? -1.0f : 1.0f;
    // The third crate is lifted by 0.95, the size of this first one, and stands on top of it at
    // nearly the same x.
    Shape group = props::Crate(0.95f, Wood).Turned(8, {0, 1, 0}).Moved({-0.42f * side, 0, -0.30f});
    group.Add(props::Crate(0.80f, Wood * 0.92f).Turned(-14, {0, 1, 0}).Moved({0.52f * side, 0, -0.36f}))
        .Add(props::Crate(0.72f, Wood * 1.08f).Turned(30, {0, 1, 0}).Moved({-0.36f * side, 0.95f, -0.30f}));
    if (look == 2) return group.Add(props::Barrel(0.78f).Turned(20, {0, 1, 0}).Moved({0.40f, 0, 0.46f}));
    return group.Add(props::Sack(0.85f, 3 + look).Moved({0.45f * side, 0, 0.50f}));
}

// A stone with a sign: the stand-in for an unknown obstacle.
Shape Unknown() {
    Shape stone = Shape::Loft({{{0, -0.04f, 0}, 0.72f, 0.72f, Cold * 0.8f, 0.7f},
                               {{0, 0.16f, 0}, 0.66f, 0.66f, Cold, 0.7f},
                               {{0, 0.18f, 0}, 0.46f, 0.46f, Cold * 0.85f, 0.7f},
                               {{0, 1.35f, 0}, 0.36f, 0.36f, Cold * 1.05f, 0.7f},
                               {{0, 1.62f, 0}, 0, 0, Cold * 1.2f}},
                              8, 0)
                      .Rough(0.02f, 3)
                      .Faceted(0.06f, 2);
    // The tilt follows the side of the stone, which narrows from 0.46 to 0.36 over a height of
    // 1.17, about 5 degrees. The turn about y comes last, so it carries the finished plate around
    // to each of the four sides.
    for (float turn : {0.0f, 90.0f, 180.0f, 270.0f})
        stone.Add(Shape::Plate({{0, 0.20f}, {0.13f, 0}, {0, -0.20f}, {-0.13f, 0}}, 0.05f, 0.015f,
                               palette::Brass, palette::Brass * 1.2f)
                      .Turned(-4.5f, {1, 0, 0})
                      .Moved({0, 0.85f, 0.375f})
                      .Turned(turn, {0, 1, 0}));
    return stone;
}
}  // namespace

// Parts that only mark a place have no faces and do not count, so the kind "empty" gives false.
// The other looks are not examined.
bool Obstacle::IsSeen() const {
    return std::any_of(Solid.Parts.begin(), Solid.Parts.end(),
                       [](const Model::Part& part) { return !part.Solid.Faces.empty(); });
}

// Each function holds a reference to its row. That works because the table is static and never
// changes, so the rows stay in place after this returns; with a local table the references would
// dangle. Nothing is built until a function is called, and each call builds the shapes anew.
std::vector<std::function<Obstacle()>> AllObstacles() {
    // Tall and wide things hide the units behind them, so trees are little higher than a hero.
    static const std::vector<Kind> kinds = {
        {"default", 1, 1, false, false, 1.8f, Unknown},
        {"empty", 1, 1, false, false, 1.0f, [] { return Shape(); }},
        {"rock", 1, 1, false, false, 1.3f,
         [](unsigned look) { return props::Boulders(0.80f, 4, 12 + look * 5, Stone, Moss); }, false, 3},
        {"boulder", 1, 1, true, false, 2.2f,
         [](unsigned look) {
             // The rock is stretched to 1.5 times its height before the boulders are added, so
             // these keep their own form.
             return props::Rock(1.05f, 5 + look * 6, Stone, Moss)
                 .Scaled({0.88f, 1.5f, 0.88f})
                 .Add(props::Boulders(0.85f, 4, 31 + look, Stone * 0.95f, Moss));
         },
         false, 3},
        {"rocks", 2, 1, true, false, 1.7f,
         [] {
             // The shape is built about the middle of both tiles. A tile is 2 wide, so the
             // boulders at -0.85 and the rock at 0.75 each take one of them.
             return props::Boulders(0.95f, 5, 3, Stone, Moss)
                 .Moved({-0.85f, 0, 0})
                 .Add(props::Rock(0.95f, 22, Stone * 1.04f, Moss).Moved({0.75f, 0, 0.05f}))
                 .Add(props::Bush(0.45f, 2, Hex(0x6E9A4A)).Moved({1.55f, 0, -0.45f}));
         }},
        {"tree", 1, 1, true, true, 2.5f,
         [](unsigned look) {
             return props::Tree(2.6f, 4 + look * 9, Hex(0x74A64A))
                 .Add(props::Grass(0.4f, 2 + look, Moss).Moved({0.5f, 0, 0.4f}));
         },
         false, 3},
        {"tree_autumn", 1, 1, true, true, 2.5f,
         [](unsigned look) { return props::Tree(2.5f, 9 + look * 7, Hex(0xD8894A)); }, false, 3},
        {"pine", 1, 1, true, true, 2.9f,
         [](unsigned look) { return props::Pine(2.9f - 0.25f * float(look), 3 + look * 5, Hex(0x4A8058)); },
         false, 3},
        {"tree_dead", 1, 1, false, true, 3.2f,
         [](unsigned look) { return props::DeadTree(3.1f - 0.3f * float(look), 6 + look * 4); }, false, 3},
        {"bush", 1, 1, false, true, 1.2f,
         [](unsigned look) {
             return props::Bush(0.95f, 7 + look * 3, Hex(0x6E9E4A))
                 .Add(props::Flowers(0.35f, 3 + look, look == 1 ? Hex(0xE8A0B8) : Hex(0xF2E6CF))
                          .Moved({0.55f, 0, 0.5f}));
         },
         false, 3},
        {"stump", 1, 1, false, true, 1.4f, [] { return props::Stump(4); }},
        {"barrels", 1, 1, false, true, 1.9f, Barrels, true, 2},
        {"crates", 1, 1, true, true, 2.0f, Crates, true, 3},
        {"haystack", 1, 1, true, true, 1.8f, [] { return props::Haystack(0.92f); }},
        {"fence", 2, 1, false, true, 1.3f, [] { return props::Fence(3.6f, 5); }},
        {"cart", 1, 2, false, true, 2.0f,
         [] {
             return props::Cart().Moved({0, 0, -0.35f});
         }},
        {"stall", 2, 1, true, true, 2.6f,
         [] {
             return props::Stall(Hex(0xB8483E)).Scaled({1.25f, 1, 0.85f});
         }},
        {"well", 1, 1, true, false, 2.8f, [] { return props::Well().Scaled(vec3(0.92f)); }},
        {"lamp", 1, 1, false, false, 2.9f, [] { return props::LampPost(); }},
        {"statue", 1, 1, true, false, 2.8f, [] { return props::Statue(Cold); }},
        {"column", 1, 1, true, false, 3.4f, [] { return props::Column(3.3f, false, Cold, 4); }},
        {"column_broken", 1, 1, false, false, 1.9f,
         [] {
             return props::Column(1.5f, true, Cold, 8)
                 .Add(props::Boulders(0.40f, 3, 5, Cold, Cold).Moved({0.58f, 0, 0.52f}));
         }},
        {"tomb", 1, 2, false, false, 1.6f, [] { return props::Tomb(Cold * 1.05f); }},
        {"grave", 1, 1, false, false, 1.7f,
         [] {
             return props::Gravestone(Cold, 5).Scaled({0.95f, 1, 0.75f}).Moved({0, 0, -0.45f});
         }},
        {"table", 2, 1, false, true, 1.5f, [] { return props::Table(3.3f, 2); }},
        {"chair", 1, 1, false, true, 1.5f, [] { return props::Chair(Hex(0xB07C4C)).Scaled(vec3(1.12f)); }},
        {"barn_door", 2, 1, true, true, 2.4f, props::BarnDoor},
        {"bell", 1, 1, false, false, 2.3f, props::Bell},
        {"reeds", 1, 1, true, true, 2.0f, [](unsigned look) { return props::Reeds(1.2f, 4 + look * 3); },
         false, 3},
        {"rowboat", 1, 2, false, true, 1.2f, props::Rowboat},
        {"sacks", 1, 1, false, true, 1.5f, [](unsigned look) { return props::Sacks(4 + look * 5); }, false,
         2},
        {"millstone", 1, 1, false, false, 1.7f, props::Millstone},
        {"root", 2, 1, false, true, 1.5f, [] { return props::Root(5); }},
        {"mast", 1, 1, true, true, 3.2f, props::Mast},
        {"desk", 2, 1, false, true, 1.9f, [] { return props::Desk(4); }},
        {"bookshelf", 2, 1, true, true, 2.8f, [](unsigned look) { return props::Bookshelf(7 + look * 4); },
         false, 3},
        {"ink_barrel", 1, 1, false, false, 1.9f, props::InkBarrel},
        {"candles", 1, 1, false, false, 1.4f,
         [] {
             return props::Candles(3)
                 .Scaled(vec3(2.3f))
                 .Add(props::Candles(8).Scaled(vec3(1.7f)).Moved({0.52f, 0, 0.34f}));
         }},
        {"pillar_lamp", 1, 1, true, false, 3.3f, [] { return props::PillarLamp(Cold * 1.05f); }},
        {"salt", 1, 1, false, false, 1.9f, [] { return props::Salt(3); }},
        {"cage", 1, 1, false, false, 2.1f, [] { return props::Cage(); }, true},
        {"brazier", 1, 1, false, false, 2.0f, [] { return props::Brazier().Scaled(vec3(1.15f)); }},
    };
    // The names must match the rows exactly, as a name that is not found leaves the obstacle
    // without a lamp. Places count from the middle of the obstacle and do not follow the scaling
    // in the row, so a change of scale there needs a change here.
    static const std::map<std::string_view, vec3> flames = {{"lamp", {0, 2.35f, 0.42f}},
                                                            {"candles", {0, 0.95f, 0}},
                                                            {"pillar_lamp", {0, 2.45f, 0}},
                                                            {"brazier", {0, 1.35f, 0}}};
    std::vector<std::function<Obstacle()>> makers;
    makers.reserve(kinds.size());
    for (const Kind& kind : kinds)
        makers.push_back([&kind] {
            Obstacle o;
            o.SizeX = kind.SizeX;
            o.SizeY = kind.SizeY;
            o.BlocksSight = kind.BlocksSight;
            o.Breaks = kind.Breaks;
            o.Solid.Name = kind.Name;
            // Add returns the index of the new part, which is the parent of the parts below, and
            // -1 stands for no parent. The root is in the middle of the first tile, so an obstacle
            // of 2 by 1 has its middle at (1, 0, 0), and a single tile has it at the root.
            int turning = o.Solid.Add("RotateObject", -1, {float(kind.SizeX - 1), 0, float(kind.SizeY - 1)});
            o.Solid.Add("Body", turning, {0, 0, 0}, kind.Make.Of(0));
            for (unsigned look = 1; look < kind.Looks; ++look) {
                // The reference holds only until the next emplace_back, which may move the models,
                // so it is taken anew for each look.
                Model& other = o.Looks.emplace_back();
                other.Name = "Look" + std::to_string(look);
                // This shape stands at the origin of its own model, without the offset to the
                // middle of the tiles.
                other.Add("Shape", -1, {0, 0, 0}, kind.Make.Of(look));
            }
            o.Solid.Add("Speech", turning, {0, kind.Top, 0});
            if (const auto flame = flames.find(kind.Name); flame != flames.end())
                o.Solid.Add("Lamp", turning, flame->second);
            // Where the flames of a fire settle.
            if (kind.Burns) o.Solid.Add("Fire", turning, {0, 0.1f, 0});
            return o;
        });
    return makers;
}
