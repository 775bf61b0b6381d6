#include "battle/board/ClientAction.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "engine/data/JsonWriter.h"
#include "foundation/device/PanelDB.h"
#include "foundation/text/Util.h"
#include "net/package/VanePackage.h"
#include "net/reporting/ErrorReporter.h"
#include "net/session/VaneNetwork.h"
#include "state/cards/ServerCard.h"

#include <algorithm>

// Keeps the battle in step with the server's.

namespace {

constexpr float ExpiredForSeconds = 1.5F;

LevelManager::Cards ByID(LevelManager::Cards cards) {
    std::stable_sort(cards.begin(), cards.end(),
                     [](const auto& a, const auto& b) { return a->CardID < b->CardID; });
    return cards;
}

}  // namespace

// ---- the digest -------------------------------------------------------------------------------------------

LevelManager::BattleState LevelManager::DescribeState() const {
    Heroes heroes = GetHeroes();
    std::sort(heroes.begin(), heroes.end(),
              [](const GameHero* a, const GameHero* b) { return a->HeroID < b->HeroID; });
    BattleState state{.Readable = "H"};
    for (const GameHero* hero : heroes) {
        const Coordinate& pos = hero->Pos();
        state.Digested += fmt::format("{}{}{}", pos.X, pos.Y, hero->Life());
        state.Readable += fmt::format("{}:{},{}/{} ", hero->HeroID, pos.X, pos.Y, hero->Life());
    }
    state.Readable += 'C';
    for (const CardPointer& card : ByID(CardsInPlay())) {
        state.Digested += fmt::format("{}{}", card->CardID, card->InPlayTargetID);
        state.Readable += fmt::format("{}:{} ", card->CardID, card->InPlayTargetID);
    }
    state.Readable += 'H';
    for (const CardPointer& card : ByID(Table.PlayerHand())) {
        state.Digested += fmt::format("{}", card->CardID);
        state.Readable += fmt::format("{} ", card->CardID);
    }
    return state;
}

void LevelManager::VerifyGameSync(std::string_view serverHash) {
    const bool reloads = serverHash.starts_with('#');
    const std::string server(serverHash.substr(reloads ? 1 : 0));
    const BattleState state = DescribeState();
    const std::string client = Util::Md5Sum(state.Digested);
    const bool differs = server != client;
    _needResync = differs && reloads;
    if (differs) {
        const engine::JsonWriter details = engine::JsonWriter()
                                               .BeginObject()
                                               .Member("server", server)
                                               .Member("client", client)
                                               .Member("clientRaw", state.Readable)
                                               .Member("gameID", std::to_string(_gameID))
                                               .EndObject();
        if (ErrorReporter::Instance) ErrorReporter::Instance->SendError("GAMESYNC", details.Text());
        PanelDB::AddLine(
            "game", fmt::format("SYNC FAIL\nserver={}\nclient={}\nraw={}", server, client, state.Readable));
    }
    engine::LogInfo(
        fmt::format("GAME SYNC: {}\n{}\n{}\n{}", differs ? "FAIL" : "OK", server, client, state.Readable));
}

// ---- expiry -----------------------------------------------------------------------------------------------

void LevelManager::CheckExpiry() {
    if (_expireGame || !_hasStarted || !_game || !_game->Expire) return;
    if (_game->Expire->Remaining() >= -ExpiredForSeconds) return;
    _expireGame = true;
    TryExpireGame();
}

void LevelManager::TryExpireGame() {
    const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
    package->AddValue("a", "actions");
    package->AddValue("tryExpire", "1");
    package->AddActions({}, _gameID);
    package->CallbackSuccess =
        InThisBattle([this](const VanePackage& reply) { TryExpireGameResponse(reply); });
    package->CallbackError = InThisBattle([this](const VanePackage&) {
        engine::LogInfo("EXPIRY WAS NOT ANSWERED");
        AskForEndAgain();
    });
    VaneNetwork::Instance->SessionSend(package);
}

// A little later: no time is left, and nobody else would end the battle.
void LevelManager::AskForEndAgain() {
    _expireGame = false;
    if (_game->Expire) _game->Expire->StartTimer(0, 0);
}

void LevelManager::TryExpireGameResponse(const VanePackage& reply) {
    const engine::Json& answer = reply.ResponseJSON;
    if (answer.Has("tryExpire")) {
        engine::LogInfo("NOT EXPIRED, GAME WAS WON, OR SOMETHING...");
        _expireGame = false;
        const float seconds = answer["xp"].Float();
        if (answer.Has("noExpire"))
            _game->Expire = nullptr;
        else if (_game->Expire)
            _game->Expire->StartTimer(seconds, seconds);
        return;
    }
    // The end of the battle. Whatever else was to come no longer does: the player's own order, a question,
    // and what he has not seen yet.
    engine::LogInfo("GAME FORCED EXPIRED!");
    _actionsQueue.clear();
    _turnReplay.Stop();
    _currentActionNode = _replayActionsNode = {};
    if (_currentAction) _currentAction->CancelAction = true;
    PerformActions(
        ReadActions(answer), [this] { ClientActionsPerformed(); }, false);
}
