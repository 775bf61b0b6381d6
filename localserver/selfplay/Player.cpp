/*
 * Plays one battle from Begin until the fight is closed, answering an open question before any
 * order is decided. Orders come from the simple rules here or from Judgement, are checked with
 * WhyNot and then carried out by the fight. Along the way Play gathers hands, unused mana and lost
 * life in a Course. A refused order, a question without an allowed answer or a battle that goes on
 * too long ends in an exception instead of a result.
 */
#include "selfplay/Player.h"

#include "battle/opponent/Approach.h"
#include "battle/opponent/Discards.h"
#include "battle/opponent/Judgement.h"
#include "battle/opponent/Strikes.h"
#include "battle/story/QuestionKind.h"
#include "selfplay/Journey.h"

#include <algorithm>
#include <set>
#include <stdexcept>
#include <utility>

namespace {

constexpr int MostSteps = 5000;  // the most orders and answers in a battle

// Gives one order per call, for the first unit that can do something. A unit strikes rather than
// walks, but the walk of an earlier unit comes before the strike of a later one. If no unit can do
// either, the order carries only the discards.
Order Plainly(const Battle& battle) {
    for (const Unit& unit : battle.Now().Units) {
        if (!unit.Stands() || unit.Owner != battle.Now().Active()) continue;
        if (auto strike = Strikes(battle, unit).BestFromHere()) return *strike;
        if (auto walk = Approach(battle, unit)) return *walk;
    }
    return {.Discards = Discards(battle)};
}

void Count(const Battle& battle, Hands& hands) {
    const BattleState& now = battle.Now();
    std::set<int> playable;
    for (const Card& card : now.PilesOf(Side::Player).Hand) {
        const bool isBasic = card.Number <= Piles::BasicCards;
        const bool isPlayable = std::ranges::any_of(now.Units, [&](const Unit& unit) {
            return unit.Owner == Side::Player && unit.Stands() && !battle.WhyNotPlay(unit, card.ID);
        });
        ++(isBasic ? hands.Basic : hands.Own);
        (isBasic ? hands.BasicPlayable : hands.OwnPlayable) += isPlayable;
        // Holds card numbers, not copies: a hand whose playable cards are 5 and 5 offers no
        // choice, while 5 and 8 do.
        if (isPlayable) playable.insert(card.Number);
    }
    ++hands.Turns;
    hands.Choices += playable.size() > 1;
}

bool IsOfCompany(const Unit& unit) { return unit.IsHero() && unit.Owner == Side::Player; }

void CountPower(const BattleState& now, Hands& hands) {
    for (const Unit& unit : now.Units) {
        if (!IsOfCompany(unit) || !unit.Stands()) continue;
        ++hands.Ends;
        hands.PowerLeft += unit.Power;
    }
}

int LifeOf(const BattleState& now) {
    int life = 0;
    // Life below zero counts as zero, or it would be taken off the life of the others: 10 and -3
    // give 10.
    for (const Unit& unit : now.Units)
        if (IsOfCompany(unit)) life += std::max(unit.Life, 0);
    return life;
}

}  // namespace

// A new counter in Hands has to be listed here too, or it is missing from the sums.
void Hands::Add(const Hands& other) {
    for (int Hands::*number : {&Hands::Turns, &Hands::Choices, &Hands::Own, &Hands::OwnPlayable,
                               &Hands::Basic, &Hands::BasicPlayable, &Hands::Ends, &Hands::PowerLeft})
        this->*number += other.*number;
}

Order Player::Decide(const Battle& battle) const {
    return _kind == Kind::Plain ? Plainly(battle) : Judgement::Next(battle);
}

// Needs an open question, since it is dereferenced at once. Options and cards are both offered as
// choices, and those that WhyNot refuses are dropped before the dice decide.
std::optional<Answer> Player::Choose(const Fight& fight, const Journey& journey) {
    const Json& asked = *fight.Question();
    const int question = int(asked["bid"].Int());
    std::vector<Answer> allowed;
    const auto add = [&](const Answer& answer) {
        if (!fight.WhyNot(answer, journey)) allowed.push_back(answer);
    };
    for (const Json& option : asked["opt"].AsItems())
        add({.Question = question, .Choice = int(option["id"].Int())});
    for (const Json& card : asked["cards"].AsItems()) add({.Question = question, .Choice = int(card.Int())});
    // Without an allowed choice, an answer that picks nothing is tried; it is marked as done only
    // in a shop.
    if (allowed.empty()) add({.Question = question, .IsDone = KindOf(asked) == QuestionKind::Shop});
    if (allowed.empty()) return {};
    return allowed[std::size_t(_choice.Roll(int(allowed.size())))];
}

Course Player::Play(Fight& fight, Journey& journey, bool isRecorded) {
    Course course{.Answers = Json::List(), .Positions = Json::List()};
    // Callers pass the result of fight.Do as an argument, so the fight advances even when nothing
    // is recorded.
    const auto keep = [&](Json asked, Json reply) {
        if (isRecorded) course.Answers.Add({{"asked", std::move(asked)}, {"actions", std::move(reply)}});
    };
    fight.Begin(journey);
    if (isRecorded) course.Load = fight.Load();
    int turn = -1, lost = 0;
    bool isAsLoaded = false;  // false: a load would show the last turn or answer first
    const int whole = LifeOf(fight.Now());
    for (int steps = 0; !fight.IsClosed(); ++steps) {
        if (steps > MostSteps) throw std::runtime_error("it does not end");
        if (fight.Question()) {
            const auto answer = Choose(fight, journey);
            if (!answer) throw std::runtime_error("no answer to " + fight.Question()->Print());
            keep({{"bid", answer->Question}, {"choice", answer->Choice}}, fight.Do(*answer, journey));
            isAsLoaded = false;
            continue;
        }
        // Compares and replaces the turn in one step, so the hand is counted once per turn, before
        // its first order, and not again after a question.
        if (std::exchange(turn, fight.Now().Turn) != fight.Now().Turn) Count(fight.Field(), course.Held);
        const Order order = Decide(fight.Field());
        // Saves a position only if the previous step was an order that did not end the turn.
        if (isRecorded && isAsLoaded) course.Positions.Add(fight.Load());
        isAsLoaded = order.Does != Order::Kind::EndTurn;
        ++course.Orders;
        // The mana has to be counted before the order to end the turn is carried out.
        if (order.Does == Order::Kind::EndTurn) CountPower(fight.Now(), course.Held);
        const int before = LifeOf(fight.Now());
        if (const auto reason = fight.WhyNot(order)) throw std::runtime_error("refused: " + *reason);
        keep({{"does", int(order.Does)},
              {"unit", order.Unit},
              {"card", order.Card},
              {"target", order.Target},
              {"at", Text(order.At)},
              {"steps", order.Steps}},
             fight.Do(order, journey));
        // Only losses are added, and healing does not offset them: life going 20, 15, 18, 14 over
        // three orders gives 5 + 0 + 4 = 9.
        lost += std::max(before - LifeOf(fight.Now()), 0);
    }
    // Can exceed 100, because healed life can be lost again. The lower bound of 1 prevents a
    // division by zero.
    course.Hurt = 100 * lost / std::max(whole, 1);
    course.Ended = fight.Ended();
    course.Rounds = fight.Now().Round();
    if (course.Rounds > LastRound)
        throw std::runtime_error("it lasts until round " + std::to_string(course.Rounds));
    return course;
}
