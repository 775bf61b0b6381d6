#pragma once
#include "cards/face/CardFaceParts.h"
#include "engine/core/Color.h"

#include <glm/vec2.hpp>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class ServerCard;

// All that the face of a card shows, as plain values. Parts that the face does not name are hidden, so
// nothing is left of the card that was on the same parts before. CardFaceLayout fills it.
struct CardFace {
    // Picture: a face that is drawn once and kept; it shows the rules in full. Widget: a face that a card
    // widget builds from its parts, for kinds without a kept picture, such as money with its amount.
    enum class For { Picture, Widget };
    static CardFace Of(const ServerCard& card, For shownBy, bool isUpgraded);
    void PutOn(CardFaceParts& parts) const;  // shows this face on the parts

    struct Picture {
        CardFaceParts::ImagePart CardFaceParts::*On = nullptr;
        std::shared_ptr<engine::Sprite> Sprite{};
        engine::Color Tint{};
        std::optional<float> Height{};  // vertical place; none: as authored
    };
    std::vector<Picture> Pictures{};
    std::vector<CardFaceParts::Part CardFaceParts::*> Marks{};
    std::shared_ptr<engine::Sprite> Background{};
    engine::Color BackgroundTint{};
    glm::vec2 Scale{1, 1};  // scale of the background and of all that lies on it

    // A field without a value keeps the authored look; without `PlateTint` the plate of the text is white.
    struct Words {
        std::optional<std::string> Text{};  // none: the text is hidden
        std::optional<engine::Color> Tint{}, PlateTint{};
        std::shared_ptr<engine::Material> Font{};
        std::optional<bool> HasGradient{};
        std::optional<glm::vec2> Sides{};         // left and right anchor of the text
        std::optional<float> ParagraphSpacing{};  // times the spacing of lines
    };
    CardFaceParts::Texts CardFaceParts::*Layout = nullptr;
    Words Title{}, Rules{};

    // ---- badges; an empty text hides its badge ----
    std::string Cost{}, AttackValue{}, StartMarkers{};
    engine::Color AttackTint{}, AttackValueTint{};
    std::vector<int> Elements{};  // up to two

    // ---- marks of rarity and upgrade ----
    int Stars = 0;
    engine::Color StarTint{};
    char UpgradeFamily = 0;  // marks of an upgraded card: A for abilities, I for innate cards; 0: none
    int UpgradeRarity = 0;
    std::shared_ptr<engine::Sprite> UpgradeIcon{}, ClassGem{};
    float CircleGlow = 0;  // how strongly the circle's glow pulses

    // ---- war levels: the kind of card for each place of the defence ----
    enum class Slot { None, Banner, Landmark, Ally };
    std::vector<Slot> Slots{};
    std::string WarGold{};

    // ---- empty places for a card, on widgets ----
    bool Glows = false,  // the widget glows
        HasGlow = true;  // streaks of light may move along its edges
};
