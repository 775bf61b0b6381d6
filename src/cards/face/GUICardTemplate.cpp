#include "cards/face/GUICardTemplate.h"

#include "cards/face/CardFace.h"
#include "engine/authored/Registry.h"
#include "engine/render/Sprite.h"
#include "state/cards/ServerCard.h"

AUTHORED(GUICardTemplate, Component, CARD_FACE_PARTS, MarkUncached);

void GUICardTemplate::SetCard(const ServerCard& card) {
    _isUpgraded =
        card.IsUpgrade || (card.ShowUpgradedIfAny && card.NumberUpgraded > 0 && card.HasUpgradeData);
    CardFace::Of(card, CardFace::For::Picture, _isUpgraded).PutOn(*this);
}
