// Prints units, cards in a battle, and users.
#include "battle/told/BattleRecords.h"

#include "battle/cards/CardList.h"

#include <algorithm>
#include <span>
#include <sstream>
#include <utility>

namespace {

constexpr int BehindHeroes = 1;  // the direction of the player's camera
constexpr int Shades = 5;        // the number of colours that creatures of one kind have

// The effects that clients know. Others are only for the rules.
constexpr std::string_view ShownEffects[] = {"ca",  "cm",  "cpc", "dr",  "na", "npr", "nt",
                                             "nto", "icr", "io",  "prc", "st", "sick"};

template <class... Fields>
std::string Join(const Fields&... fields) {
    std::ostringstream record;
    const char* bar = "";
    ((record << std::exchange(bar, "|") << fields), ...);
    return record.str();
}

std::string PrintEffects(const Stats& stats) {
    std::string text;
    for (const auto& [letters, value] : stats.Effects)
        if (std::ranges::find(ShownEffects, letters) != std::end(ShownEffects))
            text += (text.empty() ? "" : ";") + letters + "=" + std::to_string(value);
    return text;
}

// "ew2": weak to the element with that number.
std::string PrintElements(const Stats& stats) {
    std::string text;
    for (const auto& [element, outcome] : stats.Elements)
        text += (text.empty() ? "e" : ",e") + std::string(1, outcome) + std::to_string(int(element));
    return text;
}

char StatusOf(Side side, Outcome outcome) {
    if (outcome != Outcome::Won && outcome != Outcome::Lost) return 'a';
    return (side == Side::Player) == (outcome == Outcome::Won) ? 'w' : 'l';
}

}  // namespace

Values BattleRecords::ValuesOf(const Unit& unit) const {
    Stats stats = _battle.StatsOf(unit);
    // A unit that can never move has 0 as move and sprint. A card that holds a unit for some turns leaves
    // both numbers: clients show from them how far the unit can go in its next turn.
    if (unit.Own.Has("cm")) stats.Move = stats.Sprint = 0;
    return {{unit.MovesLeft, unit.AttacksLeft, unit.AttacksPerTurn, unit.PotionsLeft, unit.Life, stats.Life,
             unit.Power, stats.Move, stats.Sprint, stats.ArmorMelee, stats.ArmorMissile, stats.Range,
             stats.Reach, stats.DamageMelee, stats.DamageMissile, stats.Crit, stats.PowerCost},
            PrintEffects(stats),
            PrintElements(stats)};
}

// Creatures of one kind get different shades in turn; the first looks as in its portrait. Heroes who came as
// enemies have other clothes than the player's own, also after they have changed sides.
std::string BattleRecords::FigureOf(const Unit& unit) const {
    if (unit.IsHero() && !unit.IsFriend) return unit.Figure + ":clothes=rival";
    if (unit.IsHero() || unit.IsChest) return unit.Figure;
    const auto isBefore = [&](const Unit& other) {
        return other.Figure == unit.Figure && other.ID < unit.ID;
    };
    return unit.Figure +
           ":shade=" + std::to_string(std::ranges::count_if(_battle.Now().Units, isBefore) % Shades);
}

// Fields that are always 0 or "" are values that no unit of this server has: a skin, a portrait, evasion, a
// race ...
std::string BattleRecords::Print(const Unit& unit) const {
    const Stats& own = unit.Own;
    const Values values = ValuesOf(unit);
    std::string numbers;
    for (const int number : std::span(values.Numbers).first(values.Numbers.size() - 1))
        numbers += std::to_string(number) + "|";
    return Join(unit.ID, FigureOf(unit), 0, unit.Size, _occasion.UserOf(unit.Owner), unit.Hero, unit.Class,
                unit.Level, unit.Renown, unit.Name, "", Text(unit.At), unit.Facing, int(unit.IsHidden),
                own.DamageMelee, own.DamageMissile, own.Life, own.ArmorMelee, own.ArmorMissile,
                own.DamageMelee, own.DamageMissile, numbers + "0", values.Numbers.back(), values.Effects, "",
                "", unit.IsChest ? "chest" : "", 0, int(unit.IsHero() || unit.IsFriend), values.Elements, 0);
}

std::string BattleRecords::Print(const Card& card) const {
    const CardList::Card* listed = _cards.Find(card.Number);
    if (!listed) return {};
    Json own{{"id", card.ID}, {"owner", _occasion.UserOf(card.Owner)}};
    std::string mods = listed->Values["mods"].Text();
    if (card.IsUpgraded) {
        const Json& upgraded = listed->Values["upgraded"];
        own["upgrade"] = 1;
        own["power"] = listed->Values["upgradedPower"].Int();
        own["attackValue"] = listed->Values["upgradedAttackValue"].Int();
        own["text"] = listed->Values["upgradedText"];
        if (upgraded.Has("mods")) mods = upgraded["mods"].Text();
    }
    if (!card.DrawnBy.empty()) mods += (mods.empty() ? "ec=" : ";ec=") + card.DrawnBy;
    own["mods"] = mods;
    if (card.On >= 0)
        own.Merge({{"playTarget", card.On},
                   {"exhausted", int(card.IsExhausted)},
                   {"inactive", int(card.IsInactive)},
                   {"expire", std::max(card.Expires, 0)},
                   {"markers", card.Markers}});
    if (card.Lasts > 0) own["expireTotal"] = card.Lasts;
    return _cards.Record(card.Number, {}, own);
}

Json BattleRecords::Print(const std::vector<Card>& cards) const {
    Json records = Json::List();
    for (const Card& card : cards) records.Add(Print(card));
    return records;
}

std::string BattleRecords::PrintCounts(Side side) const {
    const Piles& piles = _battle.Now().PilesOf(side);
    int healing = 0, power = 0;
    for (const auto& [card, left] : piles.Potions)
        if (const CardList::Card* listed = _cards.Find(card))
            (listed->SubType == "he" ? healing : power) += left;
    return Join(piles.Hand.size(), piles.Deck.size(), piles.Discarded.size(), 0, healing, power);
}

std::string BattleRecords::PrintUser(Side side) const {
    const int account = side == Side::Enemy ? _occasion.Defender : 0;
    return Join(_occasion.UserOf(side), account, 'i', PrintCounts(side), Battle::CardsKept);
}

std::string BattleRecords::PrintUser(Side side, Outcome outcome) const {
    const bool isEnemy = side == Side::Enemy;
    return Join(_occasion.UserOf(side), isEnemy ? _occasion.Defender : 0, 'f', StatusOf(side, outcome),
                !isEnemy                 ? _occasion.PlayerName
                : _occasion.Defender > 0 ? _occasion.OpponentName
                                         : "The enemy",
                isEnemy ? 0 : _occasion.Deck, PrintCounts(side), BehindHeroes, Battle::CardsKept);
}

Json BattleRecords::PrintSpent() const {
    Json spent = Json::List();
    for (const auto& [card, left] : _battle.Now().PilesOf(Side::Player).Potions)
        if (left < 1) spent.Add(card);
    return spent;
}

// A zone in flames also gets a fire in its middle. Clients spread it to points of the board that can burn.
Json BattleRecords::Print(const std::map<std::string, Zone>& ground) {
    Json zones = Json::Object(), fires = Json::Object();
    for (const auto& [name, zone] : ground) {
        const char colour = zone.Colour == 'f' ? 'r' : zone.Colour;
        zones[name] = Json::List({zone.At.X, zone.At.Y, zone.Width, zone.Height, std::string(1, colour)});
        if (zone.Colour == 'f')
            fires[name] = Json::List({zone.At.X + zone.Width / 2, zone.At.Y + zone.Height / 2});
    }
    return {{"zone", zones}, {"fire", fires}};
}

int BattleRecords::ExpiresAfter(int card) const {
    const CardList::Card* listed = _cards.Find(card);
    return listed ? int(listed->Values["expireTotal"].Int()) : 0;
}

std::string BattleRecords::EffectOf(int card) const {
    const CardList::Card* listed = _cards.Find(card);
    return listed ? listed->Values["effect"].Text() : std::string();
}
