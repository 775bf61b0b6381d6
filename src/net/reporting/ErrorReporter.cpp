/*
 * Brings errors to the server's logError.php by two ways. Exceptions from the log pass through
 * Note into a queue, from which OnFrame sends one in each frame; SendErrorLog skips the queue.
 * Both ways end in Post, which masks secrets and drops the report if there is no connector.
 */
#include "net/reporting/ErrorReporter.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/data/Preferences.h"
#include "net/connector/VaneConnectorHTTP.h"
#include "net/package/Secrets.h"
#include "net/session/VaneNetwork.h"

AUTHORED(ErrorReporter, Component);

namespace {

void Post(const std::string& message, const std::string& detail, int32_t user) {
    VaneConnectorHTTP* const connector = VaneNetwork::Http();
    if (!connector) return;
    std::string path = "logError.php?v=" + VaneNetwork::Instance->ClientVersion();
    // An ID below 1 means that no player is known, and the address then has no uid. SendErrorLog
    // passes 0 for this.
    if (user >= 1) path += "&uid=" + std::to_string(user);
    connector->EngineSend(path, {{"msg", MaskSecrets(message)}, {"trace", MaskSecrets(detail)}});
}

}  // namespace

engine::Ref<ErrorReporter> ErrorReporter::Instance;

void ErrorReporter::OnCreated() {
    if (!engine::BecomeInstance(*this)) return;
    ErrorReports::Use(this);
    engine::Preferences& preferences = engine::DevicePreferences();
    LogActions = preferences.GetInt("disableLogActions") != 1;
    // Read before the mark is set below, so FirstRun stays true for the whole first run.
    FirstRun = preferences.GetInt("firstRun") == 0;
    if (!FirstRun) return;
    preferences.SetInt("firstRun", 1);
    preferences.Save();
}

void ErrorReporter::OnEnabled() {
    _listener = engine::AddLogListener([this](const engine::LogLine& line) { Note(line); });
}
void ErrorReporter::OnDisabled() { engine::RemoveLogListener(_listener); }

void ErrorReporter::Note(const engine::LogLine& line) {
    if (line.Kind != engine::LogKind::Exception || !VaneNetwork::Instance ||
        !VaneNetwork::Instance->IsLoggedIn())
        return;
    const ErrorReport report{line.Text, line.Trace};
    // Compares with the last noted report only: A, A, B, A is queued as A, B, A. The last one is
    // remembered after it has been sent, so an exception thrown in every frame is reported once.
    // Those without a message are not held back.
    if (report == _lastError && !report.Message.empty()) return;
    _errors.push_back(report);
    _lastError = report;
}

void ErrorReporter::OnFrame() {
    if (_errors.empty()) return;
    // A copy, because pop_front destroys the element.
    const ErrorReport report = _errors.front();
    _errors.pop_front();
    SendError(report.Message, report.StackTrace);
}

void ErrorReporter::SendError(const std::string& message, const std::string& detail) {
    Post(message, detail, VaneNetwork::GetUserID());
}

void ErrorReporter::SendErrorLog(const std::string& message, const std::string& trace) {
    const VaneNetwork* network = VaneNetwork::Instance.Get();
    if (Instance && network && network->Status() == ServerStatus::connected)
        Instance->SendError(message, trace);
    else
        Post(message, trace, 0);
}

void ErrorReporter::DisableLogActions() {
    if (std::exchange(LogActions, false)) engine::DevicePreferences().SetInt("disableLogActions", 1);
}
