#pragma once
#include "house/Customer.h"
#include "support/LossyWay.h"

// A customer on whose way packets get lost. He, his server and the packets live so much faster than the test.
class FarCustomer : public Customer {
  public:
    static constexpr double Speed = 10;

    explicit FarCustomer(bool isPlain = false) : Customer({}, isPlain) {}

    void SignUp() {
        Way = Packets.Url();
        Server.Control("fault", R"({"page":"play","a":"fullinfo","times":2,"do":"add",
                                    "values":{"network":{"to":1,"cto":1}}})");  // ten of his seconds
        Customer::SignUp();
    }
    void Live(double seconds) {
        using Clock = std::chrono::steady_clock;
        const auto start = Clock::now();
        for (double lived = 0; lived < seconds;) {
            const std::chrono::duration<double> taken = Clock::now() - start;
            const double next = std::min(taken.count() * Speed, seconds) - lived;
            if (next > 0.2 || lived + next >= seconds) {
                Do("skip " + std::to_string(next));
                lived += next;
                Told += Ask("text ConnectionErrorLabel") + "\n";
            } else {
                std::this_thread::sleep_for(std::chrono::milliseconds(5));
            }
        }
        Server.Control("clock", R"({"seconds":)" + std::to_string(static_cast<int>(seconds)) + "}");
    }
    bool Settles(const std::function<std::string()>& difference) {
        for (int i = 0; i < 40 && !difference().empty(); ++i) Live(1);
        return difference().empty();
    }
    size_t Effects() const { return Journal()["effects"].Size(); }

    LossyWay Packets{Server.Address, Server.Port(), Speed};
    std::string Told{};  // by the banner
};
