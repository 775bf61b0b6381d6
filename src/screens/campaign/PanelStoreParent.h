#pragma once
#include "gui/screens/GUIScreen.h"
#include "screens/shared/StoreLists.h"

#include <string>
#include <vector>

class AwaitedList;
class GUIButton;
class ProductLists;
namespace engine {
class Label;
}

// The store: shelves of cards, which the server stocks anew now and then or at once for gems, and what is
// sold for real money. Each tab is a screen below it.
class PanelStoreParent : public GUIScreen {
  public:
    using LabelPart = engine::Ref<engine::Label>;
    using Button = engine::Ref<GUIButton>;
    using Part = engine::Ref<engine::Object>;
    static engine::Ref<PanelStoreParent> Instance;

    // ---- set in the layout ----
    LabelPart GeneralMerchantText{};
    engine::Ref<::StoreLists> StoreLists{};
    engine::Ref<GUIScreen> ShopOffers{}, ShopGems{}, ShopGold{}, ShopWar{};
    engine::Ref<ProductLists> Products{};
    engine::Ref<GUICardList> ListIAP{}, ListIAP1{};  // both for real money: gems, and other goods
    LabelPart RefreshTimer{}, RefreshTimerBottom{};  // either may be missing
    Button RefreshButtonGeneral{}, RefreshButtonWar{};
    LabelPart RefreshCostGeneral{}, RefreshCostWar{};
    Part RefreshShadeGeneral{}, RefreshShadeWar{};  // shown while the server restocks the shelf
    std::vector<engine::Ref<AwaitedList>> Awaited{};

    void ClickRefresh(std::string list);  // restocks a shelf: "G" (general) or "W" (war)
    void ClickOutside() { StoreLists->ClearSelection(); }

    GUIScreen* CurrentDefaultChildScreen() override;
    void OnAwake() override;
    void OnStart() override;
    void OnShow(bool wasVisible) override;
    void OnHide(bool wasVisible) override;
    void OnChildShow(GUIScreen& child) override;
    void OnTimerEachSecond() override;
    void AllModalClosed() override { StoreLists->RefreshAllDynamicContent(); }

  private:
    void Listen();
    void UpdateStore();
    void BuyCardFunction(const StoreLists::Purchase& purchase);
    static void ShowPack(const VanePackage& reply);
    void ShowRestocking(const std::string& list, bool underWay);
};
