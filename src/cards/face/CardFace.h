#pragma once
#include "cards/face/CardFaceParts.h"
#include "engine/core/Color.h"

#include <glm/vec2.hpp>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class ServerCard;

// All that the face of a card shows, as plain values: it depends on the card alone. What it does not name is
// not shown, so nothing is left of the card that was on the same parts before. CardFaceLayout fills it.
struct CardFace {
    // Finished faces are kept as pictures and show the rules in full; a widget builds the few kinds that
    // change with the moment, such as money with its amount.
    enum class For { Picture, Widget };
    static CardFace Of(const ServerCard& card, For shownBy, bool isUpgraded);
    void PutOn(CardFaceParts& parts) const;  // the only way to change them

    struct Picture {
        CardFaceParts::ImagePart CardFaceParts::*On = nullptr;
        std::shared_ptr<engine::Sprite> Sprite{};
        engine::Color Tint{};
        std::optional<float> Height{};  // vertical, if it is not the authored one
    };
    std::vector<Picture> Pictures{};
    std::vector<CardFaceParts::Part CardFaceParts::*> Marks{};
    std::shared_ptr<engine::Sprite> Background{};
    engine::Color BackgroundTint{};
    glm::vec2 Scale{1, 1};  // of the background, with all that lies on it

    // An empty field leaves the text as it was authored.
    struct Words {
        std::optional<std::string> Text{};  // none: hidden
        std::optional<engine::Color> Tint{}, PlateTint{};
        std::shared_ptr<engine::Material> Font{};
        std::optional<bool> HasGradient{};
        std::optional<glm::vec2> Sides{};         // left and right anchor
        std::optional<float> ParagraphSpacing{};  // times the spacing of lines
    };
    CardFaceParts::Texts CardFaceParts::*Layout = nullptr;
    Words Title{}, Rules{};

    // ---- badges; empty: none ----
    std::string Cost{}, AttackValue{}, StartMarkers{};
    engine::Color AttackTint{}, AttackValueTint{};
    std::vector<int> Elements{};  // up to two

    // ---- by rank ----
    int Stars = 0;
    engine::Color StarTint{};
    char UpgradeFamily = 0;  // whose marks an upgraded card shows: A abilities, I innate cards; 0: none
    int UpgradeRarity = 0;
    std::shared_ptr<engine::Sprite> UpgradeIcon{}, ClassGem{};
    float CircleGlow = 0;  // how strongly it pulses

    // ---- of a war level: what each place of its defence is for ----
    enum class Slot { None, Banner, Landmark, Ally };
    std::vector<Slot> Slots{};
    std::string WarGold{};

    // ---- of an empty place on a widget ----
    bool Glows = false, HasGlow = true;  // waits to be filled; may have streaks of light
};
