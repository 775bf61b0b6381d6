/*
 * Sets up a battle scene with the reward summary in it, and gives tests the means to hand over a
 * claim, tap and look whether the summary is complete. SetUp starts the engine, fills the board
 * and loads the scene before it picks up Summary; TearDown undoes this in the opposite order. Show
 * passes a claim to the summary and counts its callbacks in Seen, while the exits it takes are
 * written to Played.
 */
#pragma once
#include "battle/board/BattleExits.h"
#include "battle/scene/BoardTest.h"
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/Screen.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "gui/buttons/GUIButton.h"
#include "screens/battle/rewards/PanelGameSummary.h"
#include "state/battles/ServerGameUser.h"
#include "support/CardTexts.h"
#include "support/LookFirst.h"

#include <string>

// The summary of battle 41, which player 55 has won. Taps pass through the engine's input.
class SummaryTest : public BoardTest {
  protected:
    // Writes down each exit instead of taking it. The words end with a space, so a whole route can
    // be compared as one string, such as "next41 " for the battle after 41.
    struct Exits : BattleExits {
        void ShowMap(bool newAreas) override { Played += newAreas ? "map " : "old map "; }
        void ShowWar() override { Played += "war "; }
        void ShowHub() override { Played += "hub "; }
        void NextBattle(int32_t afterGameID) override {
            Played += "next" + std::to_string(afterGameID) + " ";
        }
        bool HasDeckEditor() const override { return true; }
    };

    void SetUp() override {
        engine::StartEngine();
        engine::Screen::Set({1920, 1080}, 160);
        BoardTest::SetUp();
        // Tests choose their XP by these tiers: going from 90 to 300 passes 100 and 250.
        Rules->LevelXPTiers = {0, 100, 250, 450};
        Rules->RenownXPTiers = {0, 1000};
        BattleExits::Use(&TheExits);
        engine::Prototype::Enter(engine::Build(engine::ParseNode(Scene, "test.xml")), nullptr, true);
        Frames(3);
        // The instance is read after the scene has been entered and has run for some frames, since
        // the summary comes from that scene.
        Summary = PanelGameSummary::Instance;
        Game->CurrentUser()->Status = UserStatus::Win;
    }
    void TearDown() override {
        // TheExits dies with the test, so its pointer must be taken back first.
        BattleExits::Forget(TheExits);
        BoardTest::TearDown();
        engine::ResetEngine();
    }

    void Show(const std::string& claim) {
        Summary->SetRewardsJSON([this] { ++Seen; }, engine::Json::Parse(claim));
        Summary->Show();
        Frames(10);
    }
    // Leaves the battle, and puts the same one on the board again.
    void Leave() {
        // The same Game is filled in again afterwards, so its state and its ID carry over.
        Board->LeaveGame([] {});
        engine::Object::FindActive("MainGUI")->Get<GUIScreen>()->Show();
        Frames(15);
        Board->Fill(Game);
    }
    bool IsDone() const { return Summary->PanelContinue->IsActiveInTree(); }
    // Taps about twice a second for this long at most, until the summary is complete.
    void TapOn(int seconds) {
        // Five pokes for two seconds: 60 seconds allow 5 * 60 / 2 = 150. The taps alternate
        // between two heights.
        for (int i = 0; i < 5 * seconds / 2 && !IsDone(); ++i) {
            Poke({960, i % 2 ? 540 : 72});
            Frames(4);
        }
    }
    static void Tap(engine::Object& widget) {
        Tap(glm::vec2(widget.Transform().ToWorld({widget.Rect()->Local().Center(), 0})));
    }
    static void Tap(glm::vec2 at) {
        LookFirst(at);
        Poke(at);
    }
    static void Poke(glm::vec2 at) {
        // Press and release go into separate frames, so the interface sees the button down before
        // it comes up.
        for (const auto what : {engine::InputEvent::Kind::Press, engine::InputEvent::Kind::Release}) {
            engine::Input::Feed({.What = what, .Position = at});
            Frames(1, 0.02);
        }
    }

    // Has its quotation marks already, ready to be pasted into a claim as a JSON string.
    static std::string Card() { return std::string("\"") + Bolt + "\""; }

    static inline engine::Ref<PanelGameSummary> Summary{};
    Exits TheExits{};
    int Seen = 0;  // how often the summary has called back

  private:
    // Tests find "MainGUI" and "Canvas" by name, so these names must stay.
    static constexpr const char* Scene = R"(<scene>
        <use template="config/All"/><use template="cards/CardPool"/>
        <widget name="Canvas"><Canvas/><use template="gui/screens/GUIRoot"><at path="Screens">
            <use template="Screen" name="MainGUI"><GUIScreen ScreenContent="Content" DefaultChildScreen="Menu"/>
                <use template="Screen" name="Menu"><GUIScreen ScreenContent="Content"/></use>
                <use template="screens/battle/rewards/PanelGameSummary"/>
                <use template="screens/shared/PanelLoadLevel"/>
            </use>
        </at><at path="UnderBoxes"><use template="gui/counters/InfoBarCampaign"/></at></use></widget>
    </scene>)";
};
