#pragma once

class GUIScreen;

// The screen of the battle on the board, or of its rewards, while the player looks at another screen; or
// none.
GUIScreen* ScreenOfBattle();
