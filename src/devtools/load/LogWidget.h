#pragma once
#include "engine/core/Component.h"

#include <deque>
#include <string>

// The newest lines of a log, on its object's label.
class LogWidget : public engine::Component {
  public:
    int32_t MaxLines = 20;

    void AddLine(const std::string& line);

  private:
    std::deque<std::string> _lines{};
};
