/*
 * Turns authored XML nodes into live objects for scenes and templates. A file is first expanded,
 * which puts the content of templates, with the changes applied, in the place of "use" elements.
 * Building::Work then makes the objects and their still empty components below one top object, and
 * Building::Step fills in one field a call, so that a background load can spread this over frames;
 * references are looked up after the last field. Template() keeps finished templates in a map for
 * later calls, and ForgetBundled thins it out. Scenes go through the same Building and are
 * finished inside World::ChangeScene.
 */
#include "engine/authored/Loader.h"

#include "engine/authored/BringsParts.h"
#include "engine/authored/Registry.h"
#include "engine/core/AssetFiles.h"
#include "engine/core/Clock.h"
#include "engine/core/Layers.h"
#include "engine/core/Prototype.h"
#include "engine/core/Scene.h"
#include "engine/core/World.h"

#include <algorithm>
#include <map>
#include <set>

namespace engine {

namespace {

constexpr int DeepestNesting = 32;    // a template that uses itself would never end
constexpr double TimeInFrame = 0.01;  // seconds a frame for loading a scene in the background

// ---- templates --------------------------------------------------------------------------------------------

bool IsObject(const Node& node) { return node.Name == "object" || node.Name == "widget"; }
bool IsPart(const Node& node) { return IsObject(node) || node.Name == "use"; }
bool IsComponent(const Node& node) {
    return !node.Name.empty() && std::isupper(static_cast<unsigned char>(node.Name[0]));
}

std::string NameOf(const Node& node) {
    const std::string* name = node.Attribute("name");
    return name ? *name : "";
}

// Follows names separated by slashes, one level of children for each name. If several siblings
// share a name, the search goes on to the next one when the rest of the path is not below the
// first. Returns null if nothing matches.
Node* FindPart(Node& object, std::string_view path) {
    const size_t end = std::min(path.find('/'), path.size());
    for (Node& child : object.Children) {
        if (!IsObject(child) || NameOf(child) != path.substr(0, end)) continue;
        Node* found = end == path.size() ? &child : FindPart(child, path.substr(end + 1));
        if (found) return found;
    }
    return nullptr;
}

void Change(Node& object, const Node& change, int depth);

// Returns a copy of the element with its templates filled in. The depth grows with each nested
// object as well as with each template, so plain nesting beyond 32 levels is an error too.
Node ExpandWithin(const Node& element, int depth) {
    if (depth > DeepestNesting) throw AuthoredError(element, "templates are nested too deeply");
    if (element.Name == "use") {
        const std::string* name = element.Attribute("template");
        if (!name) throw AuthoredError(element, "<use> names no template");
        const Node file = ReadNode("templates/" + *name + ".xml", &element);
        if (file.Name != "template" || file.Children.size() != 1 || !IsPart(file.Children[0]))
            throw AuthoredError(file, "a template holds one <object>, <widget> or <use>");
        Node expanded = ExpandWithin(file.Children[0], depth + 1);
        // Without a name of its own the object is called after the last part of the template's
        // name, "Button" for "ui/Button". This comes before Change, so a name on the "use" element
        // wins.
        if (NameOf(expanded).empty()) expanded.SetAttribute("name", name->substr(name->rfind('/') + 1));
        Change(expanded, element, depth);
        return expanded;
    }
    Node expanded = element;
    expanded.Children.clear();
    // An "at" element that is met here concerns a model whose parts do not exist yet. It stays in
    // the tree for AddToModels, and only its content is expanded.
    for (const Node& child : element.Children)
        expanded.Children.push_back(IsPart(child) || child.Name == "at" ? ExpandWithin(child, depth + 1)
                                                                        : child);
    return expanded;
}

// Checked here, so that an error names the line of the <use> or <at> and not the template's.
void CheckAttribute(const Node& change, const std::string& name, const std::string& text, bool ofWidget) {
    static const std::map<std::string_view, size_t> numbers{{"at", 3}, {"turn", 3}},
        ofWidgets{{"size", 2}, {"inset", 4}, {"pivot", 2}, {"pos", 2}};
    if (const auto known = numbers.find(name); known != numbers.end())
        change.Numbers(text, known->second);
    else if (const auto of = ofWidgets.find(name); ofWidget && of != ofWidgets.end())
        change.Numbers(text, of->second);
    else if (name == "active" || name == "keep")
        change.Flag(name);
    else if (name != "name" && name != "layer" && name != "scale" && !(ofWidget && name == "anchor"))
        throw AuthoredError(change, "<" + change.Name + "> has no attribute \"" + name + "\" here");
}

// Applies the attributes and elements of a <use> or <at> to an object of the template.
void Change(Node& object, const Node& change, int depth) {
    for (const auto& [name, value] : change.Attributes) {
        if (name == "template" || name == "path") continue;
        CheckAttribute(change, name, value, object.Name == "widget");
        object.SetAttribute(name, value);
    }
    std::map<std::string, int> seen;
    for (const Node& child : change.Children) {
        if (IsPart(child)) {
            object.Children.push_back(ExpandWithin(child, depth + 1));
        } else if (child.Name == "at" || child.Name == "without") {
            const std::string* path = child.Attribute("path");
            Node* part = path ? FindPart(object, *path) : nullptr;
            if (!part) throw AuthoredError(child, "the template has no part \"" + (path ? *path : "") + "\"");
            if (child.Name == "at") {
                Change(*part, child, depth);
                continue;
            }
            const size_t cut = path->rfind('/');
            Node& parent = cut == std::string::npos ? object : *FindPart(object, path->substr(0, cut));
            parent.Children.erase(parent.Children.begin() + (part - parent.Children.data()));
        } else if (IsComponent(child)) {
            // The n-th element of a class changes the template's n-th component of that class. If the
            // template has fewer, the element adds a component.
            int skip = seen[child.Name]++;
            // The count goes down on components of this class only. With two Image elements in a
            // change, the second starts with 1, so it passes over the template's first Image and
            // takes the next.
            const auto own = std::find_if(
                object.Children.begin(), object.Children.end(),
                [&](const Node& component) { return component.Name == child.Name && skip-- == 0; });
            if (own == object.Children.end()) {
                object.Children.push_back(child);
                continue;
            }
            own->File = child.File;
            own->Line = child.Line;
            for (const auto& [name, value] : child.Attributes) {
                // A field can be an attribute or a child element. The old form is removed
                // whichever it was, as otherwise the field would be there twice and
                // CheckWrittenOnce would see both.
                std::erase_if(own->Children,
                              [&name = name](const Node& field) { return field.Name == name; });
                own->SetAttribute(name, value);
            }
            for (const Node& field : child.Children) {
                std::erase_if(own->Children, [&](const Node& old) { return old.Name == field.Name; });
                std::erase_if(own->Attributes, [&](const auto& old) { return old.first == field.Name; });
                own->Children.push_back(field);
            }
        } else {
            throw AuthoredError(child, "<" + child.Name + "> has no meaning here");
        }
    }
}

// ---- positions and sizes ----------------------------------------------------------------------------------

template <int Count>
auto Numbers(const Node& node, const std::string& text) {
    const std::vector<float> numbers = node.Numbers(text, Count);
    glm::vec<Count, float> vector;
    std::copy(numbers.begin(), numbers.end(), &vector[0]);
    return vector;
}

glm::vec3 ScaleOf(const Node& node, const std::string& text) {
    float one = 1;
    return ReadNumbers(text, &one, 1) ? glm::vec3(one) : Numbers<3>(node, text);
}

int LayerOf(const Node& node, const std::string& text) {
    const auto layer = Layers::Find(text);
    if (!layer) throw AuthoredError(node, "there is no layer \"" + text + "\"");
    return *layer;
}

// The anchors on one axis as fractions of the parent: 0 is the left or bottom edge, 1 the right or
// top. Equal values mean a fixed point, different ones a stretched axis.
struct Axis {
    float Min = 0, Max = 1;
};
using AxisWords = std::map<std::string_view, Axis>;
const AxisWords Across{{"left", {0, 0}}, {"center", {0.5f, 0.5f}}, {"right", {1, 1}}, {"stretch", {0, 1}}};
const AxisWords Up{{"bottom", {0, 0}}, {"middle", {0.5f, 0.5f}}, {"top", {1, 1}}, {"stretch", {0, 1}}};

// The order matters, since insets replace the size on stretched axes and "pos" is added to the
// position that results. Without an anchor a widget fills its parent, or sits at its centre if it
// has a size. An anchor of four numbers means min x, min y, max x, max y.
void PlaceWidget(RectTransform& rect, const Node& node) {
    Axis x, y;
    if (const std::string* anchor = node.Attribute("anchor")) {
        const auto words = SplitText(*anchor, ' ');
        if (words.size() == 4) {
            const glm::vec4 given = Numbers<4>(node, *anchor);
            x = {given.x, given.z};
            y = {given.y, given.w};
        } else {
            if (words.size() != 2 || !Across.contains(words[0]) || !Up.contains(words[1]))
                throw AuthoredError(node, "\"" + *anchor + "\" is no anchor");
            x = Across.at(words[0]);
            y = Up.at(words[1]);
        }
    } else if (node.Attribute("size")) {
        x = y = {0.5f, 0.5f};
    }
    rect.SetAnchors({x.Min, y.Min}, {x.Max, y.Max});
    rect.SetPivot({(x.Min + x.Max) / 2, (y.Min + y.Max) / 2});
    rect.SetSizeDelta({x.Min == x.Max ? 100.f : 0.f, y.Min == y.Max ? 100.f : 0.f});
    if (const std::string* pivot = node.Attribute("pivot")) rect.SetPivot(Numbers<2>(node, *pivot));
    if (const std::string* size = node.Attribute("size")) rect.SetSizeDelta(Numbers<2>(node, *size));
    if (const std::string* inset = node.Attribute("inset")) {
        // Left, top, right, bottom: distances from the anchors, inwards, on the stretched axes.
        const glm::vec4 edge = Numbers<4>(node, *inset);
        if ((x.Min == x.Max && (edge.x != 0 || edge.z != 0)) ||
            (y.Min == y.Max && (edge.y != 0 || edge.w != 0)))
            throw AuthoredError(node, "an inset needs an anchor that stretches");
        // An axis that is not stretched keeps its present offsets. With both stretched, "10 20 30
        // 40" gives the offsets min (10, 40) and max (-30, -20).
        glm::vec2 min = rect.OffsetMin(), max = rect.OffsetMax();
        if (x.Min != x.Max) min.x = edge.x, max.x = -edge.z;
        if (y.Min != y.Max) min.y = edge.w, max.y = -edge.y;
        rect.SetOffsets(min, max);
    }
    if (const std::string* position = node.Attribute("pos"))
        rect.SetAnchoredPosition(rect.AnchoredPosition() + Numbers<2>(node, *position));
}

// ---- objects ----------------------------------------------------------------------------------------------

struct MadeParts {
    // The nodes belong to the File of Building::Work and are read only later, so that file must
    // outlive this list.
    std::vector<std::pair<Component*, const Node*>> Components{};
    std::vector<std::pair<Object*, const Node*>> ToModels{};  // <at> elements that add to a model's parts
};

void MakeContent(const Node& node, Object& object, MadeParts& parts, Reading& reading);

Object& Make(const Node& node, Object& parent, MadeParts& parts, Reading& reading) {
    const bool widget = node.Name == "widget";
    Object& object = Prototype::New(NameOf(node), &parent, widget);
    // The parent's layer is only the default; an attribute may replace it below. Children are made
    // after the attributes, so they inherit the replaced layer.
    object.SetLayer(parent.Layer());
    reading.Try([&] {
        if (widget) PlaceWidget(*object.Rect(), node);
        // "keep" is allowed only on an object right below the top one. Here its value is merely
        // checked; Building::Finish acts on it.
        for (const auto& [name, text] : node.Attributes) {
            if (name == "name" || (widget && (name == "anchor" || name == "size" || name == "inset" ||
                                              name == "pivot" || name == "pos")))
                continue;
            if (name == "active")
                object.SetActive(node.Flag(name));
            else if (name == "layer")
                object.SetLayer(LayerOf(node, text));
            else if (name == "at")
                object.Transform().SetLocalPosition(Numbers<3>(node, text));
            else if (name == "turn")
                object.Transform().SetLocalAngles(Numbers<3>(node, text));
            else if (name == "scale")
                object.Transform().SetLocalScale(ScaleOf(node, text));
            else if (name == "keep" && !parent.Parent())
                node.Flag(name);
            else
                throw AuthoredError(node, "<" + node.Name + "> has no attribute \"" + name + "\" here");
        }
    });
    MakeContent(node, object, parts, reading);
    return object;
}

void MakeContent(const Node& node, Object& object, MadeParts& parts, Reading& reading) {
    for (const Node& child : node.Children) {
        if (IsObject(child)) {
            Make(child, object, parts, reading);
        } else if (child.Name == "at") {
            parts.ToModels.emplace_back(&object, &child);
        } else if (IsComponent(child)) {
            reading.Try([&] {
                const Type* type = Type::Find(child.Name);
                if (!type || !type->CanBeMade())
                    throw AuthoredError(child, "there is no component " + child.Name);
                parts.Components.emplace_back(&object.Add(*type), &child);
            });
        } else {
            reading.Try([&] { throw AuthoredError(child, "<" + child.Name + "> has no meaning here"); });
        }
    }
}

// Adds the content of <at> elements to the parts of models, once the models have made their parts.
void AddToModels(MadeParts& parts, Reading& reading) {
    // The list is emptied before the loop, since MakeContent may add new "at" elements to it while
    // the loop runs.
    for (const auto& [object, node] : std::exchange(parts.ToModels, {}))
        reading.Try([&, &model = *object, &change = *node] {
            change.AllowOnly({"path"});
            const std::string* path = change.Attribute("path");
            if (!path) throw AuthoredError(change, "<at> names no part");
            Object& part = FindReferenced(model, *path, change);
            if (!part.IsBelow(model))
                throw AuthoredError(change, "\"" + *path + "\" is no part of this object");
            MakeContent(change, part, parts, reading);
        });
}

// Reads only the field with this number, which may load dozens of pictures. False after the last field.
bool ReadField(Component& component, const Node& node, size_t number, Reading& reading) {
    const auto read = [&](const Node& where, const std::string& name, const Written& written) {
        reading.Try([&] {
            const Field* field = component.AuthoredType()->FindField(name);
            if (!field) throw AuthoredError(where, node.Name + " has no field \"" + name + "\"");
            field->Read(&component, written, component.Host(), reading);
        });
        return true;
    };
    if (number == 0) reading.Try([&] { CheckWrittenOnce(node); });
    if (number < node.Attributes.size()) {
        const auto& [name, text] = node.Attributes[number];
        if (name != "on") return read(node, name, Written{node, text});
        reading.Try([&] { component.SetOn(node.Flag(name)); });
        return true;
    }
    number -= node.Attributes.size();
    if (number < node.Children.size()) {
        const Node& child = node.Children[number];
        return read(child, child.Name, Written{child, child.Text, &child});
    }
    if (auto* maker = dynamic_cast<BringsParts*>(&component)) maker->MakeParts();
    return false;
}

struct KnownTemplate {
    std::unique_ptr<Object> Made{};
    int Source = 0;  // number of the asset source that the file came from
};
std::map<std::string, KnownTemplate, std::less<>> templates;

// Takes out of `unused` what an object refers to, with all that this refers to in turn.
void KeepReferred(const Object& object, std::set<const Object*>& unused) {
    // Templates are listed by their top object, so a reference to a part inside one keeps the
    // whole. A template is erased from the set before its own references are followed, so
    // templates that refer to each other do not recurse forever.
    const Referred keep = [&unused](const Object& referred) {
        const Object* top = &referred;
        while (top->Parent()) top = top->Parent();
        if (unused.erase(top) > 0) KeepReferred(*top, unused);
    };
    for (const auto& component : object.Components())
        if (const Type* type = component->AuthoredType()) type->TellReferred(*component, keep);
    for (const Object* child : object.Children()) KeepReferred(*child, unused);
}

// Drops the templates from sources other than 0 that nothing in use refers to. All of these start
// as unused; those that the root objects or the templates of source 0 refer to, directly or by way
// of others, are taken out. A reference that TellReferred does not report does not save its
// template. Returns whether any were dropped.
bool ForgetBundled() {
    std::set<const Object*> unused;
    for (const auto& [name, known] : templates)
        if (known.Source != 0) unused.insert(known.Made.get());
    for (const Object* root : unused.empty() ? std::vector<Object*>() : Object::Roots())
        KeepReferred(*root, unused);
    for (const auto& [name, known] : templates)
        if (known.Source == 0) KeepReferred(*known.Made, unused);
    return std::erase_if(templates, [&unused](const auto& known) {
               return unused.contains(known.second.Made.get());
           }) > 0;
}

}  // namespace

Node Expand(const Node& element) { return ExpandWithin(element, 0); }

struct Building::Work {
    explicit Work(const Node& file) : File(Expand(file)) {
        for (const Node& child : File.Children) {
            if (!IsObject(child)) throw AuthoredError(child, "<" + child.Name + "> has no meaning here");
            Make(child, *Top, Parts, Fields);
        }
    }
    // Must not change while building: Parts points to its nodes, and Building::Finish pairs its
    // children with the made objects by index. That works because the constructor makes one object
    // for each child, in order, and throws on anything else.
    const Node File;
    Reading Fields{};
    MadeParts Parts{};
    size_t Next = 0, NextField = 0;
    // All that a file holds hangs below one object until its references are found.
    const std::unique_ptr<Object> Top{&Prototype::New("", nullptr, false)};
};

Building::Building(const Node& file) : _work(std::make_unique<Work>(file)) {}
Building::~Building() = default;

// Does one piece of work and returns false when all is done. The fields of the known components
// come first, then the "at" elements, which may queue more components; hence the second test of
// the same condition. After false it may be called again, as Prepare does each frame, and then
// runs Fields.Finish again.
bool Building::Step() {
    MadeParts& parts = _work->Parts;
    if (_work->Next == parts.Components.size()) AddToModels(parts, _work->Fields);
    if (_work->Next == parts.Components.size()) {
        _work->Fields.Finish();  // looks up the references, and reads the templates that they name
        return false;
    }
    const auto [component, node] = parts.Components[_work->Next];
    if (ReadField(*component, *node, _work->NextField++, _work->Fields)) return true;
    ++_work->Next;
    _work->NextField = 0;
    return true;
}

// Does the steps that are left, so it also works on a Building that was only partly stepped
// through. OnFieldsWritten waits until the fields and references of all components have been read,
// so that one component may look at another.
std::vector<std::unique_ptr<Object>> Building::Finish() {
    while (Step()) continue;
    for (const auto& [component, node] : _work->Parts.Components) component->OnFieldsWritten();
    std::vector<std::unique_ptr<Object>> objects;
    for (Object* object : _work->Top->Children()) objects.push_back(Prototype::Release(*object));
    for (size_t i = 0; i < objects.size(); ++i)
        if (_work->File.Children[i].Flag("keep")) KeepAcrossScenes(*objects[i]);
    return objects;
}

std::vector<std::unique_ptr<Object>> Build(const Node& file) { return Building(file).Finish(); }

std::unique_ptr<Object> MakeTemplate(const Node& file) {
    if (file.Name != "template" || file.Children.size() != 1)
        throw AuthoredError(file, "a template holds one <object>, <widget> or <use>");
    return std::move(Build(file)[0]);
}

// Returns the one shared object for this name and makes it on the first call. The map owns it: the
// reference is valid until DropTemplates or ForgetBundled drops the template.
Object& Template(std::string_view name, const Node* namedBy) {
    if (const auto known = templates.find(name); known != templates.end()) return *known->second.Made;
    Node file = ReadNode("templates/" + std::string(name) + ".xml", namedBy);
    static const bool forgets = (OnForgetUnusedAssets(ForgetBundled), true);
    // Asked right after the read, since MakeTemplate may read further files.
    const int source = forgets ? LastAssetSource() : 0;
    // Making a template can call this function again for templates that its references name. A
    // template is in the map only once it is complete, so one that refers back to itself would
    // recurse without end; this count stops it. Level lowers the count also when an exception
    // leaves.
    static int depth = 0;
    struct Level {
        Level() { ++depth; }
        ~Level() { --depth; }
    } const level;
    if (depth > DeepestNesting) throw AuthoredError(file, "templates are nested too deeply");
    if (file.Children.size() == 1 && NameOf(file.Children[0]).empty())
        file.Children[0].SetAttribute("name", std::string(name.substr(name.rfind('/') + 1)));
    KnownTemplate made{MakeTemplate(file), source};
    return *templates.insert_or_assign(std::string(name), std::move(made)).first->second.Made;
}

void DropTemplates() { templates.clear(); }

// ---- scenes -----------------------------------------------------------------------------------------------

namespace Scenes {
namespace {

std::string current;

Node Read(const std::string& name) { return ReadNode("scenes/" + name + ".xml"); }

// The name changes before the objects enter, so code that runs in Enter gets the new one from
// Current().
void Create(const std::string& name, Building& building) {
    auto objects = building.Finish();
    current = name;
    Prototype::Enter(std::move(objects), nullptr, true);
}

}  // namespace

void Load(std::string name) {
    World::Instance().ChangeScene([name = std::move(name)] {
        Building building(Read(name));
        Create(name, building);
    });
}

const std::string& Current() { return current; }

Loading::Loading(std::string name) : _name(std::move(name)) {}
Loading::~Loading() = default;

float Loading::Progress() const { return _progress; }

void Loading::Activate() { _activated = true; }

// The captured pointer keeps the Loading alive until the change. Create finishes what Prepare did
// not get to, so an early activation moves that work into this one call.
void Loading::Enter(const std::shared_ptr<Loading>& loading) {
    World::Instance().ChangeScene([loading] {
        Create(loading->_name, *loading->_building);
        loading->_building = nullptr;
        loading->_progress = 1;
        loading->_done = true;
    });
}

// The clock is checked only between steps, so a slow field can go past the 10 ms.
void Loading::Prepare() const {
    const double end = Clock::DeviceSeconds() + TimeInFrame;
    while (Clock::DeviceSeconds() < end && _building->Step()) continue;
}

// The routine takes its state as a parameter because parameters are copied into the coroutine,
// while captures would be lost with the temporary lambda.
std::shared_ptr<Loading> LoadInBackground(std::string name) {
    auto loading = std::make_shared<Loading>(std::move(name));
    StartRoutine([](std::shared_ptr<Loading> state) -> Routine {
        co_await NextFrame();
        // Reading the file, expanding it and making its objects happens here in one go; only the
        // fields are spread over frames.
        state->_building = std::make_unique<Building>(Read(state->_name));
        state->_progress = 0.9f;
        // Waits for Activate even with nothing left to read, while the progress stays at 0.9, and
        // stops at once when it comes, even with fields still unread.
        while (!state->_activated) {
            state->Prepare();
            co_await NextFrame();
        }
        Loading::Enter(state);
    }(loading));
    return loading;
}

}  // namespace Scenes
}  // namespace engine
