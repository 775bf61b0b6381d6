/*
 * Shows a list of texts as buttons and reports the index and text of the chosen one. Show empties
 * the list and starts a routine that adds the entries after a short wait, then decides whether the
 * list can scroll. A tap beside the box or the back button closes it without calling the callback.
 */
#include "gui/boxes/MessageBoxListSelect.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/Part.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"

#include <fmt/format.h>

AUTHORED(MessageBoxListSelect, GUIElement, ListItemTemplate, Title, ListContent, ClickScreen);

engine::Ref<MessageBoxListSelect> MessageBoxListSelect::Instance;

void MessageBoxListSelect::Show(const std::string& title, const std::vector<std::string>& items,
                                DoneCallback done, const std::string& disabledOption) {
    std::string all;
    for (const std::string& item : items) all += (all.empty() ? "" : ",") + item;
    engine::LogInfo("Show List Box: " + all);
    Title->SetText(title);
    _doneCallback = std::move(done);
    for (engine::Object* entry : ListContent->Children()) engine::Destroy(*entry);
    FadeIn(true);
    // A routine from an earlier showing would otherwise add its entries to this list too.
    _filling.Stop();
    _filling = StartRoutine(Fill(items, disabledOption));
}

// Takes copies, because the routine goes on after Show has returned and references to the caller's
// data could dangle.
engine::Routine MessageBoxListSelect::Fill(std::vector<std::string> items, std::string disabledOption) {
    co_await engine::Seconds(0.2);
    for (size_t i = 0; i < items.size(); ++i)
        AddEntry(static_cast<int>(i), items[i], items[i] != disabledOption);
    co_await engine::NextFrame();
    // A list that fits into the view can't be scrolled.
    if (engine::ScrollView* view = engine::ScrollView::Around(*ListContent)) {
        const float height = view->ViewSize().y, content = ListContent->Rect()->Size().y;
        engine::LogInfo(fmt::format("SZ: {} < {}", height, content));
        // Read one frame after the entries were added. A view of 600 with content of 450 or
        // exactly 600 stays fixed; content of 601 can scroll.
        view->Vertical = height < content;
    }
}

void MessageBoxListSelect::AddEntry(int index, const std::string& item, bool enabled) {
    engine::Object& entry = engine::Copy(*ListItemTemplate, ListContent.Get());
    engine::Part<engine::Label>(entry).SetText(item);
    auto& button = engine::Part<engine::Button>(entry);
    button.Click.Add(this, [this, index, item] { Choose(index, item); });
    button.SetInteractable(enabled);
}

void MessageBoxListSelect::Choose(int index, const std::string& item) {
    engine::LogInfo("CLICK ON: " + std::to_string(index) + " : " + item);
    // Taken out before hiding, so a second tap during the closing finds no callback and can't
    // choose again.
    const DoneCallback done = std::exchange(_doneCallback, {});
    Hide();
    if (done) done(index, item);
}

void MessageBoxListSelect::OnHide() {
    // A box closed during the first wait would otherwise still be filled while hidden.
    _filling.Stop();
    HideAtOnce();
}
