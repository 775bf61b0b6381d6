#pragma once
#include "engine/core/Object.h"
#include "engine/core/Upward.h"

#include <memory>
#include <string>
#include <string_view>

namespace engine {
class Sprite;
}

// Finds effects, pictures and music by name. The content bundles implement it; without them nothing is found.
class EffectSource : public engine::Upward<EffectSource> {
  public:
    virtual ~EffectSource() = default;
    virtual engine::Object* PlayEffect(std::string_view) { return nullptr; }
    virtual engine::Object* AttackEffect(std::string_view) { return nullptr; }
    virtual engine::Object* OngoingEffect(std::string_view) { return nullptr; }
    virtual std::shared_ptr<engine::Sprite> Image(std::string_view) { return nullptr; }
    virtual std::string Music(std::string_view) { return {}; }  // the name of the sound file
};
