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

// What figures and actions ask of the board. Without a board, in galleries and on screens, questions find no
// hero and orders call back at once. Call these functions through BattleBoard::Instance(); use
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
    virtual bool PerformingActions() const { return false; }    // the player waits
    virtual CardPointer CardBeingPlayed() const { return {}; }  // whose target the player is choosing
    virtual glm::vec3 TilePosition(const Coordinate&) const { return {0, 0, 0}; }  // its middle
    // The last tile of a line before what blocks the sight.
    virtual Coordinate LineEnd(const Coordinate& from, int32_t /*direction*/) const { return from; }
    virtual engine::Object* LevelObject(std::string_view /*name*/) const {
        return nullptr;
    }  // units turn to it
    // The parent of effects, which go with the board. None: effects lie at the top of the scene.
    virtual engine::Object* EffectPlace() const { return nullptr; }
    // Raised when the markers of a card change, or when it is exhausted or refreshed.
    static engine::Event<const CardPointer&> CardInPlayUpdated;

    // ---- what it does ----
    virtual void ShowAndStart() {}
    virtual void SendClientActions(ClientAction&) {}  // the player's own order
    virtual void MakeVisible(glm::vec3 /*point*/, Callback done) {
        if (done) done();
    }
    virtual void HideTiles() {}
    virtual void ShowLoading() {}  // while an own order is on its way
    // No further action begins while a unit holds the queue. The hold also ends when the unit is gone.
    virtual void HoldQueue(GameUnit&, bool /*hold*/) {}

    // ---- notices to the board ----
    virtual void MoveGameUnit(GameUnit&) {}  // the hero has another tile
    // Another hero is selected: shows where he can go and whom he can strike.
    virtual void SelectHero() {}
    virtual void ActionCompleted(ClientAction&) {}
};
