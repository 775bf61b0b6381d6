#pragma once
#include "battle/board/BattleExits.h"
#include "engine/data/Json.h"
#include "gui/screens/GUIScreen.h"

#include <string>

class PanelGameSummary;
class PanelInGame;

// The overlays of a battle and the screens that follow one, on a board where no hero moves. Its data are in
// Battle.json, beside the layout.
class GalleryBattle : public GUIScreen, public BattleExits {
  public:
    engine::Ref<PanelInGame> Panel{};
    engine::Ref<PanelGameSummary> Summary{};

    void OpenOverlay(const std::string& name);
    void OpenRewards(const std::string& name);

    // ---- all ways from a battle lead back here ----
    void LevelLoaded() override {}
    void ReloadBattle(int32_t) override {}
    void ShowMap(bool) override { ShowWhenFree(); }
    void ShowWar() override { ShowWhenFree(); }
    void ShowHub() override { ShowWhenFree(); }
    void NextBattle(int32_t) override { ShowWhenFree(); }

    void OnAwake() override;
    void OnShowPre() override;
    void OnDestroyed() override;

  private:
    void WhenBoardStands(Callback then);
    engine::Routine LoadBoard(Callback then);
    engine::Routine ShowOverlay(std::string name);

    engine::Json _data{};
    engine::RoutineHandle _opening{};
};
