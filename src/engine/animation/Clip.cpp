/*
 * Reads clips from authored nodes and plays them on an object. A ClipBinding resolves each track
 * once to a target: a part, the kind of value and the range of numbers to set. Write() then
 * samples the curves at a time and changes only what differs, while Call() runs the operations
 * that lie in a stretch of time. Targets that get lost are searched again when the world's tree
 * version changes. A binding refers to its clip without owning it, so the clip must live longer.
 */
#include "engine/animation/Clip.h"

#include "engine/authored/Operations.h"
#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/core/World.h"

#include <algorithm>

namespace engine {
namespace {

// The most values a key may hold beside its time; the buffers for reading and writing numbers are
// sized by it.
constexpr int MostNumbers = 4;

std::string Needed(const Node& node, std::string_view name) {
    const std::string* value = node.Attribute(name);
    if (!value) throw AuthoredError(node, "<" + node.Name + "> lacks \"" + std::string(name) + "\"");
    return *value;
}

float NumberOf(const Node& node, std::string_view name, float otherwise) {
    const std::string* text = node.Attribute(name);
    float number = otherwise;
    if (text && !ReadNumbers(*text, &number, 1)) throw AuthoredError(node, "\"" + *text + "\" is no number");
    return number;
}

// "0 100 20, 0.3 0 20": each key is a time and its values, smooth between keys unless `linear`.
std::vector<Curve> ReadKeys(const Node& node, const std::string& text, bool linear) {
    // One list per number, not per key: "0 100 20, 0.3 0 20" gives (0, 100), (0.3, 0) in the first
    // and (0, 20), (0.3, 20) in the second.
    std::vector<std::vector<Curve::Key>> keys;
    for (const std::string_view part : SplitText(text, ',')) {
        float numbers[MostNumbers + 1];
        const int count = static_cast<int>(SplitText(part, ' ').size());
        // The count includes the time, so it runs from 2 to 5. It is checked before ReadNumbers()
        // fills the array, which has room for just that many.
        if (count < 2 || count > MostNumbers + 1 || !ReadNumbers(part, numbers, count))
            throw AuthoredError(node, "\"" + std::string(part) + "\" is no key");
        if (keys.empty()) keys.resize(static_cast<size_t>(count - 1));
        if (static_cast<int>(keys.size()) != count - 1)
            throw AuthoredError(node,
                                "\"" + std::string(part) + "\" has not as many values as the first key");
        for (int i = 1; i < count; ++i)
            keys[static_cast<size_t>(i - 1)].push_back({numbers[0], numbers[i], 0, 0});
    }
    std::vector<Curve> curves;
    for (auto& own : keys) {
        // Gives both ends of a stretch the slope of the straight line between them: from 100 to 0
        // in 0.3 seconds that is about -333. Two keys at the same time get 0 instead of a division
        // by zero. Without `linear` the slopes stay 0, which makes the curve level at each key.
        for (size_t i = 1; linear && i < own.size(); ++i) {
            const float span = own[i].Time - own[i - 1].Time;
            own[i - 1].SlopeOut = own[i].SlopeIn = span > 0 ? (own[i].Value - own[i - 1].Value) / span : 0;
        }
        curves.emplace_back(std::move(own));
    }
    return curves;
}

}  // namespace

Clip Clip::Read(const Node& node) {
    node.AllowOnly({"name", "loop", "length"});
    Clip clip;
    clip.Name = Needed(node, "name");
    clip.Loops = node.Flag("loop");
    for (const Node& child : node.Children) {
        if (child.Name == "track") {
            child.AllowOnly({"part", "value", "keys", "ease"});
            const std::string* part = child.Attribute("part");
            const std::string* ease = child.Attribute("ease");
            if (ease && *ease != "linear") throw AuthoredError(child, "ease is \"linear\" or left out");
            clip.Tracks.push_back({part ? *part : ".", Needed(child, "value"),
                                   ReadKeys(child, Needed(child, "keys"), ease != nullptr), child.Where()});
            for (const Curve& curve : clip.Tracks.back().Numbers)
                clip.Length = std::max(clip.Length, curve.Length());
        } else if (child.Name == "call") {
            child.AllowOnly({"at", "operation", "value"});
            const std::string* constant = child.Attribute("value");
            // HasConstant tells an empty value from one left out, which Call() treats differently.
            clip.Calls.push_back({NumberOf(child, "at", 0), Needed(child, "operation"),
                                  constant ? *constant : "", constant != nullptr, child.Where()});
            clip.Length = std::max(clip.Length, clip.Calls.back().At);
        } else {
            throw AuthoredError(child, "a clip holds <track> and <call>, not <" + child.Name + ">");
        }
    }
    // An authored length replaces the one gathered from keys and calls, even if it is shorter.
    // With keys up to 0.3 and a call at 0.5, the length is 0.5 unless the node says otherwise.
    clip.Length = NumberOf(node, "length", clip.Length);
    return clip;
}

std::optional<float> Clip::EndOf(std::string_view value, size_t number) const {
    // Compares only the value's name, not the part, so the first matching track with enough
    // numbers decides.
    for (const ClipTrack& track : Tracks)
        if (track.Value == value && number < track.Numbers.size()) return track.Numbers[number].At(Length);
    return {};
}

ClipBinding::ClipBinding(const Clip& clip, Object& host)
    : _clip(clip), _host(host), _treeVersion(World::Instance().TreeVersion()) {
    // `_targets` keeps the order and size of the clip's tracks, also for those not found, since
    // both are read with the same index. Lacks are logged only here; later searches are silent, or
    // a missing part would be reported at each change of the tree.
    for (const ClipTrack& track : clip.Tracks) _targets.push_back(Find(track, true));
}

ClipBinding::Target ClipBinding::Find(const ClipTrack& track, bool tellsLack) const {
    static const std::pair<std::string_view, std::pair<Place, int>> Places[] = {
        {"active", {Place::Active, 1}}, {"pos", {Place::Position, 2}}, {"size", {Place::Size, 2}},
        {"at", {Place::Local, 3}},      {"turn", {Place::Angles, 3}},  {"scale", {Place::Scale, 3}}};
    const auto lacks = [&](const std::string& what) {
        if (tellsLack) LogError(track.Where + ": " + _host->Path() + " has no " + what);
        return Target{};
    };
    Target target;
    target.Part = track.Part == "." ? _host.Get() : _host->Find(track.Part);
    if (!target.Part) return lacks("part \"" + track.Part + "\"");
    const auto parts = SplitText(track.Value, '.');
    // How many leading words name the value itself: one for "pos.x", two for "Image.Color.A". A
    // word after them picks a single number.
    size_t names = 1;
    for (const auto& [name, place] : Places)
        if (name == parts[0]) std::tie(target.What, target.All) = place;
    if (target.What == Place::None && parts.size() > 1) {
        names = 2;
        for (const auto& component : target.Part->Components()) {
            const Type* type = component->IsAlive() ? component->AuthoredType() : nullptr;
            // Climbs the base types, so a track may name a base of the component's type. The field
            // is then looked up in the actual type, and the first living component that has it is
            // taken.
            const Type* named = type;
            while (named && named->Name() != parts[0]) named = named->Base();
            const Field* field = named ? type->FindField(parts[1]) : nullptr;
            if (!field) continue;
            target.Written = field;
            target.What = Place::Field;
            target.Owner = component.get();
            target.All = target.Written->NumberCount();
            break;
        }
    }
    // Catches unknown names, which leave All at 0, as well as fields that hold no numbers.
    if (target.All == 0) return lacks("value \"" + track.Value + "\" that can be animated");
    target.Count = target.All;
    if (parts.size() > names) {
        // Letters 0 to 3 and 4 to 7 name the same four numbers: "y" is 1, and "A" is at 7, so 7 %
        // 4 = 3. The length check refuses "xy", which would be found at 0.
        const size_t which = std::string_view("xyzwRGBA").find(parts[names]);
        if (which == std::string_view::npos || parts[names].size() != 1)
            return lacks("value \"" + track.Value + "\"");
        target.First = static_cast<int>(which % 4);
        target.Count = 1;
    }
    // A scale may be written as one number, which holds for all three axes.
    if (static_cast<int>(track.Numbers.size()) != target.Count &&
        !(target.What == Place::Scale && track.Numbers.size() == 1))
        return lacks("value \"" + track.Value + "\" of " + std::to_string(track.Numbers.size()) + " numbers");
    return target;
}

void ClipBinding::FindNewParts() {
    const uint64_t version = World::Instance().TreeVersion();
    // Notes the new version while comparing with the old, so one change of the tree costs one
    // search, and only for targets that are gone.
    if (!_host || version == std::exchange(_treeVersion, version)) return;
    for (size_t i = 0; i < _targets.size(); ++i)
        if (!_targets[i].IsThere()) _targets[i] = Find(_clip.Tracks[i], false);
}

void ClipBinding::Get(const Target& target, float* all) {
    const RectTransform* rect = target.Part->Rect();
    const Transform& transform = target.Part->Transform();
    const auto set = [all](glm::vec3 v) { std::copy_n(&v[0], 3, all); };
    switch (target.What) {
        case Place::Position:
            set(rect ? glm::vec3(rect->AnchoredPosition(), 0) : transform.LocalPosition());
            // A part with a rect is moved by its anchored position, any other by its local
            // position; writing makes the same choice.
            break;
        case Place::Size:
            set(rect ? glm::vec3(rect->SizeDelta(), 0) : glm::vec3(0));
            break;
        case Place::Local:
            set(transform.LocalPosition());
            break;
        case Place::Angles:
            set(transform.LocalAngles());
            break;
        case Place::Scale:
            set(transform.LocalScale());
            break;
        case Place::Field:
            target.Written->GetNumbers(target.Owner.Get(), all);
            break;
        case Place::Active:
            all[0] = target.Part->IsActive() ? 1 : 0;
            break;
        case Place::None:
            break;
    }
}

void ClipBinding::Write(const Target& target, const float* numbers) {
    // Skips equal values: each write lays the part out and draws it again.
    float all[MostNumbers] = {0, 0, 0, 0};
    // Reads the whole value first, so that numbers outside the track survive. For "Image.Color.A"
    // First is 3 and Count is 1: only the alpha is replaced, and the colour goes back as it was
    // read.
    Get(target, all);
    if (std::equal(numbers, numbers + target.Count, all + target.First)) return;
    std::copy_n(numbers, target.Count, all + target.First);
    RectTransform* rect = target.Part->Rect();
    Transform& transform = target.Part->Transform();
    const glm::vec3 three(all[0], all[1], all[2]);
    switch (target.What) {
        case Place::Active:
            // The curve is cut at one half, so a flag eased from 0 to 1 switches on in the middle
            // and not at its last key.
            target.Part->SetActive(all[0] > 0.5f);
            break;
        case Place::Position:
            if (rect) rect->SetAnchoredPosition(three);
            break;
        case Place::Size:
            if (rect) rect->SetSizeDelta(three);
            break;
        case Place::Local:
            transform.SetLocalPosition(three);
            break;
        case Place::Angles:
            transform.SetLocalAngles(three);
            break;
        case Place::Scale:
            transform.SetLocalScale(three);
            break;
        case Place::Field:
            target.Written->SetNumbers(target.Owner.Get(), all);
            target.Owner->OnFieldsWritten();
            break;
        case Place::None:
            break;
    }
}

void ClipBinding::Write(float time) {
    FindNewParts();
    for (size_t i = 0; i < _targets.size(); ++i) {
        const Target& target = _targets[i];
        // Asked anew for each track, because a write to one part may have removed another.
        if (!target.IsThere()) continue;
        const auto& curves = _clip.Tracks[i].Numbers;
        float numbers[MostNumbers];
        // A scale track with a single curve uses it for all three axes, as the index stops at the
        // last curve.
        for (int n = 0; n < target.Count; ++n)
            numbers[n] = curves[std::min(static_cast<size_t>(n), curves.size() - 1)].At(time);
        Write(target, numbers);
    }
}

void ClipBinding::Call(float from, float to) {
    for (const ClipCall& call : _clip.Calls) {
        // The lower bound is excluded and the upper included, so neighbouring steps such as (0,
        // 0.1] and (0.1, 0.2] run a call at 0.1 once. The host is checked each time, since an
        // earlier call may have destroyed it.
        if (call.At <= from || call.At > to || !_host) continue;
        auto found = FindOperations(*_host, call.Operation);
        // The name must match exactly one operation; with none or several, this call is logged and
        // skipped, and the others still run.
        if (found.size() != 1) {
            LogError(call.Where + ": " + _host->Path() +
                     (found.empty() ? " has no operation " : " has several operations ") + call.Operation);
            continue;
        }
        if (call.HasConstant) found[0].Constant = call.Constant;
        Run(found[0], {});
    }
}

}  // namespace engine
