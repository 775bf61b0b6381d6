/*
 * Checks what happens to log lines and exceptions: Guard() catches what its callback throws and
 * logs it with its place, listeners hear each line, and lines from other threads wait for
 * DeliverLog(). ExpectedLog collects the lines, and the tests announce how many exceptions they
 * cause.
 */
#include "engine/core/Log.h"
#include "support/ExpectedLog.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

void ReadBadRecord() { engine::Fail("bad record"); }

TEST(Log, ExceptionEndsItsCallbackAndIsLoggedWithWhereItWasThrown) {
    ExpectedLog::AllowExceptions(1);
    bool after = false;
    const bool went = engine::Guard("a reader", [&] {
        ReadBadRecord();
        after = true;
    });
    EXPECT_FALSE(went);
    EXPECT_FALSE(after);
    ASSERT_EQ(ExpectedLog::Lines().size(), 1u);
    EXPECT_EQ(ExpectedLog::Lines()[0].Text, "bad record (in a reader)");
    EXPECT_NE(ExpectedLog::Lines()[0].Trace.find("Fail"), std::string::npos);
}

TEST(Log, EachLineReachesAllListenersEvenIfOneLogsOrFails) {
    ExpectedLog::AllowExceptions(1);
    const int listener = engine::AddLogListener([](const engine::LogLine& line) {
        engine::LogInfo("heard: " + line.Text);
        engine::Fail("and failed");
    });
    engine::LogInfo("a line");
    engine::RemoveLogListener(listener);
    // The line itself and "heard: a line" both contain the text. The listener is not called again
    // for the line that it logs, or there would be more.
    EXPECT_EQ(ExpectedLog::Count("a line"), 2);
    EXPECT_TRUE(ExpectedLog::Has("heard: a line"));
    EXPECT_TRUE(ExpectedLog::Has("and failed (in a log listener)"));
}

TEST(Log, LinesOfOtherThreadsReachListenersOnTheMainThread) {
    // After join() the line has surely been logged, so its absence shows that it waits for
    // delivery.
    std::thread([] { engine::LogInfo("from outside"); }).join();
    EXPECT_FALSE(ExpectedLog::Has("from outside"));
    engine::DeliverLog();
    EXPECT_TRUE(ExpectedLog::Has("from outside"));
}

}  // namespace
