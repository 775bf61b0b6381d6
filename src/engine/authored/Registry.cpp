/*
 * Holds the table of component classes that authored files can name, and finds their fields and
 * operations. Declare enters a class in two maps: one by name, which owns the Type, and one by C++
 * class, which points into the first. Lookups of a member begin at the type itself and go on
 * through its bases. FindOperations turns a name into bindings, and Run later calls such a binding
 * with a value.
 */
#include "engine/authored/Registry.h"

#include "engine/authored/Operations.h"

#include <map>
#include <typeindex>
#include <unordered_map>

namespace engine {
namespace {

// A static inside a function, because AUTHORED registers from static initializers of several
// source files, whose order is not fixed. It has to stay a map with stable nodes: TypesByClass and
// the callers of Find keep pointers to its values.
std::map<std::string, Type, std::less<>>& Types() {
    static std::map<std::string, Type, std::less<>> types;
    return types;
}

std::unordered_map<std::type_index, const Type*>& TypesByClass() {
    static std::unordered_map<std::type_index, const Type*> types;
    return types;
}

}  // namespace

Type* Type::Find(std::string_view name) {
    const auto found = Types().find(name);
    return found == Types().end() ? nullptr : &found->second;
}

Type& Type::Declare(std::string name, std::string base, const std::type_info& ofClass) {
    // A new name gets an entry whose _name is still empty, so a filled _name shows a second
    // declaration.
    Type& type = Types()[name];
    Check(type._name.empty(), "There are two components " + name);
    type._name = std::move(name);
    type._base = std::move(base);
    TypesByClass()[ofClass] = &type;
    return type;
}

std::vector<const Type*> Type::All() {
    std::vector<const Type*> all;
    for (const auto& [name, type] : Types()) all.push_back(&type);
    return all;
}

// Looked up by name at each call, so a base may be declared after its derived class. A base that
// is not registered gives null and ends the walk.
const Type* Type::Base() const { return Find(_base); }

std::unique_ptr<Component> Type::Make() const {
    Check(CanBeMade(), _name + " is no component that can be made");
    return std::unique_ptr<Component>(_make());
}

const Field* Type::FindField(std::string_view name) const {
    for (const Type* type = this; type; type = type->Base())
        for (const auto& field : type->Fields)
            if (field->Name == name) return field.get();
    return nullptr;
}

const Operation* Type::FindOperation(std::string_view name) const {
    for (const Type* type = this; type; type = type->Base())
        for (const auto& operation : type->Operations)
            if (operation->Name == name) return operation.get();
    return nullptr;
}

void Type::CopyFields(const Component& from, Component& to, const CopyMap& map) const {
    for (const Type* type = this; type; type = type->Base())
        for (const auto& field : type->Fields) field->Copy(&from, &to, map);
}

// "Shelf.Close" is split into component "Shelf" and operation "Close"; plain "Close" leaves the
// component empty and asks each living component. The class must be the component's own, not a
// base. Each component adds at most one binding.
std::vector<Binding> FindOperations(const Object& object, std::string_view name) {
    const size_t dot = name.find('.');
    const std::string_view component = dot == std::string_view::npos ? "" : name.substr(0, dot);
    if (dot != std::string_view::npos) name.remove_prefix(dot + 1);
    std::vector<Binding> found;
    for (const auto& each : object.Components()) {
        const Type* type = each->IsAlive() ? each->AuthoredType() : nullptr;
        if (!type || !(component.empty() || component == type->Name())) continue;
        if (const Operation* operation = type->FindOperation(name)) found.push_back({each.get(), operation});
    }
    return found;
}

void Type::TellReferred(const Component& component, const Referred& hears) const {
    for (const Type* type = this; type; type = type->Base())
        for (const auto& field : type->Fields) field->TellReferred(&component, hears);
}

void Run(const Binding& binding, const std::string& value) {
    Component* target = binding.Target.Get();
    if (!target || !binding.Call) return;
    // A constant written in the file wins over the event's value: with constant "3" and value "7"
    // the operation gets "3".
    Guard("operation " + binding.Call->Name,
          [&] { binding.Call->Call(*target, binding.Constant.value_or(value)); });
}

// Looks up the exact dynamic class and remembers a hit. Within a constructor typeid gives the
// class under construction, so a call there could store the type of a base.
const Type* Component::AuthoredType() const {
    if (!_type)
        if (const auto found = TypesByClass().find(typeid(*this)); found != TypesByClass().end())
            _type = found->second;
    return _type;
}

Component& Object::Add(const Type& type) { return Adopt(type.Make()); }

// Resolves the name now, so a wrong one shows up here and not after the delay. The pointer
// outlasts growth of the Operations list, which holds its entries by unique_ptr.
void Component::CallLater(double seconds, std::string_view operation) {
    const Type* type = AuthoredType();
    const Operation* found = type ? type->FindOperation(operation) : nullptr;
    Check(found != nullptr, "No operation \"" + std::string(operation) + "\" on " + _host->Path());
    CallLater(seconds, [this, found] { found->Call(*this, {}); });
}

}  // namespace engine
