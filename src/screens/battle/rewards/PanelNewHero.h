#pragma once
#include "engine/sound/Sound.h"
#include "screens/battle/rewards/RewardScreen.h"

#include <memory>

class ModelDisplay;
class ServerHero;
namespace engine {
class Label;
}

// A new hero of the player: first an announcement, then the hero himself.
class PanelNewHero : public RewardScreen {
  public:
    using Part = engine::Ref<engine::Object>;

    // ---- set in the layout ----
    Part AnchorPoint{};  // the hero stands here, over his name
    engine::Ref<engine::Label> TextHeroName{};
    Part PopupTemplate{};
    Part FirstEffect{}, RevealEffect{};  // 3D effects
    std::shared_ptr<engine::Sound> EffectSound{};
    float ModelScale = 1;
    float DelayIntroText = 0.3F, DelayEffect = 0.8F, DelayHero = 1.2F, DelayHide = 6.5F;  // seconds

  protected:
    bool ShouldShow() override;
    void DoShow() override;

  private:
    void DoShowIntro();
    void DoShowEffect();
    void DoShowHero();
    void DoComplete();
    // `forward`: the distance in front of the hero; a number below 0 is behind him.
    engine::Object* ShowEffect(const Part& effect, float forward, float up) const;

    std::shared_ptr<ServerHero> _newHero{};
    engine::Ref<ModelDisplay> _modelDisplay{};
};
