#pragma once
#include "cards/hookins/HookIn.h"

#include <string>

namespace engine {
class Image;
class Label;
}  // namespace engine

// The price of a card in a shop, in money or in cards. Grey when the card is sold out.
class PriceTag : public HookIn {
  public:
    // Each icon has a parent that shows only if the price is of its kind.
    engine::Ref<engine::Image> ImageGold{}, ImageGems{}, ImageWar{}, ImageCard{};
    engine::Ref<engine::Label> PriceGold{}, PriceGems{}, PriceWar{}, PriceCard{};
    engine::Ref<engine::Label> SubLabel{};  // how many copies one purchase gives, if several

    static PriceTag& AddToCard(const PriceTag& source, GUICard& card);  // a card gets only one tag

    void Enable(bool enable);
    void Refresh() override;

  private:
    void ShowPayCard();

    bool _enabled = true;
};
