#pragma once
#include <cstddef>
#include <filesystem>
#include <memory>
#include <string>

struct HttpRequest {
    std::string Method{};
    std::string Path{};
    std::string Query{};  // as it came, undecoded: signatures cover exactly this text
    std::string ContentType{};
    std::string Body{};
    std::string Authorization{};
    std::string Peer{};  // the network address of the sender
};

struct HttpReply {
    int Status = 200;
    std::string Type = "application/json";
    std::string Body{};
    std::filesystem::path File{};  // sent piece by piece in place of the body
    // Faults that tests of the client ask for: see Faults.
    double Late = 0;           // the client takes the reply this many seconds later, by its own clock
    bool IsLost = false;       // the client learns that its request was lost, and sends it again
    bool IsDropped = false;    // the connection ends without a reply
    bool IsCutShort = false;   // the connection ends in the middle of the body
    double RefuseSeconds = 0;  // afterwards the port takes no connection for this long
};

// The far end of an open WebSocket. Send may be called from every thread and never waits.
class Socket {
  public:
    virtual ~Socket() = default;
    virtual void Send(std::string text) = 0;
    virtual void Close() = 0;
};

// What the server keeps for one open WebSocket; it is destroyed when the socket has ended.
class Conversation {
  public:
    virtual ~Conversation() = default;
    virtual void Receive(const std::string& text) = 0;
    // Called for each ping from the other end. Clients send one after a few seconds of silence.
    virtual void Tick() {}
};

// Answers the requests that come to a port. The functions are called from the threads of the connections.
class Site {
  public:
    virtual ~Site() = default;
    // The most bytes that the body may have; asked when only the head of the request has arrived.
    virtual std::size_t LongestBody(const HttpRequest&) const { return 0; }
    virtual HttpReply Answer(const HttpRequest& request) = 0;
    // Null refuses the socket.
    virtual std::unique_ptr<Conversation> Open(const HttpRequest& request,
                                               std::shared_ptr<Socket> socket) = 0;
};
