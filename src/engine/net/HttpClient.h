#pragma once
#include "engine/net/HttpCall.h"
#include "engine/net/HttpRequest.h"

#include <memory>
#include <string>

namespace engine {

// Times are in seconds.
struct HttpSettings {
    double ConnectTimeOut = 10;
    double TimeOut = 30;
    double IdleTime = 20;     // seconds without a request after which all kept connections are closed
    int MaxConnections = 12;  // per server; further requests wait for a free one
    bool KeepAlive = true;
    std::string CaFile{};  // trusted certificates beside those of the system
};

// Sends requests over kept connections on a thread of its own. Each completion comes once, on the main
// thread, in a later frame than its request. All operations belong to the main thread.
class HttpClient {
  public:
    HttpClient();
    // Requests that are still on their way end without a completion.
    ~HttpClient();
    HttpClient(const HttpClient&) = delete;
    HttpClient& operator=(const HttpClient&) = delete;

    // The HTTP client that all of the game shares, with its connections.
    static HttpClient& Shared();

    std::shared_ptr<HttpCall> Send(HttpRequest request, HttpCallback done = {});

    const HttpSettings& Settings() const { return *_settings; }
    // Sets the settings for all later requests.
    void Configure(HttpSettings settings);
    // Without a log, as at the start, nothing is written.
    void SetLog(std::shared_ptr<HttpLog> log) { _log = std::move(log); }
    const std::shared_ptr<HttpLog>& Log() const { return _log; }

  private:
    std::shared_ptr<const HttpSettings> _settings;
    std::shared_ptr<HttpLog> _log{};
    std::shared_ptr<HttpWorker> _worker;
};

}  // namespace engine
