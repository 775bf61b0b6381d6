#pragma once
#include "engine/core/Component.h"

#include <memory>
#include <vector>

namespace engine {
class Sound;
}

// The sounds of an animated template, whose animation clips call PlaySound0 to PlaySound3.
class ClipSounds : public engine::Component {
  public:
    std::vector<std::shared_ptr<engine::Sound>> SoundClips{};

    // ---- what clips call ----
    void PlaySound0() { PlaySound(0); }
    void PlaySound1() { PlaySound(1); }
    void PlaySound2() { PlaySound(2); }
    void PlaySound3() { PlaySound(3); }

  private:
    void PlaySound(size_t index) const;
};
