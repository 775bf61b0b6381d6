#pragma once
#include <memory>
#include <string>
#include <string_view>

namespace engine {

class Model;

// Reads a .glb into our space. Throws an exception for what is no model or is damaged. It never opens another
// file.
std::shared_ptr<Model> ReadGltf(std::string_view bytes, const std::string& name);

}  // namespace engine
