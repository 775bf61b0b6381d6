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

// A blow that somebody could strike.
struct Swing {
    int By = 0;
    Tile From{};  // where the unit would stand
    Tile At{};    // of a card that strikes an area: its middle
    bool IsShot = false;
    const CardRule* With = nullptr;
};

// A battle by its rules. Whatever changes it goes through here: orders, turns, and the steps of which cards
// and scenes are made. All chance is drawn here too.
class Battle {
  public:
    // Units and cards have ids from here on, from one counter. Below are the numbers of the card list.
    static constexpr int FirstID = 10000;
    static constexpr std::size_t CardsKept = 7;
    static constexpr int FirstPower = 2;  // of heroes, before the first turn
    static constexpr int MostPower = 10;
    static constexpr int MostPotions = 3;  // of a kind
    static constexpr int SidesOfCrit = 20;
    static constexpr int FirstNight = 13;  // the round at whose end it takes the first life
    // From everybody's life, at the end of this round.
    int TakenByNight() const {
        return _now.IsTruce || _now.Round() < FirstNight ? 0 : 2 * (_now.Round() - FirstNight + 1);
    }

    Battle(const Rulebook& rules, Board ground, std::uint64_t seed);
    Battle(const Rulebook& rules, const Json& saved);

    const BattleState& Now() const { return _now; }
    const Rulebook& Rules() const { return _rules; }

    // ---- who is there ----
    // Gives an id and the free tile that is nearest to his own, and lays these cards on him. Whoever comes is
    // ready to act.
    int Add(Unit unit, const std::vector<int>& cards = {});
    void Join(Side side, const Party& party, const std::vector<Tile>& places);
    void Remove(int unit);
    void Show(int unit);
    void FaceEnemies();  // before the battle: each looks at the nearest
    void ChangeSide(int unit, Side side);
    // All heroes of the player stand again, with half their life and their cards. It is their turn, or nobody
    // harms them until it is.
    void Raise();

    // ---- what is possible ----
    // With all that lies on the unit, and where it stands.
    Stats StatsOf(const Unit& unit) const;
    // Where the unit can go now, walking and sprinting.
    std::map<Tile, Path> PathsOf(const Unit& unit) const;
    // Whom the unit can aim at, or all whom a card without a single target would strike. Aim compares many
    // places.
    std::vector<int> TargetsOf(const Swing& swing) const;
    double ExpectedDamage(const Swing& swing, const Unit& target) const;
    // Why this unit cannot play the card, a potion's number included, wherever it aims it.
    std::optional<std::string> WhyNotPlay(const Unit& by, int card) const;
    // By ID: those that a step which takes cards can choose from.
    std::vector<int> CardsFor(const Step& step, const Cause& cause) const;
    // Why this card would change nothing for the unit. Nobody gives anything for that.
    std::optional<std::string> WhyNoUse(const CardRule& rule, const Unit& unit) const;
    bool CanLift(const Card& card, bool isHarm) const;      // it lies on somebody
    std::vector<int> ChestsBeside(const Unit& unit) const;  // of the other side, and closed
    // The reason why the side whose turn it is cannot do this, as the player reads it.
    std::optional<std::string> WhyNot(const Order& order) const;

    // ---- what happens ----
    // Only what WhyNot has allowed. After the end of a turn nobody acts until the next one begins.
    void Do(const Order& order, Witness& witness);
    void BeginTurn(Witness& witness);
    void Act(const Step& step, const Cause& cause, Witness& witness);
    // So many of this card the player owns by now: if it is a potion for battles, he can drink it in this
    // one.
    void Pack(int card, int owned);
    // One of the offered cards, or 0 for none.
    void Choose(int card, Witness& witness);

  private:
    Unit& Get(int unit);
    int NewID() { return _now.NextID++; }

    // Units.
    Tile Nearest(Tile at, int size) const;  // where somebody has room
    void FaceEnemy(Unit& unit) const;
    void MakeReady(Unit& unit, int morePower = 0);
    // Why nobody can give an order to this unit, whatever it is.
    std::optional<std::string> WhyNotUse(int unit) const;
    std::optional<std::string> WhyNotMove(const Order& order) const;
    std::optional<std::string> WhyNotStrike(const Order& order) const;
    void Move(const Order& order, Witness& witness);
    // The cause of what follows: how much was dealt, and whether somebody fell.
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
    std::string WhyNobody(const CardRule& rule, Side side) const;        // can be chosen for it
    std::optional<std::string> WhyNotDiscard(const Order& order) const;  // at the end of a turn
    void Play(const Order& order, Witness& witness);
    void PutInPlay(Card card, int unit);
    void Deal(Side side, const Party& party);
    // Numbers of the basic cards that one of the side's heroes can play.
    std::vector<int> BasicsFor(Side side) const;
    void Draw(Side side, int cards, const std::string& drawnBy = {});
    void Discard(Side side, const std::vector<int>& cards);
    void Offer(Side side, int except);  // to take one back
    void Take(Side side, int card);
    // What only somebody could play who has fallen becomes vengeance: in the hand at once, in the deck when
    // it is drawn.
    void Avenge(Card& card) const;

    // Steps.
    int GrowthOf(const Cause& cause) const;  // of heals and states, with the level of who does it
    // Of a hero who plays a card; potions and cards in play heal what their labels say.
    int MoreHealedBy(const Cause& cause, bool grows) const;
    void ActOn(int unit, const Step& step, const Cause& cause, Witness& witness);
    void HealBy(int unit, const Step& step, const Cause& cause);
    void LiftFrom(int unit, const Step& step);
    void Place(int unit, const Step& step, const Cause& cause, Witness& witness);
    void ActOnPiles(const Step& step, const Cause& cause);
    void ActOnGround(const Step& step, const Cause& cause, Witness& witness);
    void LayGround(const Step& step, Tile at);

    // States.
    // Lays a card on somebody, or makes the same state on him stronger.
    void Lay(int number, int unit, int turns, const Cause& cause);
    void ShowTurns(Card& card) const;
    void Leave(int card);
    void LeaveAll(int card);  // and those like it
    // Cards in play that wait for this: "start", "end", "attack", "hit", "struck", "ally falls".
    void Trigger(const std::string& event, int unit, const Cause& cause, Witness& witness);
    void CountDown(Side side, bool harmful);
    void StandOnZones(Side side, Witness& witness);
    void CheckConditions();  // of cards that only hold in some places

    const Rulebook& _rules;
    BattleState _now{};
};
