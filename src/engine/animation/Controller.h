#pragma once
#include "engine/animation/Clip.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Animator;

// Called when a state begins and ends. OnExit comes when a transition or Play() leaves the state, but not
// when the animator is switched off or reset. Register the class with STATE_NOTICE(Class). The controller's
// file names the class at the state, with a value if it takes one: tells="SoundOnExit(steps)".
class StateNotice {
  public:
    virtual ~StateNotice() = default;
    virtual void OnEnter(Animator&) {}
    virtual void OnExit(Animator&) {}
    virtual void OnExitWith(Animator& animator, const std::string& /*value*/) { OnExit(animator); }

    static void Register(std::string name, std::unique_ptr<StateNotice> notice);
    static StateNotice* Find(std::string_view name);
};
#define STATE_NOTICE(T)                                \
    [[maybe_unused]] static const bool registered##T = \
        (::engine::StateNotice::Register(#T, std::make_unique<T>()), true)

enum class ParameterKind { Trigger, Bool, Int, Float };

// One condition of a transition. A transition is taken when all its conditions hold.
struct Condition {
    enum class Test { End, True, False, Greater, Less, Equal };
    Test Kind = Test::End;
    std::string Parameter{};
    float Value = 0;
};

struct Transition {
    std::string To{};
    std::vector<Condition> When{};
};

struct State {
    std::string Name{};
    const Clip* Plays = nullptr;  // none: the state is over at once
    float Speed = 1;
    bool Idles = false;                // an idle animation: stops 12 seconds after the last input
    std::string SpeedBy{}, PhaseBy{};  // parameters: a factor of the speed; where the clip starts, 0 to 1
    struct Told {
        StateNotice* Notice = nullptr;
        std::string Value{};
    };
    std::vector<Told> Notices{};
    std::vector<Transition> Ways{};
};

struct Layer {
    std::string Name{};
    std::vector<State> States{};        // the layer starts in the first one
    std::vector<Transition> FromAny{};  // a transition without a trigger never restarts the running state
    const State* Find(std::string_view name) const;
};

// assets/animation/<name>.xml: clips, parameters, and the states that play them. See assets/README.md.
class Controller {
  public:
    struct Parameter {
        ParameterKind Kind = ParameterKind::Trigger;
        float Value = 0;
    };

    // A missing or wrong file gives an empty controller and a line in the log.
    static std::shared_ptr<Controller> Load(std::string_view name);
    // Throws AuthoredError if the file is wrong.
    static std::shared_ptr<Controller> Read(const Node& file);

    const Clip* FindClip(std::string_view name) const;  // or null

    std::string Name{};
    std::map<std::string, Parameter, std::less<>> Parameters{};
    std::vector<std::unique_ptr<Clip>> Clips{};
    std::vector<Layer> Layers{};
};

}  // namespace engine
