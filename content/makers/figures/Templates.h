#pragma once

#include "figures/places/Board.h"
#include "figures/places/Obstacle.h"
#include "figures/units/Figure.h"

#include <string>

// Write the template of a model: the client's components on the model and on its parts. `model` is its name
// as an asset.
std::string Template(const Board& board, const std::string& model);
std::string Template(const Obstacle& obstacle, const std::string& model);
std::string Template(const Figure& figure, const std::string& model);  // for a figure that walks and attacks
