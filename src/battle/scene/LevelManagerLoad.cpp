#include "battle/scene/LevelManager.h"

// Builds the board from the server's reply, a little in each frame.

void LevelManager::Init(const engine::Json& reply) {
    Host().SetActive(true);
    ++_load;
    _loading.Stop();
    Clear();
    _loading = engine::StartRoutineFor(*this, DoInit(reply));
}

engine::Routine LevelManager::DoInit(engine::Json) { co_return; }

void LevelManager::SetCameraBounds() {}

void LevelManager::InitDone() {}
