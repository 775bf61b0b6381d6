#include "battle/actions/orders/ActionCamera.h"

#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/camera/LevelCamera.h"
#include "state/player/GameOptions.h"

#include <utility>

namespace {

constexpr float WithWalker = 0.2F, Plain = 0.5F;  // parts of its speed

LevelCamera* Camera() {
    return LevelManager::Instance ? LevelManager::Instance->CameraTarget.Get() : nullptr;
}

}  // namespace

void ActionCamera::MoveTo(glm::vec3 point, std::function<void()> arrived, float speed) {
    if (LevelCamera* camera = Camera())
        camera->MoveToPosition(point, speed, std::move(arrived));
    else if (arrived)
        arrived();
}

void ActionCamera::GoTo(glm::vec3 point) {
    if (LevelCamera* camera = Camera()) camera->MoveToPosition(point, Plain, {}, true);
}

void ActionCamera::Show(const std::vector<glm::vec3>& places) {
    const LevelManager* board = LevelManager::Instance.Get();
    if (board && board->CameraAutoMove()) board->View.Show(places);
}

void ActionCamera::ShowSpeaker(const engine::Object& speaker) {
    LevelManager* board = LevelManager::Instance.Get();
    if (!board || !board->CameraAutoMove()) return;
    const glm::vec3 place = speaker.Transform().Position();
    board->MakeVisible(place, {});
    board->View.Show({place});
}

void ActionCamera::MoveToHero(const GameHero& hero, std::function<void()> arrived) {
    const bool waits = GameOptions::GetAnimationSpeed(1, 0) > 0;
    const glm::vec3 place = hero.Host().Transform().Position();
    MoveTo(place, waits ? arrived : nullptr);
    Show({place});
    if (!waits) arrived();
}

void ActionCamera::Follow(const GameHero& hero) {
    LevelCamera* camera = Camera();
    if (camera && LevelManager::Instance->CameraAutoMove()) camera->TrackTarget(hero.Host(), WithWalker);
}

void ActionCamera::Leave(const GameHero& hero) {
    LevelCamera* camera = Camera();
    if (camera && camera->TrackingTarget() == &hero.Host()) camera->ReleaseTarget();
}
