// Faces of money, merchants, packs, products, and of a card that is still locked.
#include "cards/face/CardFaceLayout.h"
#include "content/AssetBundleManager.h"
#include "foundation/look/ColorHSL.h"
#include "foundation/text/Util.h"
#include "state/store/ServerIAPProduct.h"

using namespace ColorExtentions;

void CardFaceLayout::LayoutText() {
    _face.Layout = &Parts::TextText;
    ShowBackground(_config.InnateBackground, {0.2f, 0.2f, 0.2f, 1});
    _face.Rules.Text = "<size=+10><b>-LOCKED-</b>\nRescue merchants in Campaign to unlock.</size>";
    _face.Rules.Tint = {0.6f, 0.6f, 0.6f, 1};
    _face.Rules.Sides = {0.1f, 0.9f};
}

// A finished face shows only the kind of money; a widget also shows the amount.
void CardFaceLayout::LayoutMoney(const std::string& title, const SpritePointer& background,
                                 engine::Color tint) {
    _face.Layout = &Parts::TextGoldCard;
    ShowBackground(background, tint);
    ShowWindow();
    _face.Title.Text = title;
    _face.Rules.Text = IsPicture() ? "" : Util::ToGUI(_card.TextNumberValue);
    _face.Title.HasGradient = _face.Rules.HasGradient = false;
}

void CardFaceLayout::LayoutGems() {
    LayoutMoney(IsPicture() ? "Pouch of Gems" : _card.Name, _config.GemRewardBackground,
                _config.GemRewardBackColor);
    SpritePointer picture = CardConfig::Of(_config.GemRewardImages, 0);
    if (!IsPicture()) {
        _face.Title.Tint = SaturateRelative(LightenRelative(_config.GemRewardFontColor, -0.2f), -0.5f);
        _face.Rules.Tint = _config.GemRewardFontColor;
        if (!_card.Image.empty())
            if (auto own = AssetBundleManager::GetImage("IAPImages/" + _card.Image)) picture = std::move(own);
    }
    Show(&Parts::CardImageSpecial, std::move(picture));
}

void CardFaceLayout::LayoutGold() {
    LayoutMoney(IsPicture() ? "Gold\nTreasure" : "Gold\nCoins", _config.GoldRewardBackground,
                _config.GoldRewardBackColor);
    _face.Title.HasGradient = _face.Rules.HasGradient = true;
    const int amount = _card.TextNumberValue;
    if (amount < 1) _face.Rules.Text = "";
    const int picture = IsPicture() || amount < 250 ? 0 : amount < 750 ? 1 : 2;
    Show(&Parts::CardImageSpecial, CardConfig::Of(_config.GoldRewardImages, picture));
}

void CardFaceLayout::LayoutWarToken() {
    LayoutMoney("War Tags", _config.WarTokenRewardBackground, _config.WarTokenRewardBackColor);
    Show(&Parts::CardImageSpecial, CardConfig::Of(_config.WarTokenRewardImages, 0));
}

void CardFaceLayout::LayoutGoldCounter() {
    _face.Layout = &Parts::TextGoldCounterCard;
    ShowBackground(_config.GoldCounterBackground, _config.GoldCounterBackColor);
    _face.Title.Text = IsPicture() ? "" : "0";
}

void CardFaceLayout::LayoutMerchant() {
    _face.Layout = &Parts::TextGoldCard;  // this layout has room for large letters
    ShowBackground(_config.MerchantBackground, _config.MerchantBackColor);
    ShowWindow();
    Show(&Parts::CardImageSpecial, _config.MerchantImage);
    _face.Title.Text = "Merchant\nRescue!";
    _face.Rules.Text = "";
}

// The contents of a pack are shown by a panel over the card.
void CardFaceLayout::LayoutPack() {
    _face.Layout = &Parts::TextText;
    ShowBackground(IsPicture() ? _config.PackBackground : _config.GetPackPicture(_card.Text),
                   {0.9f, 0.9f, 0.9f, 1});
    _face.Title.Text = _face.Rules.Text = "";
    if (!IsPicture()) _face.Scale = {1.06f, 1.08f};
}

void CardFaceLayout::LayoutProduct(const ServerIAPProduct& product) {
    const std::string& kind = product.TypeIAP;
    _face.Layout = &Parts::TextProduct;
    ShowBackground(_config.GemRewardBackground, _config.GemRewardBackColor);
    _face.Title.Tint = SaturateRelative(LightenRelative(_config.GemRewardFontColor, -0.2f), -0.5f);
    _face.Title.HasGradient = _face.Rules.HasGradient = false;

    SpritePointer picture =
        product.Image.empty() ? nullptr : AssetBundleManager::GetImage("IAPImages/" + product.Image);
    if (!picture) picture = CardConfig::Of(_config.GemRewardImages, 0);
    ShowWindow();
    const bool areGems = kind == "gems" || kind == "gemsTime";
    Show(areGems ? &Parts::CardImageSpecial : &Parts::CardImageFull, std::move(picture));

    _face.Title.Text = product.Name;
    _face.Rules.Text = product.Text;
    if (kind == "gems") {
        _face.Title.Text = "<size=+15>" + Util::ToGUI(product.TextNumberValue) + "</size>\n<size=-15>Gems";
    } else if (kind == "gemsTime") {
        if (const engine::Json gems = product.ItemsJSON["gems"])
            _face.Rules.Text = "+\n" + std::string(gems.View()) + " Gems Now!\n ";
    } else if (kind == "premium") {
        _face.Rules.Text = "";
    } else if (kind == "progress") {
        _face.Title.Text = product.Name + "<#A39390FF><size=-15>\n- Bundle -</size>";
        _face.Rules.Text = "<indent=-25%>Gems,</indent>\n<indent=-5%>Packs</indent>\n<indent=15%>& Gear!";
    } else if (kind == "starter") {
        _face.Rules.Text = "Unique Weapon\n+\n5 Packs";
    }
}
