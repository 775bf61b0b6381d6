#include "battle/figures/units/GameHero.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/animators/HeroAnimator.h"
#include "battle/figures/effects/GameUnitEffectManager.h"
#include "content/AssetBundleManager.h"
#include "engine/authored/Loader.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/scene/ParticlePlayer.h"
#include "engine/scene/SpriteRenderer.h"
#include "net/session/VaneNetwork.h"
#include "state/cards/ServerCard.h"

#include <algorithm>

AUTHORED(GameHero, GameUnit, CustomHUDTemplate, HudCircleScale, RangeOrigin, RangeTarget, EffectsManager,
         Shadow, Weapons, RangeAttackEffect, IncludePortrait, PortraitFromHero, PortraitFromSprite);

// ---- the model --------------------------------------------------------------------------------------------

void GameHero::DoAwake() {
    _heroAnimator = Host().GetBelow<HeroAnimator>(engine::Parts::All);
    if (_heroAnimator) _heroAnimator->GameUnit = *this;
}

void GameHero::OnSelect() {
    UpdateHudColor(false);
    BattleBoard::Instance().SelectHero();
}

void GameHero::OnUnselect() { UpdateHudColor(false); }

void GameHero::RefreshColliders() {}

void GameHero::MakeMeshVariance(int32_t) {}

engine::Object* GameHero::GetHeroTemplate(std::string_view model) {
    const auto* hero = AssetBundleManager::GetGameHero<GameHero>(model.substr(0, model.find(':')));
    if (hero) return &hero->Host();
    engine::LogWarning("HERO MODEL NOT FOUND: " + std::string(model));
    return &engine::Template("Heroes/default");
}

engine::Object* GameHero::MakeDisplayModel(const std::string&) { return nullptr; }

void GameHero::MakeIntoDisplayModel() {}

// ---- what he can do ---------------------------------------------------------------------------------------

int32_t GameHero::GetStat(Stat stat) const { return _stats.Get(stat, -1); }
int32_t GameHero::GetBaseStat(Stat stat) const { return _statsBase.Get(stat, -1); }
int32_t GameHero::GetInitialStat(Stat stat) const { return _statsInitial.Get(stat, -1); }
char GameHero::ElementStatus(int32_t element) const { return _elements.Get(element, ' '); }
int32_t GameHero::Crit() const { return std::clamp(GetStat(Stat::Crit), 0, 20); }

int32_t GameHero::AttacksLeft() const {
    return HasEffect(HeroEffect::CannotAct) ? 0 : GetStat(Stat::AttacksLeft);
}
int32_t GameHero::MovesLeft() const {
    return HasEffect(HeroEffect::CannotAct) ? 0 : GetStat(Stat::MovesLeft);
}
int32_t GameHero::FullMoveLeft() const { return (CanMove() ? Move() : 0) + (CanSprint() ? Sprint() : 0); }

bool GameHero::IsAlly() const { return !IsNeutral() && UserID == VaneNetwork::GetUserID(); }
bool GameHero::IsEnemy() const { return !IsNeutral() && UserID != VaneNetwork::GetUserID(); }

bool GameHero::CanBeTargetedBy(const GameHero& hero, bool isAttack) const {
    if (HasEffect(HeroEffect::CannotBeTarget)) return false;
    if (hero.UserID != UserID && HasEffect(HeroEffect::CannotBeTargetOther)) return false;
    return !isAttack || !HasEffect(HeroEffect::CannotBeAttacked);
}

bool GameHero::IsTurnDone() const {
    if (Life() <= 0 || !IsPlayerCharacter) return true;
    return TargetsMelee.empty() && TargetsMissile.empty() && (MovesLeft() <= 1 || Move() < 1);
}

bool GameHero::PlayCardAllowed() const {
    return UserID == VaneNetwork::GetUserID() && !HasEffect(HeroEffect::CannotAct);
}

CardPlayer::State GameHero::ForCards() const {
    return {.IsAlly = IsAlly(),
            .PlayCardAllowed = PlayCardAllowed(),
            .CanAttack = CanAttack(),
            .CanMove = CanMove(),
            .CanSprint = CanSprint(),
            .Class = Class,
            .Life = Life(),
            .Power = Power(),
            .AttacksLeft = AttacksLeft()};
}

// ---- for developers ---------------------------------------------------------------------------------------

std::string GameHero::PrintStats() const { return {}; }
std::string GameHero::PrintEffects() const { return {}; }
std::string GameHero::PrintCards() const { return {}; }
