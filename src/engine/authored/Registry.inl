#pragma once

namespace engine {
namespace detail {

template <class V>
constexpr int NumbersIn() {
    if constexpr (std::is_same_v<V, bool> || std::is_arithmetic_v<V>)
        return 1;
    else if constexpr (std::is_same_v<V, glm::vec2>)
        return 2;
    else if constexpr (std::is_same_v<V, glm::vec3>)
        return 3;
    else if constexpr (std::is_same_v<V, glm::vec4> || std::is_same_v<V, Color>)
        return 4;
    else
        return 0;
}

template <class V>
void ToNumbers(const V& value, float* out) {
    if constexpr (std::is_arithmetic_v<V>)
        out[0] = static_cast<float>(value);
    else if constexpr (std::is_same_v<V, Color>)
        ToNumbers(value.Vector(), out);
    else if constexpr (NumbersIn<V>() > 0)
        for (int i = 0; i < V::length(); ++i) out[i] = value[i];
}

template <class V>
void FromNumbers(V& value, const float* in) {
    if constexpr (std::is_same_v<V, bool>)
        value = in[0] > 0.5f;
    else if constexpr (std::is_integral_v<V>)
        value = static_cast<V>(std::lround(in[0]));
    else if constexpr (std::is_arithmetic_v<V>)
        value = static_cast<V>(in[0]);
    else if constexpr (std::is_same_v<V, Color>)
        value = {in[0], in[1], in[2], in[3]};
    else if constexpr (NumbersIn<V>() > 0)
        for (int i = 0; i < V::length(); ++i) value[i] = in[i];
}

// The `owner` that a field gets points to a Component or, for the field of a record, to the record.
template <class T>
T& OwnerAs(void* owner) {
    if constexpr (std::is_base_of_v<Component, T>)
        return static_cast<T&>(*static_cast<Component*>(owner));
    else
        return *static_cast<T*>(owner);
}
template <class T>
const T& OwnerAs(const void* owner) {
    return OwnerAs<T>(const_cast<void*>(owner));
}

template <class T, class V>
class MemberField : public Field {
  public:
    MemberField(std::string name, V T::*member) : Field(std::move(name)), _member(member) {}
    void Read(void* owner, const Written& written, Object& holder, Reading& reading) const override {
        ReadValue(OwnerAs<T>(owner).*_member, written, holder, reading);
    }
    void Copy(const void* from, void* to, const CopyMap& map) const override {
        CopyValue(OwnerAs<T>(from).*_member, OwnerAs<T>(to).*_member, map);
    }
    void TellReferred(const void* owner, const Referred& hears) const override {
        engine::TellReferred(OwnerAs<T>(owner).*_member, hears);
    }
    int NumberCount() const override { return NumbersIn<V>(); }
    void GetNumbers(const void* owner, float* out) const override {
        ToNumbers(OwnerAs<T>(owner).*_member, out);
    }
    void SetNumbers(void* owner, const float* in) const override {
        FromNumbers(OwnerAs<T>(owner).*_member, in);
    }

  private:
    V T::*_member;
};

template <class T, class V, class Getter, class Setter>
class PropertyField : public Field {
  public:
    PropertyField(std::string name, Getter get, Setter set) : Field(std::move(name)), _get(get), _set(set) {}
    void Read(void* owner, const Written& written, Object& holder, Reading& reading) const override {
        static_assert(!IsRef<V> && !IsEvent<V> && !IsVector<V>,
                      "references are written late: make it a plain field");
        V value{};
        // fields that the file leaves out keep their values
        if constexpr (AuthoredRecord<V>) value = (OwnerAs<T>(owner).*_get)();
        ReadValue(value, written, holder, reading);
        (OwnerAs<T>(owner).*_set)(value);
    }
    void Copy(const void* from, void* to, const CopyMap&) const override {
        (OwnerAs<T>(to).*_set)((OwnerAs<T>(from).*_get)());
    }
    int NumberCount() const override { return NumbersIn<V>(); }
    void GetNumbers(const void* owner, float* out) const override {
        ToNumbers(V((OwnerAs<T>(owner).*_get)()), out);
    }
    void SetNumbers(void* owner, const float* in) const override {
        if constexpr (NumbersIn<V>() > 0) {
            V value{};
            FromNumbers(value, in);
            (OwnerAs<T>(owner).*_set)(value);
        }
    }

  private:
    Getter _get;
    Setter _set;
};

template <class A>
A Argument(const std::string& text) {
    if constexpr (std::is_same_v<A, bool>) {
        return text == "true";
    } else if constexpr (std::is_arithmetic_v<A>) {
        return ParseNumber<A>(text).value_or(A{});
    } else {
        return A(text);
    }
}

template <class A>
bool IsArgument(const std::string& text) {
    if constexpr (std::is_same_v<A, bool>) {
        return text == "true" || text == "false";
    } else if constexpr (std::is_arithmetic_v<A>) {
        return ParseNumber<A>(text).has_value();
    } else {
        return true;
    }
}

}  // namespace detail

template <class T>
class RecordBuilder {
  public:
    std::shared_ptr<FieldList> Fields = std::make_shared<FieldList>();

    template <class Base, class V>
    RecordBuilder& Member(const char* name, V Base::*member) {
        Fields->push_back(std::make_unique<detail::MemberField<T, V>>(name, member));
        return *this;
    }
};

template <class T>
class TypeBuilder {
  public:
    TypeBuilder(std::string name, std::string base)
        : _type(Type::Declare(std::move(name), std::move(base), typeid(T))) {
        if constexpr (!std::is_abstract_v<T>)
            _type._make = [] { return static_cast<Component*>(NewComponent<T>()); };
    }

    // An authored field...
    template <class Base, class V>
        requires(!std::is_function_v<V>)
    TypeBuilder& Member(const char* name, V Base::*member) {
        _type.Fields.push_back(std::make_unique<detail::MemberField<T, V>>(name, member));
        return *this;
    }
    // ... or an operation, without argument or with one.
    template <class Base, class Result>
    TypeBuilder& Member(const char* name, Result (Base::*operation)()) {
        return Add(
            {name, [operation](Component& c, const std::string&) { (static_cast<T&>(c).*operation)(); }});
    }
    template <class Base, class Result, class A>
    TypeBuilder& Member(const char* name, Result (Base::*operation)(A)) {
        using Plain = std::remove_cvref_t<A>;
        return Add({name,
                    [operation](Component& c, const std::string& text) {
                        (static_cast<T&>(c).*operation)(detail::Argument<Plain>(text));
                    },
                    detail::IsArgument<Plain>});
    }
    template <class GetBase, class SetBase, class V, class Given>
    TypeBuilder& Property(const char* name, V (GetBase::*get)() const, void (SetBase::*set)(Given)) {
        using Plain = std::remove_cvref_t<V>;
        using Made = detail::PropertyField<T, Plain, decltype(get), decltype(set)>;
        _type.Fields.push_back(std::make_unique<Made>(name, get, set));
        return *this;
    }

  private:
    TypeBuilder& Add(Operation operation) {
        _type.Operations.push_back(std::make_unique<Operation>(std::move(operation)));
        return *this;
    }
    Type& _type;
};

}  // namespace engine
