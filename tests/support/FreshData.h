#pragma once
#include "engine/data/Files.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <string>

// Every test begins with an empty data folder of its own, so none reads or writes what the player keeps.
class FreshData : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        _path = std::filesystem::temp_directory_path() /
                ("quillvane-test-" + std::to_string(getpid()) + "-" + std::to_string(++_count));
        std::filesystem::remove_all(_path);
        engine::SetDataFolder(_path);
    }
    void OnTestEnd(const testing::TestInfo&) override { std::filesystem::remove_all(_path); }

    std::filesystem::path _path{};
    int _count = 0;
};
