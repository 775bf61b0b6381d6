/*
 * Plays the clips that screens and attacks share, handing each one to AudioUtil. OnCreated hands
 * the component to BecomeInstance, and the static functions reach the scene's clips through
 * Instance, so they must cope with a scene that has none. Attack sounds take two steps:
 * GetAttackSound finds the collection for a weapon and a body, and PlayAttackSound picks one of
 * its clips at random.
 */
#include "foundation/sound/SoundConfig.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/text/Util.h"

AUTHORED_RECORD(GUIBaseSoundEffect, SoundClip, Volume);
AUTHORED(SoundCollection, Component, Sounds);
AUTHORED(SoundConfig, Component, ButtonClick1, ButtonClick, ScreenSlide, CardClick, ConsumableClick, XPSound,
         LevelUpSound, PayCoinsSound, ShopSelectCard, ShopBuyConsumable, ShopBuyCard, LootCoinsSound,
         LootGemsSound, CounterDustUp, SkipGears, RevealCard, RevealCardLocked, SelectHero, SelectEnemy,
         PlaceMoveMarker, PlaceAttackMarker, SwordOnMetalArmor, SwordOnLeatherArmor, SwordOnHumanBody,
         SwordOnInsect, SwordOnBones, SwordOnSoftBody, ArrowOnMetalArmor, ArrowOnLeatherArmor,
         ArrowOnHumanBody, ArrowOnInsect, ArrowOnBones, ArrowOnSoftBody, HammerOnMetalArmor,
         HammerOnLeatherArmor, HammerOnHumanBody, HammerOnInsect, HammerOnBones, HammerOnSoftBody);

engine::Ref<SoundConfig> SoundConfig::Instance;

void SoundConfig::OnCreated() { engine::BecomeInstance(*this); }

void SoundConfig::PlayGUISound(const GUISoundEffect& effect) {
    // A clip of the effect's own wins over the default. The shared click is used only if that clip
    // is missing and the effect asks for ButtonClick.
    const bool usesClick =
        !effect.SoundClip && effect.UseDefault == GUISoundEffect::DefaultSound::ButtonClick;
    // Clip and volume are read from the same record, so the shared click plays at the volume of
    // ButtonClick1 and not at that of the effect.
    const GUIBaseSoundEffect* played = &effect;
    if (usesClick && Instance) played = &Instance->ButtonClick1;
    if (played->SoundClip) AudioUtil::PlayClipAt(played->SoundClip, {0, 0, 0}, played->Volume);
}

// The pointer to member lets a caller name a clip without holding an instance, as in
// Play(&SoundConfig::CardClick).
void SoundConfig::Play(Clip SoundConfig::*clip, float volume) {
    if (Instance && (*Instance).*clip) AudioUtil::PlayClipAt((*Instance).*clip, {0, 0, 0}, volume);
}

SoundCollection* SoundConfig::GetAttackSound(AttackWeaponType weapon, AttackTargetBodyType body) const {
    using Row = Collection SoundConfig::*;
    using Self = SoundConfig;
    // Rows follow AttackWeaponType without NA, and columns follow AttackTargetBodyType. The order
    // must match both enumerations, as their numbers are the indices.
    static constexpr Row table[3][6] = {
        {&Self::SwordOnMetalArmor, &Self::SwordOnLeatherArmor, &Self::SwordOnHumanBody, &Self::SwordOnInsect,
         &Self::SwordOnBones, &Self::SwordOnSoftBody},
        {&Self::ArrowOnMetalArmor, &Self::ArrowOnLeatherArmor, &Self::ArrowOnHumanBody, &Self::ArrowOnInsect,
         &Self::ArrowOnBones, &Self::ArrowOnSoftBody},
        {&Self::HammerOnMetalArmor, &Self::HammerOnLeatherArmor, &Self::HammerOnHumanBody,
         &Self::HammerOnInsect, &Self::HammerOnBones, &Self::HammerOnSoftBody}};
    // NA gives row -1 and so nullptr. Arrow (2) on Bones (4) gives row 1, column 4: ArrowOnBones.
    const int row = static_cast<int>(weapon) - 1, column = static_cast<int>(body);
    if (row < 0 || row > 2 || column < 0 || column > 5) return nullptr;
    return (this->*table[row][column]).Get();
}

void SoundConfig::PlayAttackSound(AttackWeaponType weapon, AttackTargetBodyType body, float delay) const {
    const SoundCollection* sounds = GetAttackSound(weapon, body);
    // GetRandomItem returns an empty pointer for an empty list, so the list is checked before a
    // clip is picked.
    if (sounds && !sounds->Sounds.empty())
        AudioUtil::PlayClip2D(Util::GetRandomItem(sounds->Sounds), 1, delay);
}
