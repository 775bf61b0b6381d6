#pragma once
#include <glm/vec4.hpp>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Material;
class Program;

// A program that draws surfaces: assets/shaders/<name>.glsl. See assets/shaders/README.md for the contents of
// a file.
class Shader {
  public:
    explicit Shader(std::string name);
    ~Shader();
    // Read once and shared. If its file is missing or wrong: a plain magenta shader and a line in the log.
    static std::shared_ptr<Shader> Load(std::string_view name);

    const std::string& Name() const { return _name; }
    bool IsTransparent() const { return _transparent; }  // drawn after what is solid, from back to front
    bool Has(std::string_view value) const;              // whether it uses a material's value of this name

    // Values that every shader sees, such as "_TimeUnscaled".
    static void SetGlobal(std::string_view name, glm::vec4 value);
    static void SetGlobal(std::string_view name, float value) { SetGlobal(name, glm::vec4(value)); }
    static glm::vec4 Global(std::string_view name);
    static const glm::vec4* FindGlobal(int name);  // `name` is from ValueNumber(); null if never set
    // Switches that files ask for with #ifdef, such as "FANCY_STUFF_ON".
    static void SetKeyword(std::string_view name, bool on);
    static bool Keyword(std::string_view name);

    // For the drawing code: compiled for the current keywords and for the values that the material has. Null
    // if nothing can be drawn.
    const Program* Compiled(const Material* material = nullptr) const;

  private:
    std::string _name, _source;
    bool _transparent = false;
    // From a line "#pragma switch OUTLINE _Outline": defines OUTLINE only for materials in which _Outline is
    // a texture or a value other than 0, since that part of the shader is slow.
    struct Switch {
        std::string Keyword{};
        int Value = 0;
    };
    std::vector<Switch> _switches{};
    struct Variants;
    std::unique_ptr<Variants> _variants;
};

}  // namespace engine
