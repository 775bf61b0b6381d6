// The time of the inventory for a player with all cards, compared with a beginner's.
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/render/Window.h"
#include "gui/lists/ScrollInfinite.h"
#include "screens/collection/Collector.h"
#include "screens/collection/PanelInventory.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "support/Measure.h"

#include <algorithm>
#include <array>
#include <limits>

namespace {

using namespace collector;

constexpr int Rounds = 30;
constexpr const char* Scene =
    R"(<scene><use template="config/All"/><use template="cards/CardPool"/>
    <widget name="Canvas"><Canvas/><use template="gui/screens/GUIRoot"><at path="Screens">
        <use template="screens/collection/PanelInventory"/></at></use></widget>
</scene>)";

struct Times {
    // Frame is declared first because Open starts as a copy of it; the first measured time then
    // replaces the largest double.
    double Frame = std::numeric_limits<double>::max(), Open = Frame;
};

const bench::Measurement Inventory("inventory", [] {
    engine::StartEngine();
    engine::Window::Instance().Open({"bench", {1280, 720}, true});
    {
        ServerCampaign& player = MakePlayer();
        engine::Prototype::Enter(engine::Build(engine::ParseNode(Scene, "inventory")), nullptr, true);
        Frames(2);
        const std::array tables{MakeCards(5000), MakeCards(50)};
        std::array<Times, 2> times;
        engine::RenderTarget target{1280, 720};
        // The panel is shown once with the large collection before any timing, so the first round
        // does not include the first Show.
        player.Cards = tables[0];
        PanelInventory& inventory = *PanelInventory::Instance;
        inventory.Show();
        Frames(40);
        for (int round = 0; round < bench::Times(Rounds); ++round)
            for (const size_t which : {0, 1}) {
                // The cards are exchanged while the panel stays open, and the call to
                // ShowCardsAbility is then timed as the opening.
                player.Cards = tables[which];
                times[which].Open =
                    std::min(times[which].Open, Seconds([&] { inventory.ShowCardsAbility(); }));
                // Forty steps of 0.02 seconds pass before the frame is timed, which keeps the
                // frames right after the opening out of the frame's time.
                Frames(40);
                times[which].Frame = std::min(times[which].Frame, SecondsOfAFrame(target));
            }
        bench::Print("inventory: a frame with 5,000 cards, in times of 50", times[0].Frame / times[1].Frame,
                     1.1);
        bench::Print("inventory: opening with 5,000 cards, in times of 50", times[0].Open / times[1].Open, 0);
    }
    // The render target ended with the block above, while the engine and the window still stood.
    engine::ResetEngine();
    engine::Window::Instance().Close();
});

}  // namespace
