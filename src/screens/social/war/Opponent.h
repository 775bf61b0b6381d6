#pragma once
#include "engine/data/Json.h"
#include "gui/elements/GUIElement.h"

#include <cstdint>
#include <functional>

namespace engine {
class Image;
class Label;
}  // namespace engine

// A player who can be raided, and what a win would bring.
class Opponent : public GUIElement {
  public:
    using Part = engine::Ref<engine::Object>;
    using LabelPart = engine::Ref<engine::Label>;
    using Callback = std::function<void(int32_t userID)>;

    // ---- set in the layout ----
    LabelPart UsernameLabel{}, ClanLabel{}, RankLabel{}, StrengthLabel{}, WinPointsLabel{}, GoldLabel{};
    Part GoldContainer{};
    engine::Ref<engine::Image> LevelImage{};  // a picture of the opponent's battlefield; may be missing
    Part PosUsernameWithClan{}, PosUsernameNoClan{};

    int32_t OpponentUserID = -1;

    void Init(const engine::Json& entry, Callback clicked);
    void ClickAttack();
    void SetFontSize(float size);

  private:
    Callback _clickCallback{};
};
