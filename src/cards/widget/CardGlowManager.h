#pragma once
#include "cards/widget/CardGlow2.h"
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "engine/core/Pool.h"
#include "engine/data/EnumNames.h"

#include <memory>

namespace engine {
class Image;
class Material;
class Sprite;
}  // namespace engine

// The light around a card widget, for cards that can be played, are chosen, or were won.
class CardGlowManager : public engine::Component, public engine::HearsPool {
  public:
    enum class GlowColorOption { Blue, Gold, Red, RedWhite, Yellow, Death, Green };
    enum class GlowAnimationOption { Fast, Slow };
    using SpritePointer = std::shared_ptr<engine::Sprite>;
    using MaterialPointer = std::shared_ptr<engine::Material>;

    // ---- set in the template ----
    engine::Ref<engine::Image> GlowImage{};
    SpritePointer GlowBlue{}, GlowGold{}, GlowRed{}, GlowRedWhite{}, GlowYellow{}, GlowDeath{}, GlowGreen{};
    MaterialPointer MatFast{}, MatSlow{};                              // materials that pulse fast and slowly
    engine::Ref<engine::Image> CastGlowImage{}, CastGlowShadeImage{};  // shown around a card that is cast
    SpritePointer CastGlowBlue{}, CastGlowRedWhite{};
    MaterialPointer CastGlowBlueMaterial{}, CastGlowRedMaterial{};
    engine::Color CastGlowShadeColorBlue{}, CastGlowShadeColorRed{};
    float CastGlowDissolve = 0;                  // set by the card's animation clips; 1: the glow is gone
    engine::Ref<engine::Object> GlowTemplate{};  // has a CardGlow2
    engine::Color GlowColor{};                   // colour of the streaks

    void SetGlowStyle(GlowColorOption color, GlowAnimationOption anim, float opacity);
    void SetGlowOpacity(float opacity);
    void FadeGlow(float time, float endOpacity);
    void EnableGlow(bool enable);
    void EnableParticles(bool enable);  // shows or hides the streaks
    void SetCastGlowStyle(GlowColorOption color);
    void ShowCardCastGlimmer();  // leaves a glimmer where the card was cast, over the board's panel
    void AddGlowInstance(CardGlow2::Direction direction);

    void OnCreated() override;
    void OnFieldsWritten() override;
    void OnTakenBack() override;

  private:
    GlowColorOption _currentGlowColor = GlowColorOption::Blue;  // colour for the next cast
    float _castGlowDissolveLast = 0;
};
ENUM_NAMES(CardGlowManager::GlowColorOption, Blue, Gold, Red, RedWhite, Yellow, Death, Green)
ENUM_NAMES(CardGlowManager::GlowAnimationOption, Fast, Slow)
