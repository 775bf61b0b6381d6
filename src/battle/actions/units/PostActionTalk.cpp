/*
 * Shows a hero's words in a bubble that has its own time limit, and completes at once without
 * waiting for it.
 */
#include "battle/actions/units/PostActionTalk.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleBoard.h"
#include "battle/board/BattleStory.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/camera/BoardView.h"
#include "foundation/text/Util.h"

POST_ACTION("tlk", PostActionTalk);

void PostActionTalk::OnPerform(bool) {
    // "7|Halt!|E" gives hero 7, the text "Halt!" and the style "E"; "7|Halt!" gets the style "D".
    // A bar within the text would cut it off there. Without a text or a known hero, nothing is
    // shown.
    const auto parts = Util::Split(ActionData.View(), '|');  // the speaker, the text and its language
    const GameHero* hero = BattleBoard::Instance().GetHero(Util::ToInt(parts[0]));
    if (hero && parts.size() > 1) {
        engine::Object& speaker = hero->SpeechPosition();
        BattleStory::Instance().ShowBubble({.Speaker = speaker,
                                            .Text = std::string(parts[1]),
                                            .Style = std::string(parts.size() > 2 ? parts[2] : "D"),
                                            .Seconds = BattleStory::SecondsToRead(parts[1])});
        BoardView::Instance().ShowSpeaker(speaker);
    }
    ActionCompleted();
}
