/*
 * Sets up the real panel in a small scene and offers the taps and reads that its tests share.
 * SetUp starts the engine and the screen, lets the base class prepare the board, and then builds
 * the scene, from which ThePanel is taken. The panel is not shown yet: a test changes the state
 * first and calls Show itself.
 */
#pragma once
#include "battle/scene/BoardTest.h"
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/Screen.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "screens/battle/panel/PanelInGame.h"
#include "support/LookFirst.h"

#include <fmt/format.h>

#include <string>

// The panel of battle 41, during the player's turn. Taps pass through the engine's input.
class PanelTest : public BoardTest {
  protected:
    void SetUp() override {
        engine::StartEngine();
        engine::Screen::Set({1920, 1080}, 160);
        BoardTest::SetUp();
        // The single pair of braces in Scene takes the panel. Any other brace in that text would
        // be read as a format field.
        const std::string scene = fmt::format(Scene, Panel());
        engine::Prototype::Enter(engine::Build(engine::ParseNode(scene, "test.xml")), nullptr, true);
        Frames(3);
        ThePanel = PanelInGame::Instance;
    }
    void TearDown() override {
        // The board goes first, while the engine it was built on still runs.
        BoardTest::TearDown();
        engine::ResetEngine();
    }
    virtual std::string Panel() const {
        return R"(<use template="screens/battle/panel/PanelInGame"><PanelInGame NextHeroFarCorner="FarCorner"/></use>)";
    }
    void Show() {
        ThePanel->Show();
        Frames(5);
    }
    static void Tap(engine::Object& widget) {
        Tap(glm::vec2(widget.Transform().ToWorld({widget.Rect()->Local().Center(), 0})));
    }
    static void Tap(glm::vec2 at) {
        // Tap prepares the touch with LookFirst; Poke leaves that out, for tests that measure
        // time.
        LookFirst(at);
        Poke(at);
    }
    static void Poke(glm::vec2 at) {
        // Press and release get a frame each, so the answer to the release has been handled on
        // return.
        for (const auto what : {engine::InputEvent::Kind::Press, engine::InputEvent::Kind::Release}) {
            engine::Input::Feed({.What = what, .Position = at});
            Frames(1, 0.02);
        }
    }
    static std::string Text(const PanelInGame::LabelPart& label) {
        // An empty result can mean an empty label or a hidden one.
        return label->Host().IsActiveInTree() ? label->Text() : "";
    }

    static inline engine::Ref<PanelInGame> ThePanel{};

  private:
    static constexpr const char* Scene = R"(<scene>
        <use template="config/All"/><use template="cards/CardPool"/><object name="FarCorner" at="-50 0 0"/>
        <widget name="Canvas"><Canvas/><use template="gui/screens/GUIRoot"><at path="Screens">
            <use template="Screen" name="MainGUI"><GUIScreen ScreenContent="Content" DefaultChildScreen="Menu"/>
                <use template="Screen" name="Menu"><GUIScreen ScreenContent="Content"/></use>
                {}
            </use>
        </at></use></widget>
    </scene>)";
};
