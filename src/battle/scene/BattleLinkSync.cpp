#include "battle/scene/ActionQueue.h"
#include "battle/scene/BattleLink.h"
#include "engine/core/Log.h"
#include "engine/data/JsonWriter.h"
#include "foundation/device/PanelDB.h"
#include "foundation/text/Util.h"
#include "net/reporting/ErrorReporter.h"
#include "net/session/VaneNetwork.h"
#include "state/battles/ServerGame.h"

#include <fmt/format.h>

// Compares the board with the server's after each turn, and asks the server to end a battle when its time is
// over.

namespace {

constexpr float ExpiredForSeconds = 1.5F;

}  // namespace

void BattleLink::VerifyGameSync(std::string_view serverHash) {
    const bool reloads = serverHash.starts_with('#');
    const std::string server(serverHash.substr(reloads ? 1 : 0));
    const BoardState state = _board.DescribeState();
    const std::string client = Util::Md5Sum(state.Digested);
    const bool differs = server != client;
    _needsResync = differs && reloads;
    if (differs) {
        const engine::JsonWriter details = engine::JsonWriter()
                                               .BeginObject()
                                               .Member("server", server)
                                               .Member("client", client)
                                               .Member("clientRaw", state.Readable)
                                               .Member("gameID", std::to_string(_board.GameID()))
                                               .EndObject();
        if (ErrorReporter::Instance) ErrorReporter::Instance->SendError("GAMESYNC", details.Text());
        PanelDB::AddLine(
            "game", fmt::format("SYNC FAIL\nserver={}\nclient={}\nraw={}", server, client, state.Readable));
    }
    engine::LogInfo(
        fmt::format("GAME SYNC: {}\n{}\n{}\n{}", differs ? "FAIL" : "OK", server, client, state.Readable));
}

bool BattleLink::MayBeGivenUp() const { return !_sending && !_expires && !_queue.MayDecideBattle(); }

// ---- the time limit of the battle -------------------------------------------------------------------------

void BattleLink::CheckExpiry() {
    const auto game = _board.Game();
    if (_expires || !game || !game->Expire) return;
    if (game->Expire->Remaining() >= -ExpiredForSeconds) return;
    _expires = true;
    TryExpireGame();
}

void BattleLink::TryExpireGame() {
    const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
    package->AddValue("a", "actions");
    package->AddValue("tryExpire", "1");
    package->AddActions({}, _board.GameID());
    package->CallbackSuccess =
        InThisBattle([this](const VanePackage& reply) { TryExpireGameResponse(reply); });
    package->CallbackError = InThisBattle([this](const VanePackage&) {
        engine::LogInfo("EXPIRY WAS NOT ANSWERED");
        AskForEndAgain();
    });
    VaneNetwork::Instance->SessionSend(package);
}

// Asks the server again after 1.5 seconds to end the battle: without an answer it would never end.
void BattleLink::AskForEndAgain() {
    _expires = false;
    if (const auto game = _board.Game(); game && game->Expire) game->Expire->StartTimer(0, 0);
}

void BattleLink::TryExpireGameResponse(const VanePackage& reply) {
    const engine::Json& answer = reply.ResponseJSON;
    if (answer.Has("tryExpire")) {
        engine::LogInfo("NOT EXPIRED, GAME WAS WON, OR SOMETHING...");
        _expires = false;
        const auto game = _board.Game();
        const float seconds = answer["xp"].Float();
        if (answer.Has("noExpire"))
            game->Expire = nullptr;
        else if (game->Expire)
            game->Expire->StartTimer(seconds, seconds);
        return;
    }
    // The server has ended the battle: drops the player's own order, an open question, and all that was still
    // to be shown.
    engine::LogInfo("GAME FORCED EXPIRED!");
    _queue.DropWaiting();
    PerformAnswer(answer);
}
