/*
 * Keeps records of requests as JSON texts and uploads them in batches to logStats.php. AddResult
 * filters by level, and Add puts the record into one of two lists, each mirrored in the
 * preferences. While ProcessLogs has an upload under way, new records go to the extra list, so the
 * main list stays just what was sent. Uploaded then drops or keeps the main list, appends the
 * extra one and lets the next upload start.
 */
#include "net/reporting/VaneNetworkLog.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/core/OneOnly.h"
#include "engine/data/JsonWriter.h"
#include "engine/data/Preferences.h"
#include "foundation/device/PanelDB.h"
#include "foundation/text/Util.h"
#include "net/connector/VaneConnectorHTTP.h"
#include "net/package/Secrets.h"
#include "net/session/VaneNetwork.h"

#include <fmt/ranges.h>

#include <cmath>

AUTHORED(VaneNetworkLog, Component, StatSendInterval);

namespace {

constexpr const char* Main = "netlog_main";
constexpr const char* Extra = "netlog_extra";
// ProcessLogs waits for this many records unless it is forced. OnFrame forces it, so a single
// record also goes out in time.
constexpr size_t WorthAnUpload = 4;

std::string ToText(const std::vector<std::string>& records) {
    // The records are JSON objects already, so commas and brackets are enough to make an array; no
    // records give "[]".
    return fmt::format("[{}]", fmt::join(records, ","));
}

std::vector<std::string> Load(const char* key) {
    std::vector<std::string> records;
    const std::string text = engine::DevicePreferences().GetString(key);
    if (text.empty()) return records;
    try {
        const engine::Json list = engine::Json::Parse(text);
        for (const engine::Json& record : list.Elements()) records.push_back(record.ToCompact());
    } catch (const engine::JsonError&) {
        // Parsing fails before a record is taken over, so the list starts empty and the next Store
        // replaces the text.
        engine::LogWarning("Stored request records could not be read");
    }
    return records;
}

void Store(const char* key, const std::vector<std::string>& records) {
    engine::DevicePreferences().SetString(key, records.empty() ? "" : ToText(records));
}

// Rounds up to whole milliseconds: 0.0123 seconds give "13". Negative times count as 0, and the
// upper limit keeps the product within the range of llround.
std::string Milliseconds(double seconds) {
    // In single precision, like the times: in double precision 0.05 seconds would be rounded up to 51.
    return std::to_string(std::llround(std::ceil(static_cast<float>(std::clamp(seconds, 0.0, 1e9)) * 1000)));
}

// One request in the format of the server's statistics, where every value is a text.
struct VanePackageResult {
    std::string Query{};
    engine::Clock::Ticks StartTime = 0;
    double ResponseTime = 0, ServerTime = 0;
    int AutoRetries = 0, NetCodeRetries = 0;
    bool Success = false;
    std::string Message{};
    int Resync = 0;  // why the game was reloaded. 1: the server asked for it, 2: too many errors

    // Masks the query here, before the record reaches the preferences or the server.
    std::string ToJSON() const {
        return engine::JsonWriter()
            .BeginObject()
            .Member("q", MaskSecrets(Query))
            .Member("t", std::to_string(Util::ToEpoch(StartTime)))
            .Member("tr", Milliseconds(ResponseTime))
            .Member("ts", Milliseconds(ServerTime))
            .Member("ra", std::to_string(AutoRetries))
            .Member("rn", std::to_string(NetCodeRetries))
            .Member("s", Success ? "1" : "0")
            .Member("m", Message)
            .Member("r", std::to_string(Resync))
            .EndObject()
            .Text();
    }
};

// The codes come from a set, so they are sorted and without repeats: {"errs":["A","B"]}. Without
// codes the text is empty, not an empty list.
std::string ErrorList(const VanePackage& package) {
    if (package.GetErrors().empty()) return {};
    engine::JsonWriter writer;
    writer.BeginObject().Key("errs").BeginArray();
    for (const std::string& code : package.GetErrors()) writer.Value(code);
    return writer.EndArray().EndObject().Text();
}

}  // namespace

engine::Ref<VaneNetworkLog> VaneNetworkLog::Instance;

void VaneNetworkLog::OnCreated() {
    if (!engine::BecomeInstance(*this)) return;
    RequestStatistics::Use(this);
    FailedDownloads::Use(this);
    // If the game stopped during an upload, both lists are filled. The main records are sent
    // again, as no reply was noted, and the extra ones stay apart until the next Uploaded appends
    // them.
    _logItems = Load(Main);
    _logItemsExtra = Load(Extra);
}
void VaneNetworkLog::OnDestroyed() {
    RequestStatistics::Forget(*this);
    FailedDownloads::Forget(*this);
}

bool VaneNetworkLog::IsKept(int level) const {
    // Level 0 switches the records off. At level 2, a record of level 1 is skipped, while 2 and 3
    // are kept.
    if (LogLevel() != 0 && level >= LogLevel()) return true;
    PanelDB::AddLine("netlog", fmt::format("SKIP RESULT {} < {}", level, LogLevel()));
    return false;
}

void VaneNetworkLog::AddResult(int level, const VanePackage& package, bool success, int resync) {
    if (!IsKept(level)) return;
    Add(VanePackageResult{package.MakeBaseQuery(), package.CreatedTime, double(package.TotalTime),
                          double(package.ServerTime), package.Retries, package.NetCodeRetries, success,
                          success ? "" : ErrorList(package), resync}
            .ToJSON());
}

void VaneNetworkLog::AddResult(int level, const std::string& query, engine::Clock::Ticks start, bool success,
                               const std::string& message) {
    if (!IsKept(level)) return;
    // The time runs up to this call, so call it when the request ends. The server's share is not
    // known here and is recorded as 0.
    const double seconds = double(engine::Clock::UtcNow() - start) / double(engine::Clock::TicksPerSecond);
    Add(VanePackageResult{query, start, seconds, 0, 0, 0, success, message, 0}.ToJSON());
}

void VaneNetworkLog::Add(std::string record) {
    Records& list = _sending ? _logItemsExtra : _logItems;
    list.push_back(std::move(record));
    Store(_sending ? Extra : Main, list);
    engine::DevicePreferences().Save();
    PanelDB::AddLine("netlog", fmt::format("main={} extra={}", _logItems.size(), _logItemsExtra.size()));
}

void VaneNetworkLog::ProcessLogs(bool force) {
    VaneConnectorHTTP* const connector = VaneNetwork::Http();
    if (!connector || _sending || _logItems.empty() || (!force && _logItems.size() < WorthAnUpload)) return;
    const std::string page = fmt::format("logStats.php?userid={}&v={}", VaneNetwork::GetUserID(),
                                         VaneNetwork::Instance->ClientVersion());
    // If the connector returns false, the flag stays false and the records wait for the next
    // attempt. The handler holds a Ref and tests it, since the component may be gone when the
    // reply comes.
    _sending = connector->SimpleSendPost(page, {{"stats", "{\"reqs\":" + ToText(_logItems) + "}"}},
                                         [self = engine::Ref(*this)](engine::HttpReply& reply) {
                                             if (self) self->Uploaded(reply.HasReply());
                                         });
}

void VaneNetworkLog::Uploaded(bool arrived) {
    _sending = false;
    // With 5 records sent and 2 collected meanwhile, a reply leaves 2 and a failure leaves 7, the
    // older ones first.
    if (arrived) _logItems.clear();
    for (std::string& record : std::exchange(_logItemsExtra, {})) _logItems.push_back(std::move(record));
    Store(Main, _logItems);
    Store(Extra, {});
    engine::DevicePreferences().Save();
}

void VaneNetworkLog::OnFrame() {
    // The timer rests during an upload. It runs on unscaled time, so the game's speed does not
    // change the interval.
    if (_sending) return;
    _statSendTimer += engine::Clock::UnscaledDelta();
    if (_statSendTimer < StatSendInterval) return;
    _statSendTimer = 0;
    ProcessLogs(true);
}
