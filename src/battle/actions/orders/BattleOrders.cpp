#include "battle/actions/orders/BattleOrders.h"

#include "battle/actions/orders/ActionAttack.h"
#include "battle/actions/orders/ActionEndTurnInitial.h"
#include "battle/actions/orders/ActionMove.h"
#include "battle/actions/orders/ActionPlayCard.h"

namespace {

[[maybe_unused]] const bool Used = (PlayerOrders::Use(&BattleOrders::Instance()), true);

}  // namespace

BattleOrders& BattleOrders::Instance() {
    static BattleOrders orders;
    return orders;
}

ClientAction* BattleOrders::Move(GameHero& hero, const PathNode& destination) {
    return ActionMove::Create(hero, destination);
}

ClientAction* BattleOrders::Attack(GameHero& hero, AttackType type, GameHero& target,
                                   const std::optional<Coordinate>& tile) {
    return ActionAttack::Create(hero, type, target, tile);
}

ClientAction* BattleOrders::EndTurn(const RecordList<ServerCard>& discards) {
    return ActionEndTurnInitial::Create(discards);
}

CardPlay* BattleOrders::PlayCard(GameHero& hero, const std::shared_ptr<ServerCard>& card) {
    return ActionPlayCard::Create(hero, card);
}
