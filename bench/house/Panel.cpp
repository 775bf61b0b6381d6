// What the screen around a battle costs while the player thinks.
#include "engine/render/RenderTarget.h"
#include "engine/render/Stage.h"
#include "engine/render/Window.h"
#include "screens/battle/panel/PanelInGame.h"
#include "state/cards/ServerCard.h"
#include "support/MadeBattle.h"
#include "support/Measure.h"

#include <algorithm>
#include <chrono>

namespace {

constexpr int Rounds = 40, Cards = 5;
constexpr const char* Scene = R"(<scene>
    <use template="cards/CardPool"/><use template="cards/face/CardScreenGrabber"/>
    <widget name="Canvas"><Canvas/><use template="gui/screens/GUIRoot"><at path="Screens">
        <use template="screens/battle/panel/PanelInGame"/>
    </at></use></widget>
</scene>)";

// Updating the battle, drawing the screen and reading the target all fall between the two clock
// readings, so the result is the cost of a whole frame and not of the drawing alone.
double SecondsOfAFrame(engine::RenderTarget& target) {
    const auto start = std::chrono::steady_clock::now();
    MadeBattle::Frames(1);
    engine::Stage::Instance().DrawScreen(target);
    target.Read();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

const bench::Measurement AtRest("battle: panel", [] {
    engine::Window::Instance().Open({"bench", {1280, 720}, true});
    {
        // The battle and the render target live in this inner block, so both are destroyed before
        // the window closes below.
        MadeBattle battle;
        engine::Prototype::Enter(engine::Build(engine::ParseNode(Scene, "panel")), nullptr, true);
        battle.Load({});
        PanelInGame::Instance->Show();
        for (int i = 1; i <= Cards; ++i)
            battle.Board->Table.AddCardToHand(std::make_shared<ServerCard>(100 + i, i, -1));
        battle.Hero(1).Select();
        MadeBattle::Pass(3);
        engine::RenderTarget target{1280, 720};
        double with = 1, without = 1;
        // The passes alternate: i = 0 shows the panel, 1 hides it, 2 shows it again. Both sides
        // get equally many samples, and a slow spell of the machine tends to fall on both.
        for (int i = 0; i < bench::Times(Rounds) * 2; ++i) {
            const bool isShown = i % 2 == 0;
            PanelInGame::Instance->ScreenContent->SetActive(isShown);
            // Three frames pass untimed, so the frames right after the switch are not in the
            // sample.
            MadeBattle::Frames(3);
            double& best = isShown ? with : without;
            best = std::min(best, SecondsOfAFrame(target));
        }
        bench::Print("battle: a frame with its panel, in times of the board alone", with / without, 1.05);
    }
    engine::Window::Instance().Close();
});

}  // namespace
