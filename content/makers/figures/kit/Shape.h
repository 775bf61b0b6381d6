#pragma once

#include "figures/kit/Colour.h"

#include <functional>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <vector>

// A solid made of triangles with a colour at each point. Space is the game's: x right, y up, z forward.
// The static functions make closed solids whose faces look outwards.
class Shape {
  public:
    struct Face {
        int A = 0;
        int B = 0;
        int C = 0;
        float Crease = 0;  // neighbours within this angle (degrees) shade as one surface
        bool Glow = false;
    };

    // One cross-section of a loft; Width and Depth are halves. Square 0 is round, 1 a box with cut corners.
    struct Ring {
        glm::vec3 At{0};
        float Width = 0.1f;
        float Depth = 0.1f;
        Colour Tint{1};
        float Square = 0;
        float Pitch = 0;  // tilts the section about x, in degrees
        float Roll = 0;   // tilts the section about z, in degrees
    };

    // A skin over cross-sections: limbs, torsos, heads, helmets, trunks.
    static Shape Loft(const std::vector<Ring>& rings, int sides, float crease = 35);
    static Shape Box(glm::vec3 at, glm::vec3 size, Colour tint, float bevel = 0.02f);
    static Shape Ball(glm::vec3 at, glm::vec3 radii, Colour tint, int sides = 8, int rings = 5,
                      float crease = 35);
    // A round bar through points, its radius given at each.
    static Shape Bar(const std::vector<glm::vec3>& points, const std::vector<float>& radii, Colour tint,
                     int sides = 6, float crease = 50);
    // An outline in x and y, given thickness along z. The front and the back are smaller than the outline by
    // `inset` on each side, which slants the edge.
    static Shape Plate(const std::vector<glm::vec2>& outline, float thickness, float inset, Colour face,
                       Colour edge);
    // Cloth: rows of points from one hem to the other, given a thickness.
    static Shape Cloth(const std::vector<std::vector<glm::vec3>>& rows, float thickness,
                       const std::function<Colour(float across, float down)>& tint, float crease = 30);
    static Shape Cone(glm::vec3 foot, glm::vec3 tip, float radius, Colour tint, int sides = 6,
                      float crease = 35);

    Shape& Add(const Shape& other);
    Shape& AddMirrored(const Shape& other);  // the other and its reflection in x

    Shape Moved(glm::vec3 by) const;
    Shape Scaled(glm::vec3 by) const;
    Shape Turned(float degrees, glm::vec3 axis) const;
    Shape Turned(glm::quat by) const;
    Shape Mirrored() const;
    // Moves each point by a rule: bends, twists, dents.
    Shape Bent(const std::function<glm::vec3(glm::vec3)>& rule) const;
    Shape Tinted(const std::function<Colour(glm::vec3 at, Colour was)>& rule) const;
    // Each face in a slightly different light, as if cut by hand.
    Shape Faceted(float amount, unsigned seed) const;
    Shape Rough(float amount, unsigned seed) const;
    Shape Glowing() const;
    Shape Creased(float degrees) const;

    std::vector<glm::vec3> Points;
    std::vector<Colour> Tints;
    std::vector<Face> Faces;

  private:
    int Point(glm::vec3 at, Colour tint);
    void Quad(int a, int b, int c, int d, float crease);
    void TurnOutwards();
};

// A random number from 0 to 1, always the same one for the same arguments.
float Chance(unsigned seed, unsigned index);
