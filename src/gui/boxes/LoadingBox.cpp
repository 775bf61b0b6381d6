#include "gui/boxes/LoadingBox.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Label.h"
#include "gui/screens/GUIRoot.h"

AUTHORED(LoadingBox, GUIElement, TextLabel);

engine::Ref<LoadingBox> LoadingBox::Instance;

void LoadingBox::DoAwake() {
    if (engine::BecomeInstance(*this)) Host().SetActive(false);
}

void LoadingBox::Show(const std::string& title, bool autoHide) {
    TextLabel->SetText(title);
    AutoHide = autoHide;
    Host().SetActive(true);
    GUIRoot::Instance->RegisterModalScreen(*this);
}

void LoadingBox::OnBack() { engine::LogInfo("MODAL LOADING ON BACK"); }
void LoadingBox::OnHide() { engine::LogInfo("LOADING HIDE: " + TextLabel->Text()); }
