// The only file of the client that includes Boost.Beast, which compiles slowly. Built without sanitizers.
#include "engine/net/WebSocketLink.h"

#include "engine/core/Answers.h"
#include "engine/device/Device.h"
#include "engine/net/WebSocket.h"

#include <utility>
// Boost.Asio uses std::exchange without including <utility>, so <utility> has to stay above.
#include <boost/asio/awaitable.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <chrono>
#include <deque>
#include <thread>

namespace engine {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using asio::use_awaitable;
using asio::ip::tcp;
using PlainStream = websocket::stream<beast::tcp_stream>;
using SecureStream = websocket::stream<beast::ssl_stream<beast::tcp_stream>>;

// In seconds. When it runs out, End reports Closed with the code and reason that were given to
// Close(), not an error, because `_closing` is set by then.
constexpr double closeTimeOut = 3;
constexpr size_t longestReason = 123;  // bytes that a closing frame holds beside its code

// A longer reason is cut between two characters.
void CutReason(std::string& reason) {
    if (reason.size() <= longestReason) return;
    // `reason[length]` is the first byte to be dropped. If it continues a UTF-8 character, the cut
    // would split that character, so the cut moves back to where it begins. With a three-byte
    // character at bytes 122 to 124, byte 123 is a continuation, so 122 bytes remain.
    size_t length = longestReason;
    while (length > 0 && (reason[length] & 0xC0) == 0x80) --length;
    reason.resize(length);
}

std::chrono::milliseconds Milliseconds(double seconds) {
    return std::chrono::milliseconds(static_cast<int64_t>(seconds * 1000));
}

// Serves all sockets. The context itself is never destroyed: that would wait for name look-ups that hang.
class NetworkThread {
  public:
    // The first call starts the thread. Every Link asks for the context through its member
    // `_context`.
    static asio::io_context& Context() {
        static NetworkThread thread;
        return *thread._context;
    }
    // stop() lets run() return without waiting for pending operations. The join has to follow,
    // since destroying a thread that can still be joined ends the program.
    ~NetworkThread() {
        _context->stop();
        _thread.join();
    }

  private:
    // The hint 1 promises that a single thread runs the context. Handlers therefore never overlap,
    // and Link needs no locks for what it changes in them.
    asio::io_context* _context = new asio::io_context(1);
    // Without this guard, run() would return as soon as no operation was pending, and later
    // sockets would never be served.
    asio::executor_work_guard<asio::io_context::executor_type> _work{_context->get_executor()};
    // Has to stay the last member: the thread starts at once and uses `_context`.
    std::thread _thread{[this] { _context->run(); }};
};

// Send and Close only post their work, so the state of an opened connection changes on the network
// thread alone. Posted work, coroutines and the timer each hold a shared pointer, which keeps the
// link alive until the last of them is done, even if its owner has let go.
class Link : public WebSocketLink, public std::enable_shared_from_this<Link> {
  public:
    Link(WebSocketAddress address, const WebSocketSettings& settings,
         std::function<void(WebSocketEvent)> tell)
        : _address(std::move(address)), _settings(settings), _tell(std::move(tell)) {}

    // Separate from the constructor, because shared_from_this() works only once a shared_ptr owns
    // the object. The time limit covers look-up, connection, TLS and handshake together.
    void Start() {
        asio::post(_context, [self = shared_from_this()] {
            self->LimitTime(self->_settings.OpenTimeOut);
            asio::co_spawn(self->_context, Run(self), asio::detached);
        });
    }

    void Send(std::string text) override {
        // Answers::Await() runs here, on the calling thread, so the answer counts as awaited
        // before the network thread gets to the text.
        asio::post(_context,
                   [self = shared_from_this(), text = std::move(text), answer = Answers::Await()]() mutable {
                       if (self->_ended) return;
                       self->_outgoing.push_back(std::move(text));
                       self->_answer = std::move(answer);
                       // A pong to an earlier ping no longer matches from here on. If ping "1" is
                       // under way when the second text raises the count to 2, its pong leaves
                       // `_answer` alone, and only the pong "2" releases it.
                       ++self->_asked;
                       self->StartWriting();
                   });
    }

    void Close(int code, std::string reason) override {
        // Has to come before close_reason is built, whose text has a fixed capacity.
        CutReason(reason);
        asio::post(_context, [self = shared_from_this(), code, reason = std::move(reason),
                              answer = Answers::Await()] {
            // The first call decides the code and the reason; later ones change nothing.
            if (self->_ended || self->_closing) return;
            self->_answer = answer;
            ++self->_asked;
            self->_closing = true;
            self->_reason = websocket::close_reason(static_cast<websocket::close_code>(code), reason);
            // Without an open connection there is nobody to take leave of: End reports Closed at
            // once, and Finish stops the attempt.
            if (!self->_isOpen) return self->End({});
            self->LimitTime(closeTimeOut);
            // If a Write is already running, this does nothing, and that Write sends the closing
            // frame once the queue is empty.
            self->StartWriting();
        });
    }

  private:
    using Self = std::shared_ptr<Link>;

    // Takes the pointer by value, so that the coroutine's frame owns the link. The awaited
    // operations report failure by exceptions, which become the one final report here.
    static asio::awaitable<void> Run(Self self) {
        std::string error;
        try {
            tcp::resolver::results_type places = co_await self->_resolver.async_resolve(
                self->_address.Host, self->_address.Port, use_awaitable);
            // A look-up that was under way when the link ended can still succeed. Going on would
            // open a stream after Finish has already closed the streams there were.
            if (self->_ended) co_return;
            if (self->_address.Secure)
                co_await OpenSecure(self, std::move(places));
            else
                co_await OpenPlain(self, std::move(places));
        } catch (const boost::system::system_error& fault) {
            if (fault.code() == websocket::error::closed) co_return self->EndByPeer();
            error = fault.code().message();
        } catch (const std::exception& fault) {
            error = fault.what();
        }
        // When Converse returns because the link has ended, this is reached with an empty text,
        // and Finish ignores it.
        self->End(error);
    }

    static asio::awaitable<void> OpenPlain(Self self, tcp::resolver::results_type places) {
        self->_plain = std::make_unique<PlainStream>(self->_context);
        co_await Connect(*self->_plain, std::move(places));
        co_await Converse(self, *self->_plain);
    }

    static asio::awaitable<void> OpenSecure(Self self, tcp::resolver::results_type places) {
        const std::string& host = self->_address.Host;
        // The context has to be complete before the stream is made, because a new TLS session
        // copies its verify mode from it.
        self->_trust.set_default_verify_paths();
        if (!self->_settings.CaFile.empty()) self->_trust.load_verify_file(self->_settings.CaFile);
        self->_trust.set_verify_mode(asio::ssl::verify_peer);
        self->_secure = std::make_unique<SecureStream>(self->_context, self->_trust);
        co_await Connect(*self->_secure, std::move(places));

        auto& secured = self->_secure->next_layer();
        // verify_peer only checks that a known authority signed the certificate; this also demands
        // that it was issued for this host.
        secured.set_verify_callback(asio::ssl::host_name_verification(host));
        boost::system::error_code isName;
        // Parsing fails, and sets `isName`, when the host is not a numeric address. TLS allows
        // only names in the server name extension, so a numeric address is not sent.
        asio::ip::make_address(host, isName);
        if (isName) SSL_set_tlsext_host_name(secured.native_handle(), host.c_str());
        co_await secured.async_handshake(asio::ssl::stream_base::client, use_awaitable);
        co_await Converse(self, *self->_secure);
    }

    template <class Stream>
    static asio::awaitable<void> Connect(Stream& stream, tcp::resolver::results_type places) {
        auto& socket = beast::get_lowest_layer(stream);
        // Tries the addresses that the look-up found one after the other, until one accepts.
        co_await socket.async_connect(places, use_awaitable);
        socket.socket().set_option(tcp::no_delay(true));
    }

    // Runs from the handshake to the end of the connection, which async_read throws as an exception.
    template <class Stream>
    static asio::awaitable<void> Converse(Self self, Stream& stream) {
        // The library's own limits are off, since LimitTime watches over opening and closing.
        websocket::stream_base::timeout times{websocket::stream_base::none(), websocket::stream_base::none(),
                                              false};
        // An interval of 20 gives an idle limit of 40: a ping after 20 silent seconds, and a
        // failing read after 20 more.
        if (self->_settings.PingInterval > 0) {
            // The library pings after half of this time.
            times.idle_timeout = Milliseconds(self->_settings.PingInterval * 2);
            times.keep_alive_pings = true;
        }
        stream.set_option(times);
        stream.read_message_max(self->_settings.MaxText);
        // Holds a plain pointer: the link owns the stream, so a shared pointer in the callback
        // would form a cycle and neither would ever be freed.
        stream.control_callback([link = self.get()](websocket::frame_type kind, beast::string_view asked) {
            if (kind == websocket::frame_type::pong && asked == std::to_string(link->_asked))
                link->_answer = nullptr;
        });
        co_await stream.async_handshake(self->_address.Authority, self->_address.Target, use_awaitable);
        // `_isOpen` is still false, so no Write can run beside this ping.
        co_await AskForAnswer(self, stream);
        // Close() or the time limit may have ended the link meanwhile. Its last event is out, and
        // Open must not follow it.
        if (self->_ended) co_return;

        self->_isOpen = true;
        self->_limit.cancel();
        self->_tell({.What = WebSocketEvent::Kind::Open});
        for (;;) {
            beast::flat_buffer message;
            co_await stream.async_read(message, use_awaitable);
            // Binary messages are dropped, as is a text whose read was completed when the link
            // ended.
            if (stream.got_text() && !self->_ended)
                self->_tell(
                    {.What = WebSocketEvent::Kind::Text, .Text = beast::buffers_to_string(message.data())});
        }
    }

    // For scripts that wait for the server's answers (core/Answers.h). The server may send no answer to a
    // text, but it always answers a ping, and only after its answers to all earlier texts.
    template <class Stream>
    static asio::awaitable<void> AskForAnswer(Self self, Stream& stream) {
        if (Device::IsDebugBuild())
            co_await stream.async_ping(websocket::ping_data(std::to_string(self->_asked)), use_awaitable);
    }

    void StartWriting() {
        // A stream allows one write at a time. While one runs, new texts just wait in `_outgoing`,
        // where its loop finds them.
        if (!_isOpen || _ended || _writing) return;
        _writing = true;
        if (_plain) asio::co_spawn(_context, Write(shared_from_this(), *_plain), asio::detached);
        if (_secure) asio::co_spawn(_context, Write(shared_from_this(), *_secure), asio::detached);
    }

    // A write error also breaks the reading side, which reports it.
    template <class Stream>
    static asio::awaitable<void> Write(Self self, Stream& stream) {
        stream.text(true);
        while (!self->_outgoing.empty()) {
            // The buffer only points at the bytes, so this local has to hold them until the write
            // is done.
            const std::string text = std::move(self->_outgoing.front());
            self->_outgoing.pop_front();
            co_await stream.async_write(asio::buffer(text), use_awaitable);
            if (self->_outgoing.empty()) co_await AskForAnswer(self, stream);
        }
        if (self->_closing) {
            // LimitTime limits the closing: the library's own limit would end the program here.
            stream.set_option(websocket::stream_base::timeout{websocket::stream_base::none(),
                                                              websocket::stream_base::none(), false});
            co_await stream.async_close(self->_reason, use_awaitable);
        }
        // Not reached when a write throws: the flag then stays set, and no further write begins on
        // the broken stream.
        self->_writing = false;
    }

    // Setting a new time cancels the wait before it, whose handler then does nothing. So one timer
    // serves first the opening, then the closing.
    void LimitTime(double seconds) {
        _limit.expires_after(Milliseconds(seconds));
        _limit.async_wait([self = shared_from_this()](boost::system::error_code cancelled) {
            if (!cancelled) self->End("No connection in time");
        });
    }

    // The peer has closed, or has agreed to our closing.
    void EndByPeer() {
        // The code is 0 when the peer's closing frame held none; it is then reported as 1005.
        const websocket::close_reason reason = _plain ? _plain->reason() : _secure->reason();
        const int code = reason.code ? reason.code : static_cast<int>(websocket::close_code::no_status);
        Finish({.What = WebSocketEvent::Kind::Closed,
                .Text = reason.reason.c_str(),
                .Code = code,
                .IsLast = true});
    }

    // Chooses the report: Closed with our own code if we were closing, Error alone if the
    // connection never opened, otherwise Error followed by Closed with 1006.
    void End(const std::string& error) {
        using enum WebSocketEvent::Kind;
        if (_closing)
            return Finish(
                {.What = Closed, .Text = _reason.reason.c_str(), .Code = _reason.code, .IsLast = true});
        if (!_isOpen) return Finish({.What = Error, .Text = error, .IsLast = true});
        if (!_ended) _tell({.What = Error, .Text = error});
        constexpr int abnormal = static_cast<int>(websocket::close_code::abnormal);
        Finish({.What = Closed, .Text = error, .Code = abnormal, .IsLast = true});
    }

    // Reports the end, once, however it came, and lets go of everything.
    void Finish(WebSocketEvent last) {
        // Set before the streams are closed below: that makes pending operations fail, and their
        // exceptions lead back here through Run and End.
        if (std::exchange(_ended, true)) return;
        _tell(std::move(last));
        _answer = nullptr;
        _limit.cancel();
        _resolver.cancel();
        if (_plain) beast::get_lowest_layer(*_plain).close();
        if (_secure) beast::get_lowest_layer(*_secure).close();
    }

    // Has to stay above `_resolver` and `_limit`, which are built from it.
    asio::io_context& _context = NetworkThread::Context();
    WebSocketAddress _address;
    WebSocketSettings _settings;
    std::function<void(WebSocketEvent)> _tell;
    tcp::resolver _resolver{_context};
    asio::steady_timer _limit{_context};
    asio::ssl::context _trust{asio::ssl::context::tls_client};
    std::unique_ptr<PlainStream> _plain{};
    std::unique_ptr<SecureStream> _secure{};
    std::deque<std::string> _outgoing{};
    std::shared_ptr<void> _answer = Answers::Await();  // held while the server owes an answer
    int _asked = 0;                                    // number of texts and closings so far: names each ping
    websocket::close_reason _reason{};
    bool _isOpen = false;
    bool _closing = false;
    bool _writing = false;
    bool _ended = false;
};

}  // namespace

// `tell` may be called on the network thread before this function has returned.
std::shared_ptr<WebSocketLink> WebSocketLink::Open(WebSocketAddress address,
                                                   const WebSocketSettings& settings,
                                                   std::function<void(WebSocketEvent)> tell) {
    auto link = std::make_shared<Link>(std::move(address), settings, std::move(tell));
    link->Start();
    return link;
}

}  // namespace engine
