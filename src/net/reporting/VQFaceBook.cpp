/*
 * Passes events to the social network service and notes them on the "FB" panel. The component
 * activates the service when it is created and after each pause. The static methods need no
 * instance: they ask the service itself whether it is initialised, and an event that comes too
 * early is dropped, not queued.
 */
#include "net/reporting/VQFaceBook.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/device/Reporting.h"
#include "foundation/device/PanelDB.h"

#include <fmt/format.h>

AUTHORED(VQFaceBook, Component, AppID);

engine::Ref<VQFaceBook> VQFaceBook::Instance;

void VQFaceBook::OnCreated() {
    if (engine::BecomeInstance(*this)) Activate("");
}
void VQFaceBook::OnPaused(bool paused) {
    if (!paused) Activate(" after a pause");
}

void VQFaceBook::Activate(const char* when) const {
    if (AppID.empty()) return;
    engine::SocialNetworkService& social = engine::Reporting::Social();
    // Chosen before Initialise is called, so that the panel tells the state found here. The same
    // call serves the first start and the return from a pause.
    const char* what = social.IsInitialised() ? "Activate app" : "Initialise, then activate app";
    PanelDB::AddLine("FB", std::string(what) + when);
    social.Initialise(AppID);
}

void VQFaceBook::LogEvents(const engine::Json& names) {
    if (!engine::Reporting::Social().IsInitialised()) return;
    for (const engine::Json& name : names.Elements()) {
        // This one name is translated and gets two fixed values; the others are passed on as they
        // came.
        if (name.View() == "completedTutorial")
            engine::Reporting::Social().Event("tutorial_completion", {{"content_id", "1"}, {"success", "1"}});
        else
            engine::Reporting::Social().Event(name.TextOr(""), {});
    }
}

void VQFaceBook::LogEvents2(const engine::Json& events) {
    engine::SocialNetworkService& social = engine::Reporting::Social();
    if (!social.IsInitialised()) return;
    for (const engine::Json& event : events.Elements()) {
        // For example, {"ev": "buy", "ps": [{"n": "id", "v": "7"}]} becomes the event "buy" with
        // id = 7. If a key occurs twice, its last value counts.
        engine::ReportingService::Values values;
        for (const engine::Json& value : event["ps"].Elements())
            values[value["n"].TextOr("")] = value["v"].TextOr("");
        social.Event(event["ev"].TextOr(""), values);
        PanelDB::AddLine("FB", "Event: " + event.ToCompact());
        PanelDB::AddLine(
            "FB", fmt::format("Init={:d}{:d} Log Event: {}{}", social.IsInitialised(), social.IsSignedIn(),
                              event["ev"].View(), values.empty() ? "" : " :: " + event["ps"].ToCompact()));
    }
}

void VQFaceBook::LogEvent(const std::string& name) {
    const bool isInitialised = engine::Reporting::Social().IsInitialised();
    // Written before the check, so the panel also shows a dropped event, with Init=0.
    PanelDB::AddLine("FB", fmt::format("Log Event: {} Init={}", name, int(isInitialised)));
    if (isInitialised) engine::Reporting::Social().Event(name, {});
}
