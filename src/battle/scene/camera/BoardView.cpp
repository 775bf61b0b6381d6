#include "battle/scene/camera/BoardView.h"

#include "battle/board/BattlePanel.h"
#include "battle/board/TileDirections.h"
#include "battle/figures/units/GameHero.h"
#include "battle/figures/units/TileIcon.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/camera/LevelCamera.h"
#include "engine/core/Screen.h"
#include "foundation/scene/UtilScene.h"
#include "gui/elements/UIFader.h"
#include "state/player/GameOptions.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <utility>

namespace {

constexpr float FarDrag = 1.5F;     // units; a shorter drag does not count as a move of the view
constexpr float BeforeHeroes = 4;   // units: the camera begins a battle this far ahead of the player's heroes
constexpr float WithWalker = 0.2F;  // times the camera's usual speed
// Units. A unit that stands so far beyond the selected hero may stand a little above the picture, so that it
// does not make the others small. Its numbers then show at the upper edge (HeroHud).
constexpr float FarAhead = 10, MayStandAbove = 4;

struct Manners {
    bool YieldsToPlayer = false, YieldsToStory = false;
};

// Whether the camera leaves alone a view that the player has moved, and a view that a story holds still.
constexpr Manners MannersOf(BoardView::Reason why) {
    constexpr bool Yields = true, Insists = false;
    using enum BoardView::Reason;
    switch (why) {
        // clang-format off
        case BattleBegins:  return {Insists, Insists};
        case TurnBegins:    return {Insists, Insists};
        case OrdersAwaited: return {Yields,  Insists};
        case HeroChosen:    return {Yields,  Insists};
        case CardAimed:     return {Insists, Insists};
        case Lesson:        return {Insists, Insists};
        case Question:      return {Insists, Yields};
        case Speech:        return {Insists, Yields};
        case Action:        return {Insists, Insists};
        case ActionGoesOn:  return {Insists, Yields};
        case Newcomer:      return {Insists, Yields};
        case Story:         return {Insists, Insists};
            // clang-format on
    }
    return {};
}

}  // namespace

BoardView& BoardView::Instance() {
    static BoardView ofNoBattle;
    return LevelManager::Instance ? LevelManager::Instance->View : ofNoBattle;
}

LevelCamera* BoardView::Camera() const { return _board ? _board->CameraTarget.Get() : nullptr; }

bool BoardView::StaysForPlayer(Reason why) const {
    return MannersOf(why).YieldsToPlayer && Turn() >= 0 && _turnOfOwnView == Turn();
}

bool BoardView::StaysForStory(Reason why) const { return MannersOf(why).YieldsToStory && !FollowsActions(); }

bool BoardView::FollowsActions() const {
    const auto game = _board ? _board->Game() : nullptr;
    return !game || game->State != GameState::Story || !game->HasOption("fixedCam");
}

int32_t BoardView::Turn() const {
    const auto game = _board ? _board->Game() : nullptr;
    return game && game->IsMyTurn() ? game->Turn : -1;
}

// ---- orders -----------------------------------------------------------------------------------------------

void BoardView::Begin(const std::optional<Coordinate>& tile) const {
    LevelCamera* camera = Camera();
    if (!camera) return;
    if (camera->BlackOverlay) camera->BlackOverlay->SetOpacity(0);
    camera->EnableGUICam(true);
    engine::Transform& rig = camera->Host().Transform();
    rig.LookAt(rig.Position() + TileDirections::GetDirectionVector(_board->Game()->CamDirection()));
    if (tile) return camera->SetPosition(_board->TilePosition(*tile));
    const bool hasHeroes = std::ranges::any_of(
        _board->GetHeroes(), [](const GameHero* hero) { return hero->IsAlly() && hero->Life() > 0; });
    const glm::vec3 middle =
        hasHeroes ? _board->GetCenterHeroPosition() : _board->Host().Transform().Position();
    camera->SetPosition(middle + rig.Forward() * BeforeHeroes);
}

void BoardView::Show(Reason why, Places points, bool isNew) const {
    LevelCamera* camera = Camera();
    if (!camera || points.empty() || StaysForStory(why)) return;
    if (StaysForPlayer(why)) points.resize(1), isNew = false;
    camera->MoveToFrame(points, BattlePanel::Instance().Covered(), PlacesOfAll(points.front(), isNew), isNew);
}

// In the first turn the player gets to know the whole board.
bool BoardView::IsFirstTurn() const {
    const auto game = _board ? _board->Game() : nullptr;
    return !game || game->Turn < 2;
}

BoardView::Places BoardView::PlacesOfAll(glm::vec3 first, bool isNew) const {
    Places all;
    const glm::vec3 ahead = Camera()->Host().Transform().Forward();
    for (const GameHero* hero : _board->GetHeroes()) {
        if (hero->Life() < 1 || hero->IsNeutral() || !hero->Host().IsActive()) continue;
        glm::vec3 place = PlaceOf(*hero);
        const bool mayStandAbove = isNew && !IsFirstTurn() && glm::dot(place - first, ahead) > FarAhead;
        if (mayStandAbove) place -= ahead * MayStandAbove;
        all.push_back(place);
    }
    return all;
}

void BoardView::MakeVisible(Reason why, glm::vec3 point, Callback done) const {
    LevelCamera* camera = Camera();
    if (camera && !StaysForPlayer(why) && !StaysForStory(why))
        camera->MoveToMakePointVisible(point, std::move(done));
    else if (done)
        done();
}

void BoardView::GoTo(Reason why, glm::vec3 point, Callback done, float speed, bool evenIfNear) const {
    LevelCamera* camera = Camera();
    if (camera && !StaysForPlayer(why) && !StaysForStory(why))
        camera->MoveToPosition(point, speed, std::move(done), evenIfNear);
    else if (done)
        done();
}

void BoardView::ShowDeed(const Places& concerned, Callback done, float speed) {
    LevelCamera* camera = Camera();
    if (!camera || concerned.empty()) {
        if (done) done();
        return;
    }
    if (StaysForStory(Reason::ActionGoesOn)) {
        const glm::vec3 actor = concerned.front(), other = concerned[concerned.size() > 1 ? 1 : 0];
        const glm::vec3 middle((actor.x + other.x) / 2, 0, (actor.z + other.z) / 2);
        return GoTo(Reason::Action, middle, std::move(done), speed);
    }
    const auto game = _board->Game();
    const int32_t turn = game && Turn() < 0 ? game->Turn : -1;
    const bool isNew = turn >= 0 && std::exchange(_turnOfTheirView, turn) != turn;
    const std::vector<engine::Rect> covered = BattlePanel::Instance().Covered();
    const bool waits = !isNew || !camera->Frames(concerned, covered);
    camera->MoveToFrame(concerned, covered, PlacesOfAll(concerned.front(), isNew), isNew,
                        waits ? std::exchange(done, nullptr) : nullptr, speed);
    if (done) done();
}

void BoardView::GoToActor(const GameHero& hero, Places others, Callback arrived) {
    const bool waits = GameOptions::GetAnimationSpeed(1, 0) > 0;
    if (StaysForStory(Reason::ActionGoesOn)) others.clear();
    others.insert(others.begin(), PlaceOf(hero));
    ShowDeed(others, waits ? arrived : nullptr);
    if (!waits) arrived();
}

void BoardView::ShowSpeaker(const engine::Object& speaker) const {
    constexpr glm::vec3 Bubble{0, 2.5F, 0};
    const glm::vec3 place = speaker.Transform().Position();
    MakeVisible(Reason::Speech, place);
    Show(Reason::Speech, {place + Bubble});
}

void BoardView::ShowAsker(const engine::Object& asker) const {
    LevelCamera* camera = Camera();
    if (camera && !StaysForStory(Reason::Question))
        camera->MoveToFrame({asker.Transform().Position()}, BattlePanel::Instance().Covered());
}

void BoardView::Follow(const GameHero& hero, const Coordinate& to) const {
    LevelCamera* camera = Camera();
    if (!camera || StaysForStory(Reason::ActionGoesOn)) return;
    if (!camera->Frames({PlaceOf(hero), _board->TilePosition(to)}, BattlePanel::Instance().Covered()))
        camera->TrackTarget(hero.Host(), WithWalker);
}

void BoardView::Leave(const GameHero& hero) const {
    LevelCamera* camera = Camera();
    if (camera && camera->TrackingTarget() == &hero.Host()) camera->ReleaseTarget();
}

void BoardView::ForceFar(bool force) const {
    if (LevelCamera* camera = Camera()) camera->ForceZoomFar(force);
}

// ---- showing the heroes who matter now --------------------------------------------------------------------

glm::vec3 BoardView::HeadOf(const GameHero& hero) const {
    const glm::vec3 feet = hero.Host().Transform().Position();
    if (!_board) return feet;
    // A large unit stands in the middle of several tiles.
    const glm::vec3 place = _board->TilePosition(hero.Pos()) + hero.GetAnchor().Transform().Position() - feet;
    return {place.x, hero.SpeechPosition().Transform().Position().y, place.z};
}

glm::vec3 BoardView::PlaceOf(const GameHero& hero) const {
    constexpr glm::vec3 Numbers{0, 0.8F, 0};
    return HeadOf(hero) + Numbers;
}

void BoardView::ShowCompany(Reason why) const {
    if (!_board) return;
    Places company;
    for (const GameHero* hero : _board->GetHeroes())
        if (hero->IsAlly() && hero->Life() > 0 && hero->Host().IsActive()) company.push_back(PlaceOf(*hero));
    Show(why, company, why == Reason::TurnBegins);
}

void BoardView::ShowHero(Reason why, const GameHero& hero) const {
    if (!_board) return;
    MakeVisible(why, hero.SpeechPosition().Transform().Position());
    MakeVisible(why, _board->TilePosition({hero.Pos().X, hero.Pos().Y - 1}));
    ShowReach(why);
}

void BoardView::ShowTargets() const {
    const LevelCamera* camera = Camera();
    if (!camera || !camera->GameCam) return;
    Places marked;
    for (const GameHero* target : _board->GetHeroes())
        if (target->Crosshair && target->Crosshair->Host().IsActive()) marked.push_back(PlaceOf(*target));
    // Nearest to the middle of the screen first: if there is no room for all, the last ones are left out.
    const glm::vec3 middle =
        Util::CamScreenPointToGroundPoint(*camera->GameCam, engine::Screen::Size() / 2.F);
    std::ranges::sort(marked, {}, [&](glm::vec3 place) { return glm::distance(place, middle); });
    if (const GameHero* hero = GameUnit::SelectedHero()) marked.push_back(PlaceOf(*hero));
    Show(Reason::CardAimed, marked);
}

void BoardView::ShowReach(Reason why) const {
    const GameHero* hero = GameUnit::SelectedHero();
    if (!hero || Turn() < 0) return;
    const glm::vec3 own = PlaceOf(*hero);
    if (!hero->IsAlly()) return Show(why, {own});
    Places marked{own}, friends, enemies;
    for (const GameHero* other : _board->GetHeroes()) {
        if (other == hero || other->Life() < 1 || !other->Host().IsActive()) continue;
        const glm::vec3 place = PlaceOf(*other);
        if (other->Crosshair && other->Crosshair->Host().IsActive())
            marked.push_back(place);
        else if (other->IsEnemy())
            enemies.push_back(place);
        else if (other->IsAlly() && !other->IsTurnDone())
            friends.push_back(place);
    }
    const auto nearest =
        std::ranges::min_element(enemies, {}, [&](glm::vec3 place) { return glm::distance(place, own); });
    if (marked.size() == 1 && nearest != enemies.end()) marked.push_back(*nearest);
    // After the player's first tap on the board in a turn, the view no longer moves to show the other heroes:
    // it would move what he is about to tap.
    const bool isNew = _turnOfDeeds != Turn();
    if (isNew) marked.insert(marked.end(), friends.begin(), friends.end());
    Show(why, marked, isNew);
}

// ---- what the player does ---------------------------------------------------------------------------------

void BoardView::DoHoldDown() {
    LevelCamera* camera = Camera();
    if (!camera) return;
    const glm::vec3 before = camera->TargetPosition;
    camera->TrackMovement();
    _dragged += glm::distance(before, camera->TargetPosition);
    if (_dragged > FarDrag) _turnOfOwnView = Turn();
}

void BoardView::StopHoldDown() {
    if (LevelCamera* camera = Camera()) camera->StopTracking();
    _dragged = 0;
}

void BoardView::NoteDeed() { _turnOfDeeds = Turn(); }
