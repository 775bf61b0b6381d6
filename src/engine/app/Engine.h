#pragma once

namespace engine {

// Puts the parts of the engine into the steps of a frame. The client calls it once, and so do tests that want
// whole frames.
void StartEngine();
// Puts the engine back into its state after the start: no objects, no input, a fresh clock.
void ResetEngine();

}  // namespace engine
