#pragma once
#include "cards/face/GUICardTextContent.h"
#include "engine/core/Object.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

#include <vector>

// The parts of a card's face: a second base class for components that show one. The template
// cards/face/CardFaceParts holds all parts; a smaller card leaves some out. Parts that a face does not name
// are hidden, see CardFace.
struct CardFaceParts {
    using ImagePart = engine::Ref<engine::Image>;
    using LabelPart = engine::Ref<engine::Label>;
    using Part = engine::Ref<engine::Object>;
    using Texts = engine::Ref<GUICardTextContent>;
    using SpritePointer = std::shared_ptr<engine::Sprite>;

    // ---- texts: a face shows one of these ----
    Texts TextStandard{}, TextEquipment{}, TextGoldCard{}, TextGoldCounterCard{}, TextLevel{}, TextText{},
        TextTextOnly{}, TextProduct{}, TextHero{}, TextFullImage{};

    // ---- pictures ----
    ImagePart CardBackground{};  // holds all other pictures; a finished face hides them and is shown here
    ImagePart CardWindow{};      // lies behind pictures that do not fill the window
    ImagePart CardFrame{};  // the background once more, in front of the art that shows through its window
    ImagePart CardImage{}, CardImageEquipment{}, CardImageLevel{}, CardImageSpecial{}, CardImageFull{};
    ImagePart CardBackgroundTextBox{}, CardParchment{}, CardDecoration{}, CardIconUpgrade{};
    ImagePart InnateBackArcher{}, InnateBackFighter{}, InnateBackMage{}, InnateBackPriest{},
        InnateBackRogue{}, InnateBackMonster{};
    ImagePart CardIconArea{}, CardIconAreaAttack{}, CardIconAreaGear{}, CardIconAreaInnate{};
    ImagePart CardIconScopeNeg{}, CardIconScopePos{}, CardDurInfinity{};
    ImagePart ClassSideIconBack{}, ClassSideIconIcon{}, ClassSideIconFrameMetal{}, ClassSideIconFrameGold{};
    std::vector<ImagePart> CardClassGem{}, RarityStars{}, WarSlots{};
    Part CardUpgradeContainer{};  // the marks of upgraded cards; CardFace.cpp explains their names
    Part CardCircleGlow{};        // pulses behind precious equipment

    // ---- values; the parents of these labels and icons are their badges ----
    LabelPart Cost{}, AttackValue{}, CardIconLabelMarkersStart{}, WarGoldLabel{};
    ImagePart CardIconAttack{}, CardIconAttackMelee{}, CardIconAttackRange{};
    ImagePart IconElementDamage{}, IconElementDamage2{};

    // ---- pictures for each number or kind ----
    std::vector<SpritePointer> Elements{};  // icon of each element
    SpritePointer WarSpriteBanner{}, WarSpriteAlly{}, WarSpriteLandmark{};
    SpritePointer CardImagePlaceholder{};  // for a card without a picture

    // ---- marks ----
    Part TypeSword{}, TypeShield{}, TypeAlly{}, TypeBanner{}, TypeLandmark{}, TypePotion{}, TypePotionPlus{};
    Part HeroIconSword{}, HeroIconArrow{};

    GUICardTextContent* CurrentTextContent() const { return _currentTextContent.Get(); }
    void SetCurrentTextContent(GUICardTextContent* texts);  // shows these texts, and hides the others

  private:
    Texts _currentTextContent{};
};

// For the AUTHORED line of a class with these parts.
#define CARD_FACE_PARTS                                                                                      \
    TextStandard, TextEquipment, TextGoldCard, TextGoldCounterCard, TextLevel, TextText, TextTextOnly,       \
        TextProduct, TextHero, TextFullImage, CardBackground, CardWindow, CardFrame, CardImage,              \
        CardImageEquipment, CardImageLevel, CardImageSpecial, CardImageFull, CardBackgroundTextBox,          \
        CardParchment, CardDecoration, CardIconUpgrade, InnateBackArcher, InnateBackFighter, InnateBackMage, \
        InnateBackPriest, InnateBackRogue, InnateBackMonster, CardIconArea, CardIconAreaAttack,              \
        CardIconAreaGear, CardIconAreaInnate, CardIconScopeNeg, CardIconScopePos, CardDurInfinity,           \
        ClassSideIconBack, ClassSideIconIcon, ClassSideIconFrameMetal, ClassSideIconFrameGold, CardClassGem, \
        RarityStars, WarSlots, CardUpgradeContainer, CardCircleGlow, Cost, AttackValue,                      \
        CardIconLabelMarkersStart, WarGoldLabel, CardIconAttack, CardIconAttackMelee, CardIconAttackRange,   \
        IconElementDamage, IconElementDamage2, Elements, WarSpriteBanner, WarSpriteAlly, WarSpriteLandmark,  \
        CardImagePlaceholder, TypeSword, TypeShield, TypeAlly, TypeBanner, TypeLandmark, TypePotion,         \
        TypePotionPlus, HeroIconSword, HeroIconArrow
