#include "engine/net/HttpClient.h"

#include "engine/core/Clock.h"
#include "engine/core/Completions.h"
#include "engine/device/Device.h"
#include "engine/net/HttpLog.h"
#include "engine/net/HttpWorker.h"

#include <cmath>
#include <utility>

namespace engine {
namespace {

// The address without user, password, query and fragment.
std::string PlainAddress(const std::string& url) {
    std::string plain = url.substr(0, url.find_first_of("?#"));
    const size_t scheme = plain.find("://");
    const size_t host = scheme == std::string::npos ? 0 : scheme + 3;
    const size_t user = plain.substr(0, plain.find('/', host)).rfind('@');
    if (user != std::string::npos && user >= host) plain.erase(host, user + 1 - host);
    return plain;
}

}  // namespace

HttpClient::HttpClient()
    : _settings(std::make_shared<HttpSettings>()), _worker(std::make_shared<HttpWorker>()) {}

HttpClient::~HttpClient() = default;

HttpClient& HttpClient::Shared() {
    static HttpClient client;
    return client;
}

void HttpClient::Configure(HttpSettings settings) {
    _settings = std::make_shared<HttpSettings>(std::move(settings));
}

std::shared_ptr<HttpCall> HttpClient::Send(HttpRequest request, HttpCallback done) {
    auto call = std::make_shared<HttpCall>();
    call->_callback = std::move(done);
    call->_askedIn = Completions::CurrentFrame();
    call->_worker = _worker;
    call->_settings = _settings;
    const double timeOut = request.TimeOut.value_or(_settings->TimeOut);
    call->_askedAt = Clock::UnscaledTime();
    call->_patience = timeOut > 0 ? timeOut : HUGE_VAL;
    call->_mayBeDelayed = Device::IsDebugBuild();
    if (_log && request.Logged) {
        call->_log = _log;
        call->_title = (request.Method == HttpMethod::Post ? "POST " : "GET ") + PlainAddress(request.Url);
        if (_log->Level <= HttpLogLevel::All) _log->Verbose("HttpClient", call->_title);
    }
    _worker->Start({std::move(request), _settings, call});
    return call;
}

}  // namespace engine
