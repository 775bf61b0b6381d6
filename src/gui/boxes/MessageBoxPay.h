#pragma once
#include "gui/boxes/FadingBox.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class ListItem;
class ServerCard;
namespace engine {
class Image;
class Label;
class Sprite;
}  // namespace engine

// Offers a price in gems, or cards that pay instead.
class MessageBoxPay : public FadingBox {
  public:
    // Gets "gems" with -1, or "card" with the card's id. The box may stay open and be answered again.
    using PayOkHandler = std::function<void(const std::string& kind, int value)>;
    using Cards = std::vector<std::shared_ptr<ServerCard>>;
    static engine::Ref<MessageBoxPay> Instance;

    engine::Ref<engine::Label> Title{}, Text{}, GemCost{};
    engine::Ref<engine::Image> Badge{};
    engine::Ref<engine::Object> ButtonCancel{}, WayOut{};       // one of the two is shown
    std::vector<engine::Ref<engine::Object>> PayCardAnchors{};  // each has room for one card
    engine::Ref<engine::Label> LabelLowerText{};                // shown and hidden with its parent

    bool HideOnOK = true, HideOnCancel = true, HideOnScreenClick = true;

    void Show(const std::string& title, const std::string& text, std::shared_ptr<engine::Sprite> badge,
              int goldCost, int gemCost, bool allowScreenClickCancel, PayOkHandler clickOK,
              std::function<void()> clickCancel, const Cards& payCards);
    void ShowLowerText(const std::string& text);
    void ResetSettings() { HideOnOK = HideOnCancel = HideOnScreenClick = true; }
    void ClickOK();
    void ClickCancel();
    void ClickScreen();
    void ClickPayCard(const ServerCard& card);

    void OnBack() override { ClickScreen(); }
    bool HearsBack() const override { return HideOnScreenClick; }

    void DoAwake() override { Wake(*this); }
    void OnHide() override;

    // Puts a glowing card into `anchor`; a tap on the card calls the function. Set by the card widgets.
    using MakeCard = std::function<void(engine::Object& anchor, const std::shared_ptr<ServerCard>&,
                                        std::function<void()>)>;
    static MakeCard ShowCard;

  private:
    PayOkHandler _clickOKCallback{};
    std::function<void()> _clickCancelCallback{};
};
