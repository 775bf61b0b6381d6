#pragma once
#include "engine/core/Upward.h"

#include <string>

// Receives faults that are to be reported to the server.
class ErrorReports : public engine::Upward<ErrorReports> {
  public:
    virtual ~ErrorReports() = default;
    virtual void Report(const std::string& /*message*/, const std::string& /*trace*/) {}
};
