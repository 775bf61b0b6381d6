// The deck editor of a player who has everything, beside that of a beginner.
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/World.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/Stage.h"
#include "engine/render/Window.h"
#include "gui/lists/ScrollInfinite.h"
#include "screens/collection/PanelDeckManagerEdit.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/decks/ServerDeck.h"
#include "state/heroes/ServerHero.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"
#include "support/Measure.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <limits>

namespace {

constexpr int Rounds = 12, FramesOfARound = 10;
constexpr const char* Scene =
    R"(<scene><use template="config/All"/><use template="gui/models/ModelDisplayer"/>
    <widget name="Canvas"><Canvas/><use template="gui/screens/GUIRoot"><at path="Screens">
        <widget name="Title"/><use template="screens/collection/PanelDeckManagerEdit"><PanelDeckManagerEdit ScreenTitle="Title"/></use>
    </at></use></widget>
</scene>)";

void Frames(int count) {
    for (int i = 0; i < count; ++i) engine::World::Instance().Frame(0.02);
}

double Seconds(const std::function<void()>& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// The hub with a player, whose cards change.
ServerCampaign& MakePlayer() {
    engine::Object& object = engine::Object::Create("Hub");
    object.SetActive(false);
    auto& hub = object.Add<Quillvane::GameManager>();
    hub.ServerRules = std::make_shared<ServerRules>();
    hub.ServerRules->DeckSizeMaximum = 50;
    ServerCampaign& player = object.Add<ServerCampaign>();
    hub.ServerCampaign = &player;
    Quillvane::GameManager::Instance = hub;
    for (const HeroClass heroClass : {HeroClass::Fighter, HeroClass::Mage, HeroClass::Rogue}) {
        const auto hero = std::make_shared<ServerHero>();
        hero->HeroID = static_cast<int32_t>(player.Heroes.size()) + 1;
        hero->Class = heroClass;
        player.Heroes.Set(hero->HeroID, hero);
    }
    return player;
}

RecordTable<ServerCard> MakeCards(int count) {
    constexpr std::array Classes{HeroClass::Fighter, HeroClass::Mage, HeroClass::Rogue, HeroClass::All};
    RecordTable<ServerCard> cards;
    for (int i = 1; i <= count; ++i) {
        const auto card = std::make_shared<ServerCard>(ServerCard::CardType::Ability);
        card->MainType = CardMainType::Ability;
        card->CardID = i;
        card->Name = fmt::format("Rain of {} Reeds", i * 7919 % 5003);
        card->Text = "+4 damage.";
        card->Class = Classes[static_cast<size_t>(i) % Classes.size()];
        card->Power = i % 5;
        card->Number = 4;
        cards.Set(i, card);
    }
    return cards;
}

struct Times {
    double Frame = std::numeric_limits<double>::max(), Open = Frame, Sort = Frame, Add = Frame;
};

void Measure(Times& best, engine::RenderTarget& target) {
    const auto note = [](double& time, const std::function<void()>& work) {
        time = std::min(time, Seconds(work));
    };
    PanelDeckManagerEdit& editor = *PanelDeckManagerEdit::Instance;
    editor.SetDeckID(1);
    note(best.Open, [&] { editor.OnShow(false); });
    Frames(40);
    note(best.Sort, [&] { editor.ClickSort(); });
    Frames(40);
    editor.CardList2->GetListItem(1)->Click();
    note(best.Add, [&] { editor.ClickAddCard(); });
    Frames(40);
    for (int i = 0; i < FramesOfARound; ++i)
        note(best.Frame, [&] {
            Frames(1);
            engine::Stage::Instance().DrawScreen(target);
            target.Read();
        });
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
        for (int round = 0; round < Rounds; ++round)
            for (const size_t which : {0, 1}) {
                use(which);
                Measure(times[which], target);
            }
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
