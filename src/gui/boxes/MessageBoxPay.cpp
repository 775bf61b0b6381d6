/*
 * Offers a payment in gems or by one of several cards and reports the choice through one callback.
 * Show resets the settings, fills the labels and puts the cards into the anchors. The OK button
 * and the cards lead to the same callback, told apart by its first argument. Hiding the box drops
 * both callbacks.
 */
#include "gui/boxes/MessageBoxPay.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "state/cards/ServerCard.h"

AUTHORED(MessageBoxPay, GUIElement, Title, Text, GemCost, Badge, ButtonCancel, WayOut, PayCardAnchors,
         LabelLowerText, ClickOK, ClickCancel, ClickScreen);

engine::Ref<MessageBoxPay> MessageBoxPay::Instance;
MessageBoxPay::MakeCard MessageBoxPay::ShowCard;

void MessageBoxPay::Show(const std::string& title, const std::string& text,
                         std::shared_ptr<engine::Sprite> badge, int /*goldCost*/, int gemCost,
                         bool allowScreenClickCancel, PayOkHandler clickOK, std::function<void()> clickCancel,
                         const Cards& payCards) {
    // Undoes what the last caller changed. Whoever wants the box to stay open after an answer must
    // clear HideOnOK after Show.
    ResetSettings();
    HideOnScreenClick = allowScreenClickCancel;
    _clickOKCallback = std::move(clickOK);
    _clickCancelCallback = std::move(clickCancel);
    Title->SetText(title);
    Text->SetText(text);
    GemCost->SetText(Util::ToGUI(gemCost));
    Badge->SetSprite(std::move(badge));
    ButtonCancel->SetActive(!allowScreenClickCancel);
    WayOut->SetActive(allowScreenClickCancel);
    LabelLowerText->Host().Parent()->SetActive(false);
    // Visits every anchor to remove old cards. With three anchors and two cards the third stays
    // empty; with four cards the fourth is not shown.
    for (size_t i = 0; i < PayCardAnchors.size(); ++i) {
        for (engine::Object* old : PayCardAnchors[i]->Children()) engine::Destroy(*old);
        if (i < payCards.size() && ShowCard)
            ShowCard(*PayCardAnchors[i], payCards[i], [this, card = payCards[i]] { ClickPayCard(*card); });
    }
    FadeIn();
}

void MessageBoxPay::ShowLowerText(const std::string& text) {
    LabelLowerText->SetText(text);
    LabelLowerText->Host().Parent()->SetActive(true);
}

void MessageBoxPay::ClickOK() {
    if (IsLeaving()) return;
    if (HideOnOK) FadeOut();
    // Copied and not emptied, since a box that stays open can be answered again. The copy also
    // survives if the callback shows the box anew and so replaces the member.
    if (const PayOkHandler answer = _clickOKCallback) answer("gems", -1);
}

void MessageBoxPay::ClickPayCard(const ServerCard& card) {
    engine::LogInfo("CLICK PAY CARD");
    // A card with a number below 1 can't pay: the tap is ignored and the box stays open.
    if (IsLeaving() || card.Number < 1) return;
    if (HideOnOK) FadeOut();
    if (const PayOkHandler answer = _clickOKCallback) answer("card", card.CardID);
}

void MessageBoxPay::ClickScreen() {
    if (HideOnScreenClick) ClickCancel();
}

void MessageBoxPay::ClickCancel() {
    if (IsLeaving()) return;
    FadeOut();
    if (const auto answer = _clickCancelCallback) answer();
}

void MessageBoxPay::OnHide() {
    _clickOKCallback = {};
    _clickCancelCallback = {};
    HideAtOnce();
}
