#pragma once
#include "state/hub/GameManager.h"

// What the server writes to the player, in a box. It counts as told once he has closed that.
void ShowLetter(const Quillvane::GameManager::Message& letter);
