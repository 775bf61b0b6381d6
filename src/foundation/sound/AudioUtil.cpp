/*
 * Plays one-off sounds on temporary objects that remove themselves, and builds lasting sources as
 * children of a given object. The three play functions share PlayOnce, which creates the object,
 * starts the source and leaves the cleaning up to the EndAfter routine. New sources join the sound
 * effect group if a music manager exists at that time.
 */
#include "foundation/sound/AudioUtil.h"

#include "engine/core/Log.h"
#include "foundation/scene/BattleAbove.h"
#include "foundation/sound/AudioSourceZQ.h"
#include "foundation/sound/MusicManager.h"

#include <algorithm>

namespace {

// The sound itself plays in real time: it goes on while the game is paused.
engine::Routine EndAfter(engine::Ref<engine::Object> played, double delay, double length) {
    co_await engine::Seconds(delay);
    co_await engine::RealSeconds(length);
    // Something else may have destroyed the object during the waits, so the reference is tested
    // first.
    if (played) engine::Destroy(*played);
}

engine::AudioSource* PlayOnce(const AudioUtil::Clip& clip, glm::vec3 position, float volume, float delay,
                              float pitch) {
    if (!clip) {
        engine::LogWarning("NO AUDIO CLIP SET");
        return nullptr;
    }
    engine::Object& object = engine::Object::Create("TempAudio");
    object.Transform().SetPosition(position);
    auto& source = object.Add<engine::AudioSource>();
    source.Clip = clip;
    source.Volume = volume;
    source.Pitch = pitch;
    if (MusicManager::Instance) source.Group = MusicManager::Instance->SoundEffectMixerGroup;
    source.PlayDelayed(delay);
    // Pitch changes how long a clip lasts: 2 seconds at pitch 0.5 take 4, plus 0.1 as a margin.
    // The lower limit of 0.01 prevents a division by zero or a negative length.
    engine::StartRoutineFor(object, EndAfter(object, delay, clip->Length() / std::max(pitch, 0.01F) + 0.1));
    return &source;
}

}  // namespace

engine::AudioSource* AudioUtil::PlayClipAt(const Clip& clip, glm::vec3 position, float volume, float delay) {
    return PlayOnce(clip, position, volume, delay, 1);
}

void AudioUtil::PlayClip2D(const Clip& clip, float volume, float delay, float pitch) {
    PlayOnce(clip, {0, 0, 0}, volume, delay, pitch);
}

void AudioUtil::PlayClipAtPoint(const Clip& clip, glm::vec3 position, float volume) {
    // Leaves quietly, without the warning that PlayOnce logs, and ensures that the source used
    // below is not null.
    if (!clip) return;
    engine::AudioSource* source = PlayOnce(clip, position, volume, 0, 1);
    engine::Object* board = BattleAbove::Instance().SoundPlace();
    // The sound is attached only to a board that is active in the tree; otherwise it stays on its
    // own and ends through EndAfter.
    if (board && board->IsActiveInTree()) source->Host().SetParent(board);
}

engine::AudioSource& AudioUtil::MakeAudioSource(engine::Object& object, const std::string& name) {
    engine::Object& child = engine::Object::Create("Audio_" + name, &object);
    auto& source = child.Add<engine::AudioSource>();
    if (MusicManager::Instance) source.Group = MusicManager::Instance->SoundEffectMixerGroup;
    return source;
}

AudioSourceZQ& AudioUtil::MakeAudioSourceZQ(engine::Object& object, const std::string& name) {
    // Adds the fader to the object that already carries the source, because AudioSourceZQ looks
    // for its source on its own host.
    return MakeAudioSource(object, name).Host().Add<AudioSourceZQ>();
}
