#pragma once
#include "engine/core/Component.h"
#include "screens/shared/Offers.h"

// Opens the boxes for offers of the store, quests, events and ratings.
class ShownOffers : public engine::Component, public Offers {
  public:
    void OnCreated() override { Offers::Use(this); }
    void OnDestroyed() override { Offers::Forget(*this); }

    bool ShowPremium(int32_t gameID, Callback bought) override;
    bool ShowVideoForCard(int32_t gameID, Callback unlocked, Callback declined) override;
    bool ShowMissingMoney(MoneyType money, int32_t price, const StoreLists* shop) override;
    bool SellGems(int32_t missing) override;
    bool ShowProduct(const std::shared_ptr<ServerIAPProduct>& product, Callback bought,
                     bool byItself) override;
    bool AskForRating() override;
    bool ShowDailyQuest() override;
    bool ShowEventResult(const std::shared_ptr<ServerQuestEvent>& event) override;
    bool ShowRanking(const std::shared_ptr<ServerQuestEvent>& event, GUIScreen* host) override;
};
