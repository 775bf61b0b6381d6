// The only file of the server that includes Beast, which takes half a minute to compile.
#include "net/Listener.h"

#include "base/Site.h"
#include "net/Certificate.h"
#include "net/Crowd.h"

#include <openssl/crypto.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <chrono>
#include <condition_variable>
#include <cstdio>
#include <deque>
#include <fstream>
#include <limits>
#include <map>
#include <mutex>
#include <stdexcept>
#include <string_view>
#include <system_error>
#include <thread>
#include <type_traits>

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::ip::tcp;

namespace {

constexpr unsigned LargestHeader = 64 << 10;  // a request's values all stand in its first line
constexpr std::size_t LargestFrame = 64 << 10;
// Bytes that may wait for a WebSocket whose guest doesn't read.
constexpr std::size_t MostWaiting = 2 << 20;
// Bytes of a reply that are sent, or read from a file, at a time.
constexpr std::size_t LargestPiece = 16 << 10;
// Bytes that the system keeps for a guest who doesn't read. They are few enough that even a very slow
// connection makes room for the next piece of a reply within a minute.
constexpr int LargestQueue = 128 << 10;
constexpr std::chrono::seconds PauseOfPings{20};

void Sleep(double seconds) { std::this_thread::sleep_for(std::chrono::duration<double>(seconds)); }

std::string AddressOf(const tcp::socket& socket) {
    beast::error_code gone;
    return socket.remote_endpoint(gone).address().to_string();
}

// Reads a request without its body.
HttpRequest Read(const http::request_header<>& message, const tcp::socket& socket) {
    const std::string target(message.target());
    const auto mark = target.find('?');
    HttpRequest request;
    request.Method = std::string(message.method_string());
    request.Path = target.substr(0, mark);
    if (mark != std::string::npos) request.Query = target.substr(mark + 1);
    request.ContentType = std::string(message[http::field::content_type]);
    request.Authorization = std::string(message[http::field::authorization]);
    request.Peer = AddressOf(socket);
    return request;
}

// The stream of a request, which reports to the Crowd how many bytes have arrived.
template <class Stream>
class Heard {
  public:
    Heard(Stream& stream, Crowd& crowd, int guest) : _stream(stream), _crowd(crowd), _guest(guest) {}
    template <class Buffers>
    std::size_t read_some(const Buffers& buffers, beast::error_code& error) {
        const std::size_t size = _stream.read_some(buffers, error);
        _crowd.NoteSent(_guest, size);
        return size;
    }
    template <class Buffers>
    std::size_t read_some(const Buffers& buffers) {
        beast::error_code error;
        const std::size_t size = read_some(buffers, error);
        if (error) throw beast::system_error(error);
        return size;
    }

  private:
    Stream& _stream;
    Crowd& _crowd;
    const int _guest;
};

// The body of a reply, in pieces: from memory or from a file.
class Content {
  public:
    explicit Content(const HttpReply& reply) : _reply(reply), _size(reply.Body.size()) {
        if (reply.File.empty()) return;
        _file.open(reply.File, std::ios::binary | std::ios::ate);
        _size = _file ? std::size_t(_file.tellg()) : 0;
        _file.seekg(0);
        _piece.resize(std::min(_size, LargestPiece));
    }
    std::size_t Size() const { return _size; }
    // The next piece; empty at the end.
    std::string_view Next() {
        const std::size_t most = std::min(LargestPiece, (_reply.IsCutShort ? _size / 2 : _size) - _sent);
        std::string_view next =
            std::string_view(_reply.Body).substr(std::min(_sent, _reply.Body.size()), most);
        if (!_reply.File.empty()) {
            _file.read(_piece.data(), std::streamsize(most));
            next = std::string_view(_piece).substr(0, std::size_t(_file.gcount()));
        }
        _sent += next.size();
        return next;
    }

  private:
    const HttpReply& _reply;
    std::ifstream _file{};
    std::string _piece{};
    std::size_t _size, _sent = 0;
};

// All work on the stream happens on the thread of the connection; others only post to it.
class OpenSocket : public Socket, public std::enable_shared_from_this<OpenSocket> {
  public:
    OpenSocket(std::shared_ptr<asio::io_context> context, tcp::socket socket, Crowd& crowd, int guest)
        : _context(std::move(context)),
          _stream(std::move(socket)),
          _pause(*_context),
          _crowd(crowd),
          _guest(guest) {}

    void Send(std::string text) override {
        if (!_crowd.MayWait(_guest, text.size())) return;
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
        // From now on the guest is hung up on after a minute of silence (see Crowd), also if his socket is
        // refused.
        NoteHeard();
        beast::error_code error;
        _stream.accept(upgrade, error);
        if (error) return;
        _stream.text(true);
        _stream.read_message_max(LargestFrame);
        // The conversation ends with this function, even if that throws: otherwise the site would go on
        // writing to a closed socket.
        const std::unique_ptr<Conversation> conversation =
            site.Open(Read(upgrade, _stream.next_layer()), shared_from_this());
        if (!conversation) {
            _stream.close(beast::websocket::close_code::policy_error, error);
            return;
        }
        _stream.control_callback([&, this](beast::websocket::frame_type kind, beast::string_view) {
            NoteHeard();
            if (kind == beast::websocket::frame_type::ping) conversation->Tick();
        });
        PingNext();
        ReadNext(*conversation);
        _context->run();
    }

  private:
    void HangUp() {
        beast::error_code ignored;
        _stream.next_layer().close(ignored);
    }
    // Notes a sign of life. While messages wait for a guest, only reading them counts as one.
    void NoteHeard() {
        if (_waiting.empty()) _crowd.Note(_guest, Crowd::State::Talks);
    }
    void PingNext() {
        _pause.expires_after(PauseOfPings);
        _pause.async_wait([this](beast::error_code ended) {
            if (ended) return;
            _stream.async_ping({}, [this](beast::error_code error) {
                if (!error) PingNext();
            });
        });
    }
    void ReadNext(Conversation& conversation) {
        _stream.async_read(_received, [this, &conversation](beast::error_code error, std::size_t) {
            if (error) return _context->stop();
            NoteHeard();
            conversation.Receive(beast::buffers_to_string(_received.data()));
            _received.clear();
            // Send posts the replies, so they are in `_waiting` when this runs. The next message is read only
            // when the client has taken them.
            asio::post(*_context, [this, &conversation] {
                if (_waiting.empty())
                    ReadNext(conversation);
                else
                    _held = &conversation;
            });
        });
    }
    void WriteNext() {
        _crowd.Note(_guest, Crowd::State::Takes);
        _stream.async_write(asio::buffer(_waiting.front()), [this](beast::error_code error, std::size_t) {
            if (error) return _context->stop();
            _waitingBytes -= _waiting.front().size();
            _crowd.NoteTaken(_guest, _waiting.front().size());
            _waiting.pop_front();
            if (!_waiting.empty()) return WriteNext();
            NoteHeard();
            if (Conversation* held = std::exchange(_held, nullptr)) ReadNext(*held);
        });
    }

    std::shared_ptr<asio::io_context> _context;
    beast::websocket::stream<tcp::socket> _stream;
    asio::steady_timer _pause;
    Crowd& _crowd;
    const int _guest;  // the guest's number in `_crowd`
    beast::flat_buffer _received{};
    std::deque<std::string> _waiting{};
    std::size_t _waitingBytes = 0;
    Conversation* _held = nullptr;  // reads its next message when no reply waits any more
};

}  // namespace

class Listener::Port {
  public:
    Port(Site& site, Crowd& crowd, const std::string& address, int port, Certificate* certificate)
        : _site(site),
          _crowd(crowd),
          _endpoint(asio::ip::make_address(address), static_cast<unsigned short>(port)),
          _certificate(certificate),
          _acceptor(_context) {
        Listen();
        // Keeps the port's number when it listens again after a pause.
        _endpoint = _acceptor.local_endpoint();
        _thread = std::thread([this] { AcceptAll(); });
    }

    ~Port() {
        {
            const std::lock_guard lock(_mutex);
            _isEnding = true;
            HangUp();
            _ended.notify_all();
        }
        _thread.join();
        std::unique_lock lock(_mutex);
        _ended.wait(lock, [this] { return _threads == 0; });
    }

    int Number() const { return _endpoint.port(); }

  private:
    void Listen() {
        _acceptor.open(_endpoint.protocol());
        _acceptor.set_option(tcp::acceptor::reuse_address(true));
        boost::system::error_code fault;
        if (_acceptor.bind(_endpoint, fault) ||
            _acceptor.listen(asio::socket_base::max_listen_connections, fault))
            throw std::runtime_error(_endpoint.address().to_string() + ":" +
                                     std::to_string(_endpoint.port()) + ": " + fault.message());
    }

    // Ends the wait for connections and all open connections. Call with `_mutex` locked.
    void HangUp() {
        ::shutdown(_acceptor.native_handle(), SHUT_RDWR);
        _crowd.HangUp(this);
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
                _ended.wait_for(lock, std::chrono::duration<double>(seconds), [this] { return _isEnding; });
                if (_isEnding) return;
                Listen();
                continue;
            }
            if (!error && Start(socket)) continue;
            // No file or thread is left for the connection.
            _crowd.LetOneGo();
            lock.unlock();
            Sleep(0.1);
        }
    }

    // Waits for a connection, and ends those that keep the server waiting.
    void WaitForConnection() {
        constexpr int Second = 1000;
        pollfd acceptor{_acceptor.native_handle(), POLLIN, 0};
        do _crowd.LetGo();
        while (::poll(&acceptor, 1, Second) == 0 || !_crowd.MakeRoom());
    }

    // Serves the connection on its own thread; false when the system has none left. Call with `_mutex`
    // locked.
    bool Start(tcp::socket& socket) {
        const int handle = socket.native_handle(), guest = _crowd.Enter(this, handle, AddressOf(socket));
        try {
            std::thread([this, guest, handle] {
                try {
                    ServeConnection(guest, handle);
                } catch (const std::exception& fault) {
                    std::fprintf(stderr, "connection ended: %s\n", fault.what());
                }
                ::OPENSSL_thread_stop();  // here, since the program may end before the thread does
                const std::lock_guard last(_mutex);
                --_threads;
                _ended.notify_all();
            }).detach();
        } catch (const std::system_error&) {
            _crowd.Leave(guest);
            return false;
        }
        ++_threads;
        beast::error_code ignored;
        socket.release(ignored);
        return true;
    }

    void ServeConnection(int guest, int handle) {
        std::unique_lock lock(_mutex);  // waits until Start has released its socket
        tcp::socket socket(_context, _endpoint.protocol(), handle);
        lock.unlock();
        // Leaves before the socket is closed: another connection may get the same handle at once.
        const std::shared_ptr<void> end(nullptr, [&](void*) { _crowd.Leave(guest); });
        socket.set_option(tcp::no_delay(true));
        socket.set_option(tcp::socket::send_buffer_size(LargestQueue));
        if (!_certificate) {
            if (const auto upgrade = Serve(guest, socket)) Talk(guest, socket, *upgrade);
        } else {
            beast::error_code error;
            // TLS takes memory only for clients that send something.
            socket.wait(tcp::socket::wait_read, error);
            asio::ssl::stream<tcp::socket&> stream(socket, Tls());
            stream.handshake(asio::ssl::stream_base::server, error);
            if (!error) Serve(guest, stream);
        }
    }

    // The TLS context, shared by all connections with the same certificate.
    asio::ssl::context& Tls() {
        const std::lock_guard lock(_mutex);
        const CertificateFiles files = _certificate->Files();
        if (const auto known = _tls.find(files.Certificate); known != _tls.end()) return known->second;
        asio::ssl::context tls(asio::ssl::context::tls_server);
        tls.use_certificate_chain_file(files.Certificate);
        tls.use_private_key_file(files.Key, asio::ssl::context::pem);
        ::SSL_CTX_set_session_cache_mode(tls.native_handle(), SSL_SESS_CACHE_OFF);
        return _tls.emplace(files.Certificate, std::move(tls)).first->second;
    }

    // A WebSocket needs its own context, which takes three more files, and its own copy of the handle,
    // which it may close at any time.
    void Talk(int guest, tcp::socket& socket, const http::request<http::string_body>& upgrade) {
        if (!_crowd.MayTalk(guest)) return;
        const auto context = std::make_shared<asio::io_context>(1);
        tcp::socket own(*context, _endpoint.protocol(), ::dup(socket.native_handle()));
        std::make_shared<OpenSocket>(context, std::move(own), _crowd, guest)->Run(_site, upgrade);
    }

    // Answers one request after the other. Returns a request for a WebSocket; null when the connection has
    // ended.
    template <class Stream>
    std::unique_ptr<http::request<http::string_body>> Serve(int guest, Stream& stream) {
        beast::flat_buffer buffer;
        beast::error_code error;
        Heard heard(stream, _crowd, guest);
        for (;;) {
            http::request_parser<http::string_body> parser;
            parser.header_limit(LargestHeader);
            parser.body_limit(std::numeric_limits<std::uint64_t>::max());  // until the header is read
            _crowd.Note(guest, Crowd::State::Asks);
            http::read_header(heard, buffer, parser, error);
            if (error) return {};
            const std::size_t longest =
                _site.LongestBody(Read(parser.get(), beast::get_lowest_layer(stream)));
            if (parser.content_length().value_or(0) > longest) return {};
            parser.body_limit(longest);
            http::read(heard, buffer, parser, error);
            if (error) return {};
            _crowd.Note(guest, Crowd::State::IsAnswered);
            auto message = parser.release();
            if (beast::websocket::is_upgrade(message))
                return std::make_unique<http::request<http::string_body>>(std::move(message));

            HttpRequest request = Read(message, beast::get_lowest_layer(stream));
            request.Body = std::move(message.body());
            const HttpReply reply = _site.Answer(request);
            if (reply.RefuseSeconds > 0) {
                const std::lock_guard lock(_mutex);
                _refuseSeconds = reply.RefuseSeconds;
                HangUp();
            }
            if (reply.IsDropped) return {};

            if (!Send(guest, stream, message, reply)) return {};
        }
    }

    // Sends the reply. Returns whether the connection can go on.
    template <class Stream>
    bool Send(int guest, Stream& stream, const http::request<http::string_body>& request,
              const HttpReply& reply) {
        const bool mayGoOn = request.keep_alive() && !reply.IsCutShort;
        Content content(reply);
        http::response<http::buffer_body> response(static_cast<http::status>(reply.Status), 11);
        response.set(http::field::content_type, reply.Type);
        response.set(http::field::cache_control, "no-store");
        if (reply.Late > 0) response.set("X-Late", std::to_string(reply.Late));
        if (reply.IsLost) response.set("X-Lost", "1");
        response.keep_alive(mayGoOn);
        response.content_length(content.Size());
        http::response_serializer<http::buffer_body> serializer(response);
        std::size_t left = content.Size();
        beast::error_code error;
        if (request.method() == http::verb::head) {
            _crowd.Note(guest, Crowd::State::Takes);
            http::write_header(stream, serializer, error);
            return !error && mayGoOn;
        }
        do {
            const std::string_view piece = content.Next();
            left -= piece.size();
            response.body().data = const_cast<char*>(piece.data());  // Beast only reads the data
            response.body().size = piece.size();
            response.body().more = !piece.empty() && left > 0;
            _crowd.Note(guest, Crowd::State::Takes);
            http::write(stream, serializer, error);
            if (error == http::error::need_buffer) error = {};
        } while (!error && response.body().more);
        return !error && mayGoOn && left == 0;
    }

    Site& _site;
    Crowd& _crowd;
    tcp::endpoint _endpoint;
    Certificate* _certificate;
    std::map<std::string, asio::ssl::context> _tls{};  // by the file of the certificate
    asio::io_context _context{};
    tcp::acceptor _acceptor;
    std::thread _thread{};
    std::mutex _mutex{};
    std::condition_variable _ended{};  // a connection has ended, or the port ends
    int _threads = 0;
    double _refuseSeconds = 0;
    bool _isEnding = false;
};

Listener::Listener(Site& site, Crowd& crowd, const std::string& address, int port, Certificate* certificate)
    : _port(std::make_unique<Port>(site, crowd, address, port, certificate)) {}
Listener::~Listener() = default;
int Listener::PortNumber() const { return _port->Number(); }
