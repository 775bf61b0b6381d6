/*
 * Opens one card in a modal box and builds what surrounds it: its upgrade or recipe, rows for its
 * signs, tooltips, and a panel for war cards. Show first clears what the last card left, then lets
 * the tag of the list choose the mode. The second card and the active recipe container record that
 * mode, and the later steps read them. The large card widgets are made once and then given new
 * cards. The consume button builds on the result of Show, and the next Show drops its callback.
 */
#include "screens/shared/ModalCardDisplay.h"

#include "cards/face/CardFace.h"
#include "cards/widget/CardGlowManager.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "foundation/look/CardConfig.h"
#include "foundation/look/GameConfig.h"
#include "foundation/text/UtilString.h"
#include "gui/boxes/PopupAnimText.h"
#include "gui/lists/IItemList.h"
#include "gui/screens/GUIRoot.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/crafting/ServerRecipes.h"
#include "state/hub/GameManager.h"

#include <algorithm>
#include <utility>

AUTHORED(ModalCardDisplay, GUIElement, CardAnchor, CardAnchorB0, ArrowImage, Signs, TooltipContainer,
         TooltipTemplate, ButtonConsume, PanelExtraInfo, PanelExtraInfoLayout, PanelExtraInfoTitle,
         ExtraInfoTextGeneral, PanelExtraInfoBattlefieldGold, PanelExtraInfoBattlefieldBanner,
         PanelExtraInfoBattlefieldAlly, PanelExtraInfoBattlefieldLandmark, CardRecipeContainer,
         CardRecipeAnchors, CardRecipeNumbers, ClickConsume, OnBack);

engine::Ref<ModalCardDisplay> ModalCardDisplay::Instance;

namespace {

constexpr float Large = 700, Ingredient = 320;  // widths of the cards

// Creates the widget on first use and stores it through the reference; later calls only give it
// another card, so `anchor` and `width` count just at creation. The glow is reset each time
// because ShowConsumeButton may have left it on.
GUICard& Put(engine::Ref<GUICard>& widget, engine::Object& anchor, float width,
             const ModalCardDisplay::CardPointer& card, bool isAsOwned = false) {
    if (!widget)
        widget = GUICard::InstantiateCardOnObjectAndInit(*CardConfig::Instance->CardTemplateBase, anchor,
                                                         width, card, 1, {}, {});
    widget->ShowUpgradedIfAny = isAsOwned;
    widget->SetDisplayObject(card, 0, 0);
    widget->SetGlowing(false);
    widget->ButtonEnabled(false);
    return *widget;
}

// Points at string literals, which last as long as the program, so copies need not own the text.
struct WarText {
    const char *Title, *Text;
};
// What a card of this kind does for the defence against raids.
std::optional<WarText> WarTextOf(CardSubType kind) {
    switch (kind) {
        case CardSubType::Level:
            return {{"Battlefield",
                     "A Battlefield can be selected as your defense against Raiders. Any players raiding you "
                     "will "
                     "meet your defenders here."}};
        case CardSubType::Banner:
            return {{"Banner",
                     "Used in Raid Defense.\nAssign a Banner to your Raid Defense to provide bonuses to your "
                     "defenders or penalties to your enemies."}};
        case CardSubType::Ally:
            return {
                {"Ally",
                 "Used in Raid Defense.\nIf your Battlefield has Ally slots, you can assign Allies to it on "
                 "your "
                 "Raid Defense setup.\nAllies are combat units that will join your defending heroes at the "
                 "start of battle and fight alongside them against the attackers."}};
        case CardSubType::Landmark:
            return {
                {"Landmark",
                 "Used in Raid Defense.\nIf your Battlefield has Landmark slots, you can assign Landmarks to "
                 "it "
                 "on your Raid Defense setup.\nLandmarks change the rules of the Battlefield and can provide "
                 "both bonuses to your defending heroes or penalties to the attacker."}};
        default:
            return {};
    }
}

std::string Indented(const std::string& text) { return "<line-indent=5%>" + text; }

// Shows how many slots there are, or hides the row if there are none.
void ShowSlots(const ModalCardDisplay::LabelPart& label, int32_t number, const char* kind) {
    // The parent is hidden rather than the label, so that whatever else stands in the row goes
    // with it.
    label->Host().Parent()->SetActive(number > 0);
    // `kind` brings its own leading space, as it is joined directly to the number.
    label->SetText(Indented(std::to_string(number) + UtilString::Plural(kind, number) + "."));
}

}  // namespace

void ModalCardDisplay::DoAwake() {
    if (engine::BecomeInstance(*this)) Host().SetActive(false);
}

// Stops the routines first, so that a ShowExtraInfo still waiting for its next frame cannot go on
// working for the new card. The loop removes the tooltips at index 1 until only the first child is
// left.
void ModalCardDisplay::Clear() {
    StopRoutines();
    _clickConsumeCallback = nullptr;
    _card2 = nullptr;
    while (TooltipContainer->ChildCount() > 1) engine::Destroy(*TooltipContainer->Child(1));
    // The recipe container has to go off here, because Show and ShowSigns take its state as the
    // sign that a recipe is on view. Signs is not in the list, as ShowSigns sets it for each card.
    for (const Part& part : {ButtonConsume, TooltipContainer, PanelExtraInfo, PanelExtraInfoBattlefieldGold,
                             PanelExtraInfoBattlefieldBanner, ArrowImage, CardRecipeContainer, CardAnchorB0})
        part->SetActive(false);
    for (const LabelPart& label :
         {ExtraInfoTextGeneral, PanelExtraInfoBattlefieldAlly, PanelExtraInfoBattlefieldLandmark})
        label->Host().Parent()->SetActive(false);
}

void ModalCardDisplay::Show(const CardPointer& card, const IItemList* from) {
    Clear();
    Host().SetActive(true);
    GUIRoot::Instance->RegisterModalScreen(*this);
    _card = card;
    // Has to come before the card is put on its widget, since ShowUpgrade replaces _card. A list
    // with both tags shows the upgrade.
    if (from && from->HasTag("upgrade"))
        ShowUpgrade();
    else if (from && from->HasTag("craft"))
        ShowRecipe();
    // Shows an owned upgraded card as upgraded, like the lists of the player's cards.
    Put(_guiCard, *CardAnchor, Large, _card, !_card2 && !CardRecipeContainer->IsActive());
    if (_card2) {
        CardAnchorB0->SetActive(true);
        Put(_guiCard2, *CardAnchorB0, Large, _card2);
    }
    engine::LogInfo(fmt::format("SHOW CARD {} {} {} {}", card->Name, engine::EnumName(card->MainType),
                                engine::EnumName(card->SubType), card->Text));
    ShowSigns();
    ShowTooltips();
    StartRoutine(ShowExtraInfo());
}

// Shows the upgraded card beside the present one.
void ModalCardDisplay::ShowUpgrade() {
    // The flags below are set on two new cards, so the card passed to Show keeps its own.
    const auto upgraded = std::make_shared<ServerCard>(*_card, false);
    _card2 = std::make_shared<ServerCard>(*upgraded, false);
    upgraded->IsUpgrade = upgraded->ShowUpgradedIfAny = true;
    _card2->IsUpgrade = _card2->ShowUpgradedIfAny = false;
    // From here on the signs, the tooltips and the consume callback get the upgraded copy instead
    // of the card that the caller passed.
    _card = upgraded;
    ArrowImage->SetActive(true);
}

void ModalCardDisplay::ShowRecipe() {
    CardRecipeContainer->SetActive(true);
    const auto recipe = Quillvane::GameManager::Recipes()->GetCardRecipe(*_card);
    for (size_t i = 0; i < CardRecipeAnchors.size(); ++i) {
        engine::Object& anchor = *CardRecipeAnchors[i];
        anchor.SetActive(i < recipe.size());
        // A recipe of 3 parts with 5 anchors hides the last two, and parts beyond the anchors are
        // not shown. The numbers are read by the same index, so each anchor in use needs its
        // label.
        if (i >= recipe.size()) continue;
        const ServerCard& part = *recipe[i];
        // Finds the widget that an earlier recipe left under this anchor. No member keeps it, so
        // without this search Put would add another card each time.
        engine::Ref<GUICard> widget = anchor.GetBelow<GUICard>(engine::Parts::All);
        Put(widget, anchor, Ingredient, recipe[i]).EnableClickInfo = false;
        // For money the player's amount comes from the campaign; for other parts the card itself
        // carries it.
        const int32_t has = part.MainType == CardMainType::Money
                                ? Quillvane::GameManager::Campaign()->GetCurrency(part.SubType)
                                : part.Number;
        CardRecipeNumbers[i]->SetText(UtilString::RequirementCounter(has, part.NumberRequired));
        // Done after Put, which may just have added a card under the anchor, so that the number's
        // parent comes after its siblings.
        CardRecipeNumbers[i]->Host().Parent()->MoveToLast();
    }
}

// Explains the signs on the card's face. Two cards or a recipe leave no room for that.
void ModalCardDisplay::ShowSigns() {
    using enum ServerCard::AttackType;
    const bool isAbility = _card->MainType == CardMainType::Ability;
    const bool hasRoom = !_card2 && !CardRecipeContainer->IsActive();
    Signs->SetActive(hasRoom && (isAbility || _card->MainType == CardMainType::Equipment));
    // The layout needs a row for each name used below, even for signs that the card lacks; Check
    // names a missing one before the row is used.
    const auto show = [this](const char* sign, bool isThere) -> engine::Object& {
        engine::Object* row = Signs->Find(sign);
        engine::Check(row, "The signs of a card have no row " + std::string(sign));
        row->SetActive(isThere);
        return *row;
    };
    // Any attack of an ability that is neither Melee nor MeleeAll counts as ranged. Other cards
    // get none of the three attack rows, whatever their Attack says.
    const bool attacks = isAbility && _card->Attack != No,
               isMelee = _card->Attack == Melee || _card->Attack == MeleeAll;
    show("Cost", isAbility);
    show("Blow", attacks);
    show("Melee", attacks && isMelee);
    show("Range", attacks && !isMelee);
    // The elements and the area are read from the data of the card's face, so that the rows
    // explain what the face lists.
    const CardFace face = CardFace::Of(*_card, CardFace::For::Picture, false);
    for (const ElementType element : engine::EnumValues<ElementType>())
        show(engine::EnumName(element).c_str(), std::ranges::count(face.Elements, static_cast<int>(element)));
    using Parts = CardFaceParts;
    // The area picture can belong to one of three parts of the face, so each is compared by its
    // member pointer.
    const auto area = std::ranges::find_if(face.Pictures, [](const CardFace::Picture& picture) {
        return picture.On == &Parts::CardIconArea || picture.On == &Parts::CardIconAreaAttack ||
               picture.On == &Parts::CardIconAreaGear;
    });
    // The sprite is read only if the row was switched on, which means that the search found a
    // picture; the end iterator must not be read.
    if (engine::Object& row = show("Area", area != face.Pictures.end()); row.IsActive())
        row.Find("Icon")->Get<engine::Image>()->SetSprite(area->Sprite);
    show("Weapon", _card->SubType == CardSubType::Weapon);
    show("Worn", _card->SubType == CardSubType::Armor || _card->SubType == CardSubType::Other);
    const auto speaksOf = [this](const char* sign) { return _card->Text.find(sign) != std::string::npos; };
    // Either the scope or the marker in the text is enough. The spaces around the marker keep it
    // from matching inside a longer word.
    show("Harm", isAbility && (_card->ScopeNeg || speaksOf(" NEG ")));
    show("Help", isAbility && (_card->ScopePos || speaksOf(" POS ")));
    const auto icon = GameConfig::Instance ? GameConfig::Instance->GetClassIcon(_card->Class) : nullptr;
    // A missing config or a class without an icon hides the row, so the empty sprite set below is
    // not seen.
    engine::Object& ofClass = show("Class", icon != nullptr);
    ofClass.Find("Icon")->Get<engine::Image>()->SetSprite(icon);
    ofClass.Find("Text")->Get<engine::Label>()->SetText("Only for " + engine::EnumName(_card->Class) + "s");
    show("Rarity", _card->SubType != CardSubType::Special)
        .Find("Text")
        ->Get<engine::Label>()
        ->SetText(engine::EnumName(static_cast<RarityType>(_card->Rarity)));
}

// Tips come from the cards listed in PlayToolTips; only if that list is empty does a battlefield
// show its own text as a tip without a title.
void ModalCardDisplay::ShowTooltips() {
    const auto add = [this](const std::string& title, const std::string& text) {
        TooltipContainer->SetActive(true);
        engine::Object& tip = engine::Copy(TooltipTemplate->Host(), TooltipContainer.Get());
        // Keeps a scale set on the template from carrying over to the copy.
        tip.Transform().SetLocalScale(1);
        tip.Get<PopupAnimText>()->Init(title, text);
    };
    if (!_card->PlayToolTips.empty()) {
        TooltipContainer->SetActive(true);
        const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
        // Without a campaign, or for an ID that yields no card, the tip is left out and the others
        // still show.
        for (const int32_t id : _card->PlayToolTips)
            if (const auto card = campaign ? campaign->GetCard(id, false) : nullptr)
                add(card->Name, card->Text);
    } else if (_card->MainType == CardMainType::War && _card->SubType == CardSubType::Level &&
               !_card->Text.empty()) {
        engine::LogInfo("TOOLTIP");
        add({}, _card->Text);
    }
    engine::Layout::NowAll();
}

// Spreads the work over two frames. Cards other than war cards leave at once, and their panel
// stays hidden as Clear left it.
engine::Routine ModalCardDisplay::ShowExtraInfo() {
    if (_card->MainType != CardMainType::War) co_return;
    ExtraInfoTextGeneral->Host().Parent()->SetActive(true);
    const std::optional<WarText> text = WarTextOf(_card->SubType);
    if (text) {
        PanelExtraInfoTitle->SetText(text->Title);
        ExtraInfoTextGeneral->SetText(Indented(text->Text));
    }
    if (_card->SubType == CardSubType::Level) {
        PanelExtraInfoBattlefieldGold->SetActive(true);
        PanelExtraInfoBattlefieldBanner->SetActive(true);
        ShowSlots(PanelExtraInfoBattlefieldAlly, _card->WarLevelAllySlot, " Ally slot");
        ShowSlots(PanelExtraInfoBattlefieldLandmark, _card->WarLevelLandmarkSlot, " Landmark slot");
    }
    // The texts know their heights only in the next frame.
    PanelExtraInfoLayout->SetOn(false);
    PanelExtraInfo->SetActive(true);
    // If Clear stops the routine during this wait, the layout group stays off until a later war
    // card passes through both steps.
    co_await engine::NextFrame();
    // Only now does the group arrange the rows, with the heights that the texts have gained in the
    // meantime.
    PanelExtraInfoLayout->SetOn(true);
    engine::Layout::NowAll();
}

// Relies on the card and the widget that Show has set, and has to follow it because Show clears
// the callback and hides the button. With a Number of 0 the button is visible but cannot be
// pressed, and the card does not glow.
void ModalCardDisplay::ShowConsumeButton(std::function<void(const CardPointer&)> consume) {
    _clickConsumeCallback = std::move(consume);
    ButtonConsume->SetActive(true);
    ButtonConsume->Get<engine::Button>()->SetInteractable(_card->Number > 0);
    using Glow = CardGlowManager;
    _guiCard->GlowManager->SetGlowStyle(Glow::GlowColorOption::Gold, Glow::GlowAnimationOption::Fast, 1);
    _guiCard->SetGlowing(_card->Number > 0);
}

void ModalCardDisplay::ClickConsume() {
    // Emptied before the call, so that a second click during it finds no callback and cannot
    // consume the card twice.
    const auto consume = std::exchange(_clickConsumeCallback, nullptr);
    if (consume) consume(_card);
    // Also closes the box when no callback was set.
    Hide();
}
