/*
 * Averages the rates of single frames over a window of game time and writes the mean, with the
 * screen's size, on the label. OnStarted finds the label and opens the first window. OnFrame then
 * adds up rates until the window's time has run out, shows the result and opens the next one.
 */
#include "devtools/panel/FPS.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Screen.h"
#include "engine/ui/Label.h"
#include "foundation/config/ClientBaseConfig.h"
#include "foundation/device/PanelDB.h"

#include <fmt/format.h>

AUTHORED(FPS, Component, updateInterval);

void FPS::OnStarted() {
    if (ClientBaseConfig::CheckOption("fps", "off")) return engine::Destroy(Host());
    _label = Host().Get<engine::Label>();
    if (!_label) {
        engine::LogInfo("UtilityFramesPerSecond needs a text component!");
        // ShowRate uses _label without a check, so the component turns itself off here.
        return SetOn(false);
    }
    const auto show = [this] { _label->SetOn(PanelDB::IsLogging()); };
    PanelDB::LoggingRefreshed().Add(this, show);
    show();
    BeginWindow();
}

void FPS::OnFrame() {
    // A frame without game time has no rate.
    if (engine::Clock::Delta() <= 0) return;
    timeleft -= engine::Clock::Delta();
    // Speed and pause factor cancel the scaling of game time: at speed 2, a frame of 0.02 real
    // seconds has a delta of 0.04, and 2 / 0.04 gives 50.
    accum += engine::Clock::Speed() * engine::Clock::Pause() / engine::Clock::Delta();
    ++frames;
    if (timeleft > 0) return;
    ShowRate();
    BeginWindow();
}

void FPS::ShowRate() {
    const glm::vec2 screen = engine::Screen::Size();
    // OnFrame counts a frame before it calls this, so the divisor is at least 1. Frames of 0.01
    // and 0.04 seconds show (100 + 25) / 2 = 62.5.
    _label->SetText(
        fmt::format("{:.0f} x {:.0f}: {:.2f} FPS", screen.x, screen.y, accum / static_cast<float>(frames)));
}

void FPS::BeginWindow() {
    timeleft = updateInterval;
    accum = 0;
    frames = 0;
}
