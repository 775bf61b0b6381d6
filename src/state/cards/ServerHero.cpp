/*
 * Reads a hero from JSON and derives the copies and texts that show him in other conditions.
 * UpdateFromJSON splits one text of numbers into _stats, compares them with the previous ones
 * after a change of level, and builds MaxLevelVersion from a second such text. Wearing adds the
 * numbers of cards to a copy and keeps the bare ones in _undressed, from which
 * GenerateDamageString takes the base for its spread. Armor and Damage are derived from the melee
 * and missile values, so they must be computed again when those change.
 */
#include "state/cards/ServerHero.h"

#include "foundation/text/Util.h"
#include "foundation/text/UtilString.h"
#include "state/cards/ClanCard.h"
#include "state/codes/NamedValue.h"
#include "state/codes/ServerConst.h"
#include "state/rules/ServerRules.h"
#include "state/upward/Records.h"

#include <algorithm>
#include <array>

namespace {

constexpr int MaxLevel = 15, MaxRenown = 3;

// A fifth of the base damage, rounded down, but at least 1. A negative base means that none is
// known, as when GetInitialStat finds nothing in _undressed; the actual damage then takes its
// place: (-1, 12) gives 12 / 5 = 2.
int32_t GetSpread(int32_t baseDamage, int32_t actualDamage) {
    return std::max((baseDamage < 0 ? actualDamage : baseDamage) / 5, 1);
}

// "120|8|2|3|1|10|0|1|3|2". Missing numbers count as 0, and so do an invalid number and all after it.
struct HeroNumbers {
    explicit HeroNumbers(std::string_view text) {
        const auto parts = Util::Split(text, '|');
        const size_t count = std::min(parts.size(), Values.size());
        // Values is filled from the front, so a number that cannot be read ends the loop and
        // leaves the earlier ones in place. The warning about too few numbers is then skipped.
        const bool isWhole = engine::Guard("a hero's statistics", [&] {
            for (size_t i = 0; i < count; ++i) Values[i] = Util::ToInt(parts[i]);
        });
        if (isWhole && count < Values.size())
            engine::LogWarning("A hero has too few statistics: " + std::string(text));
    }
    std::array<int32_t, 10> Values{};
};

ServerHero::Stats ToStats(const HeroNumbers& numbers) {
    // The names bind by position, so their order must stay that of the text. The example above
    // gives melee armor 3 and missile armor 1, hence Armor 3, and damage 10 and 0, hence Damage
    // 10.
    const auto& [life, lifePerLevel, powerPerTurn, armorMelee, armorMissile, damageMelee, damageMissile,
                 range, move, sprint] = numbers.Values;
    return {
        {Stat::Life, life},
        {Stat::PowerPerTurn, powerPerTurn},
        {Stat::ArmorMelee, armorMelee},
        {Stat::ArmorMissile, armorMissile},
        {Stat::DamageMelee, damageMelee},
        {Stat::DamageMissile, damageMissile},
        {Stat::Range, range},
        {Stat::Move, move},
        {Stat::Sprint, sprint},
        {Stat::Armor, std::max(armorMelee, armorMissile)},
        {Stat::Damage, std::max(damageMelee, damageMissile)},
    };
}

// Reads a class that is given by name, by number, or by the letter that cards use.
HeroClass ReadClass(std::string_view text) {
    // When a single character is no class letter, it goes on to NamedValue, so that a number of
    // one digit can still be read.
    const HeroClass byLetter = text.size() == 1 ? ServerConst::ToHeroClass(text) : HeroClass::None;
    return byLetter == HeroClass::None ? NamedValue(text, HeroClass::None) : byLetter;
}

// A place beyond the end gives 0, so rules with a short or empty table cause no read out of range.
int32_t TierAt(const std::vector<int32_t>& tiers, size_t place) {
    return place < tiers.size() ? tiers[place] : 0;
}

}  // namespace

void ServerHero::UpdateFromJSON(const engine::Json& node, const JSONOptions&) {
    const int32_t levelBefore = Level;
    HeroID = node["ID"].Int();
    UserID = node["uID"].Int();
    Name = UtilString::WithLineBreaks(node["n"].View());
    NameShort = UtilString::WithLineBreaks(node["ns"].View());
    if (NameShort.empty()) NameShort = Name;
    Model = node["m"].TextOr("");
    InGamePortrait = Model + "_pts";
    Level = node["l"].Int();
    Renown = node["l2"].Int();
    XP = node["xp"].Int();
    RenownXP = node["xp2"].Int();
    Class = ReadClass(node["hc"].View());
    Injuries = node["i"].Int();
    // A record without a positive "it" stops the timer, so that an injury from an earlier record
    // does not go on running.
    if (const float seconds = node["it"].Float(); seconds > 0)
        InjuryTimer->StartTimer(-1, seconds);
    else
        InjuryTimer->StopTimer();

    const HeroNumbers numbers(node["stats"].View());
    LifeBase = numbers.Values[0];
    LifePerLevel = numbers.Values[1];
    // ReadLevelUp needs the old and the new statistics together, so the old ones are taken out in
    // the same step that stores the new ones.
    const Stats before = std::exchange(_stats, ToStats(numbers));
    // A previous level below 1 means that there is nothing to compare with. Otherwise any change
    // of level counts, a lower level too.
    if (levelBefore >= 1 && levelBefore != Level) ReadLevelUp(before);

    // Skills, support card and preview are replaced only if the record brings them; otherwise
    // those from an earlier record stay.
    if (node["lc"].Size() > 0) LevelSkills = JSONSerializable::ListFromJSON<ServerCard>(node["lc"]);
    if (!node["cc"].View().empty()) ClanSupportCard = std::make_shared<ClanCard>(UserID, *this, node["cc"]);
    // Comes last, because the preview starts as a copy of all the fields read above.
    if (node.Has("statsm")) ReadMaxLevel(node["statsm"].View());
}

// Starts from an empty map, so changes of an earlier level are not added up. Derived values are
// compared as well: melee damage from 10 to 12 with missile damage 0 stores +2 for both
// DamageMelee and Damage, and GetLastLevelUpStats lists only the latter.
void ServerHero::ReadLevelUp(const Stats& before) {
    LastLevelUpStats.emplace();
    for (const auto& [stat, value] : _stats)
        if (const int32_t change = value - before.Get(stat); change != 0) LastLevelUpStats->Set(stat, change);
}

void ServerHero::ReadMaxLevel(std::string_view stats) {
    const ServerRules* rules = Records::Rules();
    const std::shared_ptr<ServerHero> best = Copy();
    best->MaxLevelVersion = nullptr;  // else each new preview would keep the one before it alive
    best->_stats = ToStats(HeroNumbers(stats));
    best->Level = MaxLevel;
    // The two tables are counted differently: level 15 is at place 14, but renown 3 is at place 3.
    best->XP = rules ? TierAt(rules->LevelXPTiers, MaxLevel - 1) : 0;
    best->Renown = MaxRenown;
    best->RenownXP = rules ? TierAt(rules->RenownXPTiers, MaxRenown) : 0;
    MaxLevelVersion = best;
}

std::shared_ptr<ServerHero> ServerHero::Copy() const {
    auto copy = std::make_shared<ServerHero>(*this);
    // The member-wise copy above shares the timer, so without a new one, starting or stopping it
    // for one hero would act on the other.
    copy->InjuryTimer = std::make_shared<Timer>(*InjuryTimer);
    return copy;
}

// Adds the numbers of the pieces to a copy; this hero stays as he is. The present _stats become
// the copy's base, so call this on the undressed hero: on a dressed one, his earlier equipment
// would count as base. With melee damage 10 and a piece of "DamageMelee:4", the copy has 14 and
// its _undressed keeps 10. The list must hold no null.
std::shared_ptr<ServerHero> ServerHero::Wearing(const RecordList<ServerCard>& pieces) const {
    std::shared_ptr<ServerHero> dressed = Copy();
    dressed->_undressed = _stats;
    Stats& stats = dressed->_stats;
    for (const auto& piece : pieces) {
        const std::string numbers = piece->GetMod("st").value_or("");  // "DamageMelee:4,Move:-1"
        // One guard for each piece: a number that cannot be read ends only that piece. What it has
        // added so far stays, and the next pieces still count.
        engine::Guard("the numbers of card " + std::to_string(piece->CardID), [&] {
            for (const std::string_view number : Util::Split(numbers, ',')) {
                const size_t colon = number.find(':');
                if (colon == std::string_view::npos) continue;
                const Stat stat = engine::EnumFromText(number.substr(0, colon), Stat::Life);
                stats.Set(stat, stats.Get(stat) + Util::ToInt(number.substr(colon + 1)));
            }
        });
    }
    // Taken from the finished sums, since a piece may raise only the lower side: armor 3 and 1
    // with +1 missile gives 3 and 2, so Armor stays 3.
    stats.Set(Stat::Armor, std::max(stats.Get(Stat::ArmorMelee), stats.Get(Stat::ArmorMissile)));
    stats.Set(Stat::Damage, std::max(stats.Get(Stat::DamageMelee), stats.Get(Stat::DamageMissile)));
    // The recursion ends after one step, because ReadMaxLevel leaves the preview without a preview
    // of its own.
    if (MaxLevelVersion) dressed->MaxLevelVersion = MaxLevelVersion->Wearing(pieces);
    return dressed;
}

float ServerHero::InjuryTime() const { return InjuryTimer->IsStarted() ? InjuryTimer->Remaining() : -1; }

int32_t ServerHero::GemCostToHeal(float secondsLeft) {
    const ServerRules* rules = Records::Rules();
    return rules ? ServerRules::GemCostToSkip(secondsLeft, rules->SkipInjuryGemsPerHour) : 0;
}

std::vector<std::string> ServerHero::GetLastLevelUpStats() const {
    std::vector<std::string> lines;
    if (!LastLevelUpStats) return lines;
    for (const auto& [stat, change] : *LastLevelUpStats) {
        // Armor and Damage already show these values.
        if (stat == Stat::ArmorMelee || stat == Stat::ArmorMissile || stat == Stat::DamageMelee ||
            stat == Stat::DamageMissile)
            continue;
        lines.push_back(Util::ToModifier(change) + " " + engine::EnumName(stat));
    }
    return lines;
}

std::string ServerHero::GenerateDamageString() const {
    // One choice serves both the base and the actual value, so that the spread belongs to the same
    // kind of damage. Equal values count as missile.
    const Stat best = DamageMissile() >= DamageMelee() ? Stat::DamageMissile : Stat::DamageMelee;
    return GenerateDamageString(GetInitialStat(best), GetStat(best), 0);
}

int32_t ServerHero::GetLeastDamage(int32_t baseDamage, int32_t actualDamage, int32_t extraDamage) {
    return std::max(actualDamage + extraDamage - GetSpread(baseDamage, actualDamage), 1);
}

// Equipment and extra damage shift the range but do not widen it while the base is known: base 10,
// actual 14 and extra 0 have a spread of 2 and give "12-16". Both ends are at least 1, so base 0
// and actual 0 give just "1".
std::string ServerHero::GenerateDamageString(int32_t baseDamage, int32_t actualDamage, int32_t extraDamage) {
    const int32_t low = GetLeastDamage(baseDamage, actualDamage, extraDamage);
    const int32_t high = std::max(actualDamage + extraDamage + GetSpread(baseDamage, actualDamage), 1);
    return low == high ? std::to_string(low) : std::to_string(low) + "-" + std::to_string(high);
}
