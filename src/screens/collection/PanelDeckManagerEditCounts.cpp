// The deck's numbers: its cards by class, what is missing, and what is new for its heroes.
#include "engine/ui/Label.h"
#include "foundation/look/GameConfig.h"
#include "screens/collection/HeroSlot.h"
#include "screens/collection/PanelDeckManagerEdit.h"
#include "screens/collection/PieChart.h"
#include "screens/shared/HeroStatsPanel.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerHero.h"
#include "state/hub/GameManager.h"
#include "state/player/GameUserData.h"
#include "state/rules/ServerRules.h"

#include <algorithm>

using Quillvane::GameManager;

// Recomputes everything the screen says about the draft in CurrentDeck, which has to be set.
// UpdateCardCounts is the full pass: ShowClassChart draws the chart and returns the shortfall,
// ShowBasicCards turns that into the hint on CardCount, and each slot with a hero gets its range
// of rarity stars. The pass ends in RefreshStarsAndTutorials, which can also run alone when only
// the marks for new or missing things may have changed, and which tells listeners through
// OnStarsRefreshed.
void PanelDeckManagerEdit::UpdateCardCounts() {
    const ServerDeck& deck = *CurrentDeck;
    CardCount->SetText(std::to_string(deck.CardCount));
    ShowBasicCards(ShowClassChart());
    for (const auto& slot : HeroDisplayPoints) {
        const HeroClass hero = deck.GetSlotClass(slot->SlotID);
        if (hero == HeroClass::None || !slot->InfoPanel) continue;
        // The range joins the hero's own class with the entry for HeroClass::All: minima 2 and 1
        // with maxima 3 and 4 show as 1 to 4.
        slot->InfoPanel->SetRarityStars(
            std::min(deck.ClassRarityMin.Get(hero, 4), deck.ClassRarityMin.Get(HeroClass::All, 4)),
            std::max(deck.ClassRarityMax.Get(hero), deck.ClassRarityMax.Get(HeroClass::All)));
    }
    RefreshStarsAndTutorials();
}

// Returns how many cards the classes lack.
int32_t PanelDeckManagerEdit::ShowClassChart() {
    // Heroes of the same class share one slice, and each of them raises its minimum.
    ServerDeck::ByClass<int32_t> heroes;
    for (int slot = 0; slot < ServerDeck::HeroSlots; ++slot)
        if (const auto hero = CurrentDeck->Heroes.Get(slot)) ++heroes[hero->Class];
    ClassChart->Clear();
    int32_t missing = 0;
    int slice = 0;
    for (const auto& [heroClass, count] : heroes) {
        const int32_t cards = CurrentDeck->Classes.Get(heroClass);
        const int32_t least = count * GameManager::Rules()->Deck_MinCardsPerHero;
        ClassChart->setColor(slice, GameConfig::Instance->GetClassColor(heroClass, false));
        ClassChart->setSign(slice, GameConfig::Instance->GetClassIcon(heroClass));
        ClassChart->setValue(slice, cards);
        ClassChart->setMinValue(slice, least);
        // Surplus in one class does not make up for another. With a rule of 5 cards per hero, two
        // heroes of a class need 10: 7 cards add 3 to the sum, 12 cards add 0.
        missing += std::max(least - cards, 0);
        ++slice;
    }
    ClassChart->Refresh();
    return missing;
}

// Shows how many basic cards the server will add to a deck that is too small.
void PanelDeckManagerEdit::ShowBasicCards(int32_t missing) {
    engine::Object& tip = *CardCount->Host().Child(0);
    const int32_t cards = CurrentDeck->CardCount, least = GameManager::Rules()->DeckSizeMinimum;
    // Missing cards of a class always show; a deck that is too small, only after the help on deck sizes.
    GameUserData* user = GameUserData::Instance.Get();
    const bool knowsSizes = user && user->HasSeendTutorialBefore(HelpTrigger::DeckSize);
    tip.SetActive(missing > 0 || (cards < least && knowsSizes));
    // Cards that fill up a class count towards the deck's minimum as well, so the larger demand
    // decides, not the sum. With 20 cards, 3 missing and a minimum of 30, it shows +10; with a
    // minimum of 22, it shows +3.
    if (auto* text = tip.GetBelow<engine::Label>(engine::Parts::All))
        text->SetText("+" + std::to_string(std::max(cards + missing, least) - cards) +
                      "\n<size=-15>basic\ncards");
}

void PanelDeckManagerEdit::RefreshStarsAndTutorials() {
    const ServerCampaign& campaign = *GameManager::Campaign();
    ServerDeck& deck = *CurrentDeck;
    for (const auto& slot : HeroDisplayPoints) {
        const int id = slot->SlotID;
        const HeroClass hero = deck.GetSlotClass(id);
        const bool hasHero = hero != HeroClass::None;
        // An empty place counts as a gap only if the deck has something available to put there.
        const auto isGap = [&](int place) {
            return deck.GetHeroEquipmentID(id, place) < 1 && deck.HasAvailableEquipment(id, place);
        };
        const bool newCards = hasHero && deck.HasNewCards(hero);
        const bool newGear = hasHero && deck.HasNewEquipment(id, -1);
        slot->ShowNumbers();
        slot->StarCards->SetActive(newCards);
        slot->StarGear->SetActive(newGear);
        // The star for new cards takes precedence over this warning, which needs a class without a
        // single card in the deck although the campaign has some.
        slot->WarnCards->SetActive(hasHero && !newCards && deck.Classes.Get(hero) == 0 &&
                                   campaign.CardCountByClass.Get(hero) > 0);
        slot->WarnGear->SetActive(hasHero && !newGear && (isGap(0) || isGap(1)));
    }
    // Raised last, so that listeners find the marks of all slots up to date.
    OnStarsRefreshed.Raise();
}
