#pragma once
#include "engine/core/Routine.h"
#include "foundation/records/JSONSerializable.h"
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"

class GUICardList;
class ProductLists;
class ServerIAPProduct;

// Offers gems to a player who lacks some for a purchase.
class ModalBuyGems : public GUIElement, public IGUIModalScreen {
  public:
    static engine::Ref<ModalBuyGems> Instance;

    engine::Ref<ProductLists> Products{};
    engine::Ref<GUICardList> ListIAP{};

    void Show(int32_t gemsRequired);  // the gems that he lacks, or the whole price of reviving heroes
    void ClickCancel();

    void OnSubmit() override {}
    void OnBack() override {}
    bool HearsBack() const override { return false; }
    void DoAwake() override;
    void DoStart() override;
    void OnHide() override { _isComing = false; }

  private:
    engine::Routine Open();

    bool _isComing = false;
};
