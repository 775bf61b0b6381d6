/*
 * Leads a WebSocket from Idle to Ended and leaves the network work to a WebSocketLink. The link's
 * events are posted as completions; Handle() then moves the state on and calls a handler, or
 * queues a text for Receive(). The events hold the socket weakly, so those that arrive after its
 * destruction are dropped. Release() keeps a socket that is still connected until its last event.
 */
#include "engine/net/WebSocket.h"

#include "engine/core/Completions.h"
#include "engine/core/Log.h"
#include "engine/net/WebSocketLink.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace engine {
namespace {

// Released sockets that have not closed yet.
std::vector<std::unique_ptr<WebSocket>>& Leaving() {
    static std::vector<std::unique_ptr<WebSocket>> sockets;
    return sockets;
}

}  // namespace

WebSocketAddress WebSocketAddress::Parse(const std::string& text) {
    // A blank would end the address in the request line, and a line break would begin another header.
    const bool clean =
        std::ranges::all_of(text, [](unsigned char letter) { return letter > ' ' && letter != 127; });
    // The length of the scheme: 0 means that it is neither of the two, and 6 marks the secure one
    // below.
    const size_t host = text.starts_with("ws://") ? 5 : text.starts_with("wss://") ? 6 : 0;
    const size_t end = std::min(text.find_first_of("/?#", host), text.size());
    Check(clean && host > 0 && end > host, "this is no WebSocket address");

    WebSocketAddress address;
    address.Secure = host == 6;
    address.Authority = text.substr(host, end - host);
    address.Target = text.substr(end, text.find('#', end) - end);
    if (!address.Target.starts_with('/')) address.Target = "/" + address.Target;

    // In "[::1]:81" no bracket follows the last colon, so the port is 81. In "[::1]" one does, so
    // that colon belongs to the address.
    const size_t colon = address.Authority.rfind(':');
    const bool hasPort =
        colon != std::string::npos && address.Authority.find(']', colon) == std::string::npos;
    address.Host = address.Authority.substr(0, hasPort ? colon : std::string::npos);
    address.Port = hasPort ? address.Authority.substr(colon + 1) : address.Secure ? "443" : "80";
    // The brackets of an IPv6 address are not part of it.
    std::erase_if(address.Host, [](char letter) { return letter == '[' || letter == ']'; });
    return address;
}

WebSocket::WebSocket(std::string address, WebSocketSettings settings)
    : _address(std::move(address)),
      _settings(std::move(settings)),
      _self(std::make_shared<WebSocket*>(this)) {}

WebSocket::~WebSocket() {
    if (_link) _link->Close(1000, {});
}

void WebSocket::Release(std::unique_ptr<WebSocket> socket) {
    // Returning destroys the socket here, as no further event is needed to end it.
    if (socket->_state == State::Idle || socket->_state == State::Ended) return;
    socket->Close();
    // Stays in the list until Handle() sees the last event and erases it.
    Leaving().push_back(std::move(socket));
}

void WebSocket::Open() {
    Check(_state == State::Idle, "a WebSocket opens once");
    _state = State::Connecting;
    // Holds a weak pointer to _self, which expires with the socket; a captured "this" could
    // outlive it.
    const auto tell = [self = std::weak_ptr(_self),
                       askedIn = Completions::CurrentFrame()](WebSocketEvent event) {
        Completions::Post(
            [self, event = std::move(event)] {
                if (const auto socket = self.lock()) (*socket)->Handle(event);
            },
            askedIn);
    };
    try {
        _link = WebSocketLink::Open(WebSocketAddress::Parse(_address), _settings, tell);
    } catch (const Fault& fault) {
        // A bad address is thus reported through the Error handler like a later failure. Being the
        // last event, it ends the socket without a call of Closed.
        tell({.What = WebSocketEvent::Kind::Error, .Text = fault.what(), .IsLast = true});
    }
}

bool WebSocket::Send(std::string text) {
    if (_state != State::Open) return false;
    _link->Send(std::move(text));
    return true;
}

void WebSocket::Close(int code, std::string reason) {
    if (_state != State::Connecting && _state != State::Open) return;
    _state = State::Closing;
    // Texts that have not been received yet are lost on closing.
    _texts.clear();
    if (_link) _link->Close(code, std::move(reason));
}

std::optional<std::string> WebSocket::Receive() {
    // No value means that nothing waits; an empty message comes back as an empty string.
    if (_texts.empty()) return {};
    std::string text = std::move(_texts.front());
    _texts.pop_front();
    return text;
}

void WebSocket::Handle(const WebSocketEvent& event) {
    using enum WebSocketEvent::Kind;
    // After Close() only the end is reported.
    if (_state == State::Closing && (event.What == Open || event.What == Text)) return;
    if (event.What == Open) _state = State::Open;
    if (event.What == Error) {
        // Send() refuses from here on, and a later Open or Text event is ignored.
        _state = State::Closing;
        _error = event.Text;
    }
    if (event.IsLast) {
        _state = State::Ended;
        _link = nullptr;
    }
    // Decided as each text arrives: those queued before a handler is set still wait for Receive().
    if (event.What == Text && !Handlers.Text) {
        _texts.push_back(event.Text);
        return;
    }
    // Taken before the handler runs, which may destroy the socket. It is only compared, never
    // followed; null matches no entry.
    const WebSocket* released = event.IsLast ? this : nullptr;
    // A handler that throws must not keep a released socket alive.
    Guard("a WebSocket's handler", [&] { Call(event); });
    // May destroy this very socket, so it has to be the last step.
    std::erase_if(Leaving(), [released](const auto& socket) { return socket.get() == released; });
}

// The handler may destroy this socket: nothing of it is touched afterwards.
void WebSocket::Call(const WebSocketEvent& event) {
    // A copy, because the handler may replace Handlers or destroy the socket while it runs.
    const WebSocketHandlers handlers = Handlers;
    switch (event.What) {
        case WebSocketEvent::Kind::Open:
            if (handlers.Open) handlers.Open(*this);
            break;
        case WebSocketEvent::Kind::Text:
            // Needs no check for a missing handler: Handle() has queued the text in that case.
            handlers.Text(*this, event.Text);
            break;
        case WebSocketEvent::Kind::Error:
            if (handlers.Error) handlers.Error(*this, event.Text);
            break;
        case WebSocketEvent::Kind::Closed:
            if (handlers.Closed) handlers.Closed(*this, event.Code, event.Text);
            break;
    }
}

}  // namespace engine
