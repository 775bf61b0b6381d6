#include "state/decks/DeckEdits.h"

#include "engine/core/Log.h"
#include "engine/data/JsonWriter.h"
#include "engine/data/Preferences.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "foundation/text/Util.h"
#include "net/session/VaneNetwork.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/decks/ServerDeck.h"
#include "state/hub/GameManager.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <map>

using Quillvane::GameManager;

namespace {

// As the server writes a deck. The same contents give the same text.
std::string Written(const ServerDeck& deck) {
    engine::JsonWriter text;
    text.BeginObject()
        .Member("ID", deck.DeckID)
        .Member("n", deck.Name)
        .Member("hs", fmt::format("{}", fmt::join(deck.HeroIDs, "|")))
        .Key("heq")
        .BeginArray();
    for (int slot = 0; slot < ServerDeck::HeroSlots; ++slot) {
        text.BeginArray();
        for (int place = 0; place < ServerHeroEquipment::Places; ++place)
            text.Value(deck.GetHeroEquipmentID(slot, place));
        text.EndArray();
    }
    std::string cards;
    for (const auto& [id, copies] : std::map(deck.CardIDs.begin(), deck.CardIDs.end()))
        cards += fmt::format("{}{}={}", cards.empty() ? "" : ";", id, copies);
    return text.EndArray().Member("cards", cards).EndObject().Text();
}

// The server may have added cards of a new hero, and takes none that nobody in the deck can play.
bool HasArrived(const ServerDeck& edited, const ServerDeck& deck) {
    ServerDeck same = edited;
    same.CardIDs = deck.CardIDs;
    const ServerCampaign* campaign = GameManager::Campaign();
    return Written(same) == Written(deck) && std::ranges::all_of(edited.CardIDs, [&](const auto& entry) {
               const auto card = campaign ? campaign->GetCard(entry.first, true) : nullptr;
               return !card || !edited.Classes.Has(card->Class) ||
                      deck.CardIDs.Get(entry.first) >= entry.second;
           });
}

// The line of a refused save would come and go behind the loading screen.
void TellUnlessArrived(const ServerDeck& edited, const ServerDeck& deck) {
    if (!GameManager::Instance || HasArrived(edited, deck)) return;
    GameManager::Instance->Tell(
        {.Title = "Party",
         .Text = fmt::format("What you changed in {} before the game was closed could not be saved.",
                             Util::Foreign(edited.GetPrintName()))});
}

}  // namespace

void DeckEdits::Restore(const RecordTable<ServerDeck>& decks) {
    const std::string key = "deckEdits" + std::to_string(VaneNetwork::GetUserID());
    if (key == _key) return;
    _key = key;
    _kept = VQPlayerPrefs::GetString(_key);
    if (_kept.empty()) return;
    engine::Guard("edited decks of the last time", [&] {
        for (const engine::Json& left : engine::Json::Parse(_kept).Elements())
            if (const auto deck = decks.Get(left["to"]["ID"].Int())) Resume(*deck, left["from"], left["to"]);
    });
    Keep(decks);
}

void DeckEdits::Resume(ServerDeck& deck, const engine::Json& from, const engine::Json& to) {
    const auto edited = deck.Copy();
    edited->UpdateFromJSON(to);
    edited->Valid = deck.Valid;
    edited->Changed = true;
    _resumed.push_back(edited);
    if (from.ToCompact() == Written(deck)) deck.SaveEdits(edited);
}

void DeckEdits::Keep(const RecordTable<ServerDeck>& decks) {
    if (_key.empty()) return;
    std::erase_if(_resumed, [&](const auto& edited) {
        const auto deck = decks.Get(edited->DeckID);
        if (deck && deck->Work) return false;
        if (deck) TellUnlessArrived(*edited, *deck);
        return true;
    });
    engine::JsonWriter edits;
    edits.BeginArray();
    bool isAny = false;
    for (const auto& [id, deck] : decks) {
        if (!deck->Work || deck->Work->EqualsContents(*deck)) continue;
        isAny = true;
        edits.BeginObject()
            .Member("from", engine::Json::Parse(Written(*deck)))
            .Member("to", engine::Json::Parse(Written(*deck->Work)))
            .EndObject();
    }
    const std::string text = isAny ? edits.EndArray().Text() : "";
    if (text == _kept) return;
    _kept = text;
    VQPlayerPrefs::SetString(_key, text);
    engine::DevicePreferences().Save();
}
