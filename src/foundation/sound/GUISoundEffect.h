#pragma once
#include "engine/data/EnumNames.h"
#include "engine/sound/Sound.h"

#include <memory>

// The sound of a widget.
struct GUIBaseSoundEffect {
    std::shared_ptr<engine::Sound> SoundClip{};
    float Volume = 1;
};
struct GUISoundEffect : GUIBaseSoundEffect {
    enum class DefaultSound { None, ButtonClick, SliderHandleClick };
    DefaultSound UseDefault = DefaultSound::None;  // if SoundClip is not set; only ButtonClick has a sound
};
ENUM_NAMES(GUISoundEffect::DefaultSound, None, ButtonClick, SliderHandleClick)
