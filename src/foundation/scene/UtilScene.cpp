/*
 * Helpers that keep no state between calls: they change objects, measure widgets, compute colours
 * and intersect lines, and read the first touch. LineRectIntersection tries the four edges through
 * Crossing, which handles vertical and horizontal edges with the same code by swapping the axis
 * indices.
 */
#include "foundation/scene/UtilScene.h"

#include "engine/input/Input.h"
#include "engine/render/Texture.h"
#include "engine/scene/Camera.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>

namespace {

struct Span {
    float Min, Max;
    bool Contains(float value) const { return value >= Min && value <= Max; }
};

// The point where the line meets the vertical (across 0) or horizontal (across 1) edge, as a position along
// that edge.
std::optional<float> Crossing(glm::vec2 start, glm::vec2 end, int across, float edge, Span side) {
    const int along = 1 - across;
    // Orders the ends along the crossed axis, so that one range test serves lines in both
    // directions.
    if (start[across] > end[across]) std::swap(start, end);
    // A line parallel to the edge has no single crossing and would divide by zero below.
    if (edge < start[across] || edge > end[across] || start[across] == end[across]) return {};
    const float slope = (end[along] - start[along]) / (end[across] - start[across]);
    // For a line from (0, 0) to (4, 2) and a vertical edge at 2, the slope is 0.5 and the place is
    // 1.
    const double place = double(start[along]) + (double(edge) - double(start[across])) * double(slope);
    const float at = static_cast<float>(place);
    // The point must lie within the line's own extent as well as on the rectangle's side; both
    // ends count as inside.
    const Span line{std::min(start[along], end[along]), std::max(start[along], end[along])};
    return line.Contains(at) && side.Contains(at) ? std::optional(at) : std::nullopt;
}

}  // namespace

void Util::DestroyChildren(engine::Object* object, int ignoreFirst) {
    if (!object) return;
    // Walks a copy of the list, so the loop does not depend on what destroying a child does to the
    // object's own list.
    const std::vector<engine::Object*> children = object->Children();
    // A negative ignoreFirst counts as 0, and one beyond the number of children destroys nothing.
    for (size_t i = static_cast<size_t>(std::max(ignoreFirst, 0)); i < children.size(); ++i)
        engine::Destroy(*children[i]);
}

void Util::SetLayerRecursivelyZQ(engine::Object& object, int layer) { object.SetLayer(layer, true); }

void Util::SetSize(engine::Object* object, float width, float height) {
    engine::RectTransform* rect = object ? object->Rect() : nullptr;
    if (!rect) return;
    if (width > 0) rect->SetWidth(width);
    if (height > 0) rect->SetHeight(height);
}

// The widget must have a rectangle. All four corners are converted because a turned widget can
// have its extremes at any of them; the result is the upright box around them.
engine::Rect Util::PixelsOf(const engine::Object& widget) {
    const engine::Rect local = widget.Rect()->Local();
    const glm::vec2 one(widget.Transform().ToWorld({local.Min, 0}));
    glm::vec2 low = one, high = one;
    for (const glm::vec2& corner :
         {local.Max(), glm::vec2(local.Min.x, local.Max().y), glm::vec2(local.Max().x, local.Min.y)}) {
        const glm::vec2 there(widget.Transform().ToWorld({corner, 0}));
        low = glm::min(low, there);
        high = glm::max(high, there);
    }
    return {low, high - low};
}

engine::Color Util::Lightness(engine::Color color, float modifier, float alpha) {
    return {color.R * modifier, color.G * modifier, color.B * modifier, color.A * alpha};
}

engine::ColorBlock Util::Copy(const engine::ColorBlock& colors, float lightness) {
    engine::ColorBlock copy = colors;
    // Lightness gets its default alpha factor of 1 here, so the colours keep their transparency.
    for (engine::Color* color : {&copy.Normal, &copy.Highlighted, &copy.Pressed, &copy.Disabled})
        *color = Lightness(*color, lightness);
    return copy;
}

engine::Color Util::AverageColorFromTexture(const engine::Texture& texture) {
    const std::vector<engine::Color> pixels = texture.GetPixels();
    // Without pixels the mean would divide by zero.
    if (pixels.empty()) return {0, 0, 0, 0};
    const auto mean = [&](float engine::Color::*channel) {
        int64_t sum = 0;
        // Adds the channel in whole steps of 1/255, and the division below drops the remainder:
        // one pixel at 0 and one at 1 sum to 255, which gives 127 and not 127.5.
        for (const engine::Color& pixel : pixels) sum += std::lround(pixel.*channel * 255);
        const int64_t whole = sum / static_cast<int64_t>(pixels.size());
        return static_cast<float>(whole) / 255;
    };
    return {mean(&engine::Color::R), mean(&engine::Color::G), mean(&engine::Color::B), 0};
}

glm::vec3 Util::CamScreenPointToGroundPoint(const engine::Camera& camera, glm::vec2 pixel) {
    return engine::GroundPoint(camera.ScreenRay(pixel));
}

std::optional<glm::vec2> Util::LineRectIntersection(glm::vec2 start, glm::vec2 end,
                                                    const engine::Rect& rectangle) {
    const Span x{rectangle.Min.x, rectangle.Max().x}, y{rectangle.Min.y, rectangle.Max().y};
    // The first edge hit wins, not the one nearest to the start. A line from (-1, 0.5) to (2, 0.5)
    // through the unit square yields (1, 0.5) on the right edge, although it enters on the left.
    for (const float edge : {x.Max, x.Min})
        if (const auto at = Crossing(start, end, 0, edge, y)) return glm::vec2(edge, *at);
    for (const float edge : {y.Max, y.Min})
        if (const auto at = Crossing(start, end, 1, edge, x)) return glm::vec2(*at, edge);
    return {};
}

bool UtilInput::IsMouseDown() {
    // The count is tested first, so the first touch is read only when there is one.
    return engine::Input::TouchCount() > 0 && engine::Input::FirstTouch().Phase == engine::TouchPhase::Began;
}
bool UtilInput::IsMouseUp() {
    return engine::Input::TouchCount() > 0 && engine::Input::FirstTouch().Phase == engine::TouchPhase::Ended;
}
