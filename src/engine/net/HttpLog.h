#pragma once
#include <exception>
#include <string_view>

namespace engine {

enum class HttpLogLevel { All, Information, Warning, Error, Exception, None };

// Receives the HTTP client's own lines, on the main thread. An operation is called only if Level is not
// above it: Warning() not while Level is Error. Addresses are written without their query, which may hold
// secrets.
class HttpLog {
  public:
    virtual ~HttpLog() = default;

    virtual void Verbose(std::string_view division, std::string_view text) = 0;
    virtual void Information(std::string_view division, std::string_view text) = 0;
    virtual void Warning(std::string_view division, std::string_view text) = 0;
    virtual void Error(std::string_view division, std::string_view text) = 0;
    virtual void Exception(std::string_view division, std::string_view text, const std::exception* fault) = 0;

    HttpLogLevel Level = HttpLogLevel::Warning;
};

}  // namespace engine
