#include "devtools/load/TestGame.h"

#include "battle/actions/orders/ActionEndTurnInitial.h"
#include "devtools/load/StatWidget.h"
#include "devtools/load/TestUser.h"
#include "devtools/load/TestUserManager.h"
#include "devtools/load/TestVaneNetwork.h"
#include "devtools/load/TimeWidget.h"
#include "devtools/load/ValueWidget.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "foundation/text/Util.h"
#include "state/battles/ServerGame.h"
#include "state/battles/ServerGameUser.h"
#include "state/cards/ServerCard.h"

AUTHORED(TestGame, Component, Turns, TurnDelay);

void TestGame::Create(TestUser& user, std::function<void()> gameDone) {
    _user = user;
    _gameDone = std::move(gameDone);
}

void TestGame::StartGame() {
    const int32_t area = Util::GetRandomItem(TestUserManager::Instance->TestAreaIDs);
    if (area <= 0)
        return engine::LogError("INVALID AREA: " + std::to_string(_user->UserID) + " : " + _user->Email);
    const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
    package->AddValue("a", "newgame");
    package->AddValue("area", area);
    package->AddValue("deckID", 1);
    package->CallbackSuccess = [this](VanePackage& reply) { Started(reply); };
    TestVaneNetwork::Instance->SessionSend(*_user, package);
}

void TestGame::Started(const VanePackage& reply) {
    const engine::Json& game = reply.ResponseJSON["game"];
    // The server refuses a battle in a reply like any other.
    if (!game.IsPresent()) return _user->TellStop(reply.ResponseJSON["errorText"].TextOr("no battle"));
    TestUserManager::Instance->CountGames->ModValue(1);
    TestUserManager::Instance->StatCreateGame->AddRecord(reply.ServerTime);
    GameID = game["ID"].Int();
    _game = std::make_shared<ServerGame>(game);
    Host().SetName("Game " + std::to_string(GameID));
    JSONSerializable::UpdateFromJSON(_hand, reply.ResponseJSON["user"]["cs"]);
    EndTurn();
}

// ---- turns ------------------------------------------------------------------------------------------------

size_t TestGame::MostCardsKept() const {
    constexpr int32_t Usual = 8;
    const auto user = _game->Players.Get(_user->UserID);
    return static_cast<size_t>(user && user->HandMaxSize > 0 ? user->HandMaxSize : Usual);
}

void TestGame::EndTurn() {
    RecordList<ServerCard> discards;
    while (_hand.size() > MostCardsKept()) {
        const auto [id, card] = *_hand.begin();
        discards.push_back(card);
        _hand.Remove(id);
    }
    ClientAction& order = *ActionEndTurnInitial::Create(discards);
    order.Parameters.Set("gid", std::to_string(GameID));  // there is no battle board to take it from
    ++_turnsEnded;
    // Taken from the device's clock: a test script may move the game's clock on.
    SendClientActions(order, [this, sentAt = engine::Clock::DeviceSeconds()](VanePackage& reply) {
        TurnEnded(reply, sentAt);
    });
    engine::Destroy(order.Host());
}

void TestGame::SendClientActions(const ClientAction& action, VanePackage::Function callback) {
    const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
    package->AddValue("a", "actions");
    package->AddActions({action.Parameters}, GameID);
    package->CallbackSuccess = std::move(callback);
    TestVaneNetwork::Instance->SessionSend(*_user, package);
}

void TestGame::TurnEnded(const VanePackage& reply, double sentAt) {
    const TestUserManager& manager = *TestUserManager::Instance;
    manager.StatEndTurn->AddRecord(reply.ServerTime);
    manager.StatEndTurn2->AddRecord(static_cast<float>(engine::Clock::DeviceSeconds() - sentAt));
    manager.TimeEndTurn->AddCount();
    UpdateHand(reply.ResponseJSON["actions"]);
    if (_turnsEnded < Turns)
        CallLater(TurnDelay, &TestGame::EndTurn);
    else
        CancelGame();
}

void TestGame::UpdateHand(const engine::Json& actions) {
    for (const engine::Json& action : actions.Elements()) {
        if (action["t"].View() == "eti") JSONSerializable::UpdateFromJSON(_hand, action["nc"]);
        // The cards that the user draws at the beginning of the next turn, and those that opponents take
        // until then.
        for (const engine::Json& change : action["ccs"].Elements()) {
            const std::string_view kind = change["t"].View();
            for (const auto& card : JSONSerializable::ListFromJSON<ServerCard>(change["cs"])) {
                if (card->OwnerUserID != _user->UserID) continue;
                if (kind == "nc" || kind == "ncd") _hand.Set(card->CardID, card);
                if (kind == "dc" || kind == "dhc") _hand.Remove(card->CardID);
            }
        }
    }
}

void TestGame::CancelGame() {
    const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
    package->AddValue("a", "cancelgame");
    package->AddValue("gameid", GameID);
    package->CallbackSuccess = [this](VanePackage&) {
        TestUserManager::Instance->Log("GAME CANCEL: " + std::to_string(GameID) + " : " + _user->Email);
        if (_gameDone) _gameDone();
        engine::Destroy(Host());
    };
    TestVaneNetwork::Instance->SessionSend(*_user, package);
}
