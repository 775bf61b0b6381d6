#include "battle/actions/stage/ActionNarrateBlack.h"

#include "battle/actions/reading/ActionReader.h"
#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleStory.h"
#include "foundation/text/UtilString.h"

BATTLE_ACTION("nblack", ActionNarrateBlack);

void ActionNarrateBlack::DoReadJSON(const engine::Json& element) {
    _time = ReadSeconds(element["d"]);
    _text = UtilString::WithLineBreaks(element["txt"].View());
}

void ActionNarrateBlack::OnPerform(bool) { BattleStory::Instance().ShowBlack(_time, _text, Completion()); }

void ActionNarrateBlack::OnSkip(bool) { BattleStory::Instance().HideBlack(); }
