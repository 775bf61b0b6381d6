/*
 * Tells the player that he is short of a currency, or how to earn it. Show and ShowInfo both let
 * Fill write the usual title, text and picture; Show then puts a "Short on" title in place of the
 * plain name, or takes the words for a resource from the store lists. Open comes last, so the box
 * appears already filled. For gems there can also be a button to the gem shop, which ClickGemShop
 * opens.
 */
#include "screens/flow/boxes/NoMoneyBox.h"

#include "content/AssetBundleManager.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "gui/boxes/MessageBoxPay.h"
#include "gui/screens/GUIRoot.h"
#include "gui/screens/GUIScreen.h"
#include "screens/shared/StoreLists.h"
#include "state/upward/RunningBattle.h"

AUTHORED(NoMoneyBox, GUIElement, Title, Text, BackImage, ButtonBackBlocker, ButtonGoToGemShop, GemShop,
         ShowInfoGold, ShowInfoGems, ShowInfoWarTokens, ClickOK, ClickScreen, ClickGemShop);

engine::Ref<NoMoneyBox> NoMoneyBox::Instance;

void NoMoneyBox::DoAwake() {
    if (engine::BecomeInstance(*this)) Host().SetActive(false);
}

void NoMoneyBox::Show(MoneyType money, int32_t, const StoreLists* storeLists) {
    // FillForPayCard may have hidden the picture in an earlier showing, so it is switched on again
    // before anything is filled.
    BackImage->Host().SetActive(true);
    Fill(money);
    // These titles must come after Fill, which has just written the plain name, such as "Gold".
    if (money == MoneyType::Gold) Title->SetText("Short on Gold!");
    if (money == MoneyType::Gem) Title->SetText("Short on Gems!");
    if (money == MoneyType::WarToken) Title->SetText("Short on Tokens!");
    // Fill has no words for resources and only turns the gem parts off, so the title, text and
    // picture all come from here.
    if (money == MoneyType::Resource) FillForPayCard(storeLists);
    Open();
}

void NoMoneyBox::ShowInfo(MoneyType money) {
    BackImage->Host().SetActive(true);
    Fill(money);
    Open();
}

void NoMoneyBox::Fill(MoneyType money) {
    const CardConfig& look = *CardConfig::Instance;
    const bool areGems = money == MoneyType::Gem;
    // Set for each kind of money, so that a gold box shown after a gem box does not keep the gem
    // parts.
    ButtonBackBlocker->SetOn(areGems);
    ButtonGoToGemShop->SetActive(areGems && GemShop);
    const auto fill = [this](const char* title, const char* text, const CardConfig::SpritePointer& picture) {
        Title->SetText(title);
        Text->SetText(text);
        BackImage->SetSprite(picture);
    };
    if (money == MoneyType::Gold)
        fill("Gold",
             "Earn gold by completing <#FFF>Story Areas</color> and <#FFF>Daily Quests</color> or by "
             "<#FFF>Raiding</color> other players!",
             CardConfig::Of(look.GoldRewardImages, 1));
    if (areGems)
        fill("Gems",
             "<#FFF>Buy Gems</color>, or obtain them from <#FFF>Daily Quests</color> or <#FFF>Rewarded "
             "Videos</color>.",
             CardConfig::Of(look.GemRewardImages, 0));
    if (money == MoneyType::WarToken)
        fill("War Tokens",
             "Earn War Tokens by <#FFF>Raiding</color> other players and improve your <#FFF>Weekly War "
             "Rank</color>!",
             CardConfig::Of(look.WarTokenRewardImages, 0));
}

void NoMoneyBox::FillForPayCard(const StoreLists* storeLists) {
    // The member pointer lets one lambda serve both title and message. The usual words stand in
    // when there are no lists or their text is empty.
    const auto wordsOf = [&](const std::string StoreLists::*words, const char* usual) {
        return storeLists && !(storeLists->*words).empty() ? storeLists->*words : std::string(usual);
    };
    Title->SetText(wordsOf(&StoreLists::PayCardErrorTitle, "Short on resources!"));
    Text->SetText(wordsOf(&StoreLists::PayCardErrorMessage, "You cannot afford to buy this card."));
    const auto picture = storeLists
                             ? AssetBundleManager::GetImage("CardEquipmentImages/" + storeLists->PayCardImage)
                             : nullptr;
    BackImage->SetSprite(picture);
    // Without lists or a picture the image is hidden, so no picture from an earlier showing
    // remains.
    BackImage->Host().SetActive(picture != nullptr);
}

void NoMoneyBox::Open() {
    GUIRoot::Instance->RegisterModalScreen(*this);
    Host().SetActive(true);
}

void NoMoneyBox::ClickGemShop() {
    // Hides before the check, so the box closes even when no shop is set.
    Hide();
    if (!GemShop) return;
    if (MessageBoxPay::Instance) MessageBoxPay::Instance->Hide();  // the payment box would cover the shop
    // During a battle the back button leads to the battle, else to the screen that the player came from.
    if (RunningBattle::Instance().CurrentBattle() != 0)
        GemShop->Show();
    else
        GemShop->ShowFromHere();
}
