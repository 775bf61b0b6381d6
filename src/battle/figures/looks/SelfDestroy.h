#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

// Removes an object when a clip calls DoDestroy.
// No asset uses it yet.
class SelfDestroy : public engine::Component {
  public:
    engine::Ref<engine::Object> RootObject{};  // the object to remove; none: this component's own
    float Delay = 0;                           // seconds; an object of a pool returns at once
    bool PoolObject = false;

    void DoDestroy();
};
