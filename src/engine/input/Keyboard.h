#pragma once
#include "engine/core/RectTransform.h"

#include <string>

// The device's keyboard and clipboard. A desktop computer always has them; a phone shows its keyboard while a
// text is typed, and moves the picture up so far that it does not cover the place of the text.
namespace engine::Keyboard {

void Show(bool show);
void SetPlace(const Rect& pixels);  // where the next letter goes: lists of characters open beside it
const Rect& Place();

// Sets the text that is still being composed, such as the sound of a Chinese word whose characters are not
// chosen yet.
void Compose(const std::string& text);
const std::string& Composed();
void EndComposing();  // for a text field that has taken the letters as they stand

std::string Clipboard();
void SetClipboard(const std::string& text);

}  // namespace engine::Keyboard
