/*
 * Hides the listed objects for one drawn frame, saves the window as a PNG and shows them again.
 * The work is a routine spread over frames, so _disabled remembers between its steps what must
 * come back.
 */
#include "devtools/panel/ScreenGrabber.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/data/Files.h"
#include "engine/input/Input.h"
#include "engine/render/Window.h"

#include <fmt/chrono.h>

#include <utility>

AUTHORED(ScreenGrabber, Component, DisableForScreenShot);

namespace {

// "20261224183000" and four digits of the second's fraction.
std::string LocalTime() {
    using engine::Clock::TicksPerSecond;
    const engine::Clock::Ticks now = engine::Clock::LocalNow();
    const std::time_t seconds = (now - engine::Clock::UnixEpoch) / TicksPerSecond;
    // The ticks already count local time, so gmtime splits them without a second zone shift. At
    // ten million ticks a second, a remainder of 1234567 gives 1234.
    return fmt::format("{:%Y%m%d%H%M%S}{:04}", fmt::gmtime(seconds), now % TicksPerSecond / 1000);
}

}  // namespace

void ScreenGrabber::OnFrame() {
    ShowAgain();  // brings the widgets back if the last picture was never finished
    if (!engine::Input::WentDown(engine::Key::F9)) return;
    engine::LogInfo("PRESSED F9");
    StartRoutine(Grab());
}

engine::Routine ScreenGrabber::Grab() {
    co_await engine::NextFrame();
    // Notes only active objects, so those that were hidden before stay hidden afterwards.
    for (const auto& object : DisableForScreenShot)
        if (object && object->IsActive()) _disabled.push_back(object);
    for (const auto& object : _disabled) object->SetActive(false);
    // The picture must wait until a frame without the objects has been drawn.
    co_await engine::FrameDrawn();
    const engine::Folder& folder = engine::DataFolder();
    // Without a folder there is no picture, but the objects still come back.
    if (folder.Create())
        engine::Window::Instance().SavePng(folder.Path() / ("DM_Screen_" + LocalTime() + ".png"));
    ShowAgain();
}

void ScreenGrabber::ShowAgain() {
    // The exchange empties the list first, so a repeated call does nothing.
    for (const auto& object : std::exchange(_disabled, {}))
        if (object) object->SetActive(true);
}
