/*
 * Offers the log's channels as buttons and shows the newest lines of the chosen one. ClickShow
 * builds the buttons afresh at each opening, and their clicks lead to ClickCat, which remembers
 * the channel for the next opening. Changes that need a question go through ShowConfirm, which
 * stores an action until OK runs it or Cancel drops it.
 */
#include "devtools/panel/DebugPanel.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "foundation/device/PanelDB.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "foundation/text/Util.h"
#include "gui/buttons/GUIButton.h"

#include <algorithm>

AUTHORED(DebugPanel, Component, ButtonShowDB, Content, ButtonsContent, PanelConfirm, PanelExtraButtons,
         ButtonSimple, TextContent, PanelConfirmText, ButtonLoginFailText, ButtonProvLgText, TextScroller,
         ClickShow, ClickClose, ClickConfOK, ClickConfCancel, ClickAsClear, ClickReSy, ClickLoF, ClickPrS,
         ClickCleLogIn, ClickDis, ClickExtents, ClickRate0, ClickRate1);

namespace {

// All lines of a long channel would take seconds to lay out.
constexpr size_t ShownLines = 500;

}  // namespace

engine::Ref<DebugPanel> DebugPanel::Instance;

void DebugPanel::OnCreated() {
    Instance = this;
    Content->SetActive(false);
    TextContent->SetText("");
    ClearButtons();
    // Added before RefreshLogging is called, so that a notice from that call is not missed.
    PanelDB::LoggingRefreshed().Add(this, &DebugPanel::RefreshState);
    PanelDB::RefreshLogging();
    Refresh();
}

void DebugPanel::RefreshState() {
    if (ButtonShowDB) ButtonShowDB->SetActive(PanelDB::IsLogging());
    PanelExtraButtons->SetActive(VQPlayerPrefs::GetInt("y86_IRTo") == 1);
}

void DebugPanel::Refresh() {
    // Any value but 1 shows as "0", which agrees with the test in Toggle.
    const auto state = [](const char* key) { return VQPlayerPrefs::GetInt(key) == 1 ? "1" : "0"; };
    ButtonLoginFailText->SetText(std::string("Login\nFail:\n") + state("gpSfal"));
    ButtonProvLgText->SetText(std::string("Prov\nLogin:\n") + state("android_pServiceUse"));
}

void DebugPanel::ClearButtons() {
    for (engine::Object* button : ButtonsContent->Children()) engine::Destroy(*button);
}

void DebugPanel::ClickShow() {
    ClearButtons();
    Content->SetActive(true);
    PanelConfirm->SetActive(false);
    for (const std::string& cat : PanelDB::Channels()) {
        engine::Object& object = engine::Copy(*ButtonSimple, ButtonsContent.Get());
        object.SetName(cat);
        auto& button = *object.Get<GUIButton>();
        button.SetLabel(cat);
        // Captures a copy of the name, because the click comes long after this loop.
        button.Click.Add(this, [this, cat] { ClickCat(cat); });
    }
    // Passes the member to a method that assigns it to itself, which does a string no harm.
    if (!_currentCat.empty()) ClickCat(_currentCat);
    Refresh();
}

void DebugPanel::ClickCat(const std::string& cat) {
    _currentCat = cat;
    const std::vector<std::string>& lines = PanelDB::Lines(cat);
    // The two indents cancel out for the start of a log line, 2% - 2% = 0, while its continuation
    // stands 2% in.
    std::string text = "<nobr><indent=2%><line-indent=-2%>";
    // Of 1200 lines it starts at 700, of 30 at 0. Without std::min the unsigned difference would
    // wrap round for a short channel.
    for (size_t i = lines.size() - std::min(lines.size(), ShownLines); i < lines.size(); ++i)
        text += Util::Foreign(lines[i]) + "\n";
    TextContent->SetText(text);
    engine::Layout::NowAll();  // else the text would not scroll to its newest line
    TextScroller->SetVertical(0);
}

void DebugPanel::ClickClose() { Content->SetActive(false); }

// ---- asking before a change that can't be undone ----------------------------------------------------------

void DebugPanel::ShowConfirm(const std::string& text, std::function<void()> callback) {
    // One question can wait at a time: a new one replaces the text and the action of the one
    // before.
    PanelConfirmText->SetText(text);
    PanelConfirm->SetActive(true);
    _currentConfirmAction = std::move(callback);
}

void DebugPanel::ClickConfOK() {
    PanelConfirm->SetActive(false);
    // The member is emptied before the action runs, so an action may itself call ShowConfirm
    // without losing the new question. If no action is stored, nothing happens.
    if (const auto action = std::exchange(_currentConfirmAction, nullptr)) action();
}

void DebugPanel::ClickConfCancel() {
    PanelConfirm->SetActive(false);
    // Releases whatever the action has captured, and a later OK finds nothing to run.
    _currentConfirmAction = nullptr;
}
