#pragma once
#include "engine/data/Files.h"
#include "support/OwnFolder.h"

#include <gtest/gtest.h>

#include <optional>

// Every test begins with an empty data folder of its own, so none reads or writes what the player keeps.
class FreshData : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { engine::SetDataFolder(_folder.emplace()); }
    void OnTestEnd(const testing::TestInfo&) override { _folder.reset(); }

    std::optional<OwnFolder> _folder{};
};
