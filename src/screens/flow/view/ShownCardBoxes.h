/*
 * A component that serves as the CardBoxes in use from its creation to its destruction, so that
 * card code can open boxes without including their headers.
 */
#pragma once
#include "cards/CardBoxes.h"
#include "engine/core/Component.h"

// Opens the boxes of tapped cards.
class ShownCardBoxes : public engine::Component, public CardBoxes {
  public:
    void OnCreated() override { CardBoxes::Use(this); }
    void OnDestroyed() override { CardBoxes::Forget(*this); }

    void ShowCard(const std::shared_ptr<ServerCard>& card, IItemList* from) override;
    void ShowHero(const std::shared_ptr<ServerHero>& hero, HeroCard::ShowAs level) override;
    void ShowContents(const std::shared_ptr<ServerCard>& card) override;
};
