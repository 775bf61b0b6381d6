#pragma once
#include "battle/scene/level/LevelTemplateModifier.h"
#include "battle/scene/level/LevelTemplateOption.h"
#include "foundation/tiles/BoundingBox.h"

#include <functional>
#include <set>

class LevelTemplateOptionLighting;
namespace engine {
class ClipPlayer;
class JsonWriter;
}  // namespace engine

// The model of a board, with its origin in the middle of its tiles, each 2 units wide.
class LevelTemplate : public engine::Component {
  public:
    using Callback = std::function<void()>;

    // ---- set on each model ----
    int32_t SizeX = 0, SizeY = 0;  // in tiles
    std::vector<engine::Ref<engine::ClipPlayer>> AnimationObjects{};
    // The parent of strips of plain ground, one for each row ("Row0") and column ("Column0") of tiles.
    engine::Ref<engine::Object> Edges{};

    void HideTilesOutside(const BoundingBox& bounds);  // shows ground without tiles where units cannot walk
    void SetDisplayedOptions(const std::vector<std::string>& names);
    void SetLevelLighting();  // applies the lighting of the chosen options

    void SetLevelModifierInitial(std::string_view key, std::string_view value);
    // A new change drops the callback of a change that still runs: give callbacks made with engine::Surely.
    void SetLevelModifierAction(std::string_view key, std::string_view value, Callback done);
    // Plays the clip on the animated part `object`. Calls back after two seconds; at once if there is no such
    // part.
    void PlayAnimation(std::string_view object, std::string_view clip, Callback done);
    engine::Ref<engine::ClipPlayer> CurrentAnimation{};  // the part that was animated last

    void ToJSON(engine::JsonWriter& into) const;  // for the upload of models

  private:
    void LevelModifierActionDone(const LevelTemplateModifier& modifier);
    const std::vector<engine::Ref<LevelTemplateModifier>>& Modifiers();
    void WriteObstacles(engine::JsonWriter& into) const;

    engine::Ref<LevelTemplateOptionLighting> _lighting{};
    std::vector<engine::Ref<LevelTemplateModifier>> _levelTemplateModifiers{};
    std::set<uint32_t> _activeLevelTemplateModifiers{};  // the numbers of parts that are still changing
    Callback _activeLevelTemplateModifierCallback{};
};
