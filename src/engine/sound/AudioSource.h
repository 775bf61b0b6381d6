#pragma once
#include "engine/core/Component.h"
#include "engine/sound/AudioMixer.h"
#include "engine/sound/Sound.h"

#include <memory>

namespace engine {

class Voice;

// Plays a sound from its object. Switched off it is silent. Sounds run in real time, whatever the game's
// speed; only their delays are game time, like the movements that they belong to.
class AudioSource : public Component {
  public:
    std::shared_ptr<Sound> Clip{};
    std::shared_ptr<AudioMixer::Group> Group{};  // none: only the source's own volume counts
    float Volume = 1, Pitch = 1;
    float Blend = 0;  // 0: equally loud everywhere; 1: heard from the object's place
    bool Loop = false;
    bool PlayOnAwake = false;

    AudioSource();
    ~AudioSource() override;
    void Play();  // from the beginning
    void PlayDelayed(float gameSeconds);
    void Stop();
    bool IsPlaying() const;  // also at volume 0, and during the delay of PlayDelayed

    void OnEnabled() override;
    void OnDisabled() override { Stop(); }
    void Step();

  private:
    std::unique_ptr<Voice> _voice;
    float _delay = 0;
};

namespace AudioSources {
void Step();
}

}  // namespace engine
