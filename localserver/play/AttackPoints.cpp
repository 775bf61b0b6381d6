#include "play/AttackPoints.h"

#include "base/Call.h"
#include "state/Profile.h"

#include <algorithm>
#include <utility>

// Seconds until the player has all points again. Only that moment is stored: the number of points and the
// time of the next one follow from it.
std::int64_t AttackPoints::Missing(const Profile& player, std::int64_t now) const {
    const auto again = player.Notes.Rations.find(Kind);
    const std::int64_t left = again == player.Notes.Rations.end() ? 0 : again->second - now;
    return std::clamp<std::int64_t>(left, 0, Most * Seconds);
}

int AttackPoints::Left(const Profile& player, std::int64_t now) const {
    return Most - int((Missing(player, now) + Seconds - 1) / Seconds);
}

void AttackPoints::Take(Profile& player, int number, std::int64_t now) const {
    if (Left(player, now) < number)
        throw Refusal("RATIONS", "You have no attacks left. Wait for the next one.");
    player.Notes.Rations[Kind] = now + Missing(player, now) + number * Seconds;
    player.HasNews = true;
}

void AttackPoints::Refill(Profile& player) const {
    player.Notes.Rations.erase(Kind);
    player.HasNews = true;
}

Json AttackPoints::Section(const Profile& player, std::int64_t now) const {
    const std::int64_t next = Missing(player, now) % Seconds;
    return {{"m", Most}, {"i", Seconds}, {"p", Left(player, now)}, {"t", next == 0 ? 0 : Seconds - next}};
}
