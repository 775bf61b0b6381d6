#include "engine/ui/Glance.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Fingertip.h"
#include "engine/ui/LeadsOn.h"

#include <algorithm>
#include <vector>

namespace engine {

AUTHORED(LeadsOn, Component);

namespace {

constexpr double Reaction = 0.3;    // seconds: nobody answers faster to what he sees
constexpr double Rest = 0.5;        // of a finger, before it means what has come under it
constexpr float SamePlace = 0.25f;  // inches between two taps that were meant for one thing
constexpr float AroundFinger = 0.15f;

// What hears a tap, and what it would do.
struct Sight {
    Ref<Object> Heard{};
    size_t Meaning = 0;
    double Deaf = -Rest;  // since when it could not be used, if that has happened
    friend bool operator==(const Sight& a, const Sight& b) {
        return a.Heard == b.Heard && a.Meaning == b.Meaning;
    }
};

struct {
    double Time = -Rest;  // of the last press, or of its end
    glm::vec2 Place{0, 0};
    std::vector<Sight> Seen{};
    Ref<const Object> Cover{};  // has left that place
    double Uncovered = -Rest;
} last;
double startled = -Rest;

template <class Hears>
Object* Hearer(Object* from) {
    for (Object* object = from; object; object = object->Parent())
        for (Hears* hears : object->GetAll<Hears>())
            if (const auto* component = dynamic_cast<const Component*>(hears);
                component && component->IsWorking())
                return object;
    return nullptr;
}

Sight SightAt(Object* hit, glm::vec2 at) {
    Object* heard = Hearer<HearsClick>(hit);
    if (!heard) heard = Hearer<HearsPress>(hit);
    size_t meaning = 0;
    for (const Object* object = hit; object; object = object->Parent())
        for (const auto* part : object->GetAll<MeansSomething>()) meaning = meaning * 31 + part->Meaning(at);
    return {.Heard = Ref<Object>(heard), .Meaning = meaning};
}

bool IsDeaf(const Sight& sight) {
    const Control* control = sight.Heard ? sight.Heard->Get<Control>() : nullptr;
    return !sight.Heard || (control && !control->IsInteractable());
}

double ThereSince(const Sight& sight) {
    double since = -Rest;
    for (const HearsClick* hears : sight.Heard->GetAll<HearsClick>())
        since = std::max(since, hears->There.Since());
    return since;
}

double Age(const Sight& sight, bool isHere) {
    double since = std::max(startled, ThereSince(sight));
    if (isHere && last.Cover && !last.Cover->IsActiveInTree()) since = std::max(since, last.Uncovered);
    return Clock::UnscaledTime() - since;
}

bool IsHere(glm::vec2 at) { return glm::distance(at, last.Place) < SamePlace * Screen::Dpi(); }
bool HasRested() { return Clock::UnscaledTime() - last.Time >= Rest; }

bool HasSeen(const Sight& sight, glm::vec2 at) {
    const bool isHere = IsHere(at);
    if (!isHere || sight.Heard->Get<LeadsOn>()) return Age(sight, isHere) >= Reaction;
    const auto known = std::ranges::find(last.Seen, sight);
    // What has done its work and can be used again would do it once more.
    const bool isKnown = known != last.Seen.end() && (known->Deaf < 0 || ThereSince(sight) <= known->Deaf);
    return isKnown || (HasRested() && Age(sight, true) >= Rest);
}

}  // namespace

void Presence::Begin() {
    const double now = Clock::UnscaledTime();
    if (now != _left) _since = now;
}

void Presence::End(const Object& host) {
    _left = Clock::UnscaledTime();
    Glance::Uncover(host);
}

bool Glance::HasSeen(Object* hit, glm::vec2 at) {
    const Sight sight = SightAt(hit, at);
    return IsDeaf(sight) || engine::HasSeen(sight, at);
}

void Glance::Press(glm::vec2 at) {
    const float way = AroundFinger * Screen::Dpi();
    std::vector<Sight> seen;
    const auto note = [&](const Sight& sight, glm::vec2 point) {
        if (!IsDeaf(sight) && engine::HasSeen(sight, point) && std::ranges::find(seen, sight) == seen.end())
            seen.push_back(sight);
    };
    note(SightAt(Fingertip::Meant(at), at), at);
    for (const float x : {0.f, -way, way})
        for (const float y : {0.f, -way, way}) {
            const glm::vec2 point = at + glm::vec2(x, y);
            note(SightAt(Canvas::HitAny(point), point), point);
        }
    // A finger that taps on and on still knows what comes and goes below it, such as the next line of a talk.
    if (IsHere(at) && !HasRested())
        for (const Sight& known : last.Seen)
            if (known.Heard) note(known, at);
    last = {Clock::UnscaledTime(), at, std::move(seen)};
}

void Glance::Release() { last.Time = Clock::UnscaledTime(); }

void Glance::Uncover(const Object& gone) {
    for (Sight& sight : last.Seen)
        if (gone.IsActiveInTree() && sight.Heard == &gone) sight.Deaf = Clock::UnscaledTime();
    if (gone.IsActiveInTree() || !gone.Rect() ||
        !gone.Rect()->ContainsWorld({last.Place, gone.Transform().Position().z}))
        return;
    last.Cover = gone;
    last.Uncovered = Clock::UnscaledTime();
}

void Glance::Startle() {
    startled = Clock::UnscaledTime();
    last.Seen.clear();
}

void Glance::Forget() {
    last = {};
    startled = -Rest;
}

}  // namespace engine
