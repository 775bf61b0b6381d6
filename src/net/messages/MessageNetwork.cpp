/*
 * Keeps the player's private messages and ignored players in step with the server. Requests built
 * by MakeRequest go out through VaneNetwork, and the "umsg" part of a reply comes back through
 * UpdateFromJSON, which corrects the counts, merges the letters and raises the events; GetMessages
 * then hands out pages. Messages must stay one run from the newest letter down without a gap,
 * because a page is found by its position in it, so a page that doesn't join on waits in _older.
 * Changes of ignored players show at once but are sent one by one from a queue.
 */
#include "net/messages/MessageNetwork.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/core/Untold.h"
#include "foundation/text/Util.h"
#include "net/session/VaneNetwork.h"

#include <algorithm>

AUTHORED(MessageNetwork, Component, MessagesPerPage);

namespace {

constexpr int32_t FirstPlayer = 1000;  // lower ids are the server's own
// TakeNew cuts Messages to this size, and TakePage keeps a page apart if adding it could pass this
// size, since it would be cut off again at once.
constexpr size_t KeptLetters = 200;
constexpr int64_t ClockTolerance = 2;  // seconds
constexpr const char* LoadLock = "getMessages";
constexpr const char* SendLock = "sendUserMessage";

bool IsToPlayer(const UserMsg& letter) { return letter.ToUserID == VaneNetwork::GetUserID(); }

PackagePointer MakeRequest(const char* type, OrderKind kind) {
    PackagePointer package = VanePackage::Make("play", kind);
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
    // A letter from the server or from the player himself can be answered only if the node has
    // "aR", whatever its value.
    CanReply = (FromUserID >= FirstPlayer && FromUserID != VaneNetwork::GetUserID()) || node.Has("aR");
}

engine::Ref<MessageNetwork> MessageNetwork::Instance;

void MessageNetwork::OnCreated() {
    if (!engine::BecomeInstance(*this)) return;
    // A change leaves the queue only when its request is over, so a queue that isn't empty means
    // that the server may not know the player's choice yet.
    engine::Untold::WaitFor(*this, [this] { return !_ignoring.empty(); });
}

// ---- what the server tells --------------------------------------------------------------------------------

void MessageNetwork::UpdateFromJSON(const engine::Json& section, const Asked& asked) {
    // The reply's own action goes before the type of the request. If both are empty, the letters
    // are treated as new ones.
    const std::string action(section["action"].TextOr(asked.Type));
    if (action == "send") SubscribeMessageSent.Raise();
    int32_t growth = 0;
    // The counts come before the letters of the same reply are merged. Those letters have a Came
    // later than asked.Sent, so UnreadSince would take them for letters that the server hadn't
    // counted.
    const engine::Json counts = section["c"];
    if (counts) {
        growth = counts[0].Int() - MessagesCount;
        MessagesCount = counts[0].Int();
        // The server's number may miss letters that came after the request was sent. If it says 0
        // and two unread letters have come since, 2 stays. Without a known request, Sent is
        // infinite and the server's number stands.
        MessagesUnread = std::max(counts[1].Int(), UnreadSince(asked.Sent));
        _hasHeard = true;
        if (counts[1].Int() == 0)
            NoteRead([&](const UserMsg& letter) { return IsToPlayer(letter) && letter.Came <= asked.Sent; });
        SubscribeMessageCountUpdated.Raise();
    }
    // Taken before the merge, since afterwards the first entry may be one of the letters that are
    // to be counted as new.
    const int32_t newest = Messages.empty() ? 0 : Messages.begin()->first;
    int32_t came = 0;  // counts only messages newer than the known ones
    if (const engine::Json messages = section["m"]) {
        const Letters letters = JSONSerializable::ListFromJSON<UserMsg>(messages);
        came = static_cast<int32_t>(
            std::ranges::count_if(letters, [&](const auto& letter) { return letter->MessageID > newest; }));
        // An answer to "read" only refreshes known letters. Adding unknown ones here could leave a
        // gap in Messages.
        if (action == "read")
            Update(letters);
        else if (action == "get")
            TakePage(letters, asked.Page);
        else
            TakeNew(letters);
        // With letter 40 as the newest known, a list of 42, 41 and 40 adds 2 to the total. If
        // nothing was known, or a page was asked for, nothing is added, because such letters may
        // be old ones.
        if (!counts && action != "read") CountNew(newest > 0 && action != "get" ? came : 0);
        MessagesCount = std::max(MessagesCount, static_cast<int32_t>(Messages.size()));
        _hasHeard = true;
        if (action != "read") SubscribeMessagesLoaded.Raise();
    }
    if (const engine::Json ignored = section["i"]) {
        _ignoreUsers.clear();
        for (const engine::Json& user : ignored.Elements()) _ignoreUsers.insert(user.Int());
        // Keeps changes that the server may not know yet.
        for (const Ignoring& own : _ignoring) Ignore(own.User, own.Ignore);
        SubscribeIgnoredUpdated.Raise();
    }
    // More messages have come than this reply lists: drops the known ones, so that their pages are loaded
    // anew.
    if (newest > 0 && came < growth) {
        // If the total rises from 12 to 20 but only 5 listed letters are newer, 3 are missing in
        // between and later pages would begin at the wrong letter. The letters just merged are
        // dropped too, while the total stays.
        engine::LogInfo("Unknown new messages ... clearing...");
        Messages.clear();
    }
}

// Each entry raises both the total and the unread number, without a look at the known IDs, so the
// list must hold only letters that haven't been counted.
void MessageNetwork::UpdateMessagesFromJSON(const engine::Json& messages) {
    TakeNew(JSONSerializable::ListFromJSON<UserMsg>(messages));
    const auto count = static_cast<int32_t>(messages.Size());
    MessagesCount += count;
    MessagesUnread += count;
    if (count >= 1) SubscribeMessageCountUpdated.Raise();
}

// Called if the server has sent messages without their total number: adds `count` to the total, and raises
// the number of unread messages if more are known.
void MessageNetwork::CountNew(int32_t count) {
    MessagesCount += count;
    // The unread number can only rise here: Messages may hold just a part of all letters, so a
    // smaller count in it proves nothing.
    const int32_t before = std::exchange(MessagesUnread, std::max(MessagesUnread, UnreadSince()));
    if (count > 0 || MessagesUnread > before) SubscribeMessageCountUpdated.Raise();
}

int32_t MessageNetwork::UnreadSince(double time) const {
    return static_cast<int32_t>(std::ranges::count_if(Messages, [time](const auto& known) {
        const UserMsg& letter = *known.second;
        return !letter.Read && IsToPlayer(letter) && letter.Came > time;
    }));
}

// Letters are only ever turned to read here, never back. Both stores are searched, as a letter on
// a page kept apart is not in Messages.
void MessageNetwork::NoteRead(const std::function<bool(const UserMsg&)>& isRead) {
    for (const auto& [id, letter] : Messages) letter->Read = letter->Read || isRead(*letter);
    for (const auto& letter : _older) letter->Read = letter->Read || isRead(*letter);
}

// The server has marked these messages as read, even if its reply doesn't show it.
void MessageNetwork::HaveRead(const std::set<int32_t>& letters, bool isCounted) {
    NoteRead([&](const UserMsg& letter) { return letters.contains(letter.MessageID); });
    // A reply with counts of its own sets MessagesUnread in UpdateFromJSON; subtracting here as
    // well would take the same letters off twice.
    if (isCounted) return;
    MessagesUnread = std::max(MessagesUnread - static_cast<int32_t>(letters.size()), 0);
    SubscribeMessageCountUpdated.Raise();
}

// A page that follows the newest messages is added to them; any other is kept apart until the next page
// comes.
void MessageNetwork::TakePage(const Letters& letters, int32_t page) {
    const auto first = static_cast<size_t>(page * MessagesPerPage);
    // With 10 letters known and 5 a page, page 2 begins at 10 and joins on, while page 4 begins at
    // 20 and would leave a gap.
    const bool follows = first <= Messages.size() && first + letters.size() <= KeptLetters;
    if (follows) TakeNew(letters);
    _olderPage = follows ? -1 : page;
    _older = follows ? Letters() : letters;
}

// A letter with a known ID replaces the old object. As the highest ID comes first, cutting at the
// end drops the oldest letters and leaves no gap.
void MessageNetwork::TakeNew(const Letters& letters) {
    for (const auto& letter : letters) Messages[letter->MessageID] = letter;
    while (Messages.size() > KeptLetters) Messages.erase(std::prev(Messages.end()));
}

// Writes into the existing objects instead of replacing them, so lists that GetMessages has handed
// out show the change too.
void MessageNetwork::Update(const Letters& letters) {
    for (const auto& letter : letters) {
        if (const auto known = Messages.find(letter->MessageID); known != Messages.end())
            *known->second = *letter;
        for (const auto& older : _older)
            if (older->MessageID == letter->MessageID) *older = *letter;
    }
}

// ---- requests ---------------------------------------------------------------------------------------------

bool MessageNetwork::SendMessage(int32_t recipientID, const std::string& text, VanePackage::Function success,
                                 VanePackage::Function fail) {
    if (VanePackage::IsSyncLocked(SendLock)) return false;
    const PackagePointer package = MakeRequest("send", OrderKind::Words);
    package->AddValue("ruid", recipientID);
    package->AddValue("txt", text);
    package->SyncLockKey = SendLock;
    // Shared by all the callbacks below, so that Over can tell whether one of them has already
    // run.
    const auto answered = std::make_shared<bool>(false);
    const auto tell = [answered](const VanePackage::Function& whom) {
        // The flag is set even if the caller gave no function for this outcome.
        return [answered, whom](VanePackage& reply) {
            *answered = true;
            if (whom) whom(reply);
        };
    };
    package->CallbackSuccess = tell(success);
    package->CallbackError = tell(fail);
    // After a lost answer the newest messages show whether this one has arrived.
    package->CallbackUnknown = [self = engine::Ref(*this), answered, success, fail, recipientID, text,
                                since = Util::ToEpoch(VaneNetwork::ServerNow())](VanePackage& lost) {
        *answered = true;
        if (!self) return;
        // Holds the send lock while the newest page is fetched, so SendMessage refuses another
        // letter until the fate of this one is settled.
        lost.TakeSyncLock();
        const PackagePointer newest = self->MakePage(0, OrderKind::Needed);
        // Both outcomes run the same check. An error reply without letters finds no match and so
        // ends in `fail`.
        newest->CallbackSuccess =
            newest->CallbackError = [=, order = lost.shared_from_this()](VanePackage& reply) {
                const auto letters = JSONSerializable::ListFromJSON<UserMsg>(reply.ResponseJSON["umsg"]["m"]);
                const bool isWritten = std::ranges::any_of(letters, [&](const auto& letter) {
                    // An equal text sent earlier must not pass for this one, so the time counts
                    // too: for a letter sent at second 1000, times from 998 on are accepted.
                    return letter->FromUserID == VaneNetwork::GetUserID() &&
                           letter->ToUserID == recipientID && letter->Text == text &&
                           letter->Time >= since - ClockTolerance;
                });
                // Freed before the caller is told, so that his function can send a message again
                // right away.
                order->ClearSyncLock();
                if (const VanePackage::Function& told = isWritten ? success : fail) told(*order);
            };
        VaneNetwork::Instance->SessionSend(newest);
    };
    package->Over = [answered, fail, letter = package.get()] {
        // Reached without an answer when the request was cancelled, for example, since
        // CancelRequest drops the other callbacks but not this one. The pointer is a plain one
        // because a shared one would make the package hold itself.
        if (!*answered && fail) fail(*letter);
    };
    VaneNetwork::Instance->SessionSend(package);
    return true;
}

bool MessageNetwork::IsLoadingMessages() { return VanePackage::IsSyncLocked(LoadLock); }

void MessageNetwork::LoadMessages(int32_t page) {
    // With 12 messages and 5 a page, page 3 would begin at 15, so nothing is asked and no event is
    // raised. Before the first word from the server the total means nothing and is not used.
    if (_hasHeard && page * MessagesPerPage >= MessagesCount) return;
    // Only a full page is served from memory. With 12 letters held, page 2 would need 15, so it is
    // asked for again.
    if (static_cast<int32_t>(Messages.size()) >= MessagesPerPage * (page + 1)) {
        // Otherwise GetMessages could still return the copy kept apart for this page.
        _olderPage = -1;
        return SubscribeMessagesLoaded.Raise();
    }
    if (IsLoadingMessages()) return;
    const PackagePointer package = MakePage(page, OrderKind::Question);
    package->SyncLockKey = LoadLock;
    package->CallbackSuccess = [self = engine::Ref(*this)](VanePackage&) {
        // A server may send nothing if there are no messages.
        if (self && !std::exchange(self->_hasHeard, true)) self->SubscribeMessagesLoaded.Raise();
    };
    package->CallbackError = VanePackage::CallbackNoAction;
    VaneNetwork::Instance->SessionSend(package);
}

PackagePointer MessageNetwork::MakePage(int32_t page, OrderKind kind) const {
    PackagePointer package = MakeRequest("get", kind);
    package->AddValue("p", page);
    package->AddValue("pp", MessagesPerPage);
    return package;
}

RecordList<UserMsg> MessageNetwork::GetMessages(int32_t page) const {
    if (page == _olderPage) return _older;
    RecordList<UserMsg> letters;
    const int32_t first = std::max(page, 0) * MessagesPerPage;
    // Stepping past the end of the map is undefined, so a page beyond the known letters returns
    // empty here.
    if (first >= static_cast<int32_t>(Messages.size())) return letters;
    for (auto letter = std::next(Messages.begin(), first);
         letter != Messages.end() && static_cast<int32_t>(letters.size()) < MessagesPerPage; ++letter)
        letters.push_back(letter->second);
    return letters;
}

int32_t MessageNetwork::GetMaxPage() const {
    // Pages count from 0: 10 messages give 9 / 5 = 1 and 11 give 10 / 5 = 2. With none, -1 / 5 is
    // cut to 0.
    return MessagesPerPage > 0 ? (MessagesCount - 1) / MessagesPerPage : 0;
}

void MessageNetwork::MarkMessagesAsRead(const RecordList<UserMsg>& messages) {
    std::string ids;
    std::set<int32_t> letters;
    for (const auto& message : messages) {
        // Letters written by the player stay out: their read mark belongs to the recipient.
        if (message->Read || !IsToPlayer(*message)) continue;
        ids += (ids.empty() ? "" : ",") + std::to_string(message->MessageID);
        letters.insert(message->MessageID);
    }
    // The IDs are part of the key, so the same selection isn't sent twice at once, while another
    // one may go out meanwhile.
    const std::string lock = "userMessageRead" + ids;
    if (ids.empty() || VanePackage::IsSyncLocked(lock)) return;
    engine::LogInfo("READ: " + ids);
    const PackagePointer package = MakeRequest("read", OrderKind::Setting);
    package->AddValue("mids", ids);
    package->SyncLockKey = lock;
    package->CallbackSuccess = [self = engine::Ref(*this), letters](VanePackage& reply) {
        // Letters are marked only after success. After a failure they stay unread, and a later
        // call asks for them again.
        if (self) self->HaveRead(letters, reply.ResponseJSON["umsg"].Has("c"));
    };
    VaneNetwork::Instance->SessionSend(package);
}

void MessageNetwork::ToggleIgnoreUser(int32_t user, std::function<void()> refused) {
    const bool ignore = !IsIgnoring(user);
    Ignore(user, ignore);
    _ignoring.push_back({user, ignore, !ignore, std::move(refused)});
    // If other changes are waiting, the end of the request under way sends the next one.
    if (_ignoring.size() == 1) SendIgnored();
}

void MessageNetwork::SendIgnored() {
    if (!VaneNetwork::Instance) return;
    const PackagePointer package = MakeRequest("ignore", OrderKind::Setting);
    package->AddValue("iuid", _ignoring.front().User);
    package->AddValue("ignore", _ignoring.front().Ignore);
    package->Over = [self = engine::Ref(*this), order = package.get()] {
        if (!self) return;
        const Ignoring done = std::move(self->_ignoring.front());
        self->_ignoring.pop_front();
        // What the server holds now: the new choice, or after an error the one before.
        const bool stands = order->Error ? done.Before : done.Ignore;
        const auto next = std::ranges::find(self->_ignoring, done.User, &Ignoring::User);
        const bool isLast = next == self->_ignoring.end();
        // A player is ignored and then released, and the first request is refused. The second
        // change gets Before = false instead of true, so if it is refused as well, he ends as not
        // ignored, as on the server.
        if (!isLast) next->Before = stands;
        if (!order->Error && !done.Ignore) self->SubscribeIgnoreLifted.Raise();
        // With a later change of the same player waiting, the list already shows his newer choice
        // and must not be turned back.
        if (order->Error && isLast) {
            self->Ignore(done.User, stands);
            if (done.Refused) done.Refused();
        }
        if (!self->_ignoring.empty()) self->SendIgnored();
    };
    VaneNetwork::Instance->SessionSend(package);
}

void MessageNetwork::Ignore(int32_t user, bool ignore) {
    if (ignore)
        _ignoreUsers.insert(user);
    else
        _ignoreUsers.erase(user);
}
