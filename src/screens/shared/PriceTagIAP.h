#pragma once
#include "cards/hookins/HookInTimed.h"

class ServerIAPProduct;
namespace engine {
class Label;
}

// What a product for real money costs, how long it is on offer, and what is left of one that runs.
class PriceTagIAP : public HookInTimed {
  public:
    // Each lies in a group that shows with it; the last one alone.
    engine::Ref<engine::Label> LabelPrice{}, LabelTimer{}, LabelStar{}, LabelInfo{};

    void Refresh() override;

  private:
    void ShowTime(const ServerIAPProduct& product);
    void ShowExtra(const ServerIAPProduct& product);
};
