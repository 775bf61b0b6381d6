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

// The story of one battle: plays the scenes of its level when the battle has come to them, and holds the one
// question that may be open. It finds out by looking at the battle, so that no rule has to tell it.
class Scene {
  public:
    explicit Scene(const Level& level);
    Scene(const Level& level, const Json& saved);
    Json Save() const;

    // Plays all that the battle has set off, up to a question. False as long as one is open.
    bool Play(Battle& battle, Stage& stage, Traveller& traveller);
    // The waves of a round that has ended, before the next turn begins.
    void EndRound(Battle& battle, Stage& stage);
    Outcome Judge(const Battle& battle) const;
    // Ends the battle with this outcome, whatever the board says and even if a question is open. Then "won"
    // or "lost" plays.
    void End(Outcome outcome);
    Outcome Ended() const { return _outcome; }
    int LastRound() const { return _level.LastRound(); }
    // What a victory pays: the reward of the level, and with "chest" what lay in chests that were broken.
    Json Earned(const Battle& battle) const;

    // ---- questions ----
    // Opens one for any player who asks, and shows it with a new "bid".
    void Ask(Json element, Stage& stage);
    const std::optional<Json>& Question() const { return _question; }
    bool IsOpen(const Answer& answer) const { return _question && answer.Question == _questions; }
    // Why this cannot be answered now, as the player reads it.
    std::optional<std::string> WhyNot(const Answer& answer, const Traveller& traveller) const;
    // What was chosen happens; the rest of the scene waits for Play.
    void Take(const Answer& answer, Battle& battle, Stage& stage, Traveller& traveller);

    // What a load tells of the level, and in place of scenes that have played: "tn", "to", "mo", "ob", "lm",
    // "lmd", "lo", "plg".
    Json Load() const;

  private:
    struct Run {
        Battle& Fight;
        ::Stage& Stage;
        Traveller& Player;
    };

    bool FindDue(const Run& run);
    bool IsDue(std::size_t index, const BattleState& now) const;
    double LastWords(int turn) const;                         // seconds
    bool Hold(const Json& conditions, const Run& run) const;  // one, or all of a list
    bool Holds(const std::string& condition, const Run& run) const;
    void Add(const Json& steps);  // they come before all that waits
    void TellOfBasicCards(const Run& run);
    void Begin(const Run& run);

    void Do(const Json& step, const Run& run);
    void Tell(const Json& element, const Run& run);  // what only shows
    void Act(const Json& step, const Run& run);
    void Pay(const Json& price, const Run& run);
    // The player's for good, and at hand in this battle.
    static void Give(const Json& rewards, const Run& run);
    void Get(const Json& step, const Run& run);
    void Open(const Json& authored, const Run& run);  // a question of the level
    void Buy(const Answer& answer, Json shop, const Run& run);
    int CountSold(const Json& shop, int place) const;
    Json WithoutSold(Json shop) const;
    void Choose(int card, const Json& asked, const Run& run);

    static constexpr int RoundsPerWave = 3;

    // Waves begin anew until the last round has ended.
    bool IsEndless() const { return LastRound() > 0; }
    bool HasMoreWaves() const;
    // Keeps and returns the counters of the waves as they are in this round.
    const Json& CountWaves(int round);

    const Level& _level;
    std::vector<Json> _next{};     // steps that wait, the next one last
    std::map<int, int> _played{};  // scenes, by their place in the level, and the turn
    std::optional<Json> _question{};
    Json _asked{};                   // the open question as the level has it, with what its answers do
    std::set<std::string> _taken{};  // answers that were given before, and goods that were sold
    int _questions = 0;
    bool _isTalking = false;    // the board belongs to the story, nobody acts
    bool _hasBegun = false;     // the fight, after the opening
    bool _hasSeenClan = false;  // the player was asked who of it comes along
    bool _hasSeenRewards = false;
    int _wave = 1, _nextWave = 0;
    Json _told = Json::Object();    // what a load has to repeat
    Json _ending = Json::Object();  // the last banner
    Outcome _outcome = Outcome::None;
};
