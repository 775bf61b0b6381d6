#pragma once
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/data/Json.h"
#include "engine/data/OrderedMap.h"
#include "net/package/OrderKind.h"
#include "net/package/RollbackMoney.h"

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class VanePackage;
using PackagePointer = std::shared_ptr<VanePackage>;

// One request to the game server, and everything that comes back for it. Fill it, hand it to
// VaneNetwork::SessionSend, or to the hub's Payments if it pays, and read it in the callbacks.
class VanePackage : public std::enable_shared_from_this<VanePackage> {
  public:
    using Function = std::function<void(VanePackage&)>;

    static PackagePointer Make(std::string page, OrderKind kind, bool includeHash = true);
    VanePackage(const VanePackage&) = delete;
    VanePackage& operator=(const VanePackage&) = delete;
    ~VanePackage() { ClearSyncLock(); }

    // ---- the request ----
    void AddValue(std::string_view key, std::string_view value) { _queryValues.Set(key, std::string(value)); }
    void AddValue(std::string_view key, const char* value) { AddValue(key, std::string_view(value)); }
    void AddValue(std::string_view key, int64_t value) { AddValue(key, std::to_string(value)); }
    void AddValue(std::string_view key, int32_t value) { AddValue(key, std::to_string(value)); }
    void AddValue(std::string_view key, bool value) { AddValue(key, value ? "1" : "0"); }
    // The price of one piece, as the player has seen it. If it has changed, the server refuses the order
    // instead of taking another sum.
    void AddShownPrice(int32_t price) { AddValue("c", price); }
    void AddPostValue(std::string_view key, std::string_view value) {
        _queryPostValues.Set(key, std::string(value));
    }
    bool IsPost() const { return !_queryPostValues.empty(); }
    // Adds a chain of battle actions, with the parameters of each. `gameID` below 1: the battle on the board.
    void AddActions(const std::vector<engine::OrderedMap<std::string, std::string>>& actions, int32_t gameID);
    void AddTimeZone();
    const engine::OrderedMap<std::string, std::string>& QueryValues() const { return _queryValues; }
    const engine::OrderedMap<std::string, std::string>& PostValues() const { return _queryPostValues; }

    std::string MakeQuery(const std::string& prefix);  // the whole address, signed if `IncludeHash` is set
    std::string MakeBaseQuery() const;                 // the parameters for logs, with masked secrets
    std::string MakeJSON();                            // the request for the WebSocket

    engine::Clock::Ticks CreatedTime = 0;
    int32_t PackageNumber = 0;
    std::string Page{};
    bool IsDataPackage = false;  // a static page: unsigned, without a query
    bool IncludeHash = true;
    std::string SharedKey{};  // the key that signs the request; if empty, the session's
    std::string SyncLockKey{};
    std::string ProcessingMessage{};  // shown in the loading box while the request is under way
    std::function<void()> Uncover{};  // removes the box; set by the connector
    bool TestPackage = false;
    bool BringsPack = false;  // the order brings a pack, whose cards the player turns over
    // The keys in the answer that show what the order has changed, such as "craftaction/cj"; "campaign" for
    // payments and farewells. If the answer lacks one, the player's data are loaded, and the order counts as
    // done only then; a farewell counts as done at once.
    std::vector<std::string> Shows{};
    std::string ShowsPack{};  // the key that shows the cards of a pack
    const OrderRules& Rules() const { return OrderRules::Of(_kind); }
    bool HasNumber() const { return Rules().Stored != OrderRules::Reply::None; }
    // Only this screen needs the answer: once it is closed, a failed request that would be sent again is
    // given up instead, without an error.
    void OnlyFor(engine::Object& screen) { _screen = engine::Ref(screen); }
    bool IsForNobody() const { return _screen && !(*_screen && (*_screen)->IsActiveInTree()); }
    bool GoesAgain() const;                   // whether it is sent again by itself after this error
    void CountRetry();                        // counts one more sending after this error
    bool Tells(std::string_view path) const;  // whether the answer has the key at this path
    bool LacksPack() const { return !ShowsPack.empty() && !Tells(ShowsPack); }
    bool LacksNews() const;
    bool IsNonsense = false;  // what came is a page of a proxy, half a text, or lacks what was asked for

    // ---- callbacks ----
    Function CallbackSuccess{};
    void Succeed();            // calls CallbackSuccess
    Function CallbackError{};  // takes back what was refused; without it an error shows the "Game Error" box
    // Called after a lost answer: looks for the battle that may have begun, or for the message that may have
    // arrived.
    Function CallbackUnknown{};
    // No readable answer came, and the server has not said that the order will never be carried out.
    bool IsOutcomeUnknown() const;
    bool WasNeverDone() const;
    // Refused because another device of the player has changed something since this one loaded it.
    bool IsOutdated() const { return ErrorCode == "BEHIND"; }
    // The server's answer about an order that it will never carry out.
    static constexpr std::string_view NeverDone = "never";
    // The answer to the order was lost, so the server may have carried it out. The data that show this are
    // being loaded. Until they are read, the player must not be told that the order has failed.
    bool IsLostOrder() const { return IsOutcomeUnknown() && Rules().Loads != OrderRules::Anew::Nothing; }

    Function Callback{};                // set by VaneNetwork, called when the request has ended
    std::function<void()> Abandoned{};  // called in place of `Callback` if there will be no answer
    std::function<void()> Over{};       // called once and last, after every end of the request
    void End();
    static void CallbackNoAction(VanePackage&) {}

    // ---- the reply ----
    std::string ResponseString{};
    engine::Json ResponseJSON{};
    bool Active = false, Cancelled = false;
    bool Error = false;
    std::string ErrorCode{}, ErrorText{};
    bool DisplayToUserError = false;
    double TimeSent = 0;
    engine::Clock::Ticks SaidAt = 0;  // this device's time when the server wrote the reply
    float TotalTime = 0, ServerTime = 0;
    int32_t Retries = 0;    // how often the request was sent again, after failures of any kind
    std::string NetCode{};  // secret: gives access to the stored reply
    int32_t NetCodeRetries = 0;
    void AddError(std::string_view code) { _errors.emplace(code); }
    const std::set<std::string>& GetErrors() const { return _errors; }

    void CancelRequest();

    // ---- one request at a time for each key ----
    static bool SyncLock(const std::string& key);
    static bool IsSyncLocked(const std::string& key);
    bool TakeSyncLock();  // returns false while another request holds `SyncLockKey`
    void ClearSyncLock();

    // ---- undoing what was done ahead of the reply ----
    RollbackMoney RollbackGold{}, RollbackGems{}, RollbackWar{};
    std::function<void()> RollbackFunction{};
    void AddRollbackCard(int32_t cardId, int32_t number) { Owed(cardId).Copies += number; }
    void AddRollbackCardUpgrade(int32_t cardId, int32_t number) { Owed(cardId).Upgraded += number; }
    void DoRollback();  // gives back money and cards, except amounts that the server has sent anew since
    // The client shows what an order does before the server has answered. If data arrive that the server
    // wrote before it got this order, they undo the change: it is made once more.
    void RepeatAhead();

  private:
    struct OwedCard {
        int32_t Copies = 0, Upgraded = 0;
        uint32_t Edition = 0;
    };

    enum class Failure { Lost, Nonsense, Refused };

    explicit VanePackage(OrderKind kind) : _kind(kind) {}
    Failure WhyFailed() const;  // decides how often the request is sent again
    OwedCard& Owed(int32_t cardId);

    engine::OrderedMap<std::string, std::string> _queryValues{}, _queryPostValues{};
    engine::OrderedMap<int32_t, OwedCard> _rollbackCards{};
    std::set<std::string> _errors{};
    std::optional<engine::Ref<engine::Object>> _screen{};
    OrderKind _kind{};
    std::map<Failure, int> _retries{};
    bool _holdsLock = false;
};

// Escapes a value as the server does before it signs: lower-case escapes, "+" for a blank.
std::string EscapeQueryValue(std::string_view value);
