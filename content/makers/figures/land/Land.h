#pragma once

#include "figures/kit/Shape.h"

#include <vector>

// The country that the campaign's map shows, seen from above: a broad land with its bays, the seas and
// islands around it. Areas stand at the places that the server gives them; the land is level at the
// areas and along the roads between them.
namespace land {
// The land reaches a little farther than the camera can look. It is made in pieces, so that those out of
// sight can be left out.
constexpr int Columns = 7, Rows = 5;
constexpr float Cell = 17, Left = -Columns * Cell / 2, Right = -Left, Near = -39.5f, Far = Near + Rows * Cell;

struct Peak {
    glm::vec2 At{0};
    float Radius = 4, Height = 3;
    bool Salt = false;  // white with salt, far below the snow line
};
const std::vector<Peak>& Peaks();

// Distance to the shore, above 0 on land. Only near the shore it is exact, in units.
float Coast(glm::vec2 at);
float Height(glm::vec2 at);
Colour Paint(glm::vec2 at);
float Wood(glm::vec2 at);                  // how densely trees stand, 0 to 1
float ToSite(glm::vec2 at);                // distance to the nearest area
float ToRoad(glm::vec2 at);                // distance to the nearest road between areas
float Noise(glm::vec2 at, unsigned seed);  // smooth, 0 to 1, with about one hill in a unit

Shape Piece(int column, int row);
// A plain surface just below that of the sea. It is larger than the land, and ends in the fog.
Shape Depths();
}  // namespace land
