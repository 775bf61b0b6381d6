#include "play/HeroList.h"

#include "base/authored/Authored.h"
#include "battle/cards/CardList.h"
#include "play/Experience.h"
#include "state/Profile.h"

#include <algorithm>
#include <cctype>

namespace {

constexpr int SkillLevels[] = {5, 10, 15};  // levels at which a hero learns a skill

// "42|3|1": the hero's numbers at this level.
std::string NumbersAt(const Muster& muster, int hero, int level) {
    const int lifePerLevel = muster.MakeHero(hero, 2).Own.Life - muster.MakeHero(hero, 1).Own.Life;
    const Stats stats = muster.MakeHero(hero, level).Own;
    std::string numbers;
    for (const int number :
         {stats.Life, lifePerLevel, stats.PowerPerTurn, stats.ArmorMelee, stats.ArmorMissile,
          stats.DamageMelee, stats.DamageMissile, stats.Range, stats.Move, stats.Sprint})
        numbers += (numbers.empty() ? "" : "|") + std::to_string(number);
    return numbers;
}

}  // namespace

HeroList::HeroList(const std::filesystem::path& world, const CardList& cards)
    : _cards(cards), _authored(ReadAuthored(world / "heroes.json")), _muster({}, _authored) {}

const Json& HeroList::Find(int hero) const {
    static const Json None{};
    const Json::Items& all = _authored.AsItems();
    const auto found = std::ranges::find_if(all, [&](const Json& one) { return one["id"].Int() == hero; });
    return found == all.end() ? None : *found;
}

Json HeroList::Record(int userID, int hero, const HeroProgress& own, std::int64_t now) const {
    const Json& authored = Find(hero);
    if (authored.IsNull()) return {};
    Json skills = Json::List();
    for (const Json& skill : authored["skills"].AsItems()) skills.Add(_cards.Record(int(skill.Int())));
    return {{"ID", hero},
            {"uID", userID},
            {"n", authored["name"]},
            {"ns", authored["short"]},
            {"m", authored["model"]},
            {"hc", authored["class"]},
            {"l", own.Level},
            {"l2", own.Renown},
            {"xp", own.Experience},
            {"xp2", own.RenownExperience},
            {"i", own.WoundsAt(now)},
            {"it", std::max<std::int64_t>(own.RestedAt - now, 0)},
            {"stats", NumbersAt(_muster, hero, own.Level)},
            {"statsm", NumbersAt(_muster, hero, Experience::MostLevels)},
            {"lc", skills},
            {"cc", _cards.LentRecord(int(authored["lends"].Int()))}};
}

Json HeroList::RecordAtBest(int hero) const {
    constexpr int Endless = 1'000'000;
    return Record(0, hero,
                  {.Level = Experience::MostLevels,
                   .Experience = Endless,
                   .Renown = Experience::MostRenown,
                   .RenownExperience = Endless},
                  0);
}

Json HeroList::All(std::int64_t now) const {
    Json heroes = Json::List();
    for (const Json& hero : _authored.AsItems())
        heroes.Add(Record(0, int(hero["id"].Int()), {.Level = 1}, now));
    return heroes;
}

std::string HeroList::ClassOf(int hero) const {
    const std::string name = Find(hero)["class"].Text();
    return name.empty() ? "" : std::string(1, char(std::tolower(name[0])));
}

std::string HeroList::NameOf(int hero) const { return Find(hero)["name"].Text(); }

std::string HeroList::FigureOf(int hero) const { return Find(hero)["model"].Text(); }

int HeroList::LentCard(int hero) const { return int(Find(hero)["lends"].Int()); }

std::vector<int> HeroList::SkillsOf(int hero, int level) const {
    std::vector<int> skills;
    const Json& learned = Find(hero)["skills"];
    for (std::size_t i = 0; i < std::size(SkillLevels) && i < learned.Size() && level >= SkillLevels[i]; ++i)
        skills.push_back(int(learned.At(i).Int()));
    return skills;
}
