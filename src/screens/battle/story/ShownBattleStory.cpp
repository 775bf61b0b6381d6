/*
 * Passes each story call on to the widget that shows it: speech bubbles, text boxes, the note, the
 * timer, the black screen or one of three question panels. It keeps no state of its own, as what
 * is showing belongs to the widgets. They are reached through their Instance refs, which must be
 * set before a call needs them. Callbacks are moved on to the widget.
 */
#include "screens/battle/story/ShownBattleStory.h"

#include "engine/authored/Registry.h"
#include "screens/battle/story/BlackScreen.h"
#include "screens/battle/story/BlockTimer.h"
#include "screens/battle/story/DialogueInitiateInterface.h"
#include "screens/battle/story/DialogueInterface.h"
#include "screens/battle/story/DialogueNextLevelInterface.h"
#include "screens/battle/story/ModalTextNote.h"
#include "screens/battle/story/SpeechBubbleManager.h"
#include "screens/battle/story/TextBoxAnchor.h"

#include <utility>

AUTHORED(ShownBattleStory, Component);

// ---- speech bubbles ---------------------------------------------------------------------------------------

void ShownBattleStory::ShowBubble(const Bubble& bubble) {
    // Without a speaker nothing happens, and older bubbles stay, since the manager's Show would be
    // what clears them. No callback is passed, so the end of the bubble's time is not reported.
    if (bubble.Speaker)
        SpeechBubbleManager::Instance->Show(*bubble.Speaker, bubble.Text, bubble.Style, bubble.Seconds);
}

void ShownBattleStory::ClearBubbles(bool force) { SpeechBubbleManager::Instance->Clear(force); }

bool ShownBattleStory::IsSpeaking(const engine::Object& speaker) const {
    return SpeechBubbleManager::Instance->IsSpeaking(speaker);
}

// ---- text boxes, notes and the timer ----------------------------------------------------------------------

void ShownBattleStory::ShowTextBox(const std::string& text) { TextBoxAnchor::Instance->AddTextBox(text); }

void ShownBattleStory::ClearTextBox() { TextBoxAnchor::Instance->Clear(); }

void ShownBattleStory::ShowNote(const Note& note, Callback closed) {
    // The note is a single shared widget, so style and alignment are set anew each time; otherwise
    // those of the last note would stay.
    ModalTextNote& shown = *ModalTextNote::Instance;
    shown.Style = note.Style;
    shown.Align = note.Align;
    shown.Show(note.Title, note.Pages, std::move(closed));
}

// The note's callback is dropped here, so `closed` runs only if the player ends the note himself.
void ShownBattleStory::HideNote() { ModalTextNote::Instance->Hide(); }

void ShownBattleStory::ShowTimer(const std::string& title, const std::string& text, float seconds) {
    BlockTimer::Instance->Show(title, text, seconds);
}

void ShownBattleStory::HideTimer() { BlockTimer::Instance->Hide(); }

// ---- the black screen -------------------------------------------------------------------------------------

void ShownBattleStory::ShowBlack(float seconds, const std::string& text, Callback done) {
    BlackScreen::Instance->Show(seconds, text, std::move(done));
}

void ShownBattleStory::ShowBlackInstant() { BlackScreen::Instance->ShowInstant(); }

void ShownBattleStory::HideBlack() { BlackScreen::Instance->Hide(); }

bool ShownBattleStory::IsBlack() const { return BlackScreen::Instance->Host().IsActive(); }

// ---- questions --------------------------------------------------------------------------------------------

void ShownBattleStory::ShowDialogue(const std::string& lastText, const engine::Json& options,
                                    int32_t forcedOption, Choice chosen) {
    DialogueInterface::Instance->Show(lastText, options, forcedOption, std::move(chosen));
}

void ShownBattleStory::ShowHeading(const std::string& heading) {
    // Goes to the same panel as ShowDialogue and must follow it, because showing a question
    // empties the heading.
    DialogueInterface::Instance->SetHeading(heading);
}

void ShownBattleStory::ShowDialogueInitiate(const engine::Json& options, Choice chosen) {
    DialogueInitiateInterface::Instance->Show(options, std::move(chosen));
}

void ShownBattleStory::ShowDialogueNextLevel(const engine::Json& options, Choice chosen) {
    DialogueNextLevelInterface::Instance->Show(options, std::move(chosen));
}

// Nothing here records which question is open, so all three panels are hidden. An open question
// then ends without an answer.
void ShownBattleStory::HideDialogue() {
    DialogueInterface::Instance->Hide();
    DialogueInitiateInterface::Instance->Hide();
    DialogueNextLevelInterface::Instance->Hide();
}
