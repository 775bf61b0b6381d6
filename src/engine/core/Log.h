#pragma once
#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace engine {

enum class LogKind { Info, Warning, Error, Exception };

struct LogLine {
    LogKind Kind = LogKind::Info;
    std::string Text{};
    std::string Trace{};  // the call stack of an exception; empty for other lines
};

// Each call writes one line to standard error and to the listeners. All threads may call it; listeners get a
// line of another thread on the main thread, in the next frame.
void LogInfo(std::string_view text);
void LogWarning(std::string_view text);
void LogError(std::string_view text);
// Call it inside the handler that caught the exception, so that its trace is still known.
void LogException(const std::exception& fault, std::string_view where = {});

using LogListener = std::function<void(const LogLine&)>;
// Calls `listener` on the main thread for every line but those that it writes itself, until RemoveLogListener
// is called with the returned number.
int AddLogListener(LogListener listener);
void RemoveLogListener(int number);
// Hands on what other threads have logged. The frame loop calls it.
void DeliverLog();

// Thrown when a Check fails, in every build: it ends the running callback and nothing else.
class Fault : public std::exception {
  public:
    explicit Fault(std::string text) : _text(std::move(text)) {}
    const char* what() const noexcept override { return _text.c_str(); }

  private:
    std::string _text;
};
[[noreturn]] void Fail(std::string_view what);
inline void Check(bool holds, std::string_view what) {
    if (!holds) Fail(what);
}

// Runs a callback and ends an exception here: it is logged, and the caller goes on. False after an exception.
template <class Callback>
bool Guard(std::string_view where, Callback&& callback) {
    try {
        callback();
        return true;
    } catch (const std::exception& fault) {
        LogException(fault, where);
    } catch (...) {
        LogException(Fault("an exception of unknown type"), where);
    }
    return false;
}

}  // namespace engine
