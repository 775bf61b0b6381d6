/*
 * Builds a model over a widget and hangs a copied shadow below it, which becomes the button's
 * target graphic. Show removes the former figure first, so there is at most one at a time. If
 * there is no displayer, the figure stays empty and TweenBrightness does nothing.
 */
#include "screens/collection/HeroFigure.h"

#include "battle/figures/animators/HeroAnimator.h"
#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "gui/models/ModelDisplay.h"
#include "gui/models/ModelDisplayer.h"
#include "state/cards/ServerHero.h"

namespace {

constexpr glm::vec3 BehindTheModel{0, 0.94F, 5};
constexpr float TweenSeconds = 0.5F;

}  // namespace

void HeroFigure::Show(const ServerHero* hero, engine::Object& over, engine::Button& button,
                      const Look& look) {
    Remove();
    ModelDisplayer* displayer = ModelDisplayer::Instance.Get();
    if (!displayer) return;
    // Without a hero a display is still added, since the shadow needs its host as a parent.
    Model = hero ? displayer->AddHeroModel(hero->Model, over, look.Tag)
                 : displayer->AddModel(nullptr, over, look.Tag);
    Model->Host().Transform().SetLocalScale(look.Scale);
    if (auto* animator = Model->Host().GetBelow<HeroAnimator>(engine::Parts::All))
        animator->AnimIdleNonCombat(true);

    // Remove destroys only the model's host; the shadow sits below it.
    engine::Object& shadow = engine::Copy(*look.Shadow, &Model->Host());
    shadow.Transform().SetLocalPosition(BehindTheModel);
    Shadow = shadow.GetBelow<engine::Image>(engine::Parts::All);
    button.TargetGraphic = Shadow;
    button.ShowLook(true);
}

void HeroFigure::Remove() {
    if (Model) engine::Destroy(Model->Host());
    Model = {};
    Shadow = {};
}

void HeroFigure::TweenBrightness(float brightness) const {
    if (Model && Model->Model) Model->TweenBrightness(brightness, TweenSeconds);
}
