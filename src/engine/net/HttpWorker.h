#pragma once
#include "engine/core/Answers.h"
#include "engine/net/HttpRequest.h"

#include <atomic>
#include <chrono>
#include <deque>
#include <memory>
#include <mutex>
#include <string>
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
        std::chrono::steady_clock::time_point AskedAt = std::chrono::steady_clock::now();
        std::shared_ptr<void> Answer = Answers::Await();
    };

    HttpWorker();
    ~HttpWorker();
    HttpWorker(const HttpWorker&) = delete;
    HttpWorker& operator=(const HttpWorker&) = delete;

    void Start(Order order);
    // Ends the requests whose calls have been cancelled, also those that still wait for a connection.
    void EndCancelled();

  private:
    // libcurl's own queue for a free connection can stand still for good, so requests wait here.
    struct Server {
        int Active = 0;
        std::deque<Order> Waiting{};
    };
    struct Running {
        std::unique_ptr<HttpTransfer> Transfer;
        Server* At = nullptr;
        std::shared_ptr<void> Answer{};
    };

    void Run();
    void TakeOrders();
    void StartWaiting(Server& server);
    void Begin(Order order, Server& server);
    void TakeFinished();
    void End(void* handle, int result);
    void EndCancelledTransfers();
    // Ends waiting requests that were cancelled or have run out of time.
    void SortOutWaiting();
    // Closes the kept connections after a long silence. Returns the milliseconds to sleep.
    int CloseIdle();

    void* _multi = nullptr;  // replaced under the lock only
    std::unordered_map<void*, Running> _transfers;
    std::unordered_map<std::string, Server> _servers;  // by scheme, host and port
    std::shared_ptr<const HttpSettings> _settings{};   // of the latest request
    std::chrono::steady_clock::time_point _lastUse{};
    std::chrono::steady_clock::time_point _lastSort{};
    bool _keepsConnections = false;

    std::mutex _lock{};
    std::vector<Order> _orders{};
    bool _cancelAsked = false;
    std::atomic<bool> _stopped{false};
    std::thread _thread{};
};

}  // namespace engine
