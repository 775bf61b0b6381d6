#pragma once
#include "engine/core/Component.h"

#include <string>
#include <vector>

// Shows on its object's label what a tool has logged last.
class LastLogLine : public engine::Component {
  public:
    std::vector<std::string> Beginnings{};  // shows only lines that begin with one of these

    void OnCreated() override;
    void OnDestroyed() override;

  private:
    int _listener = 0;
};
