#pragma once
#include "engine/data/OrderedMap.h"
#include "foundation/records/JSONSerializable.h"
#include "foundation/time/Timer.h"
#include "state/cards/IHeroBaseInfo.h"

class ClanCard;
class ServerCard;

// A hero of this player or of another one.
class ServerHero : public IJSONSerializable, public IHeroBaseInfo {
  public:
    using Stats = engine::OrderedMap<Stat, int32_t>;

    ServerHero() = default;
    explicit ServerHero(const engine::Json& node) { UpdateFromJSON(node); }
    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;
    // The copy has values and an injury timer of its own; cards and `MaxLevelVersion` are shared.
    std::shared_ptr<ServerHero> Copy() const;
    // A copy with the statistics that the hero has when he wears these pieces.
    std::shared_ptr<ServerHero> Wearing(const RecordList<ServerCard>& pieces) const;

    int32_t ServerHeroID() const override { return HeroID; }
    int32_t GetStat(Stat stat) const override { return _stats.Get(stat, -1); }
    int32_t GetBaseStat(Stat stat) const override { return GetStat(stat); }
    int32_t GetInitialStat(Stat stat) const override { return _undressed.Get(stat, -1); }
    int32_t LifeMax() const override { return Life(); }
    int32_t Crit() const override { return 0; }
    int32_t Armor() const { return GetStat(Stat::Armor); }    // the higher of melee and missile
    int32_t Damage() const { return GetStat(Stat::Damage); }  // the higher of melee and missile
    float InjuryTime() const override;
    char ElementStatus(int32_t) const override { return ' '; }

    std::vector<std::string> GetLastLevelUpStats() const;  // "+12 Life"; none without a level-up
    std::string GenerateDamageString() const;              // "10-14"
    static int32_t GetLeastDamage(int32_t baseDamage, int32_t actualDamage, int32_t extraDamage);
    static std::string GenerateDamageString(int32_t baseDamage, int32_t actualDamage, int32_t extraDamage);
    static int32_t GemCostToHeal(float secondsLeft);

    int32_t HeroID = 0, UserID = 0;
    std::string NameShort{};
    bool Owned = false;
    std::string Model{};  // name of the figure; the name of its portrait begins with it
    RecordList<ServerCard> LevelSkills{};
    std::shared_ptr<ClanCard> ClanSupportCard{};  // other clan members can add it to their team
    std::optional<Stats> LastLevelUpStats{};      // how the last level changed the statistics
    int32_t LifeBase = 0, LifePerLevel = 0;
    std::shared_ptr<Timer> InjuryTimer = std::make_shared<Timer>();
    std::shared_ptr<ServerHero> MaxLevelVersion{};  // the same hero at the highest level, for previews

  private:
    void ReadLevelUp(const Stats& before);
    void ReadMaxLevel(std::string_view stats);

    Stats _stats{};
    Stats _undressed{};  // the statistics without equipment; set by `Wearing`
};
