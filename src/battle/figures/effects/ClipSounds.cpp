/*
 * Plays the sound whose index an animation clip asks for; an index beyond the end of SoundClips
 * plays nothing.
 */
#include "battle/figures/effects/ClipSounds.h"

#include "engine/authored/Registry.h"
#include "engine/sound/Sound.h"
#include "foundation/sound/AudioUtil.h"

AUTHORED(ClipSounds, Component, SoundClips, PlaySound0, PlaySound1, PlaySound2, PlaySound3);

void ClipSounds::PlaySound(size_t index) const {
    if (index < SoundClips.size()) AudioUtil::PlayClip2D(SoundClips[index], 1);
}
