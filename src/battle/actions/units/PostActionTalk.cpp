#include "battle/actions/units/PostActionTalk.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleBoard.h"
#include "battle/board/BattleStory.h"
#include "battle/figures/units/GameHero.h"
#include "engine/data/Unicode.h"
#include "foundation/text/Util.h"

POST_ACTION("tlk", PostActionTalk);

void PostActionTalk::OnPerform(bool) {
    const auto parts = Util::Split(ActionData.View(), '|');  // who, what, and in which language
    const GameHero* hero = BattleBoard::Instance().GetHero(Util::ToInt(parts[0]));
    if (hero && parts.size() > 1)
        BattleStory::Instance().ShowBubble(
            {.Speaker = hero->SpeechPosition(),
             .Text = std::string(parts[1]),
             .Style = std::string(parts.size() > 2 ? parts[2] : "D"),
             .Seconds = static_cast<float>(engine::TextLength(parts[1])) / 20 + 1});
    ActionCompleted();
}
