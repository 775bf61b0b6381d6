/*
 * Switches between stage objects, showing the one whose number matches. RefreshAsInit does so
 * directly; RefreshAsAction stores the callback and the next stage, moves the camera and leaves
 * the rest to the clips. Finish is the short way, for when no animator is ready, another change
 * arrives or the part is disabled. Both ways end in LevelProgressAnimationDone.
 */
#include "battle/scene/level/LevelTemplateModifierProgress.h"

#include "battle/board/BattleStory.h"
#include "battle/scene/LevelManager.h"
#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/sound/Sound.h"
#include "foundation/sound/AudioUtil.h"

#include <charconv>
#include <utility>

AUTHORED(LevelTemplateModifierProgress, LevelTemplateModifier, LevelStages, SoundClips, CameraTarget,
         ObstaclesHide, ObstaclesShow, BlackScreenOn, BlackScreenOff, ShowLevelStage0, ShowLevelStage1,
         ShowLevelStage2, ShowLevelStage3, PlaySound0, PlaySound1, PlaySound2, PlaySound3,
         LevelProgressAnimationDone);

void LevelTemplateModifierProgress::OnCreated() {
    if (LevelManager::Instance) ShowStage(0);
}

// Text without a readable number leaves the 0 in place, so it means the first stage; "2b" gives 2.
int32_t LevelTemplateModifierProgress::StageOf(std::string_view value) {
    int32_t stage = 0;
    std::from_chars(value.data(), value.data() + value.size(), stage);
    return stage;
}

void LevelTemplateModifierProgress::RefreshAsInit(std::string_view value) { ShowStage(StageOf(value)); }

const engine::Animator* LevelTemplateModifierProgress::Player() const {
    return Host().GetBelow<engine::Animator>();
}

void LevelTemplateModifierProgress::RefreshAsAction(std::string_view value, Done done) {
    _callback = nullptr;  // this change takes the place of the one before it
    // Must run before _nextStage is overwritten, as it ends a running change on that change's own
    // stage.
    Finish();
    _callback = std::move(done);
    _nextStage = StageOf(value);
    _inProgress = true;
    const BoardView& view = BoardView::Instance();
    view.ForceFar(true);
    if (CameraTarget) view.GoTo(BoardView::Reason::Story, CameraTarget->Transform().Position(), {}, 1, true);
    OnRefreshAsAction(value);
    const engine::Animator* player = Player();
    if (!player || !player->IsReady()) Finish();
}

// Restores what a clip that was cut off may have left behind, such as hidden obstacles or a black
// screen. Does nothing between changes.
void LevelTemplateModifierProgress::Finish() {
    if (!_inProgress) return;
    ShowStage(_nextStage);
    ShowObstacles(true);
    if (_isBlack) BlackScreenOff();
    LevelProgressAnimationDone();
}

void LevelTemplateModifierProgress::OnDisabled() { Finish(); }

void LevelTemplateModifierProgress::LevelProgressAnimationDone() {
    _inProgress = false;
    BoardView::Instance().ForceFar(false);
    OnLevelProgressAnimationDone();
    // The callback is emptied before it runs, so it may start a new change here, and a repeated
    // event does not report twice.
    if (const Done done = std::exchange(_callback, nullptr)) done(*this);
}

// A number outside the list hides all stages: with 3 entries, stage 3 matches none.
void LevelTemplateModifierProgress::ShowStage(int32_t stage) {
    for (size_t i = 0; i < LevelStages.size(); ++i)
        if (LevelStages[i]) LevelStages[i]->SetActive(static_cast<int32_t>(i) == stage);
}

void LevelTemplateModifierProgress::PlaySound(size_t clip) const {
    AudioUtil::PlayClip2D(clip < SoundClips.size() ? SoundClips[clip] : nullptr, 1);
}

void LevelTemplateModifierProgress::ShowObstacles(bool show) {
    engine::Object* obstacles =
        LevelManager::Instance ? LevelManager::Instance->ObstacleContainer() : nullptr;
    if (obstacles) obstacles->SetActive(show);
}

void LevelTemplateModifierProgress::BlackScreenOn() {
    _isBlack = true;
    BattleStory::Instance().ShowBlack(-1, "", {});
}

void LevelTemplateModifierProgress::BlackScreenOff() {
    _isBlack = false;
    BattleStory::Instance().HideBlack();
}
