/*
 * Opens offers, quest boxes and event panels on request. The returned bool tells the caller
 * whether something was shown: some methods always return true, some pass on the answer of the
 * box, and the quest and event methods check their data or panel first. Event results and rankings
 * both take their panel from GUIFullElementEvent::Shared.
 */
#include "screens/flow/view/ShownOffers.h"

#include "engine/authored/Registry.h"
#include "gui/boxes/ModalCustom.h"
#include "gui/screens/GUIScreen.h"
#include "screens/campaign/ModalDailyQuest.h"
#include "screens/flow/boxes/MessageBoxOffer.h"
#include "screens/flow/boxes/ModalBuyGems.h"
#include "screens/flow/boxes/ModalRatePromptBox.h"
#include "screens/flow/boxes/ModalRewardedAdBox.h"
#include "screens/flow/boxes/NoMoneyBox.h"
#include "screens/flow/event/GUIFullElementEvent.h"
#include "state/hub/GameManager.h"
#include "state/quests/ServerQuestEvent.h"
#include "state/quests/ServerQuests.h"

AUTHORED(ShownOffers, Component);

// Needs no battle id: the store asks BattleOfPremiumOffer.
bool ShownOffers::ShowPremium(int32_t, Callback bought) {
    MessageBoxOffer::Instance->ShowPremium(std::move(bought));
    return true;
}

// One of the two callbacks is for the unlocked card and the other for a refusal; both are moved
// into the box, which owns them from then on.
bool ShownOffers::ShowVideoForCard(int32_t gameID, Callback unlocked, Callback declined) {
    ModalRewardedAdBox::Instance->Show_UnlockRewardCard(gameID, std::move(unlocked), std::move(declined));
    return true;
}

bool ShownOffers::ShowMissingMoney(MoneyType money, int32_t price, const StoreLists* shop) {
    NoMoneyBox::Instance->Show(money, price, shop);
    return true;
}

bool ShownOffers::SellGems(int32_t missing) {
    ModalBuyGems::Instance->Show(missing);
    return true;
}

bool ShownOffers::ShowProduct(const std::shared_ptr<ServerIAPProduct>& product, Callback bought,
                              bool byItself) {
    // The box decides whether the product can be shown, and its answer goes back unchanged.
    return MessageBoxOffer::Instance->ShowProduct(product, std::move(bought), byItself);
}

bool ShownOffers::AskForRating() { return ModalRatePromptBox::Instance->Show(); }

bool ShownOffers::ShowDailyQuest() {
    const ServerQuests* quests = Quillvane::GameManager::Quests();
    if (!quests || quests->QuestsDaily.empty()) return false;  // the quests of the new day are still loading
    ModalDailyQuest::Instance->Show();
    return true;
}

bool ShownOffers::ShowEventResult(const std::shared_ptr<ServerQuestEvent>& event) {
    GUIFullElementEvent* panel = GUIFullElementEvent::Shared();
    if (!panel) return false;
    // The panel is placed in the modal box first and filled with the result afterwards.
    ModalCustom::Instance->Show(*panel, true);
    panel->ShowResult(event);
    return true;
}

bool ShownOffers::ShowRanking(const std::shared_ptr<ServerQuestEvent>& event, GUIScreen* host) {
    GUIFullElementEvent* panel = GUIFullElementEvent::Shared();
    // Checked before anything opens, so an event without a ranking leaves the screen as it was.
    if (!panel || !panel->HasRanking(*event)) return false;
    // With a host the panel goes into that screen; without one it appears in the modal box.
    if (host)
        panel->ShowInScreen(*host);
    else
        ModalCustom::Instance->Show(*panel, true);
    // Only "war" gets the war ranking; every other type is shown as an area event.
    if (event->Type == "war")
        panel->ShowWar(event);
    else
        panel->ShowAreaEvent(event);
    // The host is shown last, after the panel has been placed in it and given its event.
    if (host) host->Show();
    return true;
}
