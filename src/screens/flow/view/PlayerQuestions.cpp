/*
 * Registers two answers with the driver: the player's possessions as JSON text, and the names of
 * component types that hold unsent changes. Both are handed over as functions, not as finished
 * text, and read the campaign and the list of holders when they run.
 */
#include "screens/flow/view/PlayerQuestions.h"

#include "engine/app/Driver.h"
#include "engine/authored/Registry.h"
#include "engine/core/Untold.h"
#include "engine/data/JsonWriter.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "state/clan/ServerClan.h"
#include "state/hub/GameManager.h"

#include <fmt/ranges.h>

#include <set>

namespace {

// Without a campaign the result is an empty object, `{}`, so a script can tell "nothing loaded"
// from a player with zero gold.
std::string Books() {
    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    engine::JsonWriter books;
    books.BeginObject();
    if (campaign) {
        books.Member("gold", campaign->Gold)
            .Member("gems", campaign->Gold2)
            .Member("goldw", campaign->GoldWar)
            .Member("clan", campaign->Clan ? campaign->Clan->ClanID : 0);
        books.Key("cards").BeginObject();
        for (const auto& [id, card] : campaign->Cards) books.Member(std::to_string(id), card->Number);
        books.EndObject().Key("decks").BeginObject();
        for (const auto& [id, deck] : campaign->Decks) {
            // The key is the id under which the campaign keeps the deck; name and cards come from
            // the display version.
            const ServerDeck& shown = deck->GetDisplayVersion();
            books.Key(std::to_string(id)).BeginObject().Member("name", shown.Name).Key("cards").BeginObject();
            for (const auto& [card, copies] : shown.CardIDs) books.Member(std::to_string(card), copies);
            // The first call closes the deck's cards, the second the deck itself.
            books.EndObject().EndObject();
        }
        books.EndObject();
    }
    return books.EndObject().Text();
}

std::string Untold() {
    // The set sorts the names and drops repeats: three holders of one type give one name.
    std::set<std::string> names;
    for (const engine::Component* holder : engine::Untold::Holders())
        if (const engine::Type* type = holder->AuthoredType()) names.insert(type->Name());
    return fmt::format("{}", fmt::join(names, " "));
}

}  // namespace

void PlayerQuestions::Answer() {
    engine::Driver::Tell("books", Books);
    engine::Driver::Tell("untold", Untold);
}
