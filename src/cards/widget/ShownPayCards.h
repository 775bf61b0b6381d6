#pragma once
#include "engine/core/Component.h"

// Shows the cards that the pay box takes in the place of gems.
class ShownPayCards : public engine::Component {
  public:
    void OnCreated() override;
};
