#pragma once
#include "engine/animation/Controller.h"
#include "engine/core/Component.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Plays a controller's states on its object. Values that no running state writes stay as they are. Switching
// it off returns to the entry states and authored parameters, unless KeepState is set.
class Animator : public Component {
  public:
    bool Unscaled = false;  // runs in real time, not in game time
    bool KeepState = false;
    float Speed = 1;  // a factor; 0 freezes the animation

    const std::shared_ptr<engine::Controller>& Controller() const { return _controller; }
    void SetController(std::shared_ptr<engine::Controller> controller);
    bool IsReady() const { return _controller && IsWorking(); }

    // Unknown names do nothing. A trigger stays set until a transition takes it.
    void SetTrigger(std::string_view name);
    void ResetTrigger(std::string_view name);
    void SetBool(std::string_view name, bool value) { Set(name, value ? 1.f : 0.f); }
    bool GetBool(std::string_view name) const { return Get(name) != 0; }
    void SetInt(std::string_view name, int value) { Set(name, static_cast<float>(value)); }
    void SetFloat(std::string_view name, float value) { Set(name, value); }
    float Get(std::string_view name) const;
    bool HasParameter(std::string_view name) const { return _parameters.contains(name); }

    void Play(std::string_view state, float phase = 0);  // starts the state at once, on the layer that has it
    bool IsIn(std::string_view state) const;
    void Reset();  // goes back to the entry states and the authored parameters

    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

    void Step();

  private:
    struct Playing {
        const engine::Layer* Layer = nullptr;
        const State* Now = nullptr;
        std::shared_ptr<ClipBinding> Binding{};
        float Time = 0;
        bool Entered = false, Over = false;
    };
    void Set(std::string_view name, float value);
    void Enter(size_t layer, const State& state, float phase);
    void Advance(size_t layer, float delta);
    bool TakeWay(size_t layer);
    bool Holds(const std::vector<Condition>& conditions, bool over) const;
    bool NeedsTrigger(const Transition& way) const;

    std::shared_ptr<engine::Controller> _controller{};
    std::map<std::string, engine::Controller::Parameter, std::less<>> _parameters{};
    std::vector<Playing> _layers{};
    std::map<const Clip*, std::shared_ptr<ClipBinding>> _bindings{};
    uint32_t _reset = 0;  // counts calls of Reset(): a notice may call it in the middle of a step
};

// Advances all working animators. The frame's animation step calls it.
namespace Animators {
void Step();
}

}  // namespace engine
