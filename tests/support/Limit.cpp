// Ends the program when a test hangs, and prints the name of the test.
#include <gtest/gtest.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <string>

namespace {

constexpr unsigned Minutes = 20;  // the longest test takes five on a busy machine with two cores

std::string farewell;

void End(int) {
    [[maybe_unused]] const ssize_t said = ::write(STDOUT_FILENO, farewell.data(), farewell.size());
    std::abort();
}

class Limit : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo& test) override {
        farewell = std::string("\n") + test.test_suite_name() + "." + test.name() + " has not ended after " +
                   std::to_string(Minutes) + " minutes\n";
        std::signal(SIGALRM, End);
        ::alarm(Minutes * 60);
    }
    void OnTestEnd(const testing::TestInfo&) override { ::alarm(0); }
};

[[maybe_unused]] const bool isSet = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new Limit);
    return true;
}();

}  // namespace
