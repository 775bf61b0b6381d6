#pragma once
#include <memory>

namespace engine {
class Sound;
}

// Plays a piece once, then the looping music returns. Without a piece nothing changes.
void PlayMusicOnce(const std::shared_ptr<engine::Sound>& piece, float fadeTime);
