/*
 * Carries requests to the game server and decides what becomes of each reply. Send enters a
 * package in _pending and starts it; its reply runs through Process, which drops it, sends it
 * again or ends it. An ended package leaves _pending and its wait before its result is handled:
 * HandOver passes on a success, while an error leads to a reload, to doubt about the session or to
 * HandleError. Reloads are held in check by _errorsForResync, _reloadedFor, _isReloading and
 * _reloadedAt, which the error methods share with Process.
 */
#include "net/connector/VaneConnector.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/data/Unicode.h"
#include "engine/device/Device.h"
#include "engine/net/HttpClient.h"
#include "foundation/config/ClientBaseConfig.h"
#include "foundation/device/PanelDB.h"
#include "foundation/time/Timer.h"
#include "net/boxes/NetBoxes.h"
#include "net/connector/LostOrders.h"
#include "net/connector/ReplyCheck.h"
#include "net/connector/VaneLogger.h"
#include "net/package/Secrets.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

AUTHORED(VaneConnector, Component, ServerDev, ServerAlpha, ServerBeta, ServerLive, ResyncErrors,
         ResyncTimeTolerance, KeepAlive);

namespace {

constexpr double WaitBeforeReload = 3;
constexpr double SecondsToFinish = 8;  // time for a slow server to finish the order
constexpr double LongestLoad = 300;    // seconds in which a second refusal of the same sort causes no reload

// Process asks with the count before it is raised: the first two repeats wait 0.5 seconds, the
// next eight 2 seconds, and later ones 5 seconds.
double RetryDelay(int retries) { return retries > 9 ? 5 : retries < 2 ? 0.5 : 2; }

// Asking again can't help a client that is out of date, out of step or signed out.
bool IsFinal(const std::string& error) {
    return error == "RESYNC" || error == "CLIENTVERSION" || error == "SESSION";
}

void ShowBox(std::string title, std::string text) {
    NetBoxes::Message message;
    message.Title = std::move(title);
    message.Text = std::move(text);
    NetBoxes::Instance().ShowMessage(message);
}

// Tells the player to update the game: the server refuses this version.
void TellOfUpdate() {
    NetBoxes::Message message;
    message.Title = "Game Update";
    message.Text = NetBoxes::InRed("There is a newer version of the game client available.") +
                   "\nPlease update your game client to continue playing.";
    message.HasOK = false;
    message.EndsSession = true;
    NetBoxes::Instance().ShowMessage(message);
}

// The server refuses to send data that the game needs: it may have forgotten the session, or have a fault.
bool IsInDoubt(const VanePackage& package) {
    // These two codes have their own answers in HandleError. Cancelled orders and those with an
    // unknown outcome say nothing about the session either.
    const bool isPlain = package.ErrorCode == "CLIENTVERSION" || package.ErrorCode == "SESSION";
    return package.Error && !package.Cancelled && !package.IsOutcomeUnknown() && !isPlain &&
           package.Rules().Kind == OrderKind::Needed && PlayerSession::Instance().IsUnproven(package);
}

// A text that is the same for all orders of one sort, whatever their values.
std::string SortOf(const VanePackage& package) {
    // Two chat lines with different channels and texts give the same sort, as both have the page
    // "play" and "a" = "chat".
    std::string sort = package.Page;
    for (const char* key : {"a", "type", "action"}) sort += " " + package.QueryValues().Get(key);
    return sort;
}

// The server refuses requests of a device whose clock is wrong. Adds the server's time to such a request,
// which can then be sent again.
bool TakeServerTime(VanePackage& package) {
    // Seconds. A request that is refused although its server time is younger than this is not sent again.
    constexpr int64_t Lasts = 30;
    const int64_t time = package.ResponseJSON["st"].Long();
    const std::string signedTime = package.QueryValues().Get("st");
    // A request signed with 1000 goes again if the server says 1040, but not if it says 1020,
    // since 20 is less than 30. This keeps a request that is refused for another reason from going
    // round without end. Without "st" in the reply, the time is 0 and nothing is added.
    if (!package.Error || time == 0 || (!signedTime.empty() && time - std::stoll(signedTime) < Lasts))
        return false;
    package.AddValue("st", time);
    return true;
}

std::string CodeAndText(const VanePackage& package) {
    return "ER-" + package.ErrorCode + ": " + package.ErrorText;
}

// Logs the times of a request, the reply's text, and the debug lines that the server has added.
void LogForDevelopers(const VanePackage& package, const std::string& maskedText) {
    const engine::Json& reply = package.ResponseJSON;
    engine::LogInfo(
        fmt::format("{}: {:.3f} s, server {:.3f} s, mean {:.3f} s, {:.1f} kB, at {:.3f} s\n{}\n{}\n{}",
                    reply["sn"].TextOr("??"), package.TotalTime, package.ServerTime,
                    PlayerSession::Instance().MeanResponseTime(),
                    static_cast<double>(package.ResponseString.size()) / 1024, engine::Clock::UnscaledTime(),
                    package.MakeBaseQuery(), MaskSecrets(reply.ToCompact()), maskedText));
    if (!reply.Has("debug")) return;
    std::string lines = "DEBUG (" + std::to_string(reply["debug"].Size()) + " msg): ";
    for (const engine::Json& line : reply["debug"].Elements()) lines += line.TextOr("") + "\n";
    engine::LogInfo(MaskSecrets(lines));
}

}  // namespace

// Seconds. ReadCommonKeys records a reply that took longer than this, even if it came at the first
// try.
float RequestStatistics::LatencyForLog = 1.2f;
std::string VaneConnector::OverrideAddress;

// ---- sending ----------------------------------------------------------------------------------------------

std::string VaneConnector::ForEnvironment(const std::string& dev, const std::string& alpha,
                                          const std::string& beta, const std::string& live) {
    // An override wins over every environment. Without a configuration the live address is used.
    if (!OverrideAddress.empty()) return OverrideAddress;
    const ClientBaseConfig* config = ClientBaseConfig::Instance.Get();
    switch (config ? config->Server : GameServer::Live) {
        case GameServer::Live:
            return live;
        case GameServer::Beta:
            return beta;
        case GameServer::Alpha:
            return alpha;
        case GameServer::Dev:
            break;
    }
    return dev;
}

std::string VaneConnector::ServerAddress() const {
    return ForEnvironment(ServerDev, ServerAlpha, ServerBeta, ServerLive);
}

std::string VaneConnector::StatusFile(const std::string& location) {
    const ClientBaseConfig* config = ClientBaseConfig::Instance.Get();
    // `location` must end with a slash, because the name of the environment is appended directly.
    // An override replaces the location, but the environment still chooses the folder.
    return (OverrideAddress.empty() ? location : OverrideAddress + "/status/") +
           engine::ToLower(engine::EnumName(config ? config->Server : GameServer::Live)) +
           "/serverstatus.json";
}

void VaneConnector::Send(const PackagePointer& package) {
    // A package can be cancelled while Process waits to repeat it. It ends here, before its state
    // is reset and it goes out again.
    if (package->Cancelled) {
        Forget(*package);
        Abandon(*package);
        return;
    }
    if (!package->ProcessingMessage.empty() && !package->Uncover)
        package->Uncover = NetBoxes::Instance().ShowLoading(package->ProcessingMessage);
    package->Active = true;
    package->Error = false;
    package->ErrorCode.clear();
    package->ErrorText.clear();
    package->ResponseString.clear();
    package->IsNonsense = false;
    package->NetCodeRetries = 0;
    package->TimeSent = engine::Clock::UnscaledTime();
    // A repeated package is still in the list, since Process doesn't forget it before sending it
    // again. A second entry would make AbandonAll end it twice.
    if (std::find(_pending.begin(), _pending.end(), package) == _pending.end()) _pending.push_back(package);
    DoSend(package);
}

void VaneConnector::Forget(const VanePackage& package) {
    std::erase_if(_pending, [&](const PackagePointer& pending) { return pending.get() == &package; });
}

void VaneConnector::EndWait(VanePackage& package) {
    // The exchanges make a second call harmless: the loading box is uncovered once, and
    // RequestEnded is called once for each time the package became active.
    if (const auto uncover = std::exchange(package.Uncover, nullptr)) uncover();
    if (std::exchange(package.Active, false)) NetBoxes::Instance().RequestEnded();
    package.ClearSyncLock();
}

void VaneConnector::Abandon(VanePackage& package) {
    EndWait(package);
    // Taken out before it is called, so that it can't run twice. Neither the success nor the error
    // callback runs for an abandoned package.
    if (const auto abandoned = std::exchange(package.Abandoned, nullptr)) abandoned();
    package.End();
}

void VaneConnector::AbandonAll() {
    // The list is emptied first, because Abandoned may send new requests, which would change the
    // list during the loop.
    for (const PackagePointer& package : std::exchange(_pending, {})) {
        package->CancelRequest();
        Abandon(*package);
    }
}

// ---- the way of a reply -----------------------------------------------------------------------------------

void VaneConnector::ProcessReceivedPackage(const PackagePointer& package) {
    engine::StartRoutineFor(Host(), Process(package));
}

// Takes the pointer by value: the routine outlives its caller, and the package must stay alive
// over the waits.
engine::Routine VaneConnector::Process(PackagePointer package) {
    // Milliseconds: 500 delays the reply by half a second.
    if (const int latency = package->ResponseJSON["debugLatency"].Int(); latency > 0)
        co_await engine::RealSeconds(latency / 1000.0);
    // With "t" 1000 and a change at 1200, a maintenance is only announced and the reply goes on
    // below. With a change at 900 the request is dropped without an error, and ServerWatcher reads
    // the status.
    if (ReplyCheck::IsRefusal(package->ResponseJSON)) {
        Forget(*package);
        Abandon(*package);
        ServerWatcher::Instance().ReadReply(package->ResponseJSON);
        co_return;
    }
    if (ReplyCheck::IsStatus(package->ResponseJSON))
        ServerWatcher::Instance().ReadReply(package->ResponseJSON);
    // Must come before RefuseEmpty, which leaves packages with an error alone. Otherwise a refusal
    // by the server would be taken for an unreadable reply and lose its own code.
    if (!package->Error) ReadCommonKeys(*package);
    ReplyCheck::RefuseEmpty(*package);
    // Goes again without a pause and without counting as a retry. Send clears the error of the
    // first try.
    if (TakeServerTime(*package)) {
        Send(package);
        co_return;
    }

    if (package->GoesAgain() && !IsFinal(package->ErrorCode)) {
        // Nobody waits for the result, so the repeat is saved and the package ends quietly.
        if (package->IsForNobody()) {
            Forget(*package);
            Abandon(*package);
            co_return;
        }
        co_await engine::RealSeconds(RetryDelay(package->Retries));
        package->CountRetry();
        Send(package);
        co_return;
    }

    PanelDB::AddLine("load", "hide load circle 7");
    // From here on the package gets its final result. It leaves the list and releases its lock
    // first, so that the callbacks can send a following order. Abandoned is cleared, since the
    // package now ends in the regular way.
    Forget(*package);
    EndWait(*package);
    package->Abandoned = nullptr;
    if (package->Callback) engine::Guard("the end of a request", [&] { package->Callback(*package); });

    // Requests that were sent before the last reload don't cause another one.
    if (package->ErrorCode == "RESYNC" && package->TimeSent <= _reloadedAt) package->CancelRequest();
    // The reload is checked first, as only this check deals with RESYNC. A RESYNC that it declines
    // is treated like another error, and a cancelled one ends in HandleError without a message.
    if (AsksForReload(*package))
        Resynchronise(*package, 1);
    else if (IsInDoubt(*package))
        PlayerSession::Instance().DoubtSession(package->DisplayToUserError ? package->ErrorText : "");
    else if (package->Error)
        HandleError(package);
    else
        HandOver(*package);
    package->End();
}

void VaneConnector::HandOver(VanePackage& package) {
    if (package.ResponseJSON.Has("netlog_level_user"))
        RequestStatistics::Instance().SetLogLevelUser(package.ResponseJSON["netlog_level_user"].Int());
    package.SaidAt = PlayerSession::Instance().WhenSaid(package);
    // Must live to the end of the method, so that it covers both the subscribers and the success
    // callback.
    const SecondsCountFrom said(package.SaidAt);
    // A success shows that the sort works again, so its next RESYNC may cause a reload.
    _reloadedFor.erase(SortOf(package));
    // Subscribers come before the order's own callback, which therefore finds what they have
    // updated, such as the address of the chat server.
    SubscribePackageReceived.Raise(package);
    // LoadMissing takes over the call of the success callback. Calling Succeed here as well would
    // run it twice.
    if (package.LacksNews())
        LostPayments::Instance().LoadMissing(package);
    else
        package.Succeed();
}

void VaneConnector::ReadCommonKeys(VanePackage& package) {
    const engine::Json& reply = package.ResponseJSON;
    const std::string text = MaskSecrets(package.ResponseString);
    engine::LogInfo("SEND COMPLETE (" + text + ")\n" + package.MakeBaseQuery());
    package.ServerTime = reply.Has("gt") ? reply["gt"].Float() : 10000;
    package.TotalTime = static_cast<float>(engine::Clock::UnscaledTime() - package.TimeSent);
    // The time on the way: a reply after 0.8 seconds with a "gt" of 0.3 gives 0.5. Without "gt"
    // the server's time is set to 10000, and the difference is far below zero.
    PlayerSession::Instance().AddResponseTime(package.TotalTime - package.ServerTime);
    // NetCodeRetries starts at 0 with each Send, while Retries counts over all of them. A quick
    // reply at the first try is not recorded.
    if (package.NetCodeRetries >= 1)
        RequestStatistics::Instance().AddResult(2, package, true, 0);
    else if (package.TotalTime > RequestStatistics::LatencyForLog || package.Retries >= 1)
        RequestStatistics::Instance().AddResult(1, package, true, 0);
    if (engine::Device::IsDebugBuild()) LogForDevelopers(package, text);
    if (reply.Has("error")) {
        package.Error = true;
        package.ErrorCode = reply["error"].TextOr("");
        package.ErrorText = reply["errortext"].TextOr("");
        // Only raises the flag: a package that was already marked to show its errors stays so.
        if (reply["errorShow"].Int() == 1) package.DisplayToUserError = true;
    }
    if (reply.Has("network")) Tune(reply["network"]);
}

void VaneConnector::Tune(const engine::Json& network) {
    // Works on a copy, which takes effect as a whole with Configure at the end. Keys that are
    // absent keep their present values.
    engine::HttpSettings settings = engine::HttpClient::Shared().Settings();
    // A value of 0.5 becomes 1 and 900 becomes 300, while 0 or less leaves the old limit as it is.
    const auto seconds = [&](const char* key, float& value) {
        // A limit of 0 would end every request at once, and a very long one would hold up all that wait
        // behind it.
        if (network.Has(key) && network[key].Float() > 0)
            value = std::clamp(network[key].Float(), 1.f, 300.f);
    };
    seconds("cto", ConnectTimeOut);
    seconds("to", TimeOut);
    if (network.Has("idle")) {
        settings.IdleTime = network["idle"].Int();
        PanelDB::AddLine("net", "idle time " + std::to_string(network["idle"].Int()));
    }
    if (network.Has("maxc")) {
        // At least one connection must remain, or no request could go out.
        settings.MaxConnections = std::clamp(network["maxc"].Int(), 1, 255);
        PanelDB::AddLine("net", "connections " + std::to_string(settings.MaxConnections));
    }
    // Also kept in the connector's own field, so that both hold the same value.
    if (network.Has("ka")) settings.KeepAlive = KeepAlive = network["ka"].Int() == 1;
    engine::HttpClient::Shared().Configure(settings);
    if (network.Has("cpt")) PlayerSession::Instance().SetChatPing(network["cpt"].Int());
    if (network.Has("logLevel")) VaneLogger::SetLevel(network["logLevel"].TextOr(""));
    if (network.Has("logReport")) VaneLogger::ReportErrors = network["logReport"].Int() == 1;
}

// ---- errors -----------------------------------------------------------------------------------------------

// A reload helps once. If the same sort of request gets the same answer again, it counts as refused: else a
// request that the game sends by itself would cause reloads without end.
bool VaneConnector::AsksForReload(const VanePackage& package) {
    if (package.Cancelled || !package.Error || package.ErrorCode != "RESYNC") return false;
    const double now = engine::Clock::UnscaledTime();
    // An existing entry keeps its old time here. For one sort, a RESYNC at 100 reloads, one at 250
    // is refused since only 150 seconds have passed, and one at 260 reloads again, because the
    // refusal has erased the entry.
    const auto [last, isFirst] = _reloadedFor.try_emplace(SortOf(package), now);
    // While a reload is pending, a repeated RESYNC isn't taken as a sign that reloading didn't
    // help.
    if (!isFirst && !_isReloading && now - last->second < LongestLoad) {
        _reloadedFor.erase(last);
        return false;
    }
    last->second = now;
    engine::LogError("SEND ERROR - Resyncing whole game\n" + MaskSecrets(package.ResponseString));
    return true;
}

bool VaneConnector::CountsAsOrdinary(const VanePackage& package) {
    // Has a side effect: an error that gets past this line is added to the window, so call this
    // once for each failed package.
    if (package.DisplayToUserError || !package.Rules().MayReload) return true;
    const double now = engine::Clock::UnscaledTime();
    // Only errors of the last ResyncTimeTolerance seconds count. With 60 seconds and a
    // ResyncErrors of 3, errors at 50, 70 and 100 cause a reload at the third, but with the first
    // at 40 it has just dropped out.
    std::erase_if(_errorsForResync,
                  [&](double time) { return time <= now - static_cast<double>(ResyncTimeTolerance); });
    _errorsForResync.push_back(now);
    return static_cast<int>(_errorsForResync.size()) < ResyncErrors;
}

void VaneConnector::TellPlayer(const char* text) {
    // An empty text means that the player is told nothing. The pointer itself must not be null.
    if (*text) NetBoxes::Instance().ShowConnectionError(text);
}

void VaneConnector::ShowRefusal(const VanePackage& package, const std::string& text) {
    // HandleError has already dealt with the message for a lost order. Its CallbackError can still
    // run while the data are loaded and lead here, which would show a second box.
    if (package.IsLostOrder()) return;
    const bool hasReason = package.DisplayToUserError && !package.ErrorText.empty();
    NetBoxes::Instance().ShowConnectionError(hasReason ? text + ": " + package.ErrorText : text);
}

void VaneConnector::ShowError(const VanePackage& package) {
    // Silent for the same reason as in ShowRefusal.
    if (package.IsLostOrder()) return;
    const std::string reason = Reason(package);
    if (package.DisplayToUserError) return ShowBox("Game Error", reason);
    engine::LogError(CodeAndText(package));
    ShowBox("Game Error", reason + "\nThere was regrettably an error performing the action.");
}

// An unreadable reply, for example, gives "ER-JSON: Response syntax invalid." in red italics. A
// text that is meant for the player appears without the code.
std::string VaneConnector::Reason(const VanePackage& package) {
    if (package.DisplayToUserError) return NetBoxes::InRed(package.ErrorText);
    return "<i>" + NetBoxes::InRed(CodeAndText(package)) + "</i>";
}

void VaneConnector::HandleError(const PackagePointer& package) {
    // No code waits for a cancelled request any more.
    if (package->Cancelled) return;
    // This and the end of the session concern the whole game, so the order's own CallbackError is
    // not called for them.
    if (package->ErrorCode == "CLIENTVERSION") return TellOfUpdate();
    if (package->ErrorCode == "SESSION") {
        PlayerSession::Instance().EndSession(package->ErrorText);
        return;
    }
    // Lost orders don't count among the errors that reload the game, since their data are loaded anyway, nor
    // do orders that were never carried out, since they have changed nothing.
    if (!package->WasNeverDone() && !package->IsLostOrder() && !CountsAsOrdinary(*package)) {
        // Kind 2 marks a reload after too many errors, kind 1 one that the server has asked for.
        Resynchronise(*package, 2);
        return;
    }
    engine::LogInfo(fmt::format("Request failed: {} {} (callback {}, shown to the player {})", package->Page,
                                CodeAndText(*package), package->CallbackError != nullptr,
                                package->DisplayToUserError));
    // CallbackError isn't called directly here: the loading of the player or the battle does that,
    // and a search calls CallbackUnknown instead.
    if (package->IsLostOrder()) {
        TellPlayer(package->Rules().Told);
        engine::Guard("a lost order", [&] { LookFor(*package); });
    } else if (package->CallbackError) {
        engine::Guard("an error of " + package->Page, [&] { package->CallbackError(*package); });
    } else {
        // An order without its own handler still gets a box, so that its failure doesn't go
        // unnoticed.
        ShowError(*package);
    }
    // Reached by lost, handled and shown errors alike. Resynchronise records its own result, which
    // is why that branch returns earlier.
    RequestStatistics::Instance().AddResult(3, *package, false, 0);
}

void VaneConnector::LookFor(VanePackage& lost) const {
    // With a TimeOut of 15, an order lost after 16 seconds may still be in work at the server, so
    // loading waits 8 seconds. One whose connection broke after 2 seconds is looked up at once.
    const bool isSlow = engine::Clock::UnscaledTime() - lost.TimeSent >= static_cast<double>(TimeOut);
    const double pause = isSlow ? SecondsToFinish : 0;
    switch (lost.Rules().Loads) {
        case OrderRules::Anew::Player:
            return LostPayments::Instance().LoadAnew(lost, pause);
        case OrderRules::Anew::Battle:
            return LostMoves::Instance().LoadAnew(lost, pause);
        case OrderRules::Anew::Search:
            // The sender looks for the result itself, as the chat does for a line.
            if (lost.CallbackUnknown) lost.CallbackUnknown(lost);
            break;
        case OrderRules::Anew::Nothing:
            break;
    }
}

void VaneConnector::Resynchronise(const VanePackage& package, int kind) {
    RequestStatistics::Instance().AddResult(3, package, false, kind);
    // Otherwise errors from before the reload could add up with the first ones after it and cause
    // another.
    _errorsForResync.clear();
    const auto uncover = NetBoxes::Instance().ShowLoading("Resyncing game...");
    PlayerSession::Instance().CancelAllCurrentPackages();
    // Other requests that fail before the reload must not start a second reload.
    if (!std::exchange(_isReloading, true)) engine::StartRoutineFor(Host(), Reload(uncover));
}

// The loading box stays until the scene is gone.
engine::Routine VaneConnector::Reload(std::function<void()> /*uncover*/) {
    co_await engine::RealSeconds(WaitBeforeReload);
    // Cleared before the scene loads, so that errors after this reload can start a new one.
    _isReloading = false;
    // Process compares this with TimeSent, on the same clock: after a reload at 100, a RESYNC for
    // a request sent at 95 is ignored.
    _reloadedAt = engine::Clock::UnscaledTime();
    engine::Scenes::Load("maingame");
}
