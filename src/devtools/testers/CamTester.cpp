/*
 * Gives the level camera its zone from the board, applies the board's lighting if it has one, and
 * varies the obstacles by a random seed. After that, each frame turns the mouse state into calls
 * that start, continue or stop the camera's tracking.
 */
#include "devtools/testers/CamTester.h"

#include "battle/figures/looks/Variance.h"
#include "battle/scene/camera/LevelCamera.h"
#include "battle/scene/level/LevelTemplate.h"
#include "battle/scene/level/LevelTemplateOptionLighting.h"
#include "engine/authored/Registry.h"
#include "engine/core/Part.h"
#include "engine/data/Random.h"
#include "foundation/records/HashFunction.h"
#include "foundation/scene/UtilScene.h"

AUTHORED(CamTester, Component, LevelTemplate, ObstacleContainer);

void CamTester::OnCreated() {
    // The camera must sit on this same object.
    _camera = Host().Get<LevelCamera>();
    // The leading colons name the class, which the field of the same name hides here.
    _camera->SetCameraZone(engine::Part<::LevelTemplate>(*LevelTemplate));
    if (const auto* lighting = LevelTemplate->GetBelow<LevelTemplateOptionLighting>())
        lighting->SetLighting();
    if (ObstacleContainer) Variance::SelectAll(*ObstacleContainer, XXHash(engine::Random::Int(0, 100000)));
}

void CamTester::OnFrame() {
    // The release comes first and returns, so its frame isn't tracked any more.
    if (_dragging && UtilInput::IsMouseUp()) {
        _dragging = false;
        return _camera->StopTracking();
    }
    _dragging |= UtilInput::IsMouseDown();
    if (_dragging) _camera->TrackMovement();
}
