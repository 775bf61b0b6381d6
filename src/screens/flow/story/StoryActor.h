#pragma once
#include "engine/core/Object.h"

#include <string>

// Somebody who stands in the picture of the story while these lines are told; the first is 1.
struct StoryActor {
    engine::Ref<engine::Object> Place{};  // under the actor's feet; the figure is as large as it is
    std::string Model{};
    float Size = 1, Turn = 0;  // degrees to the right, from the viewer
    float RunsFrom = 0;        // the actor comes running from so far to the right
    int FirstLine = 0, LastLine = 0;
};
