#include "battle/scene/LevelManager.h"

#include "battle/board/BattleExits.h"
#include "battle/board/BattlePanel.h"
#include "battle/board/ClientAction.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/camera/LevelCamera.h"
#include "battle/scene/level/Extents.h"
#include "battle/scene/level/LevelTemplate.h"
#include "battle/scene/tiles/PathFinding.h"
#include "content/AssetBundleManager.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Completions.h"
#include "engine/core/OneOnly.h"
#include "foundation/look/GameConfig.h"
#include "foundation/scene/GizmoUtil.h"
#include "foundation/sound/AudioUtil.h"
#include "gui/counters/InfoBarCampaign.h"
#include "net/package/VanePackage.h"
#include "state/hub/GameManager.h"
#include "state/quests/ServerQuests.h"

AUTHORED(LevelManager, Component, CameraTarget);

engine::Ref<LevelManager> LevelManager::Instance;

LevelManager::LevelManager() = default;
LevelManager::~LevelManager() = default;

void LevelManager::OnCreated() {
    if (!engine::BecomeInstance(*this)) return;
    TileManager = Host().GetBelow<::TileManager>(engine::Parts::All);
    BattleBoard::Use(this);
    RunningBattle::Use(this);
    LostMoves::Use(&Link);
    CardTable::Use(&Table);
    BattleAbove::Use(this);
}

void LevelManager::OnEnabled() {
    if (!_heroContainer) Clear();
}

void LevelManager::OnDestroyed() {
    BattleBoard::Forget(*this);
    BattleAbove::Forget(*this);
    RunningBattle::Forget(*this);
    LostMoves::Forget(Link);
    CardTable::Forget(Table);
}

void LevelManager::OnFrame() {
    Link.Count();
    if (_hasStarted) Link.CheckExpiry();
    _woundedTalk.Count(*this);
    if (!_isLevelLoaded) return;  // the loading screen hides the board
    View.SeeThroughObstacles();
    View.LiftHiddenMarks();
    View.UncoverFaces();
    if (GizmoUtil::IsShown) ShowExtents(*this);
}

// ---- from one battle to the next --------------------------------------------------------------------------

void LevelManager::Clear() {
    if (_game) _game->GameStateChanged.Remove(this);
    ForgetBattle();
    for (engine::Object* child : Host().Children()) engine::Destroy(*child);
    _obstacleContainer = MakeContainer("Obstacle Container");
    _objectContainer = MakeContainer("Object Container");
    _heroContainer = MakeContainer("Hero Container");
    Queue.SetUp(Host());
    _effectContainer = MakeContainer("Effect Container");
}

engine::Object& LevelManager::MakeContainer(const char* name) {
    return engine::Object::Create(name, &Host());
}

void LevelManager::ForgetBattle() {
    CancelCalls();
    Queue.Forget();
    Link.Forget();
    _isLevelLoaded = _hasStarted = false;
    _woundedTalk.Forget();
    View.Forget();
    // The battle may have been left while it carried out an order.
    if (ServerQuests* quests = Quillvane::GameManager::Quests()) quests->HoldCompletetionPopups = false;

    // Clears the selection while the units still exist: they remove their own marks.
    GameUnit::ClearSelection();
    if (Choice.IsPlayingCard()) Choice.PutCardsAway();
    HideTiles();
    _heroes.Clear();
    _gameUnits.clear();
    _gameUnitsMap.Clear();
    _obstacles.Clear();
    Log.Clear();
}

void LevelManager::ShowAndStart() {
    if (!_isLevelLoaded) return;  // the battle was left before it showed
    _hasStarted = true;
    RefreshGUI();
    if (Queue.IsReplaying()) return Queue.ReplayTurns([this] { InitDone(); });
    if (!Queue.HasCurrentActions()) return BecomeReady();
    View.ShowCompany(BoardView::Reason::BattleBegins);
    Queue.PerformCurrentActions([this] { ClientActionsPerformed(); });
}

void LevelManager::LeaveGame(Callback next) {
    OnLeaveGame.Raise();
    engine::Clock::SetSpeed(1);
    engine::Clock::SetPause(1);
    _paused = false;
    BattleExits::Instance().ReadyLand();
    ++_load;
    _loading.Stop();
    Clear();
    Host().SetActive(false);
    // Frees unused content in the next frame, when the destroyed objects are gone, unless another battle
    // loads by then.
    engine::Completions::Post(Link.InThisBattle([] { AssetBundleManager::ForgetUnused(); }));
    if (next)
        next();
    else
        BattlePanel::Instance().GoBack();
}

// ---- what the screen around the board shows ---------------------------------------------------------------

void LevelManager::RefreshGUI(GameState force) {
    BattlePanel& panel = BattlePanel::Instance();
    if (_paused) return panel.ShowInterfaces({.Play = false, .Tutorial = false});
    const GameState state = force != GameState::NA || !_game ? force : _game->State;
    const bool combat = state == GameState::Combat, story = state == GameState::Story;
    panel.ShowInterfaces({.Play = combat || story,
                          .GameMode = !story,
                          .Tutorial = combat,
                          .Dream = _levelOptions.Has("dreamOverlay")});
    if (CameraTarget) CameraTarget->ShowGUI(combat);
    ShowCurrencyFor(story ? Queue.Current() : nullptr);
    if (!story) panel.ShowSkip(false);
}

bool LevelManager::ShowsCurrency() const {
    return Queue.Current() && Queue.Current()->ShowCampaignCurrency();
}

// Leaves the currency bar alone once the board is off: then the screen that shows the rewards uses it.
void LevelManager::ShowCurrencyFor(const ClientAction* action) {
    if (!InfoBarCampaign::Instance || !Host().IsActive()) return;
    if (action && action->ShowCampaignCurrency())
        InfoBarCampaign::Instance->Show();
    else
        InfoBarCampaign::Instance->Hide();
}

void LevelManager::GameStateChangedHandler(GameState) {
    RefreshGUI();
    if (_game->State == GameState::Combat && GameConfig::Instance)
        AudioUtil::PlayClipAt(GameConfig::Instance->CombatStinger, glm::vec3(0), 1);
}

void LevelManager::Pause(bool pause) {
    if (_paused == pause) return;
    _paused = pause;
    engine::Clock::SetPause(pause ? 0 : 1);
    SetAnimationEnabled(!pause);
    RefreshGUI();
}

void LevelManager::SetShowHUD(bool show) {
    for (GameHero* hero : GetHeroes()) hero->SetShowHUD(show);
}

void LevelManager::SetAnimationEnabled(bool enabled) {
    for (GameHero* hero : GetHeroes()) hero->SetAnimationEnabled(enabled);
}
