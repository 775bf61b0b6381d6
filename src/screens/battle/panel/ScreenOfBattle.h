#pragma once

class GUIScreen;

// Where the battle on the board goes on, or its rewards, for a player who looks at another screen; or none.
GUIScreen* ScreenOfBattle();
