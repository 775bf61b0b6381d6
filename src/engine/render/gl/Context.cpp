/*
 * Holds the number of the current graphics context and what SetContext has read about its
 * renderer.
 */
#include "engine/render/gl/Context.h"

#include <string_view>

namespace engine::gl {
namespace {

uint32_t current = 0, last = 0;
bool software = false;
int maxSamples = 1;

}  // namespace

uint32_t Context() { return current; }

void SetContext(bool works) {
    // Counts on even after a loss: when 1 is given up, the next is 2, so names held under 1 are
    // made again.
    current = works ? ++last : 0;
    if (!works) return;
    const auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    const std::string_view renderer = name ? name : "";
    software = renderer.find("llvmpipe") != std::string_view::npos ||
               renderer.find("softpipe") != std::string_view::npos;
    GLint samples = 1;
    glGetIntegerv(GL_MAX_SAMPLES, &samples);
    maxSamples = samples;
}

bool IsSoftware() { return software; }
int MaxSamples() { return maxSamples; }

}  // namespace engine::gl
