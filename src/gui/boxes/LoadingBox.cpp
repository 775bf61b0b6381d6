/*
 * Keeps one numbered title for each wait and derives from them whether the box is open and what it
 * says.
 */
#include "gui/boxes/LoadingBox.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/OneOnly.h"
#include "engine/core/Surely.h"
#include "engine/ui/Label.h"
#include "gui/screens/GUIRoot.h"

AUTHORED(LoadingBox, GUIElement, TextLabel);

engine::Ref<LoadingBox> LoadingBox::Instance;

void LoadingBox::DoAwake() {
    if (engine::BecomeInstance(*this)) Host().SetActive(false);
}

std::function<void()> LoadingBox::Show(const std::string& title) {
    const int number = ++_shown;
    _titles[number] = title;
    Refresh();
    // Erases by number, so waits may end in any order and equal titles don't disturb each other.
    return engine::Surely(*this, [this, number] {
        _titles.erase(number);
        Refresh();
    });
}

void LoadingBox::Refresh() {
    if (_titles.empty()) return Hide();
    // The highest number is the latest wait; when it ends, the title before it returns.
    TextLabel->SetText(_titles.rbegin()->second);
    // An open box only changes its title, so it isn't registered as a modal screen again.
    if (Host().IsActive()) return;
    Host().SetActive(true);
    GUIRoot::Instance->RegisterModalScreen(*this);
}

void LoadingBox::OnBack() { engine::LogInfo("MODAL LOADING ON BACK"); }
void LoadingBox::OnHide() { engine::LogInfo("LOADING HIDE: " + TextLabel->Text()); }
