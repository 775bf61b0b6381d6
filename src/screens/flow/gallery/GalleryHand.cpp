/*
 * Plays both the table and the player for the card widgets, so that they work without a battle.
 * MakeCard produces cards from a fixed list, _hand holds those in the hand, and the Hand widget
 * learns of changes by SetList or by the events for added and removed cards. Most buttons lay a
 * card on the one shared Display and start an animation there, so each replaces what the last one
 * showed. ModalEnable, ModalDisable and Tap form a small wait for a tap, with one waiting callback
 * at a time.
 */
#include "screens/flow/gallery/GalleryHand.h"

#include "cards/hand/GUICardListDiscard.h"
#include "cards/hand/GUICardListPlayerHand.h"
#include "cards/widget/CardGlowManager.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "net/session/VaneNetwork.h"
#include "screens/flow/gallery/GalleryContent.h"
#include "state/cards/ServerCard.h"

#include <algorithm>
#include <iterator>

AUTHORED(GalleryHand, GUIScreen, Hand, Display, Discards, TapCatcher, Glimmers, Deal, Draw, Leave, Play,
         Place, Turn, Discard, IntoDeck, EnemyDiscards, Choose, Tap);

using Type = GUICardListDisplay::DisplayTypeOption;

namespace {

struct ShownAbility {
    const char* Name;
    const char* Image;
    const char* Text;
    HeroClass Class;
    int Rarity, Power;
};
// Dealt in this order. The classes are mixed on purpose of variety, while ForCards always reports
// a mage.
constexpr ShownAbility Abilities[] = {
    {"Candle to Comet", "candle_to_comet", "+5 fire damage.", HeroClass::Mage, 0, 2},
    {"Basic Breath", "basic_breath", "Heal yourself for 2+ life.", HeroClass::All, 0, 2},
    {"Glass Winter", "glass_winter", "+3 ice damage. Cripple what it hits.", HeroClass::Mage, 1, 3},
    {"Hold the Bridge", "hold_the_bridge", "+3 armor for 2 turns.", HeroClass::Fighter, 1, 1},
    {"Borrowed Lightning", "borrowed_lightning", "+8 storm damage. Daze the target.", HeroClass::Mage, 2, 4},
    {"The Last Feather", "last_feather", "+10 damage. Ignores obstacles.", HeroClass::Archer, 4, 5},
    {"Basic Block", "basic_block", "+2 armor until your next turn.", HeroClass::All, 0, 1},
};

}  // namespace

// Registered as the table on waking and withdrawn in OnDestroyed, before the base class cleans up,
// so that no card is left asking a destroyed screen.
void GalleryHand::OnAwake() { CardTable::Use(this); }
void GalleryHand::OnDestroyed() {
    CardTable::Forget(*this);
    GUIScreen::OnDestroyed();
}

void GalleryHand::OnShowPre() {
    // Sets up once, at the first showing. Later showings keep the hand as the player left it.
    if (std::exchange(_asked, true)) return;
    Hand->FilterHero = this;
    Hand->Init(*Display);
    // The deal waits for the content, but Hand and Display are already joined by then.
    WhenContentIsLoaded(*this, [this] { Deal(5); });
}

CardPlayer::State GalleryHand::ForCards() const {
    return {.IsAlly = true,
            .PlayCardAllowed = true,
            .CanAttack = true,
            .CanMove = true,
            .CanSprint = true,
            .Class = HeroClass::Mage,
            .Life = 20,
            .Power = 3,
            .AttacksLeft = 1,
            .Range = 3};
}

// ---- the hand ----

GalleryHand::CardPointer GalleryHand::MakeCard() {
    // Goes round the list: the eighth card is the first ability again. The index uses the count
    // before the increment and the ID the count after it, so IDs begin at 1 and two equal
    // abilities still differ in ID.
    const ShownAbility& ability = Abilities[static_cast<size_t>(_made++) % std::size(Abilities)];
    auto card = std::make_shared<ServerCard>(ServerCard::CardType::Ability);
    card->CardID = card->RealCardID = _made;
    card->MainType = CardMainType::Ability;
    card->SubType = CardSubType::Ability;
    card->Name = ability.Name;
    card->Image = ability.Image;
    card->Text = ability.Text;
    card->Class = ability.Class;
    card->Rarity = ability.Rarity;
    card->Power = ability.Power;
    return card;
}

void GalleryHand::Deal(int count) {
    // The display may still show a card of the old hand, which is about to be dropped.
    if (Display->Host().IsActive()) Display->Hide();
    _hand.clear();
    for (int i = 0; i < count; ++i) _hand.push_back(MakeCard());
    Hand->SetList(MakeListObjects(_hand));
    // Comes after SetList, as the filter has to see the new cards.
    Hand->FilterCards();
}

RecordList<ServerCard> GalleryHand::Some(size_t count) const {
    // Never takes more than the hand holds; an empty hand gives an empty list. Two of five cards
    // start at (5 - 2) / 2 = 1, so the second and third are taken, and a single one is the third.
    const size_t taken = std::min(count, _hand.size());
    const auto first = _hand.begin() + static_cast<ptrdiff_t>((_hand.size() - taken) / 2);
    return {first, first + static_cast<ptrdiff_t>(taken)};
}

void GalleryHand::RemoveCardFromHand(int32_t cardID) {
    const auto found = std::ranges::find(_hand, cardID, [](const auto& card) { return card->CardID; });
    if (found == _hand.end()) return;
    // Keeps the card alive and at hand for the event, since erasing makes the iterator invalid.
    // The event comes last, so listeners that ask for HandSize get the new number. An unknown ID
    // raises nothing.
    const CardPointer card = *found;
    _hand.erase(found);
    PlayerHandCardRemoved.Raise(card);
}

void GalleryHand::Leave() {
    // Loops over a copy of the list, so removing from _hand meanwhile does no harm.
    for (const auto& card : Some(1)) RemoveCardFromHand(card->CardID);
}

// ---- cards on the display ----

GUICardAnimator* GalleryHand::Lay(Type how, const std::string& title, const CardPointer& card) {
    Display->SetList({card});
    Display->Show(how, title);
    // The pointer is to a card of the current display list. Whoever waits before using it has to
    // hold it in a Ref, as DrawCard does.
    return Display->GetCards().front()->CardAnimator.Get();
}

void GalleryHand::DisplayCards(const RecordList<ServerCard>& cards) {
    Display->SetList(MakeListObjects(cards));
    Display->Show(Type::Cast);
}
GUICardListDisplay* GalleryHand::DisplayCardsInfo(const std::string& title,
                                                  const RecordList<ServerCard>& cards) {
    Display->SetList(MakeListObjects(cards));
    Display->Show(Type::Info, title);
    return Display.Get();
}

void GalleryHand::PlayCard(const CardPointer& card) {
    // The card stays in the hand until the display calls back, and is then looked up by ID, so a
    // card that has left in the meantime is simply not found.
    Display->CastCard(card, true, [this, card] { RemoveCardFromHand(card->CardID); });
}

void GalleryHand::Play() {
    // The steps are chained by callbacks: play, then glimmer and cast, then hide. A null card
    // breaks the chain, and the display is held as a reference that is tested before use.
    const auto gone = [display = Display](GUICardAnimator* card) {
        if (card && display) display->Hide();
    };
    const auto cast = [gone](GUICardAnimator* card) {
        if (!card) return;
        card->ParentGUICard()->GlowManager->ShowCardCastGlimmer();
        card->PlayCastCard(gone);
    };
    Lay(Type::Replay, "", MakeCard())->PlayPlayCard(cast);
}
void GalleryHand::Place() { Lay(Type::Replay, "", MakeCard())->PlayPlace(); }
void GalleryHand::Turn() {
    // Reuses a card that is already laid out, so repeated clicks turn the same one to and fro.
    if (Display->GetCards().empty()) Lay(Type::Info, "", MakeCard());
    Display->GetCards().front()->CardAnimator->FlipCard();
}

void GalleryHand::Draw() {
    // Ends an unfinished draw first, or its later steps would run on while the display shows the
    // next card.
    _drawing.Stop();
    _drawing = engine::StartRoutineFor(*this, DrawCard(MakeCard()));
}
engine::Routine GalleryHand::DrawCard(CardPointer card) {
    // Held as a Ref because another button can replace the display's cards during the waits below.
    // If that happens, the routine ends and the card never joins the hand.
    const engine::Ref<GUICardAnimator> drawn = Lay(Type::Facedown, "You draw", card);
    co_await engine::Seconds(0.7);
    if (drawn) drawn->ShowFaceUp(true);
    co_await engine::Seconds(0.9);
    if (!drawn) co_return;
    drawn->PlayToHand([this, card](GUICardAnimator* shown) {
        if (!shown) return;
        Display->Hide();
        // Added only when the flight to the hand is over, and before the event, so that HandSize
        // already counts it.
        _hand.push_back(card);
        PlayerHandCardAdded.Raise(card);
    });
}

// ---- discards ----

void GalleryHand::ReplayDiscard(size_t count, bool own, bool blue) {
    CardDiscard discard{.UserID = own ? VaneNetwork::GetUserID() : 0, .ShatterBlue = blue};
    // A player's own discards come from the middle of the hand and may be fewer than asked for.
    // Those of the enemy are made on the spot, since there is no enemy hand.
    if (own) discard.Which = Some(count);
    while (!own && discard.Which.size() < count) discard.Which.push_back(MakeCard());
    Discards->ReplayDiscardedCards(discard, {});
}
void GalleryHand::Discard() { ReplayDiscard(2, true, false); }
void GalleryHand::IntoDeck() { ReplayDiscard(2, true, true); }
void GalleryHand::EnemyDiscards() { ReplayDiscard(3, false, false); }

void GalleryHand::Choose() {
    // The box asks for exactly two cards, which a smaller hand couldn't provide.
    if (_hand.size() < 2) return;
    Display->SetList(MakeListObjects(_hand));
    Display->ShowDiscard(2, [this](const RecordList<ServerCard>& chosen) {
        Discards->ReplayDiscardedCards({.UserID = VaneNetwork::GetUserID(), .Which = chosen}, {});
    });
}

// ---- taps ----

int32_t GalleryHand::ModalEnable(std::function<void()> tapped, float seconds) {
    // Replaces a callback that is still waiting, without calling it. With seconds at zero or below
    // no timer starts, and only a tap ends the wait.
    _tapped = std::move(tapped);
    _timer.Stop();
    if (seconds > 0) _timer = engine::StartRoutineFor(*this, TapAfter(seconds));
    TapCatcher->SetActive(true);
    // The number identifies this wait. It is never 0 at first use, as 0 means any wait in
    // ModalDisable.
    return ++_wait;
}
void GalleryHand::ModalDisable(int32_t wait) {
    // A late call with the number of an earlier wait is ignored, so it can't end the one that has
    // followed it.
    if (wait != 0 && wait != _wait) return;
    _tapped = nullptr;
    _timer.Stop();
    TapCatcher->SetActive(false);
}
void GalleryHand::Tap() {
    // Emptied before the call, so that a tap and the timer can't both run it, and the callback may
    // itself begin a new wait.
    if (const auto tapped = std::exchange(_tapped, nullptr)) tapped();
}
engine::Routine GalleryHand::TapAfter(float seconds) {
    co_await engine::RealSeconds(seconds);
    Tap();
}
