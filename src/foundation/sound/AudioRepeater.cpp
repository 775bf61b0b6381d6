/*
 * Plays sounds on a schedule. AudioRepeater runs a routine that waits, plays and pauses at random
 * lengths, while AudioSourceExpanded counts a delay down frame by frame and then starts an
 * existing source once.
 */
#include "foundation/sound/AudioRepeater.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/data/Random.h"
#include "engine/scene/Camera.h"
#include "foundation/sound/AudioUtil.h"

AUTHORED(AudioRepeater, Component, AudioClip, Delay, IntervalMin, IntervalMax, Repeat, Volume);
AUTHORED(AudioSourceExpanded, Component, PlayOnAwake, Delay);
AUTHORED(AudioMixerAssign, Component);

void AudioRepeater::OnStarted() { StartRoutine(Play()); }

engine::Routine AudioRepeater::Play() {
    co_await engine::Seconds(Delay);
    for (int i = 0; i < Repeat; ++i) {
        // Looked up for each repeat, so that every sound starts where the camera is at that
        // moment.
        const engine::Camera* ear = engine::Camera::Main();
        AudioUtil::PlayClipAtPoint(AudioClip, ear ? ear->Host().Transform().Position() : glm::vec3(0),
                                   Volume);
        const float pause = engine::Random::Float(IntervalMin, IntervalMax);
        co_await engine::Seconds(pause);
    }
}

void AudioSourceExpanded::OnCreated() {
    if (!PlayOnAwake) return;
    _delayTimer = Delay;
    // Without a delay the timer never gets above 0 and OnFrame does nothing, so the start is
    // scheduled here instead.
    if (Delay <= 0) CallLater(0, &AudioSourceExpanded::Play);
}

void AudioSourceExpanded::OnFrame() {
    if (_delayTimer <= 0) return;
    _delayTimer -= engine::Clock::Delta();
    if (_delayTimer <= 0) Play();
}

void AudioSourceExpanded::Play() {
    if (!_source) _source = Host().GetBelow<engine::AudioSource>();
    if (_source) _source->Play();
}
