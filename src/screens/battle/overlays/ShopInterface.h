#pragma once
#include "battle/board/BattleBoxes.h"
#include "gui/elements/GUIElement.h"
#include "screens/shared/StoreLists.h"

class GUIButton;
namespace engine {
class Image;
class Label;
}  // namespace engine

// A merchant's shop within a battle. The battle is told of each purchase, and calls EnableShop when the next
// one can be made.
class ShopInterface : public GUIElement {
  public:
    using LabelPart = engine::Ref<engine::Label>;
    using Transaction = ::StoreLists::Purchase;
    static engine::Ref<ShopInterface> Instance;

    // ---- set in the layout ----
    engine::Ref<engine::Object> Content{};
    engine::Ref<::StoreLists> StoreLists{};
    engine::Ref<GUICardList> CardList{};
    engine::Ref<GUIButton> DoneButton{};
    LabelPart TitleLabel{}, SubtitleLabel{}, TextLabel{};  // to hide TitleLabel, hide its parent
    engine::Ref<engine::Image> PayCardOwnedImage{};        // to hide it and the number, hide its parent
    LabelPart PayCardOwnedLabel{};

    void Show(const BattleBoxes::Shop& shop);
    bool IsVisible() const { return Content->IsActive(); }  // also true while the pause menu covers the shop
    void CardBought(int32_t slot, const BattleBoxes::Cards& cards);
    void CardRefused(const BattleBoxes::Purchase& purchase, const VanePackage& reply);
    void EnableDone(bool enable);
    void ClickDone();
    void ClickOutside() { StoreLists->ClearSelection(); }

    void DoAwake() override;
    void OnAnimateHideDone() override;
    void Hide() override;  // hides the shop immediately, without the callback

  private:
    void BuyCard(const Transaction& transaction);
    void BuyCardStarted();
    void ShowPayCard();
    void RefreshDone();
    void DoClickDone();

    std::function<void(const BattleBoxes::Purchase&)> _buyCallback{};
    BattleBoxes::Callback _doneCallback{};
    bool _anyBought = false;   // after a purchase in any shop, leaving needs no question
    bool _doneEnabled = true;  // whether the battle allows the player to leave
    bool _doneClicked = false;
};
