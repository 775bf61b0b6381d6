#include "battle/board/BattleExits.h"
#include "battle/figures/looks/MeshVariance.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/camera/LevelCamera.h"
#include "battle/scene/level/GameObstacle.h"
#include "battle/scene/level/LevelTemplate.h"
#include "battle/scene/level/ReadTile.h"
#include "battle/scene/tiles/PathFinding.h"
#include "cards/face/CardScreenGrabber.h"
#include "content/AssetBundleManager.h"
#include "engine/authored/Loader.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SceneLighting.h"
#include "foundation/records/HashFunction.h"
#include "foundation/sound/MusicManager.h"
#include "foundation/text/Util.h"
#include "gui/elements/UIFader.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "state/player/GameUserData.h"

#include <algorithm>

// Builds the board from the server's reply, a little in each frame.

namespace {

constexpr int32_t OffsetsAnObstacle = 100;  // makes two obstacles of the same model look different

// A model that the bundle lacks is replaced by one that ships with the client.
LevelTemplate* BoardModel(const std::string& name) {
    if (auto* model = AssetBundleManager::GetLevelTemplate<LevelTemplate>(name)) return model;
    engine::LogInfo("BOARD MODEL NOT FOUND: " + name);
    return engine::Template("Gameboards/Road").Get<LevelTemplate>();
}

GameObstacle* ObstacleModel(const std::string& name) {
    if (auto* model = AssetBundleManager::GetGameObstacle<GameObstacle>(name.empty() ? "empty" : name))
        return model;
    engine::LogInfo("OBSTACLE MODEL NOT FOUND: " + name);
    return engine::Template("Obstacles/default").Get<GameObstacle>();
}

std::vector<std::string> OptionNames(const engine::Json& game) {
    const std::string_view names = game["to"].View();
    if (names.empty()) return {};
    const auto parts = Util::Split(names, ',');
    return {parts.begin(), parts.end()};
}

void JoinAmbience(const engine::Object& object) {
    if (MusicManager::Instance) MusicManager::Instance->AddToAmbienceGroup(object);
}

}  // namespace

void LevelManager::Init(const engine::Json& reply) {
    // Switches the lighting off: the board would come back with the light of the last battle.
    if (auto* lighting = Host().Get<engine::SceneLighting>()) lighting->SetOn(false);
    Host().SetActive(true);
    ++_load;
    _loading.Stop();
    _readyForPlay = false;
    Clear();
    PathFinding = nullptr;
    _loading = engine::StartRoutineFor(*this, DoInit(reply));
}

engine::Routine LevelManager::DoInit(engine::Json reply) {
    const engine::Json game = reply["game"], user = reply["user"];
    // A replay of the last turns begins with "game", the state before them; "user" has the state after them.
    const bool isReplay = reply.Has("actions");
    const auto source = [&](const char* key) { return !isReplay && user.Has(key) ? user[key] : game[key]; };
    _levelOptions = game["lo"];
    co_await engine::NextFrame();

    BeginBattle(game);
    engine::Ref<LevelTemplate> model = BoardModel(game["tn"].TextOr(""));
    co_await engine::NextFrame();

    MeasureBoard(*model, game);
    co_await engine::NextFrame();

    SetCameraBounds();
    MusicName = game["lm"].TextOr("");
    if (game.Has("lmv")) MusicVolume = game["lmv"].Int();
    GameBoard = engine::Copy(model->Host(), &Host()).Get<LevelTemplate>();
    co_await engine::NextFrame();

    JoinAmbience(GameBoard->Host());
    co_await engine::NextFrame();

    GameBoard->SetDisplayedOptions(OptionNames(game));
    GameBoard->HideTilesOutside(LevelBounds);
    std::vector<engine::Ref<GameObstacle>> obstacles;
    if (game.Has("os")) {
        const XXHash looks(_gameID);
        MeshVariance::ForgetOnePerLevel();
        int32_t index = 0;
        for (const engine::Json& record : game["os"].Elements()) {
            engine::Guard("an obstacle", [&] {
                if (GameObstacle* placed = PutObstacle(record, index, looks)) obstacles.emplace_back(placed);
            });
            ++index;
            co_await engine::NextFrame();
        }
        MeshVariance::FinalizeOnePerLevel(looks);
    }
    RefreshObjects(game["obs"], true);
    PathFinding = std::make_unique<::PathFinding>(LevelBounds, SizeX, SizeY, obstacles, _gameUnitsMap);
    co_await engine::NextFrame();

    for (const auto& [key, value] : game["lmd"].Members()) {
        engine::LogInfo("LEVEL MOD " + std::string(key));
        GameBoard->SetLevelModifierInitial(key, value.View());
    }
    co_await engine::NextFrame();

    if (const engine::Json users = source("us")) _game->UpdateUsersFromJSON(users);
    co_await engine::NextFrame();

    Table.ReadCardsInHand(user["cs"]);
    Table.ReadCardsInPlay(user.Has("cp") ? user["cp"] : game["cp"]);
    co_await engine::NextFrame();

    // Draws the faces of the cards in play, two in a frame.
    const Cards faces = CardsInPlay();
    for (size_t i = 0; i < faces.size(); ++i) {
        if (CardScreenGrabber::Instance) CardScreenGrabber::Instance->GetCardSprite(*faces[i]);
        if (i % 2 == 0) co_await engine::NextFrame();
    }

    for (const engine::Json& record : source("hs").Elements()) {
        engine::Guard("a hero", [&] { AddGameHero(record); });
        co_await engine::NextFrame();
    }
    RefreshGameUnitMap();
    PlaceCamera(game);
    EndLoad(reply);
}

void LevelManager::BeginBattle(const engine::Json& game) {
    Table.Clear();
    _gameID = game["ID"].Int();
    _game = Quillvane::GameManager::Instance ? Quillvane::GameManager::Instance->Battles.Games.Get(_gameID)
                                             : nullptr;
    if (!_game) _game = std::make_shared<ServerGame>(game);
    _game->GameStateChanged.Add(this, &LevelManager::GameStateChangedHandler);
    if (_game->Type == GameType::Campaign && _game->AreaID > 0 && GameUserData::Instance)
        GameUserData::Instance->SetLastPlayedAreaID(_game->AreaID);
    Log.Restore(*_game);
}

void LevelManager::MeasureBoard(const LevelTemplate& model, const engine::Json& game) {
    SizeX = model.SizeX;
    SizeY = model.SizeY;
    LevelBounds = BoundingBox(game["b"]);
    if (TileManager) TileManager->Init(LevelBounds, SizeX, SizeY, _gameUnitsMap, _obstacles);
}

void LevelManager::SetCameraBounds() {
    if (!CameraTarget) return;
    const glm::vec2 size = LevelBounds.GetSize();
    const glm::vec3 middle(size.x - SizeX + 2 * LevelBounds.MinX, 0, size.y - SizeY + 2 * LevelBounds.MinY);
    std::shared_ptr<engine::Sprite> scenery;
    if (_levelOptions.Has("scenery"))
        scenery = AssetBundleManager::GetImage("Scenery/" + _levelOptions["scenery"].TextOr(""));
    CameraTarget->SetCameraZone(Host().Transform().Position() + middle, size, _levelOptions.Has("freeCam"),
                                std::move(scenery));
}

GameObstacle* LevelManager::PutObstacle(const engine::Json& record, int32_t index, const XXHash& looks) {
    const std::string name(GameObstacle::ModelOf(record.View()));
    engine::Object& object = engine::Copy(ObstacleModel(name)->Host(), _obstacleContainer.Get());
    auto& obstacle = *object.Get<GameObstacle>();
    if (!obstacle.Init(record)) {
        engine::LogWarning("OBSTACLE DAMAGED: " + std::string(record.View()));
        engine::Destroy(object);
        return nullptr;
    }
    JoinAmbience(object);
    for (const Coordinate& tile : obstacle.Positions) _obstacles.Set(tile, obstacle);
    object.Transform().SetPosition(TilePosition(obstacle.Pos));
    obstacle.AdjustPosition();
    for (Variance* variance : object.GetAllBelow<Variance>()) {
        variance->Offset += index * OffsetsAnObstacle;
        variance->Select(looks);
    }
    return &obstacle;
}

void LevelManager::PlaceCamera(const engine::Json& game) {
    const std::string_view tile = game["cam"].View();
    View.Begin(Coordinate::IsCoordinate(tile) ? ReadTile(tile) : std::nullopt);
}

void LevelManager::EndLoad(const engine::Json& reply) {
    _isLevelLoaded = true;
    if (_game->Status == GameStatus::Completed) {
        engine::LogInfo("SHOW SUMAMRY SCREEN");
        SetAnimationEnabled(false);
        RefreshGUI();
        BattleExits::Instance().ShowSummary({}, {});
        return;
    }
    GameBoard->SetLevelLighting();
    Queue.SetMissed(reply);
    if (!Queue.IsReplaying()) InitDone();
    BattleExits::Instance().LevelLoaded();
}

void LevelManager::InitDone() {
    ComputePathfinding();
    Table.RefreshHeroCards();
}
