#pragma once
#include "engine/authored/Value.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

namespace engine {

// An operation of a component, which files can bind and delayed calls can name. It takes one value or none.
class Operation {
  public:
    std::string Name{};
    std::function<void(Component&, const std::string&)> Call{};
    bool (*Accepts)(const std::string& value) = nullptr;  // null for an operation that takes no value
};

// What authored files know of a component class. Registered once, with AUTHORED in the component's source
// file.
class Type {
  public:
    static Type* Find(std::string_view name);
    static Type& Declare(std::string name, std::string base, const std::type_info& ofClass);
    static std::vector<const Type*> All();

    const std::string& Name() const { return _name; }
    const Type* Base() const;
    bool CanBeMade() const { return static_cast<bool>(_make); }
    std::unique_ptr<Component> Make() const;
    const Field* FindField(std::string_view name) const;  // also finds the fields of base classes
    const Operation* FindOperation(std::string_view name) const;
    void CopyFields(const Component& from, Component& to, const CopyMap& map) const;
    void TellReferred(const Component& component, const Referred& hears) const;

    FieldList Fields{};
    std::vector<std::unique_ptr<Operation>> Operations{};

  private:
    template <class T>
    friend class TypeBuilder;
    std::string _name, _base;
    std::function<Component*()> _make{};
};

}  // namespace engine

#include "engine/authored/Registry.inl"

#define ENGINE_PARENS ()
// Enough for a class of 120 fields.
#define ENGINE_EXPAND(...) \
    ENGINE_EXPAND3(        \
        ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(__VA_ARGS__))))))
#define ENGINE_EXPAND3(...) ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(__VA_ARGS__))))
#define ENGINE_EXPAND2(...) ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(__VA_ARGS__))))
#define ENGINE_EXPAND1(...) __VA_ARGS__
#define ENGINE_EACH(T, ...) __VA_OPT__(ENGINE_EXPAND(ENGINE_EACH_1(T, __VA_ARGS__)))
#define ENGINE_EACH_1(T, member, ...) \
    .Member(#member, &T::member) __VA_OPT__(ENGINE_EACH_2 ENGINE_PARENS(T, __VA_ARGS__))
#define ENGINE_EACH_2() ENGINE_EACH_1
#define ENGINE_JOIN(a, b) ENGINE_JOIN_1(a, b)
#define ENGINE_JOIN_1(a, b) a##b

// Write it once in a component's source file, outside of any namespace but engine: the class, its base, then
// every authored field and operation by name. Overloaded operations cannot be listed. A property with a
// getter and a setter follows the macro:
//     AUTHORED(Image, Graphic, FillAmount, Play).Property("Color", &Image::Color, &Image::SetColor);
#define AUTHORED(T, Base, ...)                                              \
    static_assert(std::is_base_of_v<T::Base, T>);                           \
    [[maybe_unused]] static const auto ENGINE_JOIN(authored, __COUNTER__) = \
        ::engine::TypeBuilder<T>(#T, #Base) ENGINE_EACH(T, __VA_ARGS__)

// For a small record that authored lists hold. Write it outside of any namespace but engine:
// AUTHORED_RECORD(Tier, Name, Cost).
#define AUTHORED_RECORD(T, ...)                                                                   \
    template <>                                                                                   \
    struct engine::RecordFields<T> {                                                              \
        static const ::engine::FieldList& All() {                                                 \
            static const auto builder = ::engine::RecordBuilder<T>() ENGINE_EACH(T, __VA_ARGS__); \
            return *builder.Fields;                                                               \
        }                                                                                         \
    }
