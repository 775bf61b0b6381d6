#pragma once
#include "battle/board/AttackRecord.h"
#include "battle/board/PathNode.h"
#include "engine/core/Upward.h"
#include "foundation/records/JSONSerializable.h"

#include <memory>

class CardPlay;
class ClientAction;
class ServerCard;

// Makes the actions that the player orders: send them with BattleBoard::SendClientActions. This base class
// knows no kinds of actions, and makes none.
class PlayerOrders : public engine::Upward<PlayerOrders> {
  public:
    virtual ~PlayerOrders() = default;
    virtual ClientAction* Move(GameHero&, const PathNode& /*destination*/) { return nullptr; }
    // `tile`: which tile of a large target is struck; none: the target's Pos().
    virtual ClientAction* Attack(GameHero&, AttackType, GameHero& /*target*/,
                                 const std::optional<Coordinate>& /*tile*/) {
        return nullptr;
    }
    virtual ClientAction* EndTurn(const RecordList<ServerCard>& /*discards*/) { return nullptr; }
    virtual CardPlay* PlayCard(GameHero&, const std::shared_ptr<ServerCard>&) { return nullptr; }
};
