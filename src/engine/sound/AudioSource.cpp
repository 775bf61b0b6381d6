/*
 * Starts, updates and ends the sound of a scene object. Play and PlayDelayed put the source in a
 * shared list, and AudioSources::Step goes through that list once per call, passes the current
 * volume, pitch and place to each voice and drops sources that have finished. The voice itself is
 * made when the delay is over. The device is stepped last, after the sources have passed on their
 * values.
 */
#include "engine/sound/AudioSource.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/scene/Camera.h"
#include "engine/sound/SoundDevice.h"

#include <vector>

namespace engine {

AUTHORED(AudioSource, Component, Clip, Group, Volume, Pitch, Blend, Loop, PlayOnAwake, Play, Stop);

namespace {

std::vector<Ref<AudioSource>> playing;

}  // namespace

// Both are defined here because the header only declares Voice, and the unique_ptr needs the whole
// type to delete it.
AudioSource::AudioSource() = default;
AudioSource::~AudioSource() = default;

void AudioSource::OnEnabled() {
    if (PlayOnAwake) Play();
}

void AudioSource::Play() { PlayDelayed(0); }

void AudioSource::PlayDelayed(float gameSeconds) {
    // Stopping first drops the old voice, delay and list entry, so a source is listed once at
    // most.
    Stop();
    if (!Clip || !IsWorking()) return;
    _delay = gameSeconds;
    playing.emplace_back(*this);
    if (_delay <= 0) Step();
}

void AudioSource::Stop() {
    _voice.reset();
    _delay = 0;
    std::erase(playing, this);
}

bool AudioSource::IsPlaying() const { return _delay > 0 || (_voice && _voice->IsPlaying()); }

void AudioSource::Step() {
    const bool begins = !_voice;
    if (begins) {
        // With 0.05 seconds left and frames of 0.02 the delay goes to 0.03, 0.01 and -0.01, and
        // the sound begins in that third step.
        if (_delay > 0) _delay -= Clock::Delta();
        if (_delay > 0 || !Clip) return;
        _voice = std::make_unique<Voice>(Clip, Loop);
    }
    _voice->SetLoops(Loop);
    _voice->Feed();
    _voice->SetGain(Volume * (Group ? Group->Gain() : 1));
    _voice->SetPitch(Pitch);
    const Camera* ear = Blend > 0 ? Camera::Main() : nullptr;
    // The place is in the camera's space and shrinks with Blend: 10 units to the right at Blend
    // 0.5 count as 5. Without a main camera the sound is at the listener.
    _voice->SetPlace(ear ? ear->Host().Transform().ToLocal(Host().Transform().Position()) * Blend
                         : glm::vec3(0));
    // Comes last, so that the first moment already has the right gain, pitch and place.
    if (begins) _voice->Start();
}

void AudioSources::Step() {
    // Walks a copy, since Stop takes sources out of the list during the loop.
    for (const Ref<AudioSource>& source : std::vector(playing)) {
        if (!source) continue;
        source->Step();
        if (!source->IsPlaying()) source->Stop();
    }
    std::erase_if(playing, [](const Ref<AudioSource>& source) { return !source; });
    SoundDevice::Step();
}

}  // namespace engine
