#pragma once
#include "engine/sound/Sound.h"
#include "gui/elements/GUIElement.h"

#include <memory>

namespace engine {
class Json;
class Label;
}  // namespace engine

// How a raid has changed the rank of one of its two players.
class WarCounter : public GUIElement {
  public:
    using LabelPart = engine::Ref<engine::Label>;

    LabelPart UsernameLabel{}, RankTitleLabel{}, RankLabel{}, RankDifLabel{};
    std::shared_ptr<engine::Sound> ShowSound{};
    float ShowSoundDelay = 0;  // seconds
    bool ShowScore = false;    // also shows the change of the player's score

    void Show(const engine::Json& player);
};
