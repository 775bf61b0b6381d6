/*
 * Shows a deck as a modal screen, with one copied row for each ability card and fixed rows for the
 * heroes' gear. DoAwake hides the screen until ShowDeck activates it, registers it as modal and
 * fills it anew from the deck and the campaign's cards.
 */
#include "screens/collection/ModalDeckViewMini.h"

#include "cards/widget/CardMini.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "foundation/text/Util.h"
#include "gui/screens/GUIRoot.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "state/cards/ServerHero.h"
#include "state/hub/GameManager.h"

#include <algorithm>

AUTHORED(ModalDeckViewMini, GUIElement, FullDeckNameLabel, FullDeckNameLabels, FullDeckCardsContainer,
         FullDeckGearContainer, CardTemplate, Hide);

engine::Ref<ModalDeckViewMini> ModalDeckViewMini::Instance;

using Quillvane::GameManager;

void ModalDeckViewMini::DoAwake() {
    if (engine::BecomeInstance(*this)) Host().SetActive(false);
}

void ModalDeckViewMini::ShowDeck(const ServerDeck& deck) {
    engine::LogInfo("CLICK FULLDECK MINI");
    Host().SetActive(true);
    GUIRoot::Instance->RegisterModalScreen(*this);
    FullDeckNameLabel->Host().Parent()->SetActive(!deck.Name.empty());
    FullDeckNameLabel->SetText(Util::Foreign(deck.Name));
    ShowCards(deck);
    ShowGear(deck);
    if (auto* view = Host().GetBelow<engine::ScrollView>()) view->SetVertical(1);
}

// All cards of the deck, also those of heroes who have left it.
void ModalDeckViewMini::ShowCards(const ServerDeck& deck) {
    // Rows of the deck shown before must go first, or the new ones would be added to them.
    for (engine::Object* row : FullDeckCardsContainer->Children()) engine::Destroy(*row);
    RecordList<ServerCard> cards;
    // The campaign's cards are walked, not the deck's IDs, so a card missing from the campaign
    // gets no row.
    for (const auto& [id, card] : GameManager::Campaign()->Cards)
        if (card->SubType == CardSubType::Ability && deck.CardIDs.Find(id)) cards.push_back(card);
    // The stable sort keeps cards that compare equal in the campaign's order.
    std::ranges::stable_sort(
        cards, [](const auto& a, const auto& b) { return ServerCard::CompareByClass(*a, *b) < 0; });
    for (const auto& card : cards)
        engine::Copy(CardTemplate->Host(), FullDeckCardsContainer.Get())
            .Get<CardMini>()
            ->SetCard(*card, deck.GetCardNumber(card->CardID));
}

void ModalDeckViewMini::ShowGear(const ServerDeck& deck) {
    // Rows are matched to gear purely by their order below the container: with two places for each
    // hero, slot 2 and place 1 use row 2 * 2 + 1 = 5, counted from 0.
    const auto rows = FullDeckGearContainer->GetAllBelow<CardMini>(engine::Parts::All);
    auto row = rows.begin();
    for (int slot = 0; slot < ServerDeck::HeroSlots; ++slot) {
        const auto hero = deck.Heroes.Get(slot);
        // The layout must supply a label for each slot, since at() throws if one is missing.
        FullDeckNameLabels.at(static_cast<size_t>(slot))->SetText(hero ? hero->NameShort : "");
        // The row iterator runs on across slots, and its end check allows a layout with fewer
        // rows.
        for (int place = 0; place < ServerDeck::EquipmentPlaces && row != rows.end(); ++place, ++row)
            if (const auto card =
                    GameManager::Campaign()->GetCard(deck.GetHeroEquipmentID(slot, place), true))
                (*row)->SetCard(*card, 1);
            else
                (*row)->SetEmpty();
    }
}
