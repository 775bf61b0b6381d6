/*
 * Shows the texts one by one, each following after a tap or 1.5 seconds, whichever is first. The
 * last text waits for a tap of its own, which completes the action. `_nextTextIndex` is the shared
 * state: it counts the texts shown so far and tells outdated timers and taps from current ones.
 */
#include "battle/actions/story/ActionNarrateText.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattlePanel.h"
#include "battle/board/BattleStory.h"
#include "engine/core/Surely.h"
#include "foundation/text/UtilString.h"

BATTLE_ACTION("nb", ActionNarrateText);

namespace {

constexpr double SecondsToNextText = 1.5;
constexpr double SecondsWithoutTaps = 0.3;  // a tap this early was meant for the text before

}  // namespace

void ActionNarrateText::DoReadJSON(const engine::Json& element) {
    for (const engine::Json& text : element["txt"].Elements())
        _texts.push_back(UtilString::WithLineBreaks(text.View()));
}

void ActionNarrateText::OnPerform(bool) {
    if (_texts.empty()) return ActionCompleted();
    // Hides the selected hero's panel: the text needs its place.
    BattlePanel::Instance().HideSelectPanel();
    ShowNextText(true);
}

void ActionNarrateText::ShowNextText(bool byTap) {
    BattleStory::Instance().ShowTextBox(_texts[_nextTextIndex++]);
    if (_nextTextIndex == _texts.size()) {
        // A tap has brought this text, or it is the first, so the next tap can count at once. If
        // the timer brought it, the empty callback below replaces the old one, and taps do nothing
        // for a moment.
        if (byTap) return WaitForLastTap();
        BattlePanel::Instance().ModalEnable({}, 0);
        return CallLater(SecondsWithoutTaps, &ActionNarrateText::WaitForLastTap);
    }
    // The tap and the timer compete, and the captured index lets only one win. After the first of
    // three texts both hold 1; a tap shows the second and raises the index to 2, so the first
    // timer finds 1 and does nothing.
    const auto showNext = [this, next = _nextTextIndex](bool tapped) {
        if (next == _nextTextIndex && State == PerformState::Performing) ShowNextText(tapped);
    };
    BattlePanel::Instance().ModalEnable(engine::Surely(*this, [showNext] { showNext(true); }), 0);
    CallLater(SecondsToNextText, [showNext] { showNext(false); });
}

void ActionNarrateText::WaitForLastTap() {
    if (State == PerformState::Performing) BattlePanel::Instance().ModalEnable(Completion(), 0);
}

void ActionNarrateText::OnEnded() { BattleStory::Instance().ClearTextBox(); }
