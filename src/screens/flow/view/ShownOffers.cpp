#include "screens/flow/view/ShownOffers.h"

#include "engine/authored/Registry.h"
#include "screens/campaign/ModalDailyQuest.h"
#include "screens/shared/MessageBoxOffer.h"
#include "screens/shared/ModalBuyGems.h"
#include "screens/shared/ModalRatePromptBox.h"
#include "screens/shared/ModalRewardedAdBox.h"
#include "screens/shared/NoMoneyBox.h"

AUTHORED(ShownOffers, Component);

// The store knows by itself which battle's summary has offered it.
bool ShownOffers::ShowPremium(int32_t, Callback bought) {
    MessageBoxOffer::Instance->ShowPremium(std::move(bought));
    return true;
}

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
    return MessageBoxOffer::Instance->ShowProduct(product, std::move(bought), byItself);
}

bool ShownOffers::AskForRating() { return ModalRatePromptBox::Instance->Show(); }

bool ShownOffers::ShowDailyQuest() {
    ModalDailyQuest::Instance->Show();
    return true;
}
