#include "play/Campaign.h"

#include "base/Call.h"
#include "base/authored/Authored.h"
#include "battle/Reward.h"
#include "battle/told/Occasion.h"
#include "people/ClanQuest.h"
#include "people/Support.h"
#include "war/Keeps.h"
#include "war/Standing.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>
#include <string_view>

namespace {

constexpr std::size_t PiecesWorn = 3;
constexpr int NameChangeGems = 100, WinsForRating = 5;

constexpr int MostLevels = 15, MostRenown = 3, Endless = 1'000'000;
constexpr int SkillLevels[] = {5, 10, 15};  // levels at which a hero learns a skill

constexpr int FirstLevel = 1;

HeroProgress Master() {
    return {.Level = MostLevels, .Experience = Endless, .Renown = MostRenown, .RenownExperience = Endless};
}

std::string Join(const Json& list, char between) {
    std::string text;
    for (const Json& item : list.AsItems())
        text += (text.empty() ? "" : std::string(1, between)) + item.Text();
    return text;
}

const Json* FindByID(const Json& list, int id) {
    const auto& items = list.AsItems();
    const auto found = std::ranges::find_if(items, [id](const Json& item) { return item["id"].Int() == id; });
    return found == items.end() ? nullptr : &*found;
}

}  // namespace

Campaign::Campaign(const std::filesystem::path& world, const CardList& cards, const Keeps& keeps)
    : _cards(cards),
      _keeps(keeps),
      _start(ReadAuthored(world / "start.json")),
      _heroes(ReadAuthored(world / "heroes.json")),
      _areas(ReadAuthored(world / "areas.json")),
      _gifts(ReadAuthored(world / "gifts.json")),
      _tips(ReadAuthored(world / "tips.json")),
      _muster({}, _heroes) {}

Profile Campaign::NewPlayer(int userID) const {
    Profile profile;
    profile.UserID = userID;
    profile.Gold = int(_start["gold"].Int());
    profile.Gems = int(_start["gems"].Int());
    profile.WarTokens = int(_start["war"].Int());
    for (const auto& [card, number] : _start["cards"].AsMembers())
        if (_cards.Find(std::stoi(card))) profile.Cards[std::stoi(card)].Number = int(number.Int());
    for (const Json& hero : _start["heroes"].AsItems()) profile.Heroes[int(hero.Int())].Level = FirstLevel;
    for (const Json& deck : _start["decks"].AsItems()) {
        PlayerDeck& own = profile.Decks[int(profile.Decks.size()) + 1] = PlayerDeck(deck);
        own.IsValid = true;
    }
    profile.Notes.Keep = KeepRecord(_start["keep"]);
    return profile;
}

// ---- sections ---------------------------------------------------------------------------------------------

Json Campaign::Full(const Profile& profile, std::int64_t now) const {
    Json section = Around(profile, now);
    Profile own = profile;
    own.ChangedHeroes.clear();
    own.ChangedAreas.clear();
    for (const auto& [id, copies] : profile.Cards) own.ChangedCards.insert(id);
    for (const auto& [id, deck] : profile.Decks) own.ChangedDecks.insert(id);
    for (const auto& [id, gift] : profile.Gifts) own.ChangedGifts.insert(id);
    section.Merge(Changes(own, now));
    return section;
}

Json Campaign::Around(const Profile& profile, std::int64_t now) const {
    Profile all = profile;
    for (auto* own : {&all.ChangedCards, &all.ChangedDecks, &all.ChangedGifts}) own->clear();
    for (const auto& [id, hero] : profile.Heroes) all.ChangedHeroes.insert(id);
    for (const Json& area : _areas.AsItems()) all.ChangedAreas.insert(int(area["id"].Int()));
    all.HasNewKeep = true;
    return Changes(all, now);
}

Json Campaign::Changes(const Profile& profile, std::int64_t now) const {
    Json section = Scalars(profile, now);
    const auto add = [&section](const char* key, const std::set<int>& ids, auto&& print) {
        if (ids.empty()) return;
        section[key] = Json::List();
        for (const int id : ids) section[key].Add(print(id));
    };
    add("heroes", profile.ChangedHeroes,
        [&](int id) { return Hero(profile.UserID, id, profile.Heroes.at(id), now); });
    add("cards", profile.ChangedCards, [&](int id) { return _cards.Record(id, profile.Cards.at(id)); });
    add("decks", profile.ChangedDecks, [&](int id) { return Deck(profile, id); });
    add("rewards", profile.ChangedGifts, [&](int id) { return Gift(profile, id, now); });
    if (profile.ChangedAreas.empty()) return section;
    section["areas"] = Json::List();
    const std::set<int> open = OpenAreas(profile);
    for (const Json& authored : _areas.AsItems())
        if (const int id = int(authored["id"].Int()); open.contains(id) && profile.ChangedAreas.contains(id))
            section["areas"].Add(Area(profile, id, now));
    return section;
}

int Campaign::LentHero(const Profile& profile) {
    const int chosen = profile.Notes.Lent.Hero;
    if (profile.Heroes.contains(chosen) || profile.Heroes.empty()) return chosen;
    return profile.Heroes.begin()->first;
}

std::vector<int> Campaign::AreasToExplore() const {
    std::vector<int> areas;
    for (const Json& area : _areas.AsItems())
        if (const int id = int(area["id"].Int()); area["levels"].Int() > 0 && id != ClanArea())
            areas.push_back(id);
    return areas;
}

std::int64_t Campaign::CompletedAreas(const Profile& profile) const {
    return std::ranges::count_if(AreasToExplore(), [&profile](int area) {
        const auto own = profile.Areas.find(area);
        return own != profile.Areas.end() && own->second.IsDone;
    });
}

int Campaign::Explored(const Profile& profile) const {
    const auto areas = std::int64_t(AreasToExplore().size());
    return int(CompletedAreas(profile) * 100 / std::max<std::int64_t>(areas, 1));
}

Json Campaign::Scalars(const Profile& profile, std::int64_t now) const {
    const int current = CurrentArea(profile);
    const Occasion battle = Occasion::Of(profile.Battle);
    const bool isRaid = battle.Defender > 0;
    Json section{{"gold", profile.Gold},
                 {"gold2", profile.Gems},
                 {"goldwar", profile.WarTokens},
                 {"started", int(profile.Notes.Battles > 0)},
                 {"prg", CompletedAreas(profile)},
                 {"clanHeroID", LentHero(profile)},
                 {"clanHeroXP", Support::RenownOf(profile)},
                 {"gameID", isRaid ? 0 : battle.Battle},
                 {"wGameID", isRaid ? battle.Battle : 0},
                 {"areaID", current},
                 {"areaOrder", current == 0 ? 0 : OrderOf(current)},
                 {"dps", profile.Notes.DeckPages},
                 {"ds", DecksOf(profile)},
                 {"pr", int(profile.Notes.IsPremium)},
                 {"ncg", GemsOfNewName(profile)},
                 {"tr",
                  {{"clan", ClanQuest::Attacks.Section(profile, now)},
                   {"war", Standing::Raids.Section(profile, now)},
                   {"warr", Standing::Refills(profile, now)}}}};
    section.Merge(Standing::Section(profile, now));
    section.Merge(_keeps.Section(profile, now));
    for (const auto& [kind, left] : profile.Notes.Packs)
        for (const auto& [rarity, packs] : left) section["ps"][kind][rarity] = packs;
    if (profile.Notes.Wins >= WinsForRating && profile.Notes.Rating < 0) section["rate"] = 1;
    // Seconds until the battle's time is up; -1 when it is over: its rewards wait without a limit.
    const bool isDecided = profile.Battle["scene"]["outcome"].Int() != 0;
    if (battle.ExpiresAt > 0)
        section["gxt"] = Json::List({Json::List(
            {battle.Battle, isDecided ? -1 : std::max<std::int64_t>(battle.ExpiresAt - now, 0)})});
    return section;
}

Json Campaign::Hero(int userID, int id, const HeroProgress& own, std::int64_t now) const {
    const Json* authored = FindByID(_heroes, id);
    if (!authored) return {};
    const std::int64_t rest = std::max<std::int64_t>(own.RestedAt - now, 0);
    const int lifePerLevel = _muster.MakeHero(id, 2).Own.Life - _muster.MakeHero(id, 1).Own.Life;
    const auto numbersAt = [&](int level) {
        const Stats stats = _muster.MakeHero(id, level).Own;
        const Json numbers = Json::ListOf(
            std::array{stats.Life, lifePerLevel, stats.PowerPerTurn, stats.ArmorMelee, stats.ArmorMissile,
                       stats.DamageMelee, stats.DamageMissile, stats.Range, stats.Move, stats.Sprint});
        return Join(numbers, '|');
    };
    Json skills = Json::List();
    for (const Json& skill : (*authored)["skills"].AsItems()) skills.Add(_cards.Record(int(skill.Int())));
    return {{"ID", id},
            {"uID", userID},
            {"n", (*authored)["name"]},
            {"ns", (*authored)["short"]},
            {"m", (*authored)["model"]},
            {"hc", (*authored)["class"]},
            {"l", own.Level},
            {"l2", own.Renown},
            {"xp", own.Experience},
            {"xp2", own.RenownExperience},
            {"i", InjuriesOf(own, now)},
            {"it", rest},
            {"stats", numbersAt(own.Level)},
            {"statsm", numbersAt(MostLevels)},
            {"lc", skills},
            {"cc", _cards.LentRecord(int((*authored)["lends"].Int()))}};
}

Json Campaign::AllHeroes(std::int64_t now) const {
    Json heroes = Json::List();
    for (const Json& hero : _heroes.AsItems())
        heroes.Add(Hero(0, int(hero["id"].Int()), {.Level = FirstLevel}, now));
    return heroes;
}

std::string Campaign::ClassOf(int hero) const {
    const Json* authored = FindByID(_heroes, hero);
    return authored ? std::string(1, char(std::tolower((*authored)["class"].Text()[0]))) : "";
}

std::string Campaign::NameOf(int hero) const {
    const Json* authored = FindByID(_heroes, hero);
    return authored ? (*authored)["name"].Text() : "";
}

// A hero's three wounds heal once his rest is over.
int Campaign::InjuriesOf(const HeroProgress& hero, std::int64_t now) {
    return hero.Wounds == 3 && hero.RestedAt <= now ? 0 : hero.Wounds;
}

std::string Campaign::FigureOf(int hero) const {
    const Json* authored = FindByID(_heroes, hero);
    return authored ? (*authored)["model"].Text() : "";
}

int Campaign::LentCard(int hero) const {
    const Json* authored = FindByID(_heroes, hero);
    return authored ? int((*authored)["lends"].Int()) : 0;
}

std::vector<int> Campaign::SkillsOf(int hero, int level) const {
    std::vector<int> skills;
    const Json* authored = FindByID(_heroes, hero);
    for (std::size_t i = 0; authored && i < std::size(SkillLevels) && level >= SkillLevels[i]; ++i)
        skills.push_back(int((*authored)["skills"].At(i).Int()));
    return skills;
}

Json Campaign::Deck(const Profile& profile, int id) const {
    const PlayerDeck& deck = profile.Decks.at(id);
    std::string cards;
    for (const auto& [card, copies] : deck.Cards)
        cards += (cards.empty() ? "" : ";") + std::to_string(card) + "=" + std::to_string(copies);
    Json worn = Json::List();
    for (std::vector<int> pieces : deck.Worn) {
        pieces.resize(PiecesWorn);
        worn.Add(Json::ListOf(pieces));
    }
    return {{"ID", id},
            {"n", deck.Name},
            {"v", int(deck.IsValid)},
            {"hs", Join(Json::ListOf(deck.Heroes), '|')},
            {"heq", worn},
            {"cards", cards}};
}

int Campaign::DecksOf(const Profile& profile) {
    constexpr int OfPage = 9, WithoutPremium = 6;
    if (!profile.Notes.IsPremium) return WithoutPremium;
    return std::min(OfPage * (1 + profile.Notes.DeckPages), MostDecks);
}

int Campaign::GemsOfNewName(const Profile& profile) { return NameChangeGems * (1 + profile.Notes.Renamed); }

// ---- rewards ----------------------------------------------------------------------------------------------

Json Campaign::Rewards(const Json& authored, bool areTaken) const {
    Json rewards = Json::List();
    for (Json reward : authored.AsItems()) {
        const Reward own(reward);
        switch (own.Is) {
            case Reward::Kind::Card:
                reward.Merge({{"d", _cards.Record(own.ID)}, {"n", own.Number}});
                break;
            case Reward::Kind::Hero:
                reward["d"] = Hero(0, own.ID, Master(), 0);  // at his highest level
                break;
            case Reward::Kind::Crate: {
                Json slots = Json::List();
                for (const Json& slot : reward["slots"].AsItems()) slots.Add(Rewards(slot));
                reward["d"] = {{"n", reward["name"]}, {"i", reward["image"]}, {"c", slots}};
                for (const char* key : {"name", "image", "slots"}) reward.Remove(key);
                break;
            }
            case Reward::Kind::Gold:
            case Reward::Kind::Gems:
            case Reward::Kind::WarTokens:
            case Reward::Kind::Pack:
            case Reward::Kind::None:
                break;
        }
        reward.Remove("id");
        reward["a"] = areTaken ? 0 : std::max<std::int64_t>(reward["n"].Int(), 1);
        rewards.Add(std::move(reward));
    }
    return rewards;
}

Json Campaign::GiftOfBattle(int number) const { return _gifts["battles"].At(std::size_t(number - 1)); }

Json Campaign::Gift(const Profile& profile, int id, std::int64_t now) const {
    const ReceivedGift& gift = profile.Gifts.at(id);
    Json places = Json::List();
    int left = 0;
    for (std::size_t place = 0; place < gift.Rewards.Size(); ++place) {
        const bool isTaken = gift.IsTaken(place);
        Json reward = Rewards(Json::List({gift.Rewards.At(place)}), isTaken).At(0);
        for (const char* secret : {"inside", "instead"}) reward.Remove(secret);
        places.Add(std::move(reward));
        left += !isTaken;
    }
    return {{"ID", id},
            {"t", gift.Text},
            {"d", std::max<std::int64_t>(now - gift.At, 0)},
            {"c", int(left == 0)},
            {"rw", places}};
}
