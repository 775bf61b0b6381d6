#pragma once

#include "figures/picture/Picture.h"
#include "figures/places/Board.h"
#include "figures/units/Figure.h"

#include <string>
#include <vector>

// Pictures on which a developer looks over all models. Call Model::Complete first.
namespace sheets {
// A model in one pose on a floor, as seen from the direction `from`; `reach` is about the model's size.
Picture Shot(const Model& model, const std::string& clip, float time, int size, glm::vec3 from, float reach,
             int samples);
// A row of eight poses for each clip, the blow of an attack among them.
Picture Clips(const Model& model);
// Each model in one pose, with its name and its number of triangles.
Picture Parade(const std::vector<const Model*>& models, int columns, int size);
// A board from the battle camera, as the client lights it, with figures on its tiles.
Picture Battle(const Board& board, const std::vector<const Model*>& figures, float turn, int width);
// The CIELAB distance between each figure's colour and that of the most similar tile. Below 20 the figure is
// hard to see.
std::vector<float> Contrasts(const Board& board, const std::vector<const Model*>& figures);
Picture Wall(const std::vector<Picture>& pictures, int columns);
}  // namespace sheets
