// Who waits behind whom.
#include "base/Turns.h"

#include <gtest/gtest.h>

#include <chrono>
#include <ctime>
#include <string>
#include <thread>
#include <vector>

namespace {

TEST(TurnsTest, WhoeverHasHadMuchWaitsBehindWhoeverHasHadLittle) {
    using namespace std::chrono_literals;
    Turns turns(0.1);
    std::vector<std::string> order;
    std::vector<std::thread> crowd;
    const auto come = [&](const std::string& name, const std::string& address) {
        crowd.emplace_back([&, name, address] {
            Turns::Turn turn(turns);
            turn.BelongsTo({name, address});
            order.push_back(name);
        });
        std::this_thread::sleep_for(50ms);
    };
    {
        Turns::Turn turn(turns);
        turn.BelongsTo({"greedy", "inn"});
        for (int i = 0; i < 2; ++i) come("greedy", "inn");
        come("his neighbour", "inn");
        come("ann", "home");
        come("ben", "home");
        for (const std::clock_t start = std::clock(); std::clock() - start < CLOCKS_PER_SEC / 4;) {
        }
    }
    for (std::thread& one : crowd) one.join();
    EXPECT_EQ(order, (std::vector<std::string>{"ann", "ben", "his neighbour", "greedy", "greedy"}));
}

}  // namespace
