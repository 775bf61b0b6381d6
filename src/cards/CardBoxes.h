#pragma once
#include "engine/core/Upward.h"
#include "state/cards/HeroCard.h"

#include <memory>

class ServerHero;
struct IItemList;

// Opens the boxes that show a tapped card. The screens, which lie above the card widgets, implement it.
class CardBoxes : public engine::Upward<CardBoxes> {
  public:
    virtual ~CardBoxes() = default;
    // Shows the card in large. If the list `from` has the tag "upgrade", also shows the upgraded card; if it
    // has the tag "craft", also shows what the card is made of.
    virtual void ShowCard(const std::shared_ptr<ServerCard>&, IItemList* /*from*/) {}
    virtual void ShowHero(const std::shared_ptr<ServerHero>&, HeroCard::ShowAs) {}
    virtual void ShowContents(const std::shared_ptr<ServerCard>&) {}  // shows what is in a crate or pack
};
