// What has changed in the game, as the server tells it, newest first.
#include "engine/core/Object.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "engine/ui/Label.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "foundation/text/Util.h"
#include "gui/lists/AwaitedList.h"
#include "net/session/VaneNetwork.h"
#include "screens/flow/documents/ModalTextBox.h"

namespace {

constexpr int MostEntries = 20;

engine::Clock::Ticks DateOf(const engine::Json& entry) { return Util::FromEpoch(entry["date"].Long()); }

std::string Format(const engine::Json& log) {
    std::string text = "<b><size=+20>Quillvane Change Log</size></b>\n";
    int count = 0;
    for (const engine::Json& entry : log.Elements()) {
        // Counts before it compares: entry 20 is still written, entry 21 ends the loop. Entries
        // marked "ignore" are written and counted too.
        if (++count > MostEntries) break;
        text += "<indent=0%><b>" + Util::ShortDate(DateOf(entry)) + "</b>\n<size=-8>";
        for (const engine::Json& item : entry["items"].Elements())
            text += "<indent=1%>-<indent=4%>" + item.TextOr("") + "\n";
        text += "</size>";
    }
    return text;
}

}  // namespace

// The order matters: Show goes through Open, which clears the flag and tells Awaited that the wait
// is over. Only after that can the flag be set and the new wait begin.
void ModalTextBox::Show_ChangeLog() {
    Show();
    _awaitsChangeLog = true;
    CheckChangeLog();
    Awaited->Await([this] { CheckChangeLog(); });
}

// With the flag cleared, replies to the later regular checks update the notifiers but leave the
// open text alone.
void ModalTextBox::ShowChangeLog(const engine::Json& log) {
    _awaitsChangeLog = false;
    Awaited->Came();
    Text->SetText(Format(log));
    // The member serves RefreshNotifiers during this run, the stored date is read by DoAwake in
    // the next.
    _changeLogLastView = engine::Clock::UtcNow();
    VQPlayerPrefs::SetDate("clLastView", DateTime::UtcNow());
    engine::DevicePreferences().Save();
}

// ---- requesting the change log ----------------------------------------------------------------------------

void ModalTextBox::OnFrame() {
    _staticFileCheckTimer += engine::Clock::UnscaledDelta();
    if (_staticFileCheckTimer <= StaticFileCheckInterval) return;
    _staticFileCheckTimer = 0;
    CheckChangeLog();
}

void ModalTextBox::CheckChangeLog() {
    if (!VaneNetwork::Instance) return;
    const PackagePointer package = VanePackage::Make("changelog", OrderKind::Question);
    package->IsDataPackage = true;
    package->SyncLockKey = package->Page;
    package->CallbackSuccess = [self = engine::Ref(*this)](VanePackage& reply) {
        // The reply may arrive after the box is gone, hence the check of self. A reply that is not
        // an array is dropped, and a waiting box goes on waiting.
        if (self && reply.ResponseJSON.IsArray()) self->ChangeLogReceived(reply.ResponseJSON);
    };
    package->CallbackError = VanePackage::CallbackNoAction;
    VaneNetwork::Instance->SessionSend(package);
}

// The log is newest first, so the first entry without "ignore" has the date that counts. With days
// 10 (ignored), 8 and 5 the result is 8, and a player who last looked on day 9 gets no marker. If
// no entry counts, the earlier date stays.
void ModalTextBox::ChangeLogReceived(const engine::Json& log) {
    for (const engine::Json& entry : log.Elements()) {
        if (entry.Has("ignore")) continue;
        _changeLogLastPrioUpdate = DateOf(entry);
        break;
    }
    // Must come before RefreshNotifiers: it moves the date of the last view to now, so that the
    // markers go out in the same call.
    if (_awaitsChangeLog) ShowChangeLog(log);
    RefreshNotifiers();
}

void ModalTextBox::RefreshNotifiers() {
    for (const auto& notifier : {ChangeLogNotifyMainMenu, ChangeLogNotifyOptions})
        if (notifier) notifier->SetActive(_changeLogLastView < _changeLogLastPrioUpdate);
}
