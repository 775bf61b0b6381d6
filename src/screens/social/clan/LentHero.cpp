/*
 * Shows the hero that the player lends to the clan, lets him choose another, and claims the renown
 * that the hero has earned. A tap on the card leads to Choose or to ClaimRenown, depending mainly
 * on whether renown is waiting in the campaign's ClanHeroXP. A claim is booked on the client
 * before the server answers; if it is refused, GiveRenownBack undoes it. The card is built once,
 * on first need, and later only gets new content.
 */
#include "screens/social/clan/LentHero.h"

#include "cards/filter/ModalCardList.h"
#include "cards/hookins/HookInReinforceCard.h"
#include "cards/widget/GUICard.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "gui/counters/GUILevelBar.h"
#include "net/connector/VaneConnector.h"
#include "screens/social/clan/ClanCommon.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ClanCard.h"
#include "state/cards/ServerHero.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"
#include "state/upward/GameView.h"

#include <algorithm>
#include <utility>

using Quillvane::GameManager;

namespace {

constexpr float CardWidth = 410;

// Serves both the card on the clan's page and the cards in the list of choices, so both carry the
// same hook-in. Items that aren't cards are left alone.
void AddHookIn(ListItem& item) {
    auto* card = dynamic_cast<GUICard*>(&item);
    if (!card) return;
    if (HookIn* hookIn = HookIn::AddToCard(*CardConfig::Instance->ReinforceCardOwnHookInTemplate, *card))
        hookIn->Host().Transform().SetLocalAngles({0, 0, 0});
}

std::vector<std::shared_ptr<ServerCard>> SupportCards() {
    RecordList<ServerHero> heroes;
    for (const auto& [id, hero] : GameManager::Campaign()->Heroes)
        if (hero->ClanSupportCard) heroes.push_back(hero);
    // Sorting by the lower-case name puts "anna" before "Bert"; a plain comparison would put
    // capitals first. Heroes with equal names keep their order in the campaign.
    std::ranges::stable_sort(heroes, {}, [](const auto& hero) { return engine::ToLower(hero->Name); });
    std::vector<std::shared_ptr<ServerCard>> cards;
    for (const auto& hero : heroes) cards.push_back(hero->ClanSupportCard);
    return cards;
}

// The last tier is taken as the highest: with tiers of 100 and 300, a hero has all renown at 300
// but not at 299. Without tiers the answer is no.
bool HasAllRenown(const ServerHero& hero) {
    const auto& tiers = GameManager::Rules()->RenownXPTiers;
    return !tiers.empty() && hero.RenownXP >= tiers.back();
}

void HelpWithRenown() {
    GameView::Instance().RegisterHelpTrigger(HelpTrigger::Renown);
    GameView::Instance().ShowNextHelp({});
}

}  // namespace

void LentHero::Refresh() {
    const ServerCampaign& campaign = *GameManager::Campaign();
    const auto hero = campaign.GetServerHero(campaign.ClanEdits.LentHero());
    ShowCard(hero ? hero->ClanSupportCard : nullptr);
    // Hides the whole claim button, not just its text, while there is no renown to claim.
    _screen.ClanSupportCardLabel->Host().Parent()->SetActive(campaign.ClanHeroXP >= 1);
    _screen.ClanSupportCardLabel->SetText("Claim\n<size=-30>" + std::to_string(campaign.ClanHeroXP) +
                                          " Renown");
}

// Shows the card of the lent hero. Without one, an invitation to lend a hero stays visible.
void LentHero::ShowCard(const std::shared_ptr<ServerCard>& card) {
    // An existing card also takes an empty `card`, which clears it. Only the first building needs
    // a real one.
    if (_card) return _card->SetDisplayObject(card, 0, 0);
    if (!card) return;
    _card = GUICard::InstantiateCardOnObjectAndInit(*CardConfig::Instance->CardTemplateBase,
                                                    *_screen.ClanSupportCardAnchor, CardWidth, card, 0,
                                                    [this](ListItem&) { Click(); }, {});
    AddHookIn(*_card);
    _card->RefreshDisplayObject();
}

// After a claim that was refused because the hero has all renown, the next tap lends another hero.
void LentHero::Click() {
    // The flag is tested first so that each tap uses it up, whatever the renown. With 20 renown
    // waiting after such a refusal, one tap opens the choice and the next tries to claim again.
    if (std::exchange(_renownRefused, false) || GameManager::Campaign()->ClanHeroXP < 1)
        Choose();
    else
        ClaimRenown();
}

// ---- choosing the hero to lend ----------------------------------------------------------------------------

void LentHero::Choose() {
    ModalCardList::Offer offer;
    offer.Cards = SupportCards();
    offer.Title = "Clan Support";
    offer.Text =
        "Select the Hero that will support your fellow Clan Members. This Hero will earn renown every time "
        "he is used.";
    offer.NoCardsMessage = "There are no available heroes for clan support.";
    offer.InitializeCard = &AddHookIn;
    // The list may answer after the clan's page is gone, so `screen` is tested before anything of
    // this object is used. A null `chosen`, or a card that isn't a ClanCard, changes nothing.
    offer.CardSelected = [this, screen = engine::Ref(_screen)](GUICard* chosen) {
        const auto card = chosen ? std::dynamic_pointer_cast<ClanCard>(chosen->Card) : nullptr;
        if (!screen || !card) return;
        ShowCard(card);
        GameManager::Campaign()->ClanEdits.Lend(card->ClanHeroID);
    };
    ModalCardList::Instance->ShowSelectSingleCard(offer);
    HelpWithRenown();
}

// ---- renown -----------------------------------------------------------------------------------------------

void LentHero::ClaimRenown() {
    ServerCampaign& campaign = *GameManager::Campaign();
    const auto hero = campaign.GetServerHero(campaign.ClanHeroID);
    // Kept in a local, because claiming sets ClanHeroXP to 0, while the bar and a possible undo
    // still need the amount.
    const int32_t renown = campaign.ClanHeroXP;
    const PackagePointer package = ClanCommon::Request("claimXP", OrderKind::Payment);
    package->SyncLockKey = "claimRenown";
    package->CallbackError = [this, screen = engine::Ref(_screen), hero, renown,
                              edition = campaign.MoneyEdition()](VanePackage& refused) {
        VaneConnector::ShowRefusal(refused, "Claim Renown Failed");
        if (!screen) return;
        // The undo has to come before the test for all renown. If the last tier is 1000 and the
        // hero has 990, a refused claim of 20 would otherwise leave 1010 and make him look full.
        GiveRenownBack(hero.get(), renown, edition);
        _renownRefused = hero && HasAllRenown(*hero);
    };
    // The booking captures by reference, so it must run before this method returns. The hero may
    // be missing; the waiting renown is then still set to 0.
    const bool isClaimed = GameManager::Instance->Payments.Send(package, [&] {
        if (hero) hero->RenownXP += renown;
        campaign.ClanHeroXP = 0;
    });
    if (!isClaimed) return;
    _screen.RefreshClanMain();
    HelpWithRenown();
    // RenownXP already includes the claim, so the bar starts below it: after claiming 30 with 120,
    // it counts from 120 to 150.
    if (GUILevelBar* bar = RenownBar(); bar && hero)
        bar->Count(hero->RenownXP - renown, hero->RenownXP, {}, {});
}

// Undoes a refused claim. The server sends the unclaimed renown together with the player's money: if it has
// done so since the claim, the renown is right already.
void LentHero::GiveRenownBack(ServerHero* hero, int32_t renown, uint32_t edition) {
    ServerCampaign& campaign = *GameManager::Campaign();
    // The same edition means that the numbers are still those of the claim: 150 goes back to 120,
    // and 30 waits again. With a newer edition, subtracting would take the renown away twice.
    if (campaign.MoneyEdition() == edition) {
        if (hero) hero->RenownXP -= renown;
        campaign.ClanHeroXP = renown;
    }
    // The bar may still be counting up for the claim, so it is stopped before it gets the right
    // value.
    if (GUILevelBar* bar = RenownBar(); bar && hero) bar->StopAndSetXP(hero->RenownXP);
    _screen.RefreshClanMain();
}

// Null while no card has been built or the card has no such hook-in, so callers test the result
// before using it.
GUILevelBar* LentHero::RenownBar() const {
    const auto* hookIn = _card ? _card->GetHookIn<HookInReinforceCard>() : nullptr;
    return hookIn ? hookIn->SliderRenown.Get() : nullptr;
}
