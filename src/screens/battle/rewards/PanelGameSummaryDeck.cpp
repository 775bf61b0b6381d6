// Another deck for the next battle of the area.
#include "battle/scene/LevelManager.h"
#include "engine/data/Preferences.h"
#include "engine/ui/Label.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "net/session/VaneNetwork.h"
#include "screens/battle/rewards/PanelGameSummary.h"
#include "screens/shared/DeckSelectItem.h"
#include "screens/shared/DeckSelector.h"
#include "screens/shared/PanelLoadLevel.h"
#include "state/battles/ChallengeMode.h"
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerCampaign.h"
#include "state/decks/ServerDeck.h"
#include "state/hub/GameManager.h"

using Quillvane::GameManager;

void PanelGameSummary::OnStart() {
    SwitchDeckSelector->Init([this](DeckSelectItem& item) { ClickDeck(item); });
}

std::shared_ptr<ServerArea> PanelGameSummary::Area() const {
    const ServerCampaign* campaign = GameManager::Campaign();
    return _game && campaign ? campaign->GetArea(_game->AreaID) : nullptr;
}

bool PanelGameSummary::AllowSwitchDeck() const {
    const auto area = Area();
    return area && area->AllowDeckSelect && GameManager::Campaign()->ValidDecks().size() > 1;
}

// A line for each.
std::string PanelGameSummary::DeckRequirements(const ServerArea& area) const {
    std::string lines;
    if (area.DeckSizeMin > 0)
        lines += fmt::format(
            "\nDeck of {}+ cards required{}", area.DeckSizeMin,
            area.DeckSizeMinPerHero < 1 ? "." : fmt::format(", {} per hero.", area.DeckSizeMinPerHero));
    if (area.RequiredHeroID > 0) lines += "\nRequired Hero: " + area.RequiredHeroName;
    std::string classes;
    for (const HeroClass hero : SwitchDeckSelector->RequireNoClass)
        Util::AddWithSeparator(classes, engine::EnumName(hero), ", ");
    return classes.empty() ? lines : lines + "\n" + classes + " not allowed";
}

void PanelGameSummary::ClickContinueDeckSwitch() {
    const auto area = Area();
    if (!area) return;
    DeckSelector& selector = *SwitchDeckSelector;
    selector.RequireHeroID = area->RequiredHeroID;
    selector.RequireLevel = area->RequiredLevel();
    selector.RequireDeckSize = area->DeckSizeMin;
    selector.RequireNoClass.clear();
    if (_game->ChallengeMode && _game->ChallengeMode->ID == "nwa")
        selector.RequireNoClass = {HeroClass::Fighter};
    selector.UpdateDecks();

    const std::string requirements = DeckRequirements(*area);
    SwitchDeckSelectorText->SetText("<smallcaps><b>Select Deck</b></smallcaps>" +
                                    (requirements.empty() ? "" : "<size=-20>" + requirements + "</size>"));
    PanelDeckSelect->Show();
}

void PanelGameSummary::ClickDeck(const DeckSelectItem& item) {
    const auto area = Area();
    if (!area) return engine::LogInfo("INVALID AREA");
    const auto deck = GameManager::Campaign()->Decks.Get(item.DeckID);
    if (item.Locked || !deck || !deck->Valid) return engine::LogInfo("INVALID DECK");
    if (area->DeckSizeMinPerHero < 1 || deck->HasMinClassCardsPerHero(area->DeckSizeMinPerHero))
        return ContinueWithDeck(item.DeckID);
    MessageBox::Instance->Show(
        "Deck Size",
        fmt::format("Your deck contains less than {} class cards per hero, so basic cards will be added.\n"
                    "Continue anyway?",
                    area->DeckSizeMinPerHero),
        true, [this, deckID = item.DeckID] { ContinueWithDeck(deckID); });
}

void PanelGameSummary::ContinueWithDeck(int32_t deckID) {
    VQPlayerPrefs::SetInt("lastUsedDeck_" + std::to_string(VaneNetwork::GetUserID()), deckID);
    engine::DevicePreferences().Save();
    LevelManager::Instance->LeaveToNextLevel([game = GameID(), deckID] {
        PanelLoadLevel::Instance->ShowAndLoad_NewGameNextInArea(game, {}, deckID);
    });
}
