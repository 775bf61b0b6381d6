/*
 * Computes the volume of one audio source from a fade and two factors. Play, FadeIn, FadeOut and
 * FadeBackIn set the fade's ends and time, OnFrame counts the time down, and Apply writes the
 * product to the source. Changes to either factor go through Apply too, so they take effect during
 * a fade.
 */
#include "foundation/sound/AudioSourceZQ.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"

#include <glm/common.hpp>

AUTHORED(AudioSourceZQ, Component, Stop);

namespace {

constexpr float FrameFade = 0.02F;  // seconds by which a frame advances a fade, however long the frame takes

}  // namespace

void AudioSourceZQ::OnCreated() { Audio = Host().Get<engine::AudioSource>(); }

void AudioSourceZQ::Begin(const std::shared_ptr<engine::Sound>& clip, float clipVolume) {
    _clipVolume = clipVolume;
    Audio->Clip = clip;
    // Sets the volume before the clip starts, so a fade-in does not begin with a moment at the old
    // level.
    Apply();
    Audio->Play();
}

void AudioSourceZQ::Play(const std::shared_ptr<engine::Sound>& clip, float clipVolume) {
    _fadeTime = 0;
    _fadeTo = _realVolume = 1;
    Begin(clip, clipVolume);
}

void AudioSourceZQ::FadeIn(const std::shared_ptr<engine::Sound>& clip, float clipVolume, float duration) {
    Fade(0, 1, duration);
    Begin(clip, clipVolume);
}

void AudioSourceZQ::FadeOut(float duration) {
    Fade(_realVolume, 0, duration);
    // Apply updates _realVolume only while a fade runs. Without this line, a later FadeBackIn
    // would start from the old volume instead of from silence.
    if (duration <= 0) _realVolume = 0;
    Apply();
}

void AudioSourceZQ::FadeBackIn(float duration) {
    Fade(_realVolume, 1, duration);
    Apply();
}

void AudioSourceZQ::Fade(float from, float to, float duration) {
    _fadeFrom = from;
    _fadeTo = to;
    _fadeTime = _fadeDuration = duration;
}

void AudioSourceZQ::Stop() { Audio->Stop(); }

std::shared_ptr<engine::Sound> AudioSourceZQ::clipPlaying() const {
    return isPlaying() ? Audio->Clip : nullptr;
}

void AudioSourceZQ::SetGlobalVolume(float volume) {
    _globalVolume = volume;
    Apply();
}
void AudioSourceZQ::SetClipVolume(float volume) {
    _clipVolume = volume;
    Apply();
}

void AudioSourceZQ::Apply() {
    float level = _fadeTo;
    // The time runs down, so the mix goes from the end value back to the start: fading from 1 to 0
    // with 0.5 of 2 seconds left gives 0.25.
    if (_fadeTime > 0)
        level = _realVolume = glm::mix(_fadeTo, _fadeFrom, glm::clamp(_fadeTime / _fadeDuration, 0.0F, 1.0F));
    if (Audio) Audio->Volume = level * _globalVolume * _clipVolume;
}

void AudioSourceZQ::OnFrame() {
    if (_fadeTime <= 0) return;
    // By this fixed step, a fade of 1 second takes about 50 frames.
    _fadeTime -= FrameFade;
    Apply();
}
