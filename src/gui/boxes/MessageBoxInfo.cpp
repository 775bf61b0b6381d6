/*
 * Fills a box with a title and a text, fades it in and runs the callback when the player answers.
 */
#include "gui/boxes/MessageBoxInfo.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/ui/Label.h"

AUTHORED(MessageBoxInfo, GUIElement, Title, Text, ClickOK);

engine::Ref<MessageBoxInfo> MessageBoxInfo::Instance;

void MessageBoxInfo::Show(const std::string& title, const std::string& text, std::function<void()> done) {
    Title->SetText(title);
    Text->SetText(text);
    _doneCallback = std::move(done);
    FadeIn();
}

void MessageBoxInfo::ClickOK() {
    if (IsLeaving()) return;
    engine::LogInfo("INFOBOX CLICK OK");
    FadeOut();
    // Emptied before the call, so a callback that shows this box again keeps its new one.
    if (const auto done = std::exchange(_doneCallback, {})) done();
}
