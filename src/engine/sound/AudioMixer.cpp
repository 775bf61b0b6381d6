/*
 * Reads groups of sounds from a mixer's file and works out how loud each one is. A group holds no
 * volume itself: it names a parameter of its mixer, and Gain looks the value up at each call, so
 * SetFloat takes effect on sounds that are already playing. Mixers are kept for the rest of the
 * program once asked for, which keeps the plain pointer from a group to its mixer valid.
 */
#include "engine/sound/AudioMixer.h"

#include "engine/authored/Node.h"
#include "engine/core/Log.h"

#include <cmath>

namespace engine {
namespace {

constexpr float Silent = -80;

std::string Of(const Node& node, std::string_view name) {
    const std::string* text = node.Attribute(name);
    return text ? *text : "";
}

}  // namespace

std::shared_ptr<AudioMixer> AudioMixer::Load(std::string_view name) {
    static std::map<std::string, std::shared_ptr<AudioMixer>, std::less<>> known;
    // The entry is filled before the file is read, so a mixer whose file fails stays known with
    // the groups read until then, and later calls return it without reading again.
    std::shared_ptr<AudioMixer>& mixer = known[std::string(name)];
    if (mixer) return mixer;
    mixer = std::make_shared<AudioMixer>();
    Guard("a mixer", [&] {
        for (const Node& node : ReadNode("mixers/" + std::string(name) + ".xml").Children) {
            node.AllowOnly({"name", "volume", "above"});
            const std::string above = Of(node, "above");
            // Only groups further up in the file can be found here, so a chain of outer groups
            // can't run in a circle and Gain comes to an end.
            const auto outer = above.empty() ? nullptr : mixer->Find(above);
            if (!above.empty() && !outer)
                throw AuthoredError(node, "there is no group \"" + above + "\" before this one");
            mixer->_groups[Of(node, "name")] =
                std::make_shared<Group>(Group{Of(node, "name"), Of(node, "volume"), outer, mixer.get()});
        }
    });
    return mixer;
}

std::shared_ptr<AudioMixer::Group> AudioMixer::Group::Load(std::string_view name) {
    const size_t slash = name.find('/');
    // "main/Ambience" has its slash at 4: the mixer is "main" and the group starts at 5. Without a
    // slash the group's name is empty, since min gives the last index and the added 1 leads to the
    // end of the text.
    auto group =
        AudioMixer::Load(name.substr(0, slash))->Find(name.substr(std::min(slash, name.size() - 1) + 1));
    if (!group) LogError("There is no mixer group " + std::string(name));
    return group;
}

std::shared_ptr<AudioMixer::Group> AudioMixer::Find(std::string_view group) const {
    const auto found = _groups.find(group);
    return found == _groups.end() ? nullptr : found->second;
}

void AudioMixer::SetFloat(std::string_view parameter, float decibels) {
    _parameters.insert_or_assign(std::string(parameter), decibels);
}

float AudioMixer::GetFloat(std::string_view parameter) const {
    const auto found = _parameters.find(parameter);
    return found == _parameters.end() ? 0 : found->second;
}

float AudioMixer::Group::Gain() const {
    const float decibels = Mixer->GetFloat(Parameter);
    // Turns decibels into a factor: 0 gives 1, -20 gives 0.1, and -80 or less gives exactly 0. A
    // group at -20 below another at -20 ends up at 0.01.
    const float own = decibels <= Silent ? 0 : std::pow(10.f, decibels / 20);
    return Above ? own * Above->Gain() : own;
}

}  // namespace engine
