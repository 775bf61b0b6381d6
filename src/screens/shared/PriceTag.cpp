/*
 * Puts a price on a shop card and keeps it in step with the offer. AddToCard finds or copies the
 * tag, binds it to the card and refreshes it; Enable only changes the colours. Refresh writes all
 * four prices and then shows the one that fits the offer's PriceType.
 */
#include "screens/shared/PriceTag.h"

#include "cards/widget/GUICard.h"
#include "content/AssetBundleManager.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "screens/shared/StoreLists.h"
#include "state/cards/ServerCard.h"

AUTHORED(PriceTag, HookIn, ImageGold, ImageGems, ImageWar, ImageCard, PriceGold, PriceGems, PriceWar,
         PriceCard, SubLabel);

PriceTag& PriceTag::AddToCard(const PriceTag& source, GUICard& card) {
    auto* tag = dynamic_cast<PriceTag*>(card.Price.Get());
    if (!tag) {
        engine::Object& copy = engine::Copy(source.Host(), card.PanelHookIn.Get());
        copy.Rect()->SetAnchoredPosition({0, 0});
        copy.Transform().SetLocalScale(1);
        copy.Transform().SetLocalAngles({0, 0, 0});
        tag = copy.Get<PriceTag>();
        // Remembered on the card, so the next call finds this tag and only refreshes it.
        card.Price = *tag;
    }
    tag->SetCard(card);
    tag->Refresh();
    return *tag;
}

void PriceTag::Enable(bool enable) {
    // Kept in a field, so that later refreshes stay grey too.
    _enabled = enable;
    Refresh();
}

void PriceTag::Refresh() {
    if (!Card() || !Card()->Card) return;
    const ServerCard& offer = *Card()->Card;
    if (offer.PriceType == MoneyType::Resource) ShowPayCard();

    constexpr engine::Color Grey{0.3F, 0.3F, 0.3F};
    const auto show = [&](MoneyType money, engine::Image& icon, engine::Label& label, int32_t price) {
        // Switches the parent, which hides icon and label together. For a price in gems only the
        // parent of ImageGems stays on.
        icon.Host().Parent()->SetActive(offer.PriceType == money);
        icon.SetColor(_enabled ? engine::Color::White() : Grey);
        const std::string amount = Util::ToGUI(price);
        label.SetText(_enabled ? amount : "<#393939>" + amount + "</color>");
    };
    show(MoneyType::Gold, *ImageGold, *PriceGold, offer.PriceGold);
    show(MoneyType::Gem, *ImageGems, *PriceGems, offer.PriceGems);
    show(MoneyType::WarToken, *ImageWar, *PriceWar, offer.PriceWar);
    show(MoneyType::Resource, *ImageCard, *PriceCard, offer.PriceCards);

    const int32_t amount = offer.PurchaseAmountPerBuy();
    // One copy needs no label; from two on it shows "x" and the number.
    SubLabel->Host().Parent()->SetActive(amount > 1);
    SubLabel->SetText("x" + Util::ToGUI(amount));
}

void PriceTag::ShowPayCard() {
    // The shop is looked up above the tag in the tree, so the picture appears only for a tag that
    // lies inside a StoreLists.
    const auto* shop = Host().GetAbove<StoreLists>();
    const auto icon = shop ? AssetBundleManager::GetImage("Icons/" + shop->PayCardImage) : nullptr;
    ImageCard->SetSprite(icon);
    ImageCard->SetOn(icon != nullptr);  // without a picture it would be a bare rectangle
}
