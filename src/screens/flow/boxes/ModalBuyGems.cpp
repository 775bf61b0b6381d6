/*
 * Offers up to three gem products that cover the gems required. Show fills the list while the box
 * is still hidden, then Open waits a moment and switches it on. During that wait _isComing turns
 * away a second Show, and OnHide clears it so that Open leaves the box shut. A successful purchase
 * hides an open box.
 */
#include "screens/flow/boxes/ModalBuyGems.h"

#include "cards/lists/GUICardList.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "gui/screens/GUIRoot.h"
#include "gui/screens/InGameMessage.h"
#include "screens/shared/ProductLists.h"
#include "state/hub/GameManager.h"
#include "state/store/ServerStore.h"

AUTHORED(ModalBuyGems, GUIElement, Products, ListIAP, ClickCancel);

engine::Ref<ModalBuyGems> ModalBuyGems::Instance;

namespace {

constexpr size_t MostOffered = 3;
constexpr float TimeToDrawCards = 0.3F;  // real seconds until the box opens, with its cards ready

}  // namespace

void ModalBuyGems::DoAwake() {
    if (engine::BecomeInstance(*this)) Host().SetActive(false);
}

void ModalBuyGems::DoStart() {
    ServerStore* store = Quillvane::GameManager::Store();
    if (!store) return;
    store->OnPurchaseSucces.Add(this, [this](const ServerIAPOrder*) {
        if (Host().IsActive()) Hide();
    });
}

void ModalBuyGems::Show(int32_t gemsRequired) {
    if (_isComing || Host().IsActive()) return;
    _isComing = true;
    GUIRoot::Instance->RegisterModalScreen(*this);
    RecordList<ServerIAPProduct> offered;
    // Takes the first three that suffice, in the store's own order. If none does, the box opens
    // with an empty list.
    for (const auto& product : Quillvane::GameManager::Store()->Products_Gems)
        if (product->GemsTotal >= gemsRequired && offered.size() < MostOffered) offered.push_back(product);
    Products->Fill(*ListIAP, offered);
    engine::StartRoutineFor(*this, Open());
}

engine::Routine ModalBuyGems::Open() {
    co_await engine::RealSeconds(TimeToDrawCards);
    if (_isComing) Host().SetActive(true);
    _isComing = false;
}

void ModalBuyGems::ClickCancel() {
    GUIRoot::Instance->ErrorMessage->Hide();
    Hide();
}
