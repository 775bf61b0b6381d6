#pragma once
#include "engine/authored/Node.h"
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Numbers.h"
#include "engine/core/Object.h"
#include "engine/data/EnumNames.h"

#include <charconv>
#include <functional>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <vector>

namespace engine {

// What an authored field is read from: an attribute's text, or an element that holds a text, the items of a
// list or the fields of a record.
struct Written {
    const Node& Where;
    std::string_view Text{};
    const Node* Element = nullptr;
};

// Collects errors and references while a file is read. References are looked up once all its objects exist.
class Reading {
  public:
    void Later(std::function<void()> resolve) { _later.push_back(std::move(resolve)); }
    // Runs a part of the reading and keeps its error, so that all errors of a file are reported at once.
    void Try(const std::function<void()>& part);
    // Looks up the references. Throws Fault with every error, a line each.
    void Finish();

  private:
    std::vector<std::function<void()>> _later{};
    std::string _errors{};
};

// Finds what a reference names, seen from the object that holds it: "." is the object itself, ".." its
// parent, "template:Row" another file's template; any other path is looked for below the object, then below
// each of its parents in turn.
Object& FindReferenced(Object& from, std::string_view path, const Node& where);
// Finds a component by the path of its object and its class: "Flame.Light".
Component& FindComponent(Object& from, std::string_view path, const Node& where);
// Reads the operations that an event calls, as in "Shop.Close; .Play(click)". `example`: a value such as the
// event passes to them; none if it passes no value.
std::vector<Binding> ReadBindings(Object& from, std::string_view text, const Node& where,
                                  const std::optional<std::string>& example);

// Maps the parts of an object to those of its copy.
class CopyMap {
  public:
    void Add(const Referable* from, Referable* to) { _parts[from] = to; }
    template <class T>
    Ref<T> Map(const Ref<T>& reference) const {
        const auto part = _parts.find(AsReferable(reference.Get()));
        if (part == _parts.end()) return reference;
        return Ref<T>(dynamic_cast<T*>(part->second));
    }

  private:
    template <class T>
    static const Referable* AsReferable(T* target) {
        if constexpr (std::is_convertible_v<T*, const Referable*>)
            return target;
        else
            return dynamic_cast<const Referable*>(target);
    }
    std::unordered_map<const Referable*, Referable*> _parts{};
};

// Called with each object that a field refers to.
using Referred = std::function<void(const Object&)>;

// One authored field of a component or record.
class Field {
  public:
    explicit Field(std::string name) : Name(std::move(name)) {}
    virtual ~Field() = default;
    virtual void Read(void* owner, const Written& written, Object& holder, Reading& reading) const = 0;
    virtual void Copy(const void* from, void* to, const CopyMap& map) const = 0;
    virtual void TellReferred(const void*, const Referred&) const {}
    // How many numbers a clip can change: 1 for a number or flag, 2 to 4 for vectors and colours, 0 for
    // anything else.
    virtual int NumberCount() const { return 0; }
    virtual void GetNumbers(const void*, float*) const {}
    virtual void SetNumbers(void*, const float*) const {}

    std::string Name;
};
using FieldList = std::vector<std::unique_ptr<Field>>;

// Reads the fields of a record from the attributes and children of its element.
void ReadFields(const FieldList& fields, void* record, const Node& element, Object& holder, Reading& reading);
// Throws AuthoredError for a field that is written twice, be it as attribute or element.
void CheckWrittenOnce(const Node& element);
// Throws AuthoredError if the element has attributes or, unless its field is a list, children.
void CheckHasNoFields(const Node& element, bool isList);

namespace detail {
template <class T>
inline constexpr bool IsRef = false;
template <class T>
inline constexpr bool IsRef<Ref<T>> = true;
template <class T>
inline constexpr bool IsVector = false;
template <class T>
inline constexpr bool IsVector<std::vector<T>> = true;
template <class T>
inline constexpr bool IsShared = false;
template <class T>
inline constexpr bool IsShared<std::shared_ptr<T>> = true;
template <class T>
inline constexpr bool IsOptional = false;
template <class T>
inline constexpr bool IsOptional<std::optional<T>> = true;
template <class T>
inline constexpr bool IsEvent = false;
template <class... Args>
inline constexpr bool IsEvent<Event<Args...>> = true;
template <class T>
concept HasParse = requires(std::string_view text) {
    { T::Parse(text) } -> std::convertible_to<std::optional<T>>;
};
}  // namespace detail

// The fields of a small record that lists hold: specialised by AUTHORED_RECORD.
template <class T>
struct RecordFields;
template <class T>
concept AuthoredRecord = requires { RecordFields<T>::All(); };

// Reads any authored value. Assets are shared pointers to a class with `static std::shared_ptr<T>
// Load(std::string_view)`, which never fails: what is missing has a placeholder. Other classes have
// `static std::optional<T> Parse(string_view)`.
template <class V>
void ReadValue(V& value, const Written& written, Object& holder, Reading& reading);

template <class V>
void CopyValue(const V& from, V& to, const CopyMap& map);

template <class V>
void TellReferred(const V& value, const Referred& hears);

}  // namespace engine

#include "engine/authored/Value.inl"
