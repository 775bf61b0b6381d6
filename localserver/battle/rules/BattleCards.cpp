// Decks and hands, and the play of a card.
#include "battle/rules/Aim.h"
#include "battle/rules/Battle.h"
#include "battle/rules/Rulebook.h"
#include "battle/rules/Witness.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <ranges>
#include <set>

namespace {

using Attacks = CardRule::Attacks;
using Aims = CardRule::Aims;

constexpr int FirstHand = 2;            // cards in the first hand, and one more for each hero
constexpr std::size_t NewestKinds = 2;  // Mix puts a card of each of the deck's first two kinds on top
// The order matters: a card's Rarity is the index here and is compared with the value of "npr". A
// value of 2 bars Rare, Epic and Mythic cards.
constexpr const char* Rarities[] = {"Common", "Uncommon", "Rare", "Epic", "Mythic"};
// WhyNotPlay looks up the effect that a card requires with at(), which throws if the letters are
// not listed here.
const std::map<std::string, std::string> EffectNames{
    {"ca", "CannotAct"},       {"cm", "CannotMove"},           {"cpc", "CannotPlayCards"},
    {"dr", "DefendRadius"},    {"na", "CannotBeAttacked"},     {"npr", "NoPlayRarity"},
    {"nt", "CannotBeTarget"},  {"nto", "CannotBeTargetOther"}, {"icr", "IgnoreCardRange"},
    {"io", "IgnoreObstacles"}, {"prc", "PreventRemoveCard"},   {"st", "Stealth"}};

// The attack decides first, and the target counts just for cards without one. Attacks that hit all
// or hit an area need no chosen unit, so they give false.
bool IsAtUnit(const CardRule& rule) {
    if (rule.Attack != Attacks::No) return rule.Attack == Attacks::Melee || rule.Attack == Attacks::Range;
    return rule.Target != Aims::Self && rule.Target != Aims::Tile;
}

bool IsAtTile(const CardRule& rule) {
    return rule.Attack == Attacks::RangeTile || (rule.Attack == Attacks::No && rule.Target == Aims::Tile);
}

bool HitsAll(const CardRule& rule) {
    return rule.Attack == Attacks::MeleeAll || rule.Attack == Attacks::RangeAll;
}

bool Does(const CardRule& rule, Step::Verb verb) {
    return std::ranges::any_of(rule.Does, [verb](const Step& step) { return step.Does == verb; });
}

// The card may add to the unit's range. A shot at one target cannot hit a unit beside the hero, so it needs a
// range above 1.
bool CanShoot(const CardRule& rule, const Stats& by) {
    // With range 1 and no bonus from the card, a Range attack is refused but RangeAll is allowed.
    // Other attacks pass whatever the range.
    const int range = by.Range + rule.NumberOf("r");
    return rule.Attack == Attacks::Range ? range > 1 : rule.Attack != Attacks::RangeAll || range > 0;
}

// PowerCost can lower the price, but not below 0: a card of 1 with a change of -2 costs nothing
// and gives no power back.
int CostOf(const CardRule& rule, const Stats& by) { return std::max(rule.Power + by.PowerCost, 0); }

// The result follows the order of `ids`. Ids that are not among the cards are left out without an
// error, which AreChosen uses to detect them by the count.
std::vector<Card> Chosen(const std::vector<Card>& cards, const std::vector<int>& ids) {
    std::vector<Card> chosen;
    for (const int id : ids)
        std::ranges::copy_if(cards, std::back_inserter(chosen),
                             [id](const Card& card) { return card.ID == id; });
    return chosen;
}

// Whether `ids` are `number` different cards of the hand, without the card `except`.
bool AreChosen(const std::vector<int>& ids, std::size_t number, const std::vector<Card>& hand, int except) {
    // The size of the set catches an id given twice, and the size of Chosen catches one that is
    // not in the hand. For a number of 0 just an empty list passes.
    return ids.size() == number && std::set(ids.begin(), ids.end()).size() == number &&
           Chosen(hand, ids).size() == number && std::ranges::find(ids, except) == ids.end();
}

// The card of the hand with this id, or the potion of this number.
std::optional<Card> Held(const BattleState& now, Side side, int card) {
    if (side == Side::None) return {};
    const Piles& piles = now.PilesOf(side);
    if (card < Battle::FirstID)
        return piles.Potions.contains(card) ? std::optional(Card{.ID = card, .Number = card, .Owner = side})
                                            : std::nullopt;
    const auto held = std::ranges::find(piles.Hand, card, &Card::ID);
    return held == piles.Hand.end() ? std::nullopt : std::optional(*held);
}

std::optional<std::string> WhyNotOnSelf(const Battle& battle, const Unit& by, const Stats& stats,
                                        const CardRule& rule) {
    const bool hasIt = std::ranges::any_of(battle.Now().InPlay, [&](const Card& card) {
        return card.On == by.ID && card.Number == rule.Number;
    });
    if (hasIt) return "Card already on hero";
    if (rule.Has("ratk") && by.AttacksLeft < 1) return "No attacks left";
    if (rule.Has("rmv") && by.MovesLeft != 2) return "Must be used before moving";
    if (rule.Has("rspr") && by.MovesLeft < 1) return "Must be used before sprinting";
    if ((rule.Has("rmv") || rule.Has("rspr")) && stats.Has("cm")) return "Hero cannot move";
    return {};
}

// How many basic cards fill the deck up. Clients show the same number where decks are made.
int LackingIn(const Party& party, const CardRules& cards) {
    // Example: two classes with LeastOfClass 6 and a deck of 10, 8 cards of one class and 2 of the
    // other. The surplus of the first counts as 0 and the second lacks 4, so the deck needs 14
    // cards. With LeastCards 12 the result is 4, with LeastCards 20 it is 10. It cannot be
    // negative, as `least` starts at the deck's size.
    std::map<std::string, int> lacking;
    for (const Party::Member& member : party.Members) lacking[member.Hero.Class] += party.LeastOfClass;
    for (const Party::Copy& copy : party.Deck)
        if (const auto own = lacking.find(cards.Of(copy.Number).Class); own != lacking.end()) --own->second;
    const int size = int(party.Deck.size());
    int least = size;
    for (const auto& [heroClass, missing] : lacking) least += std::max(missing, 0);
    return std::max(least, party.LeastCards) - size;
}

template <class Rank>
void SortBy(const Rank& rankOf, std::vector<Card>& cards) {
    // Ranks are computed once for each card, in the present order, before sorting. Mix depends on
    // this, since its rank functions count as they go; calling them from a comparison would spoil
    // the counts. The stable sort keeps the shuffled order among equal ranks.
    std::vector<std::pair<int, Card>> ranked;
    for (Card& card : cards) ranked.emplace_back(rankOf(card), std::move(card));
    std::ranges::stable_sort(ranked, {}, &std::pair<int, Card>::first);
    std::ranges::transform(ranked, cards.begin(), [](auto& entry) { return std::move(entry.second); });
}

// Shuffles the cards, with limits. One card of each of the first two kinds comes first. Then classes take
// turns, so that each hero has something to play; within a class, one card of each kind comes before the
// second of any.
void Mix(std::vector<Card>& cards, const CardRules& rules, Dice& chance) {
    // The two kinds are read from the deck's given order, so this has to come before the shuffle.
    std::set<int> newest;
    for (const Card& card : cards)
        if (newest.size() < NewestKinds) newest.insert(card.Number);
    chance.Shuffle(cards);
    // The first copy of a number gets rank 0, the second 1, and so on, so all first copies come
    // before any second one.
    std::map<int, int> copies;
    SortBy([&](const Card& card) { return copies[card.Number]++; }, cards);
    // Ranks count within a class: cards of classes A, A, B get 0, 1, 0 and end up as A, B, A. This
    // pass must come last, as it keeps the order of copies within a class.
    std::map<std::string, int> ofClass;
    SortBy(
        [&](const Card& card) {
            const int turn = ofClass[rules.Of(card).Class]++;
            // erase returns 1 just for the first card found of each newest kind, which puts that
            // card in front with -1. Later copies take their normal turn.
            return newest.erase(card.Number) > 0 ? -1 : turn;
        },
        cards);
}

std::string ChooseSome(std::size_t number) {
    return "Choose " + std::to_string(number) + (number == 1 ? " card" : " cards") + " to discard";
}

}  // namespace

// ---- checks ---------------------------------------------------------------------------------------------

// Clients check the same reasons in the same order.
std::optional<std::string> Battle::WhyNotPlay(const Unit& by, int card) const {
    if (_now.IsTurnOver) return "The turn is over";
    if (by.IsGone || by.IsHidden || by.Owner != _now.Active()) return "Select a hero to play card";
    const std::optional<Card> held = Held(_now, by.Owner, card);
    if (!held) return "This card is not in your hand";
    const CardRule& rule = _rules.Cards.Of(*held);
    const Stats stats = StatsOf(by);
    const auto effect = [&](const char* letters) {
        const auto found = stats.Effects.find(letters);
        // Absence is -1 because 0 is a valid value: "npr" with 0 bars every rarity, as Common is
        // 0.
        return found == stats.Effects.end() ? -1 : found->second;
    };
    if (stats.Has("cpc")) return "Hero cannot play cards";
    if (rule.Class != "x" && rule.Class != by.Class)
        return "Card is " + CardRule::ClassNames.at(rule.Class) + " only";
    if (by.Life <= 0) return "Hero is dead";
    if (stats.Has("ca")) return "Hero cannot play cards";
    if (rule.Type != CardType::Potion && effect("npr") >= 0 && rule.Rarity >= effect("npr"))
        return "Hero cannot play " + std::string(Rarities[rule.Rarity]) + " cards";
    if (by.Power < CostOf(rule, stats)) return "Not enough mana";
    // A negative number lets the player discard as many as he likes, but the hand must still hold
    // 2 cards. Otherwise the hand needs one more than the discards, since the played card cannot
    // be one of them: 3 cards for 2 discards.
    const int discards = rule.NumberOf("d");
    if (discards != 0 && int(_now.PilesOf(by.Owner).Hand.size()) < std::max(discards, 1) + 1)
        return "Too few cards in hand";
    if (rule.Attack != Attacks::No && by.AttacksLeft < 1) return "No attacks left";
    if (const auto required = rule.Mods.find("re");
        required != rule.Mods.end() && !stats.Has(required->second))
        return "Requires " + EffectNames.at(required->second);
    if (!CanShoot(rule, stats)) return "Hero has no ranged attack";
    if (rule.Type == CardType::Potion) {
        if (by.PotionsLeft < 1) return "This hero has used a potion this turn";
        // Play leaves a used-up potion in the map with 0, so Held still finds it and it is refused
        // here.
        if (_now.PilesOf(by.Owner).Potions.at(card) < 1) return "No potions of this kind left to use";
    }
    // The target is known at this point only for a card on the unit itself. Other targets depend
    // on the order and are checked in the overload that takes one.
    if (rule.Attack != Attacks::No || rule.Target != Aims::Self) return {};
    if (auto reason = WhyNoUse(rule, by)) return reason;
    return WhyNotOnSelf(*this, by, stats, rule);
}

std::optional<std::string> Battle::WhyNotPlay(const Order& order) const {
    const Unit* by = _now.Find(order.Unit);
    if (!by) return "Select a hero to play card";
    if (auto reason = WhyNotPlay(*by, order.Card)) return reason;
    const CardRule& rule = _rules.Cards.Of(*Held(_now, by->Owner, order.Card));
    const int discards = rule.NumberOf("d");
    // For a negative number the size of the list is compared with itself, so just duplicates,
    // strangers to the hand and the played card are refused.
    const std::size_t number = discards < 0 ? order.Discards.size() : std::size_t(discards);
    if (!AreChosen(order.Discards, number, _now.PilesOf(by->Owner).Hand, order.Card))
        return ChooseSome(number);

    const Aim aim(*this, *by, false, &rule);
    if (IsAtUnit(rule)) {
        const std::vector<int> targets = aim.Targets(by->At, by->At);
        if (targets.empty()) return WhyNobody(rule, by->Owner);
        if (std::ranges::find(targets, order.Target) == targets.end()) {
            // The target is not allowed, so the player is told why the card would do nothing for
            // it, if it is on the side that the card is meant for. A missing unit, or one of the
            // wrong side, gives the general request.
            const Unit* meant = _now.Find(order.Target);
            const Side side = rule.Target == Aims::Enemy ? Other(by->Owner) : by->Owner;
            const auto reason = meant && meant->Owner == side ? WhyNoUse(rule, *meant) : std::nullopt;
            return reason.value_or("Select Target");
        }
        if (Does(rule, Step::Verb::Swap)) {
            if (order.Target == by->ID) return "Choose another hero";
            if (_now.Find(order.Target)->Size != by->Size) return "There is no room";
        }
    }
    if (HitsAll(rule) && aim.Targets(by->At, by->At).empty())
        return rule.Attack == Attacks::MeleeAll ? "No adjacent targets" : "No targets in range";
    if (IsAtTile(rule)) {
        const std::vector<Tile> places = aim.Places(by->At);
        if (std::ranges::find(places, order.At) == places.end())
            return places.empty() ? "No targets in range" : "Select Target Tile";
        const bool isJump = Does(rule, Step::Verb::Jump);
        // A jump needs room for the whole unit, and its own tiles count as free because it leaves
        // them. A spawn needs one tile; id 0 belongs to no unit, so all units count as obstacles.
        if ((isJump || Does(rule, Step::Verb::Spawn)) &&
            !_now.Ground.HasRoom(order.At, isJump ? by->Size : 1, _now.TakenBy(isJump ? by->ID : 0)))
            return "This tile is taken";
    }
    return {};
}

std::optional<std::string> Battle::WhyNotDiscard(const Order& order) const {
    if (_now.IsTurnOver) return "The turn is over";
    const std::vector<Card>& hand = _now.PilesOf(_now.Active()).Hand;
    // The inner min keeps the unsigned subtraction from wrapping: a hand of 9 gives 2 to discard,
    // a hand of 5 gives 0.
    const std::size_t number = hand.size() - std::min(hand.size(), CardsKept);
    // 0 is the id of no card in a hand, so no card is excluded here.
    return AreChosen(order.Discards, number, hand, 0) ? std::optional<std::string>() : ChooseSome(number);
}

// ---- effects --------------------------------------------------------------------------------------------

void Battle::Play(const Order& order, Witness& witness) {
    const Side side = Get(order.Unit).Owner;
    // This is a copy, since the discards below change the hand that it comes from.
    const Card card = *Held(_now, side, order.Card);
    const CardRule& rule = _rules.Cards.Of(card);
    const int target = IsAtUnit(rule) ? order.Target : -1;
    // The witness is told before anything changes, while the discards are still in the hand and
    // can be looked up.
    witness.Plays(Get(order.Unit), card, target, Chosen(_now.PilesOf(side).Hand, order.Discards));
    // The price is taken before the card enters play, so the card's own effects cannot alter it.
    Unit& by = Get(order.Unit);
    by.Power -= CostOf(rule, StatsOf(by));
    Discard(side, order.Discards);
    // Cards without a chosen unit have -1 as target and are meant for the unit that plays them.
    const int meant = target > 0 ? target : order.Unit;
    if (rule.Type == CardType::Potion) {
        --_now.PilesOf(side).Potions[card.Number];
        // Pack subtracts this count, so new copies do not raise the limit for the battle.
        ++_now.PilesOf(side).Drunk[card.Number];
        --by.PotionsLeft;
    } else {
        // The card has to reach the discard pile before PutInPlay, which takes it out of that pile
        // again. The other way round it would be in play and in the pile at once.
        Discard(side, {card.ID});
    }
    if (rule.StaysInPlay()) PutInPlay(card, meant);

    const Tile at = IsAtTile(rule) ? order.At : Get(meant).At;
    Cause cause{.By = order.Unit, .Card = order.Card, .Targets = {meant}, .At = at};
    if (rule.Attack != Attacks::No) {
        const bool isShot = rule.Attack != Attacks::Melee && rule.Attack != Attacks::MeleeAll;
        cause = Strike({.By = order.Unit, .From = by.At, .At = at, .IsShot = isShot, .With = &rule}, order,
                       witness);
    }
    // Steps come after the strike and use the cause that it returned, so they can depend on its
    // outcome. Without an attack they get the cause built above.
    for (const Step& step : rule.Does) Act(step, cause, witness);
}

void Battle::PutInPlay(Card card, int unit) {
    // Cards without a side have no piles to be removed from.
    if (card.Owner != Side::None)
        std::erase_if(_now.PilesOf(card.Owner).Discarded,
                      [&](const Card& other) { return other.ID == card.ID; });
    // A potion still has its number as id here; it needs an id of its own to be told apart from
    // other copies in play.
    if (card.ID < FirstID) card.ID = NewID();
    card.On = unit;
    card.Expires = _rules.Cards.Of(card).Expires;
    _now.InPlay.push_back(std::move(card));
}

void Battle::Deal(Side side, const Party& party) {
    // The top of the deck is the back of the vector, where Draw takes cards. All the steps below
    // build the deck with that in mind.
    Piles& piles = _now.PilesOf(side);
    std::vector<Card> own;
    for (const auto* cards : {&party.Deck, &party.Skills})
        for (const Party::Copy& copy : *cards)
            own.push_back(
                {.ID = NewID(), .Number = copy.Number, .IsUpgraded = copy.IsUpgraded, .Owner = side});
    const std::vector<int> basics = BasicsFor(side);
    // With no basic card to give, the count must be 0, or the loop below would divide by zero.
    // Otherwise it goes round the list: 5 cards from basics 1, 2, 3 are 1, 2, 3, 1, 2.
    piles.FilledUp = basics.empty() ? 0 : LackingIn(party, _rules.Cards);
    for (int i = 0; i < piles.FilledUp; ++i)
        piles.Deck.push_back(
            {.ID = NewID(), .Number = basics[std::size_t(i) % basics.size()], .Owner = side});
    if (party.IsOwnFirst) {
        _now.Chance.Shuffle(piles.Deck);
        Mix(own, _rules.Cards, _now.Chance);
        // Mix puts the card to be drawn first at the front, so the order is reversed to bring it
        // to the back. The basic cards stay underneath and are drawn once the own cards have run
        // out.
        std::ranges::move(own | std::views::reverse, std::back_inserter(piles.Deck));
    } else {
        std::ranges::move(own, std::back_inserter(piles.Deck));
        _now.Chance.Shuffle(piles.Deck);
    }

    // Going from last to first leaves the first number of OnTop uppermost. `laid` keeps cards
    // already placed out of the search, so a number listed twice brings up two copies instead of
    // moving one twice. A number that is not in the rest of the deck is added as a new card.
    std::ptrdiff_t laid = 0;
    for (const int number : party.OnTop | std::views::reverse) {
        const auto end = piles.Deck.end() - laid++;
        const auto found =
            std::find_if(piles.Deck.begin(), end, [&](const Card& card) { return card.Number == number; });
        if (found == end)
            piles.Deck.push_back({.ID = NewID(), .Number = number, .Owner = side});
        else
            std::rotate(found, found + 1, piles.Deck.end());
    }
    for (const auto& [potion, owned] : party.Potions) piles.Potions[potion] = std::min(owned, MostPotions);
    Draw(side, FirstHand + int(party.Members.size()));
}

void Battle::Pack(int card, int owned) {
    if (!_rules.Cards.Of(card).IsDrunkInBattles) return;
    Piles& piles = _now.PilesOf(Side::Player);
    // With 5 owned and 1 already drunk, 2 remain for this battle.
    piles.Potions[card] = std::min(owned, MostPotions - piles.Drunk[card]);
}

std::vector<int> Battle::BasicsFor(Side side) const {
    const auto hasPlayer = [&](const CardRule& card) {
        // StatsOf counts the effects of cards on the unit, so a hero may qualify for shots through
        // what he wears.
        const bool isShot = card.Attack == Attacks::Range;
        return std::ranges::any_of(_now.Units, [&](const Unit& unit) {
            return unit.IsHero() && unit.Owner == side && (!isShot || StatsOf(unit).Range > 0);
        });
    };
    std::vector<int> basics;
    for (int number = 1; number <= Piles::BasicCards; ++number)
        if (hasPlayer(_rules.Cards.Of(number))) basics.push_back(number);
    return basics;
}

void Battle::Draw(Side side, int cards, const std::string& drawnBy) {
    Piles& piles = _now.PilesOf(side);
    for (; cards > 0; --cards) {
        // The discard pile is shuffled in at the moment the deck runs out, even in the middle of a
        // draw. With 1 card in the deck and 4 discarded, a draw of 3 takes the one, then two of
        // the shuffled four. If both piles are empty, the rest of the draw is dropped.
        if (piles.Deck.empty()) {
            piles.Deck.swap(piles.Discarded);
            _now.Chance.Shuffle(piles.Deck);
        }
        if (piles.Deck.empty()) return;
        Card card = std::move(piles.Deck.back());
        piles.Deck.pop_back();
        card.DrawnBy = drawnBy;
        Avenge(card);
        piles.Hand.push_back(std::move(card));
    }
}

void Battle::Discard(Side side, const std::vector<int>& cards) {
    Piles& piles = _now.PilesOf(side);
    for (const int id : cards) {
        const auto card = std::ranges::find(piles.Hand, id, &Card::ID);
        // Ids that are not in the hand are passed over.
        if (card == piles.Hand.end()) continue;
        piles.Discarded.push_back(std::move(*card));
        piles.Hand.erase(card);
    }
}

// The player is asked to choose from one card of each kind; the opponent takes the card that was discarded
// last.
void Battle::Offer(Side side, int except) {
    // An upgraded card counts as a kind of its own. The pile is read from the back, so the latest
    // card of each kind is listed and the very latest comes first, which is the one that the
    // opponent takes.
    std::set<std::pair<int, bool>> kinds;
    for (const Card& card : _now.PilesOf(side).Discarded | std::views::reverse)
        if (card.ID != except && kinds.insert({card.Number, card.IsUpgraded}).second)
            _now.Offered.push_back(card.ID);
    // For the player the list stays until Choose clears it.
    if (side == Side::Player || _now.Offered.empty()) return;
    Take(side, _now.Offered.front());
    _now.Offered.clear();
}

void Battle::Take(Side side, int card) {
    Piles& piles = _now.PilesOf(side);
    const auto found = std::ranges::find(piles.Discarded, card, &Card::ID);
    // If the card has left the pile in the meantime, nothing happens.
    if (found == piles.Discarded.end()) return;
    Avenge(*found);
    piles.Hand.push_back(std::move(*found));
    piles.Discarded.erase(found);
}

void Battle::Choose(int card, Witness&) {
    // An id that was not offered takes nothing, but the offer ends all the same.
    if (std::ranges::find(_now.Offered, card) != _now.Offered.end()) Take(Side::Player, card);
    _now.Offered.clear();
}
