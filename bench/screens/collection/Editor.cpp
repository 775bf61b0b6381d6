// The time of the deck editor for a player with all cards, compared with a beginner's.
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/render/Window.h"
#include "gui/lists/ScrollInfinite.h"
#include "screens/collection/Collector.h"
#include "screens/collection/PanelDeckManagerEdit.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "support/Measure.h"

#include <algorithm>
#include <array>
#include <limits>

namespace {

using namespace collector;

constexpr int Rounds = 12;
constexpr const char* Scene =
    R"(<scene><use template="config/All"/><use template="gui/models/ModelDisplayer"/>
    <widget name="Canvas"><Canvas/><use template="gui/screens/GUIRoot"><at path="Screens">
        <widget name="Title"/><use template="screens/collection/PanelDeckManagerEdit"><PanelDeckManagerEdit ScreenTitle="Title"/></use>
    </at></use></widget>
</scene>)";

struct Times {
    // Frame must come first, as the other members copy their starting value from it. Starting at
    // the largest double lets the first measured time replace it.
    double Frame = std::numeric_limits<double>::max(), Open = Frame, Sort = Frame, Add = Frame;
};

// Takes the editor through one visit and keeps the shorter of the old and the new time for each
// step. Expects the deck with ID 1 to be in place, which the caller's use sees to.
void Measure(Times& best, engine::RenderTarget& target) {
    const auto note = [](double& time, const std::function<void()>& work) {
        time = std::min(time, Seconds(work));
    };
    PanelDeckManagerEdit& editor = *PanelDeckManagerEdit::Instance;
    editor.SetDeckID(1);
    note(best.Open, [&] { editor.OnShow(false); });
    // These frames are not timed, so what a step leaves to them does not fall into the next step's
    // time.
    Frames(40);
    note(best.Sort, [&] { editor.ClickSort(); });
    Frames(40);
    // The item is clicked outside the timed part, so Add holds only the click that adds the card.
    editor.CardList2->GetListItem(1)->Click();
    note(best.Add, [&] { editor.ClickAddCard(); });
    Frames(40);
    best.Frame = std::min(best.Frame, SecondsOfAFrame(target));
}

const bench::Measurement Editor("editor", [] {
    engine::StartEngine();
    engine::Window::Instance().Open({"bench", {1280, 720}, true});
    {
        ServerCampaign& player = MakePlayer();
        engine::Prototype::Enter(engine::Build(engine::ParseNode(Scene, "editor")), nullptr, true);
        Frames(2);
        const std::array tables{MakeCards(5000), MakeCards(50)};
        std::array<Times, 2> times;
        engine::RenderTarget target{1280, 720};
        // Gives the player one of the two collections and a new deck 1 with the heroes 1, 2 and 3
        // from MakePlayer, so each visit starts from the same deck.
        const auto use = [&](size_t which) {
            player.Cards = tables[which];
            const auto deck = std::make_shared<ServerDeck>(1);
            deck->HeroIDs = {1, 2, 3};
            deck->UpdateDeckClasses();
            player.Decks.Set(1, deck);
        };
        use(0);
        PanelDeckManagerEdit::Instance->SetDeckID(1);
        PanelDeckManagerEdit::Instance->Show();
        Frames(40);
        for (int round = 0; round < bench::Times(Rounds); ++round)
            for (const size_t which : {0, 1}) {
                use(which);
                Measure(times[which], target);
            }
        // The pointer to a member chooses which time to compare: 3 ms with 5,000 cards and 2 ms
        // with 50 print as 1.5.
        const auto print = [&](const std::string& what, double Times::*time, double goal) {
            bench::Print("editor: " + what + " with 5,000 cards, in times of 50",
                         times[0].*time / times[1].*time, goal);
        };
        print("a frame", &Times::Frame, 1.1);
        print("opening", &Times::Open, 0);
        print("another order", &Times::Sort, 0);
        print("one more copy", &Times::Add, 0);
    }
    engine::ResetEngine();
    engine::Window::Instance().Close();
});

}  // namespace
