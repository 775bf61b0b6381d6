#include "cards/widget/CardGlowManager.h"

#include "engine/authored/Registry.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Image.h"

AUTHORED(CardGlowManager, Component, GlowImage, GlowBlue, GlowGold, GlowRed, GlowRedWhite, GlowYellow,
         GlowDeath, GlowGreen, MatFast, MatSlow, CastGlowImage, CastGlowShadeImage, CastGlowBlue,
         CastGlowRedWhite, CastGlowBlueMaterial, CastGlowRedMaterial, CastGlowShadeColorBlue,
         CastGlowShadeColorRed, CastGlowDissolve, GlowTemplate, GlowColor);

void CardGlowManager::SetGlowStyle(GlowColorOption, GlowAnimationOption, float opacity) {
    SetGlowOpacity(opacity);
}
void CardGlowManager::SetGlowOpacity(float opacity) {
    if (GlowImage) GlowImage->SetAlpha(opacity);
}
void CardGlowManager::FadeGlow(float, float endOpacity) { SetGlowOpacity(endOpacity); }
void CardGlowManager::EnableGlow(bool enable) {
    if (GlowImage) GlowImage->Host().SetActive(enable);
}
void CardGlowManager::EnableParticles(bool enable) { Host().SetActive(enable); }
void CardGlowManager::SetCastGlowStyle(GlowColorOption) {}
void CardGlowManager::ShowCardCastGlimmer() {}
void CardGlowManager::AddGlowInstance(CardGlow2::Direction) {}
void CardGlowManager::OnLateFrame() {}
void CardGlowManager::OnTakenBack() {}
