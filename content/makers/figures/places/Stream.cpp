/*
 * Makes running water, still water and floating foam for a board. A Stream keeps its middle line
 * in Way and its half width in Half: Away measures against that line, and Surface lays a strip of
 * cloth along it. Water builds its own grid of points and triangles, while Drift scatters plates
 * of foam and gives them one looping clip.
 */
#include "figures/places/Stream.h"

#include "figures/places/Motion.h"

#include <algorithm>
#include <cmath>

using glm::vec2;
using glm::vec3;

float Stream::Away(float x, float z) const {
    float least = 1e9f;
    for (size_t i = 0; i + 1 < Way.size(); ++i) {
        vec2 along = Way[i + 1] - Way[i], from = vec2(x, z) - Way[i];
        // Clamping keeps the nearest place on the piece itself. For a piece from (0, 0) to (10, 0)
        // and the place (12, 0), 120 / 100 is cut to 1 and the distance is 2. Neighbouring points
        // must differ, as the squared length divides.
        float share = glm::clamp(glm::dot(from, along) / glm::dot(along, along), 0.0f, 1.0f);
        least = std::min(least, glm::length(from - along * share));
    }
    return least;
}

Shape Stream::Surface(float height) const {
    std::vector<std::vector<vec3>> rows;
    for (size_t i = 0; i < Way.size(); ++i) {
        // Taken from the point before to the point after, so that the strip turns evenly at a
        // bend; an end point stands in for its missing neighbour.
        vec2 along = glm::normalize(Way[std::min(i + 1, Way.size() - 1)] - Way[i ? i - 1 : 0]),
             side(along.y, -along.x);
        std::vector<vec3> row;
        for (float share : {-1.25f, -0.85f, -0.4f, 0.4f, 0.85f, 1.25f}) {
            vec2 at = Way[i] + side * (share * Half);
            row.emplace_back(at.x, height, at.y);
        }
        rows.push_back(row);
    }
    return Shape::Cloth(
               rows, 0.02f,
               [](float across, float) {
                   float off = std::abs(across * 2 - 1);
                   return off > 0.9f ? Hex(0xE4F4F0) : off > 0.5f ? Hex(0x6CB8CC) : Hex(0x92D2DC);
               },
               0)
        .Faceted(0.05f, 3);
}

Shape Water(vec2 low, vec2 high, float height, float step, unsigned seed) {
    const int columns = int((high.x - low.x) / step) + 1, rows = int((high.y - low.y) / step) + 1;
    Shape water;
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            unsigned key = unsigned(row * columns + column);
            bool isRim = row == 0 || column == 0 || row == rows - 1 || column == columns - 1;
            // With Chance between 0 and 1, a point moves at most 0.35 of a step each way, so
            // neighbours cannot change places. The rim stays put to keep the outline straight.
            vec2 at = low + step * vec2(column, row) +
                      (isRim ? 0 : 0.7f * step) * (vec2(Chance(seed, key), Chance(seed + 1, key)) - 0.5f);
            float wave = std::sin(at.x * 0.35f + std::sin(at.y * 0.5f) * 2) * std::cos(at.y * 0.42f);
            water.Points.emplace_back(at.x, height + 0.05f * wave, at.y);
            water.Tints.push_back(Mix(Hex(0x5EA8B8), Hex(0x8CCAD0), 0.5f + 0.5f * wave));
        }
    for (int row = 0; row + 1 < rows; ++row)
        for (int column = 0; column + 1 < columns; ++column) {
            int a = row * columns + column, b = a + 1, c = a + columns, d = c + 1;
            // The diagonal changes from cell to cell, which hides the grid. All four triangles
            // wind the same way.
            if ((row + column) % 2) {
                water.Faces.push_back({a, c, d});
                water.Faces.push_back({a, d, b});
            } else {
                water.Faces.push_back({a, c, b});
                water.Faces.push_back({b, c, d});
            }
        }
    return water.Faceted(0.05f, seed);
}

BoardPart Drift(vec2 low, vec2 high, vec2 free, float height, float speed) {
    constexpr int count = 16;
    constexpr float seconds = 5;
    BoardPart part;
    Model& model = part.Solid;
    model.Name = "drift";
    for (unsigned i = 0; model.Parts.size() < count; ++i) {
        vec2 at = glm::mix(low, high, vec2(Chance(5, i), Chance(6, i)));
        // A streak travels half of speed * seconds to either side, so the free zone is widened by
        // that much: at speed 0.4 by 1. Some of the area must lie outside it, or the loop finds no
        // place and does not end.
        if (std::abs(at.x) < free.x + speed * seconds / 2 && std::abs(at.y) < free.y) continue;
        float length = 0.8f + 1.2f * Chance(7, i);
        model.Add("Foam" + std::to_string(model.Parts.size()), -1, {at.x, height + 0.07f, at.y},
                  Shape::Plate({{-length, 0}, {-length * 0.4f, -0.07f}, {length, 0}, {-length * 0.2f, 0.06f}},
                               0.01f, 0, Hex(0xDCF2F2), Hex(0xDCF2F2))
                      .Turned(90, {1, 0, 0}));
    }
    // Each streak comes and goes at a time of its own, so that the start of the clip does not show.
    model.Clips.push_back(Motion(model, "idle", seconds, true, [=](float t, Pose& pose) {
        for (size_t i = 0; i < pose.size(); ++i) {
            // Streak 4 runs a quarter of the cycle ahead of streak 0. The jump back in x comes
            // when this wraps from 1 to 0, just where the sine makes the streak too small to see.
            float own = glm::fract(t + float(i) / count);
            pose[i].At.x += (own - 0.5f) * speed * seconds;
            pose[i].Size = vec3(std::max(std::sin(own * 3.14159f), 0.001f));
        }
    }));
    return part;
}
