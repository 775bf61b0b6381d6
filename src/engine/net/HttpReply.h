#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

enum class HttpOutcome {
    Replied,         // the server has answered, be it with an error status
    ConnectTimeOut,  // no connection in time: the request has not been sent
    TimeOut,         // sent, but no full reply in time
    Failed,          // refused, lost, not trusted, too long, or the file could not be written
    Cancelled,
};

struct HttpReply {
    HttpOutcome Outcome = HttpOutcome::Failed;
    int Status = 0;
    std::string Reason{};  // the words after the status number
    std::vector<std::pair<std::string, std::string>> Headers{};
    std::string Body{};
    std::string Error{};  // why there is no reply; empty when there is one
    // True if the server's certificate is not valid at this device's date.
    bool IsDateWrong = false;

    bool HasReply() const { return Outcome == HttpOutcome::Replied; }
    bool IsSuccess() const { return HasReply() && ((Status >= 200 && Status <= 299) || Status == 304); }
    // The values of a header in any letter case, separated by ", "; empty when it is absent.
    std::string Header(std::string_view name) const;
};

}  // namespace engine
