#pragma once
#include "engine/core/Counted.h"

#include <glm/vec3.hpp>
#include <memory>

namespace engine {

class Sound;

// Plays sounds. Without an output they are played unheard, and take as long as with one.
namespace SoundDevice {

// Call it before the first sound. All sounds are then played unheard: each frame plays as much as has passed
// on the clock, a second at most.
void UseSilence();
void SetPaused(bool paused);  // the client is in the background
float Loudness();             // of what the last frame played without an output, 0 to 1

size_t CountSounds();  // number of sounds in memory, played or not
void Forget(const Sound& sound);
// Moves all sounds to another output. Long and looping ones go on there, short ones end.
void Reopen();
void Step();  // once a frame

}  // namespace SoundDevice

// One sound that is being played.
class Voice : public Counted<Voice> {
  public:
    Voice(std::shared_ptr<Sound> sound, bool loops);
    ~Voice();
    Voice(const Voice&) = delete;
    Voice& operator=(const Voice&) = delete;

    void Start();  // after SetGain, so that it begins at its own volume
    void SetGain(float gain);
    void SetPitch(float pitch);
    void SetLoops(bool loops);
    // The place relative to the listener; stereo sounds have none.
    void SetPlace(glm::vec3 place);
    bool IsPlaying() const;

    void Feed();  // decodes the next pieces of a long sound
    void GoOn();  // continues a long or looping sound at another output

  private:
    struct Pieces;
    void Open();
    void Fill(unsigned buffer);

    std::shared_ptr<Sound> _sound;
    std::unique_ptr<Pieces> _pieces;  // of a long sound
    unsigned _source = 0;
    bool _loops = false;
};

}  // namespace engine
