/*
 * Starts the engine for each test and resets it afterwards, and lets a test write its models as
 * XML text and run frames by hand.
 */
#pragma once
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/World.h"

#include <gtest/gtest.h>

#include <string>

// For models that are written in the test, without a board.
class LooksTest : public testing::Test {
  protected:
    void SetUp() override { engine::StartEngine(); }
    void TearDown() override { engine::ResetEngine(); }

    static engine::Object& Load(const std::string& text) {
        auto objects = engine::Build(engine::ParseNode("<scene>" + text + "</scene>", "test.xml"));
        // Taken before the list is moved away. The object itself stays where it is, so the
        // reference remains good.
        engine::Object& first = *objects[0];
        engine::Prototype::Enter(std::move(objects), nullptr, true);
        return first;
    }
    static void Frames(int count = 1, double seconds = 0.1) {
        for (int i = 0; i < count; ++i) engine::World::Instance().Frame(seconds);
    }
};
