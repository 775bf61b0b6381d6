/*
 * Builds object trees outside the scene and brings them in whole. Clone works in passes: CloneTree
 * makes the objects and components and notes each source with its counterpart, then the fields are
 * copied, then OnFieldsWritten is called. Copy and CopyAt settle the clone's place while it is
 * still a prototype; Enter then clears that mark, attaches the objects and has them awakened.
 */
#include "engine/core/Prototype.h"

#include "engine/authored/Registry.h"
#include "engine/core/World.h"

namespace engine {
namespace {

void CloneTree(const Object& source, Object& clone, CopyMap& map,
               std::vector<std::pair<Component*, Component*>>& pairs) {
    map.Add(&source, &clone);
    clone.SetLayer(source.Layer());
    clone.SetActive(source.IsActive());
    clone.Transform().CopyFrom(source.Transform());
    for (const auto& component : source.Components()) {
        // A destroyed component can still be listed here until its memory is freed.
        if (!component->IsAlive()) continue;
        Check(component->AuthoredType() != nullptr,
              "A component of " + source.Path() + " has no authored type and can't be copied");
        Component& made = clone.Add(*component->AuthoredType());
        made.SetOn(component->IsOn());
        map.Add(component.get(), &made);
        pairs.emplace_back(component.get(), &made);
    }
    // The child gets a rectangle if its source has one, so that CopyFrom finds a RectTransform on
    // both sides and copies the anchors too.
    for (const Object* child : source.Children())
        CloneTree(*child, Prototype::New(child->Name(), &clone, child->Rect() != nullptr), map, pairs);
}

}  // namespace

// With a parent, the new object joins its children; without one, the caller has to own the
// pointer, as Clone does.
Object& Prototype::New(std::string name, Object* parent, bool rectangle) {
    auto* object = new Object(std::move(name), rectangle);
    object->_prototype = true;
    object->_parent = parent;
    if (parent) parent->_children.push_back(object);
    return *object;
}

std::unique_ptr<Object> Prototype::Release(Object& child) {
    if (child._parent) std::erase(child._parent->_children, &child);
    child._parent = nullptr;
    child._transform->MarkMoved();
    return std::unique_ptr<Object>(&child);
}

std::unique_ptr<Object> Prototype::Clone(const Object& source) {
    std::unique_ptr<Object> clone(&New(source.Name(), nullptr, source.Rect() != nullptr));
    CopyMap map;
    std::vector<std::pair<Component*, Component*>> pairs;
    CloneTree(source, *clone, map, pairs);
    // Runs only once the whole tree exists, so the map already knows the counterpart of an object
    // or component that comes later in the tree.
    for (const auto& [from, to] : pairs) from->AuthoredType()->CopyFields(*from, *to, map);
    for (const auto& [from, to] : pairs) to->OnFieldsWritten();
    return clone;
}

void Prototype::PlaceLike(const Object& source, Object& object, Object* parent) {
    const Transform& place = source.Transform();
    // Only the child's side of the link is set, for StandAt to reckon with; the parent's list is
    // left alone until Enter attaches the object.
    object._parent = parent;
    object.StandAt(place.Position(), place.Rotation(), place.Scale());
}

void Prototype::Enter(std::vector<std::unique_ptr<Object>> objects, Object* parent, bool authoredFlags) {
    const auto enter = [](const auto& self, Object& object) -> void {
        object._prototype = false;
        for (Object* child : object._children) self(self, *child);
    };
    std::vector<Object*> entered;
    for (auto& owned : objects) {
        Object* object = owned.release();
        enter(enter, *object);
        object->Attach(parent);
        object->_transform->MarkMoved();
        entered.push_back(object);
    }
    // One call after the loop: nothing is awakened while a later object of the batch is still
    // outside the scene.
    World::Instance().Awaken(entered, authoredFlags);
}

Object& Copy(const Object& source, Object* parent, Keep keep) {
    std::unique_ptr<Object> clone = Prototype::Clone(source);
    // Stays valid after the move below, since Enter releases the object from its unique_ptr
    // instead of freeing it.
    Object& copy = *clone;
    if (keep == Keep::World) Prototype::PlaceLike(source, copy, parent);
    std::vector<std::unique_ptr<Object>> copies;
    copies.push_back(std::move(clone));
    Prototype::Enter(std::move(copies), parent, false);
    return copy;
}

Object& CopyAt(const Object& source, glm::vec3 point) {
    std::vector<std::unique_ptr<Object>> copies;
    copies.push_back(Prototype::Clone(source));
    Object& copy = *copies[0];
    // Without a parent, local values are world values. They are set before Enter, so OnCreated
    // already finds the copy at its point; the scale remains that of the source.
    copy.Transform().SetLocalRotation({1, 0, 0, 0});
    copy.Transform().SetLocalPosition(point);
    Prototype::Enter(std::move(copies), nullptr, false);
    return copy;
}

}  // namespace engine
