#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "foundation/tiles/Coordinate.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Json;
class JsonWriter;
}  // namespace engine

// An obstacle: no unit can stand on its tiles, and it may block the line of sight.
class GameObstacle : public engine::Component {
  public:
    // ---- set on each model ----
    std::string Name{};
    glm::vec2 Size{1, 1};   // in tiles; the battle's record replaces it
    bool BlockLOS = false;  // the battle's record replaces this too
    engine::Ref<engine::Object> RotateObject{};

    bool Invert = false;                  // turned by 90 degrees
    Coordinate Pos{};                     // the covered tile with the lowest numbers
    std::vector<Coordinate> Positions{};  // all covered tiles

    // Reads a record such as "3,4|rock|2,1|1|0|90". Returns false for a damaged record: leave out its
    // obstacle.
    bool Init(const engine::Json& record);
    void AdjustPosition();  // call this once the obstacle stands on its tile
    // Whether it stands between the eye and one of the places.
    bool HidesAny(const std::vector<glm::vec3>& places, glm::vec3 eye) const;
    void SeeThrough(bool on);                                  // called in each frame: fades out or in
    static std::string_view ModelOf(std::string_view record);  // the model's name, such as "rock"

    void ToJSON(engine::JsonWriter& into) const;  // for the upload of models

  private:
    float _opacity = 1;
};
