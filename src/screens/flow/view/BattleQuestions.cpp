#include "screens/flow/view/BattleQuestions.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "engine/app/Driver.h"
#include "engine/app/Finger.h"
#include "gui/screens/GUIRoot.h"
#include "gui/screens/GUIScreen.h"
#include "screens/flow/tutorials/TutorialController.h"
#include "screens/flow/tutorials/TutorialHint.h"
#include "state/cards/ServerCard.h"

#include <fmt/format.h>

#include <algorithm>
#include <climits>
#include <cstdlib>

namespace {

// A line that changes as the battle goes on: if it stays the same, a test script knows that the battle hangs.
std::string BattleLine() {
    const GUIScreen* screen = GUIScreen::CurrentActiveScreen();
    const auto* box =
        GUIRoot::Instance ? dynamic_cast<GUIElement*>(GUIRoot::Instance->ModalScreen()) : nullptr;
    const LevelManager* board = LevelManager::Instance.Get();
    const auto battle = BattleBoard::Instance().Game();
    return fmt::format("{} {} {} {} {}", screen ? screen->Host().Name() : "-", box ? box->Host().Name() : "-",
                       battle ? battle->GameID : 0, battle ? battle->Turn : 0,
                       board ? board->Queue.ActionsDone() : 0);
}

// Names a unit that the selected hero can attack. If there is none: the tile in his reach whose distance to
// the nearest enemy is closest to his range. While a card for an ally is being played: the hero himself.
std::string Aim() {
    const GameHero* hero = LevelManager::Instance ? GameUnit::SelectedHero() : nullptr;
    if (!hero || !hero->IsAlly()) return "-";
    const auto card = BattleBoard::Instance().CardBeingPlayed();
    if (card && (card->Target == ServerCard::TargetType::Ally || card->Target == ServerCard::TargetType::Any))
        return hero->Host().Name();
    for (const auto* targets : {&hero->TargetsMissile, &hero->TargetsMelee})
        for (const auto& target : *targets)
            if (target && target->CanBeTarget()) return target->Host().Name();
    const int reach = std::max(1, hero->Range());  // an archer keeps his range as distance
    const auto way = [&](const Coordinate& from) {
        int shortest = INT_MAX;
        for (const GameHero* other : LevelManager::Instance->GetHeroes())
            if (other->IsEnemy() && other->CanBeTarget())
                shortest = std::min(shortest, (other->Pos() - from).sqrMagnitude());
        return std::abs(shortest - reach * reach);
    };
    Coordinate best = hero->Pos();
    const auto isShown = [](const Coordinate& pos) {
        const OverlayTile* tile = LevelManager::Instance->TileManager->GetTile(pos);
        return tile && tile->IsVisible;
    };
    if (hero->Paths && hero->CanMove())
        for (const auto& [tile, node] : hero->Paths->PathNodes)
            if (node && isShown(tile) && way(tile) < way(best)) best = tile;
    return best == hero->Pos() ? "-" : "Tile " + best.ToString();
}

std::string Board() { return LevelManager::Instance ? LevelManager::Instance->DescribeState().Readable : ""; }

// The hints on the screen and where they point, as "NAME X Y; ...".
std::string Hints() {
    std::string list;
    for (const engine::Object* hint : TutorialController::GetShownHints())
        if (const auto* sign = hint->Get<TutorialHint>()) {
            const glm::vec2 point = sign->PlaceToTap();
            list +=
                fmt::format("{}{} {:.0f} {:.0f}", list.empty() ? "" : "; ", hint->Name(), point.x, point.y);
        }
    return list;
}

}  // namespace

void BattleQuestions::Answer() {
    engine::Driver::Tell("battle", BattleLine);
    engine::Driver::Tell("board", Board);
    engine::Driver::Tell("aim", Aim);
    engine::Driver::Tell("hints", Hints);
}
