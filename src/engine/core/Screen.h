#pragma once
#include "engine/core/Event.h"

#include <glm/vec2.hpp>

namespace engine::Screen {

// Size and density of the picture. The density is a setting: with its real density, a desktop monitor would
// count as a large tablet.
glm::vec2 Size();  // pixels
float Dpi();
void Set(glm::vec2 size, float dpi);
Event<>& Changed();

}  // namespace engine::Screen
