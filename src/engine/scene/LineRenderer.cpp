/*
 * Hands a line to the draw list, its points in world space, with a colour and a width for each
 * end. Drawing and bounds both start from WorldPoints, so they agree on where the line lies.
 */
#include "engine/scene/LineRenderer.h"

#include "engine/authored/Registry.h"

#include <glm/glm.hpp>

namespace engine {

// Works on a copy, so the authored Points stay relative to the object and follow it when it moves.
std::vector<glm::vec3> LineRenderer::WorldPoints() const {
    std::vector<glm::vec3> points = Points;
    if (!InWorld)
        for (glm::vec3& point : points) point = Host().Transform().ToWorld(point);
    return points;
}

Bounds LineRenderer::Bounds() const {
    const std::vector<glm::vec3> points = WorldPoints();
    // A line without points gets an empty box at its object; the code below needs a first point.
    if (points.empty()) return {Host().Transform().Position(), Host().Transform().Position()};
    // Starting from the first point and not from zero keeps the world origin out of the box: x
    // values of 3 and 5 give 3 to 5, not 0 to 5.
    engine::Bounds bounds{points[0], points[0]};
    for (const glm::vec3& point : points) {
        bounds.Min = glm::min(bounds.Min, point);
        bounds.Max = glm::max(bounds.Max, point);
    }
    return bounds;
}

void LineRenderer::Show(DrawList& list) {
    const std::vector<glm::vec3> points = WorldPoints();
    LineDraw draw;
    draw.Points = points;
    draw.From = StartColor;
    draw.To = EndColor;
    draw.WidthFrom = StartWidth;
    draw.WidthTo = EndWidth;
    draw.Material = SharedMaterial();
    draw.Order = SortingOrder();
    list.Add(draw);
}

AUTHORED(LineRenderer, Renderer, Points, InWorld, StartColor, EndColor, StartWidth, EndWidth);

}  // namespace engine
