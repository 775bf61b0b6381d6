#pragma once
#include "engine/core/Object.h"
#include "engine/data/Json.h"
#include "foundation/tiles/Coordinate.h"

#include <optional>

// Who says something in a story: a unit of the board, or a place that may have a name and a portrait.
class Speaker {
  public:
    void Read(const engine::Json& element);
    engine::Object* Find() const;  // where the words come from; none for a speaker who is not on the board
    void Introduce() const;        // shows name and portrait on the screen around the battle

  private:
    int32_t _heroID = -1;
    std::optional<Coordinate> _pos{};
    engine::Json _details{};  // name, class and portrait of a speaker who is no unit of this battle
};
