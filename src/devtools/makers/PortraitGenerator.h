#pragma once
#include "engine/core/Component.h"

#include <string>
#include <vector>

class GameHero;
class OutputFolder;
class PortraitGrabber;

// Puts each unit that wants a portrait below its object, one after the other, and writes what every portrait
// camera of the scene sees of it.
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
