/*
 * Puts a letter into a message box and reports it as shown from either of the two callbacks that
 * the box receives.
 */
#include "screens/shared/Letter.h"

#include "gui/boxes/MessageBox.h"

using Quillvane::GameManager;

void ShowLetter(const GameManager::Message& letter) {
    // Captures a copy, as the caller's letter may be gone when the box calls back.
    const auto done = [letter] {
        if (GameManager::Instance) GameManager::Instance->Messages.MessageShownCorrectly(letter);
    };
    MessageBox::Instance->Show(
        letter.Title, letter.Text, true, done, done,
        {.Back = MessageBox::BackType::Parchment, .Type = letter.Type, .IsNotice = true});
}
