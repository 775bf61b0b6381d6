// What has changed in the game, as the server tells it, newest first.
#include "engine/core/Object.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "engine/ui/Label.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "foundation/text/Util.h"
#include "net/session/VaneNetwork.h"
#include "screens/flow/documents/ModalTextBox.h"

namespace {

constexpr int MostEntries = 20;

engine::Clock::Ticks DateOf(const engine::Json& entry) { return Util::FromEpoch(entry["date"].Long()); }

std::string Format(const engine::Json& log) {
    std::string text = "<b><size=+20>Quillvane Change Log</size></b>\n";
    int count = 0;
    for (const engine::Json& entry : log.Elements()) {
        if (++count > MostEntries) break;
        text += "<indent=0%><b>" + Util::ShortDate(DateOf(entry)) + "</b>\n<size=-8>";
        for (const engine::Json& item : entry["items"].Elements())
            text += "<indent=1%>-<indent=4%>" + item.TextOr("") + "\n";
        text += "</size>";
    }
    return text;
}

}  // namespace

void ModalTextBox::Show_ChangeLog() {
    Show();
    _awaitsChangeLog = true;
    LoadStaticFile("changelog", &ModalTextBox::ShowChangeLog);
}

void ModalTextBox::ShowChangeLog(const engine::Json& log) {
    if (!_awaitsChangeLog) return;
    _awaitsChangeLog = false;
    Text->SetText(Format(log));
    _changeLogLastView = engine::Clock::UtcNow();
    VQPlayerPrefs::SetDate("clLastView", DateTime::UtcNow());
    engine::DevicePreferences().Save();
    RefreshNotifiers();
}

// The game goes on without it: other requests wait behind this one, so it does not try for ever.
void ModalTextBox::LoadStaticFile(const std::string& page, void (ModalTextBox::*read)(const engine::Json&)) {
    if (!VaneNetwork::Instance) return;
    const PackagePointer package = VanePackage::Make(page, OrderKind::Question);
    package->IsDataPackage = true;
    package->CallbackSuccess = [self = engine::Ref(*this), read](VanePackage& reply) {
        if (self) (*self.*read)(reply.ResponseJSON);
    };
    package->CallbackError = VanePackage::CallbackNoAction;
    VaneNetwork::Instance->SessionSend(package);
}

// ---- news -------------------------------------------------------------------------------------------------

void ModalTextBox::OnFrame() {
    _staticFileCheckTimer += engine::Clock::UnscaledDelta();
    if (_staticFileCheckTimer <= StaticFileCheckInterval) return;
    _staticFileCheckTimer = 0;
    CheckChangeLog();
}

void ModalTextBox::CheckChangeLog() { LoadStaticFile("changelog", &ModalTextBox::ChangeLogChecked); }

void ModalTextBox::ChangeLogChecked(const engine::Json& log) {
    for (const engine::Json& entry : log.Elements()) {
        if (entry.Has("ignore")) continue;
        _changeLogLastPrioUpdate = DateOf(entry);
        RefreshNotifiers();
        return;
    }
}

void ModalTextBox::RefreshNotifiers() {
    for (const auto& notifier : {ChangeLogNotifyMainMenu, ChangeLogNotifyOptions})
        if (notifier) notifier->SetActive(_changeLogLastView < _changeLogLastPrioUpdate);
}
