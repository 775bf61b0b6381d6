#include "screens/shared/DeckForArea.h"

#include "engine/core/Log.h"
#include "engine/data/Preferences.h"
#include "engine/ui/Label.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "net/session/VaneNetwork.h"
#include "screens/shared/DeckSelectItem.h"
#include "screens/shared/DeckSelector.h"
#include "screens/shared/Resting.h"
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/hub/GameManager.h"

namespace {

constexpr std::string_view WithoutFighters = "nwa", Alone = "alone";  // ids of challenges

std::vector<std::string> Requirements(const ServerArea& area, const DeckSelector& selector) {
    std::vector<std::string> lines;
    if (area.DeckSizeMin > 0)
        lines.push_back(fmt::format(
            "Deck of {}+ cards required{}", area.DeckSizeMin,
            area.DeckSizeMinPerHero < 1 ? "." : fmt::format(", {} per hero.", area.DeckSizeMinPerHero)));
    if (area.RequiredHeroID > 0) lines.push_back("Required Hero: " + area.RequiredHeroName);
    std::string classes;
    for (const HeroClass hero : selector.RequireNoClass)
        Util::AddWithSeparator(classes, engine::EnumName(hero), ", ");
    if (!classes.empty()) lines.push_back(classes + " not allowed");
    if (selector.MostHeroes == 1) lines.emplace_back("One hero only.");
    return lines;
}

}  // namespace

void DeckForArea::Offer(DeckSelector& selector, engine::Label& text, const ServerArea& area,
                        const std::string& challenge) {
    selector.RequireHeroID = area.RequiredHeroID;
    selector.RequireLevel = area.RequiredLevel();
    selector.RequireDeckSize = area.DeckSizeMin;
    selector.RequireNoClass.clear();
    if (challenge == WithoutFighters) selector.RequireNoClass = {HeroClass::Fighter};
    selector.MostHeroes = challenge == Alone ? 1 : -1;
    selector.UpdateDecks();

    const auto requirements = Requirements(area, selector);
    std::string title = "<smallcaps><b>Select Deck</b></smallcaps>";
    if (!requirements.empty()) title += fmt::format("\n<size=-20>{}</size>", fmt::join(requirements, "\n"));
    text.SetText(std::move(title));
}

bool DeckForArea::Fits(const ServerDeck& deck, const std::string& challenge) {
    return challenge != Alone || deck.Heroes.size() <= 1;
}

void DeckForArea::Take(const DeckSelectItem& entry, const ServerArea& area,
                       std::function<void(int32_t deckID)> taken) {
    const auto deck = Quillvane::GameManager::Campaign()->Decks.Get(entry.DeckID);
    if (entry.Locked || !deck || !deck->Valid) return engine::LogInfo("INVALID DECK");
    if (Resting::Stops(deck.get(), &area)) return;
    const auto take = [deckID = entry.DeckID, taken = std::move(taken)] {
        VQPlayerPrefs::SetInt("lastUsedDeck_" + std::to_string(VaneNetwork::GetUserID()), deckID);
        engine::DevicePreferences().Save();
        taken(deckID);
    };
    if (area.DeckSizeMinPerHero < 1 || deck->HasMinClassCardsPerHero(area.DeckSizeMinPerHero)) return take();
    MessageBox::Instance->Show(
        "Deck Size",
        fmt::format("Your deck contains less than {} class cards per hero, so basic cards will be added.\n"
                    "Continue anyway?",
                    area.DeckSizeMinPerHero),
        true, take);
}
