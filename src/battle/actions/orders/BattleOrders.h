#pragma once
#include "battle/board/PlayerOrders.h"

// Makes the actions that carry the player's orders.
class BattleOrders : public PlayerOrders {
  public:
    static BattleOrders& Instance();  // becomes PlayerOrders::Instance() before main()

    ClientAction* Move(GameHero& hero, const PathNode& destination) override;
    ClientAction* Attack(GameHero& hero, AttackType type, GameHero& target,
                         const std::optional<Coordinate>& tile) override;
    ClientAction* EndTurn(const RecordList<ServerCard>& discards) override;
    CardPlay* PlayCard(GameHero& hero, const std::shared_ptr<ServerCard>& card) override;
};
