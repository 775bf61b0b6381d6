#pragma once
#include "cards/hookins/HookInTimed.h"

class ServerIAPProduct;
namespace engine {
class Label;
}

// The price of a product for real money, the time that it is on offer, or the days that are left of one that
// runs.
class PriceTagIAP : public HookInTimed {
  public:
    // The first three are shown and hidden with the group around them, LabelInfo by itself.
    engine::Ref<engine::Label> LabelPrice{}, LabelTimer{}, LabelStar{}, LabelInfo{};

    void Refresh() override;

  private:
    void ShowTime(const ServerIAPProduct& product);
    void ShowExtra(const ServerIAPProduct& product);
};
