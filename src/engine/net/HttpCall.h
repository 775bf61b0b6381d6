#pragma once
#include "engine/net/HttpReply.h"

#include <atomic>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <string>

namespace engine {

class HttpLog;
class HttpWorker;

using HttpCallback = std::function<void(HttpReply&)>;

// A request on its way. Nobody has to hold it: the completion comes all the same.
class HttpCall {
  public:
    // Of the download, 0 to 1; stays 0 while the server has not told the length.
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
    void Complete();
    void WriteLog() const;

    HttpReply _reply{};  // the worker's until the completion is posted, then the main thread's
    std::exception_ptr _fault{};
    HttpCallback _callback{};
    std::string _title{};  // method and address for the log, without the query
    std::shared_ptr<HttpLog> _log{};
    std::weak_ptr<HttpWorker> _worker{};
    uint64_t _askedIn = 0;
    std::atomic<float> _progress{0};
    std::atomic<bool> _cancelled{false};
    bool _done = false;
};

}  // namespace engine
