#pragma once
#include "battle/figures/animators/HeroAnimator.h"
#include "state/codes/HelpTrigger.h"

namespace engine {
class ParticlePlayer;
}

// A treasure chest: it opens when it is broken. Screens open chests too, without the glow around them.
class ChestAnimator : public HeroAnimator {
  public:
    enum class OpenState { Closed, Opening, Open };

    // ---- set on each model ----
    // The last two give the lid's rotation when open and closed.
    engine::Ref<engine::Object> lid{}, lidOpen{}, lidClose{};
    // How fast the lid turns; it slows down towards the end.
    float openSpeed = 5;
    float openSparkDelay = 0;
    engine::Ref<engine::ParticlePlayer> GroundParticles{}, OpenParticles{}, OpenSparks{};
    Clips OpenSounds{};  // these all play at once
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
