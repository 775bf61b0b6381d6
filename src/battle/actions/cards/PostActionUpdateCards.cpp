/*
 * Writes new values into cards in play, then refreshes their heroes and the selection info. One
 * class serves four action codes, and Prepare tells each which field to write. Markers are written
 * in two steps: AnnounceMarkers sets MarkersTemp ahead of time, and OnPerform sets Markers. Cards
 * that become active may then be shown one after another before the action ends.
 */
#include "battle/actions/cards/PostActionUpdateCards.h"

#include "battle/actions/cards/CardChange.h"
#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleBoard.h"
#include "battle/board/BattlePanel.h"
#include "battle/figures/units/GameHero.h"
#include "state/cards/ServerCard.h"

using CardStatType = PostActionUpdateCards::CardStatType;

namespace {

template <CardStatType Stat>
void Prepare(PostActionUpdateCards& update, const engine::Json&) {
    // AnnounceMarkers reads ActionData, so that must be filled before this runs.
    update.CardStat = Stat;
    if (Stat == CardStatType::Markers) update.AnnounceMarkers();
}

POST_ACTION("exc", PostActionUpdateCards, Prepare<CardStatType::Exhausted>);
POST_ACTION("iac", PostActionUpdateCards, Prepare<CardStatType::Inactive>);
POST_ACTION("ce", PostActionUpdateCards, Prepare<CardStatType::ExpireCount>);
POST_ACTION("cm", PostActionUpdateCards, Prepare<CardStatType::Markers>);

// Calls `each` for every card in play that the data name, with its new value.
template <class Each>
void ForEachCard(const engine::Json& data, Each each) {
    for (const engine::Json& text : data.Elements()) {
        // The first number is the card's id, the second its new value. Entries that give no
        // numbers, or name a card that is not in play, are skipped.
        const CardChange::Numbers numbers = CardChange::ReadNumbers(text);
        if (const auto card = numbers ? CardChange::InPlay((*numbers)[0]) : nullptr)
            each(card, (*numbers)[1]);
    }
}

}  // namespace

void PostActionUpdateCards::AnnounceMarkers() {
    ForEachCard(ActionData, [this](const CardPointer& card, int32_t value) {
        // If Markers is 3 and 5 is announced, the two fields differ until Update runs, and
        // ShowTriggerCard waits longer for such a card.
        card->MarkersTemp = value;
        _announced.insert(card->CardID);
    });
}

void PostActionUpdateCards::Update(ServerCard& card, int32_t value) const {
    switch (CardStat) {
        case CardStatType::Exhausted:
            card.Exhausted = value == 1;
            break;
        case CardStatType::Inactive:
            card.Inactive = value == 1;
            break;
        case CardStatType::Markers:
            // MarkersTemp is left alone for announced cards, since a later update may have
            // announced a newer value: with 5 and then 7 announced, the first update sets Markers
            // to 5 while MarkersTemp stays 7.
            card.Markers = value;
            // AnnounceMarkers did not set this card's markers: the card has come into play since.
            if (!_announced.contains(card.CardID)) card.MarkersTemp = value;
            break;
        case CardStatType::ExpireCount:
            card.ExpireCount = value;
            break;
    }
}

void PostActionUpdateCards::OnPerform(bool) {
    std::set<int32_t> updatedHeroes;
    RecordList<ServerCard> activated;
    ForEachCard(ActionData, [&](const CardPointer& card, int32_t value) {
        // Must be read before Update, which may overwrite it.
        const bool wasInactive = card->Inactive;
        Update(*card, value);
        if (wasInactive && !card->Inactive && card->HasMod("soa")) activated.push_back(card);
        // A set, so a hero with several updated cards is refreshed once, after all of them have
        // changed.
        updatedHeroes.insert(card->InPlayTargetID);
        BattleBoard::CardInPlayUpdated.Raise(card);
    });
    for (const int32_t id : updatedHeroes)
        if (GameHero* hero = BattleBoard::Instance().GetHero(id)) hero->RefreshStats();
    BattlePanel::Instance().UpdateSelectInfo(false);
    if (activated.empty())
        ActionCompleted();
    else
        engine::StartRoutineFor(*this, ShowActivation(std::move(activated), Completion()));
}

engine::Routine PostActionUpdateCards::ShowActivation(RecordList<ServerCard> cards, Callback done) {
    for (const CardPointer& card : cards) {
        const HeroRef hero = CardChange::HeroOf(*card);
        if (!hero) continue;
        // Waiting for each showing keeps two cards from using the same display at once.
        engine::RoutineHandle shown =
            engine::StartRoutineFor(*this, ShowTriggerCard(card, hero, Trigger::Activation));
        co_await shown;
    }
    done();
}
