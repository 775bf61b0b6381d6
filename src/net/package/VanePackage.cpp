/*
 * Builds a request and keeps what is needed to judge, repeat or undo it. Values are gathered
 * first, then MakeQuery or MakeJSON turns them into the text to send. After a failure, WhyFailed
 * sorts the error, and GoesAgain compares the retries made for that reason with the rules of the
 * request's kind. Sync locks are keys shared by all packages, and the rollback part returns money
 * and cards or takes them again.
 */
#include "net/package/VanePackage.h"

#include "engine/core/Log.h"
#include "engine/data/JsonWriter.h"
#include "engine/data/Random.h"
#include "foundation/scene/BattleAbove.h"
#include "foundation/text/Util.h"
#include "net/package/NetRollback.h"
#include "net/package/Secrets.h"

#include <algorithm>

namespace {

int32_t packageCounter = 1;

// A key is in this set as long as some package, or a direct caller of SyncLock, holds it.
std::set<std::string> syncLocks;

std::string Pairs(const engine::OrderedMap<std::string, std::string>& values) {
    std::string text;
    for (const auto& [key, value] : values)
        text += (text.empty() ? "" : "&") + key + "=" + EscapeQueryValue(value);
    return text;
}

// A random number of 31 bits. A counter would begin anew with each start of the game and find old
// replies.
std::string NewNetCode() {
    // The mask clears the top bit so that the number fits a signed 32-bit integer, and a drawn 0
    // becomes 1.
    const auto drawn = std::stoul(engine::Random::Secret(4), nullptr, 16) & 0x7fffffffU;
    return std::to_string(std::max(drawn, 1UL));
}

}  // namespace

std::string EscapeQueryValue(std::string_view value) {
    static constexpr char Digits[] = "0123456789abcdef";
    std::string escaped;
    for (const char character : value) {
        // Where char is signed, bytes above 127 would be negative and give a wrong index into
        // Digits. A letter of two bytes in UTF-8 becomes two escapes: "é" gives "%c3%a9".
        const auto byte = static_cast<unsigned char>(character);
        if (byte == ' ')
            escaped += '+';
        else if (byte < 32 || byte > 126 ||
                 std::string_view("&;:<>=?'/\\!#%+$,{}|^[]@\"`").find(character) != std::string_view::npos)
            (escaped += '%') += {Digits[byte >> 4], Digits[byte & 15]};
        else
            escaped += character;
    }
    return escaped;
}

PackagePointer VanePackage::Make(std::string page, OrderKind kind, bool includeHash) {
    PackagePointer package(new VanePackage(kind));
    package->CreatedTime = engine::Clock::UtcNow();
    package->PackageNumber = packageCounter++;
    package->Page = std::move(page);
    package->IncludeHash = includeHash;
    // The reply to these kinds should bring "campaign"; LacksNews reports if it is missing.
    if (kind == OrderKind::Payment || kind == OrderKind::Farewell) package->Shows = {"campaign"};
    return package;
}

void VanePackage::AddActions(const std::vector<engine::OrderedMap<std::string, std::string>>& actions,
                             int32_t gameID) {
    // A number below 1 stands for the battle that BattleAbove knows.
    AddValue("gameid", gameID < 1 ? BattleAbove::Instance().GameID() : gameID);
    // The index keeps equal keys of different actions apart: "card" of the second action becomes
    // "A1card".
    for (size_t i = 0; i < actions.size(); ++i)
        for (const auto& [key, value] : actions[i]) AddValue("A" + std::to_string(i) + key, value);
    AddValue("aCount", static_cast<int32_t>(actions.size()));
}

void VanePackage::AddTimeZone() {
    AddValue("tzID", engine::Clock::ZoneName());
    AddValue("tzOffset", engine::Clock::ZoneOffsetSeconds());
}

std::string VanePackage::MakeQuery(const std::string& prefix) {
    std::string query = Pairs(_queryValues);
    const std::string number = std::to_string(PackageNumber);
    const auto add = [&](std::string_view key, const std::string& value) {
        query += (query.empty() ? "" : "&") + std::string(key) + "=" + value;
    };
    if (IsDataPackage) add("rpID", number);
    // Drawn once and then kept: a query built again for the same package must carry the same
    // number, or the server couldn't find its stored reply.
    if (HasNumber() && NetCode.empty()) NetCode = NewNetCode();
    if (HasNumber()) add("netID", NetCode);
    add("ts", std::to_string(Util::GetEpoch()));
    // The hash covers all that stands before it, the time included, so a value must not be added
    // after it. The prefix is not part of it.
    if (IncludeHash && !SharedKey.empty()) query += "&h=" + Util::Md5Sum(query + SharedKey);
    return prefix + query;
}

std::string VanePackage::MakeBaseQuery() const { return MaskSecrets(Pairs(_queryValues)); }

std::string VanePackage::MakeJSON() {
    // Both values are added to the package itself and so stay among its query values after this
    // call.
    AddValue("rpID", PackageNumber);
    AddValue("handler", Page);
    engine::JsonWriter writer;
    writer.BeginObject();
    for (const auto& [key, value] : _queryValues) writer.Member(key, value);
    writer.EndObject();
    const std::string text = writer.Text();
    return IncludeHash && !SharedKey.empty() ? Util::Md5Sum(text + SharedKey) + text : text;
}

void VanePackage::Succeed() {
    if (CallbackSuccess) engine::Guard("a reply to " + Page, [&] { CallbackSuccess(*this); });
}

void VanePackage::End() {
    // Taken out before the call, so it runs only once even if End is called again from inside it,
    // and what it captured is released.
    if (const auto over = std::exchange(Over, nullptr)) engine::Guard("the end of a request", over);
}

bool VanePackage::WasNeverDone() const { return Error && ResponseString == NeverDone; }
// Without a usable answer the order may have been carried out or not, unless the response says
// that it never was.
bool VanePackage::IsOutcomeUnknown() const {
    return Error && !WasNeverDone() && (ErrorCode == "WWW" || ErrorCode == "JSON");
}
VanePackage::Failure VanePackage::WhyFailed() const {
    if (ErrorCode != "WWW" && ErrorCode != "JSON") return Failure::Refused;
    return IsNonsense ? Failure::Nonsense : Failure::Lost;
}
// Each reason has its own count. A Setting that has used up its 3 retries for unreadable replies
// still goes again after a lost connection, but not after a refusal, whose limit is 0.
bool VanePackage::GoesAgain() const {
    const Failure why = WhyFailed();
    const auto before = _retries.find(why);
    const int most = why == Failure::Lost       ? Rules().AgainIfLost
                     : why == Failure::Nonsense ? Rules().AgainIfNonsense
                                                : Rules().AgainIfRefused;
    return Error && !Cancelled && (before == _retries.end() ? 0 : before->second) < most;
}
void VanePackage::CountRetry() {
    // To be called while the error of the failed attempt is still in place, since WhyFailed reads
    // it to choose the count.
    ++_retries[WhyFailed()];
    ++Retries;
}

bool VanePackage::Tells(std::string_view path) const {
    engine::Json node = ResponseJSON;
    for (const std::string_view key : Util::Split(path, '/')) node = node[key];
    return node.IsPresent();
}
bool VanePackage::LacksNews() const {
    return LacksPack() ||
           std::ranges::any_of(Shows, [this](const std::string& path) { return !Tells(path); });
}

void VanePackage::CancelRequest() {
    engine::LogInfo("Cancelled: " + Page + " " + MakeBaseQuery());
    Cancelled = true;
    // Over stays, so the end of the request can still be told.
    CallbackSuccess = CallbackError = CallbackUnknown = nullptr;
}

bool VanePackage::SyncLock(const std::string& key) { return syncLocks.insert(key).second; }
bool VanePackage::IsSyncLocked(const std::string& key) { return syncLocks.contains(key); }

bool VanePackage::TakeSyncLock() {
    // Calling this again while holding the key changes nothing, and a package without a key always
    // succeeds.
    if (!_holdsLock && !SyncLockKey.empty()) _holdsLock = SyncLock(SyncLockKey);
    return _holdsLock || SyncLockKey.empty();
}

void VanePackage::ClearSyncLock() {
    // A package that could not take the key must not free it while another package holds it.
    if (std::exchange(_holdsLock, false)) syncLocks.erase(SyncLockKey);
}

VanePackage::OwedCard& VanePackage::Owed(int32_t cardId) {
    const uint32_t edition = NetRollback::Instance().CardEdition(cardId);
    OwedCard& owed = _rollbackCards[cardId];
    // Amounts from an earlier edition are already right in what the server has sent since, so the
    // entry begins anew instead of adding to them.
    if (owed.Edition != edition) owed = {.Edition = edition};
    return owed;
}

void VanePackage::DoRollback() {
    NetRollback& record = NetRollback::Instance();
    // Each amount turns into 0 here if the server has sent the money anew. Cards are passed with
    // their edition instead, for the record to compare.
    record.GiveBack(RollbackGold, RollbackGems, RollbackWar);
    engine::LogInfo("ROLLBACK AFTER: " + record.Balances());
    for (const auto& [card, owed] : _rollbackCards)
        record.GiveBackCard(card, owed.Copies, owed.Upgraded, owed.Edition);
    if (RollbackFunction) RollbackFunction();
}

// Takes the change off again after the server has sent amounts that don't include it. If 50 gold
// were spent, Revive returns 50 and the record gets -50; the amount counts again, so a later
// DoRollback gives the 50 back. In an unchanged edition nothing happens.
void VanePackage::RepeatAhead() {
    NetRollback& record = NetRollback::Instance();
    record.GiveBack(-RollbackGold.Revive(), -RollbackGems.Revive(), -RollbackWar.Revive());
    for (auto& [card, owed] : _rollbackCards) {
        const uint32_t edition = record.CardEdition(card);
        // The same for cards: the new edition is stored first, so a second call doesn't take them
        // twice.
        if (std::exchange(owed.Edition, edition) != edition)
            record.GiveBackCard(card, -owed.Copies, -owed.Upgraded, edition);
    }
}
