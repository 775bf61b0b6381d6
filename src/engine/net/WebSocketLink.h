#pragma once
#include <functional>
#include <memory>
#include <string>

namespace engine {

struct WebSocketSettings;

struct WebSocketEvent {
    enum class Kind { Open, Text, Error, Closed };
    Kind What = Kind::Open;
    std::string Text{};
    int Code = 0;
    bool IsLast = false;
};

// The parts of an address such as wss://host:port/path?query.
struct WebSocketAddress {
    bool Secure = false;
    std::string Host{};
    std::string Port{};
    std::string Authority{};  // host and port as they were written
    std::string Target{};     // byte for byte, since signatures cover its text

    // Throws Fault when the text is no such address.
    static WebSocketAddress Parse(const std::string& text);
};

// One connection on the network thread, where `tell` is called. Its operations can be called from every
// thread.
class WebSocketLink {
  public:
    virtual ~WebSocketLink() = default;
    // Closes after the texts that were sent before.
    virtual void Close(int code, std::string reason) = 0;
    virtual void Send(std::string text) = 0;

    static std::shared_ptr<WebSocketLink> Open(WebSocketAddress address, const WebSocketSettings& settings,
                                               std::function<void(WebSocketEvent)> tell);
};

}  // namespace engine
