#include "engine/ui/Signpost.h"

#include "engine/core/Clock.h"
#include "engine/input/Input.h"
#include "engine/ui/Glance.h"

#include <vector>

namespace engine {

namespace {

struct Standing {
    const Signpost* Sign = nullptr;
    double Since = 0;  // in unscaled seconds
};
std::vector<Standing> signs;

// The last press, if it counted where a sign pointed.
struct Followed {
    glm::vec2 Finger{0, 0}, Place{0, 0};
    double Time = 0;
};
std::optional<Followed> followed;

}  // namespace

void Signpost::Stand() { signs.push_back({this, Clock::UnscaledTime()}); }

void Signpost::Leave() {
    std::erase_if(signs, [this](const Standing& one) { return one.Sign == this; });
}

void Signposts::Follow() {
    const glm::vec2 finger = Input::FirstTouch().Position;
    const double now = Clock::UnscaledTime();
    for (const auto& [sign, since] : signs) {
        const auto meant = now - since < Glance::Reaction ? std::nullopt : sign->PlaceMeant(finger);
        if (!meant) continue;
        followed = {finger, *meant, now};
        return Input::CountAt(*meant);
    }
    // The first tap of two moves the sign away, or ends it. The second one is meant for the same thing.
    if (!followed || !Glance::IsSamePlace(finger, followed->Finger)) return followed.reset();
    for (const auto& [sign, since] : signs)
        if (const auto again = sign->PlaceToRepeat()) return Input::CountAt(*again);
    if (now - followed->Time < Glance::SecondThought) Input::CountAt(followed->Place);
}

void Signposts::Clear() {
    signs.clear();
    followed.reset();
}

}  // namespace engine
