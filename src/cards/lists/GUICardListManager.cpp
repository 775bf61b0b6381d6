/*
 * Turns a tap into a selection, drops the selection on scrolling, and can reveal the items one by
 * one.
 */
#include "cards/lists/GUICardListManager.h"

#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"

AUTHORED(GUICardListManager, GUICardList, customRotations, Scrolled, OnScroll, ShowDelayed);

void GUICardListManager::OnClickCard(GUICard& card) { SelectItem(card); }

void GUICardListManager::OnScroll() {
    UnselectAll();
    Scrolled.Raise();
}

void GUICardListManager::ShowDelayed() {
    // A second call starts over; otherwise two routines would reveal items at once.
    _showing.Stop();
    for (const engine::Ref<ListItem>& item : ListItems)
        if (item) item->Host().SetActive(false);
    _showing = StartRoutine(ShowOneByOne());
}

engine::Routine GUICardListManager::ShowOneByOne() {
    for (size_t i = 0; i < ListItems.size(); ++i) {
        co_await engine::Seconds(0.1);
        // The list may have shrunk during the pause, so the index is tested again.
        if (i < ListItems.size() && ListItems[i]) ListItems[i]->Host().SetActive(true);
    }
}
