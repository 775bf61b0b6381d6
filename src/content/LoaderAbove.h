#pragma once
#include "engine/core/Clock.h"
#include "engine/core/Upward.h"

#include <string>

// Asked before new content takes the place of the running scene.
class RunningScene : public engine::Upward<RunningScene> {
  public:
    virtual ~RunningScene() = default;
    virtual bool AgreesToNewContent() { return true; }
};

// Records the requests of the content loader that have failed.
class FailedDownloads : public engine::Upward<FailedDownloads> {
  public:
    virtual ~FailedDownloads() = default;
    virtual void AddFailure(const std::string& /*query*/, engine::Clock::Ticks /*start*/,
                            const std::string& /*message*/) {}
};
