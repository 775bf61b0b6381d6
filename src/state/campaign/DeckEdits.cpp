/*
 * Keeps one Setting for each deck, with the deck's contents as a single text, and holds the
 * campaign's working copies in step with it. Screens change a deck's Work; Take turns that into
 * the setting's wanted text and Save sends it. What the server tells comes in through Learn, and
 * Merge combines it with the player's changes. Show then carries the setting's state back to the
 * campaign's deck, as Work and Saving.
 */
#include "state/campaign/DeckEdits.h"

#include "foundation/text/Util.h"
#include "state/campaign/DeckMerger.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "state/upward/Records.h"

#include <algorithm>
#include <set>

namespace {

// The only key of each setting's fields, so a deck is compared and merged as a whole.
constexpr const char* Party = "party";

// An empty text is not parsed and gives a newly made deck.
std::shared_ptr<ServerDeck> Read(const std::string& text) {
    auto deck = std::make_shared<ServerDeck>();
    if (!text.empty()) deck->UpdateFromJSON(engine::Json::Parse(text));
    return deck;
}

// Whether the server has stored the edited deck. It may have added cards for a hero who has joined the party
// without any, and drops cards that no hero of the deck can play.
bool HasArrived(const ServerDeck& before, const ServerDeck& edited, const ServerDeck& deck) {
    // The edited deck borrows the stored card list, so that the next comparison is strict about
    // name, heroes and equipment only. The cards get the looser test further down.
    ServerDeck same = edited;
    same.CardIDs = deck.CardIDs;
    if (DeckMerger::Write(same) != DeckMerger::Write(deck)) return false;
    const ServerCampaign* campaign = Records::Campaign();
    const auto classOf = [&](int32_t id) {
        const auto card = campaign ? campaign->GetCard(id, true) : nullptr;
        return card ? card->Class : HeroClass::None;
    };
    // Classes of the edited deck that had cards before or after the edit. A class without cards in
    // both is left out, so cards that the server has added for it don't count as a difference.
    std::set<HeroClass> chosen;
    for (const ServerDeck* chosenIn : {&before, &edited})
        for (const auto& [id, copies] : chosenIn->CardIDs)
            if (const HeroClass hero = classOf(id); edited.Classes.Has(hero)) chosen.insert(hero);
    // Copies that the player no longer owns don't count as missing.
    const auto copiesIn = [&](const ServerDeck& one, int32_t id) {
        const auto card = campaign ? campaign->GetCard(id, true) : nullptr;
        // With 3 copies in the edit but 2 owned, both sides are capped at 2, so a stored deck with
        // 2 copies matches.
        return card ? std::min(one.CardIDs.Get(id), card->Number) : one.CardIDs.Get(id);
    };
    const auto isIn = [&](const ServerDeck& all) {
        return std::ranges::all_of(all.CardIDs, [&](const auto& entry) {
            const int32_t id = entry.first;
            return !chosen.contains(classOf(id)) || copiesIn(edited, id) == copiesIn(deck, id);
        });
    };
    // Both directions are needed: the first finds cards that the stored deck lacks, the second
    // cards that it has beyond the edit.
    return isIn(edited) && isIn(deck);
}

// Sends the whole wanted deck and not the difference, which is why the earlier fields go unused.
PackagePointer Order(const Setting::Fields&, const Setting::Fields& wanted) {
    const auto deck = Read(wanted.at(Party));
    PackagePointer package = VanePackage::Make("play", OrderKind::Setting);
    package->AddValue("a", "deck");
    deck->AddToVanePackage(*package, "");
    package->SyncLockKey = "deckSave" + std::to_string(deck->DeckID);
    package->CallbackSuccess = [](VanePackage& reply) {
        // A reply without "deck" counts as an error even though the call came through, and the
        // campaign's deck is then left alone.
        reply.Error = !reply.ResponseJSON.Has("deck");
        ServerCampaign* campaign = Records::Campaign();
        if (!reply.Error && campaign) campaign->UpdateDeckFull(reply.ResponseJSON["deck"], &reply);
    };
    return package;
}

}  // namespace

Setting& DeckEdits::Of(int32_t deck) {
    // Looks up the name at each call, as the player may have renamed the party; one without a name
    // goes by its number.
    const auto called = [this, deck] {
        const auto shown = Read(Of(deck).Shown(Party));
        return "party " + Util::Foreign(shown->Name.empty() ? std::to_string(deck) : shown->Name);
    };
    // try_emplace returns the existing setting on later calls, and a std::map keeps references to
    // it valid when others are added. The callbacks hold `this`, so this object must not move
    // while it has settings.
    return _settings
        .try_emplace(deck,
                     Setting::Ways{.Record = "party" + std::to_string(deck) + "of",
                                   .Title = "Party",
                                   .Called = called,
                                   .Refused = "Deck Save Failed",
                                   .Order = &Order,
                                   .Gather = [this, deck] { Gather(deck); },
                                   .Changed = [this, deck] { Show(deck); },
                                   .Merge = [this](const auto& before, const auto& wanted,
                                                   const auto& now) { return Merge(before, wanted, now); },
                                   .IsSame =
                                       [](const auto& before, const auto& sent, const auto& told) {
                                           return HasArrived(*Read(before), *Read(sent), *Read(told));
                                       }})
        .first->second;
}

// ---- what the server tells --------------------------------------------------------------------------------

void DeckEdits::Learn(const RecordTable<ServerDeck>& decks) {
    // Stores what the screens have changed before the server's version is learned, so that the
    // merge starts from the latest edits.
    Keep(decks);
    for (const auto& [id, deck] : decks) {
        Learn(*deck);
        if (Of(id).IsEdited()) Show(id);  // also unsent edits of an earlier run
    }
    // Has to wait for the whole loop: Merge may add homeless parties, and a place is judged by
    // whether its setting is edited.
    PlaceHomeless(decks);
}

void DeckEdits::Learn(const ServerDeck& deck) { Of(deck.DeckID).Learn({{Party, DeckMerger::Write(deck)}}); }

Setting::Choice DeckEdits::Merge(const std::string& before, const std::string& wanted,
                                 const std::string& now) {
    const auto seen = Read(before), edited = Read(wanted), there = Read(now);
    // A party built on a free place does not overwrite one that another device has put there meanwhile.
    if (seen->IsEmpty() && !there->IsEmpty() && !edited->IsEmpty()) {
        // The other device's party keeps this place, and the player's waits until PlaceHomeless
        // looks for a free one.
        _homeless.push_back(wanted);
        return {now};
    }
    const DeckMerger changes(*seen, *edited, *there);
    return {DeckMerger::Write(*changes.Merged()), changes.HasLost()};
}

void DeckEdits::PlaceHomeless(const RecordTable<ServerDeck>& decks) {
    const ServerCampaign* campaign = Records::Campaign();
    // Takes the list out first, so that a party added while this loop runs goes into the new list
    // and does not disturb the iteration.
    for (const std::string& party : std::exchange(_homeless, {})) {
        const auto deck = Read(party);
        const auto place = std::ranges::find_if(decks, [&](const auto& entry) {
            // A place filled earlier in this loop still looks empty in `decks`, so the tests for a
            // working copy and for edits have to rule it out.
            return campaign && entry.first <= campaign->DecksAvailable && entry.second->IsEmpty() &&
                   !entry.second->Work && !Of(entry.first).IsEdited();
        });
        if (place == decks.end()) {
            Records::Instance->Tell({.Title = "Party",
                                     .Text = "Your party " + Util::Foreign(deck->GetPrintName()) +
                                             " was not saved: all places are taken."});
            continue;
        }
        // The written text contains the deck's number, so the party must take that of its new
        // place before Write.
        deck->DeckID = place->first;
        Of(place->first).Set({{Party, DeckMerger::Write(*deck)}});
        Of(place->first).Save();
        Show(place->first);
    }
}

// ---- the working copies -----------------------------------------------------------------------------------

void DeckEdits::Keep(const RecordTable<ServerDeck>& decks) {
    for (const auto& [id, deck] : decks)
        if (deck->Work) Take(*deck);
}

// Needs a working copy, as Work is dereferenced. Keep and Gather test for it; Save leaves that to
// its caller.
Setting& DeckEdits::Take(const ServerDeck& deck) {
    // Shares the object, so later edits on a screen also show in _copies, while the setting gets
    // the text of this moment only.
    _copies[deck.DeckID] = deck.Work;
    Setting& setting = Of(deck.DeckID);
    // Seen is the deck's text that Show noted on the copy while no edit was open. It goes along as
    // the state from which the edit started.
    setting.Set({{Party, DeckMerger::Write(*deck.Work)}}, {{Party, deck.Work->Seen}});
    return setting;
}

void DeckEdits::Gather(int32_t id) {
    const ServerCampaign* campaign = Records::Campaign();
    if (const auto deck = campaign ? campaign->Decks.Get(id) : nullptr; deck && deck->Work) Take(*deck);
}

void DeckEdits::Save(const ServerDeck& deck) {
    Take(deck).Save();
    Show(deck.DeckID);
}

// The campaign's deck has a working copy until the server has confirmed the player's changes.
void DeckEdits::Show(int32_t id) {
    ServerCampaign* campaign = Records::Campaign();
    const auto deck = campaign ? campaign->Decks.Get(id) : nullptr;
    if (!deck) return;
    const Setting& setting = Of(id);
    // Noted now because Saving may change below, and the event is due only when saving ends.
    const bool wasSaving = deck->Saving != nullptr;
    std::shared_ptr<ServerDeck>& copy = _copies[id];
    if (setting.IsEdited()) {
        // Puts back the copy kept here if the campaign's deck has none, so that a screen still
        // editing it and the campaign work on one object.
        if (!deck->Work) deck->Work = copy;
        copy = deck->StartDraftVersion();
        // Changes the copy in place and only if the text differs, so that whoever holds it sees
        // the merged contents.
        if (const std::string& text = setting.Shown(Party); text != DeckMerger::Write(*copy)) {
            copy->UpdateFromJSON(engine::Json::Parse(text));
            // The text does not contain Valid, so it is taken from the campaign's deck.
            copy->Valid = deck->Valid;
        }
        copy->Changed = true;
        // An edit that is not under way yet has Work but no Saving.
        deck->Saving = setting.IsUnderWay() ? copy : nullptr;
    } else {
        // A screen may go on with the old copy. Its next edits then count from the text that the
        // deck has now.
        if (copy) copy->Seen = DeckMerger::Write(*deck);
        deck->Work = deck->Saving = nullptr;
    }
    // Lists show the deck as being saved until this event.
    if (wasSaving && !deck->Saving) campaign->ServerDeckUpdated.Raise();
}
