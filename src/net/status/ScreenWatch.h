#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"

// The screen that the player sees, for code that lies below the screens.
struct ScreenWatch {
    static engine::Ref<engine::Component> Current;
    static engine::Event<> Changed;
    static void Tell(engine::Component* screen);
};
