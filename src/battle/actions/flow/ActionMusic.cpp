#include "battle/actions/flow/ActionMusic.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattlePanel.h"
#include "battle/scene/LevelManager.h"

BATTLE_ACTION("mus", ActionMusic);

void ActionMusic::DoReadJSON(const engine::Json& element) {
    _musicName = element["lm"].TextOr("");
    _musicVolume = element["lmv"].Int();
}

void ActionMusic::ChangeMusic() {
    LevelManager::Instance->MusicName = _musicName;
    LevelManager::Instance->MusicVolume = _musicVolume;
    const auto music = BattlePanel::Instance().GetMusic();
    if (music && MusicManager::Instance) MusicManager::Instance->FadeAndPlay(*music, 1);
}

void ActionMusic::OnPerform(bool) {
    ChangeMusic();
    ActionCompleted();
}

void ActionMusic::OnSkip(bool) { ChangeMusic(); }
