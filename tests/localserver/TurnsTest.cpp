// Who waits behind whom.
#include "base/Turns.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <ctime>
#include <string>
#include <thread>
#include <vector>

namespace {

using namespace std::chrono_literals;

void Work() {
    for (const std::clock_t start = std::clock(); std::clock() - start < CLOCKS_PER_SEC / 2;) {
    }
}

// A player who is here has only to take his place.
void LetStandInLine(const std::atomic<bool>& isHere) {
    while (!isHere) std::this_thread::sleep_for(1ms);
    std::this_thread::sleep_for(50ms);
}

TEST(TurnsTest, WhoeverHasHadMuchWaitsBehindWhoeverHasHadLittle) {
    Turns turns(0.1);
    std::vector<std::string> order;
    std::vector<std::thread> crowd;
    const auto come = [&](const std::string& name, const std::string& address, const std::string& says) {
        std::atomic<bool> isHere = false;
        crowd.emplace_back([&turns, &order, &isHere, name, address, says] {
            isHere = true;
            Turns::Turn turn(turns, {says, address});
            turn.BelongsTo({name, address});
            order.push_back(name);
        });
        LetStandInLine(isHere);
    };
    {
        const Turns::Turn turn(turns, {"greedy", "inn"});
        for (const char* says : {"greedy", "ann"}) come("greedy", "inn", says);
        come("his neighbour", "inn", "his neighbour");
        for (const char* name : {"ann", "ben"}) come(name, "home", name);
        Work();
    }
    for (std::thread& one : crowd) one.join();
    EXPECT_EQ(order, (std::vector<std::string>{"ann", "ben", "his neighbour", "greedy", "greedy"}));
}

TEST(TurnsTest, WhoeverWorksForLongLetsOthersGoBetweenThePieces) {
    Turns turns(0.1);
    std::string order;
    std::thread ann;
    std::atomic<bool> isHere = false;
    {
        Turns::Turn turn(turns, {"greedy"});
        ann = std::thread([&] {
            isHere = true;
            const Turns::Turn hers(turns, {"ann"});
            order += "ann ";
        });
        LetStandInLine(isHere);
        turn.LetOthersGo();
        order += "greedy ";
        Work();
        turn.LetOthersGo();
        order += "greedy";
    }
    ann.join();
    EXPECT_EQ(order, "greedy ann greedy") << "he steps back when he has made much";
}

}  // namespace
