#pragma once

#include "figures/kit/Shape.h"

// Props for boards. Each stands at height 0 around the origin.
namespace props {
Shape Rock(float size, unsigned seed, Colour tint, Colour moss);
Shape Boulders(float reach, int count, unsigned seed, Colour tint, Colour moss);
Shape Tree(float height, unsigned seed, Colour leaves);
Shape Pine(float height, unsigned seed, Colour needles);
Shape DeadTree(float height, unsigned seed);
Shape Bush(float size, unsigned seed, Colour leaves);
Shape Grass(float size, unsigned seed, Colour tint);
Shape Flowers(float size, unsigned seed, Colour petals);
Shape Stump(unsigned seed);

Shape FarTree(float height, unsigned seed, Colour leaves);  // a simpler tree, for the distance
Shape Fern(float size, unsigned seed, Colour tint);
Shape Mushrooms(float size, unsigned seed, Colour cap);
Shape Log(float length, unsigned seed);
Shape Notice();

Shape Willow(float height, unsigned seed);
Shape Jetty(float length);  // from the origin along z, over water
Shape Raft();
Shape Nets(unsigned seed);
Shape Luggage(unsigned seed);

Shape Barrel(float size);
Shape Crate(float size, Colour wood);
Shape Sack(float size, unsigned seed);
Shape Fence(float length, unsigned seed);
Shape Cart();
Shape Haystack(float size);
Shape Signpost();
Shape Milestone();
Shape Well();
Shape Stall(Colour cloth);
Shape LampPost();  // its light is 2.35 above the ground and 0.42 ahead
Shape Tent(Colour cloth);
Shape Campfire();
Shape Garland(float length, unsigned seed);  // lanterns on a line that sags from 2.6 to 2.05 above the ground
Shape Barricade(unsigned seed);
Shape Ruin(Colour stone, unsigned seed);
Shape Hoard(unsigned seed);
Shape Names(Colour stone, unsigned seed);
Shape Auction();
Shape House(float width, float depth, float walls, Colour roof, unsigned seed);

struct Style {
    float Width = 6, Depth = 4.6f, Walls = 2.2f;
    Colour Wall = Hex(0xF0E2C4), Wood = Hex(0x7A5640), Roof = Hex(0xC0704A), Shutters = Hex(0x5E8AA0),
           Window = Hex(0x54687A);
    bool Thatch = false, Chimney = true, Lit = false;
};
// Its ridge runs along x, and its door faces z. It is so low that it hides no tile when it stands close.
Shape Longhouse(const Style& style, unsigned seed);

Shape Table(float length, unsigned seed);
Shape Chair(Colour wood);
Shape BarnDoor();
Shape Bell();
Shape Reeds(float size, unsigned seed);
Shape Rowboat();
Shape Sacks(unsigned seed);
Shape Millstone();
Shape Root(unsigned seed);
Shape Mast();

Shape Books(float length, float tall, unsigned seed);
Shape Bookshelf(unsigned seed);
Shape Desk(unsigned seed);
Shape InkBarrel();
Shape PillarLamp(Colour stone);
Shape Salt(unsigned seed);
Shape Cage();

Shape Column(float height, bool broken, Colour stone, unsigned seed);
Shape Tomb(Colour stone);
Shape Gravestone(Colour stone, unsigned seed);
Shape Brazier();  // its light is 1.15 above the ground
Shape Candles(unsigned seed);
Shape Bones(unsigned seed);
Shape Urn(float size, Colour tint);
Shape Statue(Colour stone);
Shape Flame(float size, unsigned seed);
}  // namespace props
