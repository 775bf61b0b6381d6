#pragma once
#include "engine/core/Component.h"

#include <string>

// Shows a card on its object, as wide as the object, for testers that need a card.
class ExhibitedCard : public engine::Component {
  public:
    std::string Name{}, Image{}, Text{};

    void OnStarted() override;
};
