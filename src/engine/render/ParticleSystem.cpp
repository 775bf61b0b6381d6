/*
 * Simulates particles on the CPU. Step limits a frame's time and hands it to Advance, which cuts
 * it into short steps; each one moves the old particles, removes the dead and then emits new ones.
 * Emission is driven by _time, the position within Duration, and _owed, the fraction of a particle
 * still due. All chance comes from one seeded generator, so an added, removed or reordered Draw
 * changes every later particle of a run. Place should be called before a step, which uses it for
 * gravity and for starts in the world.
 */
#include "engine/render/ParticleSystem.h"

#include "engine/core/Numbers.h"

#include <algorithm>
#include <cmath>
#include <glm/glm.hpp>
#include <glm/gtc/constants.hpp>
#include <glm/mat4x4.hpp>

namespace engine {
namespace {

constexpr float EarthGravity = 9.81f;
// seconds: a longer frame is cut into steps, so that fast particles keep their path
constexpr float LongestStep = 1.f / 20;
constexpr float LongestFrame = 2;  // seconds: the most that particles advance after a stall

}  // namespace

// A single number is both front and back, so "2" gives 2 to 2. No numbers, or more than two, give
// none.
std::optional<Between> Between::Parse(std::string_view text) {
    const auto numbers = ParseNumbers(text);
    if (!numbers || numbers->empty() || numbers->size() > 2) return {};
    return Between{numbers->front(), numbers->back()};
}

ParticleSystem::ParticleSystem(ParticleSettings settings, uint32_t seed)
    : Settings(std::move(settings)), _random(seed), _seed(seed) {}

// While it still emits, this only ends a pause. After a finished run, emission begins at 0 again,
// but old particles stay and the generator goes on, unlike in Restart.
void ParticleSystem::Play() {
    _paused = false;
    if (_emitting) return;
    if (_time >= Settings.Duration) _time = _owed = 0;
    _emitting = true;
}

void ParticleSystem::StopEmitting() {
    _emitting = false;
    _time = _owed = 0;
}

void ParticleSystem::Restart() {
    _particles.clear();
    _random.seed(_seed);
    _time = _owed = 0;
    _paused = false;
    _emitting = true;
}

void ParticleSystem::SetTime(float seconds) {
    _time = std::max(seconds, 0.f);
    _owed = 0;
}

// Calls Advance directly, since Step would cut the time to LongestFrame and do nothing in a pause.
void ParticleSystem::Simulate(float seconds) {
    Restart();
    Advance(seconds);
    _paused = true;
}

// Uses the generator's whole numbers: distributions of the standard library differ between devices.
float ParticleSystem::Draw(Between range) {
    // The upper 24 bits give 0 to 16777215, which a float holds exactly, so part runs from 0 to 1
    // with both ends included.
    const float part = static_cast<float>(_random() >> 8) / 16777215.f;
    return range.Min + (range.Max - range.Min) * part;
}

void ParticleSystem::Step(float seconds) {
    if (!_paused) Advance(std::min(seconds, LongestFrame));
}

void ParticleSystem::Advance(float seconds) {
    if (seconds <= 0) return;
    // 0.12 seconds give 2.4, so 3 steps of 0.04. The small subtraction keeps rounding from adding
    // a step when the time is a whole number of steps.
    const int steps = std::max(static_cast<int>(std::ceil(seconds / LongestStep - 0.001f)), 1);
    for (int i = 0; i < steps; ++i) AdvanceOnce(seconds / static_cast<float>(steps));
}

void ParticleSystem::AdvanceOnce(float seconds) {
    // Old particles move before new ones are emitted, because Emit already moves those by their
    // own age.
    for (Particle& particle : _particles) Move(particle, seconds);
    std::erase_if(_particles, [](const Particle& particle) { return particle.Age >= particle.Lifetime; });
    if (!_emitting) return;
    const float before = _time, after = _time + seconds;
    // A step covers its start but not its end, so a burst on the border fires once. When a loop
    // wraps, early bursts are caught here: with Duration 5 and a step from 4.98 to 5.03, a burst
    // at 0 fires now, and the next step starts at 0.03, past it.
    for (const ParticleBurst& burst : Settings.Bursts)
        if ((burst.Time >= before && burst.Time < after) ||
            (Settings.Loops && burst.Time + Settings.Duration < after))
            Emit(burst.Count, 0);
    // Without Loops, the last step emits only for the time left before Duration.
    const float emitted = Settings.Loops ? seconds : std::clamp(Settings.Duration - before, 0.f, seconds);
    // At rate 10 and steps of 0.04, 0.4 is owed after the first step and 0.8 after the second; the
    // third reaches 1.2, emits one and keeps 0.2.
    _owed += emitted * Settings.Rate;
    const int due = static_cast<int>(_owed);
    _owed -= static_cast<float>(due);
    // Spreads births over the step, so that they don't leave in clumps: 4 due in 0.04 seconds get
    // ages of 0.03, 0.02, 0.01 and 0.
    for (int i = 0; i < due; ++i)
        Emit(1, seconds * static_cast<float>(due - 1 - i) / static_cast<float>(due));
    _time = after;
    if (_time < Settings.Duration) return;
    if (Settings.Loops)
        _time = Settings.Duration > 0 ? std::fmod(_time, Settings.Duration) : 0;
    else
        _emitting = false;
}

// Particles beyond Most are dropped, not emitted later. One that has outlived its lifetime within
// `ago` is never stored.
void ParticleSystem::Emit(int count, float ago) {
    for (int i = 0; i < count && static_cast<int>(_particles.size()) < Settings.Most; ++i) {
        Particle particle;
        glm::vec3 direction(0, 1, 0);
        const float turn = Draw({0, glm::two_pi<float>()});
        // The root spreads starts evenly over a disc: a quarter of its area lies within half the
        // radius, and a draw of 0.25 gives 0.5.
        const float across = Settings.FromSurface ? 1 : std::sqrt(Draw({0, 1}));
        const glm::vec3 ring(std::cos(turn), 0, std::sin(turn));
        switch (Settings.Shape) {
            case EmitShape::Point:
                break;
            case EmitShape::Sphere: {
                // An even height gives an even spread over a sphere's surface. The cube root below
                // does the same for the volume, of which an eighth lies within half the radius.
                const float height = Draw({-1, 1});
                direction = ring * std::sqrt(std::max(0.f, 1 - height * height)) + glm::vec3(0, height, 0);
                particle.Position =
                    direction * Settings.Radius * (Settings.FromSurface ? 1 : std::cbrt(Draw({0, 1})));
                break;
            }
            case EmitShape::Cone: {
                // Particles lean outwards more towards the rim: with Angle 25, one halfway out
                // leans by 12.5 degrees.
                const float angle = glm::radians(Settings.Angle) * across;
                particle.Position = ring * Settings.Radius * across;
                direction = ring * std::sin(angle) + glm::vec3(0, std::cos(angle), 0);
                break;
            }
            case EmitShape::Box:
                for (int axis = 0; axis < 3; ++axis)
                    particle.Position[axis] = Draw({-0.5f, 0.5f}) * Settings.Extent[axis];
                break;
            case EmitShape::Circle:
                particle.Position = ring * Settings.Radius * across;
                direction = ring;
                break;
        }
        // The lower limit keeps LifePart from dividing by zero.
        particle.Lifetime = std::max(Draw(Settings.Lifetime), 0.001f);
        particle.Velocity = direction * Draw(Settings.Speed);
        particle.Size = Draw(Settings.Size);
        particle.Rotation = Draw(Settings.Rotation);
        particle.Spin = Draw(Settings.Spin);
        // From here on, such a particle is in world space, so later moves of the emitter don't
        // touch it.
        if (Settings.InWorld) {
            particle.Position = _place * glm::vec4(particle.Position, 1);
            particle.Velocity = glm::mat3(_place) * particle.Velocity;
        }
        Move(particle, ago);
        if (particle.Age < particle.Lifetime) _particles.push_back(particle);
    }
}

void ParticleSystem::Move(Particle& particle, float seconds) const {
    particle.Age += seconds;
    // Gravity pulls straight down in the world, even if the emitter is turned.
    glm::vec3 down(0, -1, 0);
    if (!Settings.InWorld && Settings.Gravity != 0) {
        // For a rotation, the transposed matrix is the inverse, so this takes the world's down
        // into the emitter's space. Normalizing removes the emitter's scale from the strength of
        // gravity.
        const glm::vec3 local = glm::transpose(glm::mat3(_place)) * down;
        if (const float length = glm::length(local); length > 0) down = local / length;
    }
    particle.Velocity += down * (EarthGravity * Settings.Gravity * seconds);
    // An exponential makes drag independent of the step length: two steps of 0.02 slow a particle
    // as much as one of 0.04.
    if (Settings.Drag > 0) particle.Velocity *= std::exp(-Settings.Drag * seconds);
    const float speed = Settings.SpeedOverLife.IsEmpty() ? 1 : Settings.SpeedOverLife.At(particle.LifePart());
    // The factor affects only the way travelled; the stored velocity stays as gravity and drag
    // left it.
    particle.Position += particle.Velocity * (speed * seconds);
    particle.Rotation += particle.Spin * seconds;
}

float ParticleSystem::SizeOf(const Particle& particle) const {
    return particle.Size *
           (Settings.SizeOverLife.IsEmpty() ? 1 : Settings.SizeOverLife.At(particle.LifePart()));
}

Color ParticleSystem::ColorOf(const Particle& particle) const {
    return Settings.Tint * Settings.ColorOverLife.At(particle.LifePart());
}

}  // namespace engine
