#pragma once
#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <string>

// A port of this machine that refuses each connection. No server can take it while this object exists.
class ClosedPort {
  public:
    ClosedPort() {
        Address.sin_family = AF_INET;
        Address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof Address;
        bind(Socket, reinterpret_cast<sockaddr*>(&Address), size);
        getsockname(Socket, reinterpret_cast<sockaddr*>(&Address), &size);
    }
    ~ClosedPort() { close(Socket); }
    ClosedPort(const ClosedPort&) = delete;
    ClosedPort& operator=(const ClosedPort&) = delete;

    // "127.0.0.1:port"
    std::string Place() const { return "127.0.0.1:" + std::to_string(ntohs(Address.sin_port)); }

  protected:
    const int Socket = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in Address{};
};
