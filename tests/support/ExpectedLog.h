#pragma once
#include "engine/core/Log.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

// Every logged exception fails the running test, unless AllowExceptions has announced it. Has and Count
// find the lines that contain a text.
namespace ExpectedLog {

inline std::vector<engine::LogLine>& Lines() {
    static std::vector<engine::LogLine> lines;
    return lines;
}
inline int& AllowedExceptions() {
    static int allowed = 0;
    return allowed;
}

// Expects n more logged exceptions. If fewer are logged, the test fails, too.
inline void AllowExceptions(int n) { AllowedExceptions() += n; }

inline int Count(std::string_view part) {
    int count = 0;
    for (const auto& line : Lines()) count += line.Text.find(part) != std::string::npos;
    return count;
}
inline bool Has(std::string_view part) { return Count(part) > 0; }

class Watch : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        Lines().clear();
        AllowedExceptions() = 0;
        _number = engine::AddLogListener([](const engine::LogLine& line) {
            Lines().push_back(line);
            if (line.Kind == engine::LogKind::Exception && --AllowedExceptions() < 0)
                ADD_FAILURE() << "logged exception: " << line.Text << "\n" << line.Trace;
        });
    }
    void OnTestEnd(const testing::TestInfo&) override {
        engine::DeliverLog();
        engine::RemoveLogListener(_number);
        EXPECT_LE(AllowedExceptions(), 0) << "an expected exception was not logged";
    }
    int _number = 0;
};

}  // namespace ExpectedLog
