#pragma once
#include "battle/figures/animators/HeroAnimator.h"
#include "state/codes/HelpTrigger.h"

namespace engine {
class ParticlePlayer;
}

// A treasure chest: a player who kills it opens it. Screens open chests too, without what glows around them.
class ChestAnimator : public HeroAnimator {
  public:
    enum class OpenState { Closed, Opening, Open };

    // ---- set on each model ----
    engine::Ref<engine::Object> lid{}, lidOpen{}, lidClose{};  // the last two only show how it is turned
    float openSpeed = 5;                                       // the part of the way that is left, a second
    float openSparkDelay = 0;
    engine::Ref<engine::ParticlePlayer> GroundParticles{}, OpenParticles{}, OpenSparks{};
    Clips OpenSounds{};  // all at once
    engine::Ref<engine::Object> PopupTextTemplate{}, ImplodeEffectTemplate{};
    std::shared_ptr<engine::Sound> ImplodeSound{};
    float ImplodeSoundDelay = 0, ImplodeHideDelay = 0;

    void InitAsReward();
    void OpenAsReward(bool playSound);
    void Close();
    OpenState State() const { return _state; }

    void Die(Callback done, bool instant) override;
    void Destroy(bool instant, Callback done) override;

    void OnCreated() override;
    void OnStarted() override;
    void OnFrame() override;

  private:
    engine::Routine Open(float delay, Callback done);
    engine::Routine Implode(Callback done);
    void Vanish(const Callback& done);
    void PlaySounds() const;
    void ShowLooted(Callback read) const;
    void ExplainOpen() const;
    void ShowHelp(HelpTrigger help) const;

    OpenState _state = OpenState::Closed;
    bool _isReward = false;
};
ENUM_NAMES(ChestAnimator::OpenState, Closed, Opening, Open)
