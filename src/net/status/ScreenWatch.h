#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"

// Tells lower code, which can't include the screens, which screen the player sees.
struct ScreenWatch {
    static engine::Ref<engine::Component> Current;
    static engine::Event<> Changed;
    static void Tell(engine::Component* screen);
};
