#pragma once
#include "engine/core/Color.h"

#include <cstdint>
#include <glm/vec2.hpp>
#include <glm/vec4.hpp>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

class Shader;
class Texture;

// A shader with values and textures by name. Names that the shader does not know do nothing.
class Material {
  public:
    static constexpr const char* MainColor = "_Color";
    static constexpr const char* MainTexture = "_MainTex";

    explicit Material(std::shared_ptr<engine::Shader> shader = nullptr);  // null: the shader "lit"
    explicit Material(std::string_view shader);
    // assets/materials/<name>.xml, read once and shared:
    //     <material shader="lit" _Brightness="1.2" _Color="1 0.5 0 1">
    //         <texture name="_MainTex" picture="floor"/>
    //     </material>
    static std::shared_ptr<Material> Load(std::string_view name);
    std::shared_ptr<Material> Copied() const { return std::make_shared<Material>(*this); }

    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    const engine::Shader& Shader() const { return *_shader; }
    void SetShader(std::shared_ptr<engine::Shader> shader);

    void Set(std::string_view name, float value) { Set(name, glm::vec4(value)); }
    void Set(std::string_view name, Color value) { Set(name, value.Vector()); }
    void Set(std::string_view name, glm::vec4 value);
    float Number(std::string_view name, float otherwise = 0) const;
    Color ColorOf(std::string_view name) const;  // white if it was never set

    void SetTexture(std::string_view name, std::shared_ptr<const Texture> texture);
    std::shared_ptr<const Texture> TextureOf(std::string_view name) const;
    void SetOffset(std::string_view texture, glm::vec2 offset);
    void SetScale(std::string_view texture, glm::vec2 scale);  // a negative x mirrors it
    glm::vec2 Offset(std::string_view texture) const;
    glm::vec2 Scale(std::string_view texture) const;

    bool IsTransparent() const;
    void SetTransparent(bool transparent) { _transparent = transparent; }

    uint32_t Owner = 0;  // number of the component that made this copy for itself; 0: shared

    // For the drawing code. `name` is a number from ValueNumber().
    const glm::vec4* Value(int name) const;
    const Texture* Picture(int name) const;

  private:
    struct Slot {
        int Name = 0;
        std::shared_ptr<const Texture> Picture{};
    };
    std::string _name{};
    std::shared_ptr<engine::Shader> _shader;
    bool _transparent = false;
    std::vector<std::pair<int, glm::vec4>> _values{};
    std::vector<Slot> _textures{};
};

// The number that stands for the name of a value.
int ValueNumber(std::string_view name);
// The number of the value that places a texture. The value holds the scale in x and y, the offset in z and w.
int PlaceNumber(std::string_view texture);

}  // namespace engine
