/*
 * Plays a model's clips by writing local positions, rotations and scales to the parts of its
 * ModelInstance. Starting a clip leads to Begin(), which records the current pose if there is a
 * fade and puts the player on a global list. Each frame's Step() moves the time on, changes to a
 * queued clip at the end, and lets Write() blend the recorded pose into the clip's. `_playing`
 * points into the model held by `_model`, so the two are set together.
 */
#include "engine/animation/ClipPlayer.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/scene/ModelInstance.h"

#include <algorithm>
#include <cmath>
#include <set>

namespace engine {

AUTHORED(ClipPlayer, Component, First, Unscaled, Fade, Play, PlayEnd, Stop);

namespace {

std::vector<Ref<ClipPlayer>> running;

// The nodes that are moved by any of the model's clips. A clip that doesn't move one of them puts it back to
// its place in the model.
const std::set<int>& MovedNodes(const std::shared_ptr<Model>& model) {
    // Weak keys keep no model alive. They are ordered by ownership and not by address, so a new
    // model at a freed address gets its own entry.
    static std::map<std::weak_ptr<Model>, std::set<int>, std::owner_less<>> known;
    auto [entry, isNew] = known.try_emplace(model);
    if (isNew)
        for (const ModelClip& clip : model->Clips)
            for (const ModelTrack& track : clip.Tracks) entry->second.insert(track.Node);
    return entry->second;
}

}  // namespace

void ClipPlayers::Step() {
    // Iterates over a copy, because a step may start a clip on another player and so lengthen
    // `running`.
    const auto players = running;
    for (const Ref<ClipPlayer>& player : players)
        if (player && player->IsWorking()) player->Step();
    std::erase_if(running, [](const Ref<ClipPlayer>& player) { return !player || !player->IsWorking(); });
}

ModelInstance* ClipPlayer::Instance() const {
    if (!_instance) _instance = Host().GetBelow<ModelInstance>(Parts::All);
    return _instance.Get();
}

const ModelClip* ClipPlayer::Find(std::string_view clip) const {
    const ModelInstance* instance = Instance();
    return instance && instance->Model ? instance->Model->FindClip(clip) : nullptr;
}

const ModelClip* ClipPlayer::FindWanted(std::string_view clip) const {
    const ModelClip* found = Find(clip);
    if (found || clip.empty()) return found;
    // Each message is logged once per run of the program, as a clip may be asked for every frame.
    // An empty name fails silently.
    static std::set<std::string> told;
    const std::string model = Instance() && Instance()->Model ? Instance()->Model->Title : Host().Path();
    const std::string text = "Model " + model + " has no clip " + std::string(clip);
    if (told.insert(text).second) LogError(text);
    return nullptr;
}

bool ClipPlayer::Has(std::string_view clip) const { return Find(clip) != nullptr; }

float ClipPlayer::Length(std::string_view clip) const {
    const ModelClip* found = Find(clip);
    return found ? found->Length : 0;
}

bool ClipPlayer::Loops(const ModelClip& clip) const {
    const auto own = _settings.find(clip.Name);
    // A Loops setting below 0 means that nothing was chosen, and the clip's own note decides.
    return own != _settings.end() && own->second.Loops >= 0 ? own->second.Loops > 0 : clip.Note("loops") > 0;
}

float ClipPlayer::Speed(std::string_view clip) const {
    const auto own = _settings.find(clip);
    return own == _settings.end() ? 1 : own->second.Speed;
}
void ClipPlayer::SetSpeed(std::string_view clip, float speed) { _settings[std::string(clip)].Speed = speed; }
void ClipPlayer::SetLoops(std::string_view clip, bool loops) {
    _settings[std::string(clip)].Loops = loops ? 1 : 0;
}

void ClipPlayer::SetNormalisedTime(std::string_view clip, float part) {
    if (!_playing || _playing->Name != clip) return;
    _time = part * _playing->Length;
    // Playing goes on from the new place. With `part` 1 the next step finds the end reached, and
    // then loops, stops or takes the next queued clip.
    _over = false;
    Write();
}

bool ClipPlayer::CrossFade(std::string_view clip, float seconds) {
    const ModelClip* found = FindWanted(clip);
    // An unknown clip leaves the running clip and the queue as they are.
    if (!found) return false;
    _queue.clear();
    Begin(*found, seconds);
    return true;
}

void ClipPlayer::PlayEnd(std::string_view clip) {
    if (Play(clip)) SetNormalisedTime(clip, 1);
}

bool ClipPlayer::Queue(std::string_view clip, float fadeSeconds) {
    if (!IsPlaying()) return CrossFade(clip, fadeSeconds);
    if (!FindWanted(clip)) return false;
    _queue.push_back({std::string(clip), fadeSeconds});
    return true;
}

void ClipPlayer::Stop() {
    _queue.clear();
    // The clip stays current and its time stands still, but a fade that has begun still runs to
    // its end in Step().
    _over = true;
}

void ClipPlayer::Begin(const ModelClip& clip, float fade) {
    _from.clear();
    if (fade > 0 && _playing) {
        const ModelInstance& instance = *Instance();
        // Takes the pose from the parts and not from the old clip, so a fade that interrupts
        // another starts from the blend on screen. Every node gets an entry, even without a part,
        // because Write() looks poses up by node number.
        for (size_t node = 0; node < instance.Model->Nodes.size(); ++node) {
            const Object* part = instance.Part(static_cast<int>(node));
            const Transform* place = part ? &part->Transform() : nullptr;
            _from.push_back(place ? Pose{place->LocalPosition(), place->LocalRotation(), place->LocalScale()}
                                  : Pose{});
        }
    }
    _model = Instance()->Model;
    // Must be set before OnEnabled() below, which would otherwise start the clip named by First.
    _playing = &clip;
    _time = _faded = 0;
    _fade = fade;
    _over = false;
    if (IsWorking()) OnEnabled();
    Write();
}

void ClipPlayer::OnEnabled() {
    if (std::find(running.begin(), running.end(), Ref<ClipPlayer>(this)) == running.end())
        running.emplace_back(this);
    // After being switched off and on, a player keeps the clip it had; First counts only if none
    // was begun.
    if (!_playing && !First.empty()) Play(First);
}

std::vector<ClipPlayer::Pose> ClipPlayer::PoseAt(const ModelClip& clip, float time) const {
    std::vector<Pose> pose;
    // Starts from the model's own placement, so nodes without a track in this clip return to it.
    for (const ModelNode& node : _model->Nodes) pose.push_back({node.Position, node.Rotation, node.Scale});
    for (const ModelTrack& track : clip.Tracks) {
        const glm::vec4 value = track.At(time);
        Pose& part = pose[static_cast<size_t>(track.Node)];
        if (track.Kind == TrackKind::Position)
            part.Position = value;
        else if (track.Kind == TrackKind::Scale)
            part.Scale = value;
        else
            part.Rotation = glm::normalize(glm::quat(value.w, value.x, value.y, value.z));
    }
    return pose;
}

void ClipPlayer::Write() {
    const ModelInstance* instance = Instance();
    // If the instance has received another model, node numbers of the old one no longer fit, and
    // nothing is written.
    if (!_playing || !instance || instance->Model != _model) return;
    const std::vector<Pose> pose = PoseAt(*_playing, _time);
    // The weight of the new clip: 0.1 seconds into a fade of 0.4 it is 0.25. With no recorded pose
    // it is 1 from the start.
    const float part = _fade > 0 && !_from.empty() ? std::min(_faded / _fade, 1.f) : 1;
    for (const int node : MovedNodes(_model)) {
        Object* moved = instance->Part(node);
        if (!moved) continue;
        Pose now = pose[static_cast<size_t>(node)];
        if (part < 1) {
            const Pose& from = _from[static_cast<size_t>(node)];
            now = {glm::mix(from.Position, now.Position, part), glm::slerp(from.Rotation, now.Rotation, part),
                   glm::mix(from.Scale, now.Scale, part)};
        }
        moved->Transform().SetLocalPosition(now.Position);
        moved->Transform().SetLocalRotation(now.Rotation);
        moved->Transform().SetLocalScale(now.Scale);
    }
}

void ClipPlayer::Step() {
    if (!_playing) return;
    const float delta = Unscaled ? Clock::UnscaledDelta() : Clock::Delta();
    // Asked before the time is added, so the step that completes a fade still writes the final
    // pose, even when the clip is over. The fade runs on plain time, without the clip's speed.
    const bool fades = _faded < _fade;
    _faded += delta;
    if (_over && !fades) return;
    if (!_over) _time += delta * Speed(_playing->Name);
    const float length = _playing->Length;
    if (!_over && _time >= length) {
        const bool loops = Loops(*_playing) && length > 0;
        // A queued clip also ends a looping one, at the end of its current round.
        if (!_queue.empty()) {
            const Queued next = _queue.front();
            _queue.pop_front();
            // Searched by name again, since the model may have changed meanwhile. If the clip is
            // gone, its entry is dropped and the current clip loops or ends as usual.
            if (const ModelClip* clip = Find(next.Clip)) {
                _time = length;
                Begin(*clip, next.Fade);
                return;
            }
        }
        // A looping clip of length 1 at 1.25 goes on from 0.25, so no time is lost at the seam.
        _time = loops ? std::fmod(_time, length) : length;
        _over = !loops;
    }
    Write();
}

}  // namespace engine
