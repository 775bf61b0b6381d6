#include "engine/animation/Controller.h"

#include "engine/authored/Registry.h"

namespace engine {
namespace {

std::map<std::string, std::unique_ptr<StateNotice>, std::less<>>& AllNotices() {
    static std::map<std::string, std::unique_ptr<StateNotice>, std::less<>> notices;
    return notices;
}

std::string TextOf(const Node& node, std::string_view name) {
    const std::string* text = node.Attribute(name);
    return text ? *text : "";
}

float NumberIn(const Node& node, std::string_view text) {
    float number = 0;
    if (!ReadNumbers(text, &number, 1))
        throw AuthoredError(node, "\"" + std::string(text) + "\" is no number");
    return number;
}

// Reads conditions: "end", "Show", "!Pulse" or "Level > 2", several joined by ";".
std::vector<Condition> ReadConditions(const Controller& controller, const Node& node) {
    std::vector<Condition> conditions;
    const std::string when = TextOf(node, "when");
    for (std::string_view part : SplitText(when, ';')) {
        Condition condition;
        if (part == "end") {
            conditions.push_back(condition);
            continue;
        }
        condition.Kind = Condition::Test::True;
        if (part.starts_with('!')) {
            condition.Kind = Condition::Test::False;
            part.remove_prefix(1);
        }
        if (const size_t sign = part.find_first_of("<>="); sign != std::string_view::npos) {
            condition.Kind = part[sign] == '<'   ? Condition::Test::Less
                             : part[sign] == '>' ? Condition::Test::Greater
                                                 : Condition::Test::Equal;
            condition.Value = NumberIn(node, part.substr(sign + 1));
            part = TrimText(part.substr(0, sign));
        }
        condition.Parameter = std::string(part);
        if (!controller.Parameters.contains(part))
            throw AuthoredError(node, "there is no parameter \"" + condition.Parameter + "\"");
        conditions.push_back(std::move(condition));
    }
    if (conditions.empty()) throw AuthoredError(node, "a way needs a condition: when=\"end\"");
    return conditions;
}

Transition ReadWay(const Controller& controller, const Node& node) {
    if (node.Name != "to") throw AuthoredError(node, "a state holds <to>, not <" + node.Name + ">");
    node.AllowOnly({"state", "when"});
    return {TextOf(node, "state"), ReadConditions(controller, node)};
}

State ReadState(const Controller& controller, const Node& node) {
    node.AllowOnly({"name", "clip", "speed", "speedBy", "phaseBy", "tells", "idles"});
    State state;
    state.Name = TextOf(node, "name");
    state.SpeedBy = TextOf(node, "speedBy");
    state.PhaseBy = TextOf(node, "phaseBy");
    state.Idles = TextOf(node, "idles") == "true";
    if (const std::string* speed = node.Attribute("speed")) state.Speed = NumberIn(node, *speed);
    for (const std::string& by : {state.SpeedBy, state.PhaseBy})
        if (!by.empty() && !controller.Parameters.contains(by))
            throw AuthoredError(node, "there is no parameter \"" + by + "\"");
    if (const std::string name = TextOf(node, "clip"); !name.empty()) {
        state.Plays = controller.FindClip(name);
        if (!state.Plays) throw AuthoredError(node, "there is no clip \"" + name + "\"");
    }
    const std::string told = TextOf(node, "tells");
    for (std::string_view name : SplitText(told, ';')) {
        std::string value;
        if (const size_t open = name.find('('); open != std::string_view::npos && name.ends_with(')')) {
            value = name.substr(open + 1, name.size() - open - 2);
            name = name.substr(0, open);
        }
        StateNotice* notice = StateNotice::Find(name);
        if (!notice) throw AuthoredError(node, "nobody is called \"" + std::string(name) + "\" to tell");
        state.Notices.push_back({notice, std::move(value)});
    }
    for (const Node& way : node.Children) state.Ways.push_back(ReadWay(controller, way));
    return state;
}

Layer ReadLayer(const Controller& controller, const Node& node) {
    Layer layer;
    layer.Name = TextOf(node, "name");
    for (const Node& child : node.Children) {
        if (child.Name == "state")
            layer.States.push_back(ReadState(controller, child));
        else if (child.Name == "any")
            for (const Node& way : child.Children) layer.FromAny.push_back(ReadWay(controller, way));
        else
            throw AuthoredError(child, "a layer holds <state> and <any>, not <" + child.Name + ">");
    }
    if (layer.States.empty()) throw AuthoredError(node, "a layer needs a state");
    const auto check = [&](const std::vector<Transition>& ways) {
        for (const Transition& way : ways)
            if (!layer.Find(way.To)) throw AuthoredError(node, "there is no state \"" + way.To + "\"");
    };
    check(layer.FromAny);
    for (const State& state : layer.States) check(state.Ways);
    return layer;
}

}  // namespace

void StateNotice::Register(std::string name, std::unique_ptr<StateNotice> notice) {
    AllNotices().insert_or_assign(std::move(name), std::move(notice));
}

StateNotice* StateNotice::Find(std::string_view name) {
    const auto found = AllNotices().find(name);
    return found == AllNotices().end() ? nullptr : found->second.get();
}

const State* Layer::Find(std::string_view name) const {
    for (const State& state : States)
        if (state.Name == name) return &state;
    return nullptr;
}

const Clip* Controller::FindClip(std::string_view name) const {
    for (const auto& clip : Clips)
        if (clip->Name == name) return clip.get();
    return nullptr;
}

std::shared_ptr<Controller> Controller::Read(const Node& file) {
    static const std::map<std::string_view, ParameterKind> Kinds{{"trigger", ParameterKind::Trigger},
                                                                 {"bool", ParameterKind::Bool},
                                                                 {"int", ParameterKind::Int},
                                                                 {"float", ParameterKind::Float}};
    auto controller = std::make_shared<Controller>();
    // Reads clips and parameters before the layers that name them: a file may have them in any order.
    for (const Node& node : file.Children) {
        if (node.Name == "clip") {
            controller->Clips.push_back(std::make_unique<Clip>(Clip::Read(node)));
        } else if (node.Name == "parameter") {
            node.AllowOnly({"name", "kind", "value"});
            const auto kind = Kinds.find(TextOf(node, "kind"));
            if (kind == Kinds.end())
                throw AuthoredError(node, "a parameter's kind is trigger, bool, int or float");
            const std::string value = TextOf(node, "value");
            const float number = value == "true"                     ? 1.f
                                 : value.empty() || value == "false" ? 0.f
                                                                     : NumberIn(node, value);
            controller->Parameters[TextOf(node, "name")] = {kind->second, number};
        } else if (node.Name != "layer") {
            throw AuthoredError(node, "<" + node.Name + "> has no meaning here");
        }
    }
    for (const Node& node : file.Children)
        if (node.Name == "layer") controller->Layers.push_back(ReadLayer(*controller, node));
    return controller;
}

std::shared_ptr<Controller> Controller::Load(std::string_view name) {
    static std::map<std::string, std::shared_ptr<Controller>, std::less<>> known;
    if (const auto found = known.find(name); found != known.end()) return found->second;
    std::shared_ptr<Controller> controller;
    try {
        controller = Read(ReadNode("animation/" + std::string(name) + ".xml"));
    } catch (const AuthoredError& error) {
        LogError(error.what());
        controller = std::make_shared<Controller>();
    }
    controller->Name = std::string(name);
    known.emplace(std::string(name), controller);
    return controller;
}

}  // namespace engine
