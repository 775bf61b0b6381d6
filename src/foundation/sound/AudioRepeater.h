#pragma once
#include "engine/core/Component.h"
#include "engine/core/Routine.h"
#include "engine/sound/AudioSource.h"

#include <memory>

// A sound that comes again and again: a dripping cave, a crow.
// No asset uses it yet.
class AudioRepeater : public engine::Component {
  public:
    std::shared_ptr<engine::Sound> AudioClip{};
    float Delay = 0, IntervalMin = 0, IntervalMax = 0;  // seconds
    int Repeat = 0;
    float Volume = 1;

    void OnStarted() override;

  private:
    engine::Routine Play();
};

// With PlayOnAwake, plays the audio source on or below its object `Delay` seconds after the object appears.
// No asset uses it yet.
class AudioSourceExpanded : public engine::Component {
  public:
    bool PlayOnAwake = false;
    float Delay = 0;

    void OnCreated() override;
    void OnFrame() override;

  private:
    void Play();
    engine::Ref<engine::AudioSource> _source{};
    float _delayTimer = 0;
};

// Marks an object whose sounds go through the mixer. Nothing reads the mark.
// No asset uses it yet.
class AudioMixerAssign : public engine::Component {};
