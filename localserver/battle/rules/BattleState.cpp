/*
 * Turns a whole battle into JSON and back, and finds units by id, key or tile. Save and the
 * constructor are mirror images, and so is each pair of Print and Read functions below them, so
 * both halves have to change together. Most members are saved without names, in the order of the
 * field tables, which makes that order part of the format: moving an entry gives old saves another
 * meaning. The pointers that the lookups return lead into `Units` and hold only until that list
 * changes.
 */
#include "battle/rules/BattleState.h"

#include <algorithm>
#include <ranges>

namespace {

// Declared up here because PrintAll calls them for its items, and they are defined only further
// down.
Json Print(const Unit& unit);
Json Print(const Card& card);

template <class Item>
Json PrintAll(const std::vector<Item>& items) {
    Json list = Json::List();
    for (const Item& item : items) list.Add(Print(item));
    return list;
}

// Functions cannot be overloaded by what they return, so the caller has to pass the reader that
// fits the item.
template <class Item>
std::vector<Item> ReadAll(const Json& list, Item (*read)(const Json&)) {
    std::vector<Item> items;
    for (const Json& item : list.AsItems()) items.push_back(read(item));
    return items;
}

// The members in the order in which they are saved and read.
constexpr int Stats::*StatFields[] = {&Stats::Life,        &Stats::ArmorMelee,    &Stats::ArmorMissile,
                                      &Stats::DamageMelee, &Stats::DamageMissile, &Stats::Range,
                                      &Stats::Reach,       &Stats::Move,          &Stats::Sprint,
                                      &Stats::Crit,        &Stats::PowerPerTurn,  &Stats::PowerCost};
constexpr int Unit::*UnitNumbers[] = {
    &Unit::ID,          &Unit::Hero,  &Unit::Level,     &Unit::Size,        &Unit::Facing,
    &Unit::Life,        &Unit::Power, &Unit::MovesLeft, &Unit::AttacksLeft, &Unit::AttacksPerTurn,
    &Unit::PotionsLeft, &Unit::Until, &Unit::Renown};
constexpr std::string Unit::*UnitTexts[] = {&Unit::Name, &Unit::Key, &Unit::Kind, &Unit::Figure,
                                            &Unit::Class};
constexpr bool Unit::*UnitFlags[] = {&Unit::HasMoved, &Unit::WasHit,  &Unit::IsHidden, &Unit::IsGone,
                                     &Unit::Keeps,    &Unit::IsChest, &Unit::IsFriend, &Unit::WasRaised};
constexpr int Card::*CardNumbers[] = {&Card::ID,      &Card::Number, &Card::On,   &Card::Expires,
                                      &Card::Markers, &Card::Was,    &Card::Lasts};
constexpr bool Card::*CardFlags[] = {&Card::IsUpgraded, &Card::IsExhausted, &Card::IsInactive,
                                     &Card::WasUpgraded};

// Each field is a pointer to a member, so one loop serves stats, units and cards alike.
template <class Record, class Fields>
Json PrintFields(const Record& record, const Fields& fields) {
    Json list = Json::List();
    for (const auto field : fields) list.Add(record.*field);
    return list;
}

// The position in the list alone decides which member gets a value, so the table has to be the one
// used for saving.
template <class Record, class Fields>
void ReadFields(Record& record, const Fields& fields, const Json& list) {
    std::size_t index = 0;
    for (const auto field : fields) {
        const Json& value = list.At(index++);
        // Decided while compiling: only text members take a string, and the cast in the other
        // branch would not compile for them. That cast serves both numbers and flags, where
        // anything but 0 reads as true.
        if constexpr (
            requires { record.*field = std::string(); } && !requires { record.*field + 1; })
            record.*field = value.Text();
        else
            record.*field = static_cast<std::remove_reference_t<decltype(record.*field)>>(value.Int());
    }
}

// A list of three: the numbers, the effects and the elements. JSON names members by text, so an
// element's number is written as text, and its outcome is saved as a character code, such as 119
// for 'w'.
Json Print(const Stats& stats) {
    Json effects = Json::Object(), elements = Json::Object();
    for (const auto& [letters, value] : stats.Effects) effects[letters] = value;
    for (const auto& [element, outcome] : stats.Elements)
        elements[std::to_string(int(element))] = int(outcome);
    return Json::List({PrintFields(stats, StatFields), effects, elements});
}

Stats ReadStats(const Json& saved) {
    Stats stats;
    ReadFields(stats, StatFields, saved.At(0));
    for (const auto& [letters, value] : saved.At(1).AsMembers()) stats.Effects[letters] = int(value.Int());
    // Undoes both conversions. A name that is not a number makes std::stoi throw, so a damaged
    // save does not load quietly.
    for (const auto& [element, outcome] : saved.At(2).AsMembers())
        stats.Elements[Element(std::stoi(element))] = char(outcome.Int());
    return stats;
}

// Only the unit's own stats are saved. What cards and zones add is worked out anew by StatsOf from
// the cards in play and the ground.
Json Print(const Unit& unit) {
    return {{"n", PrintFields(unit, UnitNumbers)},
            {"t", PrintFields(unit, UnitTexts)},
            {"f", PrintFields(unit, UnitFlags)},
            {"own", Print(unit.Own)},
            {"side", int(unit.Owner)},
            {"at", Text(unit.At)}};
}

// Members are looked up by name here, so their order does not matter; within "n", "t" and "f" it
// does.
Unit ReadUnit(const Json& saved) {
    Unit unit;
    ReadFields(unit, UnitNumbers, saved["n"]);
    ReadFields(unit, UnitTexts, saved["t"]);
    ReadFields(unit, UnitFlags, saved["f"]);
    unit.Own = ReadStats(saved["own"]);
    unit.Owner = Side(saved["side"].Int());
    unit.At = ReadTile(saved["at"].Text());
    return unit;
}

// A card has no names at all: numbers, flags, owner and who drew it lie at positions 0 to 3, where
// ReadCard expects them.
Json Print(const Card& card) {
    return Json::List(
        {PrintFields(card, CardNumbers), PrintFields(card, CardFlags), int(card.Owner), card.DrawnBy});
}

Card ReadCard(const Json& saved) {
    Card card;
    ReadFields(card, CardNumbers, saved.At(0));
    ReadFields(card, CardFlags, saved.At(1));
    card.Owner = Side(saved.At(2).Int());
    card.DrawnBy = saved.At(3).Text();
    return card;
}

// Card numbers become member names, so they are written as text and read back with std::stoi.
Json Print(const std::map<int, int>& potions) {
    Json numbers = Json::Object();
    for (const auto& [card, number] : potions) numbers[std::to_string(card)] = number;
    return numbers;
}

std::map<int, int> ReadPotions(const Json& saved) {
    std::map<int, int> potions;
    for (const auto& [card, number] : saved.AsMembers()) potions[std::stoi(card)] = int(number.Int());
    return potions;
}

Json Print(const Piles& piles) {
    return {{"deck", PrintAll(piles.Deck)},           {"hand", PrintAll(piles.Hand)},
            {"discarded", PrintAll(piles.Discarded)}, {"filledUp", piles.FilledUp},
            {"potions", Print(piles.Potions)},        {"drunk", Print(piles.Drunk)}};
}

// The values are matched to the members of Piles by position, not by name. Swapping two lists of
// cards here would still compile and would mix up the piles.
Piles ReadPiles(const Json& saved) {
    return {ReadAll(saved["deck"], ReadCard),      ReadAll(saved["hand"], ReadCard),
            ReadAll(saved["discarded"], ReadCard), int(saved["filledUp"].Int()),
            ReadPotions(saved["potions"]),         ReadPotions(saved["drunk"])};
}

}  // namespace

// Members are initialized in the order in which the struct declares them, so a new one belongs at
// the same place in both. The first of the sides is the player's, as PilesOf uses the side as an
// index.
BattleState::BattleState(const Json& saved)
    : Turn(int(saved["turn"].Int())),
      IsTurnOver(saved["over"].Int() == 1),
      IsTruce(saved["truce"].Int() == 1),
      Ground(saved["ground"]),
      Chance{std::uint64_t(saved["dice"].At(0).Int()), std::uint64_t(saved["dice"].At(1).Int())},
      Units(ReadAll(saved["units"], ReadUnit)),
      AtHome(ReadAll(saved["home"], ReadUnit)),
      InPlay(ReadAll(saved["play"], ReadCard)),
      Sides{ReadPiles(saved["player"]), ReadPiles(saved["enemy"])},
      Sight(int(saved["sight"].At(0).Int())),
      SightUntil(int(saved["sight"].At(1).Int())),
      NextID(int(saved["next"].Int())) {
    // The offered cards are plain numbers, not whole cards, so they need no reader of their own.
    for (const Json& card : saved["offered"].AsItems()) Offered.push_back(int(card.Int()));
}

// The names have to match those the constructor reads. The dice are saved as signed numbers; a
// seed with its highest bit set appears as negative, and the cast back to unsigned restores it.
// With the count of rolls saved too, both parts of the dice survive loading.
Json BattleState::Save() const {
    return {{"turn", Turn},
            {"over", int(IsTurnOver)},
            {"truce", int(IsTruce)},
            {"ground", Ground.Save()},
            {"dice", Json::List({std::int64_t(Chance.Seed), std::int64_t(Chance.Rolls)})},
            {"units", PrintAll(Units)},
            {"home", PrintAll(AtHome)},
            {"play", PrintAll(InPlay)},
            {"player", Print(Sides[0])},
            {"enemy", Print(Sides[1])},
            {"sight", Json::List({Sight, SightUntil})},
            {"next", NextID},
            {"offered", Json::ListOf(Offered)}};
}

// Also finds fallen units that are still in the list, so callers who need a standing one have to
// check. An unknown id gives null.
const Unit* BattleState::Find(int unit) const {
    const auto found = std::ranges::find(Units, unit, &Unit::ID);
    return found == Units.end() ? nullptr : &*found;
}

// Goes backwards, so of two units with the same key the later one in the list is found. Like the
// lookup by id, it does not ask whether the unit stands.
const Unit* BattleState::Find(const std::string& key) const {
    for (const Unit& unit : Units | std::views::reverse)
        if (unit.Key == key) return &unit;
    return nullptr;
}

// A large unit is found from any tile it covers, not only from the one in `At`.
const Unit* BattleState::StandsAt(Tile tile) const {
    const auto found =
        std::ranges::find_if(Units, [tile](const Unit& unit) { return unit.Stands() && unit.Covers(tile); });
    return found == Units.end() ? nullptr : &*found;
}

// A unit of size 2 takes 2 by 2 tiles. Leaving out one unit keeps its own tiles from being in its
// way.
Tiles BattleState::TakenBy(int exceptUnit) const {
    Tiles taken;
    for (const Unit& unit : Units)
        if (unit.Stands() && unit.ID != exceptUnit) taken.Add(unit.At, unit.Size, unit.Size);
    return taken;
}
