#pragma once
#include "engine/core/Curve.h"
#include "engine/core/Gradient.h"
#include "engine/data/EnumNames.h"

#include <cstdint>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <optional>
#include <random>
#include <string_view>
#include <vector>

namespace engine {

enum class EmitShape { Point, Sphere, Cone, Box, Circle };
ENUM_NAMES(EmitShape, Point, Sphere, Cone, Box, Circle)

// A range from which each particle gets a value by chance.
struct Between {
    float Min = 0, Max = 0;
    static std::optional<Between> Parse(std::string_view text);  // "2" or "1 3"
};

struct ParticleBurst {
    float Time = 0;
    int Count = 0;
};

struct ParticleSettings {
    float Duration = 5;  // seconds of emission; with Loops, it goes on and the bursts repeat after this time
    bool Loops = true;
    float Rate = 10;  // particles a second
    std::vector<ParticleBurst> Bursts{};
    int Most = 1000;

    EmitShape Shape = EmitShape::Cone;
    float Radius = 0.5f;
    float Angle = 25;          // of a cone: degrees between its axis and its side
    glm::vec3 Extent{1};       // lengths of a box's sides
    bool FromSurface = false;  // sphere, cone, circle: starts particles at the border, else anywhere inside

    Between Lifetime{2, 2};
    Between Speed{1, 1};
    Between Size{0.2f, 0.2f};
    Between Rotation{0, 0};  // degrees
    Between Spin{0, 0};      // degrees a second
    Color Tint{};
    float Gravity = 0;  // times 9.81, downwards in the world
    float Drag = 0;     // after a second, the speed is e^-Drag times what it was

    Curve SizeOverLife{};  // a factor of the size; without keys 1
    Curve SpeedOverLife{};
    Gradient ColorOverLife{};
    bool InWorld = false;  // particles stay behind when the emitter moves
    float Stretch = 0;  // for sparks: draws a particle longer by the way that it flies in this many seconds
    glm::vec2 Sheet{1, 1};  // pictures in the texture, side by side and in rows; played over the lifetime
};

// Computes particles without a screen or an object. The same seed gives the same picture.
class ParticleSystem {
  public:
    struct Particle {
        glm::vec3 Position{0}, Velocity{0};
        float Age = 0, Lifetime = 1;
        float Size = 1, Rotation = 0, Spin = 0;
        float LifePart() const { return Age / Lifetime; }
    };

    explicit ParticleSystem(ParticleSettings settings = {}, uint32_t seed = 1);

    void Reseed(uint32_t seed) { _seed = seed; }  // takes effect at the next restart
    void Play();
    void Pause() { _paused = true; }
    void StopEmitting();  // the next Play starts from the beginning
    void Clear() { _particles.clear(); }
    void Restart();  // starts again from 0 seconds, with the same seed
    bool IsPlaying() const { return (_emitting || !_particles.empty()) && !_paused; }
    bool IsEmitting() const { return _emitting; }
    bool IsAlive() const { return _emitting || !_particles.empty(); }  // still emits, or has particles left
    float Time() const { return _time; }
    void SetTime(float seconds);  // sets the time of the emission; existing particles stay

    void Step(float seconds);  // once a frame; after a stall, particles advance two seconds at most
    // Goes to the state `seconds` after a restart, and pauses there until Play().
    void Simulate(float seconds);
    // Sets the emitter's place in the world. It gives the direction of gravity, and the start of particles
    // that stay behind when the emitter moves.
    void Place(const glm::mat4& place) { _place = place; }

    const std::vector<Particle>& Particles() const { return _particles; }
    float SizeOf(const Particle& particle) const;
    Color ColorOf(const Particle& particle) const;

    ParticleSettings Settings{};

  private:
    void Advance(float seconds);
    void AdvanceOnce(float seconds);
    void Emit(int count, float ago);
    void Move(Particle& particle, float seconds) const;
    float Draw(Between range);

    std::vector<Particle> _particles{};
    std::mt19937 _random;
    uint32_t _seed;
    glm::mat4 _place{1};
    float _time = 0, _owed = 0;
    bool _emitting = false, _paused = false;
};

}  // namespace engine
