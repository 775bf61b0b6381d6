#pragma once

#include "figures/places/Board.h"
#include "figures/places/Obstacle.h"
#include "figures/units/Figure.h"

#include <string>
#include <vector>

std::string Code(Colour colour);  // "#9eadcc"

// Facts about all models as JSON, for authors of templates and battles and for the check of names.
std::string Catalogue(const std::vector<const Figure*>& figures, const std::vector<const Board*>& boards,
                      const std::vector<const Obstacle*>& obstacles);
