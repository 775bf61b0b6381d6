#pragma once
#include "engine/sound/Sound.h"
#include "screens/battle/rewards/RewardScreen.h"

#include <memory>

class ModelDisplay;
class ServerHero;
namespace engine {
class Label;
}

// A hero who joins the player: announced, then in person.
class PanelNewHero : public RewardScreen {
  public:
    using Part = engine::Ref<engine::Object>;

    // ---- set in the layout ----
    Part AnchorPoint{};  // the hero stands here, over his name
    engine::Ref<engine::Label> TextHeroName{};
    Part PopupTemplate{};
    Part FirstEffect{}, RevealEffect{};  // in space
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
    // In front of the hero, or behind him.
    engine::Object* ShowEffect(const Part& effect, float forward, float up) const;

    std::shared_ptr<ServerHero> _newHero{};
    engine::Ref<ModelDisplay> _modelDisplay{};
};
