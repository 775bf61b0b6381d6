#pragma once
#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <string>
#include <vector>

// A port of this machine that takes no more connections: a client that connects waits without an answer.
class FullServer {
  public:
    FullServer() {
        sockaddr_in place{};
        place.sin_family = AF_INET;
        place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof place;
        auto* address = reinterpret_cast<sockaddr*>(&place);
        bind(Add(), address, size);
        listen(_sockets[0], 0);
        getsockname(_sockets[0], address, &size);
        _port = ntohs(place.sin_port);
        for (int i = 0; i < 4; ++i) connect(Add(), address, size);
    }
    ~FullServer() {
        for (const int socket : _sockets) close(socket);
    }
    FullServer(const FullServer&) = delete;
    FullServer& operator=(const FullServer&) = delete;

    // "127.0.0.1:port"
    std::string Place() const { return "127.0.0.1:" + std::to_string(_port); }

  private:
    int Add() {
        _sockets.push_back(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0));
        return _sockets.back();
    }

    std::vector<int> _sockets{};
    int _port = 0;
};
