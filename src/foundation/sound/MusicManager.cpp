/*
 * Plays music on two sources that swap roles: _audioMain carries the current piece and _audioFade
 * the one that is dying away. New music passes through Register, which remembers looping pieces
 * and times the others, so that OnFrame can return to the last loop when a single piece ends. The
 * second half controls the ambience volume in the mixer and assigns sources to mixer groups.
 */
#include "foundation/sound/MusicManager.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/OneOnly.h"
#include "engine/core/Tween.h"
#include "foundation/sound/AudioSourceZQ.h"

AUTHORED(MusicManager, Component, AudioSource1, AudioSource2, DefaultFadeTime, MasterMixer,
         AmbienceMixerGroup, SoundEffectMixerGroup, Stop);

namespace {

constexpr float Silent = -80;

void Route(const engine::Object& root, const std::shared_ptr<engine::AudioMixer::Group>& group) {
    for (engine::AudioSource* source : root.GetAllBelow<engine::AudioSource>(engine::Parts::All))
        source->Group = group;
}

}  // namespace

engine::Ref<MusicManager> MusicManager::Instance;

void MusicManager::OnCreated() {
    if (!engine::BecomeInstance(*this)) return;
    _audioMain = AudioSource1;
    _audioFade = AudioSource2;
    WriteAmbience(_mixerAmbienceVolume);  // the last scene may have silenced the mixer, which scenes share
}

// ---- music ------------------------------------------------------------------------------------------------

// Lets the music go on if it is playing already. Returns false if it is not.
bool MusicManager::GoOnWith(const Music& music, float time) {
    if (!music.AudioClip || _audioMain->clipPlaying() != music.AudioClip) return false;
    _audioMain->SetClipVolume(music.Volume);
    // The same clip may still be playing silently or on its way out after FadeOut; it is then
    // brought back instead of being started again.
    if (_audioMain->IsFadedOut()) {
        Register(music);
        _audioMain->FadeBackIn(time);
    }
    _audioMain->Audio->Loop = music.Loop;
    return true;
}

void MusicManager::Register(const Music& music) {
    // Cancels a piece that still waits in DoFadeAndPlay, which would otherwise replace this one
    // later.
    _coming.Stop();
    if (music.Loop) CurrentLoopMusic = music;
    // A timer of 0 means that nothing follows. A single piece of 30 seconds sets 30, while a loop
    // needs no successor.
    _currentTimer = music.Loop || !music.AudioClip ? 0 : music.AudioClip->Length();
}

void MusicManager::CrossFade(const Music& music, float time) {
    if (GoOnWith(music, time)) return;
    if (_audioMain->isPlaying()) {
        // The playing source moves to the fading role and the other one becomes free for the new
        // piece, so both sound at once during the change.
        std::swap(_audioMain, _audioFade);
        _audioFade->FadeOut(time);
    }
    Register(music);
    _audioMain->FadeIn(music.AudioClip, music.Volume, time);
    _audioMain->Audio->Loop = music.Loop;
}

engine::RoutineHandle MusicManager::FadeAndPlay(const Music& music, float time) {
    // Must come before GoOnWith, which can return without reaching Register and would leave an
    // earlier waiting piece to start later.
    _coming.Stop();
    if (GoOnWith(music, time)) return {};
    if (_audioMain->isPlaying()) {
        std::swap(_audioMain, _audioFade);
        _audioFade->FadeOut(time);
    }
    // Unlike CrossFade, the new piece waits for the given time and then starts at full fade level.
    // The handle lets later calls cancel it.
    _coming = StartRoutine(DoFadeAndPlay(music, time));
    return _coming;
}

// Takes the music by value, since the routine runs on after the caller's own object may be gone.
engine::Routine MusicManager::DoFadeAndPlay(Music music, float time) {
    co_await engine::Seconds(time);
    // Clears the handle before Register, whose call to _coming.Stop() would otherwise be aimed at
    // this very routine.
    _coming = {};
    Register(music);
    _audioMain->Play(music.AudioClip, music.Volume);
    _audioMain->Audio->Loop = music.Loop;
}

void MusicManager::PlayAtOnce(const Music& music) {
    Register(music);
    _audioMain->Play(music.AudioClip, music.Volume);
    _audioMain->Audio->Loop = music.Loop;
    // An earlier piece may still be fading on the other source.
    _audioFade->Stop();
}

void MusicManager::FadeOut(float time) {
    // Without this, a piece waiting in FadeAndPlay would begin after the music was told to fade
    // out.
    _coming.Stop();
    if (_audioMain->isPlaying()) _audioMain->FadeOut(time);
}

void MusicManager::Stop() {
    _coming.Stop();
    for (AudioSourceZQ* source : {AudioSource1.Get(), AudioSource2.Get()})
        if (source->isPlaying()) source->Stop();
}

void MusicManager::OnFrame() {
    if (_currentTimer <= 0) return;
    // Counts unscaled time, because the music also plays on while game time is slowed or halted.
    _currentTimer -= engine::Clock::UnscaledDelta();
    // Does not return to the loop if another piece is already waiting to start or no loop has been
    // registered.
    if (_currentTimer > 0 || _coming.IsRunning() || !CurrentLoopMusic.AudioClip) return;
    CrossFade(CurrentLoopMusic, DefaultFadeTime);
}

// ---- mixer ------------------------------------------------------------------------------------------------

void MusicManager::WriteAmbience(float decibels) const {
    if (MasterMixer) MasterMixer->SetFloat("VolumeAmbience", decibels);
}

void MusicManager::SetMixerAmbienceVolume(float decibels) {
    _mixerAmbienceVolume = decibels;
    // While the ambience is off, the value is only stored. Setting -10 then leaves the mixer
    // alone, and switching on later moves it from -80 to -10.
    if (_mixerAmbienceEnabled) WriteAmbience(decibels);
}

void MusicManager::SetMixerAmbienceEnabled(bool enabled) {
    if (enabled == _mixerAmbienceEnabled) return;
    _mixerAmbienceEnabled = enabled;
    const float from = enabled ? Silent : _mixerAmbienceVolume, to = enabled ? _mixerAmbienceVolume : Silent;
    // Writes to the mixer directly and leaves _mixerAmbienceVolume untouched, so the wanted level
    // survives being switched off.
    engine::Tweens::Value(*this, "ambience", from, to, 1, [this](float decibels) { WriteAmbience(decibels); },
                          {.Curve = engine::Ease::CubicInOut, .Unscaled = true});
}

// Reaches the sources that exist below the root now, switched off or not; sources added later need
// another call.
void MusicManager::AddToAmbienceGroup(const engine::Object& root) const { Route(root, AmbienceMixerGroup); }
void MusicManager::AddToSoundEffectGroup(const engine::Object& root) const {
    Route(root, SoundEffectMixerGroup);
}
