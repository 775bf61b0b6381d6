/*
 * Hands the music manager a piece that doesn't loop: a positive fade time cross-fades it, any
 * other starts it at once.
 */
#include "screens/shared/MusicOnce.h"

#include "foundation/sound/MusicManager.h"

void PlayMusicOnce(const std::shared_ptr<engine::Sound>& piece, float fadeTime) {
    if (!piece || !MusicManager::Instance) return;
    Music music(piece, 1);
    music.Loop = false;
    if (fadeTime > 0)
        MusicManager::Instance->CrossFade(music, fadeTime);
    else
        MusicManager::Instance->PlayAtOnce(music);
}
