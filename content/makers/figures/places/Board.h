#pragma once

#include "figures/kit/Light.h"
#include "figures/kit/Model.h"

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

// Something on a board with clips of its own, in a model of its own. A clip "idle" plays from the start;
// battles call the others by the name of the model.
struct BoardPart {
    Model Solid;
    glm::vec3 At{0};
    float Turn = 0;            // degrees
    bool IsOption = false;     // a battle may leave it out
    std::vector<Model> Later;  // its later stages, which battles choose by name and number
    std::string Sound;         // loops as long as the part shows
};

// A board: tiles of 2 x 2 units around the origin, with land as far as a camera can see. What stands around
// is hardly taller than its distance from the tiles, so that it hides none of them from any side.
struct Board {
    Model Solid;
    int SizeX = 10, SizeY = 8;  // tiles to the right and forward
    BakedLight Light;
    // Ambient light and fog of battles on this board.
    Colour Ambient{0.62f, 0.68f, 0.80f};
    float AmbientIntensity = 0.66f;
    Colour Fog{0.5f, 0.55f, 0.6f};
    float FogNear = 30, FogFar = 75;
    std::string Ambience;            // the sound of the place
    std::vector<std::string> Calls;  // sounds that a battle can play
    bool HasStorms = false;          // lightning is one of its options
    int FloorX = 0, FloorY = 0;      // how many tiles in the middle have a floor; 0: all
    std::vector<BoardPart> Moving;
    // Plain ground over rows and columns that a battle does not use; none: every battle uses all.
    Model Edges;

    std::vector<std::string> Options() const;  // parts that a battle may leave out
    // What a battle can play or change: clips ("barn:collapse"), parts with stages ("barn"), sounds ("bell").
    std::vector<std::string> Moves() const;
};

// A board in the open, with the sun where the client has it.
Board Outdoors(const std::string& name, int sizeX, int sizeY);
// Soft swells between -1 and 1, for hills, meadows and water.
float Wave(float x, float z, float scale);

Board MakeRoad();
Board MakeCrypt();
Board MakeVillage();
Board MakeGreen();
Board MakeWood();
Board MakeMill();
Board MakeRiver();
Board MakeBoat();
Board MakeTower();
Board MakeMoor();
Board MakeCastle();
Board MakeArena();
Board MakeStair();
std::vector<Board (*)()> AllBoards();

// Builds the ground of a board and collects what stands on it.
class Ground {
  public:
    using Paint = std::function<Colour(float x, float z)>;

    Ground(int sizeX, int sizeY) : _halfX(float(sizeX)), _halfZ(float(sizeY)) {}

    // A slab from one corner to the other, its top at `top`, with an edge that falls into a joint. A `depth`
    // near 1 leaves the joint as light as the slab.
    static Shape Slab(glm::vec2 from, glm::vec2 to, float top, int cells, float joint, const Paint& paint,
                      float depth = 0.42f);
    // A slab for each tile, coloured by `paint`. Every second tile is a little lighter.
    Shape Tiles(const Paint& paint, float joint, float depth, unsigned seed) const;
    // Strips that hide the tiles of the two outermost rows and columns on each side: "Row0", "Column11".
    Model Edges(const Paint& paint) const;
    // How much lighter a tile is towards its middle, which sets it off from its neighbours.
    static float Pillow(float x, float z);
    // The land around the tiles, ever coarser with the distance.
    Shape Land(const std::function<float(float x, float z)>& height, const Paint& paint, unsigned seed) const;

    void Put(const Shape& prop, float x, float z, float turn = 0, float size = 1);
    // Puts the prop on the land, whose height the rule gives.
    void PutOn(const std::function<float(float x, float z)>& height, const Shape& prop, float x, float z,
               float turn = 0, float size = 1);
    // Puts the prop on the land as a part of an option, which a battle may leave out.
    void PutOption(const std::string& option, const std::function<float(float x, float z)>& height,
                   const Shape& prop, float x, float z, float turn = 0, float size = 1);
    // Returns PutOption for land of this height, a rule or a number: option("camp", tent, x, z).
    auto OptionsOn(std::function<float(float x, float z)> height) {
        return [this, height = std::move(height)](const char* option, const Shape& prop, float x, float z,
                                                  float turn = 0, float size = 1) {
            PutOption(option, height, prop, x, z, turn, size);
        };
    }
    auto OptionsOn(float height) {
        return OptionsOn([height](float, float) { return height; });
    }
    // Small things that grow in the joints.
    void Grow(const Shape& plant) { _growth.Add(plant); }
    // How far a place lies outside the tiles; 0 inside.
    float Away(float x, float z) const;
    // Calls `plant` for up to `count` free places on the land: most of them are far from the tiles.
    void Scatter(int count, const std::function<bool(float x, float z, float away)>& isFree,
                 const std::function<void(unsigned key, float x, float z, float away)>& plant) const;
    // Calls `grow` for corners of tiles, up to `off` beside them: nothing grows in the middle of a tile.
    void AtCorners(int count, float off,
                   const std::function<void(unsigned key, float x, float z)>& grow) const;
    // Adds ground, tiles and props to the model, in pieces that can be left out when they are out of sight.
    void Finish(Model& model, Shape land, Shape tiles);

  private:
    float _halfX = 0, _halfZ = 0;
    Shape _props[4];
    Shape _growth;
    std::map<std::string, Shape> _options;
};
