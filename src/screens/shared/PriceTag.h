#pragma once
#include "cards/hookins/HookIn.h"

#include <string>

namespace engine {
class Image;
class Label;
}  // namespace engine

// What a card of a shop costs, in the money or the card that pays for it. Sold out, it is grey.
class PriceTag : public HookIn {
  public:
    // Each icon lies in a group that shows for its price only, and so does the last label.
    engine::Ref<engine::Image> ImageGold{}, ImageGems{}, ImageWar{}, ImageCard{};
    engine::Ref<engine::Label> PriceGold{}, PriceGems{}, PriceWar{}, PriceCard{};
    engine::Ref<engine::Label> SubLabel{};  // how many one purchase gives

    static PriceTag& AddToCard(const PriceTag& source, GUICard& card);  // a card has one at most

    void Enable(bool enable);
    void Refresh() override;

  private:
    void ShowPayCard();

    bool _enabled = true;
};
