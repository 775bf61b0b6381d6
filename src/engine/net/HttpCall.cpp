#include "engine/net/HttpCall.h"

#include "engine/net/HttpLog.h"
#include "engine/net/HttpWorker.h"

#include <fmt/format.h>

#include <utility>

namespace engine {
namespace {

constexpr std::string_view division = "HttpClient";

}  // namespace

void HttpCall::Cancel() {
    if (_done) return;
    _cancelled = true;
    if (const auto worker = _worker.lock()) worker->EndCancelled();
}

void HttpCall::Complete() {
    if (_cancelled) {
        _reply = {};
        _reply.Outcome = HttpOutcome::Cancelled;
        _reply.Error = "Cancelled";
    }
    if (_reply.HasReply()) _progress = 1;
    _done = true;
    WriteLog();
    if (const HttpCallback callback = std::exchange(_callback, nullptr)) callback(_reply);
}

void HttpCall::WriteLog() const {
    if (!_log) return;
    if (_fault) {
        try {
            std::rethrow_exception(_fault);
        } catch (const std::exception& fault) {
            if (_log->Level <= HttpLogLevel::Exception) _log->Exception(division, _title, &fault);
        }
        return;
    }
    const auto line = [this](std::string_view end) { return fmt::format("{}: {}", _title, end); };
    switch (_reply.Outcome) {
        case HttpOutcome::Replied:
            if (_log->Level <= HttpLogLevel::Information)
                _log->Information(division, line(fmt::format("{} {}", _reply.Status, _reply.Reason)));
            break;
        case HttpOutcome::Cancelled:
            if (_log->Level <= HttpLogLevel::Information) _log->Information(division, line(_reply.Error));
            break;
        case HttpOutcome::ConnectTimeOut:
        case HttpOutcome::TimeOut:
            if (_log->Level <= HttpLogLevel::Warning) _log->Warning(division, line(_reply.Error));
            break;
        case HttpOutcome::Failed:
            if (_log->Level <= HttpLogLevel::Error) _log->Error(division, line(_reply.Error));
            break;
    }
}

}  // namespace engine
