/*
 * Starts the engine, the hub and a full GUI scene for shop tests and makes cards for them to sell.
 * SetUp prepares the player, then a test calls Load with the boxes it needs, offers cards made by
 * Potion and taps them. NetRollback uses the hub's Campaign from SetUp until TearDown.
 */
#pragma once
#include "cards/lists/GUICardList.h"
#include "cards/widget/GUICard.h"
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/Screen.h"
#include "gui/screens/GUIRoot.h"
#include "net/package/NetRollback.h"
#include "screens/shared/StoreLists.h"
#include "state/cards/ServerCard.h"
#include "support/Hub.h"

#include <string>

// Boxes in a complete GUI, and a player with 100 gold, 10 gems and no cards.
class ShopTest : public HubTest {
  protected:
    void SetUp() override {
        engine::StartEngine();
        engine::Screen::Set({1920, 1080}, 160);
        HubTest::SetUp();
        Campaign->Gold = 100;
        Campaign->Gold2 = 10;
        NetRollback::Use(Campaign);
    }
    void TearDown() override {
        // The reverse order of SetUp: NetRollback lets go of Campaign before the hub is torn down,
        // and the engine goes last.
        NetRollback::Use(nullptr);
        HubTest::TearDown();
        engine::ResetEngine();
    }
    // The boxes are pasted into the scene as XML, so they must be well formed. Two frames run
    // before the test goes on.
    static void Load(const std::string& boxes) {
        const std::string scene = R"(<scene><use template="config/All"/><use template="cards/CardPool"/>
            <widget name="Canvas"><Canvas/><use template="gui/screens/GUIRoot"><at path="Boxes">)" +
                                  boxes + "</at></use></widget></scene>";
        engine::Prototype::Enter(engine::Build(engine::ParseNode(scene, "test.xml")), nullptr, true);
        Frames(2);
    }

    static std::shared_ptr<ServerCard> Potion(int32_t id, int32_t slot, int32_t stock, int32_t price) {
        const auto card = std::make_shared<ServerCard>();
        card->CardID = id;
        card->UniqueID = slot;
        card->Type = ServerCard::CardType::Consumable;
        card->MainType = CardMainType::Consumable;
        card->Number = stock;
        card->PriceType = MoneyType::Gold;
        card->PriceGold = price;
        return card;
    }
    // Finds the card by the slot that Potion stored in UniqueID, and does nothing if no card has
    // it.
    static void Tap(GUICardList& list, int slot) {
        for (GUICard* card : list.GetCards())
            if (card->Card->UniqueID == slot) card->Click();
    }
    int32_t Owned(int32_t card) const { return Campaign->GetCardCount(card); }
};
