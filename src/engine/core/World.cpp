/*
 * Carries objects and components through their lives, from creation to the freeing of their
 * memory. A change of activity first spreads through the tree as flags; then Settle compares each
 * component's state with its last callback and calls what is due. Destroy only ends the references
 * and puts things in the trash, and EmptyTrash later makes the final calls and deletes. Callbacks
 * may change the tree at any point, so the code gathers lists before it calls them.
 */
#include "engine/core/World.h"

#include "engine/core/Clock.h"
#include "engine/core/Completions.h"
#include "engine/core/Log.h"
#include "engine/core/Scheduler.h"
#include "engine/core/Tween.h"
#include "engine/core/Untold.h"

#include <algorithm>

namespace engine {
namespace {

// Limits the rounds of a destruction whose callbacks keep making or destroying objects.
constexpr int MaxRounds = 100;

// Visits a parent before its children. `visit` must not add or remove children, since the loop
// runs over the live list.
void Walk(Object& top, const std::function<void(Object&)>& visit) {
    visit(top);
    for (Object* child : top.Children()) Walk(*child, visit);
}

std::string Name(const Component& component) { return component.Host().Path(); }

}  // namespace

World& World::Instance() {
    static World world;
    return world;
}

// Only notes the scene; a second call before the change replaces the first.
void World::ChangeScene(std::function<void()> create) { _nextScene = std::move(create); }

// ---- creating and activating ------------------------------------------------------------------------------

void World::UpdateActive(Object& top) {
    std::vector<Component*> concerned;
    SetActiveInTree(top, !top._parent || top._parent->_activeInTree, concerned);
    if (!concerned.empty() && !top._activeInTree) Scheduler::Instance().StopInactive();
    for (Component* component : concerned) Settle(*component, false);
}

// With `authoredFlags`, components of inactive objects get their OnCreated too, though not those
// of prototypes.
void World::Awaken(const std::vector<Object*>& entered, bool authoredFlags) {
    // Sets all active flags first: an OnCreated may ask any other object whether it is active.
    std::vector<Component*> due;
    for (Object* top : entered) SetActiveInTree(*top, !top->_parent || top->_parent->_activeInTree, due);
    for (Component* component : due) Settle(*component, authoredFlags);
}

void World::SetActiveInTree(Object& object, bool above, std::vector<Component*>& concerned) {
    const bool now = above && object._active && !object._prototype;
    // What lies below depends only on this flag, so an unchanged one ends the walk: switching on a
    // parent leaves the tree of a switched-off child alone.
    if (now == object._activeInTree) return;
    object._activeInTree = now;
    ++Instance()._treeVersion;
    for (const auto& component : object._components) concerned.push_back(component.get());
    for (Object* child : object._children) SetActiveInTree(*child, now, concerned);
}

// Calls OnCreated, OnEnabled or OnDisabled where the component's state has changed since the last of them.
void World::Settle(Component& component, bool createAnyway) {
    // A component that switches itself during OnCreated comes here again and is turned away; the
    // outer call reads its state after Create and settles it.
    if (!component.IsAlive() || !component._host->IsAlive() || component._inCreation) return;
    const bool active = component._host->_activeInTree;
    if (!component._created && (active || createAnyway) && !component._host->_prototype) Create(component);
    if (!component._created) return;
    if (component.IsWorking() && !component._enabled)
        Enable(component);
    else if (!component.IsWorking() && component._enabled)
        Disable(component);
}

void World::Create(Component& component) {
    component._inCreation = true;
    Guard("created: " + Name(component), [&] { component.OnCreated(); });
    component._inCreation = false;
    // A component that destroys itself in OnCreated, as BecomeInstance does with a second one, gets no
    // further calls.
    component._created = component.IsAlive();
}

void World::Enable(Component& component) {
    // Set before the callback, so that a component that switches itself off in OnEnabled is seen
    // as enabled and gets its OnDisabled.
    component._enabled = true;
    if (component.Kind() != ComponentKind::Other) ++_treeVersion;  // canvases look for their graphics again
    List(component);
    Guard("enabled: " + Name(component), [&] { component.OnEnabled(); });
}

void World::Disable(Component& component) {
    component._enabled = false;
    if (component.Kind() != ComponentKind::Other) ++_treeVersion;
    Guard("disabled: " + Name(component), [&] { component.OnDisabled(); });
}

void World::List(Component& component) {
    // Before its start, a component waits in _toStart alone, entered once however often it is
    // switched off and on.
    if (!component._started) {
        if (!component._waitsForStart) _toStart.push_back(Ref<Component>(&component));
        component._waitsForStart = true;
        return;
    }
    // exchange sets the flag and returns the old one, so a component already in the list is not
    // added twice.
    if (component._notices.Frame && !std::exchange(component._inFrame, true)) _frame.push_back(&component);
    if (component._notices.LateFrame && !std::exchange(component._inLate, true)) _late.push_back(&component);
    if (component._notices.FirstDrawn && !component._drawn) _toDraw.emplace_back(component);
}

void World::EndWork(const Object& top) {
    Scheduler::Instance().StopBelow(top);
    Tweens::StopBelow(top);
    DropCalls([&](const Owner& owner) {
        const Object* host = owner.Host();
        return host && host->IsBelow(top);
    });
}

// ---- destruction ------------------------------------------------------------------------------------------

void Destroy(Object& object) {
    if (!object.IsAlive()) return;
    // References end first, so that no callback can destroy the object again.
    object.EndReferencesBelow();
    // The memory stays until EmptyTrash, so a component can destroy its own object and still
    // finish its method.
    World::Instance()._trash.push_back(&object);
    object.Detach();
}

void Destroy(Component& component) {
    if (!component.IsAlive()) return;
    component.EndReferences();
    ++World::Instance()._treeVersion;  // canvases look for their graphics again
    World::Instance()._looseTrash.push_back(&component);
}

void Destroy(Object& object, double gameSeconds) {
    World::Instance()._calls.push_back(
        {object, Clock::Time() + gameSeconds, Clock::Frame(), [&object] { Destroy(object); }});
}

// Must not run from within a component's callback, as it deletes objects whose methods could still
// be on the stack.
void World::EmptyTrash() {
    const auto end = [this](Component& component) {
        if (component._enabled) Disable(component);
        if (component._created) Guard("destroyed: " + Name(component), [&] { component.OnDestroyed(); });
        // A component destroyed by itself stays in its object's list and comes up twice if the
        // object goes in the same round. The cleared flags keep the final calls from being
        // repeated.
        component._created = false;
    };
    for (int round = 0; round < MaxRounds && !(_trash.empty() && _looseTrash.empty()); ++round) {
        // Takes the lists away first: what callbacks destroy lands in the empty ones and waits for
        // the next round.
        const auto loose = std::exchange(_looseTrash, {});
        const auto objects = std::exchange(_trash, {});
        for (Component* component : loose) end(*component);
        for (Object* top : objects) {
            std::vector<Component*> all;
            Walk(*top, [&](Object& object) {
                for (const auto& component : object._components) all.push_back(component.get());
            });
            // Disables the whole tree before the first OnDestroyed, so no component there is still
            // enabled when its neighbours begin to go.
            for (Component* component : all)
                if (component->_enabled) Disable(*component);
            for (Component* component : all) end(*component);
        }
        // Routines and frame lists let go of the ended components while their memory still exists.
        Scheduler::Instance().DropEnded();
        DropIdle(_frame, &Component::_inFrame);
        DropIdle(_late, &Component::_inLate);
        // Has to come before the delete, which may free a loose component with its object; its
        // _host could not be read afterwards.
        for (Component* component : loose) _spent.emplace_back(component->_host, component);
        for (Object* object : objects) delete object;
    }
    FreeSpent();
}

void World::FreeSpent() {
    std::erase_if(_spent, [](const auto& entry) {
        const auto& [host, spent] = entry;
        if (!host) return true;  // the component was freed with its object
        // The steps of a tween that belongs to the object may still name the component.
        if (Tweens::IsRunning(*host)) return false;
        std::erase_if(host->_components, [&](const auto& owned) { return owned.get() == spent; });
        return true;
    });
}

void World::EndScene(bool survivorsToo) {
    const auto goes = [&](const Object* root) { return survivorsToo || !root->_survives; };
    // Callbacks of the destroyed objects may make new ones in the same scene.
    for (int round = 0; round < MaxRounds && std::any_of(_roots.begin(), _roots.end(), goes); ++round) {
        // Loops over a copy, because Destroy detaches the object from the list of roots.
        for (Object* root : std::vector<Object*>(_roots))
            if (goes(root)) Destroy(*root);
        EmptyTrash();
    }
}

void KeepAcrossScenes(Object& object) {
    // EndScene looks at the flag of roots only, so a child would go with its root regardless.
    Check(!object.Parent(), "Only an object at the top of the scene survives it: " + object.Path());
    object._survives = true;
}

std::vector<Component*> World::AllComponents() const {
    std::vector<Component*> all;
    for (Object* root : _roots)
        Walk(*root, [&](Object& object) {
            for (const auto& component : object._components) all.push_back(component.get());
        });
    return all;
}

size_t World::CountObjects() const {
    size_t count = 0;
    for (Object* root : _roots) Walk(*root, [&](Object&) { ++count; });
    return count;
}

void World::TellPaused(bool paused) {
    if (paused) Untold::TellAll();
    // The list holds plain pointers. They outlast callbacks that destroy other components, since
    // Destroy frees nothing itself, and IsWorking is asked just before each call.
    for (Component* component : AllComponents())
        if (component->IsWorking()) Guard("paused", [&] { component->OnPaused(paused); });
}

void World::TellQuit() {
    // Unlike a pause, quitting is told to disabled components too, as long as OnCreated has run.
    for (Component* component : AllComponents())
        if (component->_created && component->IsAlive()) Guard("quit", [&] { component->OnQuit(); });
}

void World::Reset() {
    _nextScene = nullptr;
    EmptyTrash();
    EndScene(true);
    // Cleared only after the scene has ended, because OnDisabled and OnDestroyed may still start
    // routines, tweens or delayed calls.
    Scheduler::Instance().Clear();
    Tweens::Clear();
    Completions::Clear();
    _toStart.clear();
    _calls.clear();
    Clock::Reset();
}

}  // namespace engine
