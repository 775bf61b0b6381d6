#pragma once
#include "engine/core/Object.h"

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

namespace engine {

// Steps of a frame that other parts of the engine fill in.
enum class FrameStep { Input, Animation, Layout, Draw };

// All objects, and the order of a frame: input; starts; per-frame notices; routines, delayed calls and
// tweens; completions; animation; starts of what was made meanwhile; late notices; layout; drawing;
// destructions; a scene change that was asked for.
class World {
  public:
    static World& Instance();

    void Frame(double realSeconds) { Frame(realSeconds, realSeconds); }
    void Frame(double realSeconds, double gameSeconds);
    // Called in every frame, in the order of registration. Engine parts register once, for good.
    void AddToStep(FrameStep step, std::function<void()> work);

    // Grows with every change of parents, order or active flags, when graphics are switched on or off, and
    // when a component is destroyed.
    uint64_t TreeVersion() const { return _treeVersion; }
    size_t CountObjects() const;                         // all objects of the scene
    size_t CountCalls() const { return _calls.size(); }  // delayed calls still to come

    void TellPaused(bool paused);
    void TellQuit();
    // Ends the routines, tweens and delayed calls of an object, of its components and of all below it.
    void EndWork(const Object& top);
    // Ends all objects, also those that KeepAcrossScenes has marked, all routines and pending calls: between
    // tests, and when the client closes.
    void Reset();

    // Replaces the scene at the end of this frame: destroys all objects but those that KeepAcrossScenes has
    // marked, then calls `create`.
    void ChangeScene(std::function<void()> create);

  private:
    friend class Object;
    friend class Component;
    friend struct Prototype;
    friend void Destroy(Object&);
    friend void Destroy(Component&);
    friend void Destroy(Object&, double);

    struct Call {
        Owner Life{};
        double Due = 0;
        uint64_t AskedIn = 0;
        std::function<void()> Run{};
    };

    // Calls OnCreated and OnEnabled for objects that have just entered the scene.
    void Awaken(const std::vector<Object*>& entered, bool authoredFlags);
    void UpdateActive(Object& top);
    static void SetActiveInTree(Object& object, bool above, std::vector<Component*>& concerned);
    void Settle(Component& component, bool createAnyway);
    void Create(Component& component);
    void Enable(Component& component);
    void Disable(Component& component);
    void List(Component& component);
    void StartNew();
    void Pass(std::vector<Component*>& list, bool Component::*listed, void (Component::*notice)());
    static void DropIdle(std::vector<Component*>& list, bool Component::*listed);
    void TellDrawn();
    void RunCalls();
    void DropCalls(const std::function<bool(const Owner&)>& concerned);
    void EmptyTrash();
    void FreeSpent();
    void EndScene(bool survivorsToo);
    std::vector<Component*> AllComponents() const;
    void RunStep(FrameStep step);

    std::vector<Object*> _roots{};
    std::vector<Object*> _trash{};
    std::vector<Component*> _looseTrash{};  // components destroyed without their objects
    // components after their OnDestroyed, kept until no tween of their object runs
    std::vector<std::pair<Ref<Object>, Component*>> _spent{};
    std::vector<Ref<Component>> _toStart{}, _toDraw{};
    std::vector<Component*> _frame{}, _late{};
    std::vector<Call> _calls{};
    std::map<FrameStep, std::vector<std::function<void()>>> _steps{};
    std::function<void()> _nextScene{};
    uint64_t _treeVersion = 0;
};

}  // namespace engine
