// The way into the next battle of the area.
#include "engine/core/Log.h"
#include "gui/boxes/MessageBox.h"
#include "net/reporting/ErrorReporter.h"
#include "screens/campaign/CampaignMapAreaBox.h"
#include "screens/shared/DeckForArea.h"
#include "screens/shared/DeckSelectItem.h"
#include "screens/shared/DeckSelector.h"
#include "screens/shared/Offers.h"
#include "screens/shared/OpenBattle.h"
#include "screens/shared/PanelLoadLevel.h"
#include "screens/shared/Resting.h"
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerCampaign.h"
#include "state/clan/ServerClan.h"
#include "state/clan/ServerClanArea.h"
#include "state/hub/GameManager.h"
#include "state/rules/ChallengeMode.h"

using Quillvane::GameManager;

namespace {

void Say(const std::string& title, const std::string& text, MessageBox::Callback ok = {}) {
    MessageBox::Instance->Show(title, text, true, std::move(ok));
}

void Log(const std::string& action, const ErrorReporter::LogValues& values = {}) {
    ErrorReporter::SendLogAction("map", action, values);
}

}  // namespace

// Each test that fails ends the click, and the order decides which message the player sees first.
// If all pass, the battle starts at once or the list of decks opens, from where ClickDeck goes on.
void CampaignMapAreaBox::ClickEnter(bool promptOK) {
    if (OpenBattle::StopsStory()) return;
    const ServerCampaign& campaign = *GameManager::Campaign();
    if (Area->Type == ServerArea::AreaType::Clan && !MayBeginForClan()) return;
    if (Area->CostToEnterGems > campaign.GetCurrency(MoneyType::Gem)) {
        // Only the missing gems are offered: at a price of 50 with 30 owned, that is 20. The
        // message appears only if the offer returns false.
        if (!Offers::Instance().SellGems(Area->CostToEnterGems - campaign.GetCurrency(MoneyType::Gem)))
            Say("Short on Gems!", "You cannot afford to enter this area.");
        return;
    }
    // Asks only if the run began with a challenge, the player switched it off, and at least one
    // battle is won. Agreeing calls this method again with promptOK set, so all the other tests
    // run anew on the state of that moment.
    if (_originalChallenge && !_selectedChallenge && Area->CurrentCombatWon >= 1 && !promptOK)
        return Say("Cancel Challenge?",
                   "This will cancel your current challenge and continue on normal difficulty.\n"
                   "You will not be able to select a challenge again before you have defeated the area.",
                   [this] { ClickEnter(true); });
    const std::string challenge = _selectedChallenge ? _selectedChallenge->ID : "";
    const auto deck = campaign.Decks.Get(_selectedDeck);
    // The list of decks also opens if the selected deck doesn't fit: there the player reads why.
    const bool chooses = Area->AllowDeckSelect || (deck && !DeckForArea::Fits(*deck, challenge));
    Log(chooses ? "enterArea" : "enterAreaNoDeck");
    // Rest is tested here only when the selected deck goes straight into battle. Otherwise the
    // deck is still to be chosen.
    if (!chooses && Resting::Stops(deck.get(), Area.get())) return;
    if (!chooses) return EnterArea();
    DeckForArea::Offer(*DeckSelector, *DeckSelectText, *Area, challenge);
    DeckPanel->Show();
}

// Each member may join a quest that has begun; to begin one takes a permission.
bool CampaignMapAreaBox::MayBeginForClan() const {
    ServerCampaign& campaign = *GameManager::Campaign();
    const auto record = ClanArea();
    // A record alone is not enough: one that is not active counts as a quest yet to begin, and
    // needs the permission.
    const bool isUnderWay = record && record->IsActive();
    if (!isUnderWay && !(campaign.Clan && campaign.Clan->HasPermission("initiateQuest"))) {
        Say("Clan Quest", "Only full clan members can initiate Clan Quests.");
        return false;
    }
    // This case is only logged. MayEnter makes the same comparison, so the button is normally
    // disabled already and this catches points that changed since the last refresh.
    if (campaign.TimePointsClan.Points() < Area->ClanCost) {
        engine::LogInfo("Not enough clan rations!");
        return false;
    }
    if (record && record->LockedForUser) Say("Clan Quest", record->LockedMessage);
    return !(record && record->LockedForUser);
}

void CampaignMapAreaBox::ClickDeck(const DeckSelectItem& entry) {
    // Take decides whether and when the callback runs. The deck must be stored before EnterArea,
    // which reads it from the field.
    DeckForArea::Take(entry, *Area, [this](int32_t deckID) {
        Log("enterArea", {{"deck", "sel"}});
        Log("enterAreaDeck", {{"dID", std::to_string(deckID)}});
        _selectedDeck = deckID;
        EnterArea();
    });
}

void CampaignMapAreaBox::EnterArea() {
    Hide();
    PanelLoadLevel::Instance->ShowAndLoad_NewGameSingle(Area->AreaID, _selectedDeck,
                                                        _selectedChallenge ? _selectedChallenge->ID : "");
}
