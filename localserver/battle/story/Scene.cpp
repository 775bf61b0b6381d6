// When scenes begin, and how their state is saved.
#include "battle/story/Scene.h"

#include "battle/story/Condition.h"
#include "battle/story/QuestionKind.h"

#include <algorithm>
#include <ranges>

namespace {

constexpr const char *PlainMusic = "battle_road", *KnowsBasicCards = "basic cards";

// Splits "turn 3" into "turn" and "3".
std::pair<std::string, std::string> Split(const std::string& when) {
    // Only the first space splits. A word alone, such as "start", gets an empty second part.
    const std::size_t space = when.find(' ');
    return {when.substr(0, space), space == std::string::npos ? "" : when.substr(space + 1)};
}

// One standing hero on this ground is enough here, while the goal "reach" in Judge waits for all
// standing heroes.
bool HasReached(const BattleState& now) {
    return std::ranges::any_of(now.Units, [&](const Unit& unit) {
        return unit.Stands() && unit.IsHero() && unit.Owner == Side::Player &&
               now.Ground.HasGround(unit.At, 'y');
    });
}

// Collects keys instead of ids, because steps name their units as the level does. A unit without a
// key cannot be named and is left out.
Json FallenHeroes(const BattleState& now) {
    Json fallen = Json::List();
    for (const Unit& unit : now.Units)
        if (unit.LiesWhenFallen() && unit.Owner == Side::Player && unit.Life <= 0 && !unit.Key.empty())
            fallen.Add(unit.Key);
    return fallen;
}

}  // namespace

// The order matters: "tags" goes into the "lo" that was set just before, and CountWaves reads
// _nextWave. The title becomes the first waiting step, so Play shows it before it looks for any
// scene.
Scene::Scene(const Level& level) : _level(level), _nextWave(int(level["every"].Int(RoundsPerWave))) {
    _told["lm"] = level.Authored().Has("music") ? level["music"] : Json(PlainMusic);
    _told["lmd"] = level.Authored().Has("lmd") ? level["lmd"] : Json::Object();
    _told["lo"] = level.Authored().Has("lo") ? level["lo"] : Json::Object();
    if (level.Authored().Has("tags")) _told["lo"]["tags"] = level["tags"];
    if (level.Authored().Has("waves")) CountWaves(1);
    if (level.Authored().Has("title"))
        Add(Json::List(
            {{{"t", "gm"}, {"title", level["title"]}, {"stitle", level["stake"]}, {"look", "banner"}}}));
}

// Reads back what Save has written, so a new field has to be added in both places. The level must
// have its scenes in the same order as when the state was saved, since _played refers to them by
// index.
Scene::Scene(const Level& level, const Json& saved)
    : _level(level),
      _next(saved["next"].AsItems()),
      _asked(saved["asked"]),
      _questions(int(saved["questions"].Int())),
      _isTalking(saved["talking"].Int() == 1),
      _hasBegun(saved["begun"].Int() == 1),
      _hasSeenClan(saved["seenClan"].Int() == 1),
      _wave(int(saved["wave"].Int())),
      _nextWave(int(saved["nextWave"].Int())),
      _told(saved["told"]),
      _ending(saved["ending"]),
      _outcome(Outcome(saved["outcome"].Int())) {
    // Set only if a question was saved: even a null in _question would count as open, and Play
    // would wait for an answer.
    if (saved.Has("question")) _question = saved["question"];
    for (const Json& one : saved["played"].AsItems()) _played[int(one.At(0).Int())] = int(one.At(1).Int());
    for (const Json& one : saved["taken"].AsItems()) _taken.insert(one.Text());
}

Json Scene::Save() const {
    Json saved{{"next", _next},
               {"asked", _asked},
               {"questions", _questions},
               {"talking", int(_isTalking)},
               {"begun", int(_hasBegun)},
               {"seenClan", int(_hasSeenClan)},
               {"wave", _wave},
               {"nextWave", _nextWave},
               {"told", _told},
               {"ending", _ending},
               {"outcome", int(_outcome)},
               {"taken", Json::ListOf(_taken)},
               {"played", Json::List()}};
    // The keys of a JSON object are text, so the map is saved as pairs: [2, 5] means that scene 2
    // was played in turn 5.
    for (const auto& [scene, turn] : _played) saved["played"].Add(Json::List({scene, turn}));
    if (_question) saved["question"] = *_question;
    return saved;
}

// Each pass of the loop does one thing: it offers cards, carries out the next waiting step, or
// lets FindDue queue the steps of one more scene. Cards go first, so they can interrupt a scene.
// The loop ends when a question opens or nothing more is due.
bool Scene::Play(Battle& battle, Stage& stage, Traveller& traveller) {
    const Run run{battle, stage, traveller};
    if (!_hasBegun) TellOfBasicCards(run);
    while (!_question) {
        if (!battle.Now().Offered.empty()) {
            Open({{"t", CodeOf(QuestionKind::Card)},
                  {"title", "From the pile"},
                  {"skip", 0},  // the player has paid mana for the choice, so he cannot skip it
                  {"cards", Json::ListOf(battle.Now().Offered)}},
                 run);
        } else if (!_next.empty()) {
            // Taken out of _next before it is carried out, since a step may add others to _next
            // and so move its items in memory.
            const Json step = std::move(_next.back());
            _next.pop_back();
            Do(step, run);
        } else if (!FindDue(run)) {
            break;
        }
    }
    if (_question) return false;
    // Once the battle is decided, the fight neither begins nor goes on, so the steps below are
    // skipped.
    if (_outcome != Outcome::None) return true;
    // Reached only when the opening scenes are through. Begin may ask for a helper; the call of
    // Play after the answer then skips Begin and gets to the line that starts the combat.
    if (!_hasBegun) Begin(run);
    if (_question) return false;
    if (std::exchange(_isTalking, false)) stage.Show({{"t", "x"}, {"ngs", "Combat"}, {"sk", 1}});
    return true;
}

// Tells a player once, before the first scene, that basic cards fill up his deck. Levels with tutorials
// ("tags") leave that out.
void Scene::TellOfBasicCards(const Run& run) {
    const bool isFilledUp = run.Fight.Now().PilesOf(Side::Player).FilledUp > 0;
    if (!isFilledUp || _level.Authored().Has("tags") || run.Player.Remembers(KnowsBasicCards)) return;
    run.Stage.Show({{"t", "csds"}, {"sk", 1}});
    // Until the fight begins, each call of Play comes by here, also after a question in the
    // opening scene. This note keeps the message from being shown again.
    run.Player.Remember(KnowsBasicCards);
}

void Scene::Begin(const Run& run) {
    // Set before the question is opened, so that the fight does not begin a second time after the
    // answer.
    _hasBegun = _isTalking = true;
    if (_level.Authored().Has("title")) run.Player.Remember(Opening());
    if (!_hasSeenClan && run.Player.HasHelpers()) Open({{"t", CodeOf(QuestionKind::Helper)}}, run);
}

std::string Scene::Opening() const { return "heard " + _level["title"].Text(); }

void Scene::Add(const Json& steps) {
    // The back of _next is played first, so steps are pushed in reverse: adding A and B while C
    // waits leaves C, B, A, which plays as A, B, C.
    for (const Json& step : steps.AsItems() | std::views::reverse) _next.push_back(step);
}

// Queues the first scene in the order of the file that is due and whose conditions hold. Play asks
// again when the queue is empty, so several scenes due at once are played one after another.
bool Scene::FindDue(const Run& run) {
    const BattleState& now = run.Fight.Now();
    const auto& scenes = _level["scenes"].AsItems();
    for (std::size_t index = 0; index < scenes.size(); ++index) {
        const Json& scene = scenes[index];
        // A scene whose "if" fails is not marked as played, so it gets another chance for as long
        // as it is due.
        if (!IsDue(index, now) || !Hold(scene["if"], run)) continue;
        // Marked before its steps are played. Otherwise the next search would find the same scene
        // again.
        _played[int(index)] = now.Turn;
        Json steps = Json::List();
        if (const double words = scene["when"].Text() == "won" ? LastWords(now.Turn) : 0; words > 0)
            steps.Add({{"t", "nw"}, {"sk", 1}, {"dtn", words}});
        if (const Json fallen = FallenHeroes(now); scene["when"].Text() == "won" && fallen.Size() > 0)
            // Fallen heroes stand up, since they may speak in this scene.
            steps.Add({{"t", "nc"}, {"hid", fallen}, {"cmd", "state=rise"}});
        for (Json step : scene["do"].AsItems()) {
            const auto [word, who] = Split(scene["when"].Text());
            // In a scene for "fallen nib", "last" becomes "nib". Names::Resolve then keeps his
            // lines although he is dead.
            if (step.Has("tlk") && word == "fallen") step["last"] = who;
            steps.Add(std::move(step));
        }
        Add(steps);
        return true;
    }
    return false;
}

// The scene of a victory waits for so many seconds: the player still reads what was said about fallen units.
double Scene::LastWords(int turn) const {
    // One second, and one more for every 25 bytes of the longest line, with the speaker's name and
    // the bars: "nib|My map!|ORC" has 15 bytes and gives 1.6 seconds. Without such a line the
    // result is 0, and no pause is added.
    double seconds = 0;
    const auto& scenes = _level["scenes"].AsItems();
    for (const auto& [index, played] : _played) {
        const Json& scene = scenes[std::size_t(index)];
        if (played != turn || !scene["when"].Text().starts_with("fallen")) continue;
        for (const Json& step : scene["do"].AsItems())
            for (const Json& line : step["tlk"].AsItems())
                seconds = std::max(seconds, 1 + double(line.Text().size()) / 25);
    }
    return seconds;
}

bool Scene::IsDue(std::size_t index, const BattleState& now) const {
    const auto [word, rest] = Split(_level["scenes"].At(index)["when"].Text());
    const auto played = _played.find(int(index));
    // A scene is played once, except for "every", which may come again in a later turn. The turn
    // is compared because Play asks several times within one turn.
    if (played != _played.end() && (word != "every" || played->second == now.Turn)) return false;
    // After the end, only scenes about the end are due, even if others have not been played.
    if (_outcome != Outcome::None)
        return _outcome == Outcome::Won ? word == "won" || (word == "rewarded" && _hasSeenRewards)
                                        : _outcome == Outcome::Lost && word == "lost";
    if (word == "start") return now.Turn == 0;
    if (word == "reached") return HasReached(now);
    const int number = int(Json(rest).Int());
    if (word == "turn") return now.Turn == number && !now.IsTurnOver;
    // The max avoids a division by 0 for an "every" without a number, which then comes in each
    // round. "every 3" comes in rounds 3, 6 and so on, in the enemy's turn.
    if (word == "every")
        return now.Active() == Side::Enemy && !now.IsTurnOver && now.Round() % std::max(number, 1) == 0;
    // Stays due after its wave, so that a condition which holds only later can still let the scene
    // play.
    if (word == "wave") return _wave >= number;
    const Unit* unit = now.Find(rest);
    if (word == "fallen") return unit && unit->Life <= 0;
    // Doubling avoids rounding: with an Own.Life of 25, a unit is hurt at 12 but not yet at 13.
    return word == "hurt" && unit && unit->Stands() && unit->Life * 2 <= unit->Own.Life;
}

bool Scene::Hold(const Json& conditions, const Run& run) const {
    // A scene without "if" always passes, and so does one with an empty list.
    if (!conditions.IsList()) return conditions.IsNull() || Holds(conditions.Text(), run);
    return std::ranges::all_of(conditions.AsItems(), [&](const Json& one) { return Holds(one.Text(), run); });
}

bool Scene::Holds(const std::string& condition, const Run& run) const {
    constexpr std::string_view Not = "no ";
    if (condition.starts_with(Not)) return !Holds(condition.substr(Not.size()), run);
    if (condition.find(':') != std::string::npos) return Meets(condition, run.Player);
    // A unit in the battle hides a note of the same name. For a hero it is enough to take part,
    // even if he has fallen; other units have to stand. Only a name without a unit is looked up in
    // the player's notes.
    const Unit* unit = run.Fight.Now().Find(condition);
    return unit ? unit->IsHero() || unit->Stands() : run.Player.Remembers(condition);
}

Json Scene::Load() const {
    // Clients show the light, the fog and other optional parts of a board only if "to" names them.
    const std::string options = _level["options"].Text();
    // Options "fog" give "light,fog". The mode remains "Story" until the fight has begun and the
    // talking is over.
    Json load{{"tn", _level["board"]},
              {"to", options.empty() ? "light" : "light," + options},
              {"mo", _isTalking || !_hasBegun ? "Story" : "Combat"}};
    load.Merge(_told);
    return load;
}
