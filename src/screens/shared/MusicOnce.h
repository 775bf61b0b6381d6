#pragma once
#include <memory>

namespace engine {
class Sound;
}

// A piece over the looping music, which returns at its end. Without one, nothing changes.
void PlayMusicOnce(const std::shared_ptr<engine::Sound>& piece, float fadeTime);
