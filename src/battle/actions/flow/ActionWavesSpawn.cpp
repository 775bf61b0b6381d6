#include "battle/actions/flow/ActionWavesSpawn.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattlePanel.h"

BATTLE_ACTION("wv", ActionWavesSpawn);

void ActionWavesSpawn::DoReadJSON(const engine::Json& element) {
    _waveNumber = element["wavenum"].Int();
    const std::string_view type = element["type"].View();
    _subtitle = type == "b" ? "- Boss -" : type == "v" ? "- Vanguard -" : "- Main Force -";
}

void ActionWavesSpawn::OnPerform(bool) {
    BattlePanel::Instance().ShowToast({.Kind = BattlePanel::ToastKind::Wave,
                                       .Title = fmt::format("Wave {}", _waveNumber),
                                       .Text = _subtitle,
                                       .Seconds = 1.5F,
                                       .Sound = 0,
                                       .ViewLeaves = true});
    ActionCompleted();
}
