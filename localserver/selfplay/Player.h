#pragma once
#include "battle/story/Answer.h"
#include "battle/told/Fight.h"

#include <optional>
#include <string>

class Journey;

// Sums over all turns: cards in hand at the beginning, and mana that was left at the end.
struct Hands {
    int Turns = 0, Choices = 0;  // all turns, and those in which several kinds of cards could be played
    int Own = 0, OwnPlayable = 0;
    int Basic = 0, BasicPlayable = 0;
    int Ends = 0, PowerLeft = 0;  // heroes at the ends of turns, and their unused mana
    void Add(const Hands& other);
};

// The result of a battle.
struct Course {
    Outcome Ended = Outcome::None;
    int Rounds = 0;
    int Hurt = 0;  // life that the heroes have lost, in percent of their life at the beginning
    Hands Held{};
    int Orders = 0;          // 0 if a dialogue has ended the battle without a fight
    Json Load{}, Answers{};  // the replies to clients, if they are recorded
    Json Positions{};        // the replies that load the battle before the later orders of each turn
};

// Plays a battle to its end. Gives the same orders and answers as a client, but asks the rules directly.
class Player {
  public:
    // A careful player decides like the opponent. A plain one attacks with units that have a target in reach
    // without a move, and lets the others walk towards an enemy.
    enum class Kind { Careful, Plain };
    static constexpr int LastRound = 25;

    Player(Kind kind, std::uint64_t seed) : _kind(kind), _choice{seed} {}
    Course Play(Fight& fight, Journey& journey, bool isRecorded);

  private:
    Order Decide(const Battle& battle) const;
    // A random one of the allowed answers; none without any.
    std::optional<Answer> Choose(const Fight& fight, const Journey& journey);

    Kind _kind;
    Dice _choice;
};
