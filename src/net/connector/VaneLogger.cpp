/*
 * Passes the HTTP client's lines to the game's log, with the local time, a mark for their kind and
 * their secrets masked. Warnings, errors and exceptions also go through `ReportTo`, which hands
 * them to `ErrorReports` while `ReportErrors` is on. The constructor picks the first level by the
 * kind of build, and `SetLevel` can change it later.
 */
#include "net/connector/VaneLogger.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/net/HttpClient.h"
#include "net/connector/ErrorReports.h"
#include "net/package/Secrets.h"

#include <fmt/format.h>

namespace {

// A warning becomes "[time] W [division]: text". Only `text` is masked, not the division.
std::string Line(std::string_view mark, std::string_view division, std::string_view text) {
    return fmt::format("[{}] {} [{}]: {}", engine::Clock::LocalNow(), mark, division, MaskSecrets(text));
}

void ReportTo(std::string_view level, const std::string& trace) {
    if (VaneLogger::ReportErrors)
        ErrorReports::Instance().Report("HTTP client " + std::string(level), MaskSecrets(trace));
}

}  // namespace

bool VaneLogger::ReportErrors = false;

VaneLogger::VaneLogger() {
    Level = engine::Device::IsDebugBuild() ? engine::HttpLogLevel::Warning : engine::HttpLogLevel::Error;
}

void VaneLogger::SetLevel(const std::string& word) {
    using engine::HttpLogLevel;
    // Changes the log that the shared client holds at this moment; without one, the word is
    // dropped and not kept for later.
    if (const auto& log = engine::HttpClient::Shared().Log())
        log->Level = word == "all"     ? HttpLogLevel::All
                     : word == "warn"  ? HttpLogLevel::Warning
                     : word == "error" ? HttpLogLevel::Error
                                       : HttpLogLevel::None;
}

void VaneLogger::Verbose(std::string_view division, std::string_view text) {
    engine::LogInfo(Line("D", division, text));
}
void VaneLogger::Information(std::string_view division, std::string_view text) {
    engine::LogInfo(Line("I", division, text));
}

void VaneLogger::Warning(std::string_view division, std::string_view text) {
    engine::LogWarning(Line("W", division, text));
    ReportTo("warning", std::string(text));
}

void VaneLogger::Error(std::string_view division, std::string_view text) {
    engine::LogError(Line("Err", division, text));
    ReportTo("error", std::string(text));
}

void VaneLogger::Exception(std::string_view division, std::string_view text, const std::exception* fault) {
    // `fault` may be null. The report gets only this chain, while `text` goes to the log alone.
    const std::string chain = fault ? "1: " + std::string(fault->what()) : "null";
    // The chain is masked separately, because `Line` masks only the text it is given.
    engine::LogError(Line("Ex", division, text) + " - Message: " + MaskSecrets(chain) + "  StackTrace: null");
    ReportTo("exception", chain);
}
