#pragma once
#include "engine/core/Component.h"
#include "foundation/events/SubscribeHandler.h"
#include "net/messages/UserMsg.h"
#include "net/package/VanePackage.h"

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <set>

// The player's private messages, loaded a page at a time, and whom he ignores.
class MessageNetwork : public engine::Component {
  public:
    static engine::Ref<MessageNetwork> Instance;

    int32_t MessagesPerPage = 5;
    int32_t MessagesCount = 0, MessagesUnread = 0;  // as the server last told
    // The newest of all, as far as they are known: newest first, and without a gap.
    std::map<int32_t, std::shared_ptr<UserMsg>, std::greater<>> Messages{};
    SubscribeHandler<> SubscribeMessageCountUpdated{}, SubscribeMessagesLoaded{}, SubscribeMessageSent{};
    SubscribeHandler<> SubscribeIgnoredUpdated{}, SubscribeIgnoreLifted{};

    // "umsg" of a reply, and which page was asked for, if one was.
    void UpdateFromJSON(const engine::Json& section, int32_t page = 0);
    void UpdateMessagesFromJSON(const engine::Json& messages);  // new ones, over the chat's socket

    // False while another is on its way. Else one of the two is called, also when no answer will ever come.
    bool SendMessage(int32_t recipientID, const std::string& text, VanePackage::Function success,
                     VanePackage::Function fail);
    void LoadMessages(int32_t page);  // from 0; tells SubscribeMessagesLoaded
    RecordList<UserMsg> GetMessages(int32_t page) const;
    int32_t GetMaxPage() const;
    static bool IsLoadingMessages();
    void MarkMessagesAsRead(const RecordList<UserMsg>& messages);
    void ToggleIgnoreUser(int32_t user, std::function<void()> refused = {});  // it is as before then
    bool IsIgnoring(int32_t user) const { return _ignoreUsers.contains(user); }

    void OnCreated() override;

  private:
    using Letters = RecordList<UserMsg>;
    void TakePage(const Letters& letters, int32_t page);
    void TakeNew(const Letters& letters);
    void Update(const Letters& letters);
    void Ignore(int32_t user, bool ignore);
    void SendIgnored();
    PackagePointer MakePage(int32_t page, OrderKind kind) const;

    std::set<int32_t> _ignoreUsers{};
    // Each leaves when the one before has been answered, or a late one would undo a newer one.
    struct Ignoring {
        int32_t User = 0;
        bool Ignore = false, Before = false;  // as the player wants it, and as the server has it until then
        std::function<void()> Refused{};
    };
    std::deque<Ignoring> _ignoring{};  // the first is on its way
    int32_t _olderPage = -1;           // the one page that is not among the newest
    Letters _older{};
};
