#include "battle/figures/units/GameHero.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/animators/HeroAnimator.h"
#include "battle/figures/effects/GameUnitEffectManager.h"
#include "battle/figures/looks/BlinkEyes.h"
#include "battle/figures/looks/MeshVarianceGroup.h"
#include "battle/figures/looks/Variance.h"
#include "battle/figures/looks/WeaponMod.h"
#include "battle/figures/units/HeroHud.h"
#include "content/AssetBundleManager.h"
#include "engine/authored/Loader.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/scene/Collider.h"
#include "engine/scene/ParticlePlayer.h"
#include "engine/scene/SpriteRenderer.h"
#include "foundation/look/EffectConfig.h"
#include "foundation/records/HashFunction.h"
#include "foundation/text/Util.h"
#include "gui/elements/EnableInContext.h"
#include "net/session/VaneNetwork.h"
#include "state/cards/ServerCard.h"

#include <fmt/format.h>

#include <algorithm>

AUTHORED(GameHero, GameUnit, CustomHUDTemplate, HudCircleScale, RangeOrigin, RangeTarget, EffectsManager,
         Shadow, Weapons, RangeAttackEffect, IncludePortrait, PortraitFromHero, PortraitFromSprite);

namespace {

// The values until the hero's record has been read.
constexpr int32_t UnknownLife = 10000, UnknownStat = 100;
constexpr Stat Unknown[] = {Stat::Power,       Stat::PowerPerTurn,  Stat::Move,  Stat::Sprint,
                            Stat::ArmorMelee,  Stat::ArmorMissile,  Stat::Range, Stat::Reach,
                            Stat::DamageMelee, Stat::DamageMissile, Stat::Crit,  Stat::Evade,
                            Stat::PowerCost};
constexpr Stat UsedUp[] = {Stat::MovesLeft, Stat::AttacksLeft, Stat::AttacksPerTurn, Stat::PotionsLeftInTurn};

template <class Key>
std::string Print(const engine::OrderedMap<Key, int32_t>& values) {
    std::string text;
    for (const auto& [key, value] : values) text += fmt::format("\n  {}: {}", key, value);
    return text;
}

}  // namespace

// ---- the model --------------------------------------------------------------------------------------------

// Runs once: when the hero's record is read or when the component is created, whichever comes first.
void GameHero::DoAwake() {
    if (!_stats.empty()) return;
    for (const Stat stat : {Stat::Life, Stat::LifeMax}) _stats.Set(stat, UnknownLife);
    for (const Stat stat : Unknown) _stats.Set(stat, UnknownStat);
    for (const Stat stat : UsedUp) _stats.Set(stat, 0);
    _heroAnimator = Host().GetBelow<HeroAnimator>(engine::Parts::All);
    if (_heroAnimator) _heroAnimator->GameUnit = *this;
    if (EffectConfig::Instance) MakeEffectParts(*EffectConfig::Instance);
}

void GameHero::MakeEffectParts(const EffectConfig& effects) {
    engine::Object& anchor = GetAnchor();
    if (effects.PlayCardDefault) {
        engine::Object& glow = engine::Copy(*effects.PlayCardDefault, &anchor);
        glow.Transform().SetPosition(anchor.Transform().Position());
        PlayCardParticles = glow.GetBelow<engine::ParticlePlayer>(engine::Parts::All);
        for (auto* particles : glow.GetAllBelow<engine::ParticlePlayer>(engine::Parts::All))
            particles->PlaysAtOnce = false;
        if (PlayCardParticles) {
            PlayCardParticles->StopEmitting();
            PlayCardParticles->Clear();
        }
    }
    if (!EffectsManager && effects.DefaultEffectManager) {
        engine::Object& manager = engine::Copy(*effects.DefaultEffectManager, &anchor);
        manager.Transform().SetLocalPosition({0, 0, 0});
        manager.Transform().SetLocalRotation({1, 0, 0, 0});
        manager.Transform().SetLocalScale(1);
        EffectsManager = manager.Get<GameUnitEffectManager>();
    }
    if (EffectsManager) EffectsManager->Init(*this);
}

void GameHero::OnSelect() {
    UpdateHudColor(false);
    BattleBoard::Instance().SelectHero();
}

void GameHero::OnUnselect() { UpdateHudColor(false); }

void GameHero::RefreshColliders() {
    for (engine::Collider* collider : Host().GetAllBelow<engine::Collider>(engine::Parts::All))
        collider->SetOn(Life() > 0);
}

// Applies the server's choices first, then the random ones.
void GameHero::MakeMeshVariance(int32_t seed) {
    const XXHash hash = BattleHash(seed);
    MeshVarianceGroup::Options options;
    Util::ProcessCSVPairs(ModelOptions, [&](std::string_view group, std::string_view option) {
        options.insert_or_assign(std::string(group), std::string(option));
    });
    for (MeshVarianceGroup* group : Host().GetAllBelow<MeshVarianceGroup>()) group->Process(options, hash);
    Variance::SelectAll(Host(), hash);
    for (const WeaponMod* weapon : Host().GetAllBelow<WeaponMod>()) weapon->Process(*this);
}

engine::Object* GameHero::GetHeroTemplate(std::string_view model) {
    const auto* hero = AssetBundleManager::GetGameHero<GameHero>(model.substr(0, model.find(':')));
    if (hero) return &hero->Host();
    engine::LogWarning("HERO MODEL NOT FOUND: " + std::string(model));
    return &engine::Template("Heroes/default");
}

engine::Object* GameHero::MakeDisplayModel(const std::string& model) {
    engine::Object& object = engine::Copy(*GetHeroTemplate(model));
    if (auto* hero = object.Get<GameHero>()) hero->MakeIntoDisplayModel();
    return &object;
}

void GameHero::MakeIntoDisplayModel() {
    DisplayType = DisplayTypeOption::Display;
    for (BlinkEyes* eyes : Host().GetAllBelow<BlinkEyes>(engine::Parts::All)) eyes->SetOn(true);
    if (Shadow) engine::Destroy(Shadow->Host());
    EnableInContext::UpdateContext(Host(), ContextType::ModelDisplay);
    if (_hudCircle) engine::Destroy(_hudCircle->Host());
    if (_heroHud) engine::Destroy(_heroHud->Host());
    engine::Destroy(*this);
}

// ---- what the hero can do ---------------------------------------------------------------------------------

int32_t GameHero::GetStat(Stat stat) const { return _stats.Get(stat, -1); }
int32_t GameHero::GetBaseStat(Stat stat) const { return _statsBase.Get(stat, -1); }
int32_t GameHero::GetInitialStat(Stat stat) const { return _statsInitial.Get(stat, -1); }
char GameHero::ElementStatus(int32_t element) const { return _elements.Get(element, ' '); }
int32_t GameHero::Crit() const { return std::clamp(GetStat(Stat::Crit), 0, 20); }

int32_t GameHero::AttacksLeft() const {
    return HasEffect(HeroEffect::CannotAct) ? 0 : GetStat(Stat::AttacksLeft);
}
int32_t GameHero::MovesLeft() const { return HasEffect(HeroEffect::CannotMove) ? 0 : MovesOfTurn(); }
int32_t GameHero::MovesOfTurn() const {
    return HasEffect(HeroEffect::CannotAct) ? 0 : GetStat(Stat::MovesLeft);
}
int32_t GameHero::FullMoveLeft() const { return (CanMove() ? Move() : 0) + (CanSprint() ? Sprint() : 0); }

bool GameHero::IsAlly() const { return !IsNeutral() && UserID == VaneNetwork::GetUserID(); }
bool GameHero::IsEnemy() const { return !IsNeutral() && UserID != VaneNetwork::GetUserID(); }

bool GameHero::CanBeTargetedBy(const GameHero& hero, bool isAttack) const {
    if (Hidden || HasEffect(HeroEffect::CannotBeTarget)) return false;
    if (hero.UserID != UserID && HasEffect(HeroEffect::CannotBeTargetOther)) return false;
    return !isAttack || !HasEffect(HeroEffect::CannotBeAttacked);
}

int32_t GameHero::TakenOffNextBlow(Stat armor) const {
    int32_t taken = GetStat(armor);
    for (const auto& card : BattleBoard::Instance().CardsInPlay())
        if (card->InPlayTargetID == HeroID && !card->Exhausted)
            taken += Util::ToInt(card->GetMod("off").value_or("0"));
    return taken;
}

bool GameHero::IsTurnDone() const {
    if (Life() <= 0 || !IsPlayerCharacter) return true;
    return TargetsMelee.empty() && TargetsMissile.empty() && (MovesLeft() <= 1 || Move() < 1);
}

bool GameHero::NeedsPotion() const {
    return IsPlayerCharacter && Life() > 0 && Life() < LifeMax() / 3 &&
           GetStat(Stat::PotionsLeftInTurn) > 0 && !HasEffect(HeroEffect::CannotPlayCards) &&
           !HasEffect(HeroEffect::CannotBeHealed);
}

bool GameHero::PlayCardAllowed() const {
    return UserID == VaneNetwork::GetUserID() && !HasEffect(HeroEffect::CannotAct);
}

CardPlayer::State GameHero::ForCards() const {
    return {.IsAlly = IsAlly(),
            .PlayCardAllowed = PlayCardAllowed(),
            .CanAttack = CanAttack(),
            .CanMove = MovesOfTurn() == 2,  // ignores CannotMove: GUICard has its own message for that
            .CanSprint = MovesOfTurn() > 0,
            .Class = Class,
            .Life = Life(),
            .Power = Power(),
            .AttacksLeft = AttacksLeft(),
            .Range = Range()};
}

// ---- for developers ---------------------------------------------------------------------------------------

std::string GameHero::PrintStats() const { return Print(_stats); }
std::string GameHero::PrintEffects() const { return Print(_effects); }

std::string GameHero::PrintCards() const {
    std::string text;
    for (const auto& card : BattleBoard::Instance().CardsInPlay())
        if (card->InPlayTargetID == HeroID) text += "\n" + card->Name;
    return text;
}
