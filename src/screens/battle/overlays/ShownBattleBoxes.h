/*
 * Connects a battle's requests to the boxes on the screen. The component registers itself as the
 * `BattleBoxes` in use when created and withdraws when destroyed, so in between the battle's calls
 * arrive at these overrides. Requests that need an answer take a callback, and the matching hide
 * methods let the battle close a box itself.
 */
#pragma once
#include "battle/board/BattleBoxes.h"
#include "engine/core/Component.h"

// Opens the boxes in which a battle asks or shows the player something. Without screens, BattleBoxes itself
// answers for the player.
class ShownBattleBoxes : public engine::Component, public BattleBoxes {
  public:
    void OnCreated() override { BattleBoxes::Use(this); }
    void OnDestroyed() override { BattleBoxes::Forget(*this); }

    void PickCard(const CardPick& pick, std::function<void(const CardPointer&)> picked) override;
    void HidePick() override;
    void AskClanAgain(const std::string& reason, std::function<void(bool)> answered) override;
    void Pay(const Price& price, std::function<void(bool)> answered) override;
    void HidePay() override;
    void BuyGems(int32_t amount) override;

    void ShuffleDeck(const Shuffle& shuffle, Callback done) override;
    void ShowWarIntro(const WarIntro& intro, Callback done) override;
    void ShowTips(const std::vector<std::string>& tips, Callback done) override;

    void ShowShop(const Shop& shop) override;
    void HideShop() override;
    bool IsShopOpen() const override;
    void ShopBought(int32_t slot, const Cards& stock) override;
    void ShopRefused(const Purchase& purchase, VanePackage& reply) override;
    // The two switches are independent: buying can be blocked while the player may still leave,
    // and the other way round.
    void EnableShop(bool buying, bool leaving) override;

    void OpenPack() override;
    void ShowPackCards(const Cards& cards, Callback done) override;
    void HidePack() override;
};
