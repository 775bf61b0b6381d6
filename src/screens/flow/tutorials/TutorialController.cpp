#include "screens/flow/tutorials/TutorialController.h"

#include "battle/board/BattleBoard.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/Part.h"
#include "engine/ui/Label.h"
#include "gui/follow/GUIFollowTarget.h"
#include "gui/screens/GUIScreen.h"
#include "net/reporting/ErrorReporter.h"
#include "state/battles/ServerGame.h"

#include <utility>

AUTHORED(TutorialController, Component, Index, UseOnScreen);

std::map<const GUIScreen*, TutorialController::Tutorials> TutorialController::_tutorialsByScreen;

std::optional<TutorialController::Tutorials> TutorialController::GetTutorialsToActivateOnScreen(
    const GUIScreen& screen) {
    const auto found = _tutorialsByScreen.find(&screen);
    if (found == _tutorialsByScreen.end()) return {};
    Tutorials leading = found->second;
    std::erase_if(leading, [](const TutorialController* one) { return !one->CanActivate(false); });
    return leading;
}

std::vector<engine::Object*> TutorialController::GetShownHints() {
    std::vector<engine::Object*> shown;
    for (const auto& [screen, tutorials] : _tutorialsByScreen)
        for (const TutorialController* tutorial : tutorials)
            for (const Part& hint : tutorial->_shownHints)
                if (hint && hint->IsActiveInTree()) shown.push_back(hint.Get());
    return shown;
}

void TutorialController::OnStarted() {
    if (UseOnScreen) {
        UseOnScreen->OnShowScreen.Add(this, &TutorialController::TryActivate);
        UseOnScreen->OnHideScreen.Add(this, &TutorialController::Deactivate);
        _tutorialsByScreen[UseOnScreen.Get()].push_back(this);
    }
    HideAll();
    Host().SetActive(false);
}

// Searches all screens, as UseOnScreen may have been destroyed before.
void TutorialController::OnDestroyed() {
    for (auto& [screen, tutorials] : _tutorialsByScreen) std::erase(tutorials, this);
    std::erase_if(_tutorialsByScreen, [](const auto& entry) { return entry.second.empty(); });
}

void TutorialController::TryActivate() {
    if (Host().IsActive() || !CanActivate(true)) return;
    Host().SetActive(true);
    DoActivate();
}

void TutorialController::Deactivate(bool) {
    if (Host().IsActive()) {
        engine::LogInfo("DEACTIVATE TUTORIAL: " + Host().Name());
        DoDeactivate();
    }
    Host().SetActive(false);
}

// ---- changing the state -----------------------------------------------------------------------------------

void TutorialController::OnFrame() {
    if (std::exchange(_showsAnew, false) || _currentState != _newState) {
        HideAll();
        engine::LogInfo("TUTORIAL NEW STATE: " + _newState.Name());
        _currentState = _newState;
        ShowState();
        LogProgress();
    }
}

void TutorialController::OnLateFrame() {
    if (std::exchange(_refreshThisFrame, false)) DoRefresh();
}

void TutorialController::LogProgress() {
    const std::string_view tutorial = ProgressName();
    if (tutorial.empty() || !(_currentState > _maxState)) return;
    _maxState = _currentState;
    const auto battle = BattleBoard::Instance().Game();
    ErrorReporter::SendLogAction(
        "game", std::string(tutorial),
        {{"gID", std::to_string(battle ? battle->GameID : 0)}, {"state", _currentState.Name()}});
}

// ---- hints ------------------------------------------------------------------------------------------------

void TutorialController::ShowHint(engine::Object& hint, const std::string& text) {
    if (!text.empty()) engine::Part<engine::Label>(hint).SetText(text);
    if (hint.Parent()) hint.Parent()->SetActive(true);
    hint.SetActive(true);
    _shownHints.emplace_back(hint);
}

void TutorialController::ShowHint(const Hint& hint, const Part& over, const std::string& text) {
    if (!over) return;
    const bool isWidget = over->Rect() != nullptr;
    hint->TargetRect = isWidget ? over : Part();
    hint->Target = isWidget ? Part() : over;
    ShowHint(hint->Host(), text);
}

void TutorialController::HideAll() {
    for (const Part& hint : std::exchange(_shownHints, {}))
        if (hint) hint->SetActive(false);
}
