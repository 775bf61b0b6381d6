#include "devtools/makers/CamFollowHead.h"

#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"

AUTHORED(CamFollowHead, Component, ModelContainer, Tag);

void CamFollowHead::OnCreated() { _rotOrig = Host().Transform().Rotation(); }

void CamFollowHead::Follow() {
    if (!_heroModel) _heroModel = ModelContainer->GetBelow<GameHero>();
    if (!_heroModel) return;
    _camPos = {};
    for (PortraitCamPos* place : _heroModel->Host().GetAllBelow<PortraitCamPos>())
        if (!_camPos && (place->Tag == PortraitTypes::All || place->Tag == Tag)) _camPos = place;
    const engine::Object& place = _camPos ? _camPos->Host() : _heroModel->SpeechPosition();
    Host().Transform().SetPosition(place.Transform().Position());
    Host().Transform().SetRotation(_camPos ? place.Transform().Rotation() : _rotOrig);
}
