#include "screens/flow/tutorials/TutorialControllerBattle.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "cards/hand/GUICardListDisplay.h"
#include "cards/hand/GUICardListPlayerHand.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/core/Screen.h"
#include "engine/scene/Camera.h"
#include "engine/ui/Canvas.h"
#include "gui/buttons/GUIButton.h"
#include "gui/screens/InGameMessage.h"
#include "gui/screens/PressCatcher.h"
#include "screens/battle/panel/PanelInGame.h"
#include "screens/flow/help/Tutorial.h"
#include "screens/flow/tutorials/TutorialCardInfo.h"

#include <algorithm>
#include <glm/geometric.hpp>

AUTHORED(TutorialControllerBattle, TutorialController);

namespace {

constexpr float NextTile = 3;  // world units; reaches diagonal neighbours, too

// False while a button or an open card covers the middle of the unit. True outside of the screen: the pointer
// then shows the way.
bool IsInReach(const GameHero& unit) {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return true;
    const glm::vec2 middle(camera->WorldToScreen(unit.Middle()));
    const engine::Object* hit = engine::Canvas::HitAny(middle);
    return !engine::Rect{{0, 0}, engine::Screen::Size()}.Contains(middle) || !hit || hit->Get<PressCatcher>();
}

}  // namespace

bool TutorialControllerBattle::CanActivate(bool) const {
    const auto battle = BattleBoard::Instance().Game();
    return battle && battle->HasTag(Index);
}

void TutorialControllerBattle::DoActivate() {
    PanelInGame& panel = *PanelInGame::Instance;
    panel.OnHeroSelectionChanged.Add(this, [this] { Refresh(); });
    panel.DisplayCard->DisplayShow.Add(this, [this] { ForceCardRefresh(); });
    panel.DisplayCard->DisplayHide.Add(this, [this] { Refresh(); });
    LevelManager& board = *LevelManager::Instance;
    board.PerformingActionsStart.Add(this, [this] { HideAndReset(); });
    board.PerformingActionsEnd.Add(this, [this] { Refresh(); });
    board.OnLeaveGame.Add(this, [this] { Close(); });
    HideAndReset();
}

void TutorialControllerBattle::DoDeactivate() {
    PanelInGame& panel = *PanelInGame::Instance;
    panel.OnHeroSelectionChanged.Remove(this);
    panel.DisplayCard->DisplayShow.Remove(this);
    panel.DisplayCard->DisplayHide.Remove(this);
    LevelManager& board = *LevelManager::Instance;
    board.PerformingActionsStart.Remove(this);
    board.PerformingActionsEnd.Remove(this);
    board.OnLeaveGame.Remove(this);
    HideAndReset();
}

void TutorialControllerBattle::OnLateFrame() {
    _choice = BoardChoice::OfBoard();
    // The hand makes room for the cards to discard, and hints would point at the old places.
    if (_choice.What == Step::Discards) return Reset();
    // Waits until the "Your Turn" message is gone.
    if (!LevelManager::Instance || !LevelManager::Instance->ReadyForPlay() ||
        PanelInGame::Instance->Message->Host().IsActive())
        return;
    TutorialController::OnLateFrame();
}

void TutorialControllerBattle::HideAll() {
    TutorialController::HideAll();
    if (TutorialCardInfo* signs = CardInfo()) signs->HideAllHints();
}

void TutorialControllerBattle::Reset() {
    _currentState = _newState = {};
    HideAll();
}

std::optional<std::string> TutorialControllerBattle::WordsFor(const GameHero& unit, Deed deed,
                                                              const Gestures& words) {
    const BoardChoice& choice = LevelManager::Instance->Choice;
    if (!words.Tap.empty() && choice.DeedOn(unit, false) == deed) return words.Tap;
    if (!words.Press.empty() && choice.DeedOn(unit, true) == deed)
        return "<smallcaps><b>Long Press</b></smallcaps>\n" + words.Press;
    return {};
}

void TutorialControllerBattle::AskAt(const Hint& pointer, GameHero& unit, Deed deed, const Gestures& words,
                                     engine::Object* at) {
    Ask(pointer, at ? *at : unit.SpeechPosition(), [unit = engine::Ref(unit), deed, words] {
        const bool isThere = unit && LevelManager::Instance && IsInReach(*unit);
        return isThere ? WordsFor(*unit, deed, words) : std::nullopt;
    });
}

// If the player looks at an enemy, the camera stays there, and the pointer shows the way to the hero.
void TutorialControllerBattle::AskToSelect(const Hint& pointer, GameHero& hero, const std::string& text) {
    const GameHero* seen = GameUnit::SelectedHero();
    if (!seen || !seen->IsEnemy()) ShowWithHero(hero.SpeechPosition());
    AskAt(pointer, hero, Deed::Select, {.Tap = text});
}

void TutorialControllerBattle::ShowWithHero(const engine::Object& onBoard) {
    LevelManager& board = *LevelManager::Instance;
    const auto place = [](const engine::Object& object) {
        const glm::vec3 at = object.Transform().Position();
        return glm::vec3(at.x, 0, at.z);
    };
    glm::vec3 shown = place(onBoard);
    for (const GameHero* hero : board.GetHeroes())
        if (const glm::vec3 at = place(hero->Host());
            hero->IsEnemy() && hero->Life() > 0 && glm::distance(at, place(onBoard)) < NextTile)
            shown = (place(onBoard) + at) / 2.F;
    std::vector<glm::vec3> points{shown};
    if (const GameHero* hero = FirstHero()) points.push_back(place(hero->Host()));
    board.View.Show(BoardView::Reason::Lesson, points);
}

engine::Routine TutorialControllerBattle::MoveCameraTo(engine::Ref<GameHero> hero, float seconds) {
    co_await engine::Seconds(seconds);
    if (hero)
        BoardView::Instance().MakeVisible(BoardView::Reason::Lesson,
                                          hero->SpeechPosition().Transform().Position());
}

// ---- reading the board ------------------------------------------------------------------------------------

GameHero* TutorialControllerBattle::FirstHero() {
    const LevelManager::Heroes heroes = LevelManager::Instance->PlayerHeroes();
    return heroes.empty() ? nullptr : heroes.front();
}

// Skips targets that have just fallen, as the hero still lists them.
bool TutorialControllerBattle::HasTarget(const GameHero& hero) {
    const auto stands = [](const auto& target) { return target && target->Life() > 0; };
    return hero.Life() > 0 && hero.CanAttack() &&
           (std::ranges::any_of(hero.TargetsMelee, stands) ||
            std::ranges::any_of(hero.TargetsMissile, stands));
}

bool TutorialControllerBattle::CanStrikeOrWalk(GameHero& hero) {
    if (HasTarget(hero)) return true;
    if (hero.Life() < 1 || !hero.CanMove()) return false;
    LevelManager& board = *LevelManager::Instance;
    if (!hero.Paths) board.ComputePathfinding(hero);
    return hero.Paths && std::ranges::any_of(hero.Paths->PathNodes, [&](const auto& way) {
               return !IsSprint(hero, way.second) && !board.TileManager->GameUnits().Get(way.first);
           });
}

bool TutorialControllerBattle::IsSprint(const GameHero& hero, const PathNodePointer& way) {
    constexpr int32_t CostOfTile = 10;
    return !way || way->Cost > hero.Move() * CostOfTile;
}

bool TutorialControllerBattle::HasCardToPlay(GameHero& hero) {
    std::string message;
    return std::ranges::any_of(PanelInGame::Instance->PlayerCardList->GetCards(), [&](GUICard* card) {
        return card->CanPlay(&hero, false, message) && GUICard::WhyInVain(*card->Card, hero).empty();
    });
}

bool TutorialControllerBattle::IsEndTurnReady() {
    const PanelInGame& panel = *PanelInGame::Instance;
    const auto& glows = panel.GlowEndTurn;
    // The button also glows while the cards of a new turn are dealt, but can't be pressed then.
    return !glows.empty() && glows.front()->IsActiveInTree() && panel.ButtonEndTurn->Interactable();
}

TutorialCardInfo* TutorialControllerBattle::CardInfo() {
    return Tutorial::Instance ? Tutorial::Instance->TutorialCardInfo.Get() : nullptr;
}
