#pragma once
#include "state/codes/CardCodes.h"

#include <cstdint>
#include <set>
#include <string>

// What screens show of a hero, in the collection and in battle alike.
class IHeroBaseInfo {
  public:
    virtual ~IHeroBaseInfo() = default;

    virtual int32_t ServerHeroID() const = 0;
    // The next three return -1 if the hero has no such value.
    virtual int32_t GetStat(Stat stat) const = 0;         // the current value
    virtual int32_t GetBaseStat(Stat stat) const = 0;     // the value without temporary changes
    virtual int32_t GetInitialStat(Stat stat) const = 0;  // in a battle: at its start; else without equipment
    virtual float InjuryTime() const = 0;  // seconds until the injury ends; below 0 without an injury
    virtual char ElementStatus(int32_t element) const = 0;  // i immune, p resists, w weak, or a space

    virtual int32_t LifeMax() const { return GetStat(Stat::LifeMax); }
    virtual int32_t Crit() const { return GetStat(Stat::Crit); }  // 0 to 20: each point is a chance of 5 %
    virtual int32_t AttacksLeft() const { return GetStat(Stat::AttacksLeft); }
    int32_t Life() const { return GetStat(Stat::Life); }
    int32_t Power() const { return GetStat(Stat::Power); }
    int32_t ArmorMelee() const { return GetStat(Stat::ArmorMelee); }
    int32_t ArmorMissile() const { return GetStat(Stat::ArmorMissile); }
    int32_t DamageMelee() const { return GetStat(Stat::DamageMelee); }
    int32_t DamageMissile() const { return GetStat(Stat::DamageMissile); }
    int32_t Range() const { return GetStat(Stat::Range); }
    int32_t Move() const { return GetStat(Stat::Move); }
    int32_t Sprint() const { return GetStat(Stat::Sprint); }

    std::string Name{};
    std::string Portrait{};
    std::string InGamePortrait{};  // name of the picture
    HeroClass Class = HeroClass::None;
    int32_t Level = 0, Renown = 0;
    int32_t XP = 0, RenownXP = 0;
    std::string Race{};
    std::set<std::string, std::less<>> Types{};
    bool StarBoss = false;  // the hero is a rare boss
    int32_t Injuries = 0;
};
