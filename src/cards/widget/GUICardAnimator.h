#pragma once
#include "cards/widget/MovementEnd.h"
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/core/Pool.h"
#include "engine/data/EnumNames.h"
#include "engine/sound/Sound.h"

#include <functional>
#include <glm/vec2.hpp>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class GUICard;
namespace engine {
class Animator;
class CanvasGroup;
class Controller;
class Image;
class LayoutElement;
class LayoutGroup;
}  // namespace engine

// Plays the animations of a card. Each play calls `done` once: when the animation is over, or a frame after
// the card was switched off, pooled or destroyed. Only a newer play of the same card drops the call.
class GUICardAnimator : public engine::Component, public engine::HearsPool {
  public:
    using Callback = std::function<void(GUICardAnimator*)>;  // gets null if the card was destroyed or pooled
    using SoundPointer = std::shared_ptr<engine::Sound>;
    enum class AnimateLevel { None, NoFloat, All };

    // ---- set in the template ----
    engine::Ref<engine::Object> ParentTransform{};  // the widget's root: what moves and leaves a layout
    std::vector<SoundPointer> PlayCardSound{}, CastCardSound{};  // one sound of the list is played, at random
    SoundPointer CastCardShortSound{}, RevealCardSound{}, CardToHandSound{}, CardShatterSound{},
        CardShatter2Sound{}, CardPlaceSound{};
    engine::Ref<engine::Object> CardShatterEndEffect{}, CardShatterBlueEndEffect{}, CardPlaceEndEffect{};
    engine::Ref<engine::Image> CastGlow{};
    engine::Color CastGlowBaseGlow{};
    engine::Ref<engine::Object> FrontSide{};
    std::vector<engine::Ref<engine::Object>> ResetTransforms{};
    std::vector<engine::Ref<engine::CanvasGroup>> ResetCanvasGroups{};

    engine::Ref<engine::LayoutGroup> ParentListLayout{};  // the layout that a removed card leaves
    bool IsFaceUp = true;
    bool SoundEnabled = true;

    // ---- single movements ----
    void PlayPlayCard(Callback done = {});
    engine::Rect PlaceOfPlayed(engine::Rect atRest) const;  // where PlayPlayCard leaves the card
    void PlayCastCard(Callback done = {});
    void PlayCastCardShort(bool realCastSound = false, Callback done = {});
    void PlayPopIn(Callback done = {});
    void PlayPopOut(Callback done = {});
    void PlayFadeOut();  // if this interrupts an animation, that one calls back after the fade
    void PlaySlideFromRight(Callback done = {});
    void PlayPlace(float effectScale = 1, Callback done = {});
    void PlayShatter(Callback done = {}, bool blue = false);
    void PlayShatter2(Callback done = {});
    void PlayToHand(Callback done = {});

    // ---- the card's side, size and place ----
    void ShowFaceUp(bool faceUp);
    void FlipCard();
    void Enlarge(bool enlarge);
    void ToggleEnlarge();
    void MoveCardBy(glm::vec2 moveBy, float time);
    void AnimateRemoval();  // the other cards close the gap; then this one is pooled or destroyed
    void Reset();

    // ---- speeds; all but that of SetSpeed return to 1 when the card is switched on again ----
    void SetSpeed(float speed);
    void SetFaceupSpeed(float speed) { SetAnimParamFloat("SpeedFaceup", speed); }
    void SetPlaySpeed(float speed) { SetAnimParamFloat("SpeedPlay", speed); }
    void SetShatterSpeed(float speed) { SetAnimParamFloat("SpeedShatter", speed); }
    void SetToHandSpeed(float speed) { SetAnimParamFloat("SpeedToHand", speed); }
    // Does nothing while the card is switched off, or if the controller lacks the parameter.
    void SetAnimParamFloat(std::string_view name, float value);

    void Init();  // works once each time that the card is switched on
    void Init(std::shared_ptr<engine::Controller> controller);
    void FloatEnable(bool enable);
    void AdjustFloatSpeed(float speed);
    void SetAnimateLevel(AnimateLevel level);
    void Enable(bool enable);
    void Remove();  // destroys the animator: the card never moves again
    GUICard* ParentGUICard();

    // ---- called by clips and states ----
    void AnimationDoneByState();
    void AnimationDone() {}
    void RevealDone() { ShowFaceUp(true); }
    void TriggerShatterSound();
    void TriggerShatterSound2();
    void MakeCardShatterEndEffect();
    void MakeCardShatterBlueEndEffect();
    void MakeCardPlaceEndEffect();

    void OnCreated() override;
    void OnStarted() override { Init(); }
    void OnEnabled() override;
    void OnDisabled() override;
    void OnTakenBack() override;

  private:
    void Play(std::string_view trigger, Callback done);
    void ResetCastGlow();
    void PlayAtCamera(const SoundPointer& sound, float volume) const;
    void ShowEndEffect(engine::Object* source);
    bool ShowsFace() const;

    engine::Ref<engine::Animator> _animator{};
    engine::Ref<GUICard> _parentGUICard{};
    MovementEnd _end{};
    int _use = 0;                                   // counts how often the pool has taken the card back
    engine::Ref<engine::LayoutElement> _removed{};  // set while the card leaves its layout
    std::optional<float> _removedWidth{};  // the preferred width that `_removed` gets back in the pool
    bool _initialized = false, _floatEnabled = true;
    float _floatSpeed = 1, _effectScale = 1;
};
ENUM_NAMES(GUICardAnimator::AnimateLevel, None, NoFloat, All)
