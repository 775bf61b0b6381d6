#pragma once
#include "engine/core/Component.h"

#include <string>
#include <vector>

class GameHero;
class OutputFolder;
class PortraitGrabber;

// Makes the portraits of all units that want one: copies one unit after the other below this component's
// object, and writes the picture of each portrait camera in the scene to a file.
class PortraitGenerator : public engine::Component {
  public:
    std::string AssetPath{};  // folder of the portraits

    void GeneratePortraits();

  private:
    using Heroes = std::vector<const GameHero*>;
    using Grabbers = std::vector<engine::Ref<PortraitGrabber>>;
    static Heroes LoadHeroes();
    engine::Routine GenerateAll(Heroes heroes, Grabbers grabbers, OutputFolder folder);
    engine::Routine GrabWithAll(std::string hero, Grabbers grabbers, OutputFolder folder);

    engine::RoutineHandle _run{};
};
