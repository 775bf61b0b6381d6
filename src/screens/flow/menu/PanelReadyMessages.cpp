// The boxes that open when the player comes to the menu, one at a time: the next one opens when the last has
// closed.
#include "gui/boxes/MessageBox.h"
#include "gui/screens/GUIRoot.h"
#include "screens/campaign/ModalDailyGems.h"
#include "screens/campaign/ModalDailyLogin.h"
#include "screens/flow/menu/PanelReady.h"
#include "screens/shared/Letter.h"
#include "screens/shared/Neighbours.h"
#include "screens/shared/Offers.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/quests/ServerQuests.h"
#include "state/store/ServerStore.h"
#include "state/war/ServerWar.h"

using Quillvane::GameManager;

namespace {

constexpr int32_t EarlyProgress = 3;  // up to this campaign progress, only players who took part see the
                                      // result of an event

}  // namespace

void PanelReady::OnShowModalMessage() {
    if (IsVisible() && !GUIRoot::Instance->HasActiveModalScreens() && ShowModalMessage()) ++_modalsShown;
}

bool PanelReady::ShowModalMessage() {
    return ShowEventResult() || (GameManager::War()->NewDefenses && Neighbours::Instance().ShowNewRaids()) ||
           ShowMessage() || ShowInterstitial();
}

bool PanelReady::ShowEventResult() {
    ServerQuests& quests = *GameManager::Quests();
    for (const auto& event : quests.GetCompletedEvents(true)) {
        const bool isWorthIt = GameManager::Campaign()->CampaignProgress > EarlyProgress || event->Rank > 0;
        if (isWorthIt && !Offers::Instance().ShowEventResult(event)) return false;
        quests.MarkEventViewed(event->ID);
        if (isWorthIt) return true;
    }
    return false;
}

bool PanelReady::ShowMessage() {
    const auto message = GameManager::Instance->Messages.GetMessage();
    if (!message) return false;
    const auto done = [message = *message] {
        if (GameManager::Instance) GameManager::Instance->Messages.MessageShownCorrectly(message);
    };
    if (message->Type == "dailyLogin") {
        engine::LogInfo("SHOW MODAL: DAILY LOGIN");
        ModalDailyLogin::Instance->Show(message->Text, done);
    } else if (message->Type == "gemsTime") {
        ModalDailyGems::Instance->Show(message->Text, done);
    } else {
        ShowLetter(*message);
    }
    return true;
}

bool PanelReady::AgreesToNewContent() {
    if (!IsActive() || GUIRoot::Instance->HasActiveModalScreens()) return false;
    if (_hasReadOfContent) return true;
    MessageBox::Instance->Show("New Content",
                               "There is something new in the game. It takes a moment to load.", false,
                               [this] { _hasReadOfContent = true; });
    return false;
}

// Shows no offer once two boxes have opened since the player came to the menu.
bool PanelReady::ShowInterstitial() {
    if (_modalsShown > 1) return false;
    const auto product = GameManager::Store()->GetProductInterstitial("main");
    return product && Offers::Instance().ShowProduct(product, {}, true);
}
