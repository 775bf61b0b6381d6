// Changes without a visible event, found by comparison.
#include "battle/told/Teller.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace {

// Gives null if no card has this id. The pointer leads into the given list and holds only while
// that list is unchanged.
const Card* Find(const std::vector<Card>& cards, int id) {
    const auto found = std::ranges::find(cards, id, &Card::ID);
    return found == cards.end() ? nullptr : &*found;
}

// Leaves out the id, so that it can also tell whether one and the same card has changed its number
// or its upgrade.
bool LooksLike(const Card& card, const Card& other) {
    return card.Number == other.Number && card.IsUpgraded == other.IsUpgraded;
}

bool IsSame(const Card& card, const Card& other) { return card.ID == other.ID && LooksLike(card, other); }

template <class Condition>
std::vector<Card> Among(const std::vector<Card>& cards, const Condition& condition) {
    std::vector<Card> some;
    std::ranges::copy_if(cards, std::back_inserter(some), condition);
    return some;
}

std::string Pair(int id, int value) { return std::to_string(id) + "|" + std::to_string(value); }

}  // namespace

// The order matters. The actor's keys need the element that is last right now, and cards in play
// are compared before units, because CompareUnits marks new units as known and their cards would
// then be sent twice.
void Teller::Compare() {
    if (_actor != 0) CompareActor();
    ComparePiles(Side::Player);
    ComparePiles(Side::Enemy);
    CompareCardsInPlay();
    CompareUsers();
    CompareGround();
    CompareUnits();
    // Added only now: had they been appended earlier, Opened would have returned one of them and
    // later differences would have gone to the wrong element.
    for (Json& element : std::exchange(_following, {})) _elements.push_back(std::move(element));
    _known = _battle.Now();
}

void Teller::CompareActor() {
    // The unit has to be in the battle's list still, as the result is used without a check.
    const Unit& actor = *_battle.Now().Find(_actor);
    // The last element is the actor's own here, because _actor is set right after Open and cleared
    // with each new element.
    Json& element = _elements.back();
    // Attacks get what the unit has left, and played cards get the power that remains. That power
    // is stored as told in the same step, so CompareUnit does not send it again. Moves get nothing
    // here.
    if (element["t"].Text() == "atk")
        element.Merge({{"al", actor.AttacksLeft}, {"ml", actor.MovesLeft}});
    else if (element["t"].Text() == "plc")
        element["hp"] = _values[_actor].Numbers[Values::Power] = actor.Power;
}

// ---- cards ------------------------------------------------------------------------------------------------

void Teller::ComparePiles(Side side) {
    const Piles &before = _known.PilesOf(side), &now = _battle.Now().PilesOf(side);
    // Compares the order as well. If only the order has changed, the code goes on, but each
    // selection below comes out empty and nothing is sent.
    if (std::ranges::equal(before.Hand, now.Hand, IsSame) &&
        std::ranges::equal(before.Deck, now.Deck, IsSame) &&
        std::ranges::equal(before.Discarded, now.Discarded, IsSame))
        return;
    // Adds one change with its cards to the current element, or nothing if no card fits.
    const auto tell = [&](Json change, const std::vector<Card>& cards) {
        if (cards.empty()) return;
        change["cs"] = _records.Print(cards);
        Opened()["ccs"].Add(std::move(change));
    };
    const auto isIn = [](const std::vector<Card>& cards) {
        return [&cards](const Card& card) { return Find(cards, card.ID) != nullptr; };
    };
    const auto wasInHand = isIn(before.Hand), wasInDeck = isIn(before.Deck),
               wasInPile = isIn(before.Discarded);
    const auto isInHand = isIn(now.Hand), isInDeck = isIn(now.Deck);

    // Cards that left the hand for anywhere but the deck. Those that Plays, Strikes' card or a
    // turn's end already showed are no longer in the known hand.
    tell({{"t", "dc"}},
         Among(before.Hand, [&](const Card& card) { return !isInHand(card) && !isInDeck(card); }));
    if (side == Side::Enemy) return;  // the opponent's hand and deck are secret
    const int user = _occasion.UserOf(side);
    // Cards that stayed in the hand but have another number or upgrade now.
    tell({{"t", "rc"}}, Among(now.Hand, [&](const Card& card) {
             const Card* held = Find(before.Hand, card.ID);
             return held && !LooksLike(*held, card);
         }));
    // Cards that went from the hand back into the deck.
    tell({{"t", "dhc"}, {"u", user}}, Among(now.Deck, wasInHand));
    // Cards in the deck that were in none of the three piles before, so clients have not met them
    // there.
    tell({{"t", "dxc"}, {"u", user}}, Among(now.Deck, [&](const Card& card) {
             return !wasInHand(card) && !wasInDeck(card) && !wasInPile(card);
         }));
    // When the deck runs out, the discarded cards are shuffled into it, and some may be drawn at once.
    const bool isShuffledIn =
        std::ranges::none_of(before.Deck, isInDeck) && std::ranges::any_of(before.Discarded, isInDeck);
    // For example, the deck is empty and cards 1, 2 and 3 are discarded; afterwards 1 and 2 are in
    // the deck and 3 is in the hand. All three are told as shuffled in, and card 3 then counts as
    // drawn with "nc", not as fetched with "ncd".
    tell({{"t", "ddc"}, {"u", user}}, Among(before.Discarded, [&](const Card& card) {
             return isInDeck(card) || (isShuffledIn && isInHand(card));
         }));
    // A card that went from the discard pile to the hand without a shuffle was fetched from there
    // directly.
    const auto isFetched = [&](const Card& card) { return wasInPile(card) && !isShuffledIn; };
    tell({{"t", "nc"}},
         Among(now.Hand, [&](const Card& card) { return !wasInHand(card) && !isFetched(card); }));
    tell({{"t", "ncd"}},
         Among(now.Hand, [&](const Card& card) { return !wasInHand(card) && isFetched(card); }));
}

void Teller::CompareCardsInPlay() {
    const BattleState& now = _battle.Now();
    for (const Card& card : now.InPlay) {
        // Cards on a unit that clients don't know yet are left out here, since CompareUnits sends
        // them along with the unit.
        const bool comesWithUnit = card.On >= 0 && !_values.contains(card.On);
        if (const Card* before = Find(_known.InPlay, card.ID))
            ChangesInPlay(*before, card);
        else if (!comesWithUnit)
            EntersPlay(card);
    }
    for (const Card& card : _known.InPlay) {
        if (Find(now.InPlay, card.ID)) continue;
        const Unit* unit = now.Find(card.On);
        // The value is 1 if the unit on which the card lay is still there, and 0 if that unit is
        // gone or there was none.
        Opened()["ex"][std::to_string(card.ID)] = int(unit && !unit->IsGone);
    }
}

void Teller::EntersPlay(const Card& card) {
    // Plays has already shown this card. Its element gets the record anew, as the card now is in
    // play, and loses the mark "i" instead of a second announcement.
    if (card.ID == _played.ID) {
        Json& element = _elements[_playedIn];
        element["c"] = _records.Print(card);
        element.Remove("i");
        return;
    }
    // Clients add the card with the values of the card list.
    Opened()["scp"].Add(std::to_string(card.Number) + "|" + Pair(card.ID, card.On));
    // Compares with a card that has nothing but the duration from the list, so only deviations are
    // sent: if the list says 3 turns and the card has 5, "ce" gets the 5; with 3 it gets nothing.
    CompareCounts({.Expires = _records.ExpiresAfter(card.Number)}, card);
    if (!card.IsUpgraded && card.Lasts == 0) return;
    // "scp" carries only the number, the id and the unit. An upgrade or a set "Lasts" needs the
    // full record, in a later element, when clients have the card.
    _following.push_back(Silent());
    _following.back()["ucc"]["cs"].Add(_records.Print(card));
}

void Teller::ChangesInPlay(const Card& before, const Card& card) {
    // Markers that are used up, say from 3 to 2, are a mere count. More of them, from 2 to 3, mean
    // that the state was given again and need a new record.
    if (LooksLike(before, card) && before.On == card.On && before.Markers >= card.Markers &&
        before.Lasts == card.Lasts)
        return CompareCounts(before, card);
    // The card has changed or the state was given again: sends a new record, and the turns that are left
    // under a key of their own.
    Opened()["ucc"]["cs"].Add(_records.Print(card));
    // The copy equals the card in all but the old duration, so of the four counts only "ce" can
    // still be told.
    Card told = card;
    told.Expires = before.Expires;
    CompareCounts(told, card);
}

void Teller::CompareCounts(const Card& before, const Card& card) {
    const auto tell = [&](const char* key, int old, int value) {
        if (value != old) Opened()[key].Add(Pair(card.ID, value));
    };
    tell("exc", before.IsExhausted, card.IsExhausted);
    tell("iac", before.IsInactive, card.IsInactive);
    // Durations below 0 count as 0, so a step from 0 to -1 sends nothing.
    tell("ce", std::max(before.Expires, 0), std::max(card.Expires, 0));
    tell("cm", before.Markers, card.Markers);
}

void Teller::CompareUsers() {
    for (const Side side : {Side::Player, Side::Enemy}) {
        std::string user = _records.PrintUser(side);
        std::string& told = _users[std::size_t(side)];
        // The records are compared as printed text, so any change in one sends that user's record
        // whole.
        if (user == told) continue;
        Opened()["ugs"][std::to_string(_occasion.UserOf(side))] = user;
        told = std::move(user);
    }
    if (_known.PilesOf(Side::Player).Potions != _battle.Now().PilesOf(Side::Player).Potions)
        Opened()["spent"] = _records.PrintSpent();
}

// ---- board ------------------------------------------------------------------------------------------------

void Teller::CompareUnits() {
    // Units that come out of hiding are gathered, so that one element shows them all at once.
    Json shown = Json::List();
    for (const Unit& unit : _battle.Now().Units) {
        const Unit* before = _known.Find(unit.ID);
        if (unit.IsGone) {
            // Told once, when the unit goes. One that came and went between two comparisons was
            // never known to clients and is not mentioned.
            if (before && !before->IsGone) Opened()["ds"].Add(unit.ID);
            continue;
        }
        if (before && before->IsHidden && !unit.IsHidden) shown.Add(unit.ID);
        if (before) {
            CompareUnit(*before, unit);
            continue;
        }
        const auto liesOnHim = [&](const Card& card) { return card.On == unit.ID; };
        _following.push_back({{"t", "nspawn"},
                              {"sk", 1},
                              {"gh", _records.Print(unit)},
                              {"cs", _records.Print(Among(_battle.Now().InPlay, liesOnHim))}});
        // From now on the unit counts as known, and later comparisons send only what changes in
        // its values.
        _values[unit.ID] = _records.ValuesOf(unit);
    }
    if (shown.Size() > 0) _following.push_back({{"t", "nshow"}, {"sk", 1}, {"hids", shown}});
}

void Teller::CompareUnit(const Unit& before, const Unit& unit) {
    // Moves and IsPushed have noted their places already, so a difference here comes from
    // something else and is shown as a jump.
    if (unit.At != before.At) Opened()["fmv"].Add({{"hid", unit.ID}, {"pos", Text(unit.At)}, {"t", "tp"}});
    if (unit.Owner != before.Owner)
        _following.push_back({{"t", "no"}, {"sk", 1}, {"hid", unit.ID}, {"o", _occasion.UserOf(unit.Owner)}});
    Values values = _records.ValuesOf(unit);
    Values& told = _values[unit.ID];
    // The id is always in it, so a size of 1 means that no value has changed and nothing is sent.
    Json changes{{"id", unit.ID}};
    for (std::size_t i = 0; i < Values::Keys.size(); ++i)
        if (values.Numbers[i] != told.Numbers[i]) changes[Values::Keys[i]] = values.Numbers[i];
    if (values.Effects != told.Effects) changes["e"] = values.Effects;
    if (values.Elements != told.Elements) changes["el"] = values.Elements;
    if (changes.Size() > 1) Opened()["hsm"].Add(std::move(changes));
    told = std::move(values);
}

void Teller::CompareGround() {
    const Board &before = _known.Ground, &now = _battle.Now().Ground;
    // Obstacles are told only when they disappear, each in an element of its own.
    for (const Obstacle& obstacle : before.Obstacles())
        if (!now.ObstacleAt(obstacle.At))
            _following.push_back({{"t", "nobstr"}, {"sk", 1}, {"pos", Text(obstacle.At)}});
    if (before.Zones() == now.Zones()) return;
    const Json told = BattleRecords::Print(before.Zones()), lies = BattleRecords::Print(now.Zones());
    // A name that no longer exists gets "d". A new or changed one gets its whole object, since a
    // name that was missing before does not equal it either.
    for (const char* kind : {"zone", "fire"}) {
        for (const auto& [name, object] : told[kind].AsMembers())
            if (!lies[kind].Has(name)) Opened()["os"][kind][name] = "d";
        for (const auto& [name, object] : lies[kind].AsMembers())
            if (!told[kind][name].IsSameAs(object)) Opened()["os"][kind][name] = object;
    }
}
