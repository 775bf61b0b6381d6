// The steps of a scene: those that only show something, and those that change the battle or the player.
#include "battle/story/Names.h"
#include "battle/story/QuestionKind.h"
#include "battle/story/Scene.h"

#include <algorithm>
#include <set>

namespace {

using Codes = std::set<std::string, std::less<>>;

// While elements with these codes are shown, the player cannot act.
const Codes Talking{"nb", "nblack", "nblt", "nn", "nt"};
const Codes MayBeSkipped{"gc",   "gm",  "mus", "na", "nb", "nblack", "nblt", "nc",
                         "ncam", "nlm", "nn",  "nt", "nw", "obj",    "tut"};

// At the next try of a level, its opening leaves these out until the first question: words, camera moves and
// pauses. What follows an answer is always told: the player may have paid for it.
const Codes Telling{"nb", "ncam", "nn", "nt", "nw"};

// The time to read a banner with its subtitle.
double SecondsToRead(const Json& banner) {
    return 1.5 + double((banner["title"].Text() + banner["stitle"].Text()).size()) / 25;
}

// Whether the step discards a card, but there is none.
bool IsInVain(const Json& step, const Battle& battle) {
    const auto read = Step::Read(step);
    return read && read->Does == Step::Verb::Discard && battle.CardsFor(*read, {}).empty();
}

// Sorts the units for a push: the farthest in its direction goes first, so that it doesn't block the others.
void SortBy(Tile way, std::vector<int>& units, const BattleState& now) {
    std::ranges::stable_sort(units, std::greater(), [&](int unit) {
        const Tile at = now.Find(unit)->At;
        return at.X * way.X + at.Y * way.Y;
    });
}

}  // namespace

void Scene::Do(const Json& step, const Run& run) {
    const BattleState& now = run.Fight.Now();
    const std::string verb = step.AsMembers().empty() ? "" : step.AsMembers().front().Key;
    const Json& value = step[verb];
    if (verb == "t" || verb == "tlk" || verb == "ams") return Tell(step, run);
    if (verb == "unit") {
        const Unit* there = now.Find(value.Text());
        if (!there || there->IsGone) _level.Put(value.Text(), step, run.Fight);
    } else if (verb == "show" || verb == "remove" || verb == "side") {
        if (step.Has("dsins")) run.Stage.Show({{"dsins", 1}});
        for (const int unit : Names::Find(value, now)) {
            if (verb == "show") run.Fight.Show(unit);
            if (verb == "remove") run.Fight.Remove(unit);
            if (verb == "side") run.Fight.ChangeSide(unit, Level::ReadSide(step["to"].Text()));
        }
    } else if (verb == "pay") {
        Pay(value, run);
    } else if (verb == "get") {
        Get(step, run);
    } else if (verb == "note") {
        run.Player.Remember(value.Text());
    } else if (verb == "open") {
        run.Player.OpenArea(int(value.Int()));
        run.Stage.Show({{"t", "au"}, {"sk", 1}, {"areas", run.Player.Changes()["areas"]}});
    } else if (verb == "skip") {
        run.Player.SkipLevel(value.Text());
    } else if (verb == "end") {
        for (const char* key : {"title", "stitle"})
            if (step.Has(key)) _ending[key] = step[key];
        if (_outcome == Outcome::None)
            End(value.Text() == "on"     ? Outcome::Passed
                : value.Text() == "lost" ? Outcome::Lost
                                         : Outcome::Won);
    } else {
        Act(step, run);
    }
}

void Scene::Tell(const Json& element, const Run& run) {
    const std::string code = element["t"].Text();
    const bool isKnown = !_hasBegun && _questions == 0 && run.Player.Remembers(Opening());
    if (isKnown && Telling.contains(code)) return;
    const QuestionKind kind = KindOf(element);
    if (kind != QuestionKind::None)
        return Open(kind == QuestionKind::Shop ? WithoutSold(element) : element, run);
    const bool isRule = element.Has("ams");
    // A step that would have no effect is not announced.
    if (isRule && !_next.empty() && IsInVain(_next.back(), run.Fight)) return;
    Json shown = Names::Resolve(element, run.Fight.Now(), _outcome != Outcome::None);
    if (shown.IsNull()) return;
    if (Talking.contains(code) && !std::exchange(_isTalking, true)) shown["ngs"] = "Story";
    if (MayBeSkipped.contains(code)) shown["sk"] = 1;
    if (code == "gm" && !shown.Has("dur") && !isKnown) shown["dur"] = SecondsToRead(shown);
    if (code == "obj") _told["ob"] = element["txt"];
    if (code == "mus") _told["lm"] = element["lm"];
    if (code == "nlm") _told["lmd"][element["key"].Text()] = element["val"];
    if (code == "gc") _told["lo"][element["cmd"].At(0).Text()] = element["cmd"].At(1);
    // The text needs an element of its own, so that it is read before its effect: clients show the text of an
    // element last.
    if (isRule) shown["t"] = "x";
    run.Stage.Show(shown);
    if (isRule && !_next.empty() && !_next.back().Has("t")) run.Stage.Show({{"t", "x"}});
    if (code == "lg" || code == "eg") End(Outcome::Left);
}

void Scene::Act(const Json& step, const Run& run) {
    if (step["break"].IsList()) {
        for (const Json& tile : step["break"].AsItems()) Act({{"break", tile}}, run);
        return;
    }
    Json one = step;
    one.Remove("to");
    Cause cause;
    cause.Targets = Names::Find(step["to"], run.Fight.Now());
    if (step.Has("way")) SortBy(ReadTile(step["way"].Text()), cause.Targets, run.Fight.Now());
    if (const auto read = Step::Read(one)) run.Fight.Act(*read, cause, run.Stage);
}
