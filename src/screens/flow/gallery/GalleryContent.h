#pragma once
#include <functional>

class GUIScreen;

// Calls `goOn` once the content is loaded, or has failed to load. The gallery starts without it.
void WhenContentIsLoaded(GUIScreen& screen, std::function<void()> goOn);
