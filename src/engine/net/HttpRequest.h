#pragma once
#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

enum class HttpMethod { Get, Post };

// A request to a server. Values that are left out come from the client's settings. Times are in seconds.
struct HttpRequest {
    std::string Url{};  // http or https; sent byte for byte, since signatures cover its text
    HttpMethod Method = HttpMethod::Get;
    std::vector<std::pair<std::string, std::string>> Form{};  // of a POST, sent in this order
    std::string UserName{};                                   // with Password: basic authentication
    std::string Password{};
    std::optional<double> ConnectTimeOut{};
    // 0 sets no limit to the whole request: it goes on while data arrives, and ends when none has come for
    // the client's own time-out. Made for large downloads.
    std::optional<double> TimeOut{};
    std::optional<bool> KeepAlive{};
    // A request whose kept connection breaks before the reply is normally sent again. A request with a
    // lasting effect must set this; a POST is never repeated.
    bool SendOnce = false;
    // The file for the body of a successful reply, which is then not kept in memory. The file appears once it
    // is complete.
    std::filesystem::path SaveTo{};
    // A longer body fails the request, and its file is deleted. A body that is kept in memory is never
    // longer than MostInMemory.
    uint64_t MostBytes = MostInMemory;
    static constexpr uint64_t MostInMemory = 16 << 20;
    bool Logged = true;  // false keeps it out of the client's log
};

// Escapes a name so that it can stand between two slashes of an address.
std::string EscapePathPart(std::string_view part);

}  // namespace engine
