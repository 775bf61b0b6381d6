#pragma once
#include "house/Customer.h"

// A customer whose packets get lost while his connections stay open.
class FarCustomer : public Customer {
  public:
    explicit FarCustomer(bool isPlain = false) : Customer({}, isPlain) {}

    // Loses the packets of all requests, or only of those that match, such as R"("a":"store",)".
    void LosePackets(const std::string& which = "") const {
        Server.Control("fault", "{" + which + R"("do":"lost","times":1000000})");
    }
    void FindPackets() const { Server.Control("clear", "{}"); }
    void Live(double seconds) {
        constexpr double Glance = 0.5;
        for (; seconds > 0; seconds -= Glance) {
            Pass(std::min(seconds, Glance));
            Told += Ask("text ConnectionErrorLabel") + "\n";
        }
    }
    bool Settles(const std::function<std::string()>& difference) {
        for (int i = 0; i < 40 && !difference().empty(); ++i) Live(1);
        return difference().empty();
    }
    size_t Effects() const { return Journal()["effects"].Size(); }

    std::string Told{};  // lines of the banner for connection errors
};
