#pragma once
#include "battle/board/AttackRecord.h"
#include "battle/board/PathNode.h"
#include "engine/core/Upward.h"
#include "foundation/records/JSONSerializable.h"

#include <memory>

class CardPlay;
class ClientAction;
class ServerCard;

// Makes the actions that the player orders; the caller who asks for one sends it with
// BattleBoard::SendClientActions. None where no kinds of actions are known.
class PlayerOrders : public engine::Upward<PlayerOrders> {
  public:
    virtual ~PlayerOrders() = default;
    virtual ClientAction* Move(GameHero&, const PathNode& /*destination*/) { return nullptr; }
    // At a tile of the target: its own place without one.
    virtual ClientAction* Attack(GameHero&, AttackType, GameHero& /*target*/,
                                 const std::optional<Coordinate>& /*tile*/) {
        return nullptr;
    }
    virtual ClientAction* EndTurn(const RecordList<ServerCard>& /*discards*/) { return nullptr; }
    virtual CardPlay* PlayCard(GameHero&, const std::shared_ptr<ServerCard>&) { return nullptr; }
};
