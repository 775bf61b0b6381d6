#pragma once
#include "engine/core/Component.h"
#include "foundation/events/SubscribeHandler.h"
#include "net/messages/UserMsg.h"
#include "net/package/VanePackage.h"

#include <deque>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <set>

// The player's private messages, loaded a page at a time, and the players whom he ignores.
class MessageNetwork : public engine::Component {
  public:
    static engine::Ref<MessageNetwork> Instance;

    int32_t MessagesPerPage = 5;
    int32_t MessagesCount = 0, MessagesUnread = 0;  // from the server; new messages are added
    // The newest messages, newest first and without a gap.
    std::map<int32_t, std::shared_ptr<UserMsg>, std::greater<>> Messages{};
    SubscribeHandler<> SubscribeMessageCountUpdated{}, SubscribeMessagesLoaded{}, SubscribeMessageSent{};
    SubscribeHandler<> SubscribeIgnoredUpdated{}, SubscribeIgnoreLifted{};

    // The request that a reply answers.
    struct Asked {
        std::string Type{};  // "get", "send", "read" or "ignore"; empty if it was not about messages
        int32_t Page = 0;
        // In unscaled seconds. The answer may know nothing of letters that have come since.
        double Sent = std::numeric_limits<double>::infinity();
    };
    void UpdateFromJSON(const engine::Json& section) { UpdateFromJSON(section, Asked()); }
    void UpdateFromJSON(const engine::Json& section, const Asked& asked);  // reads "umsg" of a reply
    bool HasHeard() const { return _hasHeard; }                            // whether `MessagesCount` is known
    // Reads new messages that came over the chat's socket.
    void UpdateMessagesFromJSON(const engine::Json& messages);

    // Returns false while another message is on its way. Else `success` or `fail` is called, even if no
    // answer ever comes.
    bool SendMessage(int32_t recipientID, const std::string& text, VanePackage::Function success,
                     VanePackage::Function fail);
    void LoadMessages(int32_t page);  // from 0; SubscribeMessagesLoaded is raised once the page is there
    RecordList<UserMsg> GetMessages(int32_t page) const;
    int32_t GetMaxPage() const;
    static bool IsLoadingMessages();
    void MarkMessagesAsRead(const RecordList<UserMsg>& messages);
    // If the server refuses the change, it is undone here and `refused` is called, unless the player has
    // changed it again meanwhile.
    void ToggleIgnoreUser(int32_t user, std::function<void()> refused = {});
    bool IsIgnoring(int32_t user) const { return _ignoreUsers.contains(user); }

    void OnCreated() override;

  private:
    using Letters = RecordList<UserMsg>;
    void TakePage(const Letters& letters, int32_t page);
    void TakeNew(const Letters& letters);
    void Update(const Letters& letters);
    void CountNew(int32_t count);
    int32_t UnreadSince(double time = -1) const;  // how many unread letters have come later; -1: all
    void NoteRead(const std::function<bool(const UserMsg&)>& isRead);
    void HaveRead(const std::set<int32_t>& letters, bool isCounted);
    void Ignore(int32_t user, bool ignore);
    void SendIgnored();
    PackagePointer MakePage(int32_t page, OrderKind kind) const;

    std::set<int32_t> _ignoreUsers{};
    // A change of the ignored players. Each change is sent after the answer to the change before it: if the
    // requests arrived in another order, an old choice would replace a newer one.
    struct Ignoring {
        int32_t User = 0;
        bool Ignore = false, Before = false;  // the player's new choice, and the one before
        std::function<void()> Refused{};
    };
    std::deque<Ignoring> _ignoring{};  // changes in their order; the first one is being sent
    bool _hasHeard = false;
    int32_t _olderPage = -1;  // number of the page in `_older`, which does not follow on `Messages`; -1: none
    Letters _older{};
};
