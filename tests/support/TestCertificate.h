#pragma once
#include <string>

// A certificate and its key as PEM text, signed by itself, for one IP address.
struct TestCertificate {
    std::string Certificate{};
    std::string Key{};

    static TestCertificate Make(const std::string& address, long secondsLeft = 86400);
};
