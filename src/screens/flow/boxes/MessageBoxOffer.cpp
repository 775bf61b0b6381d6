/*
 * Opens, times and closes the box that sells one product. ShowProduct and ShowPremium choose a
 * page and end in Offer, which stores the callback and shows the box. ClickBuy just sends the
 * order; the box stays open until the store's event reaches Bought, which closes it and runs the
 * callback. ProductDisplayed ties these steps together: it is set before the page is built and
 * cleared in OnHide.
 */
#include "screens/flow/boxes/MessageBoxOffer.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/data/Preferences.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/text/Util.h"
#include "foundation/time/Timer.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "gui/screens/GUIRoot.h"
#include "net/session/VaneNetwork.h"
#include "state/hub/GameManager.h"
#include "state/store/ServerStore.h"

#include <fmt/format.h>

#include <utility>

AUTHORED(MessageBoxOffer, GUIElement, TitleBanner, Title, Note, Price, TimeLabel, StarLabel,
         PanelButtonDoNotShowAgain, PanelPremium, PanelStarter, PanelGemsTime, PanelCustom, StarterImageGems,
         StarterImageSplatter, PanelStarterCardAnchor, StarterBackImage, StarterPackGlow,
         StarterRightPackCount, StarterRightSubTitle, GemsTimeMainLabel, PackImages, Gobelins, SoundShow,
         ClickBuy, ClickDoNotShowAgain, ClickCancel);

engine::Ref<MessageBoxOffer> MessageBoxOffer::Instance;

namespace {

ServerStore& Store() { return *Quillvane::GameManager::Store(); }

}  // namespace

void MessageBoxOffer::DoAwake() {
    if (engine::BecomeInstance(*this)) Host().SetActive(false);
}
void MessageBoxOffer::DoStart() {
    if (Quillvane::GameManager::Store())
        Store().OnPurchaseSucces.Add(this, [this](const ServerIAPOrder* order) { Bought(order); });
}

// ---- opening ----------------------------------------------------------------------------------------------

bool MessageBoxOffer::ShowProduct(const std::shared_ptr<ServerIAPProduct>& product, Callback bought,
                                  bool interstitial) {
    // Set first, because ShowPage takes no argument and has to find the product here. If there is
    // no page for it, the product before is put back, and an offer that is still open goes on.
    const auto shownBefore = std::exchange(ProductDisplayed, product);
    if (!ShowPage()) {
        ProductDisplayed = shownBefore;
        return false;
    }
    PanelButtonDoNotShowAgain->SetActive(interstitial);
    Offer(product, std::move(bought));
    return true;
}

void MessageBoxOffer::ShowPremium(Callback bought) {
    if (const auto product = Store().Product_PremiumAccount()) {
        ProductDisplayed = product;
        ResetPage();
        ShowPremiumPage();
        return Offer(product, std::move(bought));
    }
    // Without a product there is nothing to sell: a message is shown and `bought` is dropped
    // uncalled.
    Store().ResetProductInterstitial();
    MessageBox::Instance->Show("Product Owned", "You already own the requested product.");
    engine::LogInfo("Product not be found.");
}

void MessageBoxOffer::Offer(const std::shared_ptr<ServerIAPProduct>& product, Callback bought) {
    _buyCallback = std::move(bought);
    Store().ResetProductInterstitial();
    Price->SetText(product->PriceString());
    GUIRoot::Instance->RegisterModalScreen(*this);
    Host().SetActive(true);
    AudioUtil::PlayClip2D(SoundShow, 1);
    // Called at once, or the time and the buy button would be those of the last offer until the
    // next second.
    RefreshTime();
}

void MessageBoxOffer::OnEnabled() {
    if (!GUIRoot::Instance) return;
    // Removed first, so enabling twice in a row doesn't leave two handlers.
    GUIRoot::Instance->OnTimerEachSecond.Remove(this);
    GUIRoot::Instance->OnTimerEachSecond.Add(this, &MessageBoxOffer::RefreshTime);
}
void MessageBoxOffer::OnDisabled() {
    if (GUIRoot::Instance) GUIRoot::Instance->OnTimerEachSecond.Remove(this);
}

void MessageBoxOffer::RefreshTime() {
    const Timer* timer = ProductDisplayed ? ProductDisplayed->ExpireTimer.get() : nullptr;
    // A product with no timer that isn't over shows no label and can be bought; with no product at
    // all both flags are false, with the same result.
    const bool isOver = ProductDisplayed && ProductDisplayed->IsOver(), runs = timer && timer->IsRunning();
    Price->Host().GetAbove<GUIButton>()->SetInteractable(!isOver);
    TimeLabel->Host().Parent()->SetActive(runs || isOver);
    if (isOver) TimeLabel->SetText("Over");
    if (runs)
        TimeLabel->SetText("<size=-10>Limited Time!</size>\n" +
                           Util::SecondsToString(timer->Remaining(), 10, ":", Util::TimeStringUnit::None));
}

// ---- buying, declining and closing ------------------------------------------------------------------------

void MessageBoxOffer::ClickBuy() {
    engine::LogInfo("CLICK BUY");
    if (ProductDisplayed) Store().PurchaseIAP({}, ProductDisplayed->ProductID);
}

void MessageBoxOffer::Bought(const ServerIAPOrder* order) {
    if (!Host().IsActive() || !order || !ProductDisplayed || order->ProductID != ProductDisplayed->ProductID)
        return;
    // Taken out before Hide, since OnHide empties _buyCallback.
    const Callback bought = std::exchange(_buyCallback, nullptr);
    Hide();  // before `bought`, which may open the next offer in this box
    if (bought) bought();
}

void MessageBoxOffer::ClickDoNotShowAgain() {
    // The key holds user and product: if user 7 declines product "gems", hideIAP_7_gems is set to
    // 1, which leaves other accounts on the device alone. Written before Hide, as OnHide clears
    // ProductDisplayed.
    if (ProductDisplayed)
        VQPlayerPrefs::SetInt(
            fmt::format("hideIAP_{}_{}", VaneNetwork::GetUserID(), ProductDisplayed->ProductID), 1);
    engine::DevicePreferences().Save();
    Hide();
}

void MessageBoxOffer::OnBack() {
    engine::LogInfo("MODAL IAP OFFER BACK");
    Hide();
}

void MessageBoxOffer::OnHide() {
    // From here on Bought ignores orders that still arrive, so a purchase finished after closing
    // doesn't run the callback.
    ProductDisplayed = nullptr;
    _buyCallback = nullptr;
}
