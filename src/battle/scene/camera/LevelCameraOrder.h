#pragma once
#include "foundation/tiles/Coordinate.h"

#include <functional>
#include <glm/vec3.hpp>
#include <optional>

// A camera move of the story, to be made later: to a tile, or to the middle of the player's heroes.
class LevelCameraOrder {
  public:
    LevelCameraOrder() = default;
    explicit LevelCameraOrder(const Coordinate& tile) : _coords(tile) {}

    bool ForcePosition = false;  // moves the camera even a short way

    void MoveCam(std::function<void()> done);

  private:
    std::optional<Coordinate> _coords{};
};
