/*
 * Fills one copy of the reward template with cards, with or without a title, and later marks it as
 * current or claimed. Show must come first, as it makes the cards that EnableGlow and SetToClaimed
 * look up below the host. It also removes parts of the template, so the copy can't be filled a
 * second time.
 */
#include "screens/flow/event/RewardObject.h"

#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "foundation/look/ColorHSL.h"
#include "screens/shared/CardAmount.h"
#include "state/cards/ServerCard.h"

AUTHORED(RewardObject, Component, Label, LabelClaimed, LabelGlow, Anchors, CardWidth);

// Without a title its whole box goes, and the label with it. SetToClaimed therefore tests the
// labels before it uses them.
void RewardObject::Show(const RecordList<ServerCard>& rewards) {
    engine::Destroy(*Label->Host().Parent());
    engine::Destroy(LabelClaimed->Host());
    PlaceCards(rewards);
}

void RewardObject::Show(const RecordList<ServerCard>& rewards, const std::string& title) {
    LabelGlow->SetActive(false);
    LabelClaimed->Host().SetActive(false);
    if (rewards.size() > 2) Host().Rect()->SetWidth(800);
    Label->SetText(title);
    // A title of one or two characters, such as "#1", stands 20 canvas units higher, with its box.
    if (title.size() <= 2)
        for (engine::Object* part : {Label->Host().Parent(), LabelGlow.Get()}) {
            // The shift is added to the present position, so a second call would move the title
            // again.
            engine::RectTransform& place = *part->Rect();
            place.SetAnchoredPosition(place.AnchoredPosition() + glm::vec2(0, 20));
        }
    PlaceCards(rewards);
}

void RewardObject::PlaceCards(const RecordList<ServerCard>& rewards) {
    for (size_t i = 0; i < Anchors.size(); ++i) {
        // Anchors without a card are removed: five anchors and two cards leave two. Cards beyond
        // the number of anchors are not shown.
        if (i >= rewards.size() || !rewards[i]) {
            engine::Destroy(*Anchors[i]);
            continue;
        }
        const GUICard& card = *GUICard::InstantiateCardOnObjectAndInit(
            *CardConfig::Instance->CardTemplateBase, *Anchors[i]->Child(0), static_cast<float>(CardWidth),
            rewards[i], 0, {}, {});
        card.NumberDeck->Host().Transform().SetLocalPosition({0, -400, 0});
        ShowCardAmount(card, rewards[i]->Number);
    }
}

// The cards' glow is set either way, but the title's is only ever switched on here.
void RewardObject::EnableGlow(bool titleGlow, bool cardGlow) {
    for (GUICard* card : Host().GetAllBelow<GUICard>(engine::Parts::All)) card->SetGlowing(cardGlow);
    if (titleGlow && LabelGlow) LabelGlow->SetActive(true);
}

void RewardObject::SetToClaimed() {
    for (GUICard* card : Host().GetAllBelow<GUICard>(engine::Parts::All)) card->SetEnabled(false);
    if (LabelClaimed) LabelClaimed->Host().SetActive(true);
    if (!Label) return;
    // Label and box are darkened by the same factor, starting from their present colors. A second
    // call would darken them further.
    Label->SetColor(ColorExtentions::Darken(Label->Color(), 0.6F));
    auto* box = Label->Host().Parent()->Get<engine::Image>();
    if (box) box->SetColor(ColorExtentions::Darken(box->Color(), 0.6F));
}
