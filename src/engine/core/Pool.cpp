/*
 * Hands out copies of template objects and takes them back for later use. A list's stack in
 * `_resting` is used from its end; when it holds no living copy, Make builds a new one below the
 * inactive shelf. The Pooled component on a copy carries it through the cycle: Take sets IsOut,
 * and Return clears it, puts the copy to rest and files it under its list.
 */
#include "engine/core/Pool.h"

#include "engine/authored/Registry.h"
#include "engine/core/World.h"

AUTHORED_RECORD(engine::Pool::List, Name, Template, Ready);

namespace engine {

AUTHORED(Pool, Component, Lists);
AUTHORED(Pooled, Component);

namespace {

Ref<Pool> instance;

}  // namespace

Pool* Pool::Instance() { return instance.Get(); }

void Pool::OnCreated() {
    // The first pool stays the instance until it is destroyed; then the Ref reads as none and the
    // next pool created takes its place.
    if (!instance) instance = this;
    for (const List& list : Lists)
        for (int i = 0; i < list.Ready && list.Template; ++i) _resting[list.Name].emplace_back(Make(list));
}

Object& Pool::Shelf() {
    if (!_shelf) {
        _shelf = Object::Create("Resting", &Host());
        _shelf->SetActive(false);
    }
    return *_shelf;
}

Object& Pool::Make(const List& list) {
    Object& copy = Copy(*list.Template, &Shelf());
    copy.SetActive(false);
    auto& mark = copy.Add<Pooled>();
    mark.Home = this;
    mark.List = list.Name;
    return copy;
}

Object* Pool::Take(const List& list, glm::vec3 at) {
    if (!list.Template) return nullptr;
    auto& resting = _resting[list.Name];
    while (!resting.empty() && !resting.back()) resting.pop_back();
    // The loop above has dropped copies that were destroyed at rest, so the last entry, if there
    // is one, is alive.
    Object* object = resting.empty() ? &Make(list) : resting.back().Get();
    if (!resting.empty()) resting.pop_back();
    object->SetParent(nullptr, Keep::Local);
    // Undoes what the last use did to the transform, such as a rectangle's anchors or size.
    object->Transform().CopyFrom(list.Template->Transform());
    object->Transform().SetLocalRotation({1, 0, 0, 0});
    object->Transform().SetPosition(at);
    object->Get<Pooled>()->IsOut = true;
    object->SetActive(true);
    // Comes after SetActive, so that on a first hand-out OnCreated precedes OnHandedOut.
    for (auto* hears : object->GetAllBelow<HearsPool>(Parts::All))
        Guard("handed out", [&] { hears->OnHandedOut(); });
    return object;
}

Object* Pool::Spawn(std::string_view name, glm::vec3 at) {
    for (const List& list : Lists)
        if (list.Name == name) return Take(list, at);
    LogError("The pool holds no \"" + std::string(name) + "\"");
    return nullptr;
}

Object* Pool::Spawn(const Object& source, glm::vec3 at) {
    for (const List& list : Lists)
        if (list.Template == &source) return Take(list, at);
    return nullptr;
}

bool Pool::Holds(const Object& source) const {
    for (const List& list : Lists)
        if (list.Template == &source) return true;
    return false;
}

bool Pool::IsPooled(const Object& object) { return object.Get<Pooled>() != nullptr; }

void Pool::Return(Object& object) {
    if (!object.IsAlive()) return;
    auto* mark = object.Get<Pooled>();
    if (!mark || !mark->Home) {
        Destroy(object);
        return;
    }
    // Cleared before the callbacks, so an OnTakenBack that returns the same copy again stops here
    // and the copy is filed once.
    if (!std::exchange(mark->IsOut, false)) return;
    for (auto* hears : object.GetAllBelow<HearsPool>(Parts::All))
        Guard("taken back", [&] { hears->OnTakenBack(); });
    object.SetActive(false);
    object.SetParent(&mark->Home->Shelf(), Keep::Local);
    World::Instance().EndWork(object);  // its routines and tweens must not reach into its next use
    mark->Home->_resting[mark->List].emplace_back(object);
}

void Pool::Return(Object& object, double gameSeconds) {
    auto* mark = object.Get<Pooled>();
    if (!mark) {
        Destroy(object, gameSeconds);
        return;
    }
    // The call belongs to the copy's mark. If the copy goes back earlier, EndWork ends the call,
    // so it can't take the copy away from its next user.
    if (mark->IsOut) mark->CallLater(gameSeconds, [&object] { Return(object); });
}

}  // namespace engine
