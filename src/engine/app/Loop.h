#pragma once
#include <glm/vec2.hpp>
#include <string>

namespace engine {

struct LoopOptions {
    glm::ivec2 Size{1280, 720};
    float Dpi = 0;               // 0: that of a phone, since a desktop monitor would count as a large tablet
    float LeastShape = 4.F / 3;  // width to height of the narrowest picture into which the screens fit
    bool Headless = false;
    bool Drive = false;  // takes commands from standard input
};

// Opens the window and runs frames until Quit().
void RunLoop(const LoopOptions& options);
void Quit();

}  // namespace engine
