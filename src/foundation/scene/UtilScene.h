#pragma once
#include "engine/core/Color.h"
#include "engine/core/Object.h"
#include "engine/core/RectTransform.h"
#include "engine/ui/Control.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <optional>

namespace engine {
class Camera;
class Texture;
}  // namespace engine

// Small operations on objects, colours and rectangles.
namespace Util {

void DestroyChildren(engine::Object* object, int ignoreFirst = 0);
void SetLayerRecursivelyZQ(engine::Object& object, int layer);
// Sets `component`, unless it is set already, to the first one on the object or below it, switched off or
// not.
template <class T>
T* SetComponentFromChildrenIfNotSet(const engine::Object& object, engine::Ref<T>& component) {
    if (!component) component = object.GetBelow<T>(engine::Parts::All);
    return component.Get();
}
// Leaves the width or height as it is if the new one is 0 or less. Does nothing for an object without a
// rectangle.
void SetSize(engine::Object* object, float width, float height);
engine::Rect PixelsOf(const engine::Object& widget);  // the widget's area, in pixels of the screen

engine::Color Lightness(engine::Color color, float modifier, float alpha = 1);
engine::ColorBlock Copy(const engine::ColorBlock& colors, float lightness);
engine::Color AverageColorFromTexture(const engine::Texture& texture);  // in steps of 1/255; alpha is 0

template <class Vector>
Vector To(const Vector& from, const Vector& to) {
    return to - from;
}
// Returns the zero vector if the camera does not see the ground at this pixel.
glm::vec3 CamScreenPointToGroundPoint(const engine::Camera& camera, glm::vec2 pixel);
// The point where a line from inside crosses the border of a rectangle. The right and left edges are checked
// first.
std::optional<glm::vec2> LineRectIntersection(glm::vec2 start, glm::vec2 end, const engine::Rect& rectangle);

}  // namespace Util

namespace UtilInput {

bool IsMouseDown();  // the first finger has just touched
bool IsMouseUp();    // the first finger has just left; false for a cancelled touch

}  // namespace UtilInput
