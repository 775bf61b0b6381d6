#pragma once
#include "engine/core/Component.h"

#include <string>

// Lays a card on its widget, as wide as that, for the testers that need one.
class ExhibitedCard : public engine::Component {
  public:
    std::string Name{}, Image{}, Text{};

    void OnStarted() override;
};
