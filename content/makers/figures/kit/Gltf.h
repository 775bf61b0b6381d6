#pragma once

#include <filesystem>

struct Model;

// Writes a model as .glb with the light that is baked into its colours. Equal models give equal files.
void WriteGltf(const Model& model, const std::filesystem::path& file);
