/*
 * Handles the gem side of a battle's requests: it asks the player to pay through `MessageBoxPay`,
 * closes that box on demand, and offers gems when there are too few.
 */
#include "screens/battle/overlays/ShownBattleBoxes.h"

#include "engine/authored/Registry.h"
#include "foundation/look/GameConfig.h"
#include "gui/boxes/MessageBox.h"
#include "gui/boxes/MessageBoxPay.h"
#include "screens/shared/Offers.h"

AUTHORED(ShownBattleBoxes, Component);

// The box stays open until the server has taken the gems; then the battle hides it.
void ShownBattleBoxes::Pay(const Price& price, std::function<void(bool)> answered) {
    MessageBoxPay& box = *MessageBoxPay::Instance;
    box.Show(
        price.Title, price.Text, GameConfig::Instance->BadgePotion, -1, price.Gems, false,
        [answered](const std::string&, int) { answered(true); }, [answered] { answered(false); }, {});
    box.HideOnOK = false;
}

// The box is a shared instance, so `ResetSettings` follows the hiding to keep changes such as
// `HideOnOK = false` from reaching its next user.
void ShownBattleBoxes::HidePay() {
    MessageBoxPay::Instance->Hide();
    MessageBoxPay::Instance->ResetSettings();
}

void ShownBattleBoxes::BuyGems(int32_t amount) {
    // The message is the fallback for when `SellGems` returns false.
    if (!Offers::Instance().SellGems(amount))
        MessageBox::Instance->Show("Not enough gems",
                                   "You need " + std::to_string(amount) + " gems for this.");
}
