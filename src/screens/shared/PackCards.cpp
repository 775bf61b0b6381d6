/*
 * Runs the box of won cards from the request to the last tap. ShowLoading opens it empty and
 * counts requests; ShowCards either lays a pack at once or queues it, behind the pack on the
 * screen or behind a running battle. Lay resets the box and starts Deal, which puts the cards face
 * down; each tap runs TurnOver, and the last card turned leads to the continue button. ClickDone
 * closes the box, calls the pack's callback and lays the next waiting pack. The flag _isDealt
 * decides between these ways, so Lay sets it and OnHide clears it.
 */
#include "screens/shared/PackCards.h"

#include "cards/hookins/HookInCardOnTop.h"
#include "cards/lists/GUICardList.h"
#include "cards/widget/CardExtraEffect.h"
#include "cards/widget/CardGlowManager.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/OneOnly.h"
#include "foundation/look/CardConfig.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/sound/SoundConfig.h"
#include "gui/buttons/GUIButton.h"
#include "gui/elements/UIFader.h"
#include "gui/screens/GUIRoot.h"
#include "screens/shared/CardAmount.h"
#include "screens/shared/MusicOnce.h"
#include "screens/shared/PanelLoadLevel.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "state/upward/RunningBattle.h"

#include <algorithm>
#include <iterator>
#include <utility>

AUTHORED(PackCards, GUIElement, FaderBlack, FaderAll, CardList, ButtonContinue, Waiting, Hint, ShowStinger,
         HideSound, DoneButtonDelay, DelayMusic, DelayCards, ClickBeside, ClickDone, EnableDoneButton,
         FadeDone);

engine::Ref<PackCards> PackCards::Instance;

namespace {

using Glow = CardGlowManager;

constexpr int32_t Epic = 3;       // the rarity from which on a card flares up
constexpr float TurnTime = 0.3F;  // seconds until the face of a turning card is seen
constexpr double Breath = 1.1;    // seconds after a rare card until the next one turns over
constexpr double LongestWait = 10;

struct Light {
    Glow::GlowColorOption Color{};
    Glow::GlowAnimationOption Animation{};
    float Opacity = 0;
};

// The light behind a card: the rarer the card, the brighter.
Light LightOf(const ServerCard& card) {
    using enum Glow::GlowColorOption;
    using enum Glow::GlowAnimationOption;
    // Indexed by rarity, 0 to 4. Rarities outside are clamped: 7 gets the gold light of 4, and -1
    // gets the first entry, whose opacity of 0 shows no light.
    static constexpr Light Lights[] = {
        {Blue, Slow, 0}, {Green, Slow, 0.7F}, {Blue, Slow, 1}, {Death, Fast, 1}, {Gold, Fast, 1}};
    if (!card.IsRealCardType()) return {Gold, Slow, 0.6F};
    return Lights[std::clamp<int32_t>(card.Rarity, 0, static_cast<int32_t>(std::size(Lights)) - 1)];
}

}  // namespace

void PackCards::DoAwake() {
    if (engine::BecomeInstance(*this)) Host().SetActive(false);
}

// ---- opening ----------------------------------------------------------------------------------------------

void PackCards::Open(bool waits) {
    // Read before anything changes: if the box is already dark, as when cards follow ShowLoading,
    // the black must not fade in again from 0.
    const bool wasDark = FaderBlack->Host().IsActiveInTree();
    // Also ends a LetGo that still waits; otherwise its connection error would appear over cards
    // that have come in time.
    StopRoutines();
    CancelCalls();
    GUIRoot::Instance->RegisterModalScreen(*this);
    CardList->Clear();
    ButtonContinue->SetActive(false);
    Waiting->SetActive(waits);
    if (Hint) Hint->SetActive(false);
    FaderAll->SetOpacity(1);
    if (!wasDark) FaderBlack->Fade(0, 1, 0, 0.8F, true);
}

void PackCards::ShowLoading(GUICard*) {
    engine::LogInfo("PACK CARDS: SHOW LOADING");
    // Only the first request opens the box, later ones just raise the count. With two requests,
    // the first StopLoading leaves 1 and the box stays; the second leaves 0 and closes it. While
    // cards are dealt, requests are not counted at all.
    if (_isDealt || ++_awaited > 1) return;
    Open(true);
    StartRoutine(LetGo());
}

engine::Routine PackCards::LetGo() {
    co_await engine::RealSeconds(LongestWait);
    GUIRoot::Instance->ShowConnectionError("Waiting for the server. Your cards will appear here.");
    if (!_isDealt) Hide();
}

void PackCards::StopLoading() {
    // Kept at 0 or above, because a request can still fail after LetGo has closed the box and
    // OnHide has reset the count.
    _awaited = std::max(_awaited - 1, 0);
    if (!_isDealt && _awaited == 0) Hide();
}

void PackCards::ShowCards(const RecordList<ServerCard>& cards, Callback done) {
    RecordList<ServerCard> dealt = cards;
    std::erase(dealt, nullptr);  // a reward without a card is null
    if (dealt.empty()) {
        // An answer without cards counts as a request that brought none, so the loading box
        // doesn't stay open for it.
        StopLoading();
        if (done) done();
        return;
    }
    if (_isDealt) {
        _next.push_back({std::move(dealt), std::move(done)});
        return;
    }
    // Only a closed box waits for the battle. One that is already open for loading gets its cards
    // at once.
    if (!Host().IsActive() && IsBusy()) {
        _afterBattle.push_back({std::move(dealt), std::move(done)});
        // The first pack starts the one waiting routine; packs that come later are found by it in
        // the same queue.
        if (_afterBattle.size() == 1) engine::StartRoutineFor(Host(), LayAfterBattle());
        return;
    }
    Lay(std::move(dealt), std::move(done));
}

bool PackCards::IsBusy() {
    const PanelLoadLevel* load = PanelLoadLevel::Instance.Get();
    return RunningBattle::Instance().CurrentBattle() != 0 || (load && load->IsLoading());
}

engine::Routine PackCards::LayAfterBattle() {
    co_await engine::Until([] { return !IsBusy(); });
    // The queue is emptied before the loop, since ShowCards may add to it again. Of three packs
    // the first is laid at once, and the other two move to _next because _isDealt is then set.
    for (const Pack& pack : std::exchange(_afterBattle, {})) ShowCards(pack.Cards, pack.Done);
}

void PackCards::Lay(RecordList<ServerCard> cards, Callback done) {
    Open(false);
    _isDealt = true;
    _doneCallback = std::move(done);
    _cardCount = static_cast<int32_t>(cards.size());
    _breathEnd = 0;
    ButtonContinue->SetEnabled(false, true);
    // Both callbacks are set before Deal fills the list, so that they already apply to the new
    // cards.
    CardList->ClickCallback = [this](ListItem& item) { ClickCard(item); };
    CardList->AdjustItemPost = {[](ListItem& item, int, int) {
        auto& card = dynamic_cast<GUICard&>(item);
        card.HideInfoButton = true;
        if (card.InfoButton) card.InfoButton->SetActive(false);
    }};
    StartRoutine(Deal(std::move(cards)));
}

// ---- dealing ----------------------------------------------------------------------------------------------

engine::Routine PackCards::Deal(RecordList<ServerCard> cards) {
    co_await engine::Seconds(DelayMusic);
    PlayMusicOnce(ShowStinger, 0);
    co_await engine::Seconds(DelayCards);
    ButtonContinue->SetActive(true);
    if (Hint) Hint->SetActive(true);
    CardList->SetList(MakeListObjects(cards));
    CardList->ShareRow();
    for (GUICard* card : CardList->GetCards()) TurnDown(*card);
}

void PackCards::TurnDown(GUICard& card) {
    card.CardAnimator->ShowFaceUp(false);
    card.CardAnimator->PlayPopIn();
    // Each card gets the same glow while face down, so its light doesn't give the rarity away.
    // Celebrate sets the real one.
    card.GlowManager->SetGlowStyle(Glow::GlowColorOption::Gold, Glow::GlowAnimationOption::Fast, 1);
    card.SetGlowing(true);
    if (card.Card->ReplaceCard) HookIn::AddToCard(*CardConfig::Instance->CardReplacedHookInTemplate, card);
}

void PackCards::ClickCard(ListItem& item) {
    auto* card = dynamic_cast<GUICard*>(&item);
    if (!card) return;
    card->ButtonEnabled(false);  // each card turns over only once
    StartRoutine(TurnOver(*card));
}

void PackCards::ClickBeside() {
    // Takes the first card whose button is still on; ClickCard switches that button off, so
    // repeated taps go through the cards in list order.
    for (GUICard* card : CardList->GetCards())
        if (card->Button && card->Button->IsOn()) return ClickCard(*card);
}

// A card that is tapped right after a rare one waits, so that the player sees the rare one.
engine::Routine PackCards::TurnOver(engine::Ref<GUICard> card) {
    // Checked again after each wait, because several tapped cards may wake together. If a rare
    // card turns at 10.0, two others wait until 11.1; if the first of them is rare too, it moves
    // the end to 12.2 and the second goes on waiting.
    while (engine::Clock::Time() < _breathEnd)
        co_await engine::Until([this] { return engine::Clock::Time() >= _breathEnd; });
    // The list may have been cleared during the wait, and the card with it.
    if (!card) co_return;
    SoundConfig::Play(&SoundConfig::RevealCard, 0.8F);
    const int32_t number = card->Card->Number;
    // Grey if the player gets no copy. Money and heroes have no copies.
    card->SetEnabled(number > 0 || !card->Card->IsRealCardType());
    card->CardAnimator->FlipCard();
    Celebrate(*card);
    ShowCardAmount(*card, number);
    if (auto* onTop = card->GetHookIn<HookInCardOnTop>()) onTop->ShowCard();
    // Counts turned cards, not taps: with three cards it goes 2, 1, 0, and only the last one goes
    // on to release the continue button.
    if (--_cardCount > 0) co_return;
    if (Quillvane::GameManager::Instance) Quillvane::GameManager::Instance->NoteSeen();
    if (Hint) Hint->SetActive(false);
    CallLater(DoneButtonDelay, &PackCards::EnableDoneButton);
}

void PackCards::Celebrate(GUICard& card) {
    const Light light = LightOf(*card.Card);
    card.GlowManager->SetGlowStyle(light.Color, light.Animation, light.Opacity);
    if (!card.Card->IsRealCardType() || card.Card->Rarity < Epic) return;
    // The flare is delayed until the face can be seen. The pause set below then holds back the
    // next card.
    CardExtraEffect::AddToCard(*CardConfig::Instance->GlowExtraEffectHookIn, card)->PlayFlareUp(TurnTime);
    _breathEnd = engine::Clock::Time() + Breath;
}

// ---- closing ----------------------------------------------------------------------------------------------

void PackCards::EnableDoneButton() { ButtonContinue->SetEnabled(true, true); }

void PackCards::ClickDone() {
    AudioUtil::PlayClip2D(HideSound, 1);
    // Taken out before Hide, because OnHide drops the callback.
    const Callback done = std::exchange(_doneCallback, nullptr);
    Hide();  // before `done`, which may open the next pack in this box
    if (done) done();
    // If the callback has laid a pack itself, the queue waits until that one is done.
    if (_isDealt || _next.empty()) return;
    Pack next = std::move(_next.front());
    _next.pop_front();
    Lay(std::move(next.Cards), std::move(next.Done));
}

void PackCards::FadeDone() {
    CardList->Clear();
    // Exchanged for null before the call, so the callback can't run a second time from here or
    // from ClickDone.
    if (const Callback done = std::exchange(_doneCallback, nullptr)) done();
}

// Leaves _next and _afterBattle alone: their packs have not been shown yet and must outlive the
// closing of the box.
void PackCards::OnHide() {
    CancelCalls();
    _isDealt = false;
    _awaited = 0;
    CardList->Clear();
    FaderBlack->SetOpacity(0);
    _doneCallback = nullptr;
}
