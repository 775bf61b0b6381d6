#include "engine/ui/Signpost.h"

#include "engine/core/Clock.h"
#include "engine/input/Input.h"

#include <vector>

namespace engine {

namespace {

constexpr double Reaction = 0.3;  // seconds that a player takes to react to something new, as in Glance

struct Standing {
    const Signpost* Sign = nullptr;
    double Since = 0;  // in unscaled seconds
};
std::vector<Standing> signs;

}  // namespace

void Signpost::Stand() { signs.push_back({this, Clock::UnscaledTime()}); }

void Signpost::Leave() {
    std::erase_if(signs, [this](const Standing& one) { return one.Sign == this; });
}

void Signposts::Follow() {
    const glm::vec2 finger = Input::FirstTouch().Position;
    const double now = Clock::UnscaledTime();
    for (const auto& [sign, since] : signs) {
        const auto meant = now - since < Reaction ? std::nullopt : sign->PlaceMeant(finger);
        if (meant) return Input::CountAt(*meant);
    }
}

void Signposts::Clear() { signs.clear(); }

}  // namespace engine
