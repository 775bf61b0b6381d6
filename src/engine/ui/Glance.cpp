/*
 * Holds back taps that come too soon after the widget under them appeared or changed its effect. A
 * point is reduced to a Sight, and HasSeen compares the age of that Sight with a wait. The ages
 * come from the widget's own components and from the places kept in last, which Tap fills and
 * LookAround brings up to date for Step and HasSeen. All times are unscaled seconds.
 */
#include "engine/ui/Glance.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Screen.h"
#include "engine/ui/Control.h"
#include "engine/ui/Fingertip.h"
#include "engine/ui/LeadsOn.h"

#include <algorithm>
#include <vector>

namespace engine {

AUTHORED(LeadsOn, ClickEvents);

namespace {

using Glance::Reaction, Glance::SecondThought;

constexpr double Blink = 0.1;        // seconds between two looks at what lies around the last tap
constexpr float SamePlace = 0.125f;  // inches: taps no farther apart are meant for the same thing
// Even at a clock time of 0 this is 1 second ago, so both waits are already over.
constexpr double Always = -SecondThought;

// The widget that would get a tap, and the effect of the tap.
struct Sight {
    Ref<Object> Heard{};
    size_t Meaning = 0;
    bool OnlyLeadsOn = false;
    friend bool operator==(const Sight&, const Sight&) = default;
};

struct Spot {
    glm::vec2 At{0, 0};
    Sight Shows{};
    double Since = Always;
};

struct {
    double Time = Always, Looked = Always;
    std::vector<Spot> Around{};  // the place of the last tap, then eight places around it
} last;
double startled = Always;

// Components that aren't working are passed over, so a tap can go on to an object further up.
template <class Hears>
Object* Hearer(Object* from) {
    for (Object* object = from; object; object = object->Parent())
        for (Hears* hears : object->GetAll<Hears>())
            if (const auto* component = dynamic_cast<const Component*>(hears);
                component && component->IsWorking())
                return object;
    return nullptr;
}

// A click hearer far up wins over a press hearer close to the hit object. The factor 31 makes the
// order of the parts count: effects 1 and 2 give 33, 2 and 1 give 63.
Sight SightAt(Object* hit, glm::vec2 at) {
    Object* heard = Hearer<HearsClick>(hit);
    if (!heard) heard = Hearer<HearsPress>(hit);
    Sight sight{.Heard = Ref<Object>(heard), .OnlyLeadsOn = heard && heard->Get<LeadsOn>()};
    for (const Object* object = hit; object; object = object->Parent())
        for (const auto* part : object->GetAll<MeansSomething>()) {
            sight.Meaning = sight.Meaning * 31 + part->Meaning(at);
            sight.OnlyLeadsOn |= part->OnlyLeadsOn();
        }
    return sight;
}

bool IsDeaf(const Sight& sight) {
    const Control* control = sight.Heard ? sight.Heard->Get<Control>() : nullptr;
    return !sight.Heard || (control && !control->IsInteractable());
}

bool IsHere(glm::vec2 at) { return !last.Around.empty() && Glance::IsSamePlace(at, last.Around.front().At); }

void LookAround() {
    const double now = Clock::UnscaledTime();
    // A change lies somewhere between two looks and is dated to the earlier one, so the wait may
    // end slightly early but not late.
    for (Spot& spot : last.Around)
        if (const Sight shown = SightAt(Fingertip::Meant(spot.At), spot.At); shown != spot.Shows)
            spot = {spot.At, shown, last.Looked};
    last.Looked = now;
}

// The time since which this widget has been at this point, with the same effect.
double Since(const Sight& sight, glm::vec2 at) {
    double since = startled;
    for (const HearsClick* hears : sight.Heard->GetAll<HearsClick>())
        since = std::max(since, hears->There.Since());
    if (!IsHere(at)) return since;
    const Spot* nearest = nullptr;
    for (const Spot& spot : last.Around)
        if (spot.Shows == sight && (!nearest || glm::distance(at, spot.At) < glm::distance(at, nearest->At)))
            nearest = &spot;
    return nearest ? std::max(since, nearest->Since) : since;
}

}  // namespace

void Presence::Begin() {
    const double now = Clock::UnscaledTime();
    if (now != _left) _since = now;
}

void Presence::End() { _left = Clock::UnscaledTime(); }

bool Glance::IsSamePlace(glm::vec2 at, glm::vec2 other) {
    // At 160 dots per inch this is 20 pixels.
    return glm::distance(at, other) < SamePlace * Screen::Dpi();
}

bool Glance::HasSeen(Object* hit, glm::vec2 at) {
    const Sight sight = SightAt(hit, at);
    // Nothing usable would hear this tap, so there is no wait. Since also needs Heard to be set.
    if (IsDeaf(sight)) return true;
    LookAround();
    const double since = Since(sight, at);
    const bool wasThere = since <= last.Time - Reaction;  // the player had seen it before the last tap
    // After a tap at 10.0, a button that came there at 10.1 waits until 11.1. One that had been
    // there since 9.5 needs only 0.3 seconds.
    const double wait = IsHere(at) && !wasThere && !sight.OnlyLeadsOn ? SecondThought : Reaction;
    return Clock::UnscaledTime() - since >= wait;
}

void Glance::Tap(glm::vec2 at) {
    const float way = SamePlace * Screen::Dpi();
    std::vector<Spot> around;
    for (const float x : {0.f, -way, way})
        for (const float y : {0.f, -way, way}) {
            const glm::vec2 point = at + glm::vec2(x, y);
            const Sight sight = SightAt(Fingertip::Meant(point), point);
            // Since still reads the old spots here, so ages carry over from tap to tap. That is
            // why last is replaced only after the loop.
            around.push_back({point, sight, sight.Heard ? Since(sight, point) : Always});
        }
    const double now = Clock::UnscaledTime();
    last = {now, now, std::move(around)};
}

void Glance::Step() {
    if (Clock::UnscaledTime() - last.Looked >= Blink) LookAround();
}

void Glance::Startle() { startled = Clock::UnscaledTime(); }

// The time set by Startle stays in force here, unlike in Forget.
void Glance::FollowDrag() { last = {}; }

void Glance::Forget() {
    last = {};
    startled = Always;
}

}  // namespace engine
