#pragma once
#include "battle/board/ClientAction.h"
#include "foundation/records/JSONSerializable.h"
#include "foundation/tiles/Coordinate.h"

#include <optional>

class GameHero;
class ServerCard;

// A card that the player is about to play. The board asks for the choices that it still needs, such as a
// target or discards, one by one, and then sends it.
class CardPlay : public ClientAction {
  public:
    virtual std::shared_ptr<ServerCard> PlayedCard() const = 0;

    virtual bool PlayDiscardOk() const = 0;
    virtual bool PlayTargetHeroOk() const = 0;
    virtual bool PlayTargetTileOk() const = 0;

    // An empty value takes the choice back.
    virtual void SetReqDiscard(const std::optional<RecordList<ServerCard>>& cards) = 0;
    virtual void SetReqTargetHero(GameHero* hero) = 0;
    virtual void SetReqTargetTile(const std::optional<Coordinate>& tile) = 0;
};
