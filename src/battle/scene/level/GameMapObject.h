#pragma once
#include "engine/core/Component.h"

namespace engine {
class Json;
}

// A fire, a zone or another thing that the server puts on the board, changes and takes away.
class GameMapObject : public engine::Component {
  public:
    virtual void Init(const engine::Json& data, bool instant);  // `data`: the tile as [x, y]
    virtual void Refresh(const engine::Json& /*data*/) {}
    virtual void Remove();
};
