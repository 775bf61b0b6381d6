#include "battle/actions/stage/ActionNarrateBlockTimer.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattlePanel.h"
#include "battle/board/BattleStory.h"
#include "foundation/text/UtilString.h"

BATTLE_ACTION("nblt", ActionNarrateBlockTimer);

namespace {

constexpr float SecondsToRead = 15;

}  // namespace

void ActionNarrateBlockTimer::DoReadJSON(const engine::Json& element) {
    _title = UtilString::WithLineBreaks(element["title"].View());
    _text = UtilString::WithLineBreaks(element["txt"].View());
    _lockTimer = Timer(element["time"].Float());
}

void ActionNarrateBlockTimer::OnPerform(bool) {
    BattleStory::Instance().ShowTimer(_title, _text, std::max(_lockTimer.Remaining(), 0.0F));
    BattlePanel::Instance().ModalEnable(Completion(), SecondsToRead);
}

void ActionNarrateBlockTimer::OnEnded() { BattleStory::Instance().HideTimer(); }
