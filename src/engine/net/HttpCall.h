#pragma once
#include "engine/core/Routine.h"
#include "engine/net/HttpReply.h"
#include "engine/net/HttpRequest.h"

#include <atomic>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <string>

namespace engine {

class HttpLog;
class HttpWorker;
struct HttpSettings;

using HttpCallback = std::function<void(HttpReply&)>;

// A request on its way. Its completion comes even if no pointer to it is kept, but not if the HttpClient is
// destroyed before the request has ended.
class HttpCall {
  public:
    // The progress of the download, 0 to 1. If the server sends no length, it stays 0 until the end.
    float Progress() const { return _progress; }
    // True from the completion on; the reply can be read, or moved out, from then.
    bool IsDone() const { return _done; }
    HttpReply& Reply() { return _reply; }
    // The completion still comes, with HttpOutcome::Cancelled, also when the reply had just arrived.
    void Cancel();

  private:
    friend class HttpClient;
    friend class HttpWorker;
    friend class HttpTransfer;

    bool IsCancelled() const { return _cancelled; }
    // Called on the main thread when the worker has finished the request.
    static void Arrive(const std::shared_ptr<HttpCall>& call, const HttpRequest& request);
    void Complete();
    void WriteLog() const;

    // Simulates a slow or lossy connection, for tests (HttpCallWay.cpp).
    static Routine Travel(std::shared_ptr<HttpCall> call, HttpRequest request);
    static Routine WaitUntil(std::shared_ptr<HttpCall> call, double due);
    std::shared_ptr<HttpCall> SendAgain(const HttpRequest& request) const;
    bool IsWaitedFor() const { return !_done && !_worker.expired(); }

    HttpReply _reply{};  // the worker's until the completion is posted, then the main thread's
    std::exception_ptr _fault{};
    HttpCallback _callback{};
    std::string _title{};  // method and address for the log, without the query
    std::shared_ptr<HttpLog> _log{};
    std::weak_ptr<HttpWorker> _worker{};
    std::shared_ptr<const HttpSettings> _settings{};
    uint64_t _askedIn = 0;
    double _askedAt = 0, _patience = 0;  // in seconds of the client's clock
    bool _mayBeDelayed = false;
    std::atomic<float> _progress{0};
    std::atomic<bool> _cancelled{false};
    bool _done = false;
};

}  // namespace engine
