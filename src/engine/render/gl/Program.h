#pragma once
#include <cstdint>
#include <glm/vec4.hpp>
#include <string>
#include <vector>

namespace engine {

// A compiled shader, with the values and textures that it uses.
class Program {
  public:
    struct Value {
        int Name = 0;
        int Location = -1;
        int Parts = 4;  // how many numbers the value has
        glm::vec4 Otherwise{0};
    };
    struct Sampler {
        int Name = 0;
        int PlaceName = 0;  // number of the value that holds the texture's scale and offset
        int PlaceLocation = -1;
        int Unit = 0;
    };

    // Compiles the shader. After an error, which it logs, Works() is false.
    Program(const std::string& name, const std::string& source, const std::string& defines);
    ~Program();
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;

    bool Works() const { return Native != 0; }

    uint32_t Native = 0, Context = 0;
    int PlaceLocation = -1, TintLocation = -1;
    std::vector<Value> Values{};
    std::vector<Sampler> Samplers{};
    bool CullsBack = true;
    bool TestsDepth = true;

  private:
    void Ask(const std::string& source);
};

}  // namespace engine
