/*
 * Plays lists of damaged actions from random seeds and checks that the queue comes to its end each
 * time. SetUp collects the members of recorded actions, Make mixes them into a new list, and
 * PlayList plays it while heroes vanish and screens lose their callbacks. These random choices
 * come from generators that start with the same seed, so a failure can be repeated by its number.
 * Afterwards a board that is still loaded must send an order.
 */
#include "ActionTest.h"
#include "battle/actions/reading/ActionTable.h"

#include <cstdlib>
#include <map>
#include <random>

namespace {

// Makes actions that no server should send: parts of real ones, damaged and in any order.
class DamagedLists {
  public:
    void Learn(const engine::Json& elements) {
        for (const engine::Json& element : elements.Elements()) {
            for (const auto& [key, value] : element.Members()) {
                // Common members share one pool, the others are kept by action code. An entry of
                // _own is made just when a member is put into it, so no list there is empty and
                // Any can draw from each.
                Members& known = key == "t" || IsCommon(key) ? _common : _own[element["t"].TextOr("")];
                if (key != "t") known.emplace_back(std::string(key), value.ToCompact());
            }
        }
    }
    // Needs an earlier Learn that found common members, since Any takes a remainder by the size of
    // the pool.
    std::string Make(std::mt19937& random, size_t length) const {
        static const std::vector<std::string> codes = ActionTable::ActionCodes();
        std::string list;
        for (size_t i = 0; i < length; ++i) {
            const std::string& code = codes[random() % codes.size()];
            const auto own = _own.find(code);
            Members members{{"t", "\"" + code + "\""}};
            // Up to five members of the code's own and up to three common ones. A code without
            // recorded members of its own gets just the common ones.
            for (size_t n = random() % 6; n > 0 && own != _own.end(); --n)
                members.push_back(Any(random, own->second));
            for (size_t n = random() % 4; n > 0; --n) members.push_back(Any(random, _common));
            if (random() % 4 == 0) members.push_back(SomethingElse(random, members));
            std::shuffle(members.begin(), members.end(), random);
            std::string element;
            for (const auto& [key, value] : members)
                element +=
                    fmt::format("{}\"{}\":{}", element.empty() ? "" : ",", key,
                                key != "t" && random() % 8 == 0 ? Wrong[random() % std::size(Wrong)] : value);
            list += (list.empty() ? "{" : ",{") + element + "}";
        }
        return list;
    }

  private:
    using Members = std::vector<std::pair<std::string, std::string>>;
    // Each is valid JSON by itself, so the damage lies in the type or range of a value and not in
    // the syntax of the list.
    static constexpr const char* Wrong[]{"null",       "[]",           "{}",        "-1",
                                         "7",          "\"\"",         "1e30",      "[[1]]",
                                         "\"99|x|-\"", "[null,\"|\"]", "{\"t\":3}", "\"3,2\""};

    static bool IsCommon(std::string_view key) {
        const auto keys = ActionReader::CommonKeys();
        return std::find(keys.begin(), keys.end(), key) != keys.end() || key == "sk" || key == "ngs" ||
               key == "dsins" || key == "cancelCurrentAction" || key == "qUpd";
    }
    // A random key with the value of another one: the element may then have this key twice.
    static Members::value_type SomethingElse(std::mt19937& random, const Members& members) {
        // Braces evaluate from left to right, so the key is drawn before the value. As plain call
        // arguments the two draws could swap, and a seed would not mean the same list everywhere.
        return {Any(random, members).first, Any(random, members).second};
    }
    static const Members::value_type& Any(std::mt19937& random, const Members& members) {
        return members[random() % members.size()];
    }

    Members _common{};
    std::map<std::string, Members> _own{};
};

}  // namespace

class SeededListsTest : public ActionTest {
  protected:
    // Screens that drop a callback now and then.
    template <class Screen>
    struct Forgetful : Screen {
        std::mt19937 Random{};
        template <class Answer>
        Answer Perhaps(Answer answer) {
            // About one callback in five is lost. The screen is still shown, so the action that
            // waits for it must notice the loss by itself.
            return Random() % 5 == 0 ? nullptr : std::move(answer);
        }
    };
    struct ForgetfulPanel : Forgetful<Twins::Panel> {
        int32_t ModalEnable(Callback tapped, float seconds) override {
            return Panel::ModalEnable(Perhaps(std::move(tapped)), seconds);
        }
        void ReplayDiscardedCards(const Discard& discard, Callback done) override {
            Panel::ReplayDiscardedCards(discard, Perhaps(std::move(done)));
        }
    };
    struct ForgetfulStory : Forgetful<Twins::Story> {
        void ShowNote(const Note& note, Callback closed) override {
            Story::ShowNote(note, Perhaps(std::move(closed)));
        }
        void ShowBlack(float seconds, const std::string& text, Callback done) override {
            Story::ShowBlack(seconds, text, Perhaps(std::move(done)));
        }
        void ShowDialogue(const std::string& lastText, const engine::Json& options, int32_t forced,
                          Choice chosen) override {
            Story::ShowDialogue(lastText, options, forced, Perhaps(std::move(chosen)));
        }
        void ShowDialogueInitiate(const engine::Json& options, Choice chosen) override {
            Story::ShowDialogueInitiate(options, Perhaps(std::move(chosen)));
        }
    };
    struct ForgetfulBoxes : Forgetful<Twins::Boxes> {
        void ShowWarIntro(const WarIntro& intro, Callback done) override {
            Boxes::ShowWarIntro(intro, Perhaps(std::move(done)));
        }
        void ShowShop(const Shop& shop) override {
            Shop offered = shop;
            // Just the callback for leaving can be lost; the one for buying stays.
            offered.Done = Perhaps(shop.Done);
            Boxes::ShowShop(offered);
        }
    };

    void SetUp() override {
        ActionTest::SetUp();
        ExpectedLog::AllowExceptions(1'000'000);  // damaged records may be logged as exceptions
        for (const std::string& name : RecordedNames())
            for (const engine::Json& answer : Recorded(name)["answers"].Elements())
                Lists.Learn(answer["actions"]);
    }

    void TearDown() override {
        ExpectedLog::AllowedExceptions() = 0;
        ActionTest::TearDown();
    }

    // Now and then a hero dies, is hidden or removed while the actions play.
    void Disturb(std::mt19937& random) {
        const auto heroes = Board->GetHeroes();
        // Called once per round of PlayList, so a hero is disturbed in about one round of 40.
        if (heroes.empty() || random() % 40 != 0) return;
        GameHero& hero = *heroes[random() % heroes.size()];
        switch (random() % 3) {
            case 0:
                return hero.UpdateStat(Stat::Life, 0);
            case 1:
                return hero.Host().SetActive(!hero.Host().IsActive());
            default:
                return Board->DestroyGameHero(hero.HeroID, random() % 2 == 0, {});
        }
    }

    // Answers the requests of the battle, and a choice if one was sent.
    void AnswerWhatIsSent() {
        AnswerRequests();
        if (Board->Link.SendingActions()) Answer(R"({"actions":[]})");
    }

    void PlayList(uint32_t seed) {
        std::mt19937 random(seed);
        Panel.Random.seed(seed), Story.Random.seed(seed), Boxes.Random.seed(seed);
        const size_t length = 1 + random() % 40;
        const std::string list = Lists.Make(random, length);
        Load(Skirmish);
        Frames(2);
        Begin(list);
        if (random() % 4 == 0) Board->Queue.SkipActions();
        // The time allowed grows with the list: 20 seconds per element and 600 more for each 1e30,
        // which may be read as a wait. Three elements with one 1e30 get 660 seconds, that is about
        // 6600 rounds of 0.1.
        double seconds = 20.0 * static_cast<double>(length);
        for (size_t at = 0; (at = list.find("1e30", at)) != std::string::npos; ++at) seconds += LongestWait;
        for (; seconds > 0 && Board->PerformingActions(); seconds -= 0.1) {
            Disturb(random);
            Frames();
            AnswerWhatIsSent();
        }
        ASSERT_FALSE(Board->PerformingActions()) << "seed " << seed << " stalls: " << list;
        if (!Board->IsLevelLoaded()) return;  // the battle was left
        const size_t sent = Connector->Sent.size();
        // An idle queue is not enough: a plain order must lead to exactly one new request.
        Board->SendClientActions(ClientAction::CreateAction<ClientAction>());
        ASSERT_EQ(Connector->Sent.size(), sent + 1)
            << "seed " << seed << " leaves a board that takes no order";
        Answer(R"({"actions":[{"t":"x"}]})");
    }

    static constexpr double LongestWait = 600;  // seconds: the longest wait that a server can order
    DamagedLists Lists{};
    ForgetfulPanel Panel{};
    ForgetfulStory Story{};
    ForgetfulBoxes Boxes{};
    engine::Json Skirmish = Recorded("skirmish")["load"];
};

// QUILLVANE_SEED=17 plays only that seed.
TEST_F(SeededListsTest, NoListOfActionsStopsTheQueue) {
    if (const char* seed = std::getenv("QUILLVANE_SEED"))
        return PlayList(static_cast<uint32_t>(std::stoul(seed)));
    // ASSERT leaves PlayList and not this loop, so the loop has to look for the failure itself.
    for (uint32_t seed = 0; seed < 2000 && !HasFatalFailure(); ++seed) PlayList(seed);
}
