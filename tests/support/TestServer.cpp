// Compiled without sanitizers: with them, Boost.Beast takes minutes to compile.
#include "support/TestServer.h"

#include "support/OwnFolder.h"
#include "support/TestCertificate.h"

#include <utility>
//
#include <boost/asio/awaitable.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <chrono>
#include <deque>
#include <filesystem>
#include <fstream>
#include <functional>
#include <future>
#include <map>
#include <mutex>
#include <optional>
#include <thread>

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using asio::use_awaitable;
using asio::ip::tcp;
using PlainStream = beast::tcp_stream;
using SecureStream = beast::ssl_stream<beast::tcp_stream>;

// Names match without regard to case. The first of several equal headers wins, and a missing one
// gives an empty string.
std::string ServedRequest::Header(const std::string& name) const {
    for (const auto& [key, value] : Headers)
        if (beast::iequals(key, name)) return value;
    return {};
}

// One open connection, whatever its kind. Used on the server's thread.
struct Peer {
    // Closes the connection at once, without a goodbye. Begin sets it, and Converse replaces it
    // when the stream moves into the WebSocket.
    std::function<void()> Break{};
    std::function<void()> Write{};  // for a WebSocket: sends Outgoing, then closes it if Closing has a code
    std::deque<std::string> Outgoing{};
    websocket::close_reason Closing{};
    // True during the handshake and while WriteAll runs, since a WebSocket takes only one write at
    // a time.
    bool Writing = false;
};

// Shared by the test's thread and the server's thread. Answers to Open, below Lock, are used under
// that lock. Peers and the streams belong to the server's thread alone, so other threads reach
// them by posting to Io. Port and CaFile are settled before the thread starts.
struct TestServer::State {
    asio::io_context Io{1};
    tcp::acceptor Acceptor{Io};
    asio::ssl::context Tls{asio::ssl::context::tls_server};
    Options Chosen{};
    int Port = 0;
    std::optional<OwnFolder> Folder{};
    std::filesystem::path CaFile{};
    std::map<int, std::shared_ptr<Peer>> Peers{};
    int Accepted = 0;

    std::mutex Lock{};
    std::map<std::string, ScriptedReply> Answers{};
    std::vector<ServedRequest> Requests{};
    std::vector<std::string> Texts{};
    int Pings = 0;
    int Open = 0;

    std::thread Thread{};

    template <class Action>
    auto Locked(Action action) {
        // The result is returned by value, so lists are copied while the lock is still held.
        const std::lock_guard guard(Lock);
        return action();
    }

    // Notes the request and picks its answer in one go. This comes before any delay or drop, so a
    // test sees even requests that get no reply.
    ScriptedReply Record(const http::request<http::string_body>& request, int connection) {
        ServedRequest served;
        served.Method = std::string(request.method_string());
        served.Target = std::string(request.target());
        served.Body = request.body();
        for (const auto& field : request)
            served.Headers.emplace_back(std::string(field.name_string()), std::string(field.value()));
        served.Connection = connection;
        // Answers are found without the query: "/a?x=1" gets the answer for "/a".
        const std::string path = served.Target.substr(0, served.Target.find('?'));
        const std::lock_guard guard(Lock);
        Requests.push_back(served);
        const auto found = Answers.find(path);
        if (found != Answers.end()) return found->second;
        // A path without a scripted answer gets its own target back as the body.
        ScriptedReply echo;
        echo.Body = served.Target;
        return echo;
    }

    asio::awaitable<void> Accept();
    asio::awaitable<void> Begin(tcp::socket socket, int number);
    template <class Stream>
    asio::awaitable<void> Serve(Stream& stream, std::shared_ptr<Peer> peer, int number);
    template <class Stream>
    asio::awaitable<void> Reply(Stream& stream, const ScriptedReply& reply, bool keepAlive);
    template <class Stream>
    asio::awaitable<void> Converse(Stream& stream, std::shared_ptr<Peer> peer,
                                   const http::request<http::string_body>& request);
    template <class WebSocket>
    static asio::awaitable<void> WriteAll(std::shared_ptr<WebSocket> socket, std::shared_ptr<Peer> peer);
};

asio::awaitable<void> TestServer::State::Accept() {
    for (;;) {
        tcp::socket socket = co_await Acceptor.async_accept(use_awaitable);
        socket.set_option(tcp::no_delay(true));
        // Each connection runs as its own coroutine, so a slow one does not hold up the next
        // accept. Numbers start at 1.
        asio::co_spawn(Io, Begin(std::move(socket), ++Accepted), asio::detached);
    }
}

asio::awaitable<void> TestServer::State::Begin(tcp::socket socket, int number) {
    auto peer = std::make_shared<Peer>();
    Peers[number] = peer;
    Locked([this] { return ++Open; });
    try {
        if (Chosen.Secure) {
            SecureStream stream(std::move(socket), Tls);
            // Refers to a local stream, so it is valid only while that stream lives. Nothing may
            // suspend between the stream's end and Peers.erase, or BreakConnections could call it
            // too late.
            peer->Break = [&stream] { beast::get_lowest_layer(stream).close(); };
            co_await stream.async_handshake(asio::ssl::stream_base::server, use_awaitable);
            co_await Serve(stream, peer, number);
        } else {
            PlainStream stream(std::move(socket));
            peer->Break = [&stream] { stream.close(); };
            co_await Serve(stream, peer, number);
        }
    } catch (const std::exception&) {
        // The connection has broken, as some tests want it.
    }
    // Reached after a normal end as well as after an exception, which keeps Peers and Open in
    // step.
    Peers.erase(number);
    Locked([this] { return --Open; });
}

template <class Stream>
asio::awaitable<void> TestServer::State::Serve(Stream& stream, std::shared_ptr<Peer> peer, int number) {
    // Kept across requests, since a read may already take in the start of the next one.
    beast::flat_buffer buffer;
    bool keepAlive = true;
    while (keepAlive) {
        http::request<http::string_body> request;
        co_await http::async_read(stream, buffer, request, use_awaitable);
        const ScriptedReply reply = Record(request, number);
        if (reply.Delay > 0) {
            // Delay is in seconds: 0.25 waits 250 ms. Only this connection waits, as the thread
            // goes on with the others.
            asio::steady_timer timer(Io, std::chrono::milliseconds(static_cast<int>(reply.Delay * 1000)));
            co_await timer.async_wait(use_awaitable);
        }
        // Returning destroys the stream, so the client sees the connection end without an answer.
        if (reply.Dropped) co_return;
        // With another status, an upgrade request gets a plain HTTP reply, which refuses the
        // WebSocket.
        if (websocket::is_upgrade(request) && reply.Status == 200) {
            co_await Converse(stream, peer, request);
            co_return;
        }
        // After half a body the connection has to close, or the client would wait for the rest.
        keepAlive = request.keep_alive() && !reply.HalfBody;
        co_await Reply(stream, reply, keepAlive);
    }
}

template <class Stream>
asio::awaitable<void> TestServer::State::Reply(Stream& stream, const ScriptedReply& reply, bool keepAlive) {
    // Written by hand, because some replies are wrong on purpose: with HalfBody, "abcdef" is
    // announced as 6 bytes but only "abc" is sent. An Endless reply has no length and repeats its
    // body until a write fails.
    std::string text = "HTTP/1.1 " + std::to_string(reply.Status) + " " + reply.Reason + "\r\n";
    for (const auto& [name, value] : reply.Headers) text += name + ": " + value + "\r\n";
    if (!reply.Endless) text += "Content-Length: " + std::to_string(reply.Body.size()) + "\r\n";
    text += keepAlive ? "\r\n" : "Connection: close\r\n\r\n";
    text += reply.HalfBody ? reply.Body.substr(0, reply.Body.size() / 2) : reply.Body;
    co_await asio::async_write(stream, asio::buffer(text), use_awaitable);
    while (reply.Endless) co_await asio::async_write(stream, asio::buffer(reply.Body), use_awaitable);
}

template <class Stream>
asio::awaitable<void> TestServer::State::Converse(Stream& stream, std::shared_ptr<Peer> peer,
                                                  const http::request<http::string_body>& request) {
    // Shared, because WriteAll runs as a coroutine of its own and may still need the socket when
    // this one ends. The old stream is moved from, so Break has to be set anew.
    auto socket = std::make_shared<websocket::stream<Stream>>(std::move(stream));
    peer->Break = [socket] { beast::get_lowest_layer(*socket).close(); };
    // Beast answers pings by itself while a read is pending; this only counts them.
    socket->control_callback([this](websocket::frame_type kind, beast::string_view) {
        if (kind == websocket::frame_type::ping) Locked([this] { return ++Pings; });
    });
    // The peer owns this function, so a strong pointer to the peer would keep both alive for good.
    // Callers hold the peer during the call, which is why lock succeeds.
    peer->Write = [this, socket, weak = std::weak_ptr(peer)] {
        const std::shared_ptr<Peer> held = weak.lock();
        // If a WriteAll is already running, it finds the new text in the queue, and no second one
        // starts.
        if (!std::exchange(held->Writing, true)) asio::co_spawn(Io, WriteAll(socket, held), asio::detached);
    };
    // The client may know of the socket before this side does: texts that are sent meanwhile wait.
    peer->Writing = true;
    co_await socket->async_accept(request, use_awaitable);
    peer->Writing = false;
    if (!peer->Outgoing.empty() || peer->Closing.code) peer->Write();
    // Left only by an exception, when the client closes or the connection breaks. Begin catches
    // it.
    for (;;) {
        beast::flat_buffer message;
        co_await socket->async_read(message, use_awaitable);
        const std::string text = beast::buffers_to_string(message.data());
        Locked([&] { Texts.push_back(text); });
    }
}

template <class WebSocket>
asio::awaitable<void> TestServer::State::WriteAll(std::shared_ptr<WebSocket> socket,
                                                  std::shared_ptr<Peer> peer) {
    // Looks at the queue again after each write, so texts added meanwhile go out too, in order.
    while (!peer->Outgoing.empty()) {
        // The coroutine keeps the text itself, since its bytes must stay in place until the write
        // is done.
        const std::string text = std::move(peer->Outgoing.front());
        peer->Outgoing.pop_front();
        co_await socket->async_write(asio::buffer(text), use_awaitable);
    }
    // Nothing can be sent after the closing: a second one at the same time would end the program.
    if (peer->Closing.code) co_return co_await socket->async_close(peer->Closing, use_awaitable);
    // Not reached after a closing: Writing then stays true, and later calls of Write start
    // nothing.
    peer->Writing = false;
}

TestServer::TestServer() : TestServer(Options{}) {}

// The socket listens before the constructor returns, so a client can connect right away.
TestServer::TestServer(Options options) : _state(std::make_unique<State>()) {
    _state->Chosen = std::move(options);
    const tcp::endpoint place(asio::ip::make_address("127.0.0.1"),
                              static_cast<uint16_t>(_state->Chosen.Port));
    _state->Acceptor.open(place.protocol());
    _state->Acceptor.set_option(tcp::acceptor::reuse_address(true));
    _state->Acceptor.bind(place);
    _state->Acceptor.listen();
    // With a chosen port of 0 the system picks a free one, so the real number is read back.
    _state->Port = _state->Acceptor.local_endpoint().port();
    if (_state->Chosen.Secure) {
        const TestCertificate made =
            TestCertificate::Make(_state->Chosen.CertifiedFor, _state->Chosen.SecondsLeft);
        _state->Tls.use_certificate_chain(asio::buffer(made.Certificate));
        _state->Tls.use_private_key(asio::buffer(made.Key), asio::ssl::context::pem);
        // Clients can be given this file as their CA. Its folder is deleted with the state.
        _state->CaFile = _state->Folder.emplace() / "certificate.pem";
        std::ofstream(_state->CaFile) << made.Certificate;
    }
    // Has to be spawned before the thread starts, because run returns at once when there is no
    // work.
    asio::co_spawn(_state->Io, _state->Accept(), asio::detached);
    _state->Thread = std::thread([state = _state.get()] { state->Io.run(); });
}

TestServer::~TestServer() {
    // Abandons whatever connections are still waiting. The thread uses the state through a plain
    // pointer, so it has to be joined before the state goes.
    _state->Io.stop();
    _state->Thread.join();
}

int TestServer::Port() const { return _state->Port; }
std::string TestServer::CaFile() const { return _state->CaFile.string(); }

std::string TestServer::Url(const std::string& target) const {
    return (_state->Chosen.Secure ? "https" : "http") + ("://127.0.0.1:" + std::to_string(Port())) + target;
}

std::string TestServer::Socket(const std::string& target) const {
    return (_state->Chosen.Secure ? "wss" : "ws") + ("://127.0.0.1:" + std::to_string(Port())) + target;
}

// Give the path without a query. The answer serves each later request for it until another call
// replaces it.
void TestServer::Answer(const std::string& path, ScriptedReply reply) {
    _state->Locked([&] { _state->Answers[path] = std::move(reply); });
}

std::vector<ServedRequest> TestServer::Requests() const {
    return _state->Locked([this] { return _state->Requests; });
}
std::vector<std::string> TestServer::Texts() const {
    return _state->Locked([this] { return _state->Texts; });
}
int TestServer::OpenConnections() const {
    return _state->Locked([this] { return _state->Open; });
}
// Counts on the server's thread, which owns Peers, and blocks until the result is there. Called on
// that thread, it would wait for itself. Only WebSockets have a Write, and those still in their
// handshake count too.
int TestServer::OpenSockets() const {
    std::promise<int> count;
    asio::post(_state->Io, [&, state = _state.get()] {
        int open = 0;
        for (const auto& [number, peer] : state->Peers) open += peer->Write ? 1 : 0;
        count.set_value(open);
    });
    return count.get_future().get();
}
int TestServer::Pings() const {
    return _state->Locked([this] { return _state->Pings; });
}

// Returns before anything is sent. The text is copied into the posted action and queued for each
// WebSocket; plain HTTP connections are skipped.
void TestServer::SendText(const std::string& text) {
    asio::post(_state->Io, [state = _state.get(), text] {
        for (const auto& [number, peer] : state->Peers) {
            if (!peer->Write) continue;
            peer->Outgoing.push_back(text);
            peer->Write();
        }
    });
}

// The code must not be 0, which WriteAll reads as no closing. Texts already queued go out first.
void TestServer::CloseSockets(int code, const std::string& reason) {
    asio::post(_state->Io, [state = _state.get(), code, reason] {
        for (const auto& [number, peer] : state->Peers) {
            if (!peer->Write) continue;
            peer->Closing = websocket::close_reason(static_cast<websocket::close_code>(code), reason);
            peer->Write();
        }
    });
}

// Pending reads and writes then fail, and each Begin removes its own peer later, so Peers does not
// change during this loop.
void TestServer::BreakConnections() {
    asio::post(_state->Io, [state = _state.get()] {
        for (const auto& [number, peer] : state->Peers)
            if (peer->Break) peer->Break();
    });
}
