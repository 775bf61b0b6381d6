#pragma once
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Renderer.h"

namespace engine {

class Texture;

// Particles that come from an object. Play, Pause, StopEmitting, Clear, SetTime and Simulate also act on the
// particle players below the object.
class ParticlePlayer : public Renderer, public ParticleSettings {
  public:
    ParticlePlayer();

    void Play();
    void Pause();
    void StopEmitting();
    void Clear();
    bool IsPlaying() const { return _system.IsPlaying(); }  // only this particle player
    bool AnyAlive() const;                                  // this particle player or any below its object
    float Time() const { return _system.Time(); }
    void SetTime(float seconds);
    // Goes to the state `seconds` after a restart, and pauses there until Play().
    void Simulate(float seconds, bool withChildren = true);
    int ParticleCount() const { return static_cast<int>(_system.Particles().size()); }

    // For a widget that draws the particles itself. With OnWidget on, the world does not show them.
    const ParticleSystem& System() const { return _system; }
    std::shared_ptr<Material> Look();
    bool OnWidget = false;

    engine::Bounds Bounds() const override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateFrame() override;
    void OnFieldsWritten() override;

    std::shared_ptr<Texture> Picture{};  // none: a soft dot; a material replaces it
    bool Glows = false;                  // adds light instead of covering
    bool PlaysAtOnce = true;             // starts whenever it is switched on, at 0 seconds or SetTime()
    bool Unscaled = false;               // goes on while the game stands still
    int Seed = 0;                        // 0: each particle player gets a different seed

  protected:
    void Show(DrawList& list) override;

  private:
    void Take();  // gives changed fields to the particle system
    std::vector<ParticlePlayer*> Group() const;

    ParticleSystem _system;
    std::shared_ptr<Material> _plain{};
};

}  // namespace engine
