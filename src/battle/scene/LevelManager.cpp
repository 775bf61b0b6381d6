#include "battle/scene/LevelManager.h"

#include "battle/figures/units/GameHero.h"
#include "battle/scene/camera/LevelCamera.h"
#include "battle/scene/tiles/PathFinding.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "foundation/sound/AudioUtil.h"
#include "net/package/VanePackage.h"

AUTHORED(LevelManager, Component, CameraTarget);

engine::Ref<LevelManager> LevelManager::Instance;

LevelManager::LevelManager() = default;
LevelManager::~LevelManager() = default;

void LevelManager::OnCreated() {
    if (!engine::BecomeInstance(*this)) return;
    TileManager = Host().GetBelow<::TileManager>(engine::Parts::All);
    BattleBoard::Use(this);
    RunningBattle::Use(this);
    CardTable::Use(this);
    VanePackage::CurrentGame = [] { return Instance ? Instance->GameID() : 0; };
    AudioUtil::BattleBoard = [] { return Instance ? &Instance->Host() : nullptr; };
}

void LevelManager::OnDestroyed() {
    BattleBoard::Forget(*this);
    RunningBattle::Forget(*this);
    CardTable::Forget(*this);
}

void LevelManager::OnFrame() {
    CountToLoading();
    CheckExpiry();
    CountToHeroTalk();
}

void LevelManager::Clear() {}

void LevelManager::ShowAndStart() {}

void LevelManager::RefreshGUI(GameState) {}

void LevelManager::Pause(bool pause) { _paused = pause; }

void LevelManager::GameStateChangedHandler(GameState) { RefreshGUI(); }

void LevelManager::LeaveGame(Callback next) {
    OnLeaveGame.Raise();
    Clear();
    _isLevelLoaded = false;
    Host().SetActive(false);
    if (next) next();
}

void LevelManager::SetShowHUD(bool show) {
    for (GameHero* hero : GetHeroes()) hero->SetShowHUD(show);
}

void LevelManager::SetAnimationEnabled(bool enabled) {
    for (GameHero* hero : GetHeroes()) hero->SetAnimationEnabled(enabled);
}

bool LevelManager::CameraAutoMove() const {
    return !_game || _game->State != GameState::Story || !_game->HasOption("fixedCam");
}

void LevelManager::CountToHeroTalk() {}

void LevelManager::HeroTalk() {}
