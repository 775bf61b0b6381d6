#pragma once
#include "cards/hookins/HookInTimed.h"

class ServerIAPProduct;
namespace engine {
class Label;
}

// The price of a product for real money, and the time left to buy it. For daily gems that the player has
// bought: the days that are left.
class PriceTagIAP : public HookInTimed {
  public:
    // The first three are shown and hidden with the group around them, LabelInfo by itself.
    engine::Ref<engine::Label> LabelPrice{}, LabelTimer{}, LabelStar{}, LabelInfo{};

    void Refresh() override;

  private:
    void ShowTime(const ServerIAPProduct& product);
    void ShowExtra(const ServerIAPProduct& product);
};
