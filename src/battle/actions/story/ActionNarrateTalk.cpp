/*
 * Shows a speech bubble at the speaker's place, turns the view to it and waits for a tap or the
 * space key. `_allowSkip` is true from the moment the bubble shows until the end, and it guards
 * both the key and the cleaning up.
 */
#include "battle/actions/story/ActionNarrateTalk.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattlePanel.h"
#include "battle/board/BattleStory.h"
#include "battle/scene/camera/BoardView.h"
#include "engine/input/Input.h"
#include "foundation/text/UtilString.h"
#include "state/upward/GameView.h"

BATTLE_ACTION("nt", ActionNarrateTalk);

void ActionNarrateTalk::DoReadJSON(const engine::Json& element) {
    _speaker.Read(element);
    _text = UtilString::WithLineBreaks(element["txt"].View());
    _lang = element["lan"].TextOr("");
}

void ActionNarrateTalk::OnPerform(bool) {
    engine::Object* speaker = _speaker.Find();
    // A speaker without a place on the board gets no bubble. `_allowSkip` is still false then, so
    // `OnEnded` leaves bubbles and panel alone.
    if (!speaker) return ActionCompleted();
    _speaker.Introduce();
    BattleStory::Instance().ShowBubble({.Speaker = *speaker, .Text = _text, .Style = _lang});
    BoardView::Instance().ShowSpeaker(*speaker);
    _allowSkip = true;
    BattlePanel::Instance().ModalEnable(Completion(), 0);
}

void ActionNarrateTalk::OnFrame() {
    const bool isTyping = GameView::Instance().IsChatOpen();
    // While the chat is open, a space belongs to the message being typed.
    if (_allowSkip && !isTyping && engine::Input::WentDown(engine::Key::Space)) ActionCompleted();
}

void ActionNarrateTalk::OnSkip(bool) {
    BattleStory::Instance().ClearBubbles(true);
    BattlePanel::Instance().HideSelectPanel();
}

void ActionNarrateTalk::OnEnded() {
    // Reads and clears the flag in one step, so the cleaning up happens once for a shown bubble
    // and the space key no longer counts.
    if (!std::exchange(_allowSkip, false)) return;
    BattleStory::Instance().ClearBubbles(true);
    // The speaker's panel stays for another talk, and while the next action is unknown.
    if (NextAction && !dynamic_cast<ActionNarrateTalk*>(NextAction.Get()))
        BattlePanel::Instance().HideSelectPanel();
}
