#pragma once
#include "battle/board/ClientAction.h"

#include <cstdint>
#include <functional>
#include <set>

// Something that follows from an action and plays after it: cards drawn, damage, speech. The next one waits
// until this one has ended; where an animation or a box ends it, give them Completion().
class PostAction : public engine::Component {
  public:
    using Callback = std::function<void()>;

    // Creates the post-action on an object of its own, switched off until it performs. It plays after the
    // post-actions that the action has already.
    template <class T>
    static T& CreatePostAction(ClientAction& parent, engine::Json data = {}) {
        T& postAction = ClientAction::NewObject("Post-action", &parent.Host()).template Add<T>();
        postAction.ParentAction = parent;
        postAction.ActionData = std::move(data);
        parent.AddPostAction(postAction);
        return postAction;
    }

    void Perform(bool turnReplay);
    void ActionCompleted();  // later calls do nothing
    Callback Completion();   // ends the post-action even if the callback is dropped without a call

    // Waits are numbered: `const int32_t wait = GetCallbackTracker();` begins one, CallbackDone(wait) ends
    // it, and the routine goes on once IsCallbackBusy is false.
    int32_t GetCallbackTracker();
    bool IsCallbackBusy() const { return _callbackTracker.contains(_currentCallback); }
    void CallbackDone(int32_t wait) { _callbackTracker.erase(wait); }
    Callback Tracked();  // a new wait, which ends even if the callback is dropped without a call

    engine::Json ActionData{};
    engine::Ref<ClientAction> ParentAction{};

  protected:
    virtual void OnPerform(bool turnReplay) = 0;

  private:
    bool _completed = false;
    int32_t _currentCallback = 0;
    std::set<int32_t> _callbackTracker{};
};
