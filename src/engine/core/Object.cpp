/*
 * Maintains the tree of objects: links, sibling order, active flags and placement, and the notices
 * to components about changes. An object without a parent stands in the root list of World, so
 * edits first choose between that list and the parent's children. Notices run foreign code in the
 * middle of an edit, which may change the tree or destroy objects; that is why liveness is tested
 * again after them and why loops avoid iterators that a callback could invalidate.
 */
#include "engine/core/Object.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"

#include <algorithm>

namespace engine {

Object::Object(std::string name, bool rectangle) : _name(std::move(name)) {
    if (rectangle) {
        auto rect = std::make_unique<RectTransform>(*this);
        // `_transform` owns the RectTransform; `_rect` is a second pointer to it, taken before the
        // move empties `rect`.
        _rect = rect.get();
        _transform = std::move(rect);
    } else {
        _transform = std::make_unique<engine::Transform>(*this);
    }
}

Object::~Object() {
    // A parent owns its children through plain pointers. They are deleted before this object's own
    // components and transform, which go after the destructor's body.
    for (Object* child : _children) delete child;
}

Object& Object::Create(std::string name, Object* parent, bool rectangle) {
    auto* object = new Object(std::move(name), rectangle);
    object->Attach(parent);
    object->_layer = parent ? parent->_layer : 0;
    World::Instance().UpdateActive(*object);
    return *object;
}

std::vector<Object*> Object::Roots() { return World::Instance()._roots; }

Object* Object::FindActive(std::string_view path) {
    const std::string_view first = path.substr(0, path.find('/'));
    const auto search = [&](const auto& self, const std::vector<Object*>& objects) -> Object* {
        for (Object* object : objects) {
            // The flag includes those of all parents, so nothing below an inactive object can
            // match and the whole branch is skipped.
            if (!object->_activeInTree) continue;
            if (object->_name == first) {
                // For "Root/Panel/Title", `first` is "Root" and Find gets "Panel/Title". Find
                // ignores active flags, so the result is tested afterwards. Without a match the
                // search goes on below this object.
                Object* found =
                    first.size() == path.size() ? object : object->Find(path.substr(first.size() + 1));
                if (found && found->_activeInTree) return found;
            }
            if (Object* found = self(self, object->_children)) return found;
        }
        return nullptr;
    };
    return search(search, World::Instance()._roots);
}

void Object::Attach(Object* parent) {
    _parent = parent;
    (parent ? parent->_children : World::Instance()._roots).push_back(this);
    TellOrderChanged();
    if (parent && !parent->IsAlive()) EndReferencesBelow();  // this object is destroyed with its parent
}

void Object::Detach() {
    std::erase(_parent ? _parent->_children : World::Instance()._roots, this);
    TellOrderChanged();
}

void Object::TellOrderChanged() {
    ++World::Instance()._treeVersion;
    if (_parent) _parent->TellChildrenChanged();
}

void Object::EndReferencesBelow() {
    EndReferences();
    for (const auto& component : _components) component->EndReferences();
    for (Object* child : _children) child->EndReferencesBelow();
}

void Object::SetParent(Object* parent, Keep keep) {
    if (!IsAlive() || parent == _parent) return;
    // IsBelow counts the object itself, so this also refuses an object as its own parent. A loop
    // in the tree would make the walks up and down endless.
    Check(!parent || !parent->IsBelow(*this), "An object can't hang below itself: " + _name);
    if (parent && !parent->IsAlive()) {
        Destroy(*this);
        return;
    }
    // The world placement must be read before the links change, since it depends on the old
    // parent.
    const glm::vec3 position = _transform->Position();
    const glm::quat rotation = _transform->Rotation();
    const glm::vec3 scale = _transform->Scale();
    Object* const left = _parent;
    std::erase(left ? left->_children : World::Instance()._roots, this);
    Attach(parent);
    // The old parent is told only now, when the object already hangs in its new place, so its
    // callbacks see a complete tree.
    if (left) left->TellChildrenChanged();
    if (!IsAlive()) return;  // a callback has destroyed this object
    _transform->MarkMoved();
    if (keep == Keep::World) StandAt(position, rotation, scale);
    World::Instance().UpdateActive(*this);
}

void Object::StandAt(glm::vec3 position, glm::quat rotation, glm::vec3 scale) {
    // The local scale is the world scale divided by the parent's: 3 below a parent of scale 2
    // becomes 1.5. Where the parent's scale is 0, the value is taken over undivided.
    const glm::vec3 above = _parent ? _parent->_transform->Scale() : glm::vec3(1);
    _transform->SetRotation(rotation);
    _transform->SetLocalScale({above.x != 0 ? scale.x / above.x : scale.x,
                               above.y != 0 ? scale.y / above.y : scale.y,
                               above.z != 0 ? scale.z / above.z : scale.z});
    _transform->SetPosition(position);
}

Object* Object::Child(int n) const {
    return n >= 0 && n < ChildCount() ? _children[static_cast<size_t>(n)] : nullptr;
}

Object* Object::Find(std::string_view path) const {
    const size_t end = path.find('/');
    const std::string_view first = path.substr(0, end);
    for (Object* child : _children) {
        if (child->_name != first) continue;
        // If this child lacks the rest of the path, a later sibling of the same name is tried.
        Object* found = end == std::string_view::npos ? child : child->Find(path.substr(end + 1));
        if (found) return found;
    }
    return nullptr;
}

int Object::SiblingIndex() const {
    const auto& siblings = _parent ? _parent->_children : World::Instance()._roots;
    const auto place = std::find(siblings.begin(), siblings.end(), this);
    return place == siblings.end() ? 0 : static_cast<int>(place - siblings.begin());
}

void Object::SetSiblingIndex(int index) {
    auto& siblings = _parent ? _parent->_children : World::Instance()._roots;
    const auto place = std::find(siblings.begin(), siblings.end(), this);
    // A detached object keeps its parent but is in no list, so there is nothing to reorder.
    if (place == siblings.end()) return;
    siblings.erase(place);
    // The index counts without the object: moving A to 1 in A, B, C leaves B, C and gives B, A, C.
    // MoveToLast passes 3 here, which is clamped to 2.
    siblings.insert(siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size())), this);
    TellMoved();  // the drawing order has changed; MarkMoved would skip an object that is marked already
    TellOrderChanged();
}

void Object::MoveToLast() {
    SetSiblingIndex(static_cast<int>((_parent ? _parent->_children : World::Instance()._roots).size()));
}

bool Object::IsBelow(const Object& other) const {
    for (const Object* object = this; object; object = object->_parent)
        if (object == &other) return true;
    return false;
}

std::string Object::Path() const { return _parent ? _parent->Path() + "/" + _name : _name; }

void Object::SetActive(bool active) {
    if (active == _active) return;
    _active = active;
    // A destroyed object still stores the flag, but nobody is told.
    if (!IsAlive()) return;
    World::Instance().UpdateActive(*this);
    if (_parent) _parent->TellChildrenChanged();
}

void Object::SetLayer(int layer, bool withChildren) {
    _layer = layer;
    if (withChildren)
        for (Object* child : _children) child->SetLayer(layer, true);
}

void Object::TellMoved() {
    // All places are marked first: a callback may read any of them, and make or destroy objects.
    std::vector<Component*> concerned;
    MarkMoved(concerned);
    // An earlier callback may have destroyed a component in this list, so each is tested just
    // before its call.
    for (Component* component : concerned)
        if (component->IsAlive()) Guard("a move", [&] { component->OnMoved(); });
}

void Object::MarkMoved(std::vector<Component*>& concerned) {
    for (const auto& component : _components)
        if (component->_notices.Moved) concerned.push_back(component.get());
    // Sets the mark and skips a child that already had it, together with everything below it. This
    // object's own mark is left alone.
    for (Object* child : _children)
        if (!std::exchange(child->_transform->_dirty, true)) child->MarkMoved(concerned);
}

void Object::TellChildrenChanged() {
    // Goes by index and reads the size each time, because a callback may add components and make
    // the vector reallocate.
    for (size_t i = 0; i < _components.size(); ++i)
        if (_components[i]->_notices.Children && _components[i]->IsAlive())
            Guard("a change of children", [&] { _components[i]->OnChildrenChanged(); });
}

Component& Object::Adopt(std::unique_ptr<Component> component) {
    Component& added = *component;
    added._host = this;
    _components.push_back(std::move(component));
    // A component added to a destroyed object has its references ended at once, like those that
    // were there before.
    if (!IsAlive()) added.EndReferences();
    if (_activeInTree) World::Instance().Settle(added, false);
    return added;
}

}  // namespace engine
