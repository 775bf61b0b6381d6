#pragma once
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"
#include "state/codes/CardCodes.h"

#include <string>

class GUIScreen;
class StoreLists;
namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine

// Tells how a currency is earned, and after a failed purchase that the player has too little of it.
class NoMoneyBox : public GUIElement, public IGUIModalScreen {
  public:
    static engine::Ref<NoMoneyBox> Instance;

    // ---- set in the layout ----
    engine::Ref<engine::Label> Title{}, Text{};
    engine::Ref<engine::Image> BackImage{};
    engine::Ref<engine::Button> ButtonBackBlocker{};  // keeps a tap on the box for gems from closing it
    engine::Ref<engine::Object> ButtonGoToGemShop{};
    engine::Ref<GUIScreen> GemShop{};  // set in the scene

    // `storeLists`: the shop, if the price is in cards. It has the title, text and picture to show.
    void Show(MoneyType money, int32_t price, const StoreLists* storeLists = nullptr);
    void ShowInfo(MoneyType money);
    void ShowInfoGold() { ShowInfo(MoneyType::Gold); }
    void ShowInfoGems() { ShowInfo(MoneyType::Gem); }
    void ShowInfoWarTokens() { ShowInfo(MoneyType::WarToken); }
    void ClickOK() { Hide(); }
    void ClickScreen() { Hide(); }
    void ClickGemShop();

    void OnSubmit() override {}
    void OnBack() override { Hide(); }
    void DoAwake() override;

  private:
    void Fill(MoneyType money);
    void FillForPayCard(const StoreLists* storeLists);
    void Open();
};
