/*
 * Reports campaign steps and watched videos to the attribution service, with counters kept in the
 * device preferences. OnStarted opens the service and sets the flag that the event methods test
 * first; a call before that is neither sent nor counted. Both video events share CountVideo, which
 * differs only in the counter and the event name.
 */
#include "net/reporting/AttributionManager.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/data/Preferences.h"
#include "engine/device/Reporting.h"
#include "net/session/VaneNetwork.h"

#include <set>

AUTHORED(AttributionManager, Component, EnableAttribution, AttributionKey);

namespace {

const std::set<int> videoEvents{5, 10, 20, 25, 50};

// The user's ID is part of the key, so players who share a device are counted apart: user 42 has
// "attrib_42_progress".
std::string Key(const char* counter) {
    return "attrib_" + std::to_string(VaneNetwork::GetUserID()) + counter;
}

void Keep(const char* counter, int value) {
    engine::DevicePreferences().SetInt(Key(counter), value);
    engine::DevicePreferences().Save();
}

}  // namespace

engine::Ref<AttributionManager> AttributionManager::Instance;

void AttributionManager::OnCreated() { engine::BecomeInstance(*this); }

void AttributionManager::OnStarted() {
    if (!EnableAttribution) return;
    if (AttributionKey.empty()) return engine::LogWarning("Attribution is switched on and has no key");
    engine::Reporting::Attribution().Initialise(AttributionKey);
    _initialized = true;
}

void AttributionManager::Event_Progress(int32_t progress) {
    // The stored value is the last step reported. After 7, a call with 5 or 7 ends here, while 9
    // is sent and 8 is never made up for.
    if (!_initialized || engine::DevicePreferences().GetInt(Key("_progress")) >= progress) return;
    engine::Reporting::Attribution().Event("level_achieved_" + std::to_string(progress), {});
    Keep("_progress", progress);
}

void AttributionManager::Event_VideoWatchStart() { CountVideo("_vidWatch", "start_rewarded"); }
void AttributionManager::Event_VideoWatchCompleted() { CountVideo("_vidCompl", "complete_rewarded"); }

void AttributionManager::CountVideo(const char* counter, const char* event) {
    if (!_initialized) return;
    const int count = engine::DevicePreferences().GetInt(Key(counter)) + 1;
    if (videoEvents.contains(count))
        engine::Reporting::Attribution().Event(event + std::to_string(count), {});
    // Kept even if no event was sent, or the count would never get from one listed number to the
    // next.
    Keep(counter, count);
}
