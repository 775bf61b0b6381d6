#pragma once
#include "engine/core/Component.h"
#include "foundation/records/JSONSerializable.h"
#include "net/package/VanePackage.h"

#include <functional>
#include <memory>

class ClientAction;
class ServerCard;
class ServerGame;
class TestUser;

// A battle of a generated player, who ends some turns and then gives up.
class TestGame : public engine::Component {
  public:
    int32_t GameID = 0;
    int32_t Turns = 3;    // how many turns the player ends; at least one
    float TurnDelay = 1;  // seconds of game time between two turns

    void Create(TestUser& user, std::function<void()> gameDone);
    void StartGame();
    void EndTurn();
    void SendClientActions(const ClientAction& action, VanePackage::Function callback);
    void CancelGame();

  private:
    void Started(const VanePackage& reply);
    void TurnEnded(const VanePackage& reply, double sentAt);
    void UpdateHand(const engine::Json& actions);
    size_t MostCardsKept() const;

    engine::Ref<TestUser> _user{};
    std::shared_ptr<ServerGame> _game{};
    int32_t _turnsEnded = 0;
    RecordTable<ServerCard> _hand{};
    std::function<void()> _gameDone{};
};
