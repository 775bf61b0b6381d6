#pragma once

#include "figures/kit/Rays.h"
#include "figures/picture/Picture.h"
#include "figures/units/Figure.h"

// The places of a model's parts at a moment of a clip, or at rest if the model has no such clip.
std::vector<glm::mat4> PlacesAt(const Model& model, const std::string& clip, float time);
Rays Posed(const Model& model, const std::string& clip, float time);

// A figure before its scene. `pale`: for screens that tint it with the colour of a class.
Picture Portray(const Figure& figure, const Portrait& portrait, int size, bool pale);
