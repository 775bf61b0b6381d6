#include "battle/actions/orders/ActionMove.h"

#include "battle/actions/orders/DeedMarks.h"
#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleBoard.h"
#include "battle/board/BattlePanel.h"
#include "battle/board/BattleStory.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/camera/BoardView.h"
#include "battle/scene/tiles/PathFinding.h"
#include "engine/core/Log.h"
#include "engine/core/Surely.h"
#include "foundation/records/DataString.h"
#include "net/session/VaneNetwork.h"

BATTLE_ACTION("mv", ActionMove);

namespace {

constexpr int32_t FarthestWay = 20;
constexpr float SecondsToStep = 0.2F;
constexpr float ToHurried = 2;  // times the camera's usual speed, when a tap has ended a walk

std::vector<int32_t> ReadDirections(std::string_view digits) {
    std::vector<int32_t> directions;
    for (const char digit : digits) {
        if (digit < '0' || digit > '8') engine::Fail("No way to walk: " + std::string(digits));
        directions.push_back(digit - '0');
    }
    return directions;
}

}  // namespace

ActionMove* ActionMove::Create(const GameHero& hero, const PathNode& destination) {
    auto& order = CreateAction<ActionMove>();
    order._heroID = hero.HeroID;
    order._rollbackPosition = hero.Pos();
    order._rollbackFacing = hero.Facing;
    order._moves = destination.Steps();
    for (const int32_t step : order._moves) order._movesString += std::to_string(step);
    order._endFacing = order._moves.back();
    order._cameraTracking = false;
    order.Parameters = {{"t", "mv"},
                        {"hid", std::to_string(hero.HeroID)},
                        {"sp", hero.Pos().ToString()},
                        {"ep", destination.Pos.ToString()},
                        {"moves", order._movesString}};
    return &order;
}

// ---- the server's answer ----------------------------------------------------------------------------------

void ActionMove::DoReadJSON(const engine::Json& element) {
    if (element.Has("ct")) _cameraTracking = element["ct"].View() == "1";
    if (element.Has("p")) _endPosConfirm = Coordinate(element["p"].View());
    if (!element.Has("a")) return;  // the player's own walk stays as it was ordered
    DataString way(element["a"].TextOr(""), '|');
    _heroID = way.NextInt();
    ReadWay(way.NextView());
    if (!way.AtEnd())
        _endFacing = way.NextInt();
    else if (!_moves.empty())
        _endFacing = _moves.back();
}

void ActionMove::ReadWay(std::string_view way) {
    if (way.find(',') != std::string_view::npos)
        _moveTo = Coordinate(way);
    else if (_movesString.empty())
        _moves = ReadDirections(way);
    else if (way != _movesString)
        engine::LogWarning("SERVER MOVES DIFFER FROM CLIENT MOVES");
}

bool ActionMove::OnActionRejected() {
    if (GameHero* hero = Hero()) hero->SkipMoveAndFace(_rollbackPosition, _rollbackFacing);
    return true;
}

// ---- the move ---------------------------------------------------------------------------------------------

GameHero* ActionMove::Hero() const { return BattleBoard::Instance().GetHero(_heroID); }

// Finds the way once, while the hero still stands at its start. If the way would not lead him to the tile
// that the server names as its end, it is dropped: he has walked it already.
void ActionMove::GenerateMoves(const GameHero& hero) {
    if (_endPos) return;
    if (_endPosConfirm && !(hero.Pos().AddMoves(_moves) == *_endPosConfirm)) _moves.clear();
    const LevelManager* board = LevelManager::Instance.Get();
    if (_moves.empty() && _moveTo && board && board->PathFinding)
        if (const auto paths = board->PathFinding->GetValidMoveNodes(hero, hero.Pos(), FarthestWay, true))
            if (const PathNodePointer node = paths->GetNode(*_moveTo)) _moves = node->Steps();
    _endPos = _moves.empty() ? _moveTo.value_or(hero.Pos()) : hero.Pos().AddMoves(_moves);
    if (_endFacing < 0 && !_moves.empty()) _endFacing = _moves.back();
}

void ActionMove::OnPerform(bool activeTurn) {
    const GameHero* hero = Hero();
    if (!hero || activeTurn || !_cameraTracking) return DoPerform(activeTurn);
    GenerateMoves(*hero);
    BoardView::Instance().GoToActor(*hero, {BattleBoard::Instance().TilePosition(*_endPos)},
                                    engine::Surely(*this, [this, activeTurn] { DoPerform(activeTurn); }));
}

void ActionMove::DoPerform(bool activeTurn) {
    if (State != PerformState::Performing) return;
    GameHero* hero = Hero();
    if (!hero) return Completed();
    GenerateMoves(*hero);
    // Skips the walk if the player would not see it.
    if (BattleStory::Instance().IsBlack() || !hero->Host().IsActiveInTree()) {
        PutThere(*hero);
        return Completed();
    }
    if (!activeTurn || TurnReplay) DeedMarks::Show(*hero);
    if (!activeTurn && _cameraTracking) BoardView::Instance().Follow(*hero, *_endPos);
    if (hero->UserID != VaneNetwork::GetUserID())
        BattlePanel::Instance().ModalEnable(WhilePerforming([this] { FastForward(); }), 0);
    Walk(*hero);
}

// Sets the hero's new tile and facing before he moves; his model turns when it has arrived.
void ActionMove::Walk(GameHero& hero) {
    _hasGone = true;
    const Callback arrived = [walker = engine::Ref(hero), turns = _endFacing >= 0,
                              completed = engine::Surely(*this, [this] { Completed(); })] {
        if (walker && turns) walker->DoFace(walker->Facing);
        completed();
    };
    if (_endFacing >= 0) hero.Facing = _endFacing;
    if (!_moves.empty())
        hero.DoMove(_moves, arrived);
    else if (_moveTo)
        hero.DoDirectMove(*_moveTo, arrived);
    else
        arrived();
}

void ActionMove::PutThere(GameHero& hero) {
    _hasGone = true;
    hero.SkipMoveAndFace(*_endPos, _endFacing < 0 ? hero.Facing : _endFacing);
}

void ActionMove::FastForward() {
    if (GameHero* hero = Hero()) {
        PutThere(*hero);
        BoardView::Instance().Leave(*hero);
        BoardView::Instance().ShowDeed({BoardView::Instance().PlaceOf(*hero)}, {}, ToHurried);
    }
    Completed();
}

void ActionMove::Completed() {
    if (State != PerformState::Performing) return;
    const Callback end = WhilePerforming([this] {
        GameHero* hero = Hero();
        if (hero && _endFacing >= 0) hero->DoFace(_endFacing);
        ActionCompleted();
    });
    WaitForServerData(end, SecondsToStep);
}

// ---- the end of the move ----------------------------------------------------------------------------------

void ActionMove::OnSkip(bool) {
    GameHero* hero = Hero();
    if (!hero) return;
    GenerateMoves(*hero);
    PutThere(*hero);
}

// If the action ends before the camera has reached the hero, as by a time limit, he starts to walk now.
void ActionMove::OnEnded() {
    DeedMarks::End();
    GameHero* hero = Hero();
    if (!hero) return;
    BoardView::Instance().Leave(*hero);
    if (_hasGone || !ValidFromServer) return;
    GenerateMoves(*hero);
    Walk(*hero);
}
