#pragma once
#include "base/Json.h"

#include <cstdint>
#include <string>

struct Profile;

// Points of a kind that come back by themselves, one after the other: what an attack costs.
struct AttackPoints {
    const char* Kind = "";  // as clients name it: "clan", "war" ...
    int Most = 5;
    std::int64_t Seconds = 3600;  // until the next one

    int Left(const Profile& player, std::int64_t now) const;
    // Refuses when the player has not so many.
    void Take(Profile& player, int number, std::int64_t now) const;
    void Refill(Profile& player) const;
    // As clients read them: an entry of "tr".
    Json Section(const Profile& player, std::int64_t now) const;

  private:
    std::int64_t Missing(const Profile& player, std::int64_t now) const;
};
