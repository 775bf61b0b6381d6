/*
 * Finds the first deck tutorial that has a task for the given deck, and returns that task or None.
 */
#include "screens/flow/view/ShownLessons.h"

#include "engine/authored/Registry.h"
#include "screens/collection/PanelDeckManagerEdit.h"
#include "screens/flow/tutorials/TutorialControllerDeck.h"

AUTHORED(ShownLessons, Component);

Lessons::Task ShownLessons::WaitsInDeckEditor(const ServerDeck& deck) const {
    const PanelDeckManagerEdit* editor = PanelDeckManagerEdit::Instance.Get();
    const auto waiting = editor ? TutorialController::GetTutorialsToActivateOnScreen(*editor) : std::nullopt;
    // With nullopt, or without an editor, all tutorials are searched. An empty list is different:
    // it leaves nothing to search and gives None.
    for (const TutorialController* one : waiting.value_or(TutorialController::Tutorials()))
        if (const auto* lesson = dynamic_cast<const TutorialControllerDeck*>(one))
            if (const Task task = lesson->FindTask(deck); task != Task::None) return task;
    return Task::None;
}
