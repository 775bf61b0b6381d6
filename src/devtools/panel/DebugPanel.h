#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <functional>
#include <string>

namespace engine {
class Label;
class ScrollView;
}  // namespace engine

// Shows the debug log in the game, one channel at a time, with what a developer switches and clears on the
// device. Its button shows while the log is on; the developer's buttons show only in developer mode.
class DebugPanel : public engine::Component {
  public:
    static engine::Ref<DebugPanel> Instance;  // the latest

    // ---- set in the layout ----
    engine::Ref<engine::Object> ButtonShowDB{}, Content{}, ButtonsContent{}, PanelConfirm{},
        PanelExtraButtons{};
    engine::Ref<engine::Object> ButtonSimple{};  // of a channel
    engine::Ref<engine::Label> TextContent{}, PanelConfirmText{}, ButtonLoginFailText{}, ButtonProvLgText{};
    engine::Ref<engine::ScrollView> TextScroller{};

    void RefreshState();
    void ShowConfirm(const std::string& text, std::function<void()> callback);

    void ClickShow();
    void ClickCat(const std::string& cat);
    void ClickClose();
    void ClickConfOK();
    void ClickConfCancel();

    // ---- a developer's (DebugPanelButtons.cpp) ----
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
