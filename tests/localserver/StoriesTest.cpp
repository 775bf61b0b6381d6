/*
 * Plays the levels read from localserver/world through the battle code and checks what a client is
 * told. A Reader plays one level: it hands each batch of told elements to a Mirror and to Words,
 * which report what does not fit, and then answers the open question or gives the next order. It
 * counts the answers it has given, so that later plays take others, and gathers the codes, keys
 * and changes it meets. WalkThrough shares one Purse among the levels of an area, so notes carry
 * over between them. The remaining tests set up single fights, some with rewritten scenes, for
 * narrower rules about potions, scenes and later tries.
 */
#include "battle/opponent/Discards.h"
#include "battle/opponent/Judgement.h"
#include "battle/rules/Rulebook.h"
#include "battle/story/Levels.h"
#include "battle/told/Fight.h"
#include "localserver/Mirror.h"
#include "localserver/Words.h"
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
    // Calls Cards() while the rules are read, so the cards are loaded first, whichever of the two
    // functions a test calls first.
    static const Rulebook rules = Parties::ReadRules(SOURCE_DIR "/localserver/world", Cards());
    return rules;
}

const Levels& AllLevels() {
    static const Levels levels(SOURCE_DIR "/localserver/world");
    return levels;
}

// A player who can pay for everything and has a clan to help him. He keeps his notes when `WalkThrough` plays
// the area again.
class Purse : public Traveller {
  public:
    // Stays the same whatever Pay adds up, so an answer is not refused because earlier ones have
    // used up the money.
    int Money(const std::string&) const override { return 1000; }
    // Gives the same number for every card. TakeCards and Give do nothing, so a test that wants a
    // purchase or a loss to show has to set Owned itself.
    int CountOf(int) const override { return Owned; }
    bool Remembers(const std::string& note) const override { return _notes.contains(note); }
    bool HasHelpers() const override { return true; }
    Json Changes() const override { return Json::Object(); }
    void Pay(const std::string&, int amount) override { Paid += amount; }
    void TakeCards(int, int) override {}
    void Give(const Json&) override {}
    void Remember(const std::string& note) override { _notes.insert(note); }
    void Forget(const std::string& note) override { _notes.erase(note); }
    void OpenArea(int) override {}
    bool CanSkip(const std::string& level) const override { return !_skipped.contains(level); }
    void SkipLevel(const std::string& level) override {
        // The insertion fails if the level is already in the set, so paying twice for one level
        // within a walk fails the test.
        EXPECT_TRUE(_skipped.insert(level).second) << "he has paid for it before: " << level;
    }
    Json Settle(Outcome, const Json&) override { return Json::Object(); }

    int Paid = 0, Owned = 20;
    // Called each time before the area is played: each level can be skipped once until the next call.
    void BeginArea() { _skipped.clear(); }

  private:
    // BeginArea clears only the skipped levels. The notes last as long as the purse, which
    // WalkThrough keeps for all its walks.
    Names _notes{}, _skipped{};
};

// Lists the answers worth trying, whether allowed or not; Choose drops those that the fight
// refuses. The order matters, since Choose prefers the later of two that were given equally often.
std::vector<Answer> AnswersTo(const Json& asked) {
    const std::string code = asked["t"].Text();
    const int question = int(asked["bid"].Int());
    std::vector<Answer> answers;
    for (const Json& option : asked["opt"].AsItems())
        answers.push_back({.Question = question, .Choice = int(option["id"].Int())});
    // A question of this kind is answered with a place in its list "cs", counted from 0, or with
    // IsDone, which comes last.
    if (code == "ns")
        for (int place = 0; place < int(asked["cs"].Size()); ++place)
            answers.push_back({.Question = question, .Choice = place});
    if (code == "ns") answers.push_back({.Question = question, .IsDone = true});
    if (code == "sc") answers.push_back({.Question = question});
    if (code == "sc")
        for (const Json& card : asked["cards"].AsItems())
            answers.push_back({.Question = question, .Choice = std::atoi(card.Text().c_str())});
    // A question that lists nothing to choose from gets two answers: choice 1, and one that names
    // no choice.
    if (answers.empty()) answers = {{.Question = question, .Choice = 1}, {.Question = question}};
    return answers;
}

// Plays a level again and again, each time with other answers, and collects what clients are told.
class Reader {
  public:
    // Throws if there is no level of this name. All readers of a test run start their dice from
    // the same googletest seed.
    explicit Reader(const std::string& name)
        : _name(name),
          _level(AllLevels().All().at(name)),
          _chance{std::uint64_t(testing::UnitTest::GetInstance()->random_seed())} {}

    // Plays the level once. Returns false if no answer was new, and at least one play has not ended in a
    // defeat.
    bool Play(int walk, Purse& purse) {
        // Whether an answer was new counts for this play only, while _isPassed stays true once a
        // play has ended without a defeat.
        _isNew = false;
        PlayOnce(walk, purse);
        return _isNew || !_isPassed;
    }
    const Names& Codes() const { return _codes; }
    const Names& Keys() const { return _keys; }
    const Names& Changes() const { return _changes; }

  private:
    // Returns nothing because the ASSERT macros can only leave a void function. After such a
    // failure Play still returns a value, so WalkThrough has to look for fatal failures itself.
    void PlayOnce(int walk, Purse& purse) {
        Occasion occasion;
        occasion.Player = 1000;
        occasion.MayRise = true;
        Fight fight(Rules(), Cards(), _level, Company(walk), occasion, std::uint64_t(walk));
        // The client loads the fight before it begins, so it has to hear every batch from the
        // first one on to stay in step with it.
        Mirror client(Cards(), fight.Load());
        Words words(fight, _name);
        Json told = fight.Begin(purse);
        for (int requests = 0;; ++requests) {
            Read(told);
            client.Play(told);
            ASSERT_EQ(client.Faults(), std::vector<std::string>()) << told.Print();
            words.Hear(told);
            ASSERT_EQ(words.Broken(), std::vector<std::string>()) << told.Print();
            // Comes after the checks, so the batch that closes the fight is checked as well.
            if (fight.IsClosed()) break;
            ASSERT_LT(requests, 2000) << "no end";
            // An open question goes before any order. Read has just set _open from the latest
            // batch.
            told = _open.IsNull() ? fight.Do(Next(fight), purse) : Give(Choose(fight, purse), fight, purse);
        }
        _isPassed = _isPassed || fight.Ended() != Outcome::Lost;
    }
    // A good order, or in one of 6 cases the end of the turn.
    Order Next(const Fight& fight) {
        constexpr int Carelessness = 6;
        // The order is worked out on a separate battle made from the saved state, not on the
        // running fight.
        const Order order = Judgement::Next(Battle(Rules(), fight.Now().Save()));
        const Order end{.Discards = Discards(fight.Field())};
        // If the fight does not allow the turn to end now, the good order is given even when the
        // roll is 0.
        return _chance.Roll(Carelessness) == 0 && !fight.WhyNot(end) ? end : order;
    }
    // Checks that an answer costs the price in its text, and that no answer with a mark on the board ends the
    // level.
    Json Give(const Answer& answer, Fight& fight, Purse& purse) {
        const int before = purse.Paid;
        const Json asked = _open;
        Json told = fight.Do(answer, purse);
        for (const Json& option : asked["opt"].AsItems()) {
            if (option["id"].Int() != answer.Choice) continue;
            const std::string text = option["t"].Text();
            // The price is the number right after the first bracket: "Hire him (25)" promises 25,
            // and a text without a bracket promises 0, so a hidden cost fails as well as a wrong
            // one.
            const std::size_t price = text.find('(');
            const int promised = price == std::string::npos ? 0 : std::atoi(text.c_str() + price + 1);
            EXPECT_EQ(purse.Paid - before, promised) << _name << ": " << text;
            EXPECT_TRUE(!(option.Has("hid") || option.Has("pos")) || fight.Ended() == Outcome::None) << _name;
        }
        CheckNotes(asked, answer, purse);
        return told;
    }
    // Checks that of the answers to a question only the latest has left its note.
    void CheckNotes(const Json& asked, const Answer& answer, const Purse& purse) const {
        // A note has to be there exactly if its option is the one just given. The purse still
        // holds notes from earlier walks, so the fight must forget those of the other options. Two
        // options of one question therefore can't share a note.
        const auto check = [&](const Json& option, const Json& step) {
            if (!step.Has("note")) return;
            EXPECT_EQ(purse.Remembers(step["note"].Text()), option["id"].Int() == answer.Choice)
                << _name << " " << step["note"].Text();
        };
        for (const Json& scene : _level["scenes"].AsItems())
            for (const Json& question : scene["do"].AsItems()) {
                // The authored question is found by its text "lt", as the level's scenes don't
                // hold the ID that the fight gave it. All questions with the same text are
                // checked.
                if (question["lt"].Text() != asked["lt"].Text()) continue;
                for (const Json& option : question["opt"].AsItems())
                    for (const Json& step : option["do"].AsItems()) check(option, step);
            }
    }
    // The heroes who have joined by this level, stronger in each walk. Cards that give states come four
    // times, so that a unit gets the same state again.
    Party Company(int walk) const {
        // A level 3 is played with heroes of level 4 in walk 0, 6 in walk 1 and 8 in walk 2, so a
        // level that is lost at first gets easier with each walk.
        const int level = int(_level["level"].Int()) + 1 + 2 * walk;
        const auto gives = [](const Step& step) { return step.Does == Step::Verb::Give; };
        Party party;
        std::vector<int> heroes{11};
        // Level 6.4 has two heroes, the other levels of area 6 have only hero 11, and all other
        // areas have three.
        if (_name == "6.4") heroes = {11, 12};
        if (!_name.starts_with("6.")) heroes = {11, 12, 13};
        for (const int hero : heroes) party.Members.push_back({Rules().Muster.MakeHero(hero, level)});
        for (const int hero : {14, 15}) party.AtHome.push_back(Rules().Muster.MakeHero(hero, level));
        // The deck takes every ability card there is, so that each can be played somewhere,
        // whatever a real player would own by then.
        for (const auto& [id, card] : Cards().All())
            if (card.Type == CardType::Ability)
                party.Deck.insert(party.Deck.end(),
                                  std::ranges::any_of(Rules().Cards.Of(id).Does, gives) ? 4 : 1,
                                  {id, card.HasUpgrade});
        party.LeastCards = int(party.Deck.size()) + 5;
        return party;
    }
    // The allowed answer that was given least often.
    Answer Choose(const Fight& fight, const Traveller& traveller) {
        std::vector<Answer> answers = AnswersTo(_open);
        std::erase_if(answers,
                      [&](const Answer& answer) { return fight.WhyNot(answer, traveller).has_value(); });
        // Looks up how often an answer was given, starting at 0 for a new one. The key leaves out
        // the question's ID, so the count carries over from one play to the next. IsDone counts as
        // -1 to keep it apart from the places, which start at 0.
        const auto times = [&](const Answer& answer) -> int& {
            return _given[_open["t"].Text() + _open["lt"].Text() +
                          std::to_string(answer.IsDone ? -1 : answer.Choice)];
        };
        if (answers.empty()) throw std::runtime_error(_name + " has no answer to " + _open.Print());
        // With two places on sale and no options, all of them allowed, the answers to "ns" go:
        // done, place 1, place 0, then done again.
        std::ranges::reverse(answers);  // of answers given equally often, takes the last
        const Answer& next = *std::ranges::min_element(answers, {}, times);
        // Has to be read before the count goes up, or no answer would ever be new.
        _isNew = _isNew || times(next) == 0;
        ++times(next);
        return next;
    }
    void Read(const Json& told) {
        // Forgets the question of the batch before, so a batch without a "bid" leads to an order.
        // If several elements have one, the last counts.
        _open = {};
        for (const Json& element : told.AsItems()) {
            if (element.Has("bid")) _open = element;
            _codes.insert(element["t"].Text());
            for (const auto& [key, value] : element.AsMembers()) _keys.insert(key);
            for (const Json& change : element["ccs"].AsItems()) _changes.insert(change["t"].Text());
        }
    }

    std::string _name;
    // Refers into the levels that AllLevels keeps until the program ends, so it outlives the
    // reader.
    const Level& _level;
    Json _open{};
    // Kept over all plays of this level; it is what makes each play differ in its answers.
    std::map<std::string, int> _given{};
    Names _codes{}, _keys{}, _changes{};
    bool _isNew = true, _isPassed = false;
    Dice _chance;
};

// Plays the levels of an area in turn, again and again, until a walk brings no new answer and each level has
// ended at least once without a defeat. Returns the reader of each level.
std::map<std::string, Reader> WalkThrough(const std::vector<std::string>& area) {
    std::map<std::string, Reader> readers;
    for (const std::string& name : area) readers.emplace(name, name);
    Purse purse;
    constexpr int Most = 50;
    bool isNew = true;
    for (int walk = 0; std::exchange(isNew, false) && walk < Most; ++walk) {
        purse.BeginArea();
        for (const std::string& name : area) {
            // With |= every level is played in every walk. A short-circuiting || would skip the
            // rest of the area after the first new answer.
            isNew |= readers.at(name).Play(walk, purse);
            if (testing::Test::HasFatalFailure()) return readers;
        }
    }
    EXPECT_FALSE(isNew) << area.front();
    return readers;
}

TEST(Stories, EveryAnswerWorksAndEveryElementOccurs) {
    // The codes that have to occur, by the first level that tells them. Those of raids, testers and quests
    // are left out.
    const std::map<std::string, Names> first{
        {"6.1", {"gm", "nt", "tut", "x", "mv", "atk", "eti", "etm", "etf", "egf", "cs"}},
        {"6.2", {"nacr"}},
        {"6.3", {"nspawn"}},
        {"2.1", {"nb", "csds", "wv", "ncam", "nw", "plc"}},
        {"2.2", {"na", "nlm", "obj"}},
        {"2.3", {"mus"}},
        {"3.1", {"nn", "nobstr"}},
        {"3.3", {"au"}},
        {"4.1", {"nblt", "nd", "eg", "nc"}},
        {"4.2", {"nblack"}},
        {"5.4", {"nshow"}},
        {"8.1", {"sc"}},
        {"9.2", {"ac"}},
        {"9.4", {"no"}},
        {"10.2", {"ni", "ns", "nac", "eg"}},
        {"12.2", {"gc"}}};
    // "ucc" is left out: whether a unit gets a state again is up to chance.
    Names keys{"fmv", "tcs", "dmg", "ccs", "scp", "exc",   "iac", "ce",  "cm", "ex", "ugs",
               "WV",  "hsm", "os",  "tlk", "ds",  "dsins", "ams", "dtn", "sk", "ngs"};
    Names changes{"dc", "ddc", "dhc", "dxc", "nc", "ncd", "rc"};
    std::map<std::string, std::vector<std::string>> areas;
    // The area is what stands before the dot: "10.2" belongs to "10", not to "1".
    for (const auto& [name, level] : AllLevels().All()) areas[name.substr(0, name.find('.'))].push_back(name);
    for (const auto& [area, levels] : areas)
        for (const auto& [name, reader] : WalkThrough(levels)) {
            if (HasFatalFailure()) return;
            const auto expected = first.find(name);
            // A level that is not in the table has no codes to show. Its keys and changes still
            // count below.
            for (const std::string& code : expected == first.end() ? Names() : expected->second)
                EXPECT_TRUE(reader.Codes().contains(code)) << name << " " << code;
            // Each level strikes out what it has told, so what is left at the end was told by no
            // level, and the failure prints it.
            for (const std::string& key : reader.Keys()) keys.erase(key);
            for (const std::string& change : reader.Changes()) changes.erase(change);
        }
    EXPECT_EQ(keys, Names());
    EXPECT_EQ(changes, Names());
}

TEST(Stories, PotionsBoughtInABattleCanBeUsedInIt) {
    constexpr int Tonic = 302;
    Json authored = AllLevels().All().at("8.3").Authored();
    const Json shelf = Json::List({Json{{"card", Tonic}, {"n", 2}, {"c", 30}}});
    const Json shop{{"t", "ns"}, {"cs", shelf}};
    // The same shop is put up twice, to see whether the second one knows what was bought in the
    // first.
    authored["scenes"] = Json::List({Json{{"when", "start"}, {"do", Json::List({shop, shop})}}});
    Party party{.Members = {{Rules().Muster.MakeHero(11, 5)}}};
    Fight fight(Rules(), Cards(), Level(authored), party, {}, 1);
    Purse purse;
    // Stands for the two potions about to be bought, since Give adds nothing to the purse.
    purse.Owned = 2;
    const Json told = fight.Begin(purse);
    const Json& asked = told.At(told.Size() - 1);
    ASSERT_EQ(asked["t"].Text(), "ns") << told.Print();
    fight.Do(Answer{.Question = int(asked["bid"].Int()), .Choice = 0, .Number = 2}, purse);
    EXPECT_EQ(fight.Now().PilesOf(Side::Player).Potions.at(Tonic), 2);
    purse.Owned = 1;  // the player has dismantled one meanwhile
    // Buying is followed by a question with the next ID. Leaving that one brings the second shop,
    // whose shelf has to be empty.
    const Json again = fight.Do(Answer{.Question = int(asked["bid"].Int()) + 1, .IsDone = true}, purse);
    EXPECT_EQ(again.At(again.Size() - 1)["cs"].At(0)["n"].Int(), 0)
        << "what is sold stays sold: " << again.Print();
    EXPECT_EQ(fight.Now().PilesOf(Side::Player).Potions.at(Tonic), 1);

    Battle battle(Rules(), fight.Now().Save());
    const auto left = [&] { return battle.Now().PilesOf(Side::Player).Potions.at(Tonic); };
    const int hero = battle.Now().Units.front().ID;
    Witness nobody;
    battle.Act(*Step::Read({{"damage", 30}}), {.Targets = {hero}}, nobody);
    battle.Do({.Does = Order::Kind::Card, .Unit = hero, .Card = Tonic, .Target = hero}, nobody);
    // Pack sets the number anew instead of adding to it. One tonic has been drunk, so 7 owned
    // leave 3 - 1 = 2, and 1 owned leaves 1.
    battle.Pack(Tonic, 7);
    EXPECT_EQ(left(), 2) << "three in a battle, whenever he has got them";
    battle.Pack(Tonic, 1);
    EXPECT_EQ(left(), 1) << "and he has to have them";
}

// When the battle begins, the player has used up his Draughts, and has never had a Dawn.
TEST(Stories, PotionsBoughtDuringABreakCanBeUsedAfterIt) {
    constexpr int Draught = 77, Dawn = 303;
    const Party party{.Members = {{Rules().Muster.MakeHero(11, 5)}}, .Potions = {{Draught, 0}}};
    Fight fight(Rules(), Cards(), AllLevels().All().at("7.2"), party, {}, 1);
    Purse purse;
    purse.Owned = 0;
    fight.Begin(purse);
    // Declines the help of a clan member.
    fight.Do(Answer{.Question = int((*fight.Question())["bid"].Int())}, purse);
    // Return tells whether the potions have changed: not with 0 owned as before, once when 2 are
    // owned, and not again for the same 2.
    EXPECT_FALSE(fight.Return(purse)) << "he has what he had";
    purse.Owned = 2;
    EXPECT_TRUE(fight.Return(purse));
    EXPECT_FALSE(fight.Return(purse)) << "it is told once";
    for (const int potion : {Draught, Dawn})
        EXPECT_EQ(fight.Now().PilesOf(Side::Player).Potions.at(potion), 2) << potion;
    const Json told = fight.Load()["game"]["ca"];
    EXPECT_TRUE(told.At(told.Size() - 1).Has("spent")) << told.Print();
}

// The card's subtype decides, not its effect.
TEST(Stories, OnlyBattlePotionsAreTakenIntoBattles) {
    // Both cards have the same effect and differ only in "sub", so nothing else can explain a
    // different result.
    const auto potion = [](int id, const char* kind) {
        return Json{{"id", id}, {"type", "c"}, {"sub", kind}, {"while", Json{{"armor", 2}}}};
    };
    constexpr int Oil = 1, Broth = 2;
    const Rulebook rules{CardRules(Json::List({potion(Oil, "po"), potion(Broth, "mi")})), {}};
    Battle battle(rules, Board({{"b", Json::List({0, 0, 9, 9})}}), 1);
    for (const int bought : {Oil, Broth}) battle.Pack(bought, 2);
    // Compares the whole map, so the second potion must not even be listed with a count of 0.
    EXPECT_EQ(battle.Now().PilesOf(Side::Player).Potions, (std::map{std::pair(Oil, 2)}));
}

TEST(Stories, TestBattlesAlsoCountPotions) {
    constexpr int Draught = 77;
    Occasion occasion;
    occasion.IsTest = true;
    const Party party{.Members = {{Rules().Muster.MakeHero(11, 5)}}, .Potions = {{Draught, 1}}};
    Fight fight(Rules(), Cards(), AllLevels().All().at("8.3"), party, occasion, 1);
    Purse purse;
    purse.Owned = 1;  // stays 1: in a test battle the player keeps the potions that he drinks
    fight.Begin(purse);
    const int hero = fight.Now().Units.front().ID;
    fight.Do({.Does = Order::Kind::Card, .Unit = hero, .Card = Draught, .Target = hero}, purse);
    // The purse still says 1, so the 0 must come from the fight's own count of what was drunk.
    EXPECT_EQ(fight.Now().PilesOf(Side::Player).Potions.at(Draught), 0);
}

TEST(Stories, ScenesOfATurnPlayAfterAFallenHeroStandsUp) {
    const auto says = [](const char* when, const char* words) {
        return Json{{"when", when}, {"do", Json::List({Json{{"tlk", Json::List({words})}}})}};
    };
    const Party party{.Members = {{Rules().Muster.MakeHero(11, 5)}}};
    const int life = party.Members[0].Hero.Life;
    for (const bool fallsAtEnd : {false, true}) {
        Json authored = AllLevels().All().at("8.3").Authored();
        // Full damage fells him in the scene itself. One less leaves him 1 life, which the burning
        // ground under his starting place takes when the turn ends.
        const Json hurt{{"damage", fallsAtEnd ? life - 1 : life}, {"to", "aldwen"}};
        const Json burns{{"ground", "red"}, {"at", authored["start"].At(0)}, {"size", "1,1"}, {"for", 1}};
        authored["scenes"] = Json::List({Json{{"when", "turn 0"}, {"do", Json::List({burns, hurt})}},
                                         says("turn 1", "aldwen|one"), says("every 1", "aldwen|each")});
        Occasion occasion;
        occasion.MayRise = true;
        Fight fight(Rules(), Cards(), Level(authored), party, occasion, 1);
        Purse purse;
        fight.Begin(purse);
        const auto answer = [&](const char* question, int choice) {
            const std::optional<Json>& asked = fight.Question();
            EXPECT_TRUE(asked && (*asked)["t"].Text() == question) << question;
            return fight.Do(Answer{.Question = int((*asked)["bid"].Int()), .Choice = choice}, purse).Print();
        };
        answer("cs", 0);
        const auto end = [&] { return fight.Do(Order{.Discards = Discards(fight.Field())}, purse).Print(); };
        // The question whether he stands up comes after the end of the turn in one case and before
        // it in the other. In both, the scenes of turn 1 have to be told by these two requests.
        std::string told = fallsAtEnd ? end() : "";
        told += answer("res", 1);
        if (!fallsAtEnd) told += end();
        EXPECT_NE(told.find("|one"), std::string::npos) << told;
        EXPECT_NE(told.find("|each"), std::string::npos) << told;
    }
}

TEST(Stories, TheNextTryOfALevelLeavesOutTheWordsBeforeItsFirstTurn) {
    const Party party{.Members = {{Rules().Muster.MakeHero(11, 5)}}};
    // Outlives both fights, and is all that the second one can know the first try by.
    Purse purse;
    for (const bool isFirst : {true, false}) {
        Fight fight(Rules(), Cards(), AllLevels().All().at("9.5"), party, Occasion{}, 1);
        std::string codes;
        double banner = 0;
        for (const Json& element : fight.Begin(purse).AsItems()) {
            codes += element["t"].Text() + " ";
            if (element["t"].Text() == "gm") banner = element["dur"].Real();
        }
        // The space after the code keeps a longer code that begins with the same letters from
        // matching.
        EXPECT_EQ(codes.find("nt ") != std::string::npos, isFirst) << codes;
        EXPECT_NE(codes.find("obj "), std::string::npos) << codes;
        EXPECT_EQ(banner > 2, isFirst);
    }
}

TEST(Stories, TheNextTryOfALevelTellsWhatFollowsAnAnswer) {
    const Party party{.Members = {{Rules().Muster.MakeHero(11, 5)}}};
    Purse purse;
    // Both fights use one purse, so the second is a later try, and the words after its answer must
    // still be told.
    for (const auto& [choice, words] : {std::pair(2, "That is not a bid."), {1, "Sold."}}) {
        Fight fight(Rules(), Cards(), AllLevels().All().at("11.3"), party, Occasion{}, 1);
        fight.Begin(purse);
        const Answer answer{.Question = int((*fight.Question())["bid"].Int()), .Choice = choice};
        EXPECT_NE(fight.Do(answer, purse).Print().find(words), std::string::npos) << words;
    }
}

TEST(Stories, FallenHeroesSpeakOnlyWhenTheyFallAndAfterTheBattle) {
    // Puts the same words into two elements, so a count of 2 means that both were told, and 0 that
    // neither was.
    const auto scene = [](const char* when, const std::string& words, const Json& then) {
        return Json{{"when", when},
                    {"do", Json::List({Json{{"tlk", Json::List({"aldwen|" + words})}},
                                       Json{{"t", "nt"}, {"hid", "aldwen"}, {"txt", words}}, then})}};
    };
    Json authored = AllLevels().All().at("8.3").Authored();
    authored["scenes"] =
        Json::List({scene("start", "awake", {{"damage", 99}, {"to", "aldwen"}}),
                    scene("fallen aldwen", "dying", {{"note", "seen"}}),
                    scene("turn 0", "asleep", {{"end", "won"}}), scene("won", "risen", {{"note", "seen"}})});
    // The second hero keeps the battle going after the first has fallen, until the scene of turn 0
    // ends it as won. All of this happens within Begin.
    const Party party{.Members = {{Rules().Muster.MakeHero(11, 5)}, {Rules().Muster.MakeHero(12, 5)}}};
    Fight fight(Rules(), Cards(), Level(authored), party, {}, 1);
    Purse purse;
    const std::string told = fight.Begin(purse).Print();
    const auto count = [&](const std::string& words) {
        int times = 0;
        for (std::size_t at = 0; (at = told.find(words, at)) != std::string::npos; ++at) ++times;
        return times;
    };
    EXPECT_EQ(std::vector({count("awake"), count("dying"), count("asleep"), count("risen")}),
              (std::vector{2, 1, 0, 2}))
        << told;
}

}  // namespace
