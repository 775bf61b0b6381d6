/*
 * Sets up the card widgets that the base list arranges, and passes clicks, refreshes and
 * playability checks on to them. AdjustItem hands the list's settings to a card and then turns its
 * content, through Spread for a fan or by a random angle for a row. EnableCards and FilterCards
 * both lead to CanPlay, which combines _cardsEnabled with FilterHero. Items that are not a GUICard
 * are skipped.
 */
#include "cards/lists/GUICardList.h"

#include "cards/widget/GUICard.h"
#include "engine/animation/Controller.h"
#include "engine/authored/Registry.h"
#include "engine/data/Random.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/sound/SoundConfig.h"
#include "state/cards/ServerCard.h"

#include <array>
#include <cmath>

AUTHORED(GUICardList, ItemListAutoLayout, ListIdentifier, DisplayDeckInfo, Layout, CardAnimateLevel,
         AnimController, PlayClickSound);

// ---- cards ----

std::vector<GUICard*> GUICardList::GetCards() const {
    std::vector<GUICard*> cards = GetItemsCast<GUICard>();
    // Callers such as ShareRow and FilterCards dereference the entries without a test, so nulls
    // must go.
    std::erase(cards, nullptr);
    return cards;
}

GUICard* GUICardList::GetCard(int cardID) const {
    return GetItem<GUICard>([=](const ListItem& item) { return item.GetID() == cardID; });
}

void GUICardList::OnClickItem(ListItem& item) {
    if (const SoundConfig* sounds = SoundConfig::Instance.Get(); sounds && PlayClickSound)
        AudioUtil::PlayClipAt(sounds->CardClick, {0, 0, 0}, 0.8f);
    if (auto* card = dynamic_cast<GUICard*>(&item)) OnClickCard(*card);
}

void GUICardList::RefreshItem(ListItem& item) {
    auto* card = dynamic_cast<GUICard*>(&item);
    if (card && UpdateCardInfo) UpdateCardInfo(*card);
}

// ---- which cards can be played ----

void GUICardList::EnableCards(bool enable) {
    _cardsEnabled = enable;
    FilterCards();
}

bool GUICardList::CanPlay(GUICard& card, std::string& message) const {
    // GUICard takes the switch the other way round: true means that the cards are disabled.
    return card.CanPlay(FilterHero.Get(), !_cardsEnabled, message);
}

void GUICardList::FilterCards() {
    std::string message;  // not shown: this only updates the costs on the cards
    for (GUICard* card : GetCards()) CanPlay(*card, message);
}

// ---- how the cards lie ----

const std::vector<int>& GUICardList::StraightRotations() const {
    static const std::vector<int> rotations{-9, -5, -3, 3, 5, 9};
    return rotations;
}

void GUICardList::ShareRow() {
    const auto* row = Row();
    const std::vector<GUICard*> cards = GetCards();
    if (!row || cards.empty()) return;
    // A row of n cards has n - 1 gaps, so adding one spacing makes the shares equal. With a width
    // of 1000, a spacing of 10 and 4 cards, a share is 252.5 and a card 242.5 wide: 4 * 242.5 + 3
    // * 10 = 1000.
    const float place = (Content->Rect()->Size().x + row->Spacing()) / static_cast<float>(cards.size());
    for (GUICard* card : cards) card->SetWidth(std::min(ItemPreferredWidth, place - row->Spacing()));
}

void GUICardList::AdjustItem(int index, int count, ListItem& item) {
    auto* card = dynamic_cast<GUICard*>(&item);
    if (!card) return;
    card->DisplayDeckInfo = DisplayDeckInfo;
    if (GUICardAnimator* animator = card->CardAnimator.Get()) {
        animator->SetAnimateLevel(CardAnimateLevel);
        if (AnimController) animator->Init(AnimController);
    }
    // With an AdjustItemFunction, pivot and angle are left alone here, but the settings above
    // still apply.
    if (AdjustItemFunction || !card->Content) return;
    if (Layout == CardLayout::Spread) return Spread(*card, index, count);

    const std::vector<int>& rotations = StraightRotations();
    // An empty table gives -1, and the card then lies straight.
    const int which = rotations.empty() ? -1 : engine::Random::Int(0, static_cast<int>(rotations.size()));
    const int angle = which < 0 ? 0 : rotations[static_cast<size_t>(which)];
    card->Content->Rect()->SetPivot({0.5f, 0.5f});
    card->Content->Rect()->SetAngles({0, 0, static_cast<float>(angle)});
}

// The outer cards lean away from the middle one. Each hangs from its pivot: a higher pivot lowers the card.
void GUICardList::Spread(const GUICard& card, int index, int count) {
    // The table is fixed and not random, so a place keeps its irregularity each time the list is
    // laid out.
    constexpr std::array<int, 10> Unevenness{1, 0, 0, 2, 1, 0, 2, 0, 2, 1};
    const auto uneven = [&](int place) { return static_cast<float>(Unevenness[size_t(place) % 10]); };
    const float middle = static_cast<float>(count - 1) * 0.5f;
    const float left = middle - static_cast<float>(index);  // places from the middle
    const float outward = middle != 0 ? std::abs(left) / middle : 0;
    // Of 5 cards, the first leans 15 - 1.5 = 13.5 degrees, the middle one -1.5 and the last -15.
    const float lean = (left < 0 ? -15.f : 15.f) * outward + (uneven(index + 5) - 1) * 1.5f;
    const float along = count > 1 ? static_cast<float>(index) / static_cast<float>(count - 1) : 0;
    // The same three cards get 0.99, 0.815 and 0.82. A lone card takes 0.85, since count - 1 would
    // be a division by zero.
    const float height = count > 1 ? 1 - 0.17f * along - 0.1f * (1 - outward) - 0.01f * uneven(index) : 0.85f;

    engine::RectTransform& content = *card.Content->Rect();
    content.SetPivot({0, height});
    content.SetAngles({0, 0, lean});
}
