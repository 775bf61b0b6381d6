// The only file that includes Beast: it takes half a minute to compile.
#include "net/Listener.h"

#include "bundles/Certificate.h"
#include "net/Site.h"

#include <openssl/crypto.h>
#include <poll.h>
#include <sys/socket.h>

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <chrono>
#include <condition_variable>
#include <cstdio>
#include <deque>
#include <map>
#include <mutex>
#include <optional>
#include <system_error>
#include <thread>
#include <type_traits>

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::ip::tcp;

namespace {

constexpr std::size_t LargestBody = 8 << 20;
constexpr unsigned LargestHeader = 64 << 10;  // all values of a request travel in its first line
constexpr std::size_t LargestFrame = 64 << 10;
constexpr std::size_t MostWaiting = 8 << 20;  // bytes for somebody who asks and never reads

using Clock = std::chrono::steady_clock;
constexpr std::chrono::seconds Patience{60};      // with somebody who is connected and asks nothing
constexpr std::chrono::seconds ShortPatience{1};  // while there is no room for others

void Sleep(double seconds) { std::this_thread::sleep_for(std::chrono::duration<double>(seconds)); }

HttpRequest Read(const http::request<http::string_body>& message, const tcp::socket& socket) {
    const std::string target(message.target());
    const auto mark = target.find('?');
    HttpRequest request;
    request.Method = std::string(message.method_string());
    request.Path = target.substr(0, mark);
    if (mark != std::string::npos) request.Query = target.substr(mark + 1);
    request.ContentType = std::string(message[http::field::content_type]);
    request.Authorization = std::string(message[http::field::authorization]);
    request.Body = message.body();
    beast::error_code gone;
    request.Peer = socket.remote_endpoint(gone).address().to_string();
    return request;
}

// All work on the stream happens on the thread of the connection; others only post to it.
class OpenSocket : public Socket, public std::enable_shared_from_this<OpenSocket> {
  public:
    OpenSocket(std::shared_ptr<asio::io_context> context, tcp::socket socket)
        : _context(std::move(context)), _stream(std::move(socket)) {}

    void Send(std::string text) override {
        asio::post(*_context, [weak = weak_from_this(), text = std::move(text)]() mutable {
            const auto self = weak.lock();
            if (!self) return;
            if (self->_waitingBytes > MostWaiting) return self->HangUp();
            self->_waitingBytes += text.size();
            self->_waiting.push_back(std::move(text));
            if (self->_waiting.size() == 1) self->WriteNext();
        });
    }
    void Close() override {
        asio::post(*_context, [weak = weak_from_this()] {
            if (const auto self = weak.lock()) self->HangUp();
        });
    }

    void Run(Site& site, const http::request<http::string_body>& upgrade) {
        beast::error_code error;
        _stream.accept(upgrade, error);
        if (error) return;
        _stream.text(true);
        _stream.read_message_max(LargestFrame);
        // It ends here even when it fails: the site would keep a socket that nobody reads.
        const std::unique_ptr<Conversation> conversation =
            site.Open(Read(upgrade, _stream.next_layer()), shared_from_this());
        if (!conversation) {
            _stream.close(beast::websocket::close_code::policy_error, error);
            return;
        }
        _stream.control_callback([&conversation](beast::websocket::frame_type kind, beast::string_view) {
            if (kind == beast::websocket::frame_type::ping) conversation->Tick();
        });
        ReadNext(*conversation);
        _context->run();
    }

  private:
    void HangUp() {
        beast::error_code ignored;
        _stream.next_layer().close(ignored);
    }
    void ReadNext(Conversation& conversation) {
        _stream.async_read(_received, [this, &conversation](beast::error_code error, std::size_t) {
            if (error) return _context->stop();
            conversation.Receive(beast::buffers_to_string(_received.data()));
            _received.clear();
            ReadNext(conversation);
        });
    }
    void WriteNext() {
        _stream.async_write(asio::buffer(_waiting.front()), [this](beast::error_code error, std::size_t) {
            if (error) return _context->stop();
            _waitingBytes -= _waiting.front().size();
            _waiting.pop_front();
            if (!_waiting.empty()) WriteNext();
        });
    }

    std::shared_ptr<asio::io_context> _context;
    beast::websocket::stream<tcp::socket> _stream;
    beast::flat_buffer _received{};
    std::deque<std::string> _waiting{};
    std::size_t _waitingBytes = 0;
};

}  // namespace

class Listener::Port {
  public:
    Port(Site& site, const std::string& address, int port, Certificate* certificate)
        : _site(site),
          _endpoint(asio::ip::make_address(address), static_cast<unsigned short>(port)),
          _certificate(certificate),
          _acceptor(_context) {
        Listen();
        _thread = std::thread([this] { AcceptAll(); });
    }

    ~Port() {
        {
            const std::lock_guard lock(_mutex);
            _isEnding = true;
            HangUp();
        }
        _thread.join();
        std::unique_lock lock(_mutex);
        _ended.wait(lock, [this] { return _threads == 0; });
    }

  private:
    void Listen() {
        _acceptor.open(_endpoint.protocol());
        _acceptor.set_option(tcp::acceptor::reuse_address(true));
        _acceptor.bind(_endpoint);
        _acceptor.listen();
    }

    // Ends the wait for connections and every connection that is open. Needs the lock.
    void HangUp() {
        ::shutdown(_acceptor.native_handle(), SHUT_RDWR);
        for (const auto& [number, connection] : _connections) ::shutdown(connection.Handle, SHUT_RDWR);
    }

    void AcceptAll() {
        for (;;) {
            WaitForConnection();
            beast::error_code error;
            tcp::socket socket = _acceptor.accept(_context, error);
            std::unique_lock lock(_mutex);
            if (_isEnding) return;
            if (_refuseSeconds > 0) {
                const double seconds = std::exchange(_refuseSeconds, 0);
                _acceptor.close(error);
                lock.unlock();
                Sleep(seconds);
                lock.lock();
                Listen();
                continue;
            }
            if (!error && Start(socket)) continue;
            // There are no files or threads left for it.
            LetGo(ShortPatience);
            lock.unlock();
            Sleep(0.1);
        }
    }

    // Looks after the others meanwhile.
    void WaitForConnection() {
        constexpr int Second = 1000;
        pollfd acceptor{_acceptor.native_handle(), POLLIN, 0};
        while (::poll(&acceptor, 1, Second) == 0) {
            const std::lock_guard lock(_mutex);
            LetGo(Patience);
        }
    }

    // Ends the connections of those who have asked nothing for so long. Needs the lock.
    void LetGo(std::chrono::seconds patience) {
        for (const auto& [number, connection] : _connections)
            if (connection.SilentSince && *connection.SilentSince + patience <= Clock::now())
                ::shutdown(connection.Handle, SHUT_RDWR);
    }

    // On a thread of its own; false when there is none. Needs the lock.
    bool Start(tcp::socket& socket) {
        const int number = ++_lastNumber, handle = socket.native_handle();
        try {
            std::thread([this, number, handle] {
                try {
                    ServeConnection(number, handle);
                } catch (const std::exception& fault) {
                    std::fprintf(stderr, "connection ended: %s\n", fault.what());
                }
                ::OPENSSL_thread_stop();  // the program may end before the thread has
                const std::lock_guard last(_mutex);
                --_threads;
                _ended.notify_all();
            }).detach();
        } catch (const std::system_error&) {
            return false;
        }
        ++_threads;
        _connections[number] = {handle, Clock::now()};
        beast::error_code ignored;
        socket.release(ignored);
        return true;
    }

    void ServeConnection(int number, int handle) {
        std::unique_lock lock(_mutex);  // until it has been handed over
        tcp::socket socket(_context, _endpoint.protocol(), handle);
        lock.unlock();
        // Before it is closed: its handle may be another's at once.
        const std::shared_ptr<void> end(nullptr, [&](void*) {
            const std::lock_guard last(_mutex);
            _connections.erase(number);
        });
        socket.set_option(tcp::no_delay(true));
        if (!_certificate) {
            if (const auto upgrade = Serve(number, socket)) Talk(std::move(socket), *upgrade);
        } else {
            asio::ssl::context tls(asio::ssl::context::tls_server);
            const CertificateFiles files = _certificate->Files();
            tls.use_certificate_chain_file(files.Certificate);
            tls.use_private_key_file(files.Key, asio::ssl::context::pem);
            asio::ssl::stream<tcp::socket&> stream(socket, tls);
            beast::error_code error;
            stream.handshake(asio::ssl::stream_base::server, error);
            if (!error) Serve(number, stream);
        }
    }

    // Only a WebSocket needs a context of its own, which takes three more files.
    void Talk(tcp::socket socket, const http::request<http::string_body>& upgrade) {
        const auto context = std::make_shared<asio::io_context>(1);
        tcp::socket own(*context, _endpoint.protocol(), socket.release());
        std::make_shared<OpenSocket>(context, std::move(own))->Run(_site, upgrade);
    }

    void NoteSilence(int number, std::optional<Clock::time_point> since) {
        const std::lock_guard lock(_mutex);
        _connections[number].SilentSince = since;
    }

    // Answers request after request; the last one is returned when it asks for a WebSocket.
    template <class Stream>
    std::unique_ptr<http::request<http::string_body>> Serve(int number, Stream& stream) {
        beast::flat_buffer buffer;
        beast::error_code error;
        for (;;) {
            http::request_parser<http::string_body> parser;
            parser.body_limit(LargestBody);
            parser.header_limit(LargestHeader);
            NoteSilence(number, Clock::now());
            http::read(stream, buffer, parser, error);
            if (error) return {};
            NoteSilence(number, {});
            auto message = parser.release();
            if (beast::websocket::is_upgrade(message))
                return std::make_unique<http::request<http::string_body>>(std::move(message));

            HttpReply reply = _site.Answer(Read(message, beast::get_lowest_layer(stream)));
            if (reply.Delay > 0) Sleep(reply.Delay);
            if (reply.RefuseSeconds > 0) {
                const std::lock_guard lock(_mutex);
                _refuseSeconds = reply.RefuseSeconds;
                HangUp();
            }
            if (reply.IsDropped) return {};

            http::response<http::string_body> response(static_cast<http::status>(reply.Status), 11);
            response.set(http::field::content_type, reply.Type);
            response.set(http::field::cache_control, "no-store");
            response.keep_alive(message.keep_alive() && !reply.IsCutShort);
            response.content_length(reply.Body.size());
            if (reply.IsCutShort) reply.Body.resize(reply.Body.size() / 2);
            response.body() = std::move(reply.Body);
            http::write(stream, response, error);
            if (error || !response.keep_alive()) return {};
        }
    }

    struct Connection {
        int Handle = 0;
        std::optional<Clock::time_point> SilentSince{};  // none while it is answered, or open for both
    };

    Site& _site;
    tcp::endpoint _endpoint;
    Certificate* _certificate;
    asio::io_context _context{};
    tcp::acceptor _acceptor;
    std::thread _thread{};
    std::mutex _mutex{};
    std::condition_variable _ended{};
    std::map<int, Connection> _connections{};  // by number
    int _lastNumber = 0;
    int _threads = 0;
    double _refuseSeconds = 0;
    bool _isEnding = false;
};

Listener::Listener(Site& site, const std::string& address, int port, Certificate* certificate)
    : _port(std::make_unique<Port>(site, address, port, certificate)) {}
Listener::~Listener() = default;
