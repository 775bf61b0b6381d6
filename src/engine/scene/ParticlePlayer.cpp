/*
 * Connects a particle system to an object and the draw list. The fields of the component are
 * settings that Take copies into the system; OnLateFrame then moves the system on by one frame and
 * Show hands it to the draw list. Play, Pause and the other controls go to every player in Group,
 * while switching on or off touches only this one.
 */
#include "engine/scene/ParticlePlayer.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Texture.h"

#include <algorithm>
#include <glm/glm.hpp>
#include <map>

AUTHORED_RECORD(engine::ParticleBurst, Time, Count);

namespace engine {

namespace {

// Drawn once at first use and then shared by all players without a picture.
std::shared_ptr<Texture> SoftDot() {
    static const std::shared_ptr<Texture> dot = [] {
        constexpr int side = 64;
        Bitmap picture(side, side);
        for (int y = 0; y < side; ++y)
            for (int x = 0; x < side; ++x) {
                // Maps pixel centres to -1 to 1: column 0 gives 0.5 / 32 - 1 = -0.984, column 63
                // gives 0.984.
                const glm::vec2 at = (glm::vec2(x, y) + 0.5f) / (side / 2.f) - 1.f;
                const float light = std::max(1 - glm::length(at), 0.f);
                // Fades smoothly from the middle to the edge: halfway out, light is 0.5 and alpha
                // 0.25 * 2 = 0.5; at three quarters, light is 0.25 and alpha 0.156. The corners
                // lie further out than 1 and stay clear.
                picture.Set(x, y, Color::White().WithAlpha(light * light * (3 - 2 * light)));
            }
        return std::make_shared<Texture>(picture);
    }();
    return dot;
}

}  // namespace

ParticlePlayer::ParticlePlayer() : _system({}, Number()) {}

std::vector<ParticlePlayer*> ParticlePlayer::Group() const {
    return Host().GetAllBelow<ParticlePlayer>(Parts::All);
}

// Also drops the plain material, so that Look() builds it again from the present Picture and
// Glows.
void ParticlePlayer::Take() {
    _system.Settings = *this;
    _plain.reset();
}

void ParticlePlayer::OnFieldsWritten() {
    Renderer::OnFieldsWritten();
    // With Seed 0 the system keeps the seed from the constructor, the component's own number.
    if (Seed != 0) _system.Reseed(static_cast<uint32_t>(Seed));
    Take();
}

void ParticlePlayer::OnEnabled() {
    Renderer::OnEnabled();
    Take();
    if (!PlaysAtOnce) return;
    // Read before Restart, which would lose it.
    const float time = _system.Time();  // SetTime may have been called at creation
    _system.Restart();
    _system.SetTime(time);
}

void ParticlePlayer::OnDisabled() {
    Renderer::OnDisabled();
    _system.StopEmitting();
    _system.Clear();
}

void ParticlePlayer::Play() {
    for (ParticlePlayer* player : Group()) {
        player->Take();
        player->_system.Play();
    }
}
void ParticlePlayer::Pause() {
    for (ParticlePlayer* player : Group()) player->_system.Pause();
}
void ParticlePlayer::StopEmitting() {
    for (ParticlePlayer* player : Group()) player->_system.StopEmitting();
}
void ParticlePlayer::Clear() {
    for (ParticlePlayer* player : Group()) player->_system.Clear();
}
void ParticlePlayer::SetTime(float seconds) {
    for (ParticlePlayer* player : Group()) player->_system.SetTime(seconds);
}

bool ParticlePlayer::AnyAlive() const {
    const auto group = Group();
    return std::any_of(group.begin(), group.end(),
                       [](const ParticlePlayer* player) { return player->_system.IsAlive(); });
}

void ParticlePlayer::Simulate(float seconds, bool withChildren) {
    for (ParticlePlayer* player : Group()) {
        if (player != this && !withChildren) continue;
        player->Take();
        // Placed first, so that the simulation uses where the object is now and not where it was
        // in the last frame.
        player->_system.Place(player->Host().Transform().Matrix());
        player->_system.Simulate(seconds);
    }
}

void ParticlePlayer::OnLateFrame() {
    // Gravity alone is copied each frame, so a change to it works at once. Other settings changed
    // in code wait for the next Take, for example through Play().
    _system.Settings.Gravity = Gravity;
    _system.Place(Host().Transform().Matrix());
    _system.Step(Unscaled ? Clock::UnscaledDelta() : Clock::Delta());
}

Bounds ParticlePlayer::Bounds() const {
    // With InWorld the particles already hold world positions; the object's matrix would move them
    // a second time.
    const glm::mat4 place = InWorld ? glm::mat4(1) : Host().Transform().Matrix();
    const glm::vec3 origin = Host().Transform().Position();
    // The object's position is always in the box, also when there are no particles.
    engine::Bounds bounds{origin, origin};
    for (const ParticleSystem::Particle& particle : _system.Particles()) {
        const glm::vec3 at = place * glm::vec4(particle.Position, 1);
        bounds.Min = glm::min(bounds.Min, at - _system.SizeOf(particle));
        bounds.Max = glm::max(bounds.Max, at + _system.SizeOf(particle));
    }
    return bounds;
}

// A material in the first slot wins. Otherwise a plain one is made on demand and kept until Take
// drops it.
std::shared_ptr<Material> ParticlePlayer::Look() {
    if (SharedMaterial()) return Materials.front();
    if (!_plain) {
        _plain = std::make_shared<Material>("picture");
        _plain->SetTexture(Material::MainTexture, Picture ? Picture : SoftDot());
        _plain->Set("_Additive", Glows ? 1.f : 0.f);
    }
    return _plain;
}

void ParticlePlayer::Show(DrawList& list) {
    if (OnWidget || _system.Particles().empty()) return;
    list.Add(_system, Host().Transform().Matrix(), Look().get(), SortingOrder());
}

AUTHORED(ParticlePlayer, Renderer, Picture, Glows, PlaysAtOnce, Unscaled, Seed, Duration, Loops, Rate, Bursts,
         Most, Shape, Radius, Angle, Extent, FromSurface, Lifetime, Speed, Size, Rotation, Spin, Tint,
         Gravity, Drag, SizeOverLife, SpeedOverLife, ColorOverLife, Stretch, Sheet, Play, Pause, StopEmitting,
         Clear, InWorld);

}  // namespace engine
