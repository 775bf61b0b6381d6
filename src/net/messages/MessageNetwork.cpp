#include "net/messages/MessageNetwork.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "net/session/VaneNetwork.h"

#include <algorithm>

AUTHORED(MessageNetwork, Component, MessagesPerPage);

namespace {

constexpr int32_t FirstPlayer = 1000;  // lower ids are the server's own
constexpr const char* LoadLock = "getMessages";
constexpr const char* SendLock = "sendUserMessage";

PackagePointer MakeRequest(const char* type) {
    PackagePointer package = VanePackage::Make("play");
    package->AddValue("a", "messages");
    package->AddValue("type", type);
    return package;
}

}  // namespace

void UserMsg::UpdateFromJSON(const engine::Json& node, const JSONOptions&) {
    MessageID = node["ID"].Int();
    FromUserID = node["fID"].Int();
    ToUserID = node["tID"].Int();
    Username = node["un"].TextOr("");
    Text = node["txt"].TextOr("");
    Time = node["d"].Int();
    RealTime = VaneNetwork::Instance ? VaneNetwork::Instance->GetServerDateTime(Time) : 0;
    Read = node["r"].Int() == 1;
    CanReply = (FromUserID >= FirstPlayer && FromUserID != VaneNetwork::GetUserID()) || node.Has("aR");
}

engine::Ref<MessageNetwork> MessageNetwork::Instance;

void MessageNetwork::OnCreated() { engine::BecomeInstance(*this); }

// ---- what the server tells --------------------------------------------------------------------------------

void MessageNetwork::UpdateFromJSON(const engine::Json& section) {
    const std::string_view action = section["action"].View();
    if (action == "send") SubscribeMessageSent.Raise();
    int32_t growth = 0;
    if (const engine::Json counts = section["c"]) {
        growth = counts[0].Int() - MessagesCount;
        MessagesCount = counts[0].Int();
        MessagesUnread = counts[1].Int();
        SubscribeMessageCountUpdated.Raise();
    }
    const engine::Json messages = section["m"];
    if (messages) {
        JSONSerializable::UpdateFromJSON(Messages, messages);
        MessagesCount = std::max(MessagesCount, static_cast<int32_t>(Messages.size()));
        if (action != "read") SubscribeMessagesLoaded.Raise();
    }
    if (const engine::Json ignored = section["i"]) {
        _ignoreUsers.clear();
        for (const engine::Json& user : ignored.Elements()) _ignoreUsers.insert(user.Int());
    }
    // More have come than are listed, perhaps while the client slept: the pages are asked for anew.
    if (_wasPaused && static_cast<int32_t>(messages.Size()) < growth) {
        engine::LogInfo("Unknown new messages ... clearing...");
        Messages.Clear();
    }
}

void MessageNetwork::UpdateMessagesFromJSON(const engine::Json& messages) {
    JSONSerializable::UpdateFromJSON(Messages, messages);
    const auto count = static_cast<int32_t>(messages.Size());
    MessagesCount += count;
    MessagesUnread += count;
    if (count >= 1) SubscribeMessageCountUpdated.Raise();
}

// ---- requests ---------------------------------------------------------------------------------------------

bool MessageNetwork::SendMessage(int32_t recipientID, const std::string& text, VanePackage::Function success,
                                 VanePackage::Function fail) {
    if (VanePackage::IsSyncLocked(SendLock)) return false;
    const PackagePointer package = MakeRequest("send");
    package->AddValue("ruid", recipientID);
    package->AddValue("txt", text);
    package->SyncLockKey = SendLock;
    package->IgnoreAutoResync = true;
    package->CallbackSuccess = std::move(success);
    package->CallbackError = std::move(fail);
    VaneNetwork::Instance->SessionSend(package);
    return true;
}

bool MessageNetwork::IsLoadingMessages() { return VanePackage::IsSyncLocked(LoadLock); }

void MessageNetwork::LoadMessages(int32_t page) {
    if (page * MessagesPerPage >= MessagesCount) return;
    if (static_cast<int32_t>(Messages.size()) >= MessagesPerPage * (page + 1))
        return SubscribeMessagesLoaded.Raise();
    if (IsLoadingMessages()) return;
    const PackagePointer package = MakeRequest("get");
    package->AddValue("p", page);
    package->AddValue("pp", MessagesPerPage);
    package->SyncLockKey = LoadLock;
    VaneNetwork::Instance->SessionSend(package);
}

RecordList<UserMsg> MessageNetwork::GetMessages(int32_t page) const {
    RecordList<UserMsg> all;
    for (const auto& [id, message] : Messages) all.push_back(message);
    std::ranges::sort(all, std::greater(), [](const auto& message) { return message->MessageID; });
    const auto size = static_cast<int32_t>(all.size());
    const int32_t first = std::clamp(page * MessagesPerPage, 0, size);
    return {all.begin() + first, all.begin() + std::min(first + MessagesPerPage, size)};
}

int32_t MessageNetwork::GetMaxPage() const {
    return MessagesPerPage > 0 ? (MessagesCount - 1) / MessagesPerPage : 0;
}

void MessageNetwork::MarkMessagesAsRead(const RecordList<UserMsg>& messages) {
    std::string ids;
    for (const auto& message : messages)
        if (!message->Read && message->ToUserID == VaneNetwork::GetUserID())
            ids += (ids.empty() ? "" : ",") + std::to_string(message->MessageID);
    const std::string lock = "userMessageRead" + ids;
    if (ids.empty() || VanePackage::IsSyncLocked(lock)) return;
    engine::LogInfo("READ: " + ids);
    const PackagePointer package = MakeRequest("read");
    package->AddValue("mids", ids);
    package->SyncLockKey = lock;
    VaneNetwork::Instance->SessionSend(package);
}

void MessageNetwork::ToggleIgnoreUser(int32_t user) {
    const bool ignore = !IsIgnoring(user);
    const PackagePointer package = MakeRequest("ignore");
    package->AddValue("iuid", user);
    package->AddValue("ignore", ignore);
    VaneNetwork::Instance->SessionSend(package);
    if (ignore)
        _ignoreUsers.insert(user);
    else
        _ignoreUsers.erase(user);
}
