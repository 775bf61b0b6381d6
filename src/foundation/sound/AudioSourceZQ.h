#pragma once
#include "engine/core/Component.h"
#include "engine/sound/AudioSource.h"

#include <memory>

// Fades the clip of an audio source in and out. The source's volume is the product of the fade, the clip's
// volume and the global volume.
class AudioSourceZQ : public engine::Component {
  public:
    engine::Ref<engine::AudioSource> Audio{};  // on the same object

    void Play(const std::shared_ptr<engine::Sound>& clip, float clipVolume);
    void FadeIn(const std::shared_ptr<engine::Sound>& clip, float clipVolume, float duration);
    void FadeOut(float duration);                     // the clip goes on silently
    bool IsFadedOut() const { return _fadeTo <= 0; }  // true from the start of a fade-out
    void FadeBackIn(float duration);                  // starts at the current volume
    void Stop();
    bool isPlaying() const { return Audio && Audio->IsPlaying(); }
    std::shared_ptr<engine::Sound> clipPlaying() const;

    float GlobalVolume() const { return _globalVolume; }
    void SetGlobalVolume(float volume);
    float ClipVolume() const { return _clipVolume; }
    void SetClipVolume(float volume);

    void OnCreated() override;
    void OnFrame() override;

  private:
    void Begin(const std::shared_ptr<engine::Sound>& clip, float clipVolume);
    void Fade(float from, float to, float duration);
    void Apply();

    float _globalVolume = 1, _clipVolume = 1;
    float _fadeTime = 0, _fadeDuration = 0, _fadeFrom = 1, _fadeTo = 1, _realVolume = 1;
};
