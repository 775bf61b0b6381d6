#pragma once
#include "cards/face/CardFace.h"
#include "foundation/look/CardConfig.h"
#include "foundation/look/GameConfig.h"
#include "state/codes/CardCodes.h"

#include <string>
#include <string_view>

class ServerIAPProduct;

// Lays out the face of one card, by its kind. The source files follow the kinds: CardFaceLayoutAbility,
// -Gear, -Reward, -War.
class CardFaceLayout {
  public:
    CardFaceLayout(const ServerCard& card, CardFace::For shownBy, bool isUpgraded);
    CardFace LayOut();

  private:
    using Parts = CardFaceParts;
    using SpritePointer = std::shared_ptr<engine::Sprite>;
    static constexpr int Epic = static_cast<int>(RarityType::Epic),
                         Mythic = static_cast<int>(RarityType::Mythic);

    void LayoutByType();
    void LayoutAbility();
    void ColorAbility();
    void ColorRevenge();
    void ColorLentHero();
    void LayoutHero();
    void LayoutInnate();

    void LayoutEquipment();
    void LayoutEquipmentSlot();
    void LayoutEquipmentEmpty();
    void LayoutConsumable();
    void LayoutPermanentItem();
    void LayoutResource();
    void LayoutCrate();

    void LayoutText();
    void LayoutGems();
    void LayoutGold();
    void LayoutGoldCounter();
    void LayoutWarToken();
    void LayoutMoney(const std::string& title, const SpritePointer& background, engine::Color tint);
    void LayoutMerchant();
    void LayoutPack();
    void LayoutProduct(const ServerIAPProduct& product);

    // Calls `layout`, or LayoutWarEmpty for an empty place.
    void LayoutWar(void (CardFaceLayout::*layout)());
    void LayoutWarEmpty();
    void LayoutWarAlly();
    void LayoutWarBanner();
    void LayoutWarLandmark();
    void LayoutWarGear(Parts::Part Parts::*mark);
    void LayoutWarEffect();
    void LayoutWarLevel();

    // ---- what several kinds share ----
    void Show(Parts::ImagePart Parts::*part, SpritePointer sprite, engine::Color tint = {},
              std::optional<float> height = {});
    void ShowBackground(SpritePointer sprite, engine::Color tint);
    void ShowWindow();  // a window without a picture, in a lighter shade of the background
    void ShowTextBox(SpritePointer sprite, engine::Color tint);
    void ShowUpgradeLook(char family);
    void ShowStartMarkers();
    void ShowElementDamage();
    void ShowRarityStars(int rarity, engine::Color starColor);
    void ShowClassSideIcon();
    void ShowScope();
    void ShowArea();  // an icon for the area that the rules mention
    void ShowAttack();
    void ShowGearPicture(Parts::ImagePart Parts::*part);
    std::string Rules() const;
    bool IsPicture() const { return _for == CardFace::For::Picture; }

    const ServerCard& _card;
    const CardConfig& _config;
    const GameConfig& _game;
    CardFace::For _for;
    bool _isUpgraded;
    bool _hasUpgradedValues;
    CardFace _face{};
};
