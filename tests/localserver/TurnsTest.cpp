/*
 * Checks with real threads whom Turns admits next. Callers line up one after another while
 * somebody holds the turn, and each adds its name once admitted. Only the holder of the turn
 * writes to the shared order, so it needs no lock.
 */
#include "base/Turns.h"

#include <gtest/gtest.h>

#include <chrono>
#include <ctime>
#include <string>
#include <thread>
#include <vector>

namespace {

// Uses up half a second of processor time; a sleep would use almost none.
void Work() {
    for (const std::clock_t start = std::clock(); std::clock() - start < CLOCKS_PER_SEC / 2;) {
    }
}

void AwaitLine(const Turns& turns, std::size_t callers) {
    while (turns.InLine() < callers) std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

TEST(TurnsTest, CallersWhoHaveUsedLittleTimeComeFirst) {
    Turns turns(0.1);
    std::vector<std::string> order;
    std::vector<std::thread> crowd;
    const auto come = [&](const std::string& name, const std::string& address, const std::string& says) {
        crowd.emplace_back([&turns, &order, name, address, says] {
            Turns::Turn turn(turns, {says, address});
            turn.BelongsTo({name, address});
            order.push_back(name);
        });
        // Waits until the new thread stands in line, so that the order of arrival is fixed.
        AwaitLine(turns, crowd.size());
    };
    {
        const Turns::Turn turn(turns, {"greedy", "inn"});
        // His second call claims to be ann, yet must still come after her own.
        for (const char* says : {"greedy", "ann"}) come("greedy", "inn", says);
        come("his neighbour", "inn", "his neighbour");
        for (const char* name : {"ann", "ben"}) come(name, "home", name);
        Work();
    }
    for (std::thread& one : crowd) one.join();
    EXPECT_EQ(order, (std::vector<std::string>{"ann", "ben", "his neighbour", "greedy", "greedy"}));
}

TEST(TurnsTest, LongWorkLetsOthersGoFirstBetweenItsSteps) {
    Turns turns(0.1);
    std::string order;
    std::thread ann;
    {
        Turns::Turn turn(turns, {"greedy"});
        ann = std::thread([&] {
            const Turns::Turn hers(turns, {"ann"});
            order += "ann ";
        });
        AwaitLine(turns, 1);
        turn.LetOthersGo();
        order += "greedy ";
        Work();
        // The first call admitted nobody, as he had used little time; after the work ann goes
        // first.
        turn.LetOthersGo();
        order += "greedy";
    }
    ann.join();
    EXPECT_EQ(order, "greedy ann greedy") << "he steps back when he has made much";
}

}  // namespace
