/*
 * Runs HTTP transfers on one thread with a libcurl multi handle and limits how many run at once
 * for a server. Start() and EndCancelled() just leave an order or a flag under the lock and wake
 * the thread; the queues and transfers belong to that thread until it is joined. An order moves
 * from _orders to its server's queue and then into _transfers. When it finishes, End() completes
 * it and gives its place to the next in the queue.
 */
#include "engine/net/HttpWorker.h"

#include "engine/core/Completions.h"
#include "engine/net/HttpClient.h"
#include "engine/net/HttpTransfer.h"

#include <curl/curl.h>

#include <algorithm>
#include <utility>

namespace engine {
namespace {

using Clock = std::chrono::steady_clock;

// The interval at which the waiting requests are checked.
constexpr auto sortInterval = std::chrono::milliseconds(100);

CURLM* OpenMulti() {
    CURLM* multi = curl_multi_init();
    curl_multi_setopt(multi, CURLMOPT_MAXCONNECTS, 100L);
    return multi;
}

std::string ServerOf(const std::string& url) {
    const size_t scheme = url.find("://");
    return url.substr(0, url.find_first_of("/?#", scheme == std::string::npos ? 0 : scheme + 3));
}

double SecondsSince(Clock::time_point time) {
    return std::chrono::duration<double>(Clock::now() - time).count();
}

// Ends a request that was never sent.
void Refuse(HttpWorker::Order order, CURLcode result) {
    // Uses a transfer that never joins the multi handle, so reply and completion are made in the
    // same way as for a sent request.
    HttpTransfer(std::move(order.Request), *order.Settings, std::move(order.Call)).Finish(result);
}

}  // namespace

HttpWorker::HttpWorker() {
    // Being static, this runs once for all workers, and before the thread below first uses
    // libcurl.
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_ALL);
    static_cast<void>(ready);
    _multi = OpenMulti();
    _thread = std::thread([this] { Run(); });
}

HttpWorker::~HttpWorker() {
    {
        // The lock keeps CloseIdle() from replacing the multi handle during the wake-up.
        const std::lock_guard guard(_lock);
        _stopped = true;
        curl_multi_wakeup(_multi);
    }
    _thread.join();
    for (const auto& [handle, running] : _transfers) curl_multi_remove_handle(_multi, handle);
    // These transfers are destroyed without Finish(), so no completion is posted. Their handles
    // had to leave the multi handle first.
    _transfers.clear();
    curl_multi_cleanup(_multi);
}

void HttpWorker::Start(Order order) {
    const std::lock_guard guard(_lock);
    // One wake-up serves all orders that are queued before the thread takes them.
    if (_orders.empty()) curl_multi_wakeup(_multi);
    _orders.push_back(std::move(order));
}

void HttpWorker::EndCancelled() {
    const std::lock_guard guard(_lock);
    _cancelAsked = true;
    curl_multi_wakeup(_multi);
}

void HttpWorker::Run() {
    while (!_stopped) {
        TakeOrders();
        int running = 0;
        curl_multi_perform(_multi, &running);
        TakeFinished();
        const int pause = CloseIdle();  // may replace `_multi`, so it comes before the poll
        // A wake-up since the last poll makes this return at once, so an order that arrives after
        // TakeOrders() does not wait out the pause.
        curl_multi_poll(_multi, nullptr, 0, pause, nullptr);
    }
}

void HttpWorker::TakeOrders() {
    std::vector<Order> orders;
    bool cancelAsked = false;
    {
        // Held just for the swap, so that callers of Start() do not wait while transfers are set
        // up.
        const std::lock_guard guard(_lock);
        orders.swap(_orders);
        cancelAsked = std::exchange(_cancelAsked, false);
    }
    for (Order& order : orders) {
        _settings = order.Settings;
        // Running keeps a pointer to this entry. That holds because an unordered_map does not move
        // its elements when it grows, and no entry is erased.
        Server& server = _servers[ServerOf(order.Request.Url)];
        server.Waiting.push_back(std::move(order));
        StartWaiting(server);
    }
    if (cancelAsked) EndCancelledTransfers();
    if (cancelAsked || Clock::now() - _lastSort > sortInterval) SortOutWaiting();
}

void HttpWorker::StartWaiting(Server& server) {
    // With a limit of 0 or less, one request at a time still runs; otherwise the queue would stand
    // still.
    while (!server.Waiting.empty() && server.Active < std::max(1, _settings->MaxConnections)) {
        Order order = std::move(server.Waiting.front());
        server.Waiting.pop_front();
        Begin(std::move(order), server);
    }
}

void HttpWorker::Begin(Order order, Server& server) {
    // The request's time-out includes the time that it has waited for a connection.
    const double whole = order.Request.TimeOut.value_or(order.Settings->TimeOut);
    // With a time-out of 30 and 12 seconds of waiting, 18 remain. The result stays above 0 because
    // 0 would mean no limit.
    if (whole > 0) order.Request.TimeOut = std::max(0.001, whole - SecondsSince(order.AskedAt));
    auto transfer =
        std::make_unique<HttpTransfer>(std::move(order.Request), *order.Settings, std::move(order.Call));
    void* handle = transfer->Handle();
    _transfers.emplace(handle, Running{std::move(transfer), &server, std::move(order.Answer)});
    ++server.Active;
    curl_multi_add_handle(_multi, handle);
}

void HttpWorker::TakeFinished() {
    int left = 0;
    // Removing a handle makes its message invalid, so End() receives copies of both values.
    while (const CURLMsg* message = curl_multi_info_read(_multi, &left))
        if (message->msg == CURLMSG_DONE) End(message->easy_handle, message->data.result);
}

void HttpWorker::End(void* handle, int result) {
    const auto found = _transfers.find(handle);
    // Keeps the transfer alive until this method returns, when its handle has already left the
    // multi handle.
    const Running ended = std::move(found->second);
    _transfers.erase(found);
    curl_multi_remove_handle(_multi, handle);
    ended.Transfer->Finish(result);
    _lastUse = Clock::now();
    _keepsConnections = true;
    // Must come before StartWaiting(), which would otherwise still count this place as taken.
    --ended.At->Active;
    StartWaiting(*ended.At);
}

void HttpWorker::EndCancelledTransfers() {
    // Collected first, since End() erases from _transfers and may add to it, which would upset a
    // loop over it.
    std::vector<void*> cancelled;
    for (const auto& [handle, running] : _transfers)
        if (running.Transfer->IsCancelled()) cancelled.push_back(handle);
    for (void* handle : cancelled) End(handle, CURLE_ABORTED_BY_CALLBACK);
}

void HttpWorker::SortOutWaiting() {
    _lastSort = Clock::now();
    for (auto& [name, server] : _servers) {
        std::deque<Order> all;
        // The orders that may go on waiting are put back one by one, which keeps their sequence.
        all.swap(server.Waiting);
        for (Order& order : all) {
            // An order that runs out of time here was never sent, so its reply says
            // ConnectTimeOut.
            const double whole = order.Request.TimeOut.value_or(order.Settings->TimeOut);
            if (order.Call->IsCancelled())
                Refuse(std::move(order), CURLE_ABORTED_BY_CALLBACK);
            else if (whole > 0 && SecondsSince(order.AskedAt) >= whole)
                Refuse(std::move(order), CURLE_OPERATION_TIMEDOUT);
            else
                server.Waiting.push_back(std::move(order));
        }
    }
}

int HttpWorker::CloseIdle() {
    constexpr int longWait = 60'000;
    // Wakes up in time to check requests that wait for a connection.
    for (const auto& [name, server] : _servers)
        if (!server.Waiting.empty()) return static_cast<int>(sortInterval.count());
    if (!_transfers.empty() || !_keepsConnections) return longWait;
    // _settings is set by now: kept connections imply an earlier order.
    const double left = _settings->IdleTime - SecondsSince(_lastUse);
    // The added millisecond keeps a rest such as 0.4 from becoming a pause of 0, which would make
    // the thread spin.
    if (left > 0) return static_cast<int>(std::min(left * 1000 + 1, double{longWait}));
    // The library looks at the age of a connection only when the next request comes, which may be never.
    const std::lock_guard guard(_lock);
    curl_multi_cleanup(_multi);
    _multi = OpenMulti();
    _keepsConnections = false;
    // An order that came meanwhile has woken the old handle: don't wait on the new one.
    return _orders.empty() && !_cancelAsked && !_stopped ? longWait : 0;
}

}  // namespace engine
