#include "screens/shared/DeckSelectDragPage.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/ui/Image.h"
#include "screens/shared/DeckSelector.h"

AUTHORED(DeckSelectDragPage, GUIElement, DeckSelector, PageMod, TimeForPageSwitch, TimeForPageSwitchExtra,
         ImageActive, ImageActiveAlpha, OnPointerEnter, OnPointerLeave);

void DeckSelectDragPage::OnPointerEnter(float extraTime) {
    const bool turns = CanBeDragged && DeckSelector->IsDragging();
    _countdown = turns ? TimeForPageSwitch + extraTime : -1;
    ImageActive->Host().SetActive(turns);
}

void DeckSelectDragPage::OnPointerLeave() {
    _countdown = -1;
    ImageActive->Host().SetActive(false);
}

void DeckSelectDragPage::OnFrame() {
    if (_countdown <= 0) return;
    if (!DeckSelector->IsDragging()) return OnPointerLeave();
    _countdown -= engine::Clock::UnscaledDelta();
    ImageActive->SetAlpha(ImageActiveAlpha.At(_countdown / TimeForPageSwitch));
    if (_countdown > 0) return;
    DeckSelector->SwitchPageByDrag(PageMod);
    OnPointerEnter(TimeForPageSwitchExtra);
}
