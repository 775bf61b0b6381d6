#include "battle/opponent/Judgement.h"
#include "battle/rules/Rulebook.h"
#include "battle/story/Levels.h"
#include "battle/told/Fight.h"
#include "localserver/Mirror.h"
#include "play/Parties.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

namespace {

using Names = std::set<std::string>;

const CardList& Cards() {
    static const CardList cards(SOURCE_DIR "/content/cards/cards.json");
    return cards;
}

const Rulebook& Rules() {
    static const Rulebook rules = Parties::ReadRules(SOURCE_DIR "/localserver/world", Cards());
    return rules;
}

const Levels& AllLevels() {
    static const Levels levels(SOURCE_DIR "/localserver/world");
    return levels;
}

// Rich, of a clan, and remembers what he is told to.
class Purse : public Traveller {
  public:
    explicit Purse(Names notes) : _notes(std::move(notes)) {}
    int Money(const std::string&) const override { return 1000; }
    int CountOf(int) const override { return 20; }
    bool Remembers(const std::string& note) const override { return _notes.contains(note); }
    bool HasHelpers() const override { return true; }
    Json Changes() const override { return Json::Object(); }
    void Pay(const std::string&, int) override {}
    void TakeCards(int, int) override {}
    void Give(const Json&) override {}
    void Remember(const std::string& note) override { _notes.insert(note); }
    void OpenArea(int) override {}
    void SkipLevel(const std::string&) override {}
    Json Settle(Outcome, const Json&) override { return Json::Object(); }

  private:
    Names _notes;
};

std::vector<Answer> AnswersTo(const Json& asked) {
    const std::string code = asked["t"].Text();
    const int question = int(asked["bid"].Int());
    std::vector<Answer> answers;
    for (const Json& option : asked["opt"].AsItems())
        answers.push_back({.Question = question, .Choice = int(option["id"].Int())});
    if (code == "ns")
        for (int place = 0; place < int(asked["cs"].Size()); ++place)
            answers.push_back({.Question = question, .Choice = place});
    if (code == "ns") answers.push_back({.Question = question, .IsDone = true});
    if (code == "sc") answers.push_back({.Question = question});
    if (code == "sc")
        for (const Json& card : asked["cards"].AsItems())
            answers.push_back({.Question = question, .Choice = std::atoi(card.Text().c_str())});
    if (answers.empty()) answers = {{.Question = question, .Choice = 1}, {.Question = question}};
    return answers;
}

// Plays a level again and again until each answer was given once, and keeps what a client was told.
class Reader {
  public:
    explicit Reader(const std::string& name) : _name(name), _level(AllLevels().All().at(name)) {}

    void Play() {
        for (int run = 0; std::exchange(_isNew, false) && !testing::Test::HasFatalFailure(); ++run) {
            ASSERT_LT(run, 50);
            PlayOnce(run);
        }
    }
    const Names& Codes() const { return _codes; }
    const Names& Keys() const { return _keys; }
    const Names& Changes() const { return _changes; }

  private:
    void PlayOnce(int run) {
        static const Names Notes[] = {{}, {"paid", "reason"}, {"owed"}};
        Purse purse(Notes[run % 3]);
        Occasion occasion;
        occasion.Player = 1000;
        occasion.MayRise = true;
        Fight fight(Rules(), Cards(), _level, Company(), occasion, std::uint64_t(run));
        Mirror client(Cards(), fight.Load());
        Json told = fight.Begin(purse);
        for (int requests = 0;; ++requests) {
            Read(told);
            client.Play(told);
            ASSERT_EQ(client.Faults(), std::vector<std::string>()) << told.Print();
            if (fight.IsClosed()) break;
            ASSERT_LT(requests, 2000) << "no end";
            const Order order = Judgement::Next(Battle(Rules(), fight.Now().Save()));
            told = _open.IsNull() ? fight.Do(order, purse) : fight.Do(Choose(fight, purse), purse);
        }
    }
    // Whoever has joined by then, with many cards that give the same state again.
    Party Company() const {
        const int level = int(_level["level"].Int()) + 1;
        const auto gives = [](const Step& step) { return step.Does == Step::Verb::Give; };
        Party party;
        std::vector<int> heroes{11};
        if (_name == "6.4") heroes = {11, 12};
        if (!_name.starts_with("6.")) heroes = {11, 12, 13};
        for (const int hero : heroes) party.Members.push_back({Rules().Muster.MakeHero(hero, level)});
        for (const int hero : {14, 15}) party.AtHome.push_back(Rules().Muster.MakeHero(hero, level));
        for (const auto& [id, card] : Cards().All())
            if (card.Type == "a")
                party.Deck.insert(party.Deck.end(),
                                  std::ranges::any_of(Rules().Cards.Of(id).Does, gives) ? 4 : 1,
                                  {id, card.HasUpgrade});
        party.LeastCards = int(party.Deck.size()) + 5;
        return party;
    }
    // The answer that was given least often.
    Answer Choose(const Fight& fight, const Traveller& traveller) {
        std::vector<Answer> answers = AnswersTo(_open);
        std::erase_if(answers,
                      [&](const Answer& answer) { return fight.WhyNot(answer, traveller).has_value(); });
        const auto times = [&](const Answer& answer) -> int& {
            return _given[_open["t"].Text() + _open["lt"].Text() +
                          std::to_string(answer.IsDone ? -1 : answer.Choice)];
        };
        if (answers.empty()) throw std::runtime_error(_name + " has no answer to " + _open.Print());
        const Answer& next = *std::ranges::min_element(answers, {}, times);
        _isNew = _isNew || times(next) == 0;
        ++times(next);
        return next;
    }
    void Read(const Json& told) {
        _open = {};
        for (const Json& element : told.AsItems()) {
            if (element.Has("bid")) _open = element;
            _codes.insert(element["t"].Text());
            for (const auto& [key, value] : element.AsMembers()) _keys.insert(key);
            for (const Json& change : element["ccs"].AsItems()) _changes.insert(change["t"].Text());
        }
    }

    std::string _name;
    const Level& _level;
    Json _open{};
    std::map<std::string, int> _given{};
    Names _codes{}, _keys{}, _changes{};
    bool _isNew = true;
};

TEST(Stories, EveryAnswerLeadsOnAndEverythingOccurs) {
    // By the first level that has it. What belongs to raids, testers and quests comes from elsewhere.
    const std::map<std::string, Names> first{
        {"6.1", {"gm", "nt", "tut", "x", "mv", "atk", "eti", "etm", "etf", "egf", "cs"}},
        {"6.2", {"nacr"}},
        {"6.3", {"nspawn"}},
        {"2.1", {"nb", "csds", "wv", "ncam", "nw", "plc"}},
        {"2.2", {"na", "nlm", "obj"}},
        {"2.3", {"mus"}},
        {"3.1", {"nn", "nobstr"}},
        {"3.3", {"au"}},
        {"4.1", {"nblt", "nd", "lg", "nc"}},
        {"4.2", {"nblack"}},
        {"5.4", {"nshow"}},
        {"8.1", {"sc"}},
        {"9.2", {"ac"}},
        {"9.4", {"no"}},
        {"10.2", {"ni", "ns", "nac", "eg"}},
        {"12.2", {"gc"}}};
    Names keys{"fmv", "tcs", "dmg", "ccs", "ucc", "scp", "exc",   "iac", "ce",  "cm", "ex",
               "ugs", "WV",  "hsm", "os",  "tlk", "ds",  "dsins", "ams", "dtn", "sk", "ngs"};
    Names changes{"dc", "ddc", "dhc", "dxc", "nc", "ncd", "rc"};
    for (const auto& [name, level] : AllLevels().All()) {
        SCOPED_TRACE(name);
        Reader reader(name);
        reader.Play();
        if (HasFatalFailure()) return;
        const auto expected = first.find(name);
        for (const std::string& code : expected == first.end() ? Names() : expected->second)
            EXPECT_TRUE(reader.Codes().contains(code)) << code;
        for (const std::string& key : reader.Keys()) keys.erase(key);
        for (const std::string& change : reader.Changes()) changes.erase(change);
    }
    EXPECT_EQ(keys, Names());
    EXPECT_EQ(changes, Names());
}

}  // namespace
