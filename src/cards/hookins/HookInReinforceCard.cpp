/*
 * Draws the lent hero of a clan card in one of two states: ready, with his level, or resting, with
 * a countdown and the card disabled. Refresh runs each second through HookInTimed, so it renews
 * just the time and calls ShowMember only if the record or the state has changed.
 */
#include "cards/hookins/HookInReinforceCard.h"

#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Label.h"
#include "foundation/look/ColorHSL.h"
#include "gui/counters/GUILevelBadge.h"
#include "gui/counters/GUILevelBar.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ClanCard.h"
#include "state/cards/ServerHero.h"
#include "state/hub/GameManager.h"

AUTHORED(HookInReinforceCard, HookIn, LevelBadge, LabelClanMember, LabelCooldown, SliderRenown,
         LabelClanMemberColor);

void HookInReinforceCard::Refresh() {
    const auto card = std::dynamic_pointer_cast<ClanCard>(_card ? _card->Card : nullptr);
    Host().SetActive(card != nullptr);
    if (!card) return;
    // A hero whose pause is over can fight, although the record still has the timer.
    const bool rests = card->Cooldown && (card->Cooldown->IsRunning() || !card->Cooldown->IsStarted());
    // Must come before the return below, as the time changes while card and state stay the same. A
    // timer that has not started counts as resting and shows its whole duration.
    if (rests) LabelCooldown->SetText("<size=-10>Cooldown</size>\n" + TimeLeft(*card->Cooldown));
    if (card == _lastCard && rests == _rested) return;
    _lastCard = card;
    _rested = rests;
    ShowMember(*card, rests);
}

void HookInReinforceCard::ShowMember(const ClanCard& card, bool rests) {
    // The member's name goes first, then the hero's, then "?".
    const std::string& name = card.ClanUsername.empty() ? card.ClanHeroName : card.ClanUsername;
    LabelClanMember->SetText(name.empty() ? "?" : name);
    LabelClanMember->SetColor(rests ? ColorExtentions::Lighten(LabelClanMemberColor, -0.5f)
                                    : LabelClanMemberColor);
    LabelCooldown->Host().SetActive(rests);
    LevelBadge->Set(card.ClanHeroLevel, card.ClanHeroRenown);
    LevelBadge->Host().SetActive(!rests);
    _card->SetEnabled(!rests);
    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    const auto hero = campaign ? campaign->GetServerHero(card.ClanHeroID) : nullptr;
    // The bar moves only if the campaign knows this hero; otherwise it keeps its value.
    if (SliderRenown && hero) SliderRenown->SetXP(hero->RenownXP);
}
