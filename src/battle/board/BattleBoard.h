#pragma once
#include "engine/core/Event.h"
#include "engine/core/Upward.h"
#include "foundation/records/JSONSerializable.h"
#include "foundation/tiles/Coordinate.h"

#include <cstdint>
#include <functional>
#include <glm/vec3.hpp>
#include <memory>
#include <string_view>

class ClientAction;
class GameHero;
class GameUnit;
class ServerCard;
class ServerGame;
namespace engine {
class Object;
}

// What figures and actions ask of the board. Without a board, in most galleries and on screens, questions
// find no hero and orders call back at once. Call these functions through BattleBoard::Instance(); use
// LevelManager::Instance only for what is missing here.
class BattleBoard : public engine::Upward<BattleBoard> {
  public:
    using Callback = std::function<void()>;
    using CardPointer = std::shared_ptr<ServerCard>;

    virtual ~BattleBoard() = default;

    // ---- the battle on the board ----
    virtual bool IsLevelLoaded() const { return false; }
    virtual int32_t GameID() const { return 0; }
    virtual std::shared_ptr<ServerGame> Game() const { return {}; }
    virtual GameHero* GetHero(int32_t /*heroID*/) const { return nullptr; }
    virtual const RecordList<ServerCard>& CardsInPlay() const;
    virtual bool PerformingActions() const { return false; }  // while true, the player can give no orders
    // The card that the player is about to play, while he chooses its target or discards.
    virtual CardPointer CardBeingPlayed() const { return {}; }
    virtual glm::vec3 TilePosition(const Coordinate&) const { return {0, 0, 0}; }  // the middle of the tile
    // The last tile that can be seen from `from` in this direction.
    virtual Coordinate LineEnd(const Coordinate& from, int32_t /*direction*/) const { return from; }
    // An object of the board's model, to which new units turn.
    virtual engine::Object* LevelObject(std::string_view /*name*/) const { return nullptr; }
    // The parent of effects: they are destroyed with the board. None: effects lie at the top of the scene.
    virtual engine::Object* EffectPlace() const { return nullptr; }
    // Raised when a card in play changes: its markers, its turns, whether it is exhausted or active.
    static engine::Event<const CardPointer&> CardInPlayUpdated;

    // ---- orders to the board ----
    virtual void ShowAndStart() {}
    virtual void SendClientActions(ClientAction&) {}  // sends an order of the player
    virtual void MakeVisible(glm::vec3 /*point*/, Callback done) {
        if (done) done();
    }
    virtual void HideTiles() {}
    virtual void ShowLoading() {}  // shows that the player's order is on its way to the server
    // No further action begins while a unit holds the queue. The hold also ends when the unit is gone.
    virtual void HoldQueue(GameUnit&, bool /*hold*/) {}

    // ---- notices to the board ----
    virtual void MoveGameUnit(GameUnit&) {}  // the unit has moved, or is no longer hidden
    // Another hero is selected: shows where he can go and whom he can strike.
    virtual void SelectHero() {}
    virtual void ActionCompleted(ClientAction&) {}
};
