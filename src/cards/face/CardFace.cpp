/*
 * Transfers the description of a card's face onto the parts of a card widget. PutOn calls one
 * helper for each group of parts: background, pictures, texts, badges, elements, stars, upgrade
 * marks and slots. Parts that the widget lacks are skipped, and pictures or marks that the face
 * does not name are switched off, so a widget can be used again for another card. The face itself
 * is never changed.
 */
#include "cards/face/CardFace.h"

#include "engine/data/Pattern.h"
#include "engine/render/Sprite.h"
#include "gui/elements/AnimateElement.h"

#include <algorithm>

namespace {

using Parts = CardFaceParts;

// All pictures and marks that a face may show. Those that it does not name are hidden.
constexpr Parts::ImagePart Parts::*pictures[] = {&Parts::CardImage,
                                                 &Parts::CardImageEquipment,
                                                 &Parts::CardImageLevel,
                                                 &Parts::CardImageSpecial,
                                                 &Parts::CardImageFull,
                                                 &Parts::CardWindow,
                                                 &Parts::CardBackgroundTextBox,
                                                 &Parts::CardParchment,
                                                 &Parts::CardDecoration,
                                                 &Parts::CardIconUpgrade,
                                                 &Parts::InnateBackArcher,
                                                 &Parts::InnateBackFighter,
                                                 &Parts::InnateBackMage,
                                                 &Parts::InnateBackPriest,
                                                 &Parts::InnateBackRogue,
                                                 &Parts::InnateBackMonster,
                                                 &Parts::CardIconArea,
                                                 &Parts::CardIconAreaAttack,
                                                 &Parts::CardIconAreaGear,
                                                 &Parts::CardIconAreaInnate,
                                                 &Parts::CardIconScopeNeg,
                                                 &Parts::CardIconScopePos,
                                                 &Parts::CardDurInfinity,
                                                 &Parts::ClassSideIconBack,
                                                 &Parts::ClassSideIconIcon,
                                                 &Parts::ClassSideIconFrameMetal,
                                                 &Parts::ClassSideIconFrameGold,
                                                 &Parts::CardIconAttackMelee,
                                                 &Parts::CardIconAttackRange};
// Counts from the start of `pictures`, so CardImage to CardImageFull, at index 0 to 4, must stay
// in front. Another art picture belongs among them, with this number raised.
constexpr int ArtCount = 5;  // the first ones show the card's art, or a placeholder
constexpr Parts::Part Parts::*marks[] = {
    &Parts::TypeSword,      &Parts::TypeShield,    &Parts::TypeAlly,
    &Parts::TypeBanner,     &Parts::TypeLandmark,  &Parts::TypePotion,
    &Parts::TypePotionPlus, &Parts::HeroIconSword, &Parts::HeroIconArrow};

// Switches the parent of the value, so that the badge's plate goes with it.
template <class T>
void ShowBadge(const engine::Ref<T>& value, bool show) {
    if (value && value->Host().Parent()) value->Host().Parent()->SetActive(show);
}

// An empty text hides the badge and leaves the old text in the label.
void WriteBadge(const Parts::LabelPart& label, const std::string& text) {
    ShowBadge(label, !text.empty());
    if (label && !text.empty()) label->SetText(text);
}

// The plate behind a text: the nearest picture among its parents in the arrangement; null if there is none.
engine::Image* PlateOf(const engine::Label& label, const engine::Object& arrangement) {
    // Stops below the arrangement, so a picture on the arrangement itself is never taken for a
    // plate.
    for (engine::Object* object = label.Host().Parent(); object && object != &arrangement;
         object = object->Parent())
        if (auto* plate = object->Get<engine::Image>()) return plate;
    return nullptr;
}

void Style(const CardFace::Words& words, const Parts::LabelPart& label, const engine::Object& arrangement) {
    if (!label) return;
    // A missing text hides label and plate. An empty text hides the plate but leaves the label
    // active.
    label->Host().SetActive(words.Text.has_value());
    if (engine::Image* plate = PlateOf(*label, arrangement)) {
        plate->Host().SetActive(words.Text && !words.Text->empty());
        // The tint falls back to white, so the plate does not keep the colour of an earlier card.
        // The label's own settings below change only if the face gives them.
        plate->SetTint(words.PlateTint.value_or(engine::Color::White()));
    }
    if (words.Tint) label->SetColor(*words.Tint);
    if (words.Font) label->SetMaterial(words.Font);
    if (words.HasGradient) label->SetHasGradient(*words.HasGradient);
    engine::RectTransform& place = *label->Host().Rect();
    // Only the left and right anchors change; the height stays as arranged.
    if (words.Sides)
        place.SetAnchors({words.Sides->x, place.AnchorMin().y}, {words.Sides->y, place.AnchorMax().y});
    // The value is a factor of the line spacing: 0.5 with a line spacing of 20 gives 10.
    if (words.ParagraphSpacing) label->SetParagraphSpacing(*words.ParagraphSpacing * label->LineSpacing());
}

// Shows `count` stars, centred.
void ShowStars(const std::vector<Parts::ImagePart>& stars, int count, engine::Color tint) {
    constexpr float distance = 40;
    for (int i = 0; i < static_cast<int>(stars.size()); ++i) {
        const Parts::ImagePart& star = stars[static_cast<size_t>(i)];
        if (!star) continue;
        star->Host().SetActive(i < count);
        star->SetColor(tint);
        engine::RectTransform& place = *star->Host().Rect();
        // Three stars stand at -40, 0 and 40, two at -20 and 20. Stars from `count` on are hidden,
        // so their places do not matter.
        const float fromMiddle = static_cast<float>(i) - static_cast<float>(count - 1) / 2;
        place.SetAnchoredPosition({fromMiddle * distance, place.AnchoredPosition().y});
    }
}

// A mark's name begins with its family and the least rarity for which it shows, as in A2. X stands for all.
void ShowUpgradeMarks(const CardFace& face, const Parts& parts) {
    const Parts::Part& container = parts.CardUpgradeContainer;
    if (!container) return;
    // They stand on the title's plate, which is higher for a title of two lines.
    const GUICardTextContent* texts = parts.CurrentTextContent();
    // Uses the text content that ShowTexts has just set. Without a plate the container stays where
    // it is.
    if (engine::Image* plate = texts && texts->Title ? PlateOf(*texts->Title, texts->Host()) : nullptr)
        container->SetParent(&plate->Host(), engine::Keep::Local);
    for (auto* mark : container->GetAllBelow<engine::Image>(engine::Parts::All)) {
        const std::string& name = mark->Host().Name();
        // A family of 0 hides all marks, also those that begin with X.
        const bool isIts =
            face.UpgradeFamily != 0 && name.size() > 1 && (name[0] == 'X' || name[0] == face.UpgradeFamily);
        // A2 is hidden at rarity 1 and shown from rarity 2 on. A name whose second character is
        // not a digit has no such limit.
        const bool isPrecious =
            name.size() > 1 && name[1] >= '0' && name[1] <= '9' && name[1] - '0' > face.UpgradeRarity;
        mark->Host().SetActive(isIts && !isPrecious);
        if (face.UpgradeIcon) mark->SetSprite(face.UpgradeIcon);
    }
}

void ShowElements(const std::vector<int>& elements, const Parts& parts) {
    const Parts::ImagePart icons[] = {parts.IconElementDamage, parts.IconElementDamage2};
    for (size_t i = 0; i < std::size(icons); ++i) {
        // Missing entries become -1 and are hidden like numbers beyond the table. With the single
        // element 3, the first badge shows Elements[3] and the second disappears.
        const int element = i < elements.size() ? elements[i] : -1;
        const bool isKnown = element >= 0 && element < static_cast<int>(parts.Elements.size());
        ShowBadge(icons[i], isKnown);
        if (icons[i] && isKnown) icons[i]->SetSprite(parts.Elements[static_cast<size_t>(element)]);
    }
}

void ShowSlots(const std::vector<CardFace::Slot>& slots, const Parts& parts) {
    // Indexed by the number of the Slot value, so the order here must follow that enum.
    const std::shared_ptr<engine::Sprite> icons[] = {nullptr, parts.WarSpriteBanner, parts.WarSpriteLandmark,
                                                     parts.WarSpriteAlly};
    for (size_t i = 0; i < parts.WarSlots.size(); ++i) {
        const Parts::ImagePart& frame = parts.WarSlots[i];
        if (!frame) continue;
        // Frames beyond the end of the list count as empty: they stay visible but faint, without
        // an icon.
        const auto kind = i < slots.size() ? slots[i] : CardFace::Slot::None;
        frame->SetAlpha(kind == CardFace::Slot::None ? 0.2f : 1);
        engine::Object* icon = frame->Host().Find("Icon");
        if (!icon) continue;
        icon->SetActive(kind != CardFace::Slot::None);
        icon->Get<engine::Image>()->SetSprite(icons[static_cast<size_t>(kind)]);
    }
}

void ShowBackground(const CardFace& face, const Parts& parts) {
    for (const auto& part : {parts.CardBackground, parts.CardFrame}) {
        if (!part) continue;
        part->SetSprite(face.Background);
        part->SetColor(face.BackgroundTint);
    }
    // Only the background is scaled; the frame keeps its size.
    if (parts.CardBackground) parts.CardBackground->Host().Transform().SetLocalScale({face.Scale, 1});
}

void ShowPictures(const CardFace& face, const Parts& parts) {
    for (size_t i = 0; i < std::size(pictures); ++i) {
        const Parts::ImagePart& part = parts.*pictures[i];
        if (!part) continue;
        // If a face names the same picture twice, the first entry counts.
        const auto shown = std::find_if(face.Pictures.begin(), face.Pictures.end(),
                                        [&](const auto& picture) { return picture.On == pictures[i]; });
        part->Host().SetActive(shown != face.Pictures.end());
        if (shown == face.Pictures.end()) continue;
        // Art without a sprite gets the placeholder, so no picture of an earlier card remains.
        // Other pictures keep the sprite they already have.
        if (shown->Sprite || i < ArtCount)
            part->SetSprite(shown->Sprite ? shown->Sprite : parts.CardImagePlaceholder);
        part->SetColor(shown->Tint);
        engine::RectTransform& place = *part->Host().Rect();
        if (shown->Height) place.SetAnchoredPosition({place.AnchoredPosition().x, *shown->Height});
    }
    for (const auto mark : marks)
        if (parts.*mark)
            (parts.*mark)
                ->SetActive(std::find(face.Marks.begin(), face.Marks.end(), mark) != face.Marks.end());
}

// Keeps a number on one line with the word after it.
std::string WithWholeNumbers(const std::string& text) {
    // In "Deal 3 damage" the space after the 3 becomes a no-break space. A space before a bracket
    // stays, since a word character must follow. The pattern is built once and kept.
    static const engine::Pattern number("(\\d(</nobr>)?) (?=\\w)");
    return number.Replace(text, "$1\u00A0");
}

void ShowTexts(const CardFace& face, Parts& parts) {
    GUICardTextContent* texts = face.Layout ? (parts.*face.Layout).Get() : nullptr;
    // Set even when there is no layout, so that ShowUpgradeMarks does not use the texts of the
    // last card.
    parts.SetCurrentTextContent(texts);
    if (!texts) return;
    // Comes before Show and Style, which then apply this card's texts and settings on top of the
    // restored arrangement.
    texts->Restore();
    texts->Show(face.Title.Text.value_or(""), WithWholeNumbers(face.Rules.Text.value_or("")));
    Style(face.Title, texts->Title, texts->Host());
    Style(face.Rules, texts->Text, texts->Host());
}

void ShowBadges(const CardFace& face, const Parts& parts) {
    WriteBadge(parts.Cost, face.Cost);
    WriteBadge(parts.CardIconLabelMarkersStart, face.StartMarkers);
    WriteBadge(parts.WarGoldLabel, face.WarGold);
    if (parts.CardIconAttack) {
        parts.CardIconAttack->Host().SetActive(!face.AttackValue.empty());
        parts.CardIconAttack->SetColor(face.AttackTint);
    }
    if (parts.AttackValue) {
        // The label gets its text even if that is empty, which clears the number of the last card.
        parts.AttackValue->SetText(face.AttackValue);
        parts.AttackValue->SetColor(face.AttackValueTint);
    }
    for (const auto& gem : parts.CardClassGem) {
        if (!gem) continue;
        // All gems show the same class picture, or none of them is visible.
        gem->Host().SetActive(face.ClassGem != nullptr);
        if (face.ClassGem) gem->SetSprite(face.ClassGem);
    }
    // Ends the function for widgets without a glow, so badges added later belong above this line.
    if (!parts.CardCircleGlow) return;
    parts.CardCircleGlow->SetActive(face.CircleGlow > 0);
    if (auto* pulse = parts.CardCircleGlow->Get<AnimateElement>()) pulse->AlphaMod = face.CircleGlow;
}

}  // namespace

void CardFace::PutOn(CardFaceParts& parts) const {
    ShowBackground(*this, parts);
    ShowPictures(*this, parts);
    // Has to run before ShowUpgradeMarks, which places its marks on the title plate of the current
    // texts.
    ShowTexts(*this, parts);
    ShowBadges(*this, parts);
    ShowElements(Elements, parts);
    ShowStars(parts.RarityStars, Stars, StarTint);
    ShowUpgradeMarks(*this, parts);
    ShowSlots(Slots, parts);
}
