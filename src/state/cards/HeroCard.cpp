/*
 * Wraps a hero as a card. Name, image and class are copied from the hero at construction, so later
 * changes to him do not reach them.
 */
#include "state/cards/HeroCard.h"

#include "state/cards/ServerHero.h"

HeroCard::HeroCard() : ServerCard(CardType::Hero) { MainType = CardMainType::Hero; }

HeroCard::HeroCard(const ServerCard& card) : ServerCard(card, false) {
    if (const auto* heroCard = dynamic_cast<const HeroCard*>(&card)) Hero = heroCard->Hero;
}

HeroCard::HeroCard(const engine::Json& hero) : HeroCard(std::make_shared<ServerHero>(hero)) {}

HeroCard::HeroCard(std::shared_ptr<ServerHero> hero) : HeroCard() {
    Hero = std::move(hero);
    // A null hero is allowed and leaves a plain hero card.
    if (!Hero) return;
    Name = Hero->Name;
    Image = Hero->Model;
    Class = Hero->Class;
}
