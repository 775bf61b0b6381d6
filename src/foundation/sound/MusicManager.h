#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/core/Routine.h"
#include "engine/sound/AudioMixer.h"
#include "engine/sound/Sound.h"

#include <memory>

class AudioSourceZQ;

struct Music {
    Music() = default;
    Music(std::shared_ptr<engine::Sound> clip, float volume) : AudioClip(std::move(clip)), Volume(volume) {}
    std::shared_ptr<engine::Sound> AudioClip{};
    float Volume = 1;
    bool Loop = true;  // false: plays once, then the last looping music comes back
};

// Plays one piece of music at a time, with a fade to the next, and holds the mixer of all sounds.
class MusicManager : public engine::Component {
  public:
    static engine::Ref<MusicManager> Instance;

    // ---- set in the scene ----
    engine::Ref<AudioSourceZQ> AudioSource1{}, AudioSource2{};
    float DefaultFadeTime = 1;
    std::shared_ptr<engine::AudioMixer> MasterMixer{};
    std::shared_ptr<engine::AudioMixer::Group> AmbienceMixerGroup{}, SoundEffectMixerGroup{};

    Music CurrentLoopMusic{};  // plays again after a piece that plays once

    // Fades the old music out and the new music in. If the new clip is already playing, it goes on at the new
    // volume; after FadeOut it fades in again. A clip that an earlier CrossFade is fading out starts again
    // from its beginning.
    void CrossFade(const Music& music, float time);
    // Fades the old music out, and then starts the new one at full volume. Music that is asked for meanwhile
    // replaces the new one, and the routine ends.
    engine::RoutineHandle FadeAndPlay(const Music& music, float time);
    void PlayAtOnce(const Music& music);
    void FadeOut(float time);
    void Stop();

    bool MixerAmbienceEnabled() const { return _mixerAmbienceEnabled; }
    void SetMixerAmbienceEnabled(bool enabled);  // fades, also while the game is paused
    float MixerAmbienceVolume() const { return _mixerAmbienceVolume; }
    void SetMixerAmbienceVolume(float decibels);  // volume while the ambience is enabled

    // These two route every audio source on and below `root`, switched off or not, to AmbienceMixerGroup and
    // to SoundEffectMixerGroup.
    void AddToAmbienceGroup(const engine::Object& root) const;
    void AddToSoundEffectGroup(const engine::Object& root) const;

    void OnCreated() override;
    void OnFrame() override;

  private:
    bool GoOnWith(const Music& music, float time);
    void Register(const Music& music);
    engine::Routine DoFadeAndPlay(Music music, float time);
    void WriteAmbience(float decibels) const;

    engine::Ref<AudioSourceZQ> _audioMain{}, _audioFade{};
    engine::RoutineHandle _coming{};
    float _currentTimer = 0;  // seconds that are left of a piece that plays once
    float _mixerAmbienceVolume = 0;
    bool _mixerAmbienceEnabled = true;
};
