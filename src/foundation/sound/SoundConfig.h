/*
 * Holds the clips that screens and attacks share as fields of one component, which code reaches
 * through Instance. Single clips are played by the static functions, while attacks go through a
 * collection for each pair of weapon and body. The two enumerations choose that collection by
 * their numbers.
 */
#pragma once
#include "engine/core/Component.h"
#include "engine/data/EnumNames.h"
#include "foundation/sound/GUISoundEffect.h"

#include <memory>
#include <vector>

// The numbers matter: GetAttackSound subtracts 1 to get a table row, so NA must stay first and a
// new weapon needs a row and a wider range check there.
enum class AttackWeaponType { NA, Sword, Arrow, Hammer };
ENUM_NAMES(AttackWeaponType, NA, Sword, Arrow, Hammer)
enum class AttackTargetBodyType { MetalArmor, LeatherArmor, HumanBody, Insect, Bones, SoftBody };
ENUM_NAMES(AttackTargetBodyType, MetalArmor, LeatherArmor, HumanBody, Insect, Bones, SoftBody)

// Clips for the same sound: one is picked at random each time.
class SoundCollection : public engine::Component {
  public:
    std::vector<std::shared_ptr<engine::Sound>> Sounds{};
};

// The sounds that screens and attacks share.
class SoundConfig : public engine::Component {
  public:
    using Clip = std::shared_ptr<engine::Sound>;
    using Collection = engine::Ref<SoundCollection>;
    static engine::Ref<SoundConfig> Instance;

    // Unlike the clips below, this one has a volume of its own. PlayGUISound falls back to it.
    GUIBaseSoundEffect ButtonClick1{};
    Clip ButtonClick{}, ScreenSlide{}, CardClick{}, ConsumableClick{}, XPSound{}, LevelUpSound{},
        PayCoinsSound{}, ShopSelectCard{}, ShopBuyConsumable{}, ShopBuyCard{}, LootCoinsSound{},
        LootGemsSound{}, CounterDustUp{}, SkipGears{}, RevealCard{}, RevealCardLocked{}, SelectHero{},
        SelectEnemy{}, PlaceMoveMarker{}, PlaceAttackMarker{};
    Collection SwordOnMetalArmor{}, SwordOnLeatherArmor{}, SwordOnHumanBody{}, SwordOnInsect{},
        SwordOnBones{}, SwordOnSoftBody{};
    Collection ArrowOnMetalArmor{}, ArrowOnLeatherArmor{}, ArrowOnHumanBody{}, ArrowOnInsect{},
        ArrowOnBones{}, ArrowOnSoftBody{};
    Collection HammerOnMetalArmor{}, HammerOnLeatherArmor{}, HammerOnHumanBody{}, HammerOnInsect{},
        HammerOnBones{}, HammerOnSoftBody{};

    // An effect with its own clip plays even if the scene has no SoundConfig.
    static void PlayGUISound(const GUISoundEffect& effect);
    // Plays one of the clips above at the origin. Does nothing if the scene has no SoundConfig.
    static void Play(Clip SoundConfig::*clip, float volume = 1);
    // Returns nullptr for NA and for numbers outside the enumerations, so check the result.
    SoundCollection* GetAttackSound(AttackWeaponType weapon, AttackTargetBodyType body) const;
    void PlayAttackSound(AttackWeaponType weapon, AttackTargetBodyType body, float delay = 0) const;

    void OnCreated() override;
};
