#pragma once
#include "battle/board/ClientAction.h"
#include "foundation/records/JSONSerializable.h"
#include "foundation/tiles/Coordinate.h"

#include <optional>

class GameHero;
class ServerCard;

// A card that the player is about to play. The board asks for what it still lacks, one thing after another,
// and sends it once nothing is missing.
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
