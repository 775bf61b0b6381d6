/*
 * Runs one state machine per layer over a shared set of named numbers, and writes the clips of the
 * current states to the host object. Enabling puts an animator on a global list, which is walked
 * once per animation step; there each layer enters or advances its state and then follows the
 * transitions whose conditions hold. Notices and clip calls run other code in the middle of this,
 * which may reset, switch off or destroy the animator. So state is stored before such code runs,
 * and `_reset` is compared afterwards.
 */
#include "engine/animation/Animator.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/input/Input.h"

#include <algorithm>
#include <cmath>

namespace engine {

AUTHORED(Animator, Component, Unscaled, KeepState, Speed, SetTrigger, Reset)
    .Property("Controller", &Animator::Controller, &Animator::SetController);

namespace {

constexpr int MostWays = 8;  // transitions of a layer in one frame: a ring of states would never end

std::vector<Ref<Animator>> running;

// Idle animations slow down 10 seconds after the last input and stop 2 seconds later: a still screen is not
// drawn again.
float IdleSpeed() {
    // After 11 quiet seconds the factor is (12 - 11) / 2 = 0.5; up to 10 seconds it is clamped to
    // 1, from 12 on to 0.
    constexpr double Rests = 10, Slows = 2;  // seconds
    return static_cast<float>(std::clamp((Rests + Slows - Input::Quiet()) / Slows, 0.0, 1.0));
}

}  // namespace

void Animators::Step() {
    // Walks a copy, because a step may enable another animator, and OnEnabled() appends to
    // `running`.
    const auto animators = running;
    for (const Ref<Animator>& animator : animators)
        if (animator && animator->IsWorking())
            Guard("animating " + animator->Host().Path(), [&] { animator->Step(); });
    std::erase_if(running, [](const Ref<Animator>& animator) { return !animator || !animator->IsWorking(); });
}

void Animator::SetController(std::shared_ptr<engine::Controller> controller) {
    if (controller == _controller) return;
    _controller = std::move(controller);
    // Bindings are keyed by clip address and refer to clips of the old controller, so they must
    // not outlive the change.
    _bindings.clear();
    Reset();
}

void Animator::Reset() {
    // Counted before the layers are cleared, so that an Enter() or Step() further up the stack
    // sees that its layer is gone. The new layers point into the controller's own data and are not
    // entered yet: the next Step() does that. A layer needs at least one state, the first being
    // its entry state.
    ++_reset;
    _layers.clear();
    _parameters.clear();
    if (!_controller) return;
    _parameters = _controller->Parameters;
    for (const Layer& layer : _controller->Layers)
        _layers.push_back({.Layer = &layer, .Now = &layer.States.front()});
}

void Animator::OnEnabled() {
    if (_layers.empty()) Reset();
    // An animator switched off and on again between two steps is still listed, and a second entry
    // would advance it twice per frame.
    if (std::find(running.begin(), running.end(), Ref<Animator>(this)) == running.end())
        running.emplace_back(this);
}

void Animator::OnDisabled() {
    if (!KeepState) Reset();
}

void Animator::OnDestroyed() { _layers.clear(); }

float Animator::Get(std::string_view name) const {
    const auto found = _parameters.find(name);
    return found == _parameters.end() ? 0 : found->second.Value;
}

void Animator::Set(std::string_view name, float value) {
    if (const auto found = _parameters.find(name); found != _parameters.end()) found->second.Value = value;
}

void Animator::SetTrigger(std::string_view name) { Set(name, 1); }
void Animator::ResetTrigger(std::string_view name) { Set(name, 0); }

bool Animator::IsIn(std::string_view state) const {
    return std::any_of(_layers.begin(), _layers.end(),
                       [&](const Playing& layer) { return layer.Now->Name == state; });
}

void Animator::Play(std::string_view state, float phase) {
    for (size_t i = 0; i < _layers.size(); ++i)
        if (const State* found = _layers[i].Layer->Find(state)) {
            Enter(i, *found, phase);
            return;
        }
}

// ---- states and transitions -------------------------------------------------------------------------------

void Animator::Enter(size_t layer, const State& state, float phase) {
    // An entry state that no step has entered yet got no OnEnter, so it gets no exit notice
    // either.
    const State* left = _layers[layer].Entered ? _layers[layer].Now : nullptr;
    // The new state is in place before the exit notices run, so a Play() from one of them replaces
    // it and is noticed below. A state without a clip counts as over at once: End conditions hold,
    // and Advance() leaves it alone.
    _layers[layer] = {.Layer = _layers[layer].Layer, .Now = &state, .Over = !state.Plays};
    if (state.Plays) {
        auto& binding = _bindings[state.Plays];
        if (!binding) binding = std::make_shared<ClipBinding>(*state.Plays, Host());
        _layers[layer].Binding = binding;
        if (!state.PhaseBy.empty()) phase = Get(state.PhaseBy);
        // Only the fraction of the phase counts: 1.25 and 0.25 both start a 2 second clip at 0.5
        // seconds, and 1 starts it at 0.
        _layers[layer].Time = (phase - std::floor(phase)) * state.Plays->Length;
    }
    // A notice may switch off, reset or destroy this animator.
    const uint32_t reset = _reset;
    if (left)
        for (const State::Told& told : left->Notices)
            Guard("leaving " + left->Name, [&] { told.Notice->OnExitWith(*this, told.Value); });
    // If a notice has called Play() for a state of this layer, that state runs already, and `state` never
    // begins.
    if (reset != _reset || !IsAlive() || _layers[layer].Entered) return;
    _layers[layer].Entered = true;
    for (const State::Told& told : state.Notices)
        Guard("entering " + state.Name, [&] { told.Notice->OnEnter(*this); });
    if (reset != _reset || !IsAlive() || _layers[layer].Now != &state || !_layers[layer].Binding) return;
    // The local copy keeps the binding alive if one of the clip's calls resets the animator.
    const auto binding = _layers[layer].Binding;
    const float time = _layers[layer].Time;
    binding->Write(time);
    // Call() leaves out its lower bound, so the interval begins just before `time`; otherwise a
    // call at 0 would be missed when the clip starts at 0.
    binding->Call(time - 1e-6f, time);
}

bool Animator::Holds(const std::vector<Condition>& conditions, bool over) const {
    // An empty list holds, so a transition without conditions is taken at once. End never holds
    // for a looping clip with a length above 0, because Advance() doesn't set Over for it.
    return std::all_of(conditions.begin(), conditions.end(), [&](const Condition& condition) {
        const float value = condition.Parameter.empty() ? 0 : Get(condition.Parameter);
        switch (condition.Kind) {
            case Condition::Test::End:
                return over;
            case Condition::Test::True:
                return value != 0;
            case Condition::Test::False:
                return value == 0;
            case Condition::Test::Greater:
                return value > condition.Value;
            case Condition::Test::Less:
                return value < condition.Value;
            case Condition::Test::Equal:
                return value == condition.Value;
        }
        return false;
    });
}

bool Animator::NeedsTrigger(const Transition& way) const {
    return std::any_of(way.When.begin(), way.When.end(), [&](const Condition& condition) {
        const auto found = _parameters.find(condition.Parameter);
        return condition.Kind == Condition::Test::True && found != _parameters.end() &&
               found->second.Kind == ParameterKind::Trigger;
    });
}

bool Animator::TakeWay(size_t layer) {
    const Playing& playing = _layers[layer];
    const Transition* taken = nullptr;
    // While a bool stays set, a transition from any state must not restart the state to which it has led.
    for (const Transition& way : playing.Layer->FromAny)
        if (!taken && Holds(way.When, playing.Over) && (way.To != playing.Now->Name || NeedsTrigger(way)))
            taken = &way;
    // Transitions from any state go first, and within each list the first that holds wins.
    for (const Transition& way : playing.Now->Ways)
        if (!taken && Holds(way.When, playing.Over)) taken = &way;
    if (!taken) return false;
    // Triggers are cleared before Enter(), so one that a notice sets again stays set for the next
    // transition.
    for (const Condition& condition : taken->When)
        if (const auto found = _parameters.find(condition.Parameter);
            found != _parameters.end() && found->second.Kind == ParameterKind::Trigger)
            found->second.Value = 0;
    // The target must be a state of this same layer.
    Enter(layer, *playing.Layer->Find(taken->To), 0);
    return true;
}

void Animator::Advance(size_t layer, float delta) {
    Playing& playing = _layers[layer];
    if (playing.Over) return;
    const State& state = *playing.Now;
    const float speed = Speed * state.Speed * (state.SpeedBy.empty() ? 1 : Get(state.SpeedBy)) *
                        (state.Idles ? IdleSpeed() : 1);
    const float length = state.Plays->Length, from = playing.Time;
    // Writes nothing at speed 0, so a frozen or resting animation leaves the values to other code.
    if (speed == 0) return;
    float to = from + delta * speed;
    const auto binding = playing.Binding;
    if (state.Plays->Loops && length > 0) {
        // With length 1, a step from 0.9 to 1.2 wraps to 0.2. It runs the calls in (0.9, 1] and
        // then those in (-1, 0.2], where the -1 lets a call at 0 take part.
        const bool around = to >= length;
        to = std::fmod(to, length);
        playing.Time = to;
        binding->Write(to);
        binding->Call(from, around ? length : to);
        if (around) binding->Call(-1, to);
        return;
    }
    to = std::min(to, length);
    playing.Time = to;
    // Stored before the calls run: one of them may clear `_layers`, and `playing` would then refer
    // to nothing.
    playing.Over = to >= length;
    binding->Write(to);
    binding->Call(from, to);
}

void Animator::Step() {
    const float delta = Unscaled ? Clock::UnscaledDelta() : Clock::Delta();
    const uint32_t reset = _reset;
    const auto goesOn = [&] { return reset == _reset && IsWorking(); };
    for (size_t layer = 0; layer < _layers.size() && goesOn(); ++layer) {
        // A state entered here shows its starting pose for this frame, and time moves on from the
        // next step.
        if (!_layers[layer].Entered)
            Enter(layer, *_layers[layer].Now, 0);
        else
            Advance(layer, delta);
        // Several transitions may follow each other in one frame, so states without a clip can be
        // passed through unseen.
        for (int ways = 0; ways < MostWays && goesOn() && TakeWay(layer);) ++ways;
    }
}

}  // namespace engine
