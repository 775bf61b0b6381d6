#pragma once
#include "battle/board/BattleBoxes.h"
#include "gui/elements/GUIElement.h"
#include "screens/shared/StoreLists.h"

class GUIButton;
namespace engine {
class Image;
class Label;
}  // namespace engine

// A merchant's shop within a battle. The battle hears of each purchase and says when the merchant sells
// again.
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
    LabelPart TitleLabel{}, SubtitleLabel{}, TextLabel{};  // the first within a frame
    engine::Ref<engine::Image> PayCardOwnedImage{};        // likewise, with the number that the player owns
    LabelPart PayCardOwnedLabel{};

    void Show(const BattleBoxes::Shop& shop);
    bool IsVisible() const { return Content->IsActive(); }  // also below a paused battle
    void CardBought(int32_t slot, const BattleBoxes::Cards& cards);
    void CardRefused(const BattleBoxes::Purchase& purchase, const VanePackage& reply);
    void EnableDone(bool enable);
    void ClickDone();
    void ClickOutside() { StoreLists->ClearSelection(); }

    void DoAwake() override;
    void OnAnimateHideDone() override;
    void Hide() override;  // at once, without an answer

  private:
    void BuyCard(const Transaction& transaction);
    void BuyCardStarted();
    void ShowPayCard();
    void RefreshDone();
    void DoClickDone();

    std::function<void(const BattleBoxes::Purchase&)> _buyCallback{};
    BattleBoxes::Callback _doneCallback{};
    bool _anyBought = false;   // in any of the merchant's shops: from then on the player may leave unasked
    bool _doneEnabled = true;  // the battle lets the player go
    bool _doneClicked = false;
};
