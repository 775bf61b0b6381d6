#pragma once
#include <glm/vec2.hpp>

#include <string>

namespace engine {

struct LoopOptions {
    glm::ivec2 Size{1280, 720};
    float Dpi = 0;  // 0: the display's, or a phone's where there is none
    bool Headless = false;
    bool Drive = false;  // takes commands from standard input
};

// Opens the window and runs frames until somebody quits.
void RunLoop(const LoopOptions& options);
void Quit();

}  // namespace engine
