#pragma once
#include "engine/core/RectTransform.h"

#include <string>

// The device's keyboard and clipboard. A desktop computer always has a keyboard. A phone shows one while a
// text is typed, and moves the picture up until the place of the text is visible.
namespace engine::Keyboard {

void Show(bool show);
// Sets the place of the next letter. Beside this place, the system shows characters to choose from.
void SetPlace(const Rect& pixels);
const Rect& Place();

// Sets the text that is still being composed, such as the sound of a Chinese word whose characters the player
// has not chosen yet.
void Compose(const std::string& text);
const std::string& Composed();
// Ends the composing without a choice by the player. The text field inserts the composed text unchanged.
void EndComposing();

std::string Clipboard();
void SetClipboard(const std::string& text);

}  // namespace engine::Keyboard
