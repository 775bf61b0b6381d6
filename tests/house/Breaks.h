#pragma once
#include "house/Customer.h"

// The player's connection breaks as soon as an order has reached the server: its reply is lost. The
// parameter: for how many seconds.
class Breaks : public testing::TestWithParam<double>, protected Customer {
  protected:
    void SetUp() override { SignUp(); }
    void Break(const Order& order, const std::function<std::string()>& difference) {
        SCOPED_TRACE(order.Name);
        GoThere(order);
        const size_t effects = Journal()["effects"].Size(), sent = Sent(order.Request);
        Server.Control("fault",
                       R"({"page":"play","a":")" + order.Request + R"(","do":"drop","carriedOut":1})");
        const char* all = R"({"do":"drop","times":1000000})";
        if (order.Taps.empty())  // GoOn() gives the order below, after other requests that need replies
            Server.Control("fault", R"({"page":"retry","do":"drop","times":1000000})");
        else
            Server.Control("fault", all);
        Do(order.Taps);
        EXPECT_TRUE(Within(20, [&] {
            if (order.Taps.empty()) GoOn();
            return Sent(order.Request) > sent;
        })) << "nothing was ordered";
        Server.Control("fault", all);
        Pass(GetParam());
        Server.Control("clear", "{}");
        EXPECT_TRUE(Within(order.Seconds, [&] { return difference().empty(); })) << difference();
        if (!order.Screen.empty()) {
            EXPECT_TRUE(Within(5, [&] { return Ask("screen") == "ok " + order.Screen; })) << Ask("battle");
        }
        Pass(6);  // time for requests that have waited for the connection
        EXPECT_EQ(difference(), "");
        std::set<std::string> numbers;
        for (const engine::Json& effect : Journal()["effects"].Elements())
            EXPECT_TRUE(numbers.insert(effect["netID"].TextOr("")).second) << "took effect twice";
        if (order.IsPaid) {
            EXPECT_EQ(numbers.size(), effects + 1);
        }
    }
};
