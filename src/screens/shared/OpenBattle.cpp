/*
 * Keeps the player from a raid while a campaign battle is open, and from the story while a war
 * battle is.
 */
#include "screens/shared/OpenBattle.h"

#include "gui/boxes/MessageBox.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"

using Quillvane::GameManager;

namespace {

bool Stops(int32_t battle, const std::string& button) {
    const ServerRules* rules = GameManager::Rules();
    // A battle ID below 1 means that none is running. While the rules are not there, nothing is
    // stopped.
    if (battle < 1 || !rules || !rules->OneBattle) return false;
    MessageBox::Instance->Show(
        "Unfinished battle",
        "You have an unfinished battle. Tap \"" + button + "\" in the main menu to go back to it first.",
        true);
    return true;
}

}  // namespace

bool OpenBattle::StopsRaid() { return Stops(GameManager::Campaign()->CurrentGameID(), "Campaign"); }
bool OpenBattle::StopsStory() { return Stops(GameManager::Campaign()->CurrentGameWarID(), "War"); }
