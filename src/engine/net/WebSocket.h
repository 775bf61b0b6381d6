#pragma once
#include <cstddef>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace engine {

class WebSocket;
class WebSocketLink;
struct WebSocketEvent;

// Each handler gets its socket, so that late events of an old socket can be told apart. All run on the main
// thread, and may exchange the handlers or destroy the socket.
struct WebSocketHandlers {
    std::function<void(WebSocket&)> Open{};
    std::function<void(WebSocket&, const std::string& text)> Text{};
    std::function<void(WebSocket&, const std::string& error)> Error{};
    std::function<void(WebSocket&, int code, const std::string& text)> Closed{};
};

// Times are in seconds.
struct WebSocketSettings {
    double OpenTimeOut = 10;
    // Pings the server when nothing has come from it for this time. If nothing comes for the same time again,
    // the connection ends with an error. 0: no pings.
    double PingInterval = 0;
    size_t MaxText = 16u << 20;  // a longer message is an error
    std::string CaFile{};        // trusted certificates beside those of the system
};

// A connection for texts. An attempt to open ends in Open, in Error, or in Closed when Close() came first.
// An open connection ends in Closed; if it broke, Error comes first.
class WebSocket {
  public:
    explicit WebSocket(std::string address, WebSocketSettings settings = {});
    // Closes in the background; no handler is called any more.
    ~WebSocket();
    WebSocket(const WebSocket&) = delete;
    WebSocket& operator=(const WebSocket&) = delete;

    // Closes a socket that its owner is done with. It lives, and calls its handlers, until it has closed.
    static void Release(std::unique_ptr<WebSocket> socket);

    WebSocketHandlers Handlers{};

    // Can be called only once.
    void Open();
    // False, and nothing is sent, unless the socket is open.
    bool Send(std::string text);
    void Close(int code = 1000, std::string reason = {});

    bool IsConnecting() const { return _state == State::Connecting; }
    bool IsOpen() const { return _state == State::Open; }

    // Takes the oldest text that has arrived. Texts wait here only while there is no handler for them.
    std::optional<std::string> Receive();
    // Why the connection failed; empty if it did not.
    const std::string& Error() const { return _error; }

  private:
    enum class State { Idle, Connecting, Open, Closing, Ended };

    void Handle(const WebSocketEvent& event);
    void Call(const WebSocketEvent& event);

    std::string _address;
    WebSocketSettings _settings;
    State _state = State::Idle;
    std::shared_ptr<WebSocketLink> _link{};
    // Each event on its way to this socket holds a weak pointer to `_self`, and is dropped if the socket has
    // been destroyed.
    std::shared_ptr<WebSocket*> _self;
    std::deque<std::string> _texts{};
    std::string _error{};
};

}  // namespace engine
