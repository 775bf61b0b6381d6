/*
 * Makes repeatable noise from hashes alone: the same place and seed give the same value, with no
 * random state. Noise blends gradients from the four corners of a grid cell, and Rough adds up
 * finer and finer layers of it.
 */
#include "common/Noise.h"

#include <array>
#include <cmath>

namespace art {

uint32_t Hash(uint32_t value) {
    value = (value ^ 61) ^ (value >> 16);
    value *= 9;
    value ^= value >> 4;
    value *= 0x27d4eb2d;
    return value ^ (value >> 15);
}

// This is FNV-1a. The cast keeps bytes above 127 from being extended with sign bits where char is
// signed.
uint32_t Hash(std::string_view text) {
    uint32_t result = 2166136261u;
    for (const char c : text) result = (result ^ uint8_t(c)) * 16777619u;
    return result;
}

namespace {

std::array<glm::vec2, 256> MakeDirections() {
    std::array<glm::vec2, 256> result{};
    for (size_t i = 0; i < result.size(); ++i) {
        const float angle = float(i) * (6.2831853f / 256);
        result[i] = {std::cos(angle), std::sin(angle)};
    }
    return result;
}

}  // namespace

float Noise(glm::vec2 at, uint32_t seed) {
    static const std::array<glm::vec2, 256> directions = MakeDirections();
    const glm::vec2 cell = glm::floor(at), in = at - cell;
    const auto corner = [&](int dx, int dy) {
        const uint32_t x = uint32_t(int(cell.x) + dx), y = uint32_t(int(cell.y) + dy);
        const uint32_t key = Hash(x * 73856093u ^ y * 19349663u ^ seed * 83492791u);
        // The top 8 bits of the key pick one of the 256 directions. On a grid point the offset is
        // zero, so the noise there is exactly 0.5.
        return glm::dot(directions[key >> 24], in - glm::vec2(dx, dy));
    };
    // Runs from 0 to 1 with a flat start and end, so no creases show between cells.
    const glm::vec2 blend = in * in * in * (in * (in * 6.0f - 15.0f) + 10.0f);
    const float top = glm::mix(corner(0, 0), corner(1, 0), blend.x);
    const float bottom = glm::mix(corner(0, 1), corner(1, 1), blend.x);
    return glm::clamp(0.5f + 0.75f * glm::mix(top, bottom, blend.y), 0.0f, 1.0f);
}

// Layers weigh 1, 0.5, 0.25 and so on, and dividing by their sum keeps the result from 0 to 1.
// There must be at least one octave, or this divides 0 by 0.
float Rough(glm::vec2 at, uint32_t seed, int octaves) {
    float sum = 0, weight = 0, part = 1;
    for (int i = 0; i < octaves; ++i) {
        sum += part * Noise(at, seed + uint32_t(i) * 101);
        weight += part;
        part /= 2;
        // Turns the place and doubles its scale, since 1.6 and 1.2 have the length 2, so the grids
        // of the layers do not line up.
        at = glm::vec2(at.x * 1.6f + at.y * 1.2f, at.y * 1.6f - at.x * 1.2f) + 7.3f;
    }
    return sum / weight;
}

}  // namespace art
