#include "cards/face/CardFace.h"
#include "cards/widget/GUICard.h"
#include "state/cards/ServerCard.h"

bool GUICard::IsUpgraded() const {
    if (!Card) return false;
    return Card->IsUpgrade || (ShowUpgradedIfAny && Card->NumberUpgraded > 0) || ForceShowUpgradedIfAny;
}

void GUICard::ShowFace() {
    if (Card) CardFace::Of(*Card, CardFace::For::Widget, IsUpgraded()).PutOn(*this);
}
