/*
 * Keeps the values and textures that a shader is drawn with, in short lists searched by number
 * instead of by string. ValueNumber() turns a name into its number, and setters, getters and the
 * drawing code's Value() and Picture() meet through that number. Load() builds a material from XML
 * once per name: the shader first, then the attributes as values and the children as textures.
 * Scale and offset of a texture share one ordinary value, stored under the texture's name plus
 * "Place".
 */
#include "engine/render/Material.h"

#include "engine/authored/Node.h"
#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "engine/render/Shader.h"
#include "engine/render/Texture.h"

#include <algorithm>
#include <map>

namespace engine {
namespace {

// Scale 1 and offset 0, the answer for a texture whose place was never set.
constexpr glm::vec4 NoPlace{1, 1, 0, 0};

void Apply(Material& material, const Node& file) {
    for (const auto& [name, text] : file.Attributes) {
        if (name == "shader") continue;
        if (name == "transparent") {
            material.SetTransparent(file.Flag(name));
            continue;
        }
        // Apart from the two words handled above, attributes need a leading underscore, so a
        // misspelt "transparent" raises an error instead of becoming a value that nothing reads.
        if (!name.starts_with('_')) throw AuthoredError(file, "a material has no \"" + name + "\"");
        // Text that Color::Parse accepts is stored as a colour; only the rest is tried as one to
        // four plain numbers.
        if (const auto color = Color::Parse(text)) {
            material.Set(name, *color);
            continue;
        }
        const auto numbers = ParseNumbers(text);
        if (!numbers || numbers->empty() || numbers->size() > 4)
            throw AuthoredError(file, "\"" + text + "\" is no value of a material");
        // A single number fills all four components, as Set() with a float does. Two leave z and w
        // at 0, and three get w = 1: "2" gives (2, 2, 2, 2), "3 4" gives (3, 4, 0, 0), "1 2 3"
        // gives (1, 2, 3, 1).
        glm::vec4 value(numbers->size() == 1 ? (*numbers)[0] : 0);
        for (size_t i = 0; i < numbers->size(); ++i) value[static_cast<int>(i)] = (*numbers)[i];
        if (numbers->size() == 3) value.w = 1;
        material.Set(name, value);
    }
    for (const Node& child : file.Children) {
        const std::string* name = child.Attribute("name");
        const std::string* picture = child.Attribute("picture");
        if (child.Name != "texture" || !name || !picture)
            throw AuthoredError(child, "a material holds <texture name= picture=>");
        child.AllowOnly({"name", "picture", "scale", "offset", "repeat"});
        const auto texture = Texture::Load(*picture);
        const auto pair = [&child](const char* attribute, glm::vec2 otherwise) {
            const std::string* text = child.Attribute(attribute);
            if (!text) return otherwise;
            const std::vector<float> numbers = child.Numbers(*text, 2);
            return glm::vec2(numbers[0], numbers[1]);
        };
        if (child.Flag("repeat")) texture->SetWrap(TextureWrap::Repeat);
        material.SetTexture(*name, texture);
        material.SetScale(*name, pair("scale", {1, 1}));
        material.SetOffset(*name, pair("offset", {0, 0}));
    }
}

}  // namespace

int ValueNumber(std::string_view name) {
    static std::map<std::string, int, std::less<>> numbers;
    if (const auto found = numbers.find(name); found != numbers.end()) return found->second;
    // Numbers start at 1, so the 0 of a default Slot matches no name. Asking for an unknown name
    // also registers it, and a number stays the same until the program ends.
    return numbers.emplace(std::string(name), static_cast<int>(numbers.size()) + 1).first->second;
}

int PlaceNumber(std::string_view texture) { return ValueNumber(std::string(texture) + "Place"); }

Material::Material(std::shared_ptr<engine::Shader> shader)
    : _shader(shader ? std::move(shader) : Shader::Load("lit")) {}
Material::Material(std::string_view shader) : Material(Shader::Load(shader)) {}

std::shared_ptr<Material> Material::Load(std::string_view name) {
    static std::map<std::string, std::shared_ptr<Material>, std::less<>> known;
    if (const auto found = known.find(name); found != known.end()) return found->second;
    // The material exists with the shader "lit" before the file is read, and a file without a
    // shader attribute keeps that one.
    auto material = std::make_shared<Material>();
    material->SetName(std::string(name));
    Guard("material " + std::string(name), [&] {
        const Node file = ReadNode("materials/" + std::string(name) + ".xml");
        if (const std::string* shader = file.Attribute("shader")) material->SetShader(Shader::Load(*shader));
        Apply(*material, file);
    });
    return known.emplace(std::string(name), std::move(material)).first->second;
}

void Material::SetShader(std::shared_ptr<engine::Shader> shader) {
    // Shader() and IsTransparent() dereference the pointer without a test, so null must not get
    // in.
    Check(shader != nullptr, "A material needs a shader");
    _shader = std::move(shader);
}

void Material::Set(std::string_view name, glm::vec4 value) {
    const int number = ValueNumber(name);
    // Overwriting in place keeps one entry for each name. A new name may move the list in memory,
    // which ends pointers that Value() gave out earlier.
    for (auto& [known, old] : _values)
        if (known == number) {
            old = value;
            return;
        }
    _values.emplace_back(number, value);
}

float Material::Number(std::string_view name, float otherwise) const {
    const glm::vec4* value = Value(ValueNumber(name));
    return value ? value->x : otherwise;
}

Color Material::ColorOf(std::string_view name) const {
    const glm::vec4* value = Value(ValueNumber(name));
    return value ? Color{value->r, value->g, value->b, value->a} : Color{};
}

void Material::SetTexture(std::string_view name, std::shared_ptr<const Texture> texture) {
    const int number = ValueNumber(name);
    // The old slot goes first, so a null texture simply clears the name.
    std::erase_if(_textures, [number](const Slot& slot) { return slot.Name == number; });
    if (texture) _textures.push_back({number, std::move(texture)});
}

std::shared_ptr<const Texture> Material::TextureOf(std::string_view name) const {
    const int number = ValueNumber(name);
    for (const Slot& slot : _textures)
        if (slot.Name == number) return slot.Picture;
    return nullptr;
}

void Material::SetOffset(std::string_view texture, glm::vec2 offset) {
    // Writes the whole place, so the current scale is read back first. With scale (2, 2), an
    // offset of (0.5, 0) stores (2, 2, 0.5, 0).
    Set(std::string(texture) + "Place", glm::vec4(Scale(texture), offset));
}

void Material::SetScale(std::string_view texture, glm::vec2 scale) {
    Set(std::string(texture) + "Place", glm::vec4(scale, Offset(texture)));
}

glm::vec2 Material::Offset(std::string_view texture) const {
    const glm::vec4* place = Value(PlaceNumber(texture));
    return place ? glm::vec2(place->z, place->w) : glm::vec2(NoPlace.z, NoPlace.w);
}

glm::vec2 Material::Scale(std::string_view texture) const {
    const glm::vec4* place = Value(PlaceNumber(texture));
    return place ? glm::vec2(place->x, place->y) : glm::vec2(NoPlace.x, NoPlace.y);
}

// Either side is enough: SetTransparent(false) does not make a transparent shader opaque.
bool Material::IsTransparent() const { return _transparent || _shader->IsTransparent(); }

const glm::vec4* Material::Value(int name) const {
    for (const auto& [number, value] : _values)
        if (number == name) return &value;
    return nullptr;
}

// The pointer is borrowed; it lasts only while this slot or another owner holds the texture.
const Texture* Material::Picture(int name) const {
    for (const Slot& slot : _textures)
        if (slot.Name == name) return slot.Picture.get();
    return nullptr;
}

}  // namespace engine
