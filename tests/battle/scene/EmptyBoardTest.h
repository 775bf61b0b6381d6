/*
 * Builds a bare board from authored text and lets the world run frame by frame, without a battle.
 * SetUp starts the engine before it loads the board, and TearDown resets the engine after each
 * test.
 */
#pragma once
#include "battle/scene/LevelManager.h"
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/World.h"

#include <gtest/gtest.h>

#include <string>

// A board without a battle. Put() adds objects to it.
class EmptyBoardTest : public testing::Test {
  protected:
    void SetUp() override {
        engine::StartEngine();
        engine::Object& board = Load(
            "<object name=\"Board\" at=\"100 0 0\"><LevelManager/><TileManager/>"
            "<BoxCollider/><SceneLighting on=\"false\"/></object>");
        Board = board.Get<LevelManager>();
    }
    void TearDown() override { engine::ResetEngine(); }

    static engine::Object& Load(const std::string& text, engine::Object* parent = nullptr) {
        auto objects = engine::Build(engine::ParseNode("<scene>" + text + "</scene>", "test.xml"));
        // The text must hold at least one object, and only the first is returned. The reference is
        // taken before the list is moved away.
        engine::Object& first = *objects[0];
        engine::Prototype::Enter(std::move(objects), parent, true);
        return first;
    }
    engine::Object& Put(const std::string& text) { return Load(text, &Board->Host()); }
    // Ten frames with the default step make up one second.
    static void Frames(int count = 1, double seconds = 0.1) {
        for (int i = 0; i < count; ++i) engine::World::Instance().Frame(seconds);
    }

    engine::Ref<LevelManager> Board{};
};
