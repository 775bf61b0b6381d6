#include "state/battles/BattleStart.h"

#include "engine/device/Reporting.h"
#include "foundation/text/Util.h"
#include "foundation/tiles/BoundingBox.h"
#include "net/boxes/NetBoxes.h"
#include "net/connector/VaneConnector.h"
#include "net/session/VaneNetwork.h"
#include "state/battles/ServerGame.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/upward/GameView.h"
#include "state/upward/Records.h"
#include "state/upward/RunningBattle.h"

namespace {

constexpr int64_t LongestSide = 100;  // largest side of a board, in tiles
// Seconds: the pauses before each search for a battle that may have begun, and the longest wait for the
// player's data.
constexpr double PausesToFind[] = {0.5, 7}, LongestLook = 20;

void ReportStart(const std::string& level, const std::string& type, const std::string& key,
                 const std::string& value) {
    engine::Reporting::Analytics().Event("level_start",
                                         {{"level_index", level}, {"type", type}, {key, value}});
}

bool IsSignedIn() { return VaneNetwork::Instance && VaneNetwork::Instance->IsLoggedIn(); }

PackagePointer MakeLoad(int32_t game) {
    PackagePointer package = VanePackage::Make("play", OrderKind::Question);
    package->AddValue("a", "gamedata");
    package->AddValue("gameid", game);
    return package;
}

// Whether there is a battle, and its board is not too large: one of millions of tiles would never be ready.
bool HasBoard(const engine::Json& game) {
    const BoundingBox tiles = game.Has("b") ? BoundingBox(game["b"]) : BoundingBox();
    const auto isShort = [](int64_t from, int64_t to) { return to - from < LongestSide; };
    return game && isShort(tiles.MinX, tiles.MaxX) && isShort(tiles.MinY, tiles.MaxY);
}

void ShowRefusedLoad(const engine::Json& reply) {
    NetBoxes::Message message;
    message.Title = reply["errorTitle"].TextOr("Game Problem");
    message.Text = reply["errorText"].TextOr("There was a problem loading the game");
    message.OnParchment = true;
    message.Done = [](bool) { GameView::Instance().ShowMainMenu(); };
    NetBoxes::Instance().ShowMessage(message);
}

}  // namespace

// ---- orders -----------------------------------------------------------------------------------------------

void BattleStart::NewGameSingle(int32_t area, int32_t deck, int32_t fromGame, const std::string& challenge,
                                const ServerDeck* updated) {
    ReportStart(std::to_string(area), "story", "challenge", challenge);
    const PackagePointer package = VanePackage::Make("play", OrderKind::Start);
    package->AddValue("a", "newgame");
    package->AddValue("area", area);
    if (deck > 0) package->AddValue("deckID", deck);
    if (fromGame > 0) package->AddValue("fromGameID", fromGame);
    if (!challenge.empty()) package->AddValue("chl", challenge);
    if (updated) {
        package->AddValue("updateDeck", 1);
        updated->AddToVanePackage(*package, "ud");
    }
    Send(package, updated ? updated->DeckID : 0);
}

void BattleStart::NewGameSingleCurrentArea(int32_t fromGame, const ServerDeck* updated, int32_t deck) {
    if (!_records.ServerCampaign) return;
    if (_records.ServerCampaign->CurrentAreaID > 0 && !_records.IsLoading())
        return NewGameSingle(_records.ServerCampaign->CurrentAreaID, deck, fromGame, {}, updated);
    engine::StartRoutineFor(_host, NewGameInNextArea(fromGame, updated ? updated->Copy() : nullptr, deck));
}

// After a victory only the player's data tell which area comes next, and they may still be loading.
engine::Routine BattleStart::NewGameInNextArea(int32_t fromGame, std::shared_ptr<ServerDeck> updated,
                                               int32_t deck) {
    if (!_records.IsLoading()) _records.ReloadInfo();
    const double latest = engine::Clock::UnscaledTime() + LongestLook;
    co_await engine::Until([this, latest] {
        return !_records.IsLoading() || !IsSignedIn() || engine::Clock::UnscaledTime() > latest;
    });
    if (!IsSignedIn()) co_return;
    int32_t area = _records.ServerCampaign->CurrentAreaID;
    // Without a current area, the player goes on in the area of his last battle.
    if (const auto last = Games.Get(fromGame); area == 0 && last) area = last->AreaID;
    NewGameSingle(area, deck, fromGame, {}, updated.get());
}

void BattleStart::NewGameWar(int32_t opponent, int32_t deck, bool test) {
    ReportStart("0", "war", "opponent", std::to_string(opponent));
    const PackagePointer package = VanePackage::Make("play", OrderKind::Start);
    package->AddValue("a", "war");
    package->AddValue("type", test ? "startTest" : "start");
    package->AddValue("userID", opponent);
    package->AddValue("deckID", deck);
    Send(package);
}

void BattleStart::LoadGame(int32_t game) { Send(MakeLoad(game)); }

void BattleStart::CancelGame(std::function<void()> failed) {
    const int32_t game = RunningBattle::Instance().CurrentBattle();
    if (game == 0 || !VaneNetwork::Instance) {
        if (failed) failed();
        return;
    }
    const auto refused = [failed](const VanePackage& reply) {
        VaneConnector::ShowRefusal(reply, "Resign Failed");
        if (failed) failed();
    };
    const PackagePointer package = VanePackage::Make("play", OrderKind::Move);
    package->AddValue("a", "cancelgame");
    package->AddValue("gameid", game);
    package->Shows = {"campaign"};  // without new data the menu would still show the battle as in progress
    package->CallbackSuccess = [this, records = engine::Ref(_records), refused, game](VanePackage& reply) {
        if (!records) return;
        const ServerCampaign* campaign = _records.ServerCampaign.Get();
        const bool isRunning =
            !campaign || campaign->CurrentGameID() == game || campaign->CurrentGameWarID() == game;
        // If the answer doesn't name the battle, the player's data show whether it still runs.
        if (reply.ResponseJSON.Has("cancelGameID") ? reply.ResponseJSON["cancelGameID"].Int() < 1
                                                   : isRunning) {
            engine::LogError("ERROR CANCELLING GAME ON SERVER!!!");
            return refused(reply);  // the player waits for an answer
        }
        Games.Remove(game);
        // The player may have gone on to another battle.
        if (RunningBattle::Instance().CurrentBattle() == game) RunningBattle::Instance().LeaveBattle();
    };
    package->CallbackError = refused;
    VaneNetwork::Instance->SessionSend(package);
}

// ---- the answer to a start or a load ----------------------------------------------------------------------

void BattleStart::Send(const PackagePointer& package, int32_t editedDeck) {
    const auto saveDeck = [editedDeck] {
        const auto deck = Records::Campaign() ? Records::Campaign()->Decks.Get(editedDeck) : nullptr;
        if (deck) deck->SaveToServer();
    };
    package->CallbackSuccess = [this, records = engine::Ref(_records), saveDeck](VanePackage& reply) {
        if (!records || reply.Error) return;
        if (!reply.ResponseJSON.Has("deck")) saveDeck();
        if (reply.ResponseJSON.Has("loadGameError")) return ShowRefusedLoad(reply.ResponseJSON);
        if (HasBoard(reply.ResponseJSON["game"])) return OnLoaded(reply);
        reply.ErrorCode = "NOGAME";
        reply.ErrorText = "The server sent no battle.";
        OnFailed(reply);
    };
    package->CallbackError = [this, records = engine::Ref(_records), saveDeck](VanePackage& reply) {
        saveDeck();
        if (records) OnFailed(reply);
    };
    package->CallbackUnknown = [this, records = engine::Ref(_records), editedDeck](VanePackage& lost) {
        if (records) engine::StartRoutineFor(_host, Find(lost.shared_from_this(), editedDeck));
    };
    VaneNetwork::Instance->SessionSend(package);
}

// After a lost answer the battle may have begun: looks for it among the player's battles, twice, since it may
// begin late. If the client requested the battle again, the player might pay for it twice.
engine::Routine BattleStart::Find(PackagePointer start, int32_t editedDeck) {
    const bool isRaid = start->QueryValues().Get("a") == "war";
    const int32_t before = Util::ToInt(start->QueryValues().Get("fromGameID"));
    for (const double pause : PausesToFind) {
        co_await engine::RealSeconds(pause);
        LoadPlayerAnew();
        const double latest = engine::Clock::UnscaledTime() + LongestLook;
        co_await engine::Until([this, latest] {
            return _records.InfoLoaded || !IsSignedIn() || engine::Clock::UnscaledTime() > latest;
        });
        if (!IsSignedIn()) co_return;  // the player has to sign in again
        const ServerCampaign* campaign = _records.ServerCampaign.Get();
        if (!_records.InfoLoaded || !campaign) break;
        const int32_t found = isRaid ? campaign->CurrentGameWarID() : campaign->CurrentGameID();
        if (found <= 0 || found == before) continue;
        Send(MakeLoad(found), editedDeck);
        co_return;
    }
    if (start->CallbackError) start->CallbackError(*start);
}

void BattleStart::OnLoaded(const VanePackage& package) {
    const engine::Json& reply = package.ResponseJSON;
    if (reply.Has("deck") && _records.ServerCampaign) {
        _records.ServerCampaign->DeckEdits.Forget(reply["deck"]["ID"].Int());
        _records.ServerCampaign->UpdateDeckFull(reply["deck"], &package, "ud");
    }
    const std::shared_ptr<ServerGame> game = ReadGameJSON(reply["game"]);
    if (reply.Has("rws")) game->UpdateRewardFromJSON(reply["rws"]);
    RunningBattle::Instance().LoadBattle(reply);
}

std::shared_ptr<ServerGame> BattleStart::ReadGameJSON(const engine::Json& node) {
    const int32_t id = node["ID"].Int();
    std::shared_ptr<ServerGame>& game = Games[id];
    if (!game) game = std::make_shared<ServerGame>();
    std::shared_ptr<ServerGame> kept = game;
    kept->UpdateFromJSON(node);
    return kept;
}

void BattleStart::OnFailed(const VanePackage& package) {
    // The server may have refused because this client's data are outdated.
    if (VaneNetwork::Instance->Status() == ServerStatus::connected) LoadPlayerAnew();
    GameLoadFailed.Raise(package.DisplayToUserError,
                         package.DisplayToUserError ? package.ErrorText
                                                    : "ER-" + package.ErrorCode + ": " + package.ErrorText);
}

void BattleStart::LoadPlayerAnew() {
    _records.InfoLoaded = false;
    _records.ReloadInfo();
}
