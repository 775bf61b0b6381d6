#pragma once
#include "battle/story/Answer.h"
#include "battle/told/Fight.h"

#include <optional>
#include <string>

class Journey;

// Cards in hand when the player's turns began, and the mana that was left when they ended, added up.
struct Hands {
    int Turns = 0, Choices = 0;  // turns in which several kinds of cards could be played
    int Own = 0, OwnPlayable = 0;
    int Basic = 0, BasicPlayable = 0;
    int Ends = 0, PowerLeft = 0;  // of each hero who stands
    void Add(const Hands& other);
};

// How a battle went.
struct Course {
    Outcome Ended = Outcome::None;
    int Rounds = 0;
    int Hurt = 0;  // in hundredths of all that the company can lose
    Hands Held{};
    int Orders = 0;          // none where a talk has settled it
    Json Load{}, Answers{};  // what a client was told, if it is asked for
};

// Plays a battle to its end as a client does, but with the rules at hand.
class Player {
  public:
    // A careful one judges as the opponent does. A plain one walks to the nearest enemy, strikes, and never
    // steps back.
    enum class Kind { Careful, Plain };
    static constexpr int LastRound = 25;

    Player(Kind kind, std::uint64_t seed) : _kind(kind), _choice{seed} {}
    Course Play(Fight& fight, Journey& journey, bool isRecorded);

  private:
    Order Decide(const Battle& battle) const;
    // One of those that are allowed, by chance.
    std::optional<Answer> Choose(const Fight& fight, const Journey& journey);

    Kind _kind;
    Dice _choice;
};
