#pragma once
#include "engine/core/Event.h"

#include <glm/vec2.hpp>

namespace engine::Screen {

// What the client draws on. Size and density are settings: a desk's monitor would otherwise count as a large
// tablet.
glm::vec2 Size();  // pixels
float Dpi();
void Set(glm::vec2 size, float dpi);
Event<>& Changed();

}  // namespace engine::Screen
