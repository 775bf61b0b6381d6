#pragma once

class LevelManager;

// Draws for developers how far the board, its obstacles and the view reach, for one frame.
void ShowExtents(const LevelManager& board);
