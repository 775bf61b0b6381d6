#pragma once
#include "battle/rules/Battle.h"
#include "battle/rules/Muster.h"
#include "battle/story/Level.h"
#include "battle/story/Scene.h"
#include "battle/told/Occasion.h"

#include <optional>
#include <string>

class CardList;
class Teller;

// One battle with all that belongs to it: its rules, the scenes of its level, the opponent, and what the
// client is told. It is read from the player's file for one request and written back with it. Every operation
// returns the "actions" of the reply, up to where the player has to decide.
class Fight {
  public:
    // Defenders come with a deck of their own, and the opponent plays it.
    Fight(const Rulebook& rules, const CardList& cards, Level level, const Party& party, Occasion occasion,
          std::uint64_t seed, const Party& defenders = {});
    Fight(const Rulebook& rules, const CardList& cards, const Json& saved);
    Fight(const Fight&) = delete;
    Fight& operator=(const Fight&) = delete;
    Json Save() const;

    // The reason, as the player reads it. What is refused has changed nothing.
    std::optional<std::string> WhyNoOrder() const;  // whatever it is
    std::optional<std::string> WhyNot(const Order& order) const;
    std::optional<std::string> WhyNot(const Answer& answer, const Traveller& traveller) const;

    bool IsOpen(const Answer& answer) const { return IsRepeated(answer) || _scene.IsOpen(answer); }

    Json Begin(Traveller& traveller);
    // A test can decide how the end of a turn ends the battle.
    Json Do(const Order& order, Traveller& traveller, Outcome decided = Outcome::None);
    // The same answer again gets the first reply again.
    Json Do(const Answer& answer, Traveller& traveller);
    bool IsRepeated(const Answer& answer) const {
        return answer.Question > 0 && _answered["question"].Int() == answer.Question;
    }
    // By a tester, by the clock, or because the player gives up.
    Json End(Outcome outcome, Traveller& traveller);

    // The reply that loads the battle: as it stands, or with the opponent's last turn to be seen again.
    Json Load() const;
    // A player who waits before this question has seen what led to it: the load does not tell that again.
    void SkipToQuestion();
    // The player comes back to it, with the potions that he has by now. False if these are those that he had.
    bool Return(const Traveller& traveller);
    // The player has seen how it ended: nothing is left of it.
    bool IsClosed() const { return _isClosed; }
    Outcome Ended() const { return _scene.Ended(); }
    // The one that has come last, counted from 1; 0 without waves.
    int Wave() const { return int(_scene.Load()["plg"]["WV"]["cwave"].Int()); }
    const BattleState& Now() const { return _battle.Now(); }
    const Battle& Field() const { return _battle; }
    const std::optional<Json>& Question() const { return _scene.Question(); }
    const Occasion& Where() const { return _occasion; }

  private:
    // Scenes, the opponent and turns, until the player has to decide.
    void GoOn(Teller& teller, Traveller& traveller);
    // The player may have bought potions, or spent them elsewhere, since his last order.
    void CountPotions(const Traveller& traveller);
    void Close(Teller& teller, Traveller& traveller);
    // Who defends the keep, and with which cards.
    void Introduce(Teller& teller) const;
    void BeginTurn(Teller& teller);
    // Tells it once, when the player has lost what he wanted to prove, or when it is open again.
    void WatchChallenge(Teller& teller, const Traveller& traveller);
    // A player who was told of a last round reads which one it is.
    void CountRounds(Teller& teller) const;
    // Takes over what the teller has to say: for the reply, and for the replay, where nothing is asked again.
    void Tell(Teller& teller);
    Json Finish(Teller& teller);

    const CardList& _cards;
    Level _level;
    Battle _battle;
    Scene _scene;
    Occasion _occasion;
    Json _told = Json::List();  // in this request
    // The battle before the last thing that was told, with that still to be played: for a player who left
    // before he saw it. Empty after an order that led to no question.
    Json _unseen{};
    Json _replay{};    // the load before the opponent's last turn, and that turn, until the next order
    Json _answered{};  // the last question, and the reply to its answer
    bool _isClosed = false, _isChallengeLost = false;
};
