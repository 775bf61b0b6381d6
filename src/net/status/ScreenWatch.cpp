/*
 * Stores the visible screen first, then tells listeners, who read it.
 */
#include "net/status/ScreenWatch.h"

engine::Ref<engine::Component> ScreenWatch::Current;
engine::Event<> ScreenWatch::Changed;

void ScreenWatch::Tell(engine::Component* screen) {
    Current = screen;
    Changed.Raise();
}
