#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <functional>
#include <string>

namespace engine {
class Label;
class ScrollView;
}  // namespace engine

// Shows the debug log in the game, one channel at a time, with buttons by which a developer changes settings
// and clears stored data. The button that opens the panel shows while the log is on. The developer's buttons
// show only in developer mode.
class DebugPanel : public engine::Component {
  public:
    static engine::Ref<DebugPanel> Instance;  // the panel that was created last

    // ---- set in the layout ----
    engine::Ref<engine::Object> ButtonShowDB{}, Content{}, ButtonsContent{}, PanelConfirm{},
        PanelExtraButtons{};
    engine::Ref<engine::Object> ButtonSimple{};  // the template of a channel's button
    engine::Ref<engine::Label> TextContent{}, PanelConfirmText{}, ButtonLoginFailText{}, ButtonProvLgText{};
    engine::Ref<engine::ScrollView> TextScroller{};

    void RefreshState();
    void ShowConfirm(const std::string& text, std::function<void()> callback);

    void ClickShow();
    void ClickCat(const std::string& cat);
    void ClickClose();
    void ClickConfOK();
    void ClickConfCancel();

    // ---- the developer's buttons (DebugPanelButtons.cpp) ----
    void ClickAsClear();
    void ClickReSy();
    void ClickLoF();
    void ClickPrS();
    void ClickCleLogIn();
    void ClickDis();
    void ClickExtents();
    void ClickRate0();
    void ClickRate1() {}

    void OnCreated() override;

  private:
    void Refresh();
    void ClearButtons();

    std::string _currentCat{};
    std::function<void()> _currentConfirmAction{};
};
