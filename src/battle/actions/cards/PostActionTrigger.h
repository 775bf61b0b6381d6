#pragma once
#include "battle/board/PostAction.h"

#include <memory>

class GameHero;
class ServerCard;

// The base of post-actions that show what cards in play do.
class PostActionTrigger : public PostAction {
  protected:
    using CardPointer = std::shared_ptr<ServerCard>;
    using HeroRef = engine::Ref<GameHero>;
    enum class Trigger { Effect, Activation, DeathCondition, BeforeDeath, Kill };

    // Shows the card, with lines to the hero, for some seconds. If the player sees it triggered for the first
    // time, or has set it so in the options, it stays until he taps.
    engine::Routine ShowTriggerCard(CardPointer card, HeroRef hero, Trigger trigger);
    // Lets the card's effect on the hero react; calls back at once if none is shown.
    static void React(const HeroRef& hero, const ServerCard& card, std::string_view type, Callback done);
};
