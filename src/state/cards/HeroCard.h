#pragma once
#include "state/cards/ServerCard.h"

class ServerHero;

// Shows a hero among cards.
class HeroCard : public ServerCard {
  public:
    enum class ShowAs { Actual, Area, Max };

    HeroCard();
    explicit HeroCard(const ServerCard& card);  // of a hero card: the same hero, with the usual settings
    explicit HeroCard(const engine::Json& hero);
    explicit HeroCard(std::shared_ptr<ServerHero> hero);

    std::shared_ptr<ServerHero> Hero{};
    ShowAs ShowAsLevel = ShowAs::Max;
    bool ShowBarXP = false, ShowBarRenown = false;
};
ENUM_NAMES(HeroCard::ShowAs, Actual, Area, Max)
