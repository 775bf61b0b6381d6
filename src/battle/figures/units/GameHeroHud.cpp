#include "battle/board/BattleBoard.h"
#include "battle/figures/effects/GameUnitEffectManager.h"
#include "battle/figures/looks/HeroCircleColor.h"
#include "battle/figures/units/GameHero.h"
#include "battle/figures/units/HeroHud.h"
#include "battle/figures/units/TileIcon.h"
#include "engine/core/Log.h"
#include "engine/scene/SpriteRenderer.h"
#include "foundation/look/GameConfig.h"
#include "foundation/text/Util.h"
#include "state/cards/ServerCard.h"
#include "state/player/GameOptions.h"

#include <algorithm>
#include <utility>

// The ring below a hero, the numbers over him, and the crosshair.

namespace {

constexpr float CircleAbove = 0.05F, NumbersAbove = 0.2F, CircleATile = 1.6F;
constexpr int32_t LargeFrom = 2;  // width in tiles from which on a hero gets a larger crosshair
constexpr float LargeCrosshair = 1.2F, LargeCircle = 1.35F;
constexpr const char* IgnoresArmor = "pierce";  // the special rule of cards that ignore armor

// Null if the template is missing or lacks the component.
template <class T>
T* MakeAt(engine::Object& anchor, const engine::Ref<engine::Object>& source, float above) {
    if (!source || !source->Get<T>()) return nullptr;
    engine::Object& made = engine::Copy(*source, &anchor);
    made.Transform().SetPosition(anchor.Transform().Position() + glm::vec3(0, above, 0));
    return made.Get<T>();
}

}  // namespace

void GameHero::SetShowHUD(bool show) {
    if (_showHUD == show) return;
    _showHUD = show;
    UpdateHudColor(false);
}

void GameHero::RefreshStats() {
    if (_heroHud) _heroHud->UpdateStats();
    UpdateHudColor(false);
}

void GameHero::UpdateHudColor(bool) {
    if (GameConfig::Instance && GameOptions::Instance)
        engine::Guard("the look of a hero's ring", [&] { RefreshHud(*GameConfig::Instance); });
}

void GameHero::MakeHud(const GameConfig& look) {
    if (!_heroHud) {
        _heroHud = MakeAt<HeroHud>(GetAnchor(), CustomHUDTemplate ? CustomHUDTemplate : look.HeroHUDNumbers,
                                   NumbersAbove);
        if (_heroHud) {
            _heroHud->Init(*this);
            _heroHud->UpdateStats();
        }
    }
    if (!_hudCircle) {
        _hudCircle = MakeAt<engine::SpriteRenderer>(GetAnchor(), look.HeroHUDCircle, CircleAbove);
        if (_hudCircle) _hudCircle->Host().Transform().SetLocalAngles({90, 0, 0});
    }
}

void GameHero::RefreshHud(const GameConfig& look) {
    MakeHud(look);
    const bool isShown = _showHUD && (Life() > 0 || IsSelected());
    const bool hasNumbers = IsAlly() || (IsEnemy() && (IsSelected() || GameOptions::Instance->ShowEnemyHud));
    if (_heroHud) _heroHud->Host().SetActive(isShown && hasNumbers);
    if (!_hudCircle) return;
    _hudCircle->Host().SetActive(isShown);
    if (isShown) DrawCircle(look);
}

void GameHero::DrawCircle(const GameConfig& look) {
    engine::Color glow = IsAlly()    ? look.HudFriendlySelected
                         : IsEnemy() ? look.HudEnemySelected
                                     : look.HudNeutralSelected;
    engine::Color color = IsSelected() ? glow
                          : IsAlly()   ? look.HudFriendly
                          : IsEnemy()  ? look.HudEnemy
                                       : look.HudNeutral;
    if (EffectsManager)
        if (const auto* ongoing = EffectsManager->Host().GetBelow<HeroCircleColor>(engine::Parts::All))
            color = glow = ongoing->CircleColor;

    _hudCircle->Color = color;
    if (IsAlly()) _hudCircle->Sprite = AttacksLeft() == 0 ? look.CircleBroken : look.Circle;
    _hudCircle->Host().Transform().SetLocalScale(glm::vec3(Size().X, Size().Y, 1) * CircleATile *
                                                 HudCircleScale * (_acts ? LargeCircle : 1));
    engine::Object* glowing = _hudCircle->Host().Child(0);
    if (!glowing) return;
    glowing->SetActive(IsSelected() || _acts);
    if (auto* sprite = glowing->Get<engine::SpriteRenderer>())
        sprite->Color = (_acts ? color : glow).WithAlpha(1);
}

void GameHero::ShowActs(bool acts) {
    if (std::exchange(_acts, acts) != acts) UpdateHudColor(false);
}

void GameHero::LowerNumbers(bool isLow) {
    if (_heroHud) _heroHud->Lower(isLow);
}

// ---- the crosshair ----------------------------------------------------------------------------------------

void GameHero::ShowAimedAt(const GameHero* by) {
    if (!by && !_isAimedAt) return;  // the crosshair is the player's by now
    _isAimedAt = false;
    ShowCrosshair(by != nullptr);
    _isAimedAt = by != nullptr;
    if (!by || !Crosshair) return;
    Crosshair->SetHelps(by->IsEnemy() == IsEnemy());
    Crosshair->ShowArmor(false);
}

void GameHero::ShowCrosshair(bool show) {
    if (_isAimedAt && !show) return;
    _isAimedAt = false;
    const GameConfig* look = GameConfig::Instance.Get();
    if (show && look && !Crosshair) {
        Crosshair = MakeAt<TileIcon>(GetAnchor(), look->HeroHUDCrosshair, 0);
        if (Crosshair) Crosshair->Host().Transform().SetLocalScale(Size().X < LargeFrom ? 1 : LargeCrosshair);
    }
    if (Crosshair) {
        Crosshair->Host().SetActive(show);
        if (show) {
            // The crosshair's number must face the camera.
            Crosshair->Host().Transform().SetRotation({1, 0, 0, 0});
            Crosshair->Pos = Pos();
            const auto card = BattleBoard::Instance().CardBeingPlayed();
            Crosshair->SetParticles(card != nullptr);
            ShowAim(card.get());
        }
    }
    if (_heroHud) _heroHud->UpdateStats();
}

void GameHero::ShowAim(const ServerCard* card) {
    if (!Crosshair) return;
    const bool isHelp =
        card && (card->Target == ServerCard::TargetType::Ally || (card->ScopePos && !card->ScopeNeg));
    Crosshair->SetHelps(isHelp);
    const GameConfig* look = GameConfig::Instance.Get();
    if (const GameHero* attacker = SelectedHero(); look && attacker) ShowArmor(*look, *attacker, card);
    if (isHelp) Crosshair->ShowArmor(false);
}

// Shows the armor that counts against this attacker. The colour tells whether it is higher or lower than at
// the start.
void GameHero::ShowArmor(const GameConfig& look, const GameHero& attacker, const ServerCard* card) {
    const bool isVolley = card && card->Attack > ServerCard::AttackType::MeleeAll;
    const Stat armor = IsAdjacent(attacker) && !isVolley ? Stat::ArmorMelee : Stat::ArmorMissile;
    const bool pierces = card && card->GetMod(IgnoresArmor);
    const int32_t ignored = pierces ? std::max(GetStat(armor), 0) : 0;
    const int32_t value = TakenOffNextBlow(armor) - ignored, initial = pierces ? 0 : GetInitialStat(armor);
    const bool differs = GetStat(Stat::ArmorMelee) != GetStat(Stat::ArmorMissile);
    using Kind = TileIcon::ArmorKind;
    Crosshair->SetArmorKind(!differs ? Kind::Any : armor == Stat::ArmorMelee ? Kind::Blows : Kind::Shots);
    Crosshair->ShowArmor(value != 0 || initial != 0);  // a 0 alone would look like the damage of the attack
    Crosshair->SetArmor(
        value,
        Util::ReturnByDifference(value, initial, look.ColorStatDebuff, look.ColorStat, look.ColorStatBuff),
        Util::ReturnByDifference(value, initial, look.ColorStatDebuffBack, look.ColorStatBack,
                                 look.ColorStatBuffBack));
}
