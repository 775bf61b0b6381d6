#pragma once
#include "engine/core/Upward.h"
#include "state/codes/CardCodes.h"

#include <cstdint>
#include <functional>
#include <memory>

class GUIScreen;
class ServerIAPProduct;
class ServerQuestEvent;
class StoreLists;

// Offers of the store, and other boxes between two screens. Each call returns whether something was shown: if
// not, no callback comes.
class Offers : public engine::Upward<Offers> {
  public:
    using Callback = std::function<void()>;

    virtual ~Offers() = default;
    virtual bool ShowPremium(int32_t /*gameID*/, Callback /*bought*/) { return false; }
    // Offers a video that opens the locked card of this battle's loot.
    virtual bool ShowVideoForCard(int32_t /*gameID*/, Callback /*unlocked*/, Callback /*declined*/) {
        return false;
    }
    // Tells the player that he can't pay this price. `shop`: for a price in cards, the store lists that name
    // the missing card.
    virtual bool ShowMissingMoney(MoneyType, int32_t /*price*/, const StoreLists* = nullptr) { return false; }
    // Offers to sell the player the gems that he lacks.
    virtual bool SellGems(int32_t /*missing*/) { return false; }
    // `byItself`: the player has not asked for this offer. The box then has a button that stops later offers
    // of the product.
    virtual bool ShowProduct(const std::shared_ptr<ServerIAPProduct>&, Callback /*bought*/ = {},
                             bool /*byItself*/ = false) {
        return false;
    }

    // ---- quests and events ----
    virtual bool ShowDailyQuest() { return false; }  // call it after the quest was renewed
    virtual bool AskForRating() { return false; }    // shows the box only if a rating is due
    virtual bool ShowEventResult(const std::shared_ptr<ServerQuestEvent>&) { return false; }
    // Shows the ranking of an event, the war or an area, in a box or inside the screen `host`.
    virtual bool ShowRanking(const std::shared_ptr<ServerQuestEvent>&, GUIScreen* /*host*/ = nullptr) {
        return false;
    }
};
