#pragma once
#include "engine/render/gl/Program.h"

namespace engine {

class Material;
class Sum;
class Texture;

// The values and textures that a material gives its shader now. `picture` replaces the material's main
// texture.
class Surface {
  public:
    explicit Surface(const Material& material, const Texture* picture = nullptr);

    const engine::Program& Program() const { return _program; }
    const glm::vec4& Value(const Program::Value& value) const;
    const Texture& Picture(const Program::Sampler& sampler) const;
    glm::vec4 Place(const Program::Sampler& sampler) const;
    void AddTo(Sum& sum) const;  // all that its look depends on

    static const Material& PlainPicture();
    static const Texture& White();

  private:
    const Material& _material;
    const Texture* _picture;
    const engine::Program& _program;
};

}  // namespace engine
