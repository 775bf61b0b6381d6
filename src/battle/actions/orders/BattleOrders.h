#pragma once
#include "battle/board/PlayerOrders.h"

// Makes the actions that carry the player's orders.
class BattleOrders : public PlayerOrders {
  public:
    static BattleOrders& Instance();  // used by the board of every program that has actions

    ClientAction* Move(GameHero& hero, const PathNode& destination) override;
    ClientAction* Attack(GameHero& hero, AttackType type, GameHero& target,
                         const std::optional<Coordinate>& tile) override;
    ClientAction* EndTurn(const RecordList<ServerCard>& discards) override;
    CardPlay* PlayCard(GameHero& hero, const std::shared_ptr<ServerCard>& card) override;
};
