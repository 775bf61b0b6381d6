/*
 * Holds the picture's size and density for the whole program and raises one shared event when Set
 * brings a differing value.
 */
#include "engine/core/Screen.h"

namespace engine::Screen {
namespace {

glm::vec2 size{1280, 720};
float dpi = 320;

}  // namespace

glm::vec2 Size() { return size; }
float Dpi() { return dpi; }

Event<>& Changed() {
    static Event<> changed;
    return changed;
}

void Set(glm::vec2 newSize, float newDpi) {
    if (newSize == size && newDpi == dpi) return;
    size = newSize;
    dpi = newDpi;
    Changed().Raise();
}

}  // namespace engine::Screen
