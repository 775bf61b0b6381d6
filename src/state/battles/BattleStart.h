#pragma once
#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "foundation/records/JSONSerializable.h"
#include "net/package/VanePackage.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

class Records;
class ServerDeck;
class ServerGame;

// Starts, loads and resigns the player's battles, and has their records. RunningBattle shows a battle that
// has been loaded, and tells which one is on the board.
class BattleStart : public engine::Referable {
  public:
    // `host`: the component that has these records. A search or a wait for a battle ends with it.
    BattleStart(Records& records, engine::Component& host) : _records(records), _host(host) {}

    RecordTable<ServerGame> Games{};  // every battle that was loaded and not resigned
    // A battle could not be started or loaded. `nice`: the text is the server's message to the player.
    engine::Event<bool /*nice*/, const std::string& /*text*/> GameLoadFailed{};

    void NewGameSingle(int32_t area, int32_t deck, int32_t fromGame, const std::string& challenge = {},
                       const ServerDeck* updated = nullptr);
    void NewGameSingleCurrentArea(int32_t fromGame, const ServerDeck* updated, int32_t deck);
    void NewGameWar(int32_t opponent, int32_t deck, bool test);
    void LoadGame(int32_t game);
    void CancelGame(std::function<void()> failed);  // resigns the battle on the board
    std::shared_ptr<ServerGame> ReadGameJSON(const engine::Json& game);

  private:
    // `editedDeck`: a deck that is sent along. It is saved even if no battle begins.
    void Send(const PackagePointer& package, int32_t editedDeck = 0);
    void OnLoaded(const VanePackage& reply);
    void OnFailed(const VanePackage& package);
    void LoadPlayerAnew();
    engine::Routine Find(PackagePointer start, int32_t editedDeck);
    engine::Routine NewGameInNextArea(int32_t fromGame, std::shared_ptr<ServerDeck> updated, int32_t deck);

    Records& _records;
    engine::Component& _host;
};
