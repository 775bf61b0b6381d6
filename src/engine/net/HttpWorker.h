#pragma once
#include "engine/net/HttpRequest.h"

#include <atomic>
#include <chrono>
#include <memory>
#include <mutex>
#include <thread>
#include <unordered_map>
#include <vector>

namespace engine {

class HttpCall;
class HttpTransfer;
struct HttpSettings;

// The thread below the HTTP client: runs all transfers side by side and posts their completions.
class HttpWorker {
  public:
    struct Order {
        HttpRequest Request{};
        std::shared_ptr<const HttpSettings> Settings{};
        std::shared_ptr<HttpCall> Call{};
    };

    HttpWorker();
    ~HttpWorker();
    HttpWorker(const HttpWorker&) = delete;
    HttpWorker& operator=(const HttpWorker&) = delete;

    void Start(Order order);
    // Ends the transfers whose calls have been cancelled.
    void EndCancelled();

  private:
    void Run();
    void OpenMulti();
    void Apply(const std::shared_ptr<const HttpSettings>& settings);
    void Begin(Order order);
    void TakeOrders();
    void TakeFinished();
    void End(void* handle, int result);
    // The time to sleep in milliseconds. Closes the kept connections after a long silence.
    int CloseIdle();

    void* _multi = nullptr;  // replaced under the lock only
    std::unordered_map<void*, std::unique_ptr<HttpTransfer>> _transfers;
    std::shared_ptr<const HttpSettings> _settings{};  // those that the connections follow
    std::chrono::steady_clock::time_point _lastUse{};
    bool _keepsConnections = false;

    std::mutex _lock{};
    std::vector<Order> _orders{};
    bool _cancelAsked = false;
    std::atomic<bool> _stopped{false};
    std::thread _thread{};
};

}  // namespace engine
