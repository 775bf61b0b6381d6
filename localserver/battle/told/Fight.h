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

// One battle with its rules, the scenes of its level, the opponent, and what the client is told. It is read
// from the player's record for one request and saved with it. Begin, Do and End return the "actions" of the
// reply, up to the player's next decision.
class Fight {
  public:
    // `defenders`: the heroes of an attacked keep, whose deck the opponent plays.
    Fight(const Rulebook& rules, const CardList& cards, Level level, const Party& party, Occasion occasion,
          std::uint64_t seed, const Party& defenders = {});
    Fight(const Rulebook& rules, const CardList& cards, const Json& saved);
    Fight(const Fight&) = delete;
    Fight& operator=(const Fight&) = delete;
    Json Save() const;

    // Why an order or answer is refused, in words for the player; none if it is allowed. Changes nothing.
    std::optional<std::string> WhyNoOrder() const;  // why no order is possible now
    std::optional<std::string> WhyNot(const Order& order) const;
    std::optional<std::string> WhyNot(const Answer& answer, const Traveller& traveller) const;

    bool IsOpen(const Answer& answer) const { return IsRepeated(answer) || _scene.IsOpen(answer); }

    Json Begin(Traveller& traveller);
    // `decided`: a test ends the battle with this outcome.
    Json Do(const Order& order, Traveller& traveller, Outcome decided = Outcome::None);
    // An answer that is sent again gets the same reply again.
    Json Do(const Answer& answer, Traveller& traveller);
    bool IsRepeated(const Answer& answer) const {
        return answer.Question > 0 && _answered["question"].Int() == answer.Question;
    }
    // Ends the battle, because a tester orders it or its time is up.
    Json End(Outcome outcome, Traveller& traveller);

    // The reply that loads the battle. The player may not have seen the reply to his last order, or the
    // opponent's last turn. So the reply has the battle as it was before that, and the elements that show
    // what followed.
    Json Load() const;
    // Called when the player has seen what led to the open question: the next load shows only the question.
    void SkipToQuestion();
    // Called when the player comes back to the battle: updates the potions that he owns, unless a question is
    // open or the battle is over. False if nothing has changed.
    bool Return(const Traveller& traveller);
    // Whether the battle can be deleted. After a victory or defeat the player has to confirm first that he
    // has seen the end; after a test or another end he does not.
    bool IsClosed() const { return _isClosed; }
    Outcome Ended() const { return _scene.Ended(); }
    // The number of the last wave that has come, from 1; 0 without waves.
    int Wave() const { return int(_scene.Load()["plg"]["WV"]["cwave"].Int()); }
    const BattleState& Now() const { return _battle.Now(); }
    const Battle& Field() const { return _battle; }
    const std::optional<Json>& Question() const { return _scene.Question(); }
    const Occasion& Where() const { return _occasion; }

  private:
    // Plays scenes, the opponent's orders and turns until the player has to decide.
    void GoOn(Teller& teller, Traveller& traveller);
    // Updates the potions for this battle: the player may have bought or used some since his last order.
    void CountPotions(const Traveller& traveller);
    void Close(Teller& teller, Traveller& traveller);
    // Shows the defenders of a keep and its cards.
    void Introduce(Teller& teller) const;
    void BeginTurn(Teller& teller);
    // Announces once that the challenge is lost, or that it goes on after heroes were brought back.
    void WatchChallenge(Teller& teller, const Traveller& traveller);
    // Shows "Turn 3 of 12" in battles with a last round.
    void CountRounds(Teller& teller) const;
    // Adds the teller's elements to the reply, and all but questions to the replay.
    void Tell(Teller& teller);
    Json Finish(Teller& teller);

    const CardList& _cards;
    Level _level;
    Battle _battle;
    Scene _scene;
    Occasion _occasion;
    Json _told = Json::List();  // the elements for this request's reply
    // For a player who left before he saw the last reply: the battle as it was before it, and the reply's
    // elements, which are still to be shown. Empty if his last order led to nothing that he has to answer.
    Json _unseen{};
    // The reply that loads the battle as it was before the opponent's last turn, and the elements of that
    // turn. Kept until the player's next order.
    Json _replay{};
    Json _answered{};  // the last question, and the reply to its answer
    bool _isClosed = false, _isChallengeLost = false;
};
