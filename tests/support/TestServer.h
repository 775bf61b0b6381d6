#pragma once
#include <memory>
#include <string>
#include <utility>
#include <vector>

struct ServedRequest {
    std::string Method{};
    std::string Target{};  // as it was sent, byte for byte
    std::string Body{};
    std::vector<std::pair<std::string, std::string>> Headers{};
    int Connection = 0;  // counted from 1: equal numbers shared one connection

    std::string Header(const std::string& name) const;
};

struct ScriptedReply {
    int Status = 200;
    std::string Reason = "OK";
    std::vector<std::pair<std::string, std::string>> Headers{};
    std::string Body{};
    double Delay = 0;       // seconds before the reply
    bool Dropped = false;   // the connection breaks in place of a reply
    bool HalfBody = false;  // the connection breaks after half of the body
    bool Endless = false;   // the body is repeated without end
};

// A web server inside the test program, on a free port of this machine. It accepts WebSockets on every path.
// Operations can be called at any time; the server works on a thread of its own.
class TestServer {
  public:
    struct Options {
        bool Secure = false;  // https and wss, with a certificate that only CaFile() vouches for
        std::string CertifiedFor = "127.0.0.1";  // with another address, clients refuse it
        long SecondsLeft = 86400;                // until the certificate expires
        int Port = 0;                            // 0: any free port
    };

    TestServer();
    explicit TestServer(Options options);
    ~TestServer();

    int Port() const;
    std::string Url(const std::string& target) const;     // http(s)://127.0.0.1:port/target
    std::string Socket(const std::string& target) const;  // ws(s)://127.0.0.1:port/target
    std::string CaFile() const;

    // Sets the reply of a path. Other paths reply with their own target as the body. For a WebSocket only a
    // delay, a drop and an error status count.
    void Answer(const std::string& path, ScriptedReply reply);
    std::vector<ServedRequest> Requests() const;
    int OpenConnections() const;

    int OpenSockets() const;  // WebSockets, which receive what SendText sends

    // Sends a text to every open WebSocket.
    void SendText(const std::string& text);
    void CloseSockets(int code, const std::string& reason);
    std::vector<std::string> Texts() const;  // received over WebSockets
    int Pings() const;

    // Breaks every connection without a closing message.
    void BreakConnections();

  private:
    struct State;
    std::unique_ptr<State> _state;
};
