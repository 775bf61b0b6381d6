#include "net/connector/VaneConnectorHTTP.h"

#include "engine/authored/Registry.h"
#include "net/connector/VaneLogger.h"
#include "net/package/Secrets.h"

#include <algorithm>
#include <cmath>
#include <set>

AUTHORED(VaneConnectorHTTP, VaneConnector, ServerLoadDev, ServerLoadAlpha, ServerLoadBeta, ServerLoadLive);

namespace {

constexpr int MostReplays = 2;
// Attempts between two banners that ask the player to wait.
constexpr int ReplaysToBanner = 5;
constexpr double PausesBeforeReplays[MostReplays] = {0.5, 2};  // seconds
constexpr double LongestForPayment = 40;
constexpr const char* Waiting = "Connection lost. One moment...";
// The server has stored no reply: it may still be carrying the order out, or it never stores replies.
constexpr const char* NoneStored = "0";

// Answers of a gateway that could not reach the server.
const std::set<int> noConnectionStatusCodes{502, 503, 504, 520, 521, 522, 523, 524, 525, 526};

void Fail(VanePackage& package, std::string code, std::string text, std::string_view forStatistics = {}) {
    package.Error = true;
    package.ErrorCode = std::move(code);
    package.ErrorText = std::move(text);
    if (!forStatistics.empty()) package.AddError(forStatistics);
}

double Age(const VanePackage& package) { return engine::Clock::UnscaledTime() - package.TimeSent; }

// Whether to ask for the stored reply once more. All orders have two attempts. Those with `WhileUnderWay`
// have more until they can't arrive any more, unless the server answers with nonsense.
bool MayAskAgain(const VanePackage& package, bool isNonsense) {
    if (package.NetCodeRetries < MostReplays) return true;
    // A payment is given up earlier: others wait behind it, and the player's data show its outcome, too.
    const bool isPayment = package.Rules().Kind == OrderKind::Payment;
    return !isNonsense && package.Rules().Stored == OrderRules::Reply::WhileUnderWay &&
           Age(package) < (isPayment ? LongestForPayment : OrderRules::SecondsUnderWay);
}

// An empty object says that a payment is done, but is as good as no answer to a request that the game needs.
bool SaysNothing(const VanePackage& package) {
    const engine::Json& reply = package.ResponseJSON;
    switch (package.Rules().Kind) {
        case OrderKind::Needed:
            return reply.Size() == 0;
        case OrderKind::Payment:
            return !reply.IsObject() && !reply.IsArray();
        default:
            return false;
    }
}

// Reads the answer into the package. Returns false if there is no readable answer.
bool Read(VanePackage& package, engine::HttpReply& reply) {
    if (!reply.HasReply()) return false;
    package.ResponseString = std::move(reply.Body);
    if (!reply.IsSuccess()) return false;
    try {
        package.ResponseJSON = engine::Json::Parse(package.ResponseString);
        return !SaysNothing(package);
    } catch (const engine::JsonError&) {
        engine::LogError("PARSE EXCEPTION:\n" + MaskSecrets(package.ResponseString));
        return false;
    }
}

// Stores in the package why there is no readable answer.
void Explain(VanePackage& package, const engine::HttpReply& reply) {
    using engine::HttpOutcome;
    if (reply.Outcome == HttpOutcome::ConnectTimeOut)
        return Fail(package, "WWW", "Connection timeout", "TOC");
    if (reply.Outcome == HttpOutcome::TimeOut) return Fail(package, "WWW", "Connection timeout", "TO");
    if (!reply.HasReply()) return Fail(package, "WWW", "No response received.");
    if (reply.IsSuccess()) return Fail(package, "JSON", "Response syntax invalid.", "JSON");
    const std::string status = std::to_string(reply.Status);
    engine::LogError("WEB ERROR: " + status);
    if (noConnectionStatusCodes.contains(reply.Status))
        Fail(package, "WWW", "Connection error", "CERR" + status);
    else if (reply.Status == 500)
        Fail(package, "WWW", "Server error", "CERR" + status);
    else
        Fail(package, "WWW", status + ":" + reply.Reason);
}

}  // namespace

std::string VaneConnectorHTTP::ServerLoadAddress() const {
    return ForEnvironment(ServerLoadDev, ServerLoadAlpha, ServerLoadBeta, ServerLoadLive);
}

void VaneConnectorHTTP::OnCreated() {
    engine::HttpSettings settings = engine::HttpClient::Shared().Settings();
    settings.MaxConnections = 12;
    settings.IdleTime = 20;
    settings.KeepAlive = KeepAlive;
    engine::HttpClient::Shared().Configure(settings);
    engine::HttpClient::Shared().SetLog(std::make_shared<VaneLogger>());
}

void VaneConnectorHTTP::DoSend(const PackagePointer& package) {
    if (!ServerWatcher::Instance().ServerAvailable()) {
        Abandon(*package);
        return;
    }
    engine::HttpRequest request;
    request.Url = package->IsDataPackage
                      ? ServerAddress() + "/data/" + package->Page + ".json"
                      : package->MakeQuery(ServerLoadAddress() +
                                           (package->Page.empty() ? "" : "/" + package->Page + ".php") + "?");
    engine::LogInfo("SEND:" + MaskSecrets(request.Url));
    if (package->IsPost()) {
        request.Method = engine::HttpMethod::Post;
        for (const auto& [key, value] : package->PostValues()) request.Form.emplace_back(key, value);
    }
    // After a lost connection the HTTP client must not repeat an order by itself: it might buy twice.
    request.SendOnce = !package->IsDataPackage;
    SendRequest(package, std::move(request));
}

void VaneConnectorHTTP::SendRequest(const PackagePointer& package, engine::HttpRequest request) {
    request.ConnectTimeOut = static_cast<double>(ConnectTimeOut);
    request.TimeOut = static_cast<double>(TimeOut);
    request.KeepAlive = KeepAlive;
    engine::HttpClient::Shared().Send(std::move(request),
                                      [self = engine::Ref(*this), package](engine::HttpReply& reply) {
                                          if (self) self->Complete(package, reply);
                                      });
}

void VaneConnectorHTTP::Complete(const PackagePointer& package, engine::HttpReply& reply) {
    const bool isNever = reply.Body == VanePackage::NeverDone;
    if (package->NetCodeRetries >= 1 && reply.HasReply() && (isNever || reply.Body == NoneStored)) {
        package->ResponseString = isNever ? VanePackage::NeverDone : "";
        package->NetCode.clear();  // if it is sent again, the order gets a new number
        Fail(*package, "WWW", "No response received.", "NONC");
    } else if (!Read(*package, reply)) {
        const bool isNonsense = reply.HasReply() && !noConnectionStatusCodes.contains(reply.Status);
        if (package->NetCodeRetries == 0) package->IsNonsense = isNonsense;
        // The server may have carried out the request even so.
        const bool isLost = reply.IsSuccess() || reply.Status >= 500 ||
                            (!reply.HasReply() && reply.Outcome != engine::HttpOutcome::Cancelled);
        if (isLost && package->HasNumber() && MayAskAgain(*package, isNonsense)) {
            if (package->NetCodeRetries % ReplaysToBanner == MostReplays) TellPlayer(Waiting);
            const double pause = PausesBeforeReplays[std::min(package->NetCodeRetries++, MostReplays - 1)];
            if (reply.Outcome == engine::HttpOutcome::TimeOut ||
                reply.Outcome == engine::HttpOutcome::ConnectTimeOut)
                DoResendAfterTimeout(package);  // without a pause, since the time-out was long enough
            else
                engine::StartRoutineFor(Host(), ResendLater(package, pause));
            return;
        }
        Explain(*package, reply);
    }
    ProcessReceivedPackage(package);
}

engine::Routine VaneConnectorHTTP::ResendLater(PackagePointer package, double seconds) {
    co_await engine::RealSeconds(seconds);
    DoResendAfterTimeout(package);
}

engine::HttpRequest VaneConnectorHTTP::ForStoredReply(const VanePackage& package) const {
    engine::HttpRequest request;
    request.Url =
        ServerLoadAddress() + "/retry.php?userID=" + std::to_string(PlayerSession::Instance().Player()) +
        "&netID=" + package.NetCode + "&age=" + std::to_string(static_cast<int>(std::ceil(Age(package))));
    engine::LogInfo("RE-SEND:" + MaskSecrets(request.Url));
    return request;
}

void VaneConnectorHTTP::DoResendAfterTimeout(const PackagePointer& package) {
    SendRequest(package, ForStoredReply(*package));
}

void VaneConnectorHTTP::AskIfNeverDone(const VanePackage& lost, std::function<void()> never) const {
    if (lost.NetCode.empty()) return;
    engine::HttpClient::Shared().Send(ForStoredReply(lost),
                                      [never = std::move(never)](engine::HttpReply& reply) {
                                          if (reply.Body == VanePackage::NeverDone) never();
                                      });
}

bool VaneConnectorHTTP::SimpleSendPost(const std::string& path, FormValues values,
                                       std::function<void(engine::HttpReply&)> done) {
    if (!ServerWatcher::Instance().ServerAvailable()) return false;
    engine::HttpRequest request;
    request.Url = ServerLoadAddress() + "/" + path;
    request.Method = engine::HttpMethod::Post;
    request.Form = std::move(values);
    engine::LogInfo("SIMPLESEND: " + MaskSecrets(request.Url));
    engine::HttpClient::Shared().Send(std::move(request), std::move(done));
    return true;
}

void VaneConnectorHTTP::EngineSend(const std::string& path, FormValues values) {
    engine::HttpRequest request;
    request.Url = ServerLoadAddress() + "/" + path;
    request.Method = engine::HttpMethod::Post;
    request.Form = std::move(values);
    request.Logged = false;
    engine::HttpClient::Shared().Send(std::move(request), [](engine::HttpReply& reply) {
        engine::LogInfo(reply.IsSuccess()  ? "Form upload complete!"
                        : reply.HasReply() ? std::to_string(reply.Status) + " " + reply.Reason
                                           : reply.Error);
    });
}
