#pragma once
#include "engine/core/Object.h"
#include "engine/core/Routine.h"

#include <string>

class UIFader;

// Loads a scene in the background, fades to black, and switches to that scene.
engine::Routine FadeToScene(std::string scene, engine::Ref<UIFader> fader);
