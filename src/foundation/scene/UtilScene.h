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
// Looks for a component here and below, also in what is switched off, unless it is known already.
template <class T>
T* SetComponentFromChildrenIfNotSet(const engine::Object& object, engine::Ref<T>& component) {
    if (!component) component = object.GetBelow<T>(engine::Parts::All);
    return component.Get();
}
// Keeps a width or height if the new one is 0 or less. Does nothing for an object that is no widget.
void SetSize(engine::Object* object, float width, float height);
engine::Rect PixelsOf(const engine::Object& widget);  // the area of the screen that it takes

engine::Color Lightness(engine::Color color, float modifier, float alpha = 1);
engine::ColorBlock Copy(const engine::ColorBlock& colors, float lightness);
engine::Color AverageColorFromTexture(const engine::Texture& texture);  // in steps of a byte; its alpha is 0

template <class Vector>
Vector To(const Vector& from, const Vector& to) {
    return to - from;
}
// The zero vector when the camera does not look at the ground there.
glm::vec3 CamScreenPointToGroundPoint(const engine::Camera& camera, glm::vec2 pixel);
// The point where a line from inside crosses the border of a rectangle. The right and left edges are checked
// first.
std::optional<glm::vec2> LineRectIntersection(glm::vec2 start, glm::vec2 end, const engine::Rect& rectangle);

}  // namespace Util

namespace UtilInput {

bool IsMouseDown();  // the first finger has just touched
bool IsMouseUp();    // ... has just left; a cancelled touch does not count

}  // namespace UtilInput
