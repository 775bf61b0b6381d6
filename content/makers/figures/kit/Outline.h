#pragma once

#include <array>
#include <glm/glm.hpp>
#include <vector>

// Flat outlines: closed loops of points without crossings.
std::vector<glm::vec2> Anticlockwise(std::vector<glm::vec2> loop);
std::vector<glm::vec2> DrawnIn(const std::vector<glm::vec2>& loop, float by);
// Cuts an anticlockwise loop, which may be concave, into triangles.
std::vector<std::array<int, 3>> Triangles(const std::vector<glm::vec2>& loop);
