/*
 * Works out what a material's shader receives, going from the most specific source to the most
 * general. A value comes from the material, then the globals, then the shader's default; a texture
 * is the replacement picture, the material's own or plain white. AddTo uses these same lookups for
 * its checksum. A Surface keeps only references, so material, picture and program must outlive it.
 */
#include "engine/render/gl/Surface.h"

#include "engine/render/Bitmap.h"
#include "engine/render/Material.h"
#include "engine/render/Shader.h"
#include "engine/render/Sum.h"
#include "engine/render/Texture.h"

namespace engine {

Surface::Surface(const Material& material, const Texture* picture)
    : _material(material), _picture(picture), _program(*material.Shader().Compiled(&material)) {}

const Material& Surface::PlainPicture() {
    static const Material plain("picture");
    return plain;
}

const Texture& Surface::White() {
    static const Texture white(Bitmap(1, 1, Color::White()), TextureFilter::Point);
    return white;
}

const glm::vec4& Surface::Value(const Program::Value& value) const {
    if (const glm::vec4* own = _material.Value(value.Name)) return *own;
    const glm::vec4* global = Shader::FindGlobal(value.Name);
    return global ? *global : value.Otherwise;
}

const Texture& Surface::Picture(const Program::Sampler& sampler) const {
    static const int mainTexture = ValueNumber(Material::MainTexture);
    if (_picture && sampler.Name == mainTexture) return *_picture;
    const Texture* own = _material.Picture(sampler.Name);
    return own ? *own : White();
}

glm::vec4 Surface::Place(const Program::Sampler& sampler) const {
    const glm::vec4* place = _material.Value(sampler.PlaceName);
    // Scale one and offset zero, which leaves the texture as it is.
    return place ? *place : glm::vec4(1, 1, 0, 0);
}

void Surface::AddTo(Sum& sum) const {
    sum.Add(_program.Native);
    // Only the parts that the shader declares count: for a vec2, a change in z or w leaves the sum
    // alone.
    for (const Program::Value& value : _program.Values)
        sum.Add(std::span<const float>(&Value(value).x, static_cast<size_t>(value.Parts)));
    for (const Program::Sampler& sampler : _program.Samplers) {
        sum.Add(Picture(sampler).Version());
        sum.Add(Place(sampler));
    }
}

}  // namespace engine
