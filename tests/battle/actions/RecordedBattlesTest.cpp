/*
 * Plays recorded battles in four ways and compares the boards they leave. PlayBattle loads the
 * recorded start, waits until the board is idle or wants an answer, and hands it the recorded
 * answers one by one; for a replay, WithTurns first folds these answers into the load itself.
 * EndState writes the result as text, so that two runs can be compared as strings. A second test
 * checks that the recordings contain the codes the client reads, since a code that is missing
 * there would not be played at all.
 */
#include "ActionTest.h"
#include "battle/actions/reading/ActionTable.h"
#include "state/player/GameOptions.h"

#include <set>

// Battles that were recorded from the server. However a player watches one, it ends in the same state.
class RecordedBattlesTest : public ActionTest {
  protected:
    enum class Way { Normal, Fast, Skipped, Replayed };

    void SetUp() override {
        ActionTest::SetUp();
        Options = &engine::Object::Create("Options").Add<GameOptions>();
    }

    void PlayBattle(const engine::Json& battle, Way way) {
        Options->AnimationSpeed =
            way == Way::Fast ? AnimationSpeedOption::Fast : AnimationSpeedOption::Normal;
        Network->UserID = battle["load"]["game"]["us"][0].Int();
        if (way == Way::Replayed) {
            Load(WithTurns(battle));
            return Wait(
                [&] {
                    // A replay gets no recorded answers, so a choice that is sent all the same is
                    // answered with an empty list.
                    AnswerRequests();
                    if (Board->Link.SendingActions()) Answer(R"({"actions":[]})");
                    return Board->ReadyForPlay() || !Board->IsLevelLoaded();
                },
                10000);
        }
        Load(battle["load"]);
        const auto wait = [&] {
            Wait([&] {
                AnswerRequests();
                // Asked for at each check, so that actions which start during the wait are skipped
                // too.
                if (way == Way::Skipped) Board->Queue.SkipActions();
                // An order that was sent needs its answer before the battle can go on, so the wait
                // ends there as well as on an idle board.
                return Board->Link.SendingActions() || (Board->ReadyForPlay() && !Board->PerformingActions());
            });
        };
        wait();
        for (const engine::Json& answer : battle["answers"].Elements()) {
            // A recorded answer is the reply to an open request if there is one. Otherwise its
            // actions are put into the queue directly, with a null order since they answer none.
            if (Board->Link.SendingActions())
                Answer(answer.ToCompact());
            else
                Board->Queue.PerformActions(
                    ActionReader::Instance().Read(Board->Game(), Board->Host(), answer, nullptr), {}, false);
            wait();
        }
    }
    // The same battle for a player who comes back after it: all actions are replayed as old turns.
    // Questions are left out, since he has answered them, but not the end ("egf"), which he has not seen.
    static engine::Json WithTurns(const engine::Json& battle) {
        std::string elements;
        const auto add = [&](const engine::Json& list) {
            for (const engine::Json& element : list.Elements())
                if (!element.Has("bid") || element["t"].View() == "egf")
                    elements += (elements.empty() ? "" : ",") + element.ToCompact();
        };
        add(battle["load"]["game"]["ca"]);
        for (const engine::Json& answer : battle["answers"].Elements()) add(answer["actions"]);
        std::string load = battle["load"].ToCompact();
        // Position 1 is just behind the opening brace of the load, so the old turn becomes its
        // first member. The comma at the end relies on another member to follow.
        load.insert(1, R"("actions":[{"turn":1,"uID":0,"actions":[)" + elements + "]}],");
        // The current actions are in the old turn by now. Their key is renamed, 4 being its length
        // with the quotes, so that they are not found and played a second time.
        if (const size_t current = load.find(R"("ca":[)"); current != std::string::npos)
            load.replace(current, 4, R"("was")");
        return engine::Json::Parse(load);
    }

    std::string EndState() const {
        const ServerGame& game = *Board->Game();
        std::string state =
            fmt::format("{}\n{} {} turn {} of {}: {}\n", Board->DescribeState().Readable, game.State,
                        game.Status, game.Turn, game.ActiveUserID, game.Objective);
        for (const GameHero* hero : Board->GetHeroes())
            state +=
                fmt::format("{} of {} looks {} {} {}\n{}{}\n", hero->HeroID, hero->UserID, hero->Facing,
                            hero->Hidden, hero->Host().IsActive(), hero->PrintStats(), hero->PrintEffects());
        for (const auto& card : Board->CardsInPlay())
            state += fmt::format("{}: {} markers, {} turns, {} {}\n", card->CardID, card->Markers,
                                 card->ExpireCount, card->Exhausted, card->Inactive);
        if (!Board->IsLevelLoaded()) return state;  // the battle was left
        state += fmt::format("lights {}, obstacles", Board->GameBoard->Host().Find("lights")->IsActive());
        for (int32_t x = 0; x < Board->SizeX; ++x)
            for (int32_t y = 0; y < Board->SizeY; ++y)
                if (Board->GetObstacle({x, y})) state += fmt::format(" {},{}", x, y);
        return state;
    }

    GameOptions* Options = nullptr;
};

TEST_F(RecordedBattlesTest, EveryWayToWatchABattleEndsInTheSameState) {
    for (const std::string& name : RecordedNames()) {
        SCOPED_TRACE(name);
        const engine::Json battle = Recorded(name);
        PlayBattle(battle, Way::Normal);
        const std::string state = EndState();
        for (const Way way : {Way::Fast, Way::Skipped, Way::Replayed}) {
            // Each way starts with a new load. A failure names the way by its number: 1 is Fast, 2
            // Skipped, 3 Replayed.
            PlayBattle(battle, way);
            EXPECT_EQ(EndState(), state) << "way " << static_cast<int>(way);
        }
    }
}

TEST_F(RecordedBattlesTest, EveryCodeThatTheClientReadsIsRecorded) {
    // One set holds three kinds of entries: "t:" with an action's code, "ccs:" with a card
    // change's code, and bare keys. The prefixes keep a code and a key of the same name apart.
    std::set<std::string> told;
    const auto add = [&](const engine::Json& elements) {
        for (const engine::Json& element : elements.Elements()) {
            told.insert("t:" + element["t"].TextOr(""));
            for (const auto& [key, value] : element.Members()) told.emplace(key);
            for (const engine::Json& change : element["ccs"].Elements())
                told.insert("ccs:" + change["t"].TextOr(""));
        }
    };
    for (const std::string& name : RecordedNames()) {
        const engine::Json battle = Recorded(name);
        add(battle["load"]["game"]["ca"]);
        for (const engine::Json& answer : battle["answers"].Elements()) add(answer["actions"]);
    }
    for (const std::string& code : ActionTable::ActionCodes())
        EXPECT_TRUE(told.contains("t:" + code)) << code;
    for (const auto key : ActionReader::CommonKeys()) EXPECT_TRUE(told.contains(std::string(key))) << key;
    for (const auto code : ActionReader::CardChangeCodes())
        EXPECT_TRUE(told.contains("ccs:" + std::string(code))) << code;
    for (const char* key : {"cancelCurrentAction", "qUpd", "dsins", "dtn", "sk", "ngs"})
        EXPECT_TRUE(told.contains(key));
}
