/*
 * Keeps the row of hand cards in step with the hand signals of CardTable and fits it to the width
 * of the host. Each added, updated or removed record ends in FilterCards, which sets the shade
 * again for the whole hand, because one change can follow another in any order. ScaleFor and
 * SpacingFor work as a pair: the first shrinks the cards down to a limit, the second turns what is
 * still missing into overlap. AdjustItemList lays the row out at once, while AnimateAdjustItemList
 * glides to the same spacing after a removal.
 */
#include "cards/hand/GUICardListPlayerHand.h"

#include "cards/CardTable.h"
#include "cards/hand/GUICardListDisplay.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/core/Tween.h"
#include "engine/ui/Layout.h"
#include "state/cards/ServerCard.h"

#include <algorithm>

AUTHORED(GUICardListPlayerHand, GUICardList, CardShadeNoCast, RoomBeside);

namespace {

// AnimateAdjustItemList starts the tween under this name and AdjustItemList stops it by the same
// name, so both must use this constant.
constexpr const char* SpacingTween = "spacing";

}  // namespace

void GUICardListPlayerHand::DoStart() {
    CardTable::PlayerHandCardAdded.Add(this, &GUICardListPlayerHand::PlayerHandCardAddedHandler);
    CardTable::PlayerHandCardRemoved.Add(this, &GUICardListPlayerHand::PlayerHandCardRemovedHandler);
    CardTable::PlayerHandCardUpdated.Add(this, &GUICardListPlayerHand::PlayerHandCardUpdatedHandler);
}

void GUICardListPlayerHand::Init(GUICardListDisplay& displayCards) {
    _display = displayCards;
    displayCards.DisplayHide.Add(this, [this] { EnableCards(true); });
}

void GUICardListPlayerHand::OnClickCard(GUICard& card) {
    // The display is asked first. The board opens the card only if there is no display or TapAgain
    // returns false.
    if (!_display || !_display->TapAgain({card.Card})) CardTable::Instance().DisplayCards({card.Card});
}

size_t GUICardListPlayerHand::Meaning(glm::vec2) const { return _display ? _display->MeaningOfNextTap() : 0; }

void GUICardListPlayerHand::FilterCards() {
    // Without a selected hero, or with one who is not an ally, every card stays white, whatever
    // CanPlay says.
    const bool ownHero = FilterHero && FilterHero->ForCards().IsAlly;
    for (GUICard* card : GetCards()) {
        std::string message;
        const bool canPlay = CanPlay(*card, message);
        card->SetShadeColor(canPlay || !ownHero ? engine::Color::White() : CardShadeNoCast);
    }
}

// ---- the board's hand changes ----

GUICard* GUICardListPlayerHand::Shown(const CardPointer& card) const {
    return GetItem<GUICard>([&](ListItem& item) {
        const auto* shown = dynamic_cast<GUICard*>(&item);
        // Compares the pointers, not the contents, so a new record with equal values is not found.
        return shown && shown->Card == card;
    });
}

void GUICardListPlayerHand::PlayerHandCardAddedHandler(const CardPointer& card) {
    AddItem(card);
    FilterCards();
}

void GUICardListPlayerHand::PlayerHandCardUpdatedHandler(const CardPointer& card) {
    GUICard* shown = Shown(card);
    if (!shown) return;
    shown->RefreshDisplayObject();
    FilterCards();  // shades the card again if it can't be played
}

void GUICardListPlayerHand::PlayerHandCardRemovedHandler(const CardPointer& card) {
    if (GUICard* gone = Shown(card)) {
        // The card leaves the list before the row is adjusted below, so that spacing and width are
        // worked out for the remaining cards only.
        std::erase(ListItems, gone);
        if (gone->CardAnimator) gone->CardAnimator->ParentListLayout = Row();
        gone->Remove();
    }
    AnimateAdjustItemList();
    FilterCards();
}

// ---- how the cards lie ----

// On narrow screens the cards first become smaller, so that each can still be read, and then push together.
float GUICardListPlayerHand::ScaleFor(size_t count) const {
    constexpr float Smallest = 0.8f;
    const auto cards = static_cast<float>(count);
    const float wanted =
        cards * ItemPreferredWidth + (cards - 1) * GUICardList::SpacingFor(count).value_or(0);
    // With a preferred width of 100, no base spacing and 5 cards, 500 is wanted: 450 of free width
    // gives 0.9, while 300 would give 0.6 and is held at 0.8.
    return std::clamp((Host().Rect()->Size().x - 2 * RoomBeside) / wanted, Smallest, 1.f);
}

std::optional<float> GUICardListPlayerHand::SpacingFor(size_t count) const {
    const std::optional<float> spacing = GUICardList::SpacingFor(count);
    // A single card has no gap, and count - 1 would make the division below one by zero.
    if (!spacing || count < 2) return spacing;
    const float width = ItemPreferredWidth * ScaleFor(count);
    const float room = Host().Rect()->Size().x - 2 * RoomBeside - width;
    // Continuing with 5 cards of width 80 in 300: 220 is left beside one card, 220 / 4 = 55 from
    // card to card, so the spacing is -25 and the cards overlap.
    return std::min(*spacing * ScaleFor(count), room / static_cast<float>(count - 1) - width);
}

void GUICardListPlayerHand::AdjustItem(int index, int count, ListItem& item) {
    GUICardList::AdjustItem(index, count, item);
    if (auto* layout = item.Host().Get<engine::LayoutElement>())
        layout->SetPreferredWidth(ItemPreferredWidth * ScaleFor(static_cast<size_t>(count)));
}

void GUICardListPlayerHand::AdjustItemList() {
    // A running change would end at the spacing for the old number of cards.
    engine::Tweens::Stop(Host(), SpacingTween);
    GUICardList::AdjustItemList();
}

void GUICardListPlayerHand::AnimateAdjustItemList() {
    if (const std::optional<float> spacing = SpacingFor(ListItems.size())) {
        const auto step = [this](float value) {
            if (Row()) Row()->SetSpacing(value);
        };
        // Starts from the spacing the row has now, so a removal during a running change goes on
        // without a jump.
        engine::Tweens::Value(*this, SpacingTween, Row()->Spacing(), *spacing, 0.5f, step,
                              {.Curve = engine::Ease::CubicOut});
    }
    const int count = static_cast<int>(ListItems.size());
    // The widths depend on the number of cards too, so each remaining card is adjusted even if
    // there is no spacing to animate.
    for (int i = 0; i < count; ++i)
        if (ListItem* item = ListItems[static_cast<size_t>(i)].Get()) AdjustItem(i, count, *item);
}
