#pragma once

#include "figures/kit/Shape.h"

// What stands on the map, at about an eighth of its size on boards: a cottage's door is 0.22 units high.
// Buildings stand at height 0 around the origin and face the camera, along -z.
namespace landmarks {
Shape Oak(unsigned seed, Colour leaves);
Shape Fir(unsigned seed, Colour needles);
Shape Palm(unsigned seed);
Shape Cottage(unsigned seed);
Shape BellTower();
Shape Mill();  // its sails turn around {0, 1.3, -0.46}
Shape Sails();
Shape Lighthouse();
Shape Castle();
Shape Arena();  // sunken: its walls begin 0.4 below height 0
Shape Gate();
Shape Pier(float length);
Shape Ship(Colour sails);
Shape Serpent();
Shape Stairs(glm::vec3 from, glm::vec3 to);
Shape StandingStones(unsigned seed);
Shape Field(float width, float depth, Colour crop, unsigned seed);
}  // namespace landmarks
