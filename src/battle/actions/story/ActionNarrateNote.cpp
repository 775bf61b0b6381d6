/*
 * Turns the title, layout and pages from the JSON into a note, shows it, and hides it again when
 * the action ends.
 */
#include "battle/actions/story/ActionNarrateNote.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattlePanel.h"
#include "foundation/text/Util.h"
#include "foundation/text/UtilString.h"

BATTLE_ACTION("nn", ActionNarrateNote);

void ActionNarrateNote::DoReadJSON(const engine::Json& element) {
    _note = {.Title = Util::ToRichText(element["ttl"].View(), "30"),
             .Style = element["opt"]["style"].TextOr(""),
             .Align = element["opt"]["align"].TextOr("")};
    for (const engine::Json& page : element["txt"].Elements())
        _note.Pages.push_back(UtilString::WithLineBreaks(page.View()));
}

void ActionNarrateNote::OnPerform(bool) {
    // The modal gets an empty callback and the note gets the completion, so it is the note that
    // finishes the action.
    BattlePanel::Instance().ModalEnable({}, 0);
    BattleStory::Instance().ShowNote(_note, Completion());
}

void ActionNarrateNote::OnEnded() { BattleStory::Instance().HideNote(); }
