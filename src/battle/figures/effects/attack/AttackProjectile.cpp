/*
 * Flies the host straight to a point near its target, then makes the impact, strikes, fades the
 * sound and completes. OnInit prepares the flight, OnFrame moves the host, and on arrival the Hit
 * routine takes over. _flight leads from one to the next: Waits until the first frame, then Flies,
 * then Over. OnCreated stores the authored volume and pitch because the fades change both.
 */
#include "battle/figures/effects/attack/AttackProjectile.h"

#include "battle/figures/effects/MakeEffect.h"
#include "battle/figures/effects/attack/CurveHeight.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Tween.h"
#include "engine/sound/AudioSource.h"

#include <glm/geometric.hpp>
#include <limits>

AUTHORED(AttackProjectile, BaseEffectAttack, ImpactTemplate, projectileParticle, Speed, ImpactDistance,
         DamageDelay, SoundFadeIn, SoundFadeOut);

namespace {

constexpr float ImpactLasts = 5, FadedPitch = 0.5F;

}  // namespace

void AttackProjectile::OnCreated() {
    _sound = Host().Get<engine::AudioSource>();
    if (!_sound) return;
    _volume = _sound->Volume;
    _pitch = _sound->Pitch;
}

void AttackProjectile::OnInit() {
    _targetPos = engine::MoveTowards(AimPoint(), Origin, ImpactDistance);
    Host().Transform().LookAt(_targetPos);
    if (projectileParticle) projectileParticle->SetActive(true);
    // A duration of 0 halts an arc left from an earlier use, since CurveHeight then moves nothing.
    if (auto* curve = Host().GetBelow<CurveHeight>()) curve->Begin(0);
    if (_sound) {
        _sound->Volume = _volume;
        _sound->Pitch = _pitch;
    }
    if (SoundFadeIn > 0) FadeSound(0, _volume, _pitch, SoundFadeIn);
    _flight = Flight::Waits;
}

// Starts the arc only now, since a part of a volley may have waited. The arc lasts as long as the flight.
void AttackProjectile::TakeOff() {
    _flight = Flight::Flies;
    // A way of 10 units at a Speed of 20 gives an arc of 0.5 seconds. Without a speed there is no
    // flight time to divide out.
    if (auto* curve = Host().GetBelow<CurveHeight>(); curve && Speed > 0)
        curve->Begin(glm::distance(Origin, _targetPos) / Speed);
}

void AttackProjectile::OnFrame() {
    if (!IsPlaying() || _flight == Flight::Over) return;
    if (_flight == Flight::Waits) TakeOff();
    engine::Transform& place = Host().Transform();
    // Without a speed the step is as large as a float can be, so the projectile arrives in its
    // first frame.
    const float step = Speed > 0 ? Speed * engine::Clock::Delta() : std::numeric_limits<float>::max();
    const glm::vec3 now = engine::MoveTowards(place.Position(), _targetPos, step);
    place.SetPosition(now);
    if (!engine::IsSame(now, _targetPos)) return;
    // Set before Hit starts: the effect goes on playing during Hit, and later frames must not
    // start it again.
    _flight = Flight::Over;
    engine::StartRoutineFor(*this, Hit());
}

engine::Routine AttackProjectile::Hit() {
    MakeImpact();
    // Parts of MultiProjectile and MultiTargetProjectile get no attack; those effects strike the
    // targets themselves.
    if (Attack) {
        co_await engine::Seconds(DamageDelay);
        engine::RoutineHandle hits = engine::StartRoutineFor(*this, StrikeInTurn());
        co_await hits;
    }
    if (SoundFadeOut > 0) {
        // The visible part goes now, while the host stays until its sound has faded.
        if (projectileParticle) projectileParticle->SetActive(false);
        FadeSound(_sound ? _sound->Volume : 0, 0, FadedPitch, SoundFadeOut);
        co_await engine::Seconds(SoundFadeOut);
    }
    co_await engine::NextFrame();
    Completed();
}

void AttackProjectile::MakeImpact() {
    if (!ImpactTemplate) return;
    engine::Object& impact = MakeEffect(*ImpactTemplate, Host().Transform().Position());
    impact.Transform().SetRotation(Host().Transform().Rotation());
    if (!engine::Pool::IsPooled(impact)) engine::Destroy(impact, ImpactLasts);
}

void AttackProjectile::FadeSound(float from, float to, float pitch, float seconds) {
    if (!_sound) return;
    _sound->Volume = from;
    const auto setVolume = [sound = _sound](float volume) { sound->Volume = volume; };
    const auto setPitch = [sound = _sound](float now) { sound->Pitch = now; };
    engine::Tweens::Value(*_sound, "volume", from, to, seconds, setVolume);
    engine::Tweens::Value(*_sound, "pitch", _sound->Pitch, pitch, seconds, setPitch);
}
