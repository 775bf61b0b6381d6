/*
 * Forwards the battle's shop requests to the single `ShopInterface`.
 */
#include "screens/battle/overlays/ShopInterface.h"
#include "screens/battle/overlays/ShownBattleBoxes.h"

void ShownBattleBoxes::ShowShop(const Shop& shop) { ShopInterface::Instance->Show(shop); }

void ShownBattleBoxes::HideShop() {
    // Without an instance there is nothing to hide; `IsShopOpen` likewise reports false then.
    if (ShopInterface::Instance) ShopInterface::Instance->Hide();
}

bool ShownBattleBoxes::IsShopOpen() const {
    return ShopInterface::Instance && ShopInterface::Instance->IsVisible();
}

void ShownBattleBoxes::ShopBought(int32_t slot, const Cards& stock) {
    ShopInterface::Instance->CardBought(slot, stock);
}

void ShownBattleBoxes::ShopRefused(const Purchase& purchase, VanePackage& reply) {
    ShopInterface::Instance->CardRefused(purchase, reply);
}

void ShownBattleBoxes::EnableShop(bool buying, bool leaving) {
    // Buying is a switch of the card lists, while leaving goes through `EnableDone` so that the
    // button is refreshed too.
    ShopInterface::Instance->StoreLists->AllowBuying = buying;
    ShopInterface::Instance->EnableDone(leaving);
}
