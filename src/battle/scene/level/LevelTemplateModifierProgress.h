#pragma once
#include "battle/scene/level/LevelTemplateModifier.h"
#include "engine/core/Object.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace engine {
class Animator;
class Sound;
}  // namespace engine

// A part that goes from stage to stage, each an object of its own. An animation leads from one to the next:
// events on its clips call the operations below, the last of them LevelProgressAnimationDone. Without a
// working animator, or if the part is switched off, the new stage shows at once.
class LevelTemplateModifierProgress : public LevelTemplateModifier {
  public:
    std::vector<engine::Ref<engine::Object>> LevelStages{};
    std::vector<std::shared_ptr<engine::Sound>> SoundClips{};
    engine::Ref<engine::Object> CameraTarget{};  // what the camera shows during a change, or none

    void RefreshAsInit(std::string_view value) override;
    void RefreshAsAction(std::string_view value, Done done) override;
    bool InProgress() const { return _inProgress; }

    // ---- called by clips ----
    void ObstaclesHide() { ShowObstacles(false); }
    void ObstaclesShow() { ShowObstacles(true); }
    void BlackScreenOn();
    void BlackScreenOff();
    void ShowLevelStage0() { ShowStage(0); }
    void ShowLevelStage1() { ShowStage(1); }
    void ShowLevelStage2() { ShowStage(2); }
    void ShowLevelStage3() { ShowStage(3); }
    void PlaySound0() { PlaySound(0); }
    void PlaySound1() { PlaySound(1); }
    void PlaySound2() { PlaySound(2); }
    void PlaySound3() { PlaySound(3); }
    void LevelProgressAnimationDone();

    void OnCreated() override;
    void OnDisabled() override;

  protected:
    static int32_t StageOf(std::string_view value);
    virtual const engine::Animator* Player() const;  // plays the change; none if there is no animation
    virtual void OnRefreshAsAction(std::string_view /*value*/) {}
    virtual void OnLevelProgressAnimationDone() {}

  private:
    void ShowStage(int32_t stage);
    void PlaySound(size_t clip) const;
    static void ShowObstacles(bool show);
    void Finish();  // shows the new stage without an animation

    Done _callback{};
    int32_t _nextStage = 0;
    bool _inProgress = false, _isBlack = false;
};
