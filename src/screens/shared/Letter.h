#pragma once
#include "state/hub/GameManager.h"

// Shows a letter of the server in a box. It counts as read once the player has closed the box.
void ShowLetter(const Quillvane::GameManager::Message& letter);
