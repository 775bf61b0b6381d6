#pragma once
#include "engine/core/Component.h"
#include "engine/core/RectTransform.h"
#include "engine/core/Ref.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

enum class Keep { Local, World };  // which placement stays when the parent changes
enum class Parts { Active, All };  // whether searches also look into inactive objects

// A node of the tree: a name, a place, an own active flag, ordered children and components. A search gives
// its results in the order of the tree. Keep a Ref, not the pointers that these calls return.
class Object : public Referable {
  public:
    // At the top of the scene, or below a parent. With `rectangle` it is a widget, which has a RectTransform.
    static Object& Create(std::string name, Object* parent = nullptr, bool rectangle = false);
    // An active object of the scene, by name or path ("Root/Panel/Title"; a path may start anywhere).
    static Object* FindActive(std::string_view path);
    static std::vector<Object*> Roots();
    ~Object() override;

    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }

    // Tree
    Object* Parent() const { return _parent; }
    void SetParent(Object* parent, Keep keep = Keep::World);
    int ChildCount() const { return static_cast<int>(_children.size()); }
    Object* Child(int n) const;  // null if there is no such child
    std::vector<Object*> Children() const { return _children; }
    Object* Find(std::string_view path) const;  // a child by name, or a deeper object by its path
    int SiblingIndex() const;
    void SetSiblingIndex(int index);  // clamped to the siblings: a large number makes it the last
    void MoveToFirst() { SetSiblingIndex(0); }
    void MoveToLast();
    bool IsBelow(const Object& other) const;  // an object is below itself
    std::string Path() const;

    // Flags
    bool IsActive() const { return _active; }              // the object's own flag
    bool IsActiveInTree() const { return _activeInTree; }  // the object's flag and those of all parents
    void SetActive(bool active);
    int Layer() const { return _layer; }
    void SetLayer(int layer, bool withChildren = false);

    // Place
    engine::Transform& Transform() const { return *_transform; }
    RectTransform* Rect() const { return _rect; }  // null unless the object is a widget
    void TellMoved();
    void TellChildrenChanged();  // to be called also when only the size of a child has changed

    // Components
    template <class T>
    T& Add() {
        return static_cast<T&>(Adopt(std::unique_ptr<Component>(NewComponent<T>())));
    }
    Component& Add(const Type& type);
    const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }

    // The first component of a class or interface on this object.
    template <class T>
    T* Get() const {
        for (const auto& component : _components)
            if (component->IsAlive())
                if (T* found = dynamic_cast<T*>(component.get())) return found;
        return nullptr;
    }
    template <class T>
    std::vector<T*> GetAll() const {
        std::vector<T*> found;
        Collect(found);
        return found;
    }
    // The first component of a class on this object or below it, depth first.
    template <class T>
    T* GetBelow(Parts parts = Parts::Active) const {
        if (parts == Parts::Active && !_activeInTree) return nullptr;
        if (T* own = Get<T>()) return own;
        for (const Object* child : _children)
            if (T* found = child->GetBelow<T>(parts)) return found;
        return nullptr;
    }
    template <class T>
    std::vector<T*> GetAllBelow(Parts parts = Parts::Active) const {
        std::vector<T*> found;
        CollectBelow(found, parts);
        return found;
    }
    // The component on this object or on the nearest parent that has one, switched off or not.
    template <class T>
    T* GetAbove() const {
        for (const Object* object = this; object; object = object->_parent)
            if (T* found = object->Get<T>()) return found;
        return nullptr;
    }

  private:
    friend class World;
    friend class Component;
    friend struct Prototype;
    friend void Destroy(Object&);
    friend void KeepAcrossScenes(Object&);

    Object(std::string name, bool rectangle);
    Component& Adopt(std::unique_ptr<Component> component);
    void Attach(Object* parent);
    void Detach();  // keeps `_parent`: a destroyed object stays at its place in the world
    void TellOrderChanged();
    void MarkMoved(std::vector<Component*>& concerned);
    void EndReferencesBelow();
    void StandAt(glm::vec3 position, glm::quat rotation, glm::vec3 scale);  // all three in world space

    template <class T>
    void Collect(std::vector<T*>& found) const {
        for (const auto& component : _components)
            if (component->IsAlive())
                if (T* match = dynamic_cast<T*>(component.get())) found.push_back(match);
    }
    template <class T>
    void CollectBelow(std::vector<T*>& found, Parts parts) const {
        if (parts == Parts::Active && !_activeInTree) return;
        Collect(found);
        for (const Object* child : _children) child->CollectBelow(found, parts);
    }

    std::string _name;
    Object* _parent = nullptr;
    std::vector<Object*> _children{};
    std::vector<std::unique_ptr<Component>> _components{};
    std::unique_ptr<engine::Transform> _transform;
    RectTransform* _rect = nullptr;
    int _layer = 0;
    bool _active = true, _activeInTree = false;
    bool _prototype = false;  // in no scene: a template, or an object that is still being built
    bool _survives = false;   // stays when another scene is loaded
};

// Ends all references to the object at once, and no search finds it any more. OnDisabled and OnDestroyed come
// at the end of the frame, just before it is freed. A second call does nothing.
void Destroy(Object& object);
void Destroy(Component& component);  // its object stays
void Destroy(Object& object, double gameSeconds);

// A copy of an object of the scene or of a template, with its children and authored fields. Where a field of
// the source refers to a part of the source, the copy's field refers to the same part of the copy. OnCreated
// and OnEnabled of an active copy are called before this returns.
Object& Copy(const Object& source, Object* parent = nullptr, Keep keep = Keep::Local);
Object& CopyAt(const Object& source, glm::vec3 point);  // at the top of the scene, unrotated

// Keeps the object when another scene is loaded. The object must not have a parent.
void KeepAcrossScenes(Object& object);

}  // namespace engine
