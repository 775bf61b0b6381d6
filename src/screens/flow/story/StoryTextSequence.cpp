#include "screens/flow/story/StoryTextSequence.h"

#include "battle/board/BattleStory.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/ui/Glance.h"
#include "engine/ui/Label.h"
#include "foundation/text/UtilString.h"
#include "gui/elements/UIFader.h"
#include "gui/screens/GUIRoot.h"
#include "screens/shared/StoryMarks.h"

#include <algorithm>
#include <utility>

AUTHORED(StoryTextSequence, GUIElement, Text, AllowSkipLast, LineDuration, FadeInDelay, FadeInTime,
         FadeOutTime, Skip);

void StoryTextSequence::DoAwake() {
    _fader = Text->Host().Get<UIFader>();
    _fader->SetOpacity(0);
}

void StoryTextSequence::Init(const std::vector<std::string>& lines) {
    _fader->SetOpacity(0);
    _lines.assign(lines.begin(), lines.end());
    _lineTimer = 0;
    _readyForNextLine = true;
}

void StoryTextSequence::Stop() {
    CallbackLineStarted = CallbackLastLineStarted = CallbackDone = nullptr;
    Init({});
    _readyForNextLine = _canSkip = false;
}

void StoryTextSequence::OnFrame() {
    // Waits while a box such as the chat is open: each line is shown only once.
    if (GUIRoot::Instance && GUIRoot::Instance->HasActiveModalScreens()) return;
    if (_lineTimer > 0) {
        _lineTimer -= engine::Clock::UnscaledDelta();
        if (_lineTimer <= 0) FadeOut(FadeOutTime);
    } else if (_readyForNextLine) {
        _readyForNextLine = false;
        StartNextLine();
    }
}

void StoryTextSequence::StartNextLine() {
    if (_lines.empty()) {
        if (const Callback done = std::exchange(CallbackDone, nullptr)) done();
        return;
    }
    const float seconds = std::max(LineDuration, BattleStory::SecondsToRead(_lines.front()));
    const std::string line = WithMarks(_lines.front(), "<b><i>", "</i></b>");
    _lines.pop_front();
    Text->SetText(UtilString::CapitalParagraphs(line, 25, 10));
    _fader->Fade(0, FadeInTime, 0, 1, true);
    _lineStart = engine::Clock::UnscaledTime();
    _lineTimer = FadeInDelay + seconds;
    _canSkip = AllowSkipLast || !_lines.empty();
    if (CallbackLineStarted) CallbackLineStarted();
    if (!_lines.empty()) return;
    if (const Callback last = std::exchange(CallbackLastLineStarted, nullptr)) last();
}

void StoryTextSequence::FadeOut(float seconds) {
    _fader->Fade(0, seconds, 0, true, [this] {
        _readyForNextLine = true;
        _canSkip = false;
    });
}

void StoryTextSequence::Skip() {
    if (!_canSkip || engine::Clock::UnscaledTime() - _lineStart < engine::Glance::Reaction) return;
    _canSkip = false;
    _lineTimer = 0;
    FadeOut(0.25F);
}
