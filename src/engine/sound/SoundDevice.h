#pragma once
#include "engine/core/Counted.h"

#include <glm/vec3.hpp>
#include <memory>

namespace engine {

class Sound;

// Where sounds are heard. Without a device they are played all the same, unheard, and end when they would.
namespace SoundDevice {

// Before the first sound. Unheard and exact: each frame plays as much as has passed on the clock, a second at
// most.
void UseSilence();
void SetPaused(bool paused);  // the client is in the background
float Loudness();             // of the last frame that was played unheard: 0 to 1

size_t CountSounds();  // in memory, played or not
void Forget(const Sound& sound);
// What is long or loops goes on at another output; a short sound ends with the one that it was played at.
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

    void Start();  // once it is as loud as it shall be
    void SetGain(float gain);
    void SetPitch(float pitch);
    void SetLoops(bool loops);
    // From the listener; stereo sounds have no place.
    void SetPlace(glm::vec3 place);
    bool IsPlaying() const;

    void Feed();  // a long sound's next pieces
    void GoOn();  // at another output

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
