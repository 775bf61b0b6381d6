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

// What the store has for a player in need, and what else is offered to him between two screens. Each call
// says whether something was shown: if not, nobody is called back.
class Offers : public engine::Upward<Offers> {
  public:
    using Callback = std::function<void()>;

    virtual ~Offers() = default;
    virtual bool ShowPremium(int32_t /*gameID*/, Callback /*bought*/) { return false; }
    // A video that opens the locked card of this battle's loot.
    virtual bool ShowVideoForCard(int32_t /*gameID*/, Callback /*unlocked*/, Callback /*declined*/) {
        return false;
    }
    // The player can't pay this price. The shop has its own words for a card that pays.
    virtual bool ShowMissingMoney(MoneyType, int32_t /*price*/, const StoreLists* = nullptr) { return false; }
    // The player lacks so many gems, and can buy them on the spot.
    virtual bool SellGems(int32_t /*missing*/) { return false; }
    // One that comes by itself can be told to stay away.
    virtual bool ShowProduct(const std::shared_ptr<ServerIAPProduct>&, Callback /*bought*/ = {},
                             bool /*byItself*/ = false) {
        return false;
    }

    // ---- quests and events ----
    virtual bool ShowDailyQuest() { return false; }  // it has been renewed
    virtual bool AskForRating() { return false; }    // when it is time for it
    virtual bool ShowEventResult(const std::shared_ptr<ServerQuestEvent>&) { return false; }
    // Of the war and of single areas too. In a box, unless a screen takes it in.
    virtual bool ShowRanking(const std::shared_ptr<ServerQuestEvent>&, GUIScreen* /*host*/ = nullptr) {
        return false;
    }
};
