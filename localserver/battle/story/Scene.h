#pragma once
#include "battle/story/Answer.h"
#include "battle/story/Level.h"
#include "battle/story/Stage.h"
#include "battle/story/Traveller.h"

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

// The story of one battle: plays the level's scenes when their time has come, and holds the question that is
// open. Looks at the battle itself to find out which scenes are due.
class Scene {
  public:
    explicit Scene(const Level& level);
    Scene(const Level& level, const Json& saved);
    Json Save() const;

    // Plays all scenes that are due, until one asks a question. False while a question is open.
    bool Play(Battle& battle, Stage& stage, Traveller& traveller);
    // Called at the end of a round: brings the next wave if it is due, and announces night and chests that
    // soon fall to dust.
    void EndRound(Battle& battle, Stage& stage);
    Outcome Judge(const Battle& battle) const;
    // Ends the battle with this outcome, whatever the board says and even if a question is open. Play then
    // begins the scene for it, "won" or "lost".
    void End(Outcome outcome);
    Outcome Ended() const { return _outcome; }
    int LastRound() const { return _level.LastRound(); }
    // The rewards of a victory: the level's, and those from broken chests, which have the key "chest".
    Json Earned(const Battle& battle) const;

    // ---- questions ----
    // Opens a question: writes the next number into its "bid", and shows it.
    void Ask(Json element, Stage& stage);
    const std::optional<Json>& Question() const { return _question; }
    bool IsOpen(const Answer& answer) const { return _question && answer.Question == _questions; }
    // Why this answer is not possible now, in words for the player; none if it is.
    std::optional<std::string> WhyNot(const Answer& answer, const Traveller& traveller) const;
    // Carries out the answer; the rest of the scene waits for Play.
    void Take(const Answer& answer, Battle& battle, Stage& stage, Traveller& traveller);

    // What clients need when they load the battle: the level's values, and what scenes have changed so far:
    // "tn", "to", "mo", "ob", "lm", "lmd", "lo", "plg".
    Json Load() const;

  private:
    struct Run {
        Battle& Fight;
        ::Stage& Stage;
        Traveller& Player;
    };

    bool FindDue(const Run& run);
    bool IsDue(std::size_t index, const BattleState& now) const;
    // Seconds to read the longest line of this turn's scenes about fallen units.
    double LastWords(int turn) const;
    bool Hold(const Json& conditions, const Run& run) const;  // checks one condition, or all of a list
    bool Holds(const std::string& condition, const Run& run) const;
    void Add(const Json& steps);  // puts the steps before all waiting ones
    void TellOfBasicCards(const Run& run);
    void Begin(const Run& run);
    // The note that the player has heard the words before the level's first turn.
    std::string Opening() const;

    void Do(const Json& step, const Run& run);
    void Tell(const Json& element, const Run& run);  // carries out a step that shows or asks something
    void Act(const Json& step, const Run& run);
    void Pay(const Json& price, const Run& run);
    // Gives rewards to the player; potions can be drunk in this battle.
    static void Give(const Json& rewards, const Run& run);
    void Get(const Json& step, const Run& run);
    void Open(const Json& authored, const Run& run);  // opens a question of the level
    void Buy(const Answer& answer, Json shop, const Run& run);
    int CountSold(const Json& shop, int place) const;
    Json WithoutSold(Json shop) const;
    void Choose(int card, const Json& asked, const Run& run);

    static constexpr int RoundsPerWave = 3;

    // In a level with a last round, the waves begin again after the last wave.
    bool IsEndless() const { return LastRound() > 0; }
    bool HasMoreWaves() const;
    // Updates and returns the counters of the waves that clients show.
    const Json& CountWaves(int round);

    const Level& _level;
    std::vector<Json> _next{};     // waiting steps; the last one is next
    std::map<int, int> _played{};  // the turn in which each scene was played, by its index in the level
    std::optional<Json> _question{};
    Json _asked{};                   // the open question from the level's file, with the steps of its answers
    std::set<std::string> _taken{};  // answers that were given before, and goods that were sold
    int _questions = 0;
    bool _isTalking = false;       // the story is told, and the player cannot act
    bool _hasBegun = false;        // the fight has begun, after the opening scene
    bool _hasSeenClan = false;     // the player was asked which member of his clan lends him a hero
    bool _hasSeenRewards = false;  // not saved: the battle is closed by the request that sets this
    int _wave = 1, _nextWave = 0;
    Json _told = Json::Object();    // what Load returns beside the level's own values
    Json _ending = Json::Object();  // the title and subtitle that clients show at the battle's end
    Outcome _outcome = Outcome::None;
};
