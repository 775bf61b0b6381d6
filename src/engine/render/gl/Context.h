#pragma once
#include <epoxy/gl.h>

#include <cstdint>

// Only for .cpp files of engine/render: no other header includes the graphics library.
namespace engine::gl {

// The number of the window's context, 0 without one. The names of textures and buffers are valid only in the
// context that made them. So each object that holds such names also holds the number of that context, and
// makes the names again when Context() has changed.
uint32_t Context();
void SetContext(bool works);
bool IsSoftware();  // there is no graphics card: the processor draws, and every pixel costs time
int MaxSamples();

// For holders of names: sets `heldContext` to the current one. If it was another, clears the names and
// returns true: they have to be made again.
template <class... Names>
bool Renew(uint32_t& heldContext, Names&... names) {
    if (heldContext == Context()) return false;
    ((names = 0), ...);
    heldContext = Context();
    return true;
}

}  // namespace engine::gl
