#pragma once

#include "figures/kit/Shape.h"

class Body;
struct Model;

// Heads, limbs and clothes that most figures share. Pieces hang from their joint along -y; right-hand pieces
// are mirrored for the left.
namespace tailor {
struct Face {
    Colour Skin = palette::Skin;
    Colour Eyes = Hex(0x3A5A78);
    Colour Brows = Hex(0x4A3026);
    Colour Lips = Hex(0xA85A4A);
    float Jaw = 1;   // width of the jaw
    float Brow = 0;  // degrees by which the brows slope down to the nose
    float Nose = 1;
    bool Ears = true;
};

// A head on its neck, looking along z; the chin is at 0.05, the crown at 0.41.
Shape Head(const Face& face);
// A tapering piece of a limb with rounded ends.
Shape Limb(float length, float top, float bottom, Colour tint, Colour end, int sides = 7);
// A closed hand around a shaft that runs along z.
Shape Fist(Colour tint, float size = 1);
// Shaft, foot and sole; the joint is the ankle, `ankle` above the ground.
Shape Boot(Colour tint, Colour sole, float ankle, float size = 1);
Shape Shin(float length, Colour tint, Colour top, float width = 1);
// A belt or a hem: a ring with an oval section around the body.
Shape Band(glm::vec3 at, float width, float depth, float height, Colour tint, int sides = 10,
           float square = 0.2f);
// A hood that leaves the face free; `peak` draws its tip backwards.
Shape Hood(Colour outside, float size, float peak, float brow = 1);
// A wide sleeve from the elbow to an open cuff.
Shape Sleeve(float length, float top, float cuff, Colour tint, Colour trim);
// A ring of cloth over both shoulders, open for the neck.
Shape Mantle(float width, float depth, float low, float high, Colour tint, Colour trim, int sides = 12);
// Puts a piece that is modelled flat (facing z) on the front of a solid at x and y.
Shape Stuck(const Shape& on, float x, float y, const Shape& piece, float out = 0);
// A strap that lies on the front of a solid.
Shape Strap(const Shape& on, glm::vec2 from, glm::vec2 to, float width, Colour tint);
// A gown below the belt, in pieces that give way to the legs.
struct Gown {
    float Width = 0.19f, Depth = 0.15f;  // at the belt
    float Hem = 0.34f;                   // radius at its lower end
    float Length = 0.80f;
    float Belt = 0.03f;  // above the hips
    int Pieces = 6;
    Colour Tint = palette::Azure;
    Colour Low = palette::Slate;
    Colour Trim = palette::Brass;
    Colour Front = palette::Azure;
};
void Wear(Body& body, const Gown& gown);
// A thin disc without a back. It faces z, and its edge is a polygon with `corners` corners.
Shape Disc(float width, float height, float thickness, Colour tint, int corners = 8);
// A feather to write with, from its nib at 0 along z.
Shape Quill(float length, Colour tint, Colour ink);
// An iron hat for a head of this width; `brim` is the height of its brim.
Shape Kettle(float brim, float width, Colour iron);
// Tints a shape with `towards`: by `amount` at the height `low` and below, not at all from `high` upwards.
Shape Graded(const Shape& shape, float low, float high, Colour towards, float amount);
// Gives a figure other colours: every shade of `from` becomes one of `to`. With a second pair, mixtures of
// both colours change, too.
void Dye(Model& model, Colour from, Colour to, Colour second = Colour(0), Colour secondTo = Colour(0));
}  // namespace tailor
