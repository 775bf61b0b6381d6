#pragma once
#include "battle/story/Answer.h"
#include "battle/story/Level.h"
#include "battle/story/Stage.h"
#include "battle/story/Traveller.h"

#include <optional>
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
    // Decided, whatever the board says or somebody still asks. The scenes "won" and "lost" wait for it.
    void End(Outcome outcome);
    Outcome Ended() const { return _outcome; }

    // ---- questions ----
    // Opens one, whoever asks, and shows it with a new "bid".
    void Ask(Json element, Stage& stage);
    const std::optional<Json>& Question() const { return _question; }
    // Why this cannot be answered now, as the player reads it.
    std::optional<std::string> WhyNot(const Answer& answer, const Traveller& traveller) const;
    // What was chosen happens; the rest of the scene waits for Play.
    void Take(const Answer& answer, Battle& battle, Stage& stage, Traveller& traveller);

    // What a load tells in place of scenes that have played: "ob", "lm", "lmd", "lo", "plg".
    Json Load() const;

  private:
    void Do(const Json& step, Battle& battle, Stage& stage, Traveller& traveller);

    const Level& _level;
    std::vector<Json> _next{};   // steps that wait, the next one last
    std::vector<int> _played{};  // scenes, by their place in the level
    std::optional<Json> _question{};
    int _questions = 0;
    int _wave = 1;
    Outcome _outcome = Outcome::None;
};
