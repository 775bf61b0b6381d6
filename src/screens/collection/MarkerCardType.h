#pragma once
#include "engine/core/Component.h"
#include "state/cards/ServerCard.h"

// Marks a button for one type of cards: screens find it by this.
class MarkerCardType : public engine::Component {
  public:
    ServerCard::CardType CardType = ServerCard::CardType::Ability;
};
