#pragma once
#include "engine/core/Component.h"

#include <string>
#include <vector>

namespace engine {
class ClipPlayer;
class Label;
}  // namespace engine

// Two figures on a board: one walks up, strikes three times and returns; the other is hit, falls and stays
// down until the fight begins again. Only figures that have been built appear.
class GalleryStage : public engine::Component {
  public:
    engine::Ref<engine::Label> HeroName{}, FoeName{};
    engine::Ref<engine::Object> Brazier{};

    void NextHero();
    void NextFoe();

    void OnCreated() override;
    void OnEnabled() override;
    void OnDestroyed() override;

  private:
    struct Actor {
        engine::Ref<engine::Object> Place{};
        engine::Ref<engine::ClipPlayer> Clips{};
        size_t Figure = 0;
    };
    void Next(Actor& actor);
    void Enter(Actor& actor);
    void Restart();
    engine::Routine Fight();
    engine::Routine Walk(float to);

    std::vector<std::string> _figures{};
    Actor _hero{}, _foe{};
    int _madeContent = 0;
};
