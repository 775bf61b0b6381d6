#include "screens/flow/view/ShownLessons.h"

#include "engine/authored/Registry.h"
#include "screens/collection/PanelDeckManagerEdit.h"
#include "screens/flow/tutorials/TutorialController.h"

AUTHORED(ShownLessons, Component);

bool ShownLessons::WaitsInDeckEditor() const {
    const PanelDeckManagerEdit* editor = PanelDeckManagerEdit::Instance.Get();
    const auto waiting = editor ? TutorialController::GetTutorialsToActivateOnScreen(*editor) : std::nullopt;
    return waiting && !waiting->empty();
}
