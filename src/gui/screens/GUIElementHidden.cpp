/*
 * Keeps a widget switched off from waking until a host takes it in. Showing moves it under the
 * host, resets its local scale and position and switches it on, and only then calls OnShow.
 */
#include "gui/screens/GUIElementHidden.h"

#include "engine/authored/Registry.h"
#include "gui/elements/IGUIModalScreen.h"
#include "gui/screens/GUIScreen.h"

AUTHORED(GUIElementHidden, GUIElement);

void GUIElementHidden::DoAwake() { Host().SetActive(false); }

void GUIElementHidden::ShowInScreen(GUIScreen& screen) {
    engine::Check(static_cast<bool>(screen.ScreenContent),
                  "A screen without content can't take a widget in.");
    ShowInElement(*screen.ScreenContent);
}

void GUIElementHidden::ShowInElement(engine::Object& host) {
    Host().SetParent(&host, engine::Keep::Local);
    Host().Transform().SetLocalScale(1);
    Host().Transform().SetLocalPosition({0, 0, 0});
    Host().SetActive(true);
    OnShow();
}

void GUIElementHidden::Visit(const engine::Ref<engine::Object>& widget, GUIScreen& host) {
    // The widget goes in first, so it is already in its place when the screen begins to show.
    if (auto* guest = widget ? widget->Get<GUIElementHidden>() : nullptr) guest->ShowInScreen(host);
    host.Show();
}

void GUIElementHidden::Hide() {
    auto* box = Host().GetAbove<IGUIModalScreen>();
    if (!box || !box->LeaveWithGuest()) Host().SetActive(false);
}
