// Waves, and when a battle is won or lost.
#include "battle/story/Scene.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr double LookAtNewcomers = 0.7;  // seconds for which the camera shows new units

template <class Counts>
bool HasAny(const Battle& battle, Counts&& counts) {
    return std::ranges::any_of(battle.Now().Units, counts);
}

// Whether the unit is a living enemy, also a hidden one, but no chest.
bool IsFoe(const Unit& unit) {
    // Chests are left out because a closed one would otherwise delay the next wave and keep the
    // battle from being won.
    return unit.Owner == Side::Enemy && unit.Life > 0 && !unit.IsGone && !unit.IsChest;
}

// Chests fall to dust after four rounds: announces the last turn, and the end.
void TellOfChests(const BattleState& now, Stage& stage) {
    constexpr const char *Last = "Crack. The chest lasts one more turn.",
                         *Gone = "The chest falls to dust. Its loot is lost.";
    for (const Unit& unit : now.Units) {
        if (!unit.IsChest || !unit.Stands()) continue;
        // For a chest with Until 12, turns 9 and 10 give 2 and 1 and announce the last turn; turn
        // 11 gives 0 and announces the end. This only shows messages and does not touch the chest.
        const int turns = unit.Until - now.Turn - 1;
        if (turns == 1 || turns == 2)
            stage.Show({{"t", "nt"}, {"sk", 1}, {"hid", unit.ID}, {"txt", Last}});
        else if (turns <= 0)
            stage.Show({{"t", "nb"}, {"sk", 1}, {"txt", Json::List({Gone})}});
    }
}

// Announces night 3 rounds before it takes life for the first time, and each time that it does.
void TellOfNight(const Battle& battle, Stage& stage) {
    constexpr int RoundsOfDusk = 3;
    const int taken = battle.TakenByNight();
    // Silent in all other rounds: if FirstNight were 20, the warning would come in round 17.
    if (taken == 0 && battle.Now().Round() + RoundsOfDusk != Battle::FirstNight) return;
    const std::string text = taken > 0 ? "The night takes " + std::to_string(taken) + " life from everybody."
                                       : "It gets dark. After " + std::to_string(RoundsOfDusk) +
                                             " more turns the night takes life from everybody.";
    stage.Show({{"t", "x"}, {"ams", Json::List({text})}});
    stage.Show({{"t", "x"}});  // an empty element, so that the text is read before units are hurt
}

// Groups the units of a wave for the camera: each stands within 7 tiles of its group's first.
std::vector<Json::Items> GroupsOf(const Json& wave) {
    constexpr int Apart = 7;
    std::vector<Json::Items> groups;
    for (const Json& unit : wave.AsItems()) {
        const Tile at = ReadTile(unit["at"].Text());
        const auto isNear = [at](const Json::Items& group) {
            const Tile first = ReadTile(group.front()["at"].Text());
            // Only the distance to the group's first unit counts, the larger one of X and Y. Units
            // in a row at X 0, 7 and 14 make two groups: the second joins the first, but the third
            // is 14 away from it. So the order of the units in the wave matters.
            return std::max(std::abs(first.X - at.X), std::abs(first.Y - at.Y)) <= Apart;
        };
        const auto group = std::ranges::find_if(groups, isNear);
        group == groups.end() ? groups.push_back({unit}) : group->push_back(unit);
    }
    return groups;
}

// The middle of the rectangle around all units of the group.
Tile MiddleOf(const Json::Items& group) {
    // Needs a group with at least one unit. The result is not an average: units at X 2, 3 and 8
    // give 5, so a crowd on one side does not pull the camera away from the others.
    Tile least = ReadTile(group.front()["at"].Text()), most = least;
    for (const Json& unit : group) {
        const Tile at = ReadTile(unit["at"].Text());
        least = {std::min(least.X, at.X), std::min(least.Y, at.Y)};
        most = {std::max(most.X, at.X), std::max(most.Y, at.Y)};
    }
    return {(least.X + most.X) / 2, (least.Y + most.Y) / 2};
}

bool Leads(const Unit& unit) { return unit.Stands() && unit.IsHero() && unit.Owner == Side::Player; }

}  // namespace

// _wave is 1 before any wave has come and grows with each. With 3 waves it is 4 after the last
// one, and the level has no more.
bool Scene::HasMoreWaves() const {
    const int waves = int(_level["waves"].Size());
    return waves > 0 && (IsEndless() || _wave <= waves);
}

const Json& Scene::CountWaves(int round) {
    // With a wave every 3 rounds, the first call, for round 1, gives "nwt" 6 and "mf" 0. "mf"
    // becomes 1 when the counters are made for round 3. Without further waves both are 0.
    const int next = HasMoreWaves() ? _nextWave : 0;
    return _told["plg"] = {{"WV",
                            {{"cwave", _wave},
                             {"tpw", _level["every"].Int(RoundsPerWave)},
                             {"nwt", next * 2},
                             {"mf", int(next == round)}}}};
}

void Scene::EndRound(Battle& battle, Stage& stage) {
    const int round = battle.Now().Round();
    if (Judge(battle) == Outcome::None) {
        TellOfChests(battle.Now(), stage);
        TellOfNight(battle, stage);
    }
    const auto& waves = _level["waves"].AsItems();
    if (waves.empty() || Judge(battle) != Outcome::None || (IsEndless() && round >= LastRound())) return;
    // A wave also comes early when no foe is left. The next one is then counted from this round:
    // after a wave in round 4, with one every 3 rounds, it is due in round 7.
    const bool comes = HasMoreWaves() && (round >= _nextWave || !HasAny(battle, IsFoe));
    if (comes) _nextWave = round + int(_level["every"].Int(RoundsPerWave));
    // Chosen before _wave grows. The remainder starts over in an endless level: with 3 waves,
    // _wave 4 takes the first again. It also keeps the index valid after the last wave of other
    // levels.
    const Json& wave = waves[std::size_t(_wave - 1) % waves.size()];
    _wave += comes;
    // Kept as text, since CountWaves overwrites these counters; without a new wave they are shown
    // only if they have changed.
    const std::string before = _told["plg"].Print();
    const Json counters = CountWaves(round + 1);
    if (!comes) {
        if (counters.Print() != before) stage.Show(counters);
        return;
    }
    // HasMoreWaves already counts the wave that is coming now, so the last wave of a level gets
    // "m" unless it has a leader.
    const char* const type = Level::HasLeader(wave) ? "b" : IsEndless() || !HasMoreWaves() ? "m" : "v";
    Json element{{"t", "wv"}, {"wavenum", _wave}, {"type", type}};
    element.Merge(counters);
    stage.Show(element);
    for (const Json::Items& group : GroupsOf(wave)) {
        // The camera moves first, so that the units of this group appear in view, and then rests
        // on them before it goes to the next group.
        stage.Show({{"t", "ncam"}, {"sk", 1}, {"p", Text(MiddleOf(group))}});
        for (const Json& authored : group) _level.Put(authored["id"].Text(), authored, battle);
        stage.Show({{"t", "nw"}, {"sk", 1}, {"dtn", LookAtNewcomers}});
    }
}

void Scene::End(Outcome outcome) {
    _outcome = outcome;
    // Play carries out waiting steps and waits for open questions before it looks for scenes, so
    // both have to go for the final scene to begin at once.
    _next.clear();
    _question.reset();
}

Outcome Scene::Judge(const Battle& battle) const {
    if (_outcome != Outcome::None) return _outcome;
    // Comes before all goals: if the last hero and the last foe fall together, the battle is lost.
    if (!HasAny(battle, Leads)) return Outcome::Lost;
    const BattleState& now = battle.Now();
    const std::string goal = _level["goal"].Text();
    // An endless level is won by surviving its last round: with LastRound 10, in round 11. Its
    // "goal" is not looked at.
    if (IsEndless()) return now.Round() > LastRound() ? Outcome::Won : Outcome::None;
    if (goal.starts_with("fell ")) {
        const Unit* leader = now.Find(goal.substr(5));
        // A leader who has not come yet is not found, and so does not count as fallen.
        if (leader && leader->Life <= 0) return Outcome::Won;
    }
    const auto isAway = [&](const Unit& unit) { return Leads(unit) && !now.Ground.HasGround(unit.At, 'y'); };
    // At least one hero stands here, as checked above, so "nobody is away" cannot be true merely
    // because nobody is left.
    if (goal == "reach" && !HasAny(battle, isAway)) return Outcome::Won;
    return HasMoreWaves() || HasAny(battle, IsFoe) ? Outcome::None : Outcome::Won;
}

Json Scene::Earned(const Battle& battle) const {
    Json rewards = _level["won"].IsList() ? _level["won"] : Json::List();
    for (const Unit& unit : battle.Now().Units) {
        if (!unit.IsChest || unit.Life > 0) continue;
        // A copy, so that adding "chest" leaves the level unchanged. An empty chest has no "t" and
        // brings nothing.
        Json inside = _level["units"][unit.Key]["holds"];
        inside["chest"] = unit.Figure;
        if (inside.Has("t")) rewards.Add(std::move(inside));
    }
    return rewards;
}
