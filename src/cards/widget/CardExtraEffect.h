#pragma once
#include "cards/widget/MovementEnd.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/core/Pool.h"
#include "engine/sound/Sound.h"

#include <functional>
#include <memory>
#include <string_view>

class GUICard;
namespace engine {
class Animator;
}

// A flare that bursts over a card when it is awarded or bought, and then destroys itself. Each play calls
// both callbacks once, the middle one first, even if the card is gone by then.
class CardExtraEffect : public engine::Component, public engine::HearsPool {
  public:
    using Callback = std::function<void()>;

    engine::Ref<engine::Animator> Animator{};
    std::shared_ptr<engine::Sound> FlareUpAudio{}, FlareUpMinorAudio{};
    float FlareUpAudioDelay = 0, FlareUpMinorAudioDelay = 0;
    // `GlowCircle` shows on equipment, `GlowTextBox` on equipment and abilities.
    engine::Ref<engine::Object> GlowCircle{}, GlowTextBox{};

    // Returns the card's flare, or a new one. Call one of the functions below to play it.
    static CardExtraEffect* AddToCard(const engine::Object& source, GUICard& card);

    void PlayFlareUp(Callback middle = {}, Callback complete = {});
    void PlayFlareUp(float delay);  // `delay`: seconds of game time
    void PlayFlareUpMinor(Callback middle = {}, Callback complete = {});
    void PlayGoldFlare(Callback middle = {}, Callback complete = {});
    void PlayMist();  // does not change the callbacks

    void AnimationMiddle();  // called by the clips
    void AnimationDone();

    void OnCreated() override;
    void OnDisabled() override;
    void OnTakenBack() override;  // the card goes back to the pool: the flare is destroyed

  private:
    struct Callbacks {
        Callback Middle{}, Complete{};
        void ComeMiddle();
        void ComeAll();
    };
    void Play(std::string_view trigger, Callback middle, Callback complete);

    std::shared_ptr<Callbacks> _callbacks = std::make_shared<Callbacks>();
    MovementEnd _end{};
    int _plays = 0;
};
