#pragma once
#include "engine/core/Upward.h"

#include <string>

// Takes faults that the server may want to know of.
class ErrorReports : public engine::Upward<ErrorReports> {
  public:
    virtual ~ErrorReports() = default;
    virtual void Report(const std::string& /*message*/, const std::string& /*trace*/) {}
};
