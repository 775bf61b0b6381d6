// Visible events: each begins an element, or adds to the last one.
#include "battle/told/Teller.h"

#include <algorithm>
#include <iterator>
#include <ranges>
#include <utility>

namespace {

// Every outcome except 'i' and 'p' ends up as "ew", so callers have to sort out "no outcome"
// before they ask.
const char* CodeOf(char outcome) { return outcome == 'i' ? "ei" : outcome == 'p' ? "ep" : "ew"; }

// Optional keys are left out rather than sent as 0. The outcome ' ' stands for none and gives no
// "el".
Json Print(const Hit& hit) {
    Json result{{"ID", hit.Target}, {"fd", hit.Damage}};
    if (hit.IsCritical) result["crit"] = 1;
    if (hit.IsDeflected) result["defl"] = 1;
    if (hit.Kind != Element::None) result["els"] = Json::List({int(hit.Kind)});
    if (hit.Outcome != ' ') result["el"] = Json::List({CodeOf(hit.Outcome), int(hit.Kind), hit.More});
    return result;
}

}  // namespace

// Copies the present state and prints the values of all units and both users, so that the first
// comparison finds only what changes after this point.
Teller::Teller(const Battle& battle, const Occasion& occasion, const CardList& cards)
    : _battle(battle), _occasion(occasion), _records(battle, occasion, cards), _known(battle.Now()) {
    for (const Unit& unit : _known.Units) _values[unit.ID] = _records.ValuesOf(unit);
    for (const Side side : {Side::Player, Side::Enemy}) _users[std::size_t(side)] = _records.PrintUser(side);
}

Json Teller::Silent() { return {{"t", "x"}, {"dtn", 0}, {"sk", 1}}; }

// The last step also tells where the unit looks in the end: unit 7 with the steps "abb" gives
// "7|abb|b". Without steps it keeps its present facing.
void Teller::Moves(const Unit& unit, const std::string& steps, Tile to) {
    const std::string facing = steps.empty() ? std::to_string(unit.Facing) : steps.substr(steps.size() - 1);
    Json element{{"t", "mv"}, {"a", std::to_string(unit.ID) + "|" + steps + "|" + facing}, {"p", Text(to)}};
    // The camera does not follow enemies who only move.
    if (unit.Owner == Side::Enemy) element["ct"] = "0";
    Open(element);
    // Set only after Open, which clears it for each new element.
    _actor = unit.ID;
    // Notes the new place as known. Otherwise CompareUnit would find the unit elsewhere and tell
    // the same move again as a jump.
    std::ranges::find(_known.Units, unit.ID, &Unit::ID)->At = to;
}

void Teller::Plays(const Unit& by, const Card& card, int target, const std::vector<Card>& discards) {
    Json element{{"t", "plc"},
                 {"hid", by.ID},
                 {"thid", target > 0 ? target : -1},
                 {"c", _records.Print(card)},
                 {"i", 1}};
    if (card.ID < Battle::FirstID) element["cid"] = card.ID;
    if (!discards.empty()) element["dcc"] = _records.Print(discards);
    Open(std::move(element));
    _actor = by.ID;
    _played = card;
    // Taken after Open, since the comparison in it may append elements of its own before this one.
    _playedIn = _elements.size() - 1;
    // The element already tells of these cards, so they leave the known hand here and ComparePiles
    // does not report them a second time.
    TakeFromHand(by.Owner, {card});
    TakeFromHand(by.Owner, discards);
}

void Teller::Strikes(const Attack& attack) {
    Json hits = Json::List();
    for (const Hit& hit : attack.Hits) hits.Add(Print(hit));
    Json element{{"t", "atk"},
                 {"hid", attack.By},
                 {"ar", hits},
                 {"d", attack.Damage},
                 {"at", attack.IsShot ? "r" : "m"},
                 {"pos", Text(attack.At)}};
    // True only if nothing has followed the card's element: with five elements and the card in the
    // one at index 4, the attack belongs to the card. It has to be worked out before Open adds the
    // attack itself.
    const bool isOfCard = _played.ID != 0 && _playedIn + 1 == _elements.size();
    if (const std::string effect = isOfCard ? _records.EffectOf(_played.Number) : ""; !effect.empty())
        element["mfx"] = effect;
    Open(std::move(element));
    _actor = attack.By;
    // Clients take the damage off by themselves, so it is taken off the told values, too. With 10
    // lives and a hit for 4 both sides have 6, and CompareUnit sends a life only if the battle
    // says something else.
    for (const Hit& hit : attack.Hits) _values[hit.Target].Numbers[Values::Life] -= hit.Damage;
}

void Teller::EndsTurn(Side side, const std::vector<Card>& discards) {
    Json element{{"t", "eti"}, {"au", _occasion.UserOf(side)}};
    if (!discards.empty()) element["dcc"] = _records.Print(discards);
    Open(std::move(element));
    TakeFromHand(side, discards);
}

void Teller::BeginsTurn(Side side) {
    const int user = _occasion.UserOf(side);
    Open({{"t", "etm"}, {"au", user}});
    // The first Open has just brought the known state up to date, so this one finds nothing new.
    // Changes that come after this call are written to "etf".
    Open({{"t", "etf"}, {"nt", _battle.Now().Turn + 1}, {"nau", user}, {"sync", "#" + Digest()}});
}

void Teller::IsPushed(const Unit& unit, Tile to, bool jumps) {
    // A unit without told values is new to clients. Open compares first and so sends its "nspawn",
    // and the push goes to the silent element after that.
    if (!_values.contains(unit.ID)) Open(Silent());
    SplitAfter("dmg");
    Json push{{"hid", unit.ID}, {"pos", Text(to)}};
    if (jumps) push["t"] = "tp";
    Opened()["fmv"].Add(push);
    // As in Moves, the place is noted so that the comparison does not add a jump to it.
    std::ranges::find(_known.Units, unit.ID, &Unit::ID)->At = to;
}

void Teller::IsHurt(const Unit& unit, int damage, Element kind) {
    // Clients have to know the unit's present life before they take the damage off; otherwise it could fall.
    const auto values = _values.find(unit.ID);
    // Open compares before it adds the silent element, so the present life goes out first and the
    // damage lands in a later element.
    if (values == _values.end() || values->second.Numbers[Values::Life] != unit.Life) Open(Silent());
    Json hurt{{"ID", unit.ID}, {"fd", damage}};
    // For example, 10 damage and half of it make 15, and (15 + 1) / 3 gives the 5 that were added.
    // The extra 1 matters where the half was rounded up: 11 + 6 = 17 gives 6, not 5.
    const Stats stats = _battle.StatsOf(unit);
    // Weakness adds half the damage: a third of the sum.
    if (const auto outcome = stats.Elements.find(kind); outcome != stats.Elements.end())
        hurt["el"] = Json::List({CodeOf(outcome->second), int(kind), (damage + 1) / 3});
    Opened()["dmg"].Add(hurt);
    _values[unit.ID].Numbers[Values::Life] -= damage;
}

void Teller::Triggers(const Card& card) {
    const bool isKnown = std::ranges::find(_known.InPlay, card.ID, &Card::ID) != _known.InPlay.end();
    // The comparison in Open tells clients of the card before an element names it as triggered.
    if (!isKnown) Open(Silent());
    Opened()["tcs"].Add(card.ID);
}

// An attack gets a mark that it does not kill. For other damage clients have no such mark: they are told a
// lower number, which the unit survives.
void Teller::Stays(const Unit& unit) {
    // Applies "spare" to each hit on this unit in the list under the key and tells whether there
    // was one. The list is read as const and put back only after a match, so that elements without
    // the key don't get it.
    const auto change = [&](Json& element, const char* key, const auto& spare) {
        Json hits = Json::List();
        bool isMeant = false;
        for (Json hit : std::as_const(element)[key].AsItems()) {
            if (hit["ID"].Int() == unit.ID) isMeant = true, spare(hit);
            hits.Add(std::move(hit));
        }
        if (isMeant) element[key] = std::move(hits);
        return isMeant;
    };
    int& told = _values[unit.ID].Numbers[Values::Life];
    // Goes from the newest element back and stops at the first that hits the unit, so earlier
    // damage stays as it was told. Elements handed out by Take are out of reach.
    for (Json& element : _elements | std::views::reverse) {
        if (change(element, "dmg", [&](Json& hit) {
                // Gives back just what is missing: if the unit has 1 life, clients were told -3
                // and the hit says 8, then 4 are spared. The hit becomes 4 and the told life 1. It
                // never spares more than the hit had.
                const std::int64_t spared = std::min<std::int64_t>(unit.Life - told, hit["fd"].Int());
                hit["fd"] = hit["fd"].Int() - spared;
                told += int(spared);
            }))
            return;
        if (change(element, "ar", [](Json& hit) { hit["nokill"] = 1; })) return;
    }
}

void Teller::Show(const Json& element) {
    Json shown = _records.PrintShown(element);
    // An element with a type of its own stands alone. Without "t" its keys join the last element:
    // list items are appended to what is there, other values replace it.
    if (shown.Has("t")) return Open(std::move(shown));
    if (HasNewcomer()) Open(Silent());  // a new unit is shown before its words
    Json& opened = Opened();
    for (const auto& [key, value] : shown.AsMembers()) {
        if (!value.IsList()) opened[key] = value;
        for (const Json& item : value.AsItems()) opened[key].Add(item);
    }
}

// A unit that has come out of hiding counts as new, too; one that is gone does not.
bool Teller::HasNewcomer() const {
    return std::ranges::any_of(_battle.Now().Units, [this](const Unit& unit) {
        const Unit* known = _known.Find(unit.ID);
        return !unit.IsGone && (!known || (known->IsHidden && !unit.IsHidden));
    });
}

void Teller::Open(Json element) {
    // Must come before the new element is added, because differences belong to the element during
    // which they arose.
    Compare();
    _elements.push_back(std::move(element));
    _actor = 0;
}

// The reference holds only until another element is appended, since the vector may then move its
// contents.
Json& Teller::Opened() {
    if (_elements.empty()) _elements.push_back(Silent());
    return _elements.back();
}

void Teller::SplitAfter(std::string_view key) {
    if (!_elements.empty() && _elements.back().Has(key)) Open(Silent());
}

void Teller::TakeFromHand(Side side, const std::vector<Card>& cards) {
    Piles& piles = _known.PilesOf(side);
    // Only a card that clients still saw in the hand goes to the known discard pile, so naming a
    // card twice does not put it there twice.
    for (const Card& card : cards)
        if (std::erase_if(piles.Hand, [&](const Card& held) { return held.ID == card.ID; }) > 0)
            piles.Discarded.push_back(card);
}

Json Teller::Users(Outcome outcome) const {
    Json users = Json::Object();
    for (const Side side : {Side::Player, Side::Enemy})
        users[std::to_string(_occasion.UserOf(side))] = _records.PrintUser(side, outcome);
    return users;
}

Json Teller::Take() {
    // Writes the last differences, which no further Open would pick up.
    Compare();
    _actor = 0;
    // The index of the played card's element means nothing once the elements are handed over, so
    // the card has to be forgotten with them.
    _played = {};
    return Json(std::exchange(_elements, {}));
}
