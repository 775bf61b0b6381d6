#pragma once
#include <functional>

class GUIScreen;

// Goes on when the pictures of cards are there, or can't be had. The gallery starts without them.
void WhenContentIsLoaded(GUIScreen& screen, std::function<void()> goOn);
