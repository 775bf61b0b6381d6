/*
 * Controls two separate glows of a card: the one around it, through GlowImage, and the one shown
 * when it is cast. SetGlowStyle and FadeGlow change the first, and AddGlowInstance adds streaks as
 * children. SetCastGlowStyle chooses sprite and material of the second, OnFieldsWritten carries
 * the animated CastGlowDissolve into that material, and ShowCardCastGlimmer picks its effect by
 * the colour chosen last. OnCreated and OnTakenBack set the starting look.
 */
#include "cards/widget/CardGlowManager.h"

#include "cards/CardTable.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/core/Tween.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Image.h"
#include "foundation/look/CardConfig.h"
#include "gui/resolution/ResolutionScaler.h"

AUTHORED(CardGlowManager, Component, GlowImage, GlowBlue, GlowGold, GlowRed, GlowRedWhite, GlowYellow,
         GlowDeath, GlowGreen, MatFast, MatSlow, CastGlowImage, CastGlowShadeImage, CastGlowBlue,
         CastGlowRedWhite, CastGlowBlueMaterial, CastGlowRedMaterial, CastGlowShadeColorBlue,
         CastGlowShadeColorRed, CastGlowDissolve, GlowTemplate, GlowColor);

// ---- the glow around the card ----

void CardGlowManager::SetGlowStyle(GlowColorOption color, GlowAnimationOption anim, float opacity) {
    if (!GlowImage) return;
    // The colour's number is the index, so the order here must match GlowColorOption. A colour
    // beyond the table keeps the present sprite, just as an animation other than Fast or Slow
    // keeps the material.
    const SpritePointer* sprites[] = {&GlowBlue,   &GlowGold,  &GlowRed,  &GlowRedWhite,
                                      &GlowYellow, &GlowDeath, &GlowGreen};
    if (const auto n = static_cast<size_t>(color); n < std::size(sprites)) GlowImage->SetSprite(*sprites[n]);
    if (anim == GlowAnimationOption::Fast) GlowImage->SetMaterial(MatFast);
    if (anim == GlowAnimationOption::Slow) GlowImage->SetMaterial(MatSlow);
    SetGlowOpacity(opacity);
}
void CardGlowManager::SetGlowOpacity(float opacity) {
    if (GlowImage) GlowImage->SetAlpha(opacity);
}
void CardGlowManager::FadeGlow(float time, float endOpacity) {
    if (!GlowImage) return;
    // The fade starts from the present opacity, so it doesn't jump if an earlier one was cut
    // short.
    engine::Tweens::Value(*this, "glow", GlowImage->Alpha(), endOpacity, time,
                          [this](float alpha) { SetGlowOpacity(alpha); }, {.Curve = engine::Ease::CubicIn});
}
void CardGlowManager::EnableGlow(bool enable) {
    if (GlowImage) GlowImage->Host().SetActive(enable);
}
// Switches this component's own object, and with it the streaks below it, whereas EnableGlow
// switches the object of GlowImage.
void CardGlowManager::EnableParticles(bool enable) { Host().SetActive(enable); }

void CardGlowManager::AddGlowInstance(CardGlow2::Direction direction) {
    if (!GlowTemplate) return;
    engine::Object& copy = engine::Copy(*GlowTemplate, &Host());
    auto* streak = copy.Get<CardGlow2>();
    engine::Check(streak, "There is no streak on " + GlowTemplate->Name());
    streak->MoveDirection = direction;
    // Init reads MoveDirection to place the streak, so the direction has to be set first.
    streak->Init();
    // Init has already set the opacity from the streak's curve; only the colour is replaced.
    if (auto* image = copy.Get<engine::Image>()) image->SetColor(GlowColor.WithAlpha(image->Alpha()));
}

// ---- the glow of a card that is cast ----

void CardGlowManager::SetCastGlowStyle(GlowColorOption color) {
    // Stored even for colours that change nothing below, since ShowCardCastGlimmer reads it: any
    // colour but Blue gets the red glimmer there.
    _currentGlowColor = color;
    const bool red = color == GlowColorOption::RedWhite;
    if (!red && color != GlowColorOption::Blue) return;
    if (CastGlowImage) {
        CastGlowImage->SetSprite(red ? CastGlowRedWhite : CastGlowBlue);
        CastGlowImage->SetMaterial(red ? CastGlowRedMaterial : CastGlowBlueMaterial);
        // The new material doesn't have this card's level yet. Zero as the last value makes the
        // call below write a CastGlowDissolve of 0.4 again, while one of 0 leaves the shared
        // material in place.
        _castGlowDissolveLast = 0;
        OnFieldsWritten();
    }
    if (CastGlowShadeImage)
        CastGlowShadeImage->SetColor(red ? CastGlowShadeColorRed : CastGlowShadeColorBlue);
}

// Called when a clip has changed CastGlowDissolve. Cards share a material until they dissolve.
void CardGlowManager::OnFieldsWritten() {
    if (CastGlowDissolve == _castGlowDissolveLast || !CastGlowImage || !CastGlowImage->Material()) return;
    // Writing the level into a shared material would dissolve the other cards that use it. The
    // owner's number marks the copy, so a card makes it once and then keeps writing to it.
    if (CastGlowImage->Material()->Owner != Number()) {
        const MaterialPointer own = CastGlowImage->Material()->Copied();
        own->Owner = Number();
        CastGlowImage->SetMaterial(own);
    }
    CastGlowImage->Material()->Set("_Level", CastGlowDissolve);
    CastGlowImage->MarkDirty();
    _castGlowDissolveLast = CastGlowDissolve;
}

void CardGlowManager::ShowCardCastGlimmer() {
    const CardConfig* config = CardConfig::Instance.Get();
    engine::Object* place = CardTable::Instance().GlimmerPlace();
    if (!config || !place) return;
    const auto& source = _currentGlowColor == GlowColorOption::Blue ? config->CastCardAfterGlimmerBlue
                                                                    : config->CastCardAfterGlimmerRed;
    if (!source) return;
    // A pooled object is preferred; without a pool, or if it gives none, the source is copied.
    engine::Object* spawned = engine::Pool::Instance() ? engine::Pool::Instance()->Spawn(*source) : nullptr;
    engine::Object& glimmer = spawned ? *spawned : engine::CopyAt(*source, {0, 0, 0});
    glimmer.SetParent(place, engine::Keep::Local);
    const auto* scaler = Host().GetAbove<ResolutionScaler>();
    // These values are relative to the new parent, so they follow SetParent. Without a card above,
    // the glimmer stays at this place.
    glimmer.Transform().SetLocalPosition({0, 0, 0});
    glimmer.Transform().SetLocalScale(scaler ? scaler->ScaleFromSmall() : 1);
    const auto* card = Host().GetAbove<GUICard>();
    if (!card || !card->Content) return;
    // An animation may have moved the card's content away from the widget.
    glimmer.Transform().SetPosition(card->Content->Transform().Position());
    glimmer.Transform().SetLocalRotation(card->Content->Transform().LocalRotation());
}

// ---- start and end ----

// Set here and not in OnStarted: lists keep this component switched off, but cast their cards, too.
void CardGlowManager::OnCreated() { SetCastGlowStyle(GlowColorOption::Blue); }
// The next user of the widget must not inherit its look, so the cast glow turns blue again and the
// outer glow gold, fast and fully opaque.
void CardGlowManager::OnTakenBack() {
    SetCastGlowStyle(GlowColorOption::Blue);
    if (!GlowImage) return;
    GlowImage->SetSprite(GlowGold);
    GlowImage->SetMaterial(MatFast);
    SetGlowOpacity(1);
}
