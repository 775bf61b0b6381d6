#include "battle/scene/level/LevelTemplateModifierGauntWood.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"

AUTHORED(LevelTemplateModifierGauntWood, LevelTemplateModifierProgress, Animator, HeroPlaneAnchor,
         LandingDustTemplate, OnHeroLanding);

namespace {

constexpr float DustHeight = 0.5F;

}  // namespace

void LevelTemplateModifierGauntWood::OnRefreshAsAction(std::string_view value) {
    _heroContainer = LevelManager::Instance ? LevelManager::Instance->HeroContainer() : nullptr;
    if (Animator) Animator->SetInt("Stage", StageOf(value));
}

void LevelTemplateModifierGauntWood::OnFrame() {
    if (InProgress() && HeroPlaneAnchor && _heroContainer)
        _heroContainer->Transform().SetPosition(HeroPlaneAnchor->Transform().Position());
}

void LevelTemplateModifierGauntWood::OnHeroLanding() {
    if (!LandingDustTemplate || !LevelManager::Instance) return;
    for (const GameHero* hero : LevelManager::Instance->GetHeroes()) {
        glm::vec3 place = hero->Host().Transform().Position();
        place.y = Host().Transform().Position().y + DustHeight;
        engine::Object& dust = engine::Copy(*LandingDustTemplate, BattleBoard::Instance().EffectPlace());
        dust.Transform().SetPosition(place);
        dust.Transform().SetRotation({1, 0, 0, 0});
    }
}
