#include "engine/net/HttpWorker.h"

#include "engine/core/Completions.h"
#include "engine/net/HttpClient.h"
#include "engine/net/HttpTransfer.h"

#include <curl/curl.h>

#include <utility>

namespace engine {

HttpWorker::HttpWorker() {
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_ALL);
    static_cast<void>(ready);
    OpenMulti();
    _thread = std::thread([this] { Run(); });
}

HttpWorker::~HttpWorker() {
    {
        const std::lock_guard guard(_lock);
        _stopped = true;
        curl_multi_wakeup(_multi);
    }
    _thread.join();
    for (const auto& [handle, transfer] : _transfers) curl_multi_remove_handle(_multi, handle);
    _transfers.clear();
    curl_multi_cleanup(_multi);
}

void HttpWorker::Start(Order order) {
    const std::lock_guard guard(_lock);
    // One call wakes the thread for all that are queued before it comes round.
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
        curl_multi_poll(_multi, nullptr, 0, CloseIdle(), nullptr);
    }
}

void HttpWorker::OpenMulti() {
    _multi = curl_multi_init();
    curl_multi_setopt(_multi, CURLMOPT_MAXCONNECTS, 100L);
    _settings = nullptr;
}

void HttpWorker::Apply(const std::shared_ptr<const HttpSettings>& settings) {
    if (_settings == settings) return;
    _settings = settings;
    curl_multi_setopt(_multi, CURLMOPT_MAX_HOST_CONNECTIONS, static_cast<long>(settings->MaxConnections));
}

void HttpWorker::TakeOrders() {
    std::vector<Order> orders;
    bool cancelAsked = false;
    {
        const std::lock_guard guard(_lock);
        orders.swap(_orders);
        cancelAsked = std::exchange(_cancelAsked, false);
    }
    for (Order& order : orders) Begin(std::move(order));
    if (!cancelAsked) return;
    std::vector<void*> cancelled;
    for (const auto& [handle, transfer] : _transfers)
        if (transfer->IsCancelled()) cancelled.push_back(handle);
    for (void* handle : cancelled) End(handle, CURLE_ABORTED_BY_CALLBACK);
}

void HttpWorker::Begin(Order order) {
    Apply(order.Settings);
    auto transfer =
        std::make_unique<HttpTransfer>(std::move(order.Request), *order.Settings, std::move(order.Call));
    void* handle = transfer->Handle();
    _transfers.emplace(handle, std::move(transfer));
    curl_multi_add_handle(_multi, handle);
}

void HttpWorker::TakeFinished() {
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(_multi, &left))
        if (message->msg == CURLMSG_DONE) End(message->easy_handle, message->data.result);
}

void HttpWorker::End(void* handle, int result) {
    const auto found = _transfers.find(handle);
    const std::unique_ptr<HttpTransfer> transfer = std::move(found->second);
    _transfers.erase(found);
    curl_multi_remove_handle(_multi, handle);
    transfer->Finish(result);
    _lastUse = std::chrono::steady_clock::now();
    _keepsConnections = true;
}

int HttpWorker::CloseIdle() {
    constexpr int longWait = 60'000;
    if (!_transfers.empty() || !_keepsConnections) return longWait;
    const std::chrono::duration<double> idle = std::chrono::steady_clock::now() - _lastUse;
    const double left = _settings->IdleTime - idle.count();
    if (left > 0) return static_cast<int>(left * 1000) + 1;
    // The library looks at the age of a connection only when the next request comes, which may be never.
    const std::lock_guard guard(_lock);
    curl_multi_cleanup(_multi);
    OpenMulti();
    _keepsConnections = false;
    // Who called in the meantime has woken the old one.
    return _orders.empty() && !_cancelAsked && !_stopped ? longWait : 0;
}

}  // namespace engine
