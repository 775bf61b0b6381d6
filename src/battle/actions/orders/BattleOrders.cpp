#include "battle/actions/orders/BattleOrders.h"

#include "battle/board/CardPlay.h"

namespace {

[[maybe_unused]] const bool Used = (PlayerOrders::Use(&BattleOrders::Instance()), true);

}  // namespace

BattleOrders& BattleOrders::Instance() {
    static BattleOrders orders;
    return orders;
}

ClientAction* BattleOrders::Move(GameHero& hero, const PathNode& destination) {
    return PlayerOrders::Move(hero, destination);
}

ClientAction* BattleOrders::Attack(GameHero& hero, AttackType type, GameHero& target,
                                   const std::optional<Coordinate>& tile) {
    return PlayerOrders::Attack(hero, type, target, tile);
}

ClientAction* BattleOrders::EndTurn(const RecordList<ServerCard>& discards) {
    return PlayerOrders::EndTurn(discards);
}

CardPlay* BattleOrders::PlayCard(GameHero& hero, const std::shared_ptr<ServerCard>& card) {
    return PlayerOrders::PlayCard(hero, card);
}
