#include "engine/app/Census.h"

#include "engine/core/Scheduler.h"
#include "engine/core/Tween.h"
#include "engine/core/World.h"
#include "engine/render/Model.h"
#include "engine/render/Texture.h"
#include "engine/sound/SoundDevice.h"

#include <fmt/format.h>

namespace engine {

Census Census::Take() {
    const World& world = World::Instance();
    return {.Objects = world.CountObjects(),
            .Routines = Scheduler::Instance().Count(),
            .DelayedCalls = world.CountCalls(),
            .Tweens = Tweens::Count(),
            .Voices = Voice::Living(),
            .Sounds = SoundDevice::CountSounds(),
            .Models = Model::Living(),
            .Textures = Texture::Living()};
}

std::string Census::Print() const {
    return fmt::format(
        "objects {}, routines {}, delayed calls {}, tweens {}, voices {}, sounds {}, models {}, textures {}",
        Objects, Routines, DelayedCalls, Tweens, Voices, Sounds, Models, Textures);
}

}  // namespace engine
