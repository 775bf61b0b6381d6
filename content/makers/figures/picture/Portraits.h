#pragma once

#include "figures/kit/Rays.h"
#include "figures/picture/Picture.h"
#include "figures/units/Figure.h"

// A model at a moment of one of its clips; as it stands, if it has none of that name.
std::vector<glm::mat4> PlacesAt(const Model& model, const std::string& clip, float time);
Rays Posed(const Model& model, const std::string& clip, float time);

// A figure before its scene. `pale`: for screens that tint it with the colour of a class.
Picture Portray(const Figure& figure, const Portrait& portrait, int size, bool pale);
