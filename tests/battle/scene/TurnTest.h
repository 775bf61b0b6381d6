/*
 * Plays the actions of a turn on a board and keeps a text trace of what they did. Kinds turns the
 * JSON of an answer into test actions, or into the waiting order that the answer belongs to, and
 * these add their steps to Played. A test starts them with Play or Order and reads the trace with
 * Happened. SetUp registers the kinds and the panel before it reads the game and fills the board,
 * and TearDown takes both back.
 */
#pragma once
#include "battle/board/ActionKinds.h"
#include "battle/board/BattlePanel.h"
#include "battle/board/ClientAction.h"
#include "battle/scene/ActionQueue.h"
#include "support/ExpectedLog.h"
#include "support/Hub.h"

#include <string>
#include <utility>

// What the actions and orders of a test have done, in order.
inline std::string Played;

// An action that only takes time: {"t": "a", "s": 0.2}. Below 0 seconds it never ends by itself.
struct TestAction : ClientAction {
    static inline engine::Ref<ActionQueue> PlayedIn{};
    std::string Code{};
    double Seconds = 0;

    // For cancelCurrentAction the presence of the key counts, not its value, while "sk" must be 1
    // to allow skipping.
    void DoReadJSON(const engine::Json& node) override {
        Code = node["t"].TextOr("");
        Seconds = node["s"].Double();
        CanSkip = node["sk"].Int() == 1;
        CancelAction = node.Has("cancelCurrentAction");
    }
    // Exactly 0 seconds completes within this call, and more completes through the delayed call.
    // Below 0 neither branch runs, so the action stays open until something else, such as
    // OnContinue, completes it.
    void OnPerform(bool) override {
        Played += Code + " ";
        if (Seconds == 0) ActionCompleted();
        if (Seconds > 0) CallLater(Seconds, &TestAction::ActionCompleted);
    }
    // A skip leaves "-a " in the trace and does not complete the action here. The code "cam" also
    // puts a default camera order into the queue, so that a test can tell that the skip reached
    // it.
    void OnSkip(bool) override {
        Played += "-" + Code + " ";
        if (Code == "cam") PlayedIn->SkippingLastCamOrder = LevelCameraOrder();
    }
    void OnContinue(bool) override {
        Played += Code + "! ";
        ActionCompleted();
    }
    float DelayAfter() const override { return 0.1F; }
};

// An order of the player: plays at once, and ends when the server has confirmed it.
struct TestOrder : TestAction {
    // The code is kept twice: Code goes into the trace, the parameters go with the request.
    static ClientAction* Make(const std::string& code, const std::string& parameter) {
        TestOrder& order = CreateAction<TestOrder>();
        order.Code = code;
        order.Parameters = {{"t", code}, {"p", parameter}};
        return &order;
    }
    bool CanStartBeforeResponse() const override { return true; }
    bool HandlesLoadingCircle() const override { return true; }
    float DelayBeforeResponse() const override { return 0; }
    // The trace shows both halves of an order: "mv? " when it starts and "mv " when the server's
    // data has come. Code is read again when the callback runs, and the order must live until
    // then.
    void OnPerform(bool) override {
        Played += Code + "? ";
        WaitForServerData([this] {
            Played += Code + " ";
            ActionCompleted();
        });
    }
    bool OnActionRejected() override {
        Played += "undone ";
        return true;
    }
};

// Battle 41 of player 55, whose turn it is, against 900. The test answers for the server; TheBoard is the
// class of the board.
template <class TheBoard>
class TurnTest : public HubTest {
  protected:
    struct Kinds : ActionKinds {
        Actions Read(const std::shared_ptr<ServerGame>&, engine::Object& container, const engine::Json& node,
                     ClientAction* own) override {
            Actions actions;
            // With an order of one's own, the first element is read into it and is not listed; the
            // exchange then clears the pointer, so later elements become new actions. Three
            // elements give two actions with an own order and three without.
            for (const engine::Json& element : node["actions"].Elements()) {
                ClientAction& action = own ? *own : ClientAction::CreateAction<TestAction>(&container);
                action.DoReadJSON(element);
                action.ValidFromServer = true;
                if (!std::exchange(own, nullptr)) actions.emplace_back(action);
            }
            return actions;
        }
        bool EndsTurnOrBattle(const ClientAction& action) const override {
            // The cast to a reference throws for an action that is no TestAction. A TestOrder
            // passes, as it derives from it.
            return dynamic_cast<const TestAction&>(action).Code == "et";
        }
        bool MayDecideBattle(const ClientAction& action) const override {
            return dynamic_cast<const TestAction&>(action).Code == "eg";
        }
    };
    struct Panel : BattlePanel {
        bool Fader = false, Skip = false;
        void ShowLoadingFader(bool show) override { Fader = show; }
        void ShowSkip(bool show) override { Skip = show; }
        void GoBack() override { Played += "back "; }
    };

    void SetUp() override {
        HubTest::SetUp();
        Connect();
        Played.clear();
        ActionKinds::Use(&TheKinds);
        BattlePanel::Use(&Screen);
        Game->UpdateFromJSON(
            engine::Json::Parse(R"({"ID":41,"ty":"c","st":"Active","t":1,"au":55,"p":2,"mo":"Combat",)"
                                R"("us":["55|0|f|w|Ann|3|5|20|2|10|1|0|2|7","900|12|s|q|Foe"]})"));
        engine::Object& object = engine::Object::Create("Board");
        Board = &object.Add<TheBoard>();
        Board->Fill(Game);
        TestAction::PlayedIn = Board->Queue;
    }
    void TearDown() override {
        HubTest::TearDown();
        ActionKinds::Forget(TheKinds);
        BattlePanel::Forget(Screen);
    }

    static engine::Json List(const std::string& actions) {
        return engine::Json::Parse(R"({"actions":[)" + actions + "]}");
    }
    void Play(const std::string& actions, const ActionQueue::Callback& done = {}) {
        // No own order is passed, so each element becomes a new action.
        Board->Queue.PerformActions(TheKinds.Read(Game, Board->Host(), List(actions), nullptr), done, false);
    }
    void Order(const std::string& code = "mv") { Board->SendClientActions(*TestOrder::Make(code, "1")); }
    size_t Requests() const { return Connector->Sent.size(); }
    // What has happened since the last call.
    static std::string Happened() { return std::exchange(Played, ""); }

    // Kinds and panel are registered by address, so they have to stay in place until TearDown has
    // forgotten them.
    Kinds TheKinds{};
    Panel Screen{};
    std::shared_ptr<ServerGame> Game = std::make_shared<ServerGame>();
    TheBoard* Board = nullptr;
};
