#pragma once
#include <string>

// An entry of the battle log.
class LogAction {
  public:
    virtual ~LogAction() = default;
    virtual std::string ToLogString() const = 0;
};
