/*
 * Shows a unit's words over it, for a time or until hidden, and then destroys its own object. Show
 * breaks the text into lines, sets the timer and starts Appear; DoUpdate counts down and calls
 * back at the end.
 */
#include "screens/battle/story/SpeechBubble.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/data/Pattern.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Label.h"
#include "foundation/text/UtilString.h"
#include "screens/shared/StoryMarks.h"

#include <utility>

AUTHORED(SpeechBubble, BaseBubble, Text, MaxLineLength, FirstSplitMinSize, LastSplitMinSize, MarkSmallWords);

void SpeechBubble::Show(engine::Object& target, const std::string& text, float seconds,
                        Callback timerCallback) {
    Host().SetActive(true);
    Follow(&target);
    Text->SetText(InLines(text));
    _timer = seconds;
    _timerCallback = std::move(timerCallback);
    UpdatePosition();
    StartRoutine(Appear());
}

std::string SpeechBubble::InLines(const std::string& text) const {
    static const engine::Pattern AtBreak("\n +");  // blanks after a line break would indent the line
    // With a MaxLineLength of 30, a text of 60 characters keeps lines of 30, while one of 61 gets
    // lines of 45.
    const bool isLong = static_cast<int>(engine::TextLength(text)) > 2 * MaxLineLength;
    const int length = isLong ? MaxLineLength * 3 / 2 : MaxLineLength;
    std::string lines = UtilString::BreakText(text, length, FirstSplitMinSize, LastSplitMinSize, false);
    // The marks become tags only after the breaking, so the tags don't count towards the line
    // length.
    lines = WithMarks(AtBreak.Replace(lines, "\n"), "<b><i>", "</i></b>");
    return MarkSmallWords ? UtilString::MarkSmallWords(lines) : lines;
}

// Keeps the bubble invisible for two frames, until it has the size of its text.
engine::Routine SpeechBubble::Appear() {
    const engine::Ref<engine::CanvasGroup> group = Host().GetBelow<engine::CanvasGroup>();
    if (group) group->SetAlpha(0);
    co_await engine::NextFrame();
    co_await engine::NextFrame();
    if (group) group->SetAlpha(1);
}

void SpeechBubble::DoUpdate() {
    // A bubble shown with 0 seconds stops here and never runs out.
    if (_timer <= 0) return;
    _timer -= engine::Clock::Delta();
    if (_timer > 0) return;
    const Callback ended = std::exchange(_timerCallback, nullptr);
    Hide(true);
    if (ended) ended();
}

void SpeechBubble::Hide(bool force) {
    // Without `force` this removes bubbles that have no time limit. It does not call back;
    // DoUpdate does that.
    if (!force && _timer > 0) return;
    _timer = 0;
    engine::Destroy(Host());
}
