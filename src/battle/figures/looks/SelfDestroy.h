#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

// For clips that end what they belong to.
class SelfDestroy : public engine::Component {
  public:
    engine::Ref<engine::Object> RootObject{};  // what goes; none: its own object
    float Delay = 0;                           // seconds; what goes back to a pool does so at once
    bool PoolObject = false;

    void DoDestroy();
};
