#pragma once

// A widget that acts some time after a tap. Once the player leaves its screen, it must not act any more.
struct DelayedTap {
    virtual void DropTap() = 0;

  protected:
    ~DelayedTap() = default;
};
