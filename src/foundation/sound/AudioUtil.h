#pragma once
#include "engine/core/Object.h"
#include "engine/sound/AudioSource.h"

#include <memory>
#include <string>

class AudioSourceZQ;

// Plays sounds once, and makes audio sources for other sounds. Delays are in seconds of game time.
namespace AudioUtil {

using Clip = std::shared_ptr<engine::Sound>;

engine::AudioSource* PlayClipAt(const Clip& clip, glm::vec3 position, float volume, float delay = 0);
void PlayClip2D(const Clip& clip, float volume, float delay = 0, float pitch = 1);
// In a battle, the sound ends when the board is destroyed.
void PlayClipAtPoint(const Clip& clip, glm::vec3 position, float volume);
engine::AudioSource& MakeAudioSource(engine::Object& object, const std::string& name);
AudioSourceZQ& MakeAudioSourceZQ(engine::Object& object, const std::string& name);

}  // namespace AudioUtil
