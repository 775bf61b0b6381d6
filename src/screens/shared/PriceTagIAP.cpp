/*
 * Labels a store product with its price, its remaining time and its extra percentage. Refresh
 * starts from a blank tag and then turns on what applies, so a label that no longer fits can't
 * remain from an earlier refresh.
 */
#include "screens/shared/PriceTagIAP.h"

#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Label.h"
#include "foundation/text/UtilString.h"
#include "foundation/time/Timer.h"
#include "state/store/ServerIAPProduct.h"

#include <fmt/format.h>

AUTHORED(PriceTagIAP, HookIn, LabelPrice, LabelTimer, LabelStar, LabelInfo);

namespace {

constexpr int SecondsOfADay = 86400;

void Show(engine::Label& label, const std::string& text) {
    label.SetText(text);
    label.Host().Parent()->SetActive(true);
}

}  // namespace

void PriceTagIAP::Refresh() {
    for (const auto& label : {LabelPrice, LabelTimer, LabelStar}) label->Host().Parent()->SetActive(false);
    LabelInfo->Host().SetActive(false);
    const auto* product = Card() ? dynamic_cast<const ServerIAPProduct*>(Card()->Card.get()) : nullptr;
    if (!product) return;
    // Comes before the check of CanBuy, because a running gemsTime product that can't be bought
    // again still shows its days.
    if (product->ExpireTimer && product->ExpireTimer->IsRunning()) ShowTime(*product);
    if (!product->CanBuy) return;
    Show(*LabelPrice, product->PriceString());
    if (product->Extra > 0) ShowExtra(*product);
}

void PriceTagIAP::ShowTime(const ServerIAPProduct& product) {
    if (product.CanBuy)
        return Show(*LabelTimer, "<size=-10>Limited Time!</size>\n" + TimeLeft(*product.ExpireTimer));
    if (product.TypeIAP != "gemsTime") return;
    // Whole days, rounded down: 200000 seconds give 2, and anything under 86400 gives 0.
    const int days = static_cast<int>(product.ExpireTimer->Remaining()) / SecondsOfADay;
    LabelInfo->SetText(fmt::format(
        "Active\n\n<size=+80>{}</size>\n{} Left\n\n<size=-20>Log in every day to claim your gems.", days,
        UtilString::Plural("Day", days)));
    LabelInfo->Host().SetActive(true);
}

void PriceTagIAP::ShowExtra(const ServerIAPProduct& product) {
    Show(*LabelStar, std::to_string(product.Extra) + "%");
    // Tested before the other sizes, so a gemsTime product stays at 1 even with 400 gems.
    // Otherwise 200 gives 1, 400 gives 1.4 and other totals 1.2.
    const bool isPlain = product.TypeIAP == "gemsTime" || product.GemsTotal == 200;
    LabelStar->Host().Parent()->Transform().SetLocalScale(isPlain                    ? 1
                                                          : product.GemsTotal == 400 ? 1.4F
                                                                                     : 1.2F);
}
