/*
 * Shows and hides the parts of a unit's mark and colours them on request. SetHelps stores which
 * colour the ring has at rest, and SetGlow falls back to that colour whenever the glow ends. Each
 * linked part is tested before it is changed, so a mark without a shield or particles works too.
 */
#include "battle/figures/units/TileIcon.h"

#include "engine/authored/Registry.h"
#include "engine/core/Layers.h"
#include "engine/scene/Collider.h"
#include "engine/scene/SpriteRenderer.h"
#include "engine/ui/Label.h"
#include "foundation/look/GameConfig.h"

#include <utility>

AUTHORED(TileIcon, Component, IconSprite, ShieldImage, ArmorLabel, Particles, AgainstBlows, AgainstShots,
         ColorBase, ColorGlow, ColorHelp);

void TileIcon::OnCreated() {
    SetGlow(false);
    auto* touch = Host().Get<engine::SphereCollider>();
    const bool small =
        GameConfig::Instance && GameConfig::Instance->DeviceScreenSize == GameConfig::ScreenSize::Small;
    // Multiplies the present radius, so a second run would enlarge it again: 0.4 becomes 0.6, then
    // 0.9.
    if (touch && small) touch->Radius *= 1.5F;
}

void TileIcon::SetGlow(bool glow) {
    if (IconSprite) IconSprite->Color = glow ? ColorGlow : _helps ? ColorHelp : ColorBase;
}

void TileIcon::SetHelps(bool helps) {
    _helps = helps;
    // Applies the new resting colour at once, and thereby ends a glow.
    SetGlow(false);
}

void TileIcon::SetParticles(bool show) {
    if (Particles) Particles->SetActive(show);
}

void TileIcon::Lift(bool over) {
    if (std::exchange(_isLifted, over) == over) return;
    const int layer = *engine::Layers::Find(over ? "OverBoard" : "BoardGUI");
    // The collider for taps stays on its layer.
    for (engine::Object* part : Host().Children()) part->SetLayer(layer, true);
}

void TileIcon::ShowArmor(bool show) {
    if (ArmorLabel) ArmorLabel->Host().SetActive(show);
    if (ShieldImage) ShieldImage->Host().SetActive(show);
    // Hiding clears the sign as well, so after ShowArmor(true) it stays hidden until SetArmorKind
    // is called again.
    if (!show) SetArmorKind(ArmorKind::Any);
}

void TileIcon::SetArmorKind(ArmorKind kind) {
    if (AgainstBlows) AgainstBlows->SetActive(kind == ArmorKind::Blows);
    if (AgainstShots) AgainstShots->SetActive(kind == ArmorKind::Shots);
}

void TileIcon::SetArmor(int32_t value, engine::Color text, engine::Color back) {
    if (ArmorLabel) {
        ArmorLabel->SetText(std::to_string(value));
        ArmorLabel->SetColor(text);
    }
    if (ShieldImage) ShieldImage->Color = back;
}
