#include "screens/flow/tutorials/TutorialController.h"

#include "battle/board/BattleBoard.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/Part.h"
#include "engine/ui/Label.h"
#include "gui/buttons/GUIButton.h"
#include "gui/follow/GUIFollowTarget.h"
#include "gui/screens/GUIScreen.h"
#include "net/reporting/ErrorReporter.h"
#include "screens/flow/tutorials/TutorialHint.h"
#include "state/battles/ServerGame.h"

#include <algorithm>
#include <utility>

AUTHORED(TutorialController, Component, Index, UseOnScreen);

std::map<const GUIScreen*, TutorialController::Tutorials> TutorialController::_tutorialsByScreen;
std::vector<TutorialController::Part> TutorialController::_putAway;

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
    _putAway.clear();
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
    for (const Request& request : _requests) Renew(request);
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
    if (std::ranges::find(_putAway, Part(hint)) != _putAway.end()) return;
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
    if (auto* sign = hint->Host().Get<TutorialHint>()) sign->AsksForTap = sign->OffersChoice = false;
    ShowHint(hint->Host(), text);
}

void TutorialController::PutAway(engine::Object& note) {
    note.SetActive(false);
    _putAway.emplace_back(note);
}

void TutorialController::HideAll() {
    _requests.clear();
    for (const Part& hint : std::exchange(_shownHints, {}))
        if (hint) hint->SetActive(false);
}

// ---- pointers ---------------------------------------------------------------------------------------------

void TutorialController::Ask(const Hint& pointer, const Part& over, Words words) {
    if (!over) return;
    Withdraw(pointer);
    ShowHint(pointer, over);
    if (auto* sign = pointer->Host().Get<TutorialHint>()) sign->AsksForTap = true;
    _requests.push_back({pointer, std::move(words)});
    Renew(_requests.back());
}

void TutorialController::Renew(const Request& request) const {
    const std::optional<std::string> words = GivesWay() ? std::nullopt : request.Says();
    if (words && !words->empty()) engine::Part<engine::Label>(request.Pointer->Host()).SetText(*words);
    request.Pointer->Host().SetActive(words.has_value());
}

bool TutorialController::GivesWay() const {
    const auto found = _tutorialsByScreen.find(UseOnScreen.Get());
    if (found == _tutorialsByScreen.end()) return false;
    const auto asks = [](const Request& request) { return request.Pointer->Host().IsActive(); };
    for (const TutorialController* other : found->second) {
        if (other == this) return false;
        if (std::ranges::any_of(other->_requests, asks)) return true;
    }
    return false;
}

void TutorialController::Withdraw(const Hint& pointer) {
    std::erase_if(_requests, [&](const Request& request) { return request.Pointer == pointer; });
    std::erase(_shownHints, Part(pointer->Host()));
    pointer->Host().SetActive(false);
}

void TutorialController::AskForButton(const Hint& pointer, const Part& over, const std::string& text) {
    Ask(pointer, over,
        [over, text] { return over && TakesTaps(*over) ? std::optional(text) : std::nullopt; });
}

void TutorialController::OfferChoice(const Hint& pointer) {
    if (auto* sign = pointer->Host().Get<TutorialHint>()) sign->OffersChoice = true;
}

bool TutorialController::TakesTaps(const engine::Object& widget) {
    const auto* card = widget.GetAbove<GUICard>();
    const engine::Control* button = card ? card->Button.Get() : widget.GetAbove<engine::Control>();
    return button && button->IsOn() && button->IsInteractable() && button->Host().IsActiveInTree();
}
