#pragma once
#include "engine/core/Component.h"
#include "engine/core/Log.h"
#include "net/connector/ErrorReports.h"

#include <deque>
#include <string>
#include <utility>
#include <vector>

namespace engine {
class Json;
}

// Reports errors to the server. What other code hands over is sent at once. Exceptions in the log are sent if
// the player is signed in: one in each frame, and never the same one twice in a row.
class ErrorReporter : public engine::Component, public ErrorReports {
  public:
    static engine::Ref<ErrorReporter> Instance;

    void SendError(const std::string& message, const std::string& detail);
    // Sends a report at once, with the player's id if he is signed in.
    static void SendErrorLog(const std::string& message, const std::string& trace);
    void Report(const std::string& message, const std::string& trace) override {
        SendErrorLog(message, trace);
    }

    // Meant for statistics on the first steps of new players. Nothing is sent yet.
    using LogValues = std::vector<std::pair<std::string, std::string>>;
    static void SendLogAction(const std::string& /*screen*/, const std::string& /*action*/,
                              const LogValues& = {}) {}
    static void SendLogAction(const engine::Json&) {}
    void DisableLogActions();
    bool LogActions = true;
    bool FirstRun = false;  // the first start on this device

    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;
    void OnDestroyed() override { ErrorReports::Forget(*this); }

  private:
    struct ErrorReport {
        std::string Message{}, StackTrace{};
        bool operator==(const ErrorReport&) const = default;
    };
    void Note(const engine::LogLine& line);

    std::deque<ErrorReport> _errors{};
    ErrorReport _lastError{};
    int _listener = 0;
};
