#pragma once
#include "battle/rules/BattleState.h"
#include "battle/rules/Order.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

struct Attack;
struct CardRule;
struct Cause;
struct Party;
struct Rulebook;
struct Step;
class Witness;

// An attack that a unit could make.
struct Swing {
    int By = 0;
    Tile From{};  // where the unit would stand
    // The middle of the area, for a card that hits an area; else the target's tile, which only Strike reads.
    Tile At{};
    bool IsShot = false;
    const CardRule* With = nullptr;
};

// A battle and its rules. All changes go through this class: orders, turns, and the steps of cards and
// scenes. It also draws all random numbers.
class Battle {
  public:
    // Ids of units and cards in a battle begin here. Lower numbers are those of the card list.
    static constexpr int FirstID = 10000;
    static constexpr std::size_t CardsKept = 7;
    static constexpr int FirstPower = 2;  // a hero starts with this power, plus what he gets each turn
    static constexpr int MostPower = 10;
    static constexpr int MostPotions = 3;  // potions of each kind in a battle
    static constexpr int SidesOfCrit = 20;
    static constexpr int FirstNight = 13;  // at the end of this round night takes life for the first time
    // The life that night takes from each unit at the end of the current round.
    int TakenByNight() const {
        return _now.IsTruce || _now.Round() < FirstNight ? 0 : 2 * (_now.Round() - FirstNight + 1);
    }

    Battle(const Rulebook& rules, Board ground, std::uint64_t seed);
    Battle(const Rulebook& rules, const Json& saved);

    const BattleState& Now() const { return _now; }
    const Rulebook& Rules() const { return _rules; }

    // ---- units ----
    // Adds a unit on the free tile nearest to `unit.At`, ready to act and with these cards on it. Returns its
    // id.
    int Add(Unit unit, const std::vector<int>& cards = {});
    void Join(Side side, const Party& party, const std::vector<Tile>& places);
    void Remove(int unit);
    void Show(int unit);
    void FaceEnemies();  // before the battle: each unit turns to the nearest enemy
    void ChangeSide(int unit, Side side);
    // Brings all fallen heroes of the player back, with half their life and their cards. If it is not their
    // turn, no unit can harm them until it is.
    void Raise();

    // ---- checks and choices ----
    // The unit's values, with the effects of its cards, its tile and the dark.
    Stats StatsOf(const Unit& unit) const;
    // The tiles that the unit can reach now, by walking or sprinting.
    std::map<Tile, Path> PathsOf(const Unit& unit) const;
    // The units that can be chosen as target; for a card that hits several at once, all that it would hit. To
    // compare many places, use Aim.
    std::vector<int> TargetsOf(const Swing& swing) const;
    double ExpectedDamage(const Swing& swing, const Unit& target) const;
    // Why this unit cannot play the card (or the potion of this number), whatever the target; none if it can.
    // Does not look for targets.
    std::optional<std::string> WhyNotPlay(const Unit& by, int card) const;
    // Ids of the cards from which the step chooses.
    std::vector<int> CardsFor(const Step& step, const Cause& cause) const;
    // Why this card would have no effect on the unit; no text if it would have one.
    std::optional<std::string> WhyNoUse(const CardRule& rule, const Unit& unit) const;
    // Whether a step that removes harmful cards (`isHarm`) or helpful ones can remove this card.
    bool CanLift(const Card& card, bool isHarm) const;
    std::vector<int> ChestsBeside(const Unit& unit) const;  // closed chests of the other side
    // Why the side whose turn it is cannot do this, in words for the player; none if it can.
    std::optional<std::string> WhyNot(const Order& order) const;

    // ---- orders and effects ----
    // Carries out an order that WhyNot allows. After the end of a turn BeginTurn has to come before the next
    // order.
    void Do(const Order& order, Witness& witness);
    void BeginTurn(Witness& witness);
    void Act(const Step& step, const Cause& cause, Witness& witness);
    // Notes how many copies of a potion for battles the player owns now: he can drink up to 3 of them in this
    // battle. Does nothing for other cards.
    void Pack(int card, int owned);
    // Takes one of the offered cards; 0 for none.
    void Choose(int card, Witness& witness);

  private:
    Unit& Get(int unit);
    int NewID() { return _now.NextID++; }

    // Units.
    Tile Nearest(Tile at, int size) const;  // the nearest place with room for a unit of this size
    void FaceEnemy(Unit& unit) const;
    void MakeReady(Unit& unit, int morePower = 0);
    // Why this unit can be given no order at all; none if it can.
    std::optional<std::string> WhyNotUse(int unit) const;
    std::optional<std::string> WhyNotMove(const Order& order) const;
    std::optional<std::string> WhyNotStrike(const Order& order) const;
    void Move(const Order& order, Witness& witness);
    // Returns the cause for the effects that follow: how much damage was dealt, and whether the target fell.
    Cause Strike(const Swing& swing, const Order& order, Witness& witness);
    void Answer(const Attack& attack, Cause& cause, Witness& witness);
    void Hurt(int unit, int damage, const Cause& cause, Witness& witness);
    void Heal(int unit, int life);
    void Push(int unit, int way, int tiles, Witness& witness);
    void Fall(int unit, Witness& witness);
    void EndTurn(const Order& order, Witness& witness);
    void ClearBroken();
    void EndRound(Witness& witness);

    // Cards.
    std::optional<std::string> WhyNotPlay(const Order& order) const;
    std::string WhyNobody(const CardRule& rule, Side side) const;        // why the card has no target
    std::optional<std::string> WhyNotDiscard(const Order& order) const;  // at the end of a turn
    void Play(const Order& order, Witness& witness);
    void PutInPlay(Card card, int unit);
    void Deal(Side side, const Party& party);
    // Numbers of the basic cards that one of the side's heroes can play.
    std::vector<int> BasicsFor(Side side) const;
    void Draw(Side side, int cards, const std::string& drawnBy = {});
    void Discard(Side side, const std::vector<int>& cards);
    void Offer(Side side, int except);  // the player chooses a discarded card, the opponent takes the latest
    void Take(Side side, int card);
    // Turns a card that only fallen heroes could play into vengeance. Cards in the hand change when the hero
    // falls, others when they are drawn or fetched.
    void Avenge(Card& card) const;

    // Steps.
    int GrowthOf(const Cause& cause) const;  // what the level of the acting unit adds to heals and states
    // The hero's bonus to the healing of cards that he plays; potions and cards in play have none.
    int MoreHealedBy(const Cause& cause, bool grows) const;
    void ActOn(int unit, const Step& step, const Cause& cause, Witness& witness);
    void HealBy(int unit, const Step& step, const Cause& cause);
    void LiftFrom(int unit, const Step& step);
    void Place(int unit, const Step& step, const Cause& cause, Witness& witness);
    void ActOnPiles(const Step& step, const Cause& cause);
    void ActOnGround(const Step& step, const Cause& cause, Witness& witness);
    void LayGround(const Step& step, Tile at);

    // Puts a card on a unit. A state that the unit already has lasts longer or grows stronger instead.
    void Lay(int number, int unit, int turns, const Cause& cause);
    void ShowTurns(Card& card) const;
    void Leave(int card);     // removes a card from play
    void LeaveAll(int card);  // removes the card, and one with its number from each other unit
    // Triggers cards in play at this event: "start", "end", "attack", "hit", "struck", "ally falls".
    void Trigger(const std::string& event, int unit, const Cause& cause, Witness& witness);
    void CountDown(Side side, bool harmful);
    void StandOnZones(Side side, Witness& witness);
    void CheckConditions();  // notes which cards in play have no effect now, as their condition isn't met

    const Rulebook& _rules;
    BattleState _now{};
};
