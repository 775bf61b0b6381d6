/*
 * Compares what each reply tells the player with the state of the battle, and collects a sentence
 * for each contradiction. Hear must get the replies in order, after the fight has taken them in:
 * it judges them by the state before and after the request, then keeps the new state for the next
 * call. The objective, the darkness and the title are remembered from earlier replies.
 */
#include "localserver/Words.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <utility>

namespace {

// Finds a number word right before `of`: "three rounds" gives 3 and "no waves" gives 0. Capitals,
// numbers above nine and a singular "one round" are not found, and -1 makes the caller skip its
// check.
int NumberIn(const std::string& text, const std::string& of) {
    static const std::vector<std::string> Numbers{"no",   "one", "two",   "three", "four",
                                                  "five", "six", "seven", "eight", "nine"};
    for (std::size_t number = 0; number < Numbers.size(); ++number)
        if (text.find(Numbers[number] + " " + of) != std::string::npos) return int(number);
    return -1;
}

// Names of units in announced rules, and the IDs of the same units in their levels.
const std::map<std::string, std::string> Known{{"steward", "fairhand"}, {"Dozen", "dozen"}};

}  // namespace

// The fight is only referred to and must outlive this object, while the state is copied so that it
// can be compared later.
Words::Words(const Fight& fight, std::string level)
    : _fight(fight), _level(std::move(level)), _before(fight.Now()) {}

void Words::Expect(bool holds, const std::string& words) {
    if (!holds) _broken.push_back(_level + ": " + words);
}

void Words::Hear(const Json& told) {
    for (std::size_t i = 0; i < told.Size(); ++i) {
        const Json& element = told.At(i);
        const std::string code = element["t"].Text();
        if (code == "nt" && element.Has("hid")) HearSpeaker(int(element["hid"].Int()), element);
        for (const Json& line : element["tlk"].AsItems()) HearSpeaker(std::atoi(line.Text().c_str()), line);
        // What a rule does is told in the element that follows it.
        for (const Json& rule : element["ams"].AsItems()) HearRule(rule.Text(), told.At(i + 1));
        if (code == "obj") _objective = element["txt"].Text();
        if (code == "nlm" && element["key"].Text() == "lights") _isDark = element["val"].Text() != "0";
        if (code == "egf") _hasTitle = element.Has("title");
    }
    // The light is compared only while the battle goes on and no question is open.
    if (_fight.Ended() != Outcome::None)
        CheckEnd();
    else if (!_fight.Question())
        Expect((_fight.Now().Sight > 0) == _isDark, "its lights tell how far one sees");
    // This has to come last, since the checks above ask who had fallen before the request.
    _before = _fight.Now();
}

bool Words::HadFallen(const Unit* unit) const { return unit && (unit->Life <= 0 || unit->IsGone); }

void Words::HearSpeaker(int unit, const Json& element) {
    const Unit* now = _fight.Now().Find(unit);
    const bool isOver = _fight.Ended() != Outcome::None;
    // One who falls during this very request may still speak, and so may one who has risen again
    // by its end.
    Expect(isOver || !HadFallen(_before.Find(unit)) || (now && now->Stands()),
           "a fallen one speaks: " + element.Print());
}

void Words::HearRule(const std::string& rule, const Json& next) {
    for (const auto& [name, unit] : Known)
        if (rule.find(name) != std::string::npos)
            Expect(!HadFallen(_before.Find(unit)), "who has fallen does it: " + rule);
    // The cards may be spread over several "dc" changes, so they are added up.
    std::size_t thrown = 0;
    for (const Json& change : next["ccs"].AsItems())
        if (change["t"].Text() == "dc") thrown += change["cs"].Size();
    if (rule.find("a card from your hand") != std::string::npos)
        Expect(thrown == 1, rule + " " + std::to_string(thrown));
    if (rule.find("a card from play") != std::string::npos)
        Expect(next["ex"].Size() == 1, rule + " " + next["ex"].Print());
}

void Words::CheckEnd() {
    if (_fight.Ended() != Outcome::Won) return;
    const BattleState& now = _fight.Now();
    const int rounds = NumberIn(_objective, "rounds"), waves = NumberIn(_objective, "waves");
    // A battle won by lasting three rounds ends when round 4 has begun.
    if (rounds >= 0) Expect(now.Round() == rounds + 1, _objective + " " + std::to_string(now.Round()));
    if (waves >= 0) Expect(_fight.Wave() == waves, _objective + " " + std::to_string(_fight.Wave()));
    const bool hasFoes = std::ranges::any_of(now.Units, [](const Unit& unit) {
        return unit.Owner == Side::Enemy && unit.Stands() && !unit.IsChest;
    });
    const bool isAsked = _fight.Question() && (*_fight.Question())["t"].Text() == "egf";
    // Foes may still stand after a victory by rounds, but then the end needs a title of its own.
    // Chests do not count as foes.
    Expect(!isAsked || !hasFoes || _hasTitle, "\"You have defeated the enemy!\", who still stands");
}
