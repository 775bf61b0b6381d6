#pragma once
#include "engine/core/Component.h"

#include <string>
#include <vector>

// Puts a figure, a board or obstacles of the game's content below its object, for the testers that follow in
// the scene file.
class Exhibit : public engine::Component {
  public:
    std::string Figure{}, Board{};
    std::vector<std::string> Obstacles{};  // obstacles that stand side by side
    float Distance = 4;                    // units between two obstacles

    void OnCreated() override;
};
