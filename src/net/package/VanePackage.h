#pragma once
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/data/Json.h"
#include "engine/data/OrderedMap.h"
#include "net/package/RollbackMoney.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class VanePackage;
using PackagePointer = std::shared_ptr<VanePackage>;

// One request to the game server, and everything that comes back for it. Fill it, hand it to
// VaneNetwork::SessionSend, and read it in the callbacks.
class VanePackage : public std::enable_shared_from_this<VanePackage> {
  public:
    using Function = std::function<void(VanePackage&)>;

    static PackagePointer Make(std::string page, bool includeHash = true);
    VanePackage(const VanePackage&) = delete;
    VanePackage& operator=(const VanePackage&) = delete;
    ~VanePackage() { ClearSyncLock(); }

    // ---- what is asked ----
    void AddValue(std::string_view key, std::string_view value) { _queryValues.Set(key, std::string(value)); }
    void AddValue(std::string_view key, const char* value) { AddValue(key, std::string_view(value)); }
    void AddValue(std::string_view key, int64_t value) { AddValue(key, std::to_string(value)); }
    void AddValue(std::string_view key, int32_t value) { AddValue(key, std::to_string(value)); }
    void AddValue(std::string_view key, bool value) { AddValue(key, value ? "1" : "0"); }
    // As the player has seen it, of one piece. The server takes no other.
    void AddShownPrice(int32_t price) { AddValue("c", price); }
    void AddPostValue(std::string_view key, std::string_view value) {
        _queryPostValues.Set(key, std::string(value));
    }
    bool IsPost() const { return !_queryPostValues.empty(); }
    // A chain of battle actions: the parameters of each. Without a game id, that of the battle on the board.
    void AddActions(const std::vector<engine::OrderedMap<std::string, std::string>>& actions, int32_t gameID);
    void AddTimeZone();
    const engine::OrderedMap<std::string, std::string>& QueryValues() const { return _queryValues; }
    const engine::OrderedMap<std::string, std::string>& PostValues() const { return _queryPostValues; }

    std::string MakeQuery(const std::string& prefix);  // the whole address; signed if it is to be
    std::string MakeBaseQuery() const;                 // the parameters, for logs: secrets masked
    std::string MakeJSON();                            // for the WebSocket

    engine::Clock::Ticks CreatedTime = 0;
    int32_t PackageNumber = 0;
    std::string Page{};
    bool IsDataPackage = false;  // a static page: unsigned, without a query
    bool IncludeHash = true;
    std::string SharedKey{};  // signs; the session's key unless it has its own
    std::string SyncLockKey{};
    std::string ProcessingMessage{};  // in the loading box while it is on its way
    bool AutoRetry = false;
    int32_t AutoRetryLimit = -1;                    // -1: without end
    engine::Ref<engine::Object> AutoRetryObject{};  // retries only while it is active
    bool HasRetryObject = false;
    bool NetCodeAutoRetry = false;  // after a time-out the stored reply is fetched instead of asking again
    // The stored reply is fetched however long the line is gone: its player wants to know what he has got.
    bool UntilKnown = false;
    // While its answers are lost it is sent again, with pauses: it only asks, or may be ordered twice.
    bool UntilAnswered = false;
    bool IgnoreAutoResync = false;
    bool TestPackage = false;
    void RetryWhile(engine::Object& active);

    // ---- callbacks ----
    // What the server has refused is taken back: CallbackError. When an answer is lost, the connector asks
    // for the stored reply; "there is none" is a refusal too. What nobody knows is neither done nor undone,
    // and nobody says that it has failed: CallbackUnknown loads anew what the order was about. Every order
    // that changes something on the server has one: `Payments` gives it to all that concerns the player's
    // data, a battle is loaded anew itself.
    Function CallbackSuccess{};
    Function CallbackError{};    // without it an error shows the "Game Error" box
    Function CallbackUnknown{};  // without it CallbackError hears of a lost answer too
    bool IsOutcomeUnknown() const { return Error && (ErrorCode == "WWW" || ErrorCode == "JSON"); }
    bool IsLostOrder() const { return CallbackUnknown && IsOutcomeUnknown(); }  // the player knows of it

    Function Callback{};                // the network object's: the request has ended
    std::function<void()> Abandoned{};  // ... or will never end
    std::function<void()> Over{};       // last of all and once, whatever has become of it
    void End();
    static void CallbackNoAction(VanePackage&) {}

    // ---- what came back ----
    std::string ResponseString{};
    engine::Json ResponseJSON{};
    bool Active = false, Cancelled = false;
    bool Error = false;
    std::string ErrorCode{}, ErrorText{};
    bool DisplayToUserError = false;
    double TimeSent = 0;
    engine::Clock::Ticks SaidAt = 0;  // when the server wrote what is handed over now, by this device's clock
    float TotalTime = 0, ServerTime = 0;
    int32_t Retries = 0;
    std::string NetCode{};  // whoever knows it may ask for the stored reply
    int32_t NetCodeRetries = 0;
    void AddError(std::string_view code) { _errors.emplace(code); }
    const std::set<std::string>& GetErrors() const { return _errors; }

    void CancelRequest();

    // ---- one request a key ----
    static bool SyncLock(const std::string& key);
    static bool IsSyncLocked(const std::string& key);
    bool TakeSyncLock();  // false while another request holds its key
    void ClearSyncLock();

    // ---- undoing what was done ahead of the reply ----
    RollbackMoney RollbackGold{}, RollbackGems{}, RollbackWar{};
    std::function<void()> RollbackFunction{};
    void AddRollbackCard(int32_t cardId, int32_t number) { Owed(cardId).Copies += number; }
    void AddRollbackCardUpgrade(int32_t cardId, int32_t number) { Owed(cardId).Upgraded += number; }
    void DoRollback();  // only of what the server has not told anew since
    // The server has told its data anew before it got this request: what was done ahead is done once more.
    void RepeatAhead();

    // The battle on the board, for actions that name none.
    static std::function<int32_t()> CurrentGame;

  private:
    struct OwedCard {
        int32_t Copies = 0, Upgraded = 0;
        uint32_t Edition = 0;
    };

    VanePackage() = default;
    OwedCard& Owed(int32_t cardId);

    engine::OrderedMap<std::string, std::string> _queryValues{}, _queryPostValues{};
    engine::OrderedMap<int32_t, OwedCard> _rollbackCards{};
    std::set<std::string> _errors{};
    bool _holdsLock = false;
};

// UTF-8 bytes as the server signs them: lower-case escapes, "+" for a blank.
std::string EscapeQueryValue(std::string_view value);
