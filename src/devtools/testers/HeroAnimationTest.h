#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <functional>
#include <glm/vec3.hpp>
#include <vector>

class GameHero;
class HeroAnimator;

// Plays the movements of the hero below this object, one at a time.
class HeroAnimationTest : public engine::Component {
  public:
    std::vector<engine::Ref<engine::Object>> MoveDestinations{};  // the hero goes to one after another
    engine::Ref<engine::Object> AttackTarget{};
    engine::Ref<engine::Object> HitEffect{};  // optional

    void PlayRun();
    void PlayTeleport();
    void PlayAttackMeelee();
    void PlayTakeHit();
    void PlayDie();
    void PlayStand();
    void PlayWin();
    void PlayLose();

    void OnCreated() override;

  private:
    using Callback = std::function<void()>;

    // Does nothing while another movement is played.
    void Play(const std::function<void(HeroAnimator&, const Callback& done)>& movement);
    glm::vec3 NextDestination();
    void FaceCamera() const;
    void DoAttackHit() const;
    void AnimationDone();

    engine::Ref<GameHero> _hero{};
    size_t _currentMoveDest = 0;
    bool _busy = false;
};
