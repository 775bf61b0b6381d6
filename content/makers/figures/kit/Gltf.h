#pragma once

#include <string>

struct Model;

// A model as the bytes of a .glb file, with the light that is baked into its colours. Equal models give equal
// bytes.
std::string ToGltf(const Model& model);
