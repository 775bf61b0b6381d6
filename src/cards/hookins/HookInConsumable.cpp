/*
 * Looks up the card's id among the campaign's global cards and, if that entry has a deadline,
 * shows the time left and a green glow.
 */
#include "cards/hookins/HookInConsumable.h"

#include "cards/widget/CardGlowManager.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Label.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/GlobalCard.h"
#include "state/hub/GameManager.h"

AUTHORED(HookInConsumable, HookIn, LabelCooldown);

void HookInConsumable::Refresh() {
    if (!_card || !_card->Card) return;
    ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    const auto active = campaign ? campaign->GetGlobalCard(_card->Card->CardID) : nullptr;
    const bool shows = active && active->Deadline;
    if (shows) {
        LabelCooldown->SetText("<size=+10>Active</size>\n<size=+20>" + TimeLeft(*active->Deadline));
        if (_card->GlowManager)
            _card->GlowManager->SetGlowStyle(CardGlowManager::GlowColorOption::Green,
                                             CardGlowManager::GlowAnimationOption::Fast, 1);
        _card->SetGlowing(true);
    }
    // While nothing switches, only the text and glow above are renewed. The label is switched
    // before the card is refreshed, so a refresh that comes back here ends at this check.
    if (LabelCooldown->Host().IsActive() == shows) return;
    LabelCooldown->Host().SetActive(shows);
    if (!shows) _card->SetGlowing(false);
    _card->Refresh();
}
