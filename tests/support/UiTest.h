#pragma once
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Answers.h"
#include "engine/core/Prototype.h"
#include "engine/core/Screen.h"
#include "engine/core/World.h"
#include "engine/input/Input.h"
#include "support/LookFirst.h"

#include <gtest/gtest.h>

#include <string>

// Tests of widgets: loads them from text, touches them with a finger, and runs whole frames. The screen and
// the canvas have 1000 x 500 pixels, unless the test says otherwise.
class UiTest : public testing::Test {
  protected:
    void SetUp() override {
        engine::StartEngine();
        engine::Screen::Set({1000, 500}, 160);
    }
    void TearDown() override { engine::ResetEngine(); }

    static engine::Object& Load(const std::string& canvasContent) {
        const std::string text = "<scene><widget name=\"Canvas\"><Canvas ReferenceHeight=\"500\"/>" +
                                 canvasContent + "</widget></scene>";
        auto objects = engine::Build(engine::ParseNode(text, "test.xml"));
        engine::Object& canvas = *objects[0];
        engine::Prototype::Enter(std::move(objects), nullptr, true);
        Frame();
        return canvas;
    }
    static void Frame(double seconds = 0.02) {
        engine::Answers::WaitForAll();
        engine::World::Instance().Frame(seconds);
    }
    static void Frames(int count, double seconds = 0.02) {
        for (int i = 0; i < count; ++i) Frame(seconds);
    }

    // Waits first until the player has had time to see what lies there; Poke does not.
    static void Press(glm::vec2 at) {
        LookFirst(at);
        Poke(at);
    }
    static void Poke(glm::vec2 at) { Touch(engine::InputEvent::Kind::Press, at); }
    static void Move(glm::vec2 to) { Touch(engine::InputEvent::Kind::Move, to); }
    static void Release(glm::vec2 at) { Touch(engine::InputEvent::Kind::Release, at); }
    static void Tap(glm::vec2 at) {
        Press(at);
        Release(at);
    }

  private:
    static void Touch(engine::InputEvent::Kind what, glm::vec2 at) {
        engine::Input::Feed({.What = what, .Position = at});
        Frame();
    }
};
