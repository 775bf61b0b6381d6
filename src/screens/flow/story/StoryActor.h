#pragma once
#include "engine/core/Object.h"

#include <string>

// A figure in the picture of the story, visible from FirstLine to LastLine. The first line is 1.
struct StoryActor {
    engine::Ref<engine::Object> Place{};  // at the actor's feet; its scale sizes the figure
    std::string Model{};
    float Size = 1, Turn = 0;  // Turn: in degrees; 0 faces the viewer, 90 the right
    float RunsFrom = 0;        // distance that the actor runs, coming from the right; 0: he stands there
    int FirstLine = 0, LastLine = 0;
};
