#pragma once
#include "gui/screens/GUIScreen.h"

namespace engine {
class Label;
}

// Where a signed-in player stands.
class PanelReady : public GUIScreen {
  public:
    static engine::Ref<PanelReady> Instance;
    engine::Ref<engine::Label> LabelName{};
    engine::Ref<engine::Object> PanelLoading{};  // until his data has come
    engine::Ref<engine::Object> PanelPlayer{};

    void ClickCampaign();  // on with the battle that runs, else into the next one; before the first the story

    void OnAwake() override;
    void OnStart() override;
    void OnShow(bool wasVisible) override;

  private:
    void Refresh();
};
