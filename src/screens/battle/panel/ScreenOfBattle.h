#pragma once

class GUIScreen;

// The screen of the battle on the board, or of its rewards, even while the player looks at another screen.
// Null without a battle.
GUIScreen* ScreenOfBattle();
