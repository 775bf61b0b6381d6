/*
 * Resolves what authored files write as text: paths to objects, components and operations, and the
 * fields of a record. ReadFields gives each attribute and child element to the field of that name.
 * FindReferenced follows object paths; FindComponent and ReadBindings first cut the last part off
 * at a dot and leave the rest to it. Errors are thrown as AuthoredError with the element at fault,
 * and Reading gathers them so that one load can report several.
 */
#include "engine/authored/Value.h"

#include "engine/authored/Loader.h"
#include "engine/authored/Operations.h"
#include "engine/authored/Registry.h"

namespace engine {
namespace {

// Finds an object named `first` at any depth below `top`, then follows `rest` from there.
Object* Search(Object& top, std::string_view first, std::string_view rest) {
    // Tries all direct children before going deeper, so a near object wins over a deeper one of
    // the same name. A child whose name fits but which lacks `rest` does not end the search. `top`
    // itself is not tested.
    for (Object* child : top.Children())
        if (child->Name() == first)
            if (Object* found = rest.empty() ? child : child->Find(rest)) return found;
    for (Object* child : top.Children())
        if (Object* found = Search(*child, first, rest)) return found;
    return nullptr;
}

// The dot behind the object in "object.Operation" and "object.Component.Operation".
size_t EndOfPath(std::string_view call) {
    const size_t last = call.rfind('.');
    // A dot at 0 has nothing before it, and last - 1 would wrap around to npos and find the same
    // dot again.
    if (last == std::string_view::npos || last == 0) return last;
    const size_t before = call.rfind('.', last - 1);
    // In "Door.Shelf.Close" the dots are at 4 and 10. If "Shelf" is a registered type the result
    // is 4, else 10, and "Door.Shelf" is the object's path. In "../Door.Close" the text between
    // the dots is "/Door", which is no type, so the last dot counts.
    const bool namesComponent =
        before != std::string_view::npos && Type::Find(call.substr(before + 1, last - before - 1));
    return namesComponent ? before : last;
}

std::string NamesOf(const std::vector<Binding>& found) {
    std::string names;
    for (const Binding& each : found)
        names += (names.empty() ? "" : " or ") + each.Target->AuthoredType()->Name() + "." + each.Call->Name;
    return names;
}

}  // namespace

// Lets reading go on after an AuthoredError, whose text is added on a new line. Other exceptions
// pass through.
void Reading::Try(const std::function<void()>& part) {
    try {
        part();
    } catch (const AuthoredError& error) {
        _errors += std::string(_errors.empty() ? "" : "\n") + error.what();
    }
}

// The postponed parts run through Try as well, so their errors join the earlier ones in a single
// report. The texts are taken out before Fail gets them, so another Finish does not repeat them.
void Reading::Finish() {
    for (size_t i = 0; i < _later.size(); ++i) Try(_later[i]);
    _later.clear();
    if (!_errors.empty()) Fail(std::exchange(_errors, {}));
}

Object& FindReferenced(Object& from, std::string_view path, const Node& where) {
    if (path.starts_with("template:")) return Template(path.substr(9), &where);
    Object* start = &from;
    while (start && (path == ".." || path.starts_with("../"))) {
        start = start->Parent();
        // Removes "../", or just the two characters of a final "..", which leaves the path empty
        // and means the parent itself. Going above the root makes `start` null, and the search
        // ends in the error below.
        path.remove_prefix(std::min<size_t>(3, path.size()));
        if (start && path.empty()) return *start;
    }
    if (path == ".") return from;
    // Without a slash find gives npos; the two std::min calls then make `rest` empty instead of
    // letting substr throw. "Door/Knob" gives "Door" and "Knob", "Door" gives "Door" and "".
    const size_t end = std::min(path.find('/'), path.size());
    const std::string_view first = path.substr(0, end);
    const std::string_view rest = path.substr(std::min(end + 1, path.size()));
    Object* top = start;
    // Widens the search one parent at a time, so the match in the closest surroundings wins.
    for (Object* scope = start; scope; scope = scope->Parent()) {
        if (Object* found = Search(*scope, first, rest)) return *found;
        top = scope;
    }
    // Search tests only what is below its start, so the root has to be compared separately.
    if (top && top->Name() == first)
        if (Object* found = rest.empty() ? top : top->Find(rest)) return *found;
    throw AuthoredError(where, "no object \"" + std::string(path) + "\" is seen from " + from.Path());
}

Component& FindComponent(Object& from, std::string_view path, const Node& where) {
    // The last dot, because "../Door.Shelf" has others in its path. With ".Shelf" the dot is at 0
    // and the component is sought on `from` itself.
    const size_t dot = path.rfind('.');
    if (dot == std::string_view::npos || dot + 1 == path.size())
        throw AuthoredError(where, "\"" + std::string(path) + "\" is no object.Component");
    const Object& found = FindReferenced(from, dot == 0 ? "." : path.substr(0, dot), where);
    for (const auto& component : found.Components())
        if (const Type* type = component->AuthoredType(); type && type->Name() == path.substr(dot + 1))
            return *component;
    throw AuthoredError(where, "\"" + std::string(path) + "\" names no component of that object");
}

std::vector<Binding> ReadBindings(Object& from, std::string_view text, const Node& where,
                                  const std::optional<std::string>& example) {
    std::vector<Binding> bindings;
    for (const std::string_view whole : SplitText(text, ';')) {
        std::string_view call = whole;
        Binding binding;
        const auto wrong = [&](std::string_view what) {
            return AuthoredError(where, "\"" + std::string(whole) + "\" " + std::string(what));
        };
        // The brackets go first, since a constant may contain a dot: "Bar.Set(0.5)" becomes
        // constant "0.5" and call "Bar.Set". Empty brackets still set a constant, so an operation
        // without a value refuses them.
        if (const size_t open = call.find('('); open != std::string_view::npos) {
            if (!call.ends_with(')')) throw wrong("lacks its closing bracket");
            binding.Constant = std::string(TrimText(call.substr(open + 1, call.size() - open - 2)));
            call = call.substr(0, open);
        }
        const size_t dot = EndOfPath(call);
        if (dot == std::string_view::npos || dot + 1 == call.size()) throw wrong("is no object.Operation");
        const auto found = FindOperations(FindReferenced(from, dot == 0 ? "." : call.substr(0, dot), where),
                                          call.substr(dot + 1));
        if (found.empty()) throw wrong("names no operation of that object");
        if (found.size() > 1) throw wrong("has to name its component: " + NamesOf(found));
        binding.Target = found[0].Target;
        binding.Call = found[0].Call;
        if (binding.Constant && !binding.Call->Accepts)
            throw wrong("gives a value to an operation that takes none");
        if (binding.Constant && !binding.Call->Accepts(*binding.Constant))
            throw wrong("gives a value of the wrong type");
        // `example` stands for the values that the event will give; without it the event gives
        // none. An operation that takes no value may be bound to either kind of event.
        if (!binding.Constant && binding.Call->Accepts && !(example && binding.Call->Accepts(*example)))
            throw wrong("takes a value that this event does not give");
        bindings.push_back(std::move(binding));
    }
    return bindings;
}

// A field may be an attribute or a child element, so each child is compared with the attributes
// and with the children before it. The later one is reported.
void CheckWrittenOnce(const Node& element) {
    for (size_t i = 0; i < element.Children.size(); ++i) {
        const Node& field = element.Children[i];
        const auto before = element.Children.begin() + static_cast<ptrdiff_t>(i);
        if (element.Attribute(field.Name) ||
            std::any_of(element.Children.begin(), before,
                        [&](const Node& earlier) { return earlier.Name == field.Name; }))
            throw AuthoredError(field, "\"" + field.Name + "\" is written twice");
    }
}

void CheckHasNoFields(const Node& element, bool isList) {
    element.AllowOnly({});
    if (!isList && !element.Children.empty())
        throw AuthoredError(element.Children[0], "<" + element.Name + "> has no fields");
}

// `record` must be of the type that `fields` describes, as the void pointer allows no check.
// Attributes are read before children, wherever they stand. An unknown name throws when its turn
// comes, after the fields before it were read.
void ReadFields(const FieldList& fields, void* record, const Node& element, Object& holder,
                Reading& reading) {
    const auto find = [&](const std::string& name, const Node& where) -> const Field& {
        for (const auto& field : fields)
            if (field->Name == name) return *field;
        throw AuthoredError(where, "there is no field \"" + name + "\"");
    };
    CheckWrittenOnce(element);
    for (const auto& [name, text] : element.Attributes)
        find(name, element).Read(record, Written{element, text}, holder, reading);
    for (const Node& child : element.Children)
        find(child.Name, child).Read(record, Written{child, child.Text, &child}, holder, reading);
}

}  // namespace engine
