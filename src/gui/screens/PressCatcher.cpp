/*
 * Answers questions about a tap by asking the current screen, with 0 and false if there is none.
 */
#include "gui/screens/PressCatcher.h"

#include "engine/authored/Registry.h"
#include "gui/screens/GUIScreen.h"

#include <functional>

AUTHORED(PressCatcher, PointerEvents);

size_t PressCatcher::Meaning(glm::vec2 at) const {
    const GUIScreen* screen = GUIScreen::CurrentActiveScreen();
    // Mixing in the screen's address lets the number change with the screen, even if both screens
    // return 0.
    return screen ? std::hash<const void*>()(screen) * 31 + screen->MeaningOfClick(at) : 0;
}

bool PressCatcher::OnlyLeadsOn() const {
    const GUIScreen* screen = GUIScreen::CurrentActiveScreen();
    return screen && screen->ClickOnlyLeadsOn();
}
