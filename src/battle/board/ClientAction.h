#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/data/Json.h"
#include "engine/data/OrderedMap.h"
#include "state/battles/ServerGame.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class PostAction;

// One thing that happens in a battle. The board plays one action after another: each performs, then plays its
// post-actions, then reports itself. A plain ClientAction shows nothing itself: it carries post-actions, or
// an answer of the player.
//
// An action must end. Where an animation, a box or a routine ends it, give them Completion(): it does nothing
// if the action has ended already.
class ClientAction : public engine::Component {
  public:
    enum class PerformState { Waiting, Performing, Completing, Completed };
    using Callback = std::function<void()>;

    // Creates the action on an object of its own, which is switched off until the action performs.
    template <class T>
    static T& CreateAction(engine::Object* container = nullptr) {
        return NewObject("Action", container).template Add<T>();
    }

    // ---- what derived classes decide ----
    // True for the player's orders: they play before the server answers.
    virtual bool CanStartBeforeResponse() const { return false; }
    virtual bool ShowCampaignCurrency() const { return false; }
    // Seconds before an order of the player performs, if the server has not confirmed it yet.
    virtual float DelayBeforeResponse() const { return 0.2F; }
    // True if the action calls ShowLoading itself.
    virtual bool HandlesLoadingCircle() const { return false; }
    virtual bool HideTiles() const { return true; }
    virtual void DoReadJSON(const engine::Json&) {}
    // True for an order that the server may well refuse, as the player was told before he gave it.
    virtual bool MayBeRefused() const { return false; }
    virtual bool OnActionRejected() { return false; }  // undoes what was shown; false: it cannot
    virtual void OnPerform(bool /*activeTurn*/) { ActionCompleted(); }
    virtual void OnContinue(bool /*activeTurn*/) { ActionCompleted(); }  // the server has answered a choice
    virtual void OnSkip(bool /*activeTurn*/) {}  // applies lasting effects without showing them
    virtual void LogAction() {}
    // Called once, however the action ends: closes its questions, and does what must not be left undone.
    virtual void OnEnded() {}
    virtual void DoActionCancelAndAbandon() {}
    virtual float DelayAfter() const;

    // ---- what the board calls ----
    void Perform(bool activeTurn);
    void Skip(bool activeTurn);
    bool RejectFromServer() { return OnActionRejected(); }
    void ActionCancelAndAbandon();  // ends the action without its post-actions

    // ---- the end of the action ----
    void ActionCompleted();
    void ActionForcedCompleted();
    Callback Completion();  // ends the action even if the callback is dropped without a call
    void PostActionCompleted();
    // Wraps a step for a tap or a later time: the step does nothing once the action is over.
    Callback WhilePerforming(Callback step);

    // ---- waiting for the server ----
    // Calls `then` once the server has confirmed the action: at once if it has already, never if the action
    // is refused or cancelled. After `patience` real seconds the loading fader shows.
    void WaitForServerData(Callback then, std::optional<float> patience = {});
    // Tells a swing, which may outlast its action, whether the server has confirmed the action; true if the
    // action is gone.
    std::function<bool()> Confirmed();

    void AddPostAction(PostAction& postAction);  // plays after those added earlier

    engine::Ref<ClientAction> PreviousAction{}, NextAction{};   // in a reply or a chain of orders
    engine::OrderedMap<std::string, std::string> Parameters{};  // sent with the player's order
    engine::Json JSONNode{}, QuestJSONNode{};
    std::shared_ptr<ServerGame> Game{};
    GameState NewGameState = GameState::NA;  // set when the action performs or is skipped; NA: no change
    float ForcedCompletion = -1;             // time limit in seconds of game time; below 0: none
    bool CancelAction = false;               // the server has cancelled the action
    bool TurnReplay = false;
    bool ValidFromServer = false;  // the server's data have been read
    bool CanSkip = false;
    PerformState State = PerformState::Waiting;
    Callback DebugCompletedCallback{};  // called at the end in place of the board's ActionCompleted

  protected:
    float _defaultDelayAfter = 0.5F;

  private:
    friend class PostAction;
    static engine::Object& NewObject(std::string name, engine::Object* parent);
    void ApplyCarriedState();
    void Finish();
    void PlayPostActions();
    void Report();
    void TellEnded();
    engine::Routine DoPerform(bool activeTurn);
    engine::Routine DoWaitForServerData(Callback then, std::optional<float> patience);

    std::vector<engine::Ref<PostAction>> _postActions{};
    size_t _nextPostAction = 0;
    bool _playingPostActions = false, _postActionEnded = false;
};
