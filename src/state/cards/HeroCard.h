#pragma once
#include "state/cards/ServerCard.h"

class ServerHero;

// A card that stands for a hero in lists of cards.
class HeroCard : public ServerCard {
  public:
    enum class ShowAs { Actual, Area, Max };

    HeroCard();
    explicit HeroCard(const ServerCard& card);  // `card`: a hero card, whose hero is taken over
    explicit HeroCard(const engine::Json& hero);
    explicit HeroCard(std::shared_ptr<ServerHero> hero);

    std::shared_ptr<ServerHero> Hero{};
    ShowAs ShowAsLevel = ShowAs::Max;
    bool ShowBarXP = false, ShowBarRenown = false;
};
ENUM_NAMES(HeroCard::ShowAs, Actual, Area, Max)
