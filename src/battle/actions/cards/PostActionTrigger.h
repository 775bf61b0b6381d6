#pragma once
#include "battle/board/PostAction.h"

#include <memory>

class GameHero;
class ServerCard;

// The base of those that show cards in play at work.
class PostActionTrigger : public PostAction {
  protected:
    using CardPointer = std::shared_ptr<ServerCard>;
    using HeroRef = engine::Ref<GameHero>;
    enum class Trigger { Effect, Activation, DeathCondition, BeforeDeath, Kill };

    // Beside the hero, until the player has seen it: he taps when he meets the card for the first time.
    engine::Routine ShowTriggerCard(CardPointer card, HeroRef hero, Trigger trigger);
    // What is seen of the card on the hero reacts; at once if there is nothing.
    static void React(const HeroRef& hero, const ServerCard& card, std::string_view type, Callback done);
};
