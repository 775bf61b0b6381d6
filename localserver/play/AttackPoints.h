#pragma once
#include "base/Json.h"

#include <cstdint>
#include <string>

struct Profile;

// The points that attacks cost. They come back one after the other, each after `Seconds`.
struct AttackPoints {
    const char* Kind = "";  // the clients' name: "clan", "war" ...
    int Most = 5;
    std::int64_t Seconds = 3600;  // until the next point comes back

    int Left(const Profile& player, std::int64_t now) const;
    // Refuses a player who has too few points.
    void Take(Profile& player, int number, std::int64_t now) const;
    void Refill(Profile& player) const;
    // An entry of "tr", for clients.
    Json Section(const Profile& player, std::int64_t now) const;

  private:
    std::int64_t Missing(const Profile& player, std::int64_t now) const;
};
