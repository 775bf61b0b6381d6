#pragma once
#include <epoxy/gl.h>

#include <cstdint>

// Only for the sources of this folder: the graphics library shows in no other header.
namespace engine::gl {

// The number of the window's context, 0 without one. Names of things that were made in an older one are worth
// nothing: what holds them remembers its context's number and makes them anew.
uint32_t Context();
void SetContext(bool works);
bool IsSoftware();  // no graphics card draws: every pixel counts
int MaxSamples();

// Makes `held` and its context number fit the context of now. True if the names are to be made.
template <class... Names>
bool Renew(uint32_t& heldContext, Names&... names) {
    if (heldContext == Context()) return false;
    ((names = 0), ...);
    heldContext = Context();
    return true;
}

}  // namespace engine::gl
